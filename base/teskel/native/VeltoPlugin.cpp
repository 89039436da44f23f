/*
 * Carries the game's questions to the UI thread and turns the device's plain C++ answers into the
 * engine's strings and arrays. Simple questions are a single Ask; windows over the game first
 * choose who shows them, by the settings in Config and by whether there is a phone. Text entry and
 * the language list work in steps: start, ask for the end, take the result. What must last between
 * these steps is kept in the device, the application or the three variables below. Each step makes
 * its choice anew, so the settings must not change in between.
 */
#include "base/teskel/native/VeltoPlugin.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/native/JavaPlugin.h"
#include "base/java/util/JCalendar.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/LanguageSelectForm.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/native/Ask.h"
#include "base/teskel/native/util/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/device/Device.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::native {

using common::cfg::Config;
using host::Device;
using host::Screen;
using java::util::JCalendar;
using teskel::util::Log;
using type::Alignment;
using type::Size;
using ui::IApplication;
using util::Dialog;

namespace {

// StartLanguagePanel sets it and GetLanguagePanelResult empties it, both on the UI thread, so it
// needs no lock.
constinit Ref<form::LanguageSelectForm> languageDialog_;  // until its result was taken
constinit Array<String> languageAnswer_;                  // of a developer's program
// StartFepPanel only stores these arguments. The program is not asked until GetFepPanelResult,
// which needs them again.
constinit std::vector<Value> startedPanel_;               // what that program is asked for the text entry

Array<String> PairOf(const Device::Answer& answer) {
    return Array<String>::Of({OrNull(answer[0]), OrNull(answer[1])});
}

// Two nulls for a program that has no answer, as after a cancel.
Array<String> AskProgram(const std::vector<Value>& arguments) {
    // An answer with fewer than two entries counts as none, so callers can always read entries 0
    // and 1.
    const Array<String> answer = Dialog::ShowTeskelDialog(arguments);
    return answer.IsNull() || answer.Length() < 2 ? Array<String>(2) : answer;
}

Device::TextPanel PanelOf(const String& title, const String& text, int32_t mode, const String& positive,
                          const String& negative, int32_t maxLength) {
    return {title.ToUtf8(), text.ToUtf8(), mode, positive.ToUtf8(), negative.ToUtf8(), maxLength};
}

String Joined(const std::vector<String>& texts) {
    // Null marks that nothing was added yet, which keeps a comma from the front: the titles A and
    // B give A,B. An empty list gives null.
    String all;
    for (const String& text : texts)
        all = all.IsNull() ? text : all + u"," + text;
    return all;
}

// Runs a question on the UI thread with the current application and passes on its result, which
// may be void. The application is looked up there too, right before its use, and a call without
// one throws instead of reaching a null pointer.
template <class Question>
auto AskApplication(Question question) {
    return IApplication::RunOnUiThread([&] {
        IApplication* app = IApplication::GetCurrentApp();
        if (!app) throw InvalidOperationException(u"there is no application");
        return question(*app);
    });
}

String Text(std::string (Device::*question)()) {
    return String::FromUtf8(Ask(question));
}

// The digits and dots of `text`; other characters are left out, or end it.
std::string Number(const std::string& text, bool endsAtOther) {
    // For 5.3.0f1 the result is 5.3.0 when another character ends it, and 5.3.01 when such
    // characters are merely left out. It is empty when no digit or dot is found.
    std::string number;
    for (const char c : text) {
        if ((c >= '0' && c <= '9') || c == '.') {
            number += c;
        } else if (endsAtOther) {
            break;
        }
    }
    return number;
}

// A square window counts as lying on its side.
bool IsPortrait() {
    return VeltoPlugin::GetWidth() < VeltoPlugin::GetHeight();
}

constexpr int32_t kLevelWithoutStatusBar = 26;  // from here on the system keeps its bars off the game

}  // namespace

void VeltoPlugin::Init(int32_t language, bool log) {
    java::native::JavaPlugin::Init();
    // The device is begun before the version is read from it and stored as a parameter, so this
    // order has to stay.
    Ask(&Device::Begin, language, log, Config::CLOCK_RECEIVER_ENABLE);
    SetParam(u"TESKEL_VERSION", Text(&Device::EngineVersion));
}

