// A first screen that says that the system is getting ready, and then hands over to the next form. Platforms
// that ask for checks at the start enter those by their state.
#pragma once

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class DialogForm;

class SplashForm : public OverlayForm {
public:
    enum State : int32_t {
        STATE_SPLASHWAIT,
        STATE_FADEIN,
        STATE_CHECKBROKEN,
        STATE_TROPHYINIT,
        STATE_CHECKSPACE,
        STATE_CHECKSPACE_C,
        STATE_RESTART,  // asks whether to begin without the damaged save
        STATE_RESTORE,
        STATE_AUTOSAVE,  // explains the sign of saving
        STATE_READY,
        STATE_EXITGAME,
        STATE_ARCADESPLASH,
        STATE_CLOUDLOAD,
        STATE_CLOUDWAIT,
        STATE_RESUMECHECK,  // whether another device has saved meanwhile
    };
    static constexpr int32_t FADE_MAX = 8;
    static constexpr char16_t PREF_ARCADE_DISP[] = u"_arcade_disp";

    static const TypeInfo& Type();

    SplashForm();
    ~SplashForm() override;

    Ref<FormBase> nextForm_;
    int32_t colorBG_ = Graphics::BLACK, colorFont_ = Graphics::WHITE, colorBold_ = kDark;

    void SetState(int32_t state) { state_ = state, frame_ = 0; }  // Init sets STATE_SPLASHWAIT
    void ChangeState(int32_t state) { SetState(state); }
    void SetTrophyData(int32_t trophyMax);  // -1: a developer's build starts without trophies
    void SetVeltoRating(int32_t /*pattern*/) {}
    void SetReserveSaveSize(int32_t /*reserveSize*/) {}
    static void SetiCloudDataNum(int32_t dataNum) { iCloudDataNum_ = dataNum; }
    static inline int32_t iCloudDataNum_ = 3;

    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"SplashForm:" + String::Of(state_); }
    bool IsFilledScreen() const override { return true; }
    bool IsShowLowerForm() const override { return false; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

private:
    int32_t NextState(const DialogForm* answered);
    int32_t Ask(int32_t type, const String& message);
    void StartTrophies() const;
    void HandOver();
    void CheckCloud(const DialogForm* answered);

    int32_t state_ = STATE_SPLASHWAIT;
    int32_t frame_ = 0;  // in this state
    Ref<DialogForm> dialogForm_;
    bool trophySkip_ = false;
    bool saveAutoTextLayout_ = false;
};

}  // namespace tarnwick::velto::teskel::form
