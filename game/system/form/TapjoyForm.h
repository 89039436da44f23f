// Two forms for the offer wall: one opens it, the other tells the player which tickets it has brought and
// gives them to him.
#pragma once

#include "game/form/MyFormBase.h"

namespace tarnwick::velto::teskel::ui {
class ResourceManager;
}

namespace tarnwick::system::form {

class TapjoyForm : public tarnwick::form::MyFormBase {
public:
    static constexpr int32_t FORMID_TAPJOY = 907;
    static inline const Id TYPE_GET_TAP_JOY{0, u"system.form.TapjoyForm", u"TYPE_GET_TAP_JOY"};
    static inline const Id TYPE_OFFERWALL{1, u"system.form.TapjoyForm", u"TYPE_OFFERWALL"};
    // From these frames on the report shows its message, and the mark that asks for a touch.
    static constexpr int32_t MAKET_ITEM_GET_END_FRAME = 25, MAKET_ITEM_GET_END_FRAME2 = 50;

    // The sprite sets of "billing.dat".
    enum : int32_t {
        RESBILLING_OWNER_L,
        RESBILLING_OWNER_R,
        RESBILLING_TICKET,
        RESBILLING_TALK_ASSIST00R,
        RESBILLING_TALK_ASSIST01R,
        RESBILLING_FOUNDATION,
        RESBILLING_JUMP_ASSIST00,
        RESBILLING_JUMP_ASSIST01,
        RESBILLING_GET,
        RESBILLING_EFFECT00
    };

    // Neither opens a second form of its type.
    static bool AcquireBalance();  // whether there is a new report
    static void ShowOfferwall();

    explicit TapjoyForm(const Id& type);
    ~TapjoyForm() override;

    String ToString() const override { return u"TapjoyForm"; }
    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

private:
    static bool OpenOnce(const Id& type);

    void UpdateReport();
    void UpdateOfferwall();
    void DrawPicture(Graphics& g, int32_t x, int32_t y) const;
    void DrawWords(Graphics& g, int32_t x, int32_t y) const;

    int32_t balance_ = 0;  // the tickets that it reports
    int32_t frame_ = 0;
    Ref<velto::teskel::ui::ResourceManager> resBilling_;  // null unless there is a report to show
};

}  // namespace tarnwick::system::form