void VeltoPlugin::Finish() {
    Ask(&Device::End);
}

void VeltoPlugin::LogAndroidOnly(const String& text) {
    if (host::OnDevice()) Log::Info(text);
}

int32_t VeltoPlugin::GetSDK() {
    return Ask(&Device::SystemLevel);
}

String VeltoPlugin::GetRelease() {
    return Text(&Device::Release);
}

String VeltoPlugin::GetReleaseNumber() {
    const std::string number = Number(GetRelease().ToUtf8(), false);
    // A release name without a digit or dot gives 7.0, so callers always get a number to parse.
    return number.empty() ? String(u"7.0") : String::FromUtf8(number);
}

int32_t VeltoPlugin::GetTeskelVarsion() {
    // Reading must end at the first letter: of 5.3.0f1 this keeps 5.3.0, and without the dots 530.
    // Leaving the letter out and reading on would give 5301.
    std::string digits = Number(Text(&Device::EngineVersion).ToUtf8(), true);
    std::erase(digits, '.');
    return java::lang::JInteger::ParseInt(String::FromUtf8(digits));
}

String VeltoPlugin::GetModel() {
    return Config::TESKEL_EDITOR ? String(u"Editor") : Text(&Device::Model);
}

String VeltoPlugin::GetPackageName() {
    return Text(&Device::PackageName);
}

String VeltoPlugin::GetSignature() {
    return Text(&Device::Signature);
}

bool VeltoPlugin::IsTablet() {
    return Ask(&Device::IsTablet);
}

bool VeltoPlugin::SupportsDepth24() {
    return Ask(&Device::SupportsDepth24);
}

int64_t VeltoPlugin::GetSerialNumberForUser() {
    return Ask(&Device::UserSerialNumber);
}

String VeltoPlugin::GetDT(const String& format) {
    const String text = JCalendar().GetString(format);
    Log::Info(u"GetDT[" + text + u"]");
    return text;
}

void VeltoPlugin::StartAdvertisingId() {
    Ask(&Device::FetchAdvertisingId);
}

int32_t VeltoPlugin::CheckAdvertisingId() {
    return Ask(&Device::AdvertisingIdState);
}

String VeltoPlugin::GetAdvertisingId() {
    // In the editor the computer's name takes the place of the advertising id.
    return Text(Config::TESKEL_EDITOR ? &Device::ComputerName : &Device::AdvertisingId);
}

int32_t VeltoPlugin::GetWidth() {
    return IApplication::RunOnUiThread(Screen::Width);
}

int32_t VeltoPlugin::GetHeight() {
    return IApplication::RunOnUiThread(Screen::Height);
}

// No device is squarer than 4 : 3, and the soft keys live in the room that this leaves below or beside the
// design. A squarer window counts only with a part of that shape.
float VeltoPlugin::GetScaleRatio(int32_t width, int32_t height) {
    constexpr float kSquarest = 0.75f;
    const auto appWidth = static_cast<float>(GetAppWidth()), appHeight = static_cast<float>(GetAppHeight());
    // The longer side sets the limit for the shorter one. A window of 1200 x 1000 has a limit of
    // 900, so for a design of 800 x 640 the width allows 150 percent and the height 900 * 100 /
    // 640 = 140.625, which is the result. The full height of 1000 would have allowed 156.25 and
    // left no room for the soft keys.
    const float shortSide = std::max(appWidth, appHeight) * kSquarest;
    const bool upright = appWidth < appHeight;
    // The smaller percentage wins, so the design fits in both directions. Only the shorter side is
    // ever cut: the width of an upright window, the height of any other.
    return std::min(
        (upright ? std::min(appWidth, shortSide) : appWidth) * 100 / static_cast<float>(width),
        (upright ? appHeight : std::min(appHeight, shortSide)) * 100 / static_cast<float>(height));
}

