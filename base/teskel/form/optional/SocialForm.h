// A developer's menu for the leaderboards and achievements of the device's maker. Where nobody is signed in
// there, as on every device here, each entry only says so.
#pragma once

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class SocialForm : public OverlayForm {
public:
    static constexpr int32_t STATE_MAINSELECT = 0, STATE_LEADERBOARD = 1, STATE_ACHIEVEMENT = 2;
    static constexpr int32_t STATE_LEADERBOARD_RECV = 3;  // waits for a ranking
    enum Menu : int32_t {
        MENU_SHOW_SCORES,
        MENU_LOAD_SCORES,
        MENU_SEND_SCORE,
        MENU_SHOW_ACHIEVEMENT,
        MENU_LOG_ACHIEVEMENT,
        MENU_UNLOCK_ACHIEVEMENT,
        MENU_RESET_ACHIEVEMENT,
        MENU_MAX
    };

    static const TypeInfo& Type();

    // (x, y) is the middle of the picture. With the focus it is larger and lighter.
    static void DrawButtonImage(Graphics& g, const Ref<ui::Image>& img, float x, float y, float w, float h,
                                bool focus);
    static String DescribeRanking(int32_t result);  // of Leaderboard::IsEndRankingLoad

    SocialForm() : OverlayForm(FORMID_SOCIAL) {}

    void SetState(int32_t state);

    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"SocialForm:" + String::Of(state_); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

private:
    void UpdateMenu();
    void Run(int32_t menu);
    void SendSomeScore() const;
    void AwaitRanking();
    void Tell(const String& message, bool darken);
    String ChoiceOf(int32_t menu) const;
    void DrawMenu(Graphics& g) const;
    void DrawEntry(Graphics& g, int32_t menu, float middle, float top) const;

    int32_t state_ = -1;
    int32_t selectLDB_ = 0, selectACV_ = 0;  // the chosen leaderboard and achievement
};

}  // namespace tarnwick::velto::teskel::form
