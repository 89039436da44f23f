// Deletes the player's account at the online service, and with it every save on the device. He has to say yes
// three times, each time by touch: a key always means no.
#pragma once

#include <array>
#include <atomic>
#include <functional>

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class DialogForm;

class AccountDeleteForm : public OverlayForm {
public:
    static constexpr int32_t TYPE_GAME_ACCOUNT = 0;
    enum Page : int32_t { PAGE_0_SELECT, PAGE_1_FOURCORNERS, PAGE_2_FINALANSWER, PAGE_3_DELETE, PAGE_4_EXIT };
    static constexpr int32_t SELECT_YES = 0, SELECT_NO = 1;
    static constexpr int32_t RESLUT_NONE = -1, RESLUT_CANCEL = 0, RESLUT_DELETE = 1;
    static constexpr int32_t DEFAULT_WINDOW_W = 212, BUTTON_PADING = 6;

    static const TypeInfo& Type();

    // A number of 16 digits. By this the support knows that a request comes from the player.
    static String MakePassword();

    // The two texts go to the service. The kinds of touch areas are those of its buttons and its locks.
    explicit AccountDeleteForm(int32_t type = TYPE_GAME_ACCOUNT, String operationMode = u"",
                               String other = u"", int32_t touchIdDlgCmd = ID_DLGCMD,
                               int32_t touchIdSwitch = ID_SWITCH);

    const int32_t type_;
    using DeleteFunc = std::function<void()>;
    DeleteFunc deleteFunc_;  // runs on the worker, once all is deleted
    int32_t result_ = RESLUT_NONE;
    int32_t GetPage() const { return page_; }

    const TypeInfo* GetType() const override { return &Type(); }
    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;
    bool Update() override;
    void Draw(Graphics& g) override;

protected:
    bool OnTouchEvent(const TouchEvent& e) override;

private:
    enum ThreadState : int32_t { THSTATE_NONE = -1, THSTATE_RUN, THSTATE_SUCCEED, THSTATE_FAILURE };

    void ChangePage(int32_t page);
    void Cancel();
    bool IsUnlocked() const;
    void StartThread();
    void AwaitDeletion();
    void DrawLocks(Graphics& g, type::PointF corner) const;
    void DrawAnswer(Graphics& g, const String& caption, int32_t answer, float x, float y) const;

    const String sendInfoOperationMode_, sendInfoOther_;
    const int32_t TOUCH_ID_DLGCMD, TOUCH_ID_SWITCH;
    int32_t page_ = PAGE_0_SELECT;
    std::array<bool, 4> lock_{};
    const std::shared_ptr<std::atomic<ThreadState>> thState_;  // the worker may outlive the form
    Ref<DialogForm> dialogForm_;                               // asks whether to try again
};

}  // namespace tarnwick::velto::teskel::form