Size VeltoPlugin::GetSteamScreenSize() {
    const int32_t width = GetWidth(), height = GetHeight();
    // The widest shape is 2.5 : 1. Multiplying before dividing keeps the whole-number arithmetic
    // from losing the fraction early.
    const int32_t widest = height * 250 / 100;
    // With the limit on, a window of 2560 x 720 is cut to 1800 x 720; with it off, a wide window
    // is used whole.
    if (IApplication::ScreenLimit() && widest < width) return {widest, height};
    // A window narrower than 4 : 3 keeps its width and loses height: 1000 x 1000 becomes 1000 x
    // 750. One of 1920 x 1080 is wider than the bound of 1440 and stays as it is.
    return {width, width < height * 100 / 75 ? width * 75 / 100 : height};
}

void VeltoPlugin::Fullscreen(bool enable) {
    // When the configuration sets FULLSCREEN, requests to change the mode are ignored.
    if (!Config::FULLSCREEN) IApplication::RunOnUiThread([=] { Screen::SetFullscreen(enable); });
}

bool VeltoPlugin::IsFullscreen() {
    return IApplication::RunOnUiThread(Screen::Fullscreen);
}

int32_t VeltoPlugin::GetSystemBarHeight() {
    return Ask(&Device::SystemBarHeight);
}

int32_t VeltoPlugin::GetStatusBarHeight() {
    if (GetSDK() >= kLevelWithoutStatusBar) return 0;
    // A negative answer becomes 0, so the height can be used in sums as it is.
    return std::max(0, Ask(&Device::StatusBarHeight));
}

int32_t VeltoPlugin::GetStatusBarPosition() {
    if (GetSDK() >= kLevelWithoutStatusBar) return 0;
    return Ask(&Device::StatusBarPosition);
}

// In the editor, a window with as many pixels as such a phone stands for one with a camera in its screen.
bool VeltoPlugin::IsBezelless() {
    constexpr int32_t kPixelsOfPhone = 1125 * 2436;
    // Comparing the product makes the test independent of how the window is turned: 1125 x 2436
    // and 2436 x 1125 both give 2740500. During a screen capture such a window counts as one
    // without a camera, and the device is not asked.
    if (Config::TESKEL_EDITOR && GetWidth() * GetHeight() == kPixelsOfPhone)
        return !form::ScreenCapture::IsCapturing();
    return Ask(&Device::IsBezelless);
}

Alignment VeltoPlugin::GetSensorHousing() {
    if (!IsBezelless()) return Alignment::None;
    // An upright screen has its camera at the top. Otherwise the side last given to
    // SetSensorHousing counts, which is the right one until somebody sets it.
    return IsPortrait() ? Alignment::Top : sensorHousing_;
}

Array<int32_t> VeltoPlugin::GetSafeArea(bool /*asymmetrical*/) {
    if (!IsBezelless()) return nullptr;
    // The entries follow the SAFEAREA constants: left, top, right, bottom. On its side the screen
    // keeps 44 free both left and right, so the area doesn't depend on where GetSensorHousing says
    // the camera is.
    return IsPortrait() ? Array<int32_t>::Of({0, 44, 0, 34}) : Array<int32_t>::Of({44, 0, 44, 21});
}

bool VeltoPlugin::SetClockTime(int64_t time, int32_t precision) {
    // The steps are logged on a phone only. Those numbered 1-1 to 1-3 come from within the
    // question to the device, between 1 and 2, so the last one logged shows how far a call got.
    const auto trace = [](const String& step) { LogAndroidOnly(u"[VeltoPlugin.SetClockTime] " + step); };
    trace(u"1");
    const bool isKept = Ask([&](Device& device) {
        trace(u"[RunOnUiThread] 1-1");
        trace(u"[RunOnUiThread] 1-2");
        const bool answer = device.SetClockTime(time, precision);
        trace(u"[RunOnUiThread] 1-3");
        return answer;
    });
    trace(u"2");
    return isKept;
}

int64_t VeltoPlugin::GetClockTime() {
    return Ask(&Device::ClockTime);
}

