// The screen between loading and play: an airport by the sea at work (title/Scene.h), over which the logo and
// the menu fade in and the mascot drifts down. Left alone for a while it shows only the scene, until any key,
// touch or movement of the mouse. It also loads the game that the player has chosen to go on with.
#pragma once

#include <atomic>

#include "base/java/util/JRandom.h"
#include "game/form/PagedForm.h"
#include "game/form/title/Scene.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::graphics {
class Offscreen;
}

namespace tarnwick::form {

class TitleForm : public PagedForm {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id STATE_MENU{0, u"form.TitleForm", u"STATE_MENU"};
    static constexpr int32_t MENU_START = 0, MENU_RANKING = 1, MENU_END = 2;
    static constexpr int32_t THMODE_CONTINUE = 0;
    static constexpr int32_t HIDE_MENU_WAIT = 100;  // frames without input

    TitleForm();
    ~TitleForm() override;

    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

    void AddDoreveva(float x, int32_t dir, int32_t scale);  // a mascot; `scale` is its drift, in percent

protected:
    using MyFormBase::OnUpdateSoftLabel;
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override;

private:
    struct VeltoObject {
        float x_, y_;
        int32_t dir_;  // 0 drifts to the left, 1 to the right
        float speed_;
        int32_t frame_ = 0;
    };

    void StartScene();
    bool UpdateShown();
    bool IsMouseMoving();
    void UpdateHidden();
    void UpdateMascots();
    void DrawLogo(Graphics& g);
    void OnTouchLogo(const TouchEvent& event);
    void DrawMenu(Graphics& g) const;
    void DrawLoading(Graphics& g) const;
    void DrawVersion(Graphics& g) const;

    void OpenSaves();
    void ThreadStart(int32_t mode);
    void Run();  // on the worker, like the next
    void ContinueGame();

    java::util::JRandom random_;  // all of this is only for show
    title::Scene scene_{random_};
    Ref<velto::teskel::graphics::Offscreen> offscreen_;

    int32_t frame_ = 0;
    int32_t shineFrame_ = 0;  // of the band of light on the logo
    int32_t altitude_ = 0;    // of the eye, which sinks from the sky to the airport
    bool showMenu_ = false;
    bool showTitle_ = true;
    int32_t hideMenuWait_ = 0;
    host::Point mouse_;
    int32_t alphaMenu_ = 0;
    std::vector<VeltoObject> veltoList_;
    int32_t veltoWait_ = 0;  // until a touch may drop the next

    std::atomic<bool> th_ = false;  // the worker runs
    int32_t thMode_ = THMODE_CONTINUE;
    int32_t saveSlot_ = 0;
};

}  // namespace tarnwick::form
