/*
 * Gives the forms their shared singletons, their dialogs and their touch values. A touch value is
 * first offered to the form through TouchedField; if the form has no field for it, it is looked up
 * in a table of settings, each with a getter and a setter. Dialogs are SubForms pushed over the
 * form, and their answers come back through callbacks after the call has returned. Init must run
 * before the pointers to the singletons are used.
 */
#include "game/form/MyFormBase.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "framework/surface/SurfaceManager.h"
#include "game/R.h"
#include "game/S.h"
#include "game/form/GameForm.h"
#include "game/form/SubForm.h"
#include "game/surface/GamePad.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"

namespace tarnwick::form {

using surface::GameView;
using ui::AppData;
using velto::framework::form::FormManager;
using velto::framework::surface::SurfaceManager;
using velto::teskel::ui::Canvas;

namespace {

constexpr int32_t kTurnsByItself = -1;  // the setting of the screen's orientation

void SetQuality(int32_t quality) {
    S::SetQuality(quality);
    Canvas::SetLinearFilterEnable(quality == 1);
    // There may be no play screen yet, as on the title; then there is nothing to reset.
    if (const Ref<GameForm>& screen = AppData::GetInstance().frmGame_) screen->ResetOffscreen();
}

void SetBgmLevel(int32_t level) {
    if (level == S::System::BgmLevel()) return;
    S::System::SetBgmLevel(level);
    AppData::ApplySoundLevels();
}

void SetSeLevel(int32_t level) {
    // An unchanged level ends here, so the sample isn't played again for it.
    if (level == S::System::SeLevel()) return;
    S::System::SetSeLevel(level);
    AppData::ApplySoundLevels();
    // Played after the levels are applied, so that the player hears the new one.
    AppData::PlaySe(R::Sound::SAMPLE);
}

struct TouchSetting {
    int32_t type;
    int32_t (*get)();
    void (*set)(int32_t value);
    bool showsBelow = false;  // the forms below the settings look different after a change
};

// A key is an action rather than a stored value: it reads as 0, and setting it clicks the key with
// that bit. The mask keeps the shift within 32 bits, so 3 gives key 8, and 35 gives 8 as well.
constexpr TouchSetting kTouchSettings[] = {
    {GameView::VALUE_KEY, [] { return 0; },
     [](int32_t bit) { Canvas::GetInstance().KeyClick(1 << (bit & 31)); }},
    {GameView::VALUE_QUALITY, S::Quality, SetQuality, true},
    {GameView::VALUE_GAMESPEED, S::GameSpeed, S::SetGameSpeed},
    {GameView::VALUE_BGM_VOLUME, S::System::BgmLevel, SetBgmLevel},
    {GameView::VALUE_SE_VOLUME, S::System::SeLevel, SetSeLevel},
    {GameView::VALUE_CURRENCY, S::System::Currency, S::System::SetCurrency, true},
    {GameView::VALUE_ORIENTATION, [] { return SurfaceManager::IsAutoRotation() ? kTurnsByItself : 0; },
     [](int32_t value) { SurfaceManager::SetAutoRotation(value == kTurnsByItself); }, true},
    {GameView::VALUE_DATE_FORMAT, S::DateFormat, S::SetDateFormat},
};

// Null for an unknown value, over which a program that prints a log throws.
const TouchSetting* FindSetting(int32_t type, const String& access) {
    // Reduced by TypeOf first, as the table holds bare types.
    type = GameView::TypeOf(type);
    for (const TouchSetting& setting : kTouchSettings)
        if (setting.type == type) return &setting;
    if (!velto::common::cfg::Config::PRINT) return nullptr;
    throw ArgumentException(access + u"() : not found value type (" + String::Of(type) + u")");
}

}  // namespace

bool MyFormBase::Init() {
    apdat_ = &AppData::GetInstance();
    formMan_ = &FormManager::GetInstance();
    view_ = GameView::GetInstance();
    pad_ = surface::GamePad::GetInstance();
    return true;
}

// ---- Dialogs

bool MyFormBase::Push(const String& text, OnDialogResultDelegate onResult) {
    // Unlike a dialog with choices, this one leaves dialog_ as it was, so sub_ doesn't find it.
    const Ref<SubForm> message = SubForm::MakeDialog(text);
    return onResult ? Push(message, std::move(onResult)) : Push(message);
}

bool MyFormBase::Push(const String& text, const String& choices, int32_t select,
                      OnDialogResultDelegate onResult) {
    dialog_ = SubForm::MakeDialog(text, choices, select);
    return onResult ? Push(dialog_, std::move(onResult)) : Push(dialog_);
}

bool MyFormBase::Ask(const String& question, int32_t select, std::function<void()> onYes,
                     std::function<void()> onCancel) {
    // The callbacks are captured by copy because the answer comes after Ask has returned; whatever
    // they refer to must live until then. "No" runs neither of them, and -1 means that the player
    // backed out. onYes is called unchecked and must not be empty, while onCancel may be.
    return Push(LT(question), LT(u"はい\tいいえ"), select, [=](VfFormBase& answer) {
        if (answer.result_ == kYes) onYes();
        if (answer.result_ == -1 && onCancel) onCancel();
    });
}

Ref<SubForm> MyFormBase::sub_() const {
    // Null if dialog_ is empty or isn't a SubForm.
    return As<SubForm>(dialog_);
}

void MyFormBase::SetSub(const Ref<SubForm>& window) {
    dialog_ = window;
}

// The addresses that come with the game end in ".invalid", which no network knows.
bool MyFormBase::HasSite() {
    const String host = velto::teskel::io::Http::HostOf(velto::common::cfg::Config::URL_SITE);
    return !host.IsNullOrEmpty() && !host.EndsWith(u".invalid");
}

// ---- Touches

int32_t MyFormBase::GetTouchValue(int32_t type, int32_t) {
    // The form's own field goes before the settings, so a subclass can claim a kind of value for
    // itself.
    if (const int32_t* field = TouchedField(GameView::TypeOf(type))) return *field;
    const TouchSetting* setting = FindSetting(type, u"getTouchValue");
    return setting ? setting->get() : 0;
}

void MyFormBase::SetTouchValue(int32_t type, int32_t value) {
    if (int32_t* field = TouchedField(GameView::TypeOf(type))) {
        *field = value;
        // A field is written as it comes, without a range check or a redraw; the form has to cope
        // with the value in its next update.
        return;
    }
    const TouchSetting* setting = FindSetting(type, u"setTouchValue");
    if (!setting) return;
    setting->set(value);
    // Only for settings that change what the forms beneath show, such as the currency in their
    // sums.
    if (setting->showsBelow) FormManager::GetInstance().DrawAllForms();
}

}  // namespace tarnwick::form