Array<int32_t> VeltoPlugin::GetBatteryInfo() {
    const auto info = Ask(&Device::BatteryInfo);
    return Array<int32_t>::Of({info[0], info[1]});
}

bool VeltoPlugin::IsDeviceSoundStopOnResume() {
    constexpr std::u16string_view kModels[] = {u"SC-56B", u"SM-A226B", u"SM-A225F", u"SM-A225M",
                                               u"SCV48",  u"SC-41A",   u"SM-A415x"};
    const String model = Config::GetPlatform();
    // A known name may stand anywhere in the platform text, so additions before or after it don't
    // matter.
    return std::ranges::any_of(kModels, [&](auto known) { return model.Contains(String(known)); });
}

Array<String> VeltoPlugin::GetPreferenceKeys() {
    const std::string root = Config::ROOT_FOLDER.ToUtf8();
    std::vector<String> own;
    for (const std::string& key : Ask(&Device::PreferenceKeys)) {
        // The root folder in front of a key tells whose it is. With a root of a/ the key a/save is
        // listed as save, and b/save is skipped. With an empty root, only keys without a slash are
        // the game's own.
        const bool isOwn = root.empty() ? key.find('/') == std::string::npos : key.starts_with(root);
        if (isOwn) own.push_back(String::FromUtf8(key.substr(root.size())));
    }
    return Array<String>::Of(own);
}

Bytes VeltoPlugin::GetPreference(const String& key) {
    // Reading, writing and removing all put the same root folder in front, so a key from
    // GetPreferenceKeys can be passed to them unchanged.
    const std::string name = (Config::ROOT_FOLDER + key).ToUtf8();
    const auto data = Ask(&Device::GetPreference, name);
    return data ? Bytes::Of(*data) : nullptr;
}

void VeltoPlugin::PutPreference(const String& key, const Bytes& data) {
    const std::string name = (Config::ROOT_FOLDER + key).ToUtf8();
    Ask(&Device::PutPreference, name, data.Span());
}

void VeltoPlugin::RemovePreference(const String& key) {
    const std::string name = (Config::ROOT_FOLDER + key).ToUtf8();
    Ask(&Device::RemovePreference, name);
}

void VeltoPlugin::SetParam(const String& key, const String& value) {
    Ask(&Device::SetParam, key.ToUtf8(), value.ToUtf8());
}

String VeltoPlugin::GetParam(const String& key) {
    return String::FromUtf8(Ask(&Device::GetParam, key.ToUtf8()));
}

void VeltoPlugin::ShowToast(const String& text, int32_t /*duration*/) {
    Ask(&Device::ShowToast, text.ToUtf8());
}

// ---- Windows over the game

int32_t VeltoPlugin::ShowDialog(int32_t type, const String& title, const String& message,
                                const String& buttons) {
    // The game's own dialog is not opened here: -1 comes back at once, and the device is not
    // asked.
    if (Config::GUI_DIALOG) return -1;
    return Ask([&](Device& device) {
        IApplication::Deactivate();
        if (device.IsPhone())
            return device.ShowDialog(type, title.ToUtf8(), message.ToUtf8(),
                                     buttons.IsNull() ? std::nullopt : std::optional(buttons.ToUtf8()));
        Array<String> answer = Dialog::ShowTeskelDialog({u"dialog", type, title, message, buttons});
        // A program that gives no answer is asked once more without the buttons. Only when this
        // fails too is the result -1.
        if (answer.IsNull()) answer = Dialog::ShowTeskelDialog({u"dialog", type, title, message});
        return answer.IsNull() ? -1 : java::lang::JInteger::ParseInt(answer[0]);
    });
}

String VeltoPlugin::ImeOnBlock(const String& text, int32_t displayMode, int32_t inputMode) {
    return Ask([&](Device& device) {
        IApplication::Deactivate();
        if (device.IsPhone())
            return String::FromUtf8(device.EnterText(text.ToUtf8(), displayMode, inputMode));
        const Array<String> answer = Dialog::ShowTeskelDialog({u"ime", text});
        // Without an answer the old text comes back, so a caller can't tell this from an entry
        // that was left unchanged.
        return answer.IsNull() ? text : answer[0];
    });
}

Array<String> VeltoPlugin::ShowFepPanel(const String& title, const String& text, int32_t mode,
                                        const String& positive, const String& negative, int32_t maxLength) {
    if (Config::GUI_INPUTPANEL)
        throw InvalidOperationException(u"\t\t<<< DA ME DEATH >>>\tCustom Keyboard Change! [A]\t\t");
    return Ask([&](Device& device) {
        IApplication::Deactivate();
        // The program gets neither the mode nor the longest length, so off the phone the result
        // may be longer than maxLength.
        if (!device.IsPhone()) return AskProgram({u"input", title, text, positive, negative});
        return PairOf(device.ShowTextPanel(PanelOf(title, text, mode, positive, negative, maxLength)));
    });
}

// The game's own entry knows neither modes nor a longest text.
void VeltoPlugin::StartFepPanel(const String& title, const String& text, int32_t mode, const String& positive,
                                const String& negative, int32_t maxLength) {
    if (Config::GUI_INPUTPANEL) {
        AskApplication([&](IApplication& app) { app.StartGUI_Input(title, text, positive, negative); });
        return;
    }
    Ask([&](Device& device) {
        // Stored before the panel starts, and on phones as well, where the result later comes from
        // the device and this copy goes unread.
        startedPanel_ = {u"input", title, text, positive, negative};
        device.StartTextPanel(PanelOf(title, text, mode, positive, negative, maxLength));
    });
}

bool VeltoPlugin::IsFepPanelFinish() {
    // The end must be asked of whoever StartFepPanel chose: the application for the game's own
    // entry, otherwise the device.
    if (Config::GUI_INPUTPANEL) return AskApplication([](IApplication& app) { return app.IsEndGUI(); });
    return Ask(&Device::IsTextPanelFinished);
}

Array<String> VeltoPlugin::GetFepPanelResult() {
    if (!Config::GUI_INPUTPANEL) {
        return Ask([](Device& device) {
            // Off the phone the program is asked only now, so this call lasts until it has
            // answered. The arguments are kept, so a further call asks it again.
            return device.IsPhone() ? PairOf(device.TextPanelResult()) : AskProgram(startedPanel_);
        });
    }
    return AskApplication([](IApplication& app) {
        // The typed text is read only after an OK. Otherwise the null text fills both entries,
        // which callers take for a cancel.
        const bool accepted = app.GetGUI_Result() == IApplication::INPUT_IDOK;
        const String text = accepted ? app.GetGUI_InputText() : String();
        return Array<String>::Of({text, text});
    });
}

void VeltoPlugin::StartLanguagePanel(const std::vector<String>& languages, int32_t index,
                                     const String& customPackLocation, int32_t mode) {
    AskApplication([&](IApplication& app) {
        IApplication::Deactivate();
        // There are three ways, and they end at different times. The game's form is only pushed
        // and the phone's panel only started, so their results come later. The program's answer is
        // already complete when this call returns, and waits in languageAnswer_.
        if (Config::FORM_LANGUAGESELECT) {
            languageDialog_ = New<form::LanguageSelectForm>(languages, index);
            app.GetFormManager()->Push(languageDialog_);
        } else if (host::OnDevice()) {
            std::vector<std::string> titles;
            for (const String& language : languages)
                titles.push_back(language.ToUtf8());
            Device::Current().StartLanguagePanel(titles, index, customPackLocation.ToUtf8(), mode);
        } else {
            languageAnswer_ = AskProgram({u"lang", Joined(languages), index, customPackLocation, mode});
        }
        teskel::util::Language::SaveNewLanguage();
    });
}

bool VeltoPlugin::IsLanguagePanelFinish() {
    // The game's list needs no waiting: it lies above the caller's form, which gets to ask only
    // after the list is gone.
    return Config::FORM_LANGUAGESELECT || Ask(&Device::IsLanguagePanelFinished);
}

Array<String> VeltoPlugin::GetLanguagePanelResult() {
    return Ask([](Device& device) {
        if (Config::FORM_LANGUAGESELECT) {
            // Taking the dialog out of the variable releases it with this call. A second call, or
            // one without a start, gets two nulls.
            const auto dialog = std::exchange(languageDialog_, nullptr);
            return dialog ? dialog->GetResults() : Array<String>(2);
        }
        return device.IsPhone() ? PairOf(device.LanguagePanelResult()) : languageAnswer_;
    });
}

// ---- Rights and notices

bool VeltoPlugin::HasPermission(const String& name) {
    // A missing name means that no right is needed, so the answer is true without asking. For the
    // same reason RequestPermission2 does nothing with such a name, and
    // CheckPermissionConfirmAfter answers false.
    return name.IsNullOrEmpty() || Ask(&Device::HasPermission, name.ToUtf8());
}

void VeltoPlugin::RequestPermission(const String& name, bool changeReboot) {
    // This goes through the application and throws when there is none, unlike RequestPermission2,
    // which turns to the device directly.
    AskApplication([&](IApplication& app) { app.RequestPermission(name, nullptr, changeReboot, nullptr); });
}

void VeltoPlugin::RequestPermission2(const String& name) {
    if (!name.IsNullOrEmpty()) Ask(&Device::RequestPermission, name.ToUtf8());
}

bool VeltoPlugin::CheckPermissionConfirmAfter(const String& name) {
    return !name.IsNullOrEmpty() && Ask(&Device::CheckPermissionConfirmAfter, name.ToUtf8());
}

void VeltoPlugin::ShowDetailsSettings() {
    Ask(&Device::ShowDetailsSettings);
}

void VeltoPlugin::LaunchSetting() {
    Ask(&Device::ShowSettings);
}

void VeltoPlugin::SendNotification(int64_t delay, const String& text, const String& option) {
    Ask([&](Device& device) {
        // The delay is in milliseconds and is turned into a point in time here: 60000 means one
        // minute after this line runs.
        device.ScheduleNotification(host::Clock::UtcMillis() + delay, text.ToUtf8(), option.ToUtf8());
    });
}

void VeltoPlugin::SetNotificationFilter(int32_t level) {
    Ask(&Device::SetNotificationFilter, level);
}

int32_t VeltoPlugin::GetNotificationFilter() {
    return Ask(&Device::NotificationFilter);
}

Array<String> VeltoPlugin::GetNotificationData() {
    const auto data = Ask(&Device::NotificationData);
    if (!data) return nullptr;
    // The array gets exactly as many entries as the data, because transform writes into it without
    // making room. Data that is present but empty gives an empty array, not null.
    const Array<String> values(static_cast<int32_t>(data->size()));
    std::ranges::transform(*data, values.begin(), String::FromUtf8);
    return values;
}

Array<String> VeltoPlugin::GetNotificationDataDirect() {
    const Array<String> data = GetNotificationData();
    // Callers can loop over this result without a test for null, but can't tell missing data from
    // empty data.
    return data.IsNull() ? Array<String>(0) : data;
}

void VeltoPlugin::RemoveNotificationData() {
    Ask(&Device::RemoveNotificationData);
}

String VeltoPlugin::GetGCMRegistrationId() {
    return OrNull(Ask(&Device::PushToken));
}

void VeltoPlugin::SetGCMRegistrationId(const String& token) {
    Ask(&Device::SetPushToken, token.ToUtf8());
}

bool VeltoPlugin::CheckPlayServices() {
    return Ask(&Device::HasPushService);
}

void VeltoPlugin::CancelNotifications(bool notify, bool alarm) {
    // When neither kind is to be cancelled, the device is not asked at all.
    if (notify || alarm) Ask(&Device::CancelNotifications, notify, alarm);
}

void VeltoPlugin::SetNotificationBackground(bool background) {
    Ask(&Device::SetNotificationBackground, background);
}

void VeltoPlugin::Vibrator(const std::vector<int64_t>& pattern) {
    Ask(&Device::Vibrate, pattern);
}

}  // namespace tarnwick::velto::teskel::native
