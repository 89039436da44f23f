/*
 * Draws the language button and runs the native panel behind it, from the list of packs to the
 * switch. DrawButton stores what to call after a switch and registers the touch area that IsButton
 * recognises. Update opens the panel once, polls it until it is finished, and hands the answer to
 * Act. That switches to a listed pack, opens the guide, or pushes an HttpForm for a download or an
 * upload, whose second routine completes the work on the UI thread.
 */
#include "framework/system/form/LanguageChoice.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/surface/VfGameView.h"
#include "framework/system/form/HttpForm.h"

namespace tarnwick::velto::framework::system::form {

using common::cfg::Config;
using framework::form::VfFormBase;
using R::Library::Veltolib;
using surface::VfGameView;
using teskel::native::VeltoPlugin;
using teskel::system::VeltoBase;
using teskel::ui::Canvas;
using teskel::util::Language;

namespace {

constexpr int32_t kButtonId = 102, kButtonValue = 20160614;

// The player leaves a bad language pack through this list, so its name must not spoil the list: it is cut
// short, and its tags don't count.
String InList(const String& name) {
    constexpr int32_t kLongest = 64;
    // One character replaces one, so the name stays within 64. The minimum keeps a shorter name
    // from being cut past its end.
    return name.Substring(0, std::min(name.Length(), kLongest)).Replace(u"<", u"＜");
}

String NameOf(const Language::LanguagePackInfo& info) {
    // Title "Foo" by author "bar" gives "Foo@bar"; with neither, the code stands alone.
    const String title = info.Title.IsNullOrEmpty() ? info.Code : info.Title;
    return title + (info.Author.IsNullOrEmpty() ? String(u"") : u"@" + info.Author);
}

// The game's own, then the player's.
std::vector<Language::PackFiles> ListLanguages() {
    std::vector<Language::PackFiles> packs = Language::GetSystemLanguagePackFiles();
    const String location = Language::GetCustomLanguagePackLocation();
    if (!location.IsNull()) {
        try {
            const Language::LanguagePackInfo info = Language::GetCustomLanguagePackInfo();
            packs.push_back({NameOf(info), location, info.Code});
        } catch (const std::exception& error) {
            // A pack whose info can't be read is left out of the list, and the game's own
            // languages can still be chosen.
            teskel::util::Log::Info(error);
        }
    }
    for (Language::PackFiles& pack : packs)
        pack.Title = InList(pack.Title);
    return packs;
}

String Upload(const String& name, const String& text) {
    VeltoBase& service = VeltoBase::GetInstance();
    const int32_t hash = java::lang::StringEx::HashCode(text);
    // The text itself is sent only if the check of name, version and hash answers true. The name
    // is returned either way, as the page needs it.
    if (service.ConnectLangPackCheck(name, Config::APPLI_VERSION, hash))
        service.ConnectLangPackSet(name, Config::APPLI_VERSION, hash, text);
    return name;
}

// A pack to fill in, for a player who wants to translate the game on the service's page.
void UploadTemplate(bool japanese, HttpForm&, HttpForm::ResultData& result) {
    const Language::PackTemplate pack = Language::MakeLangPackTemplate(japanese, Config::APPLI_VERSION);
    // Without a copy there is one file under its plain name. With one, "x.csv" becomes
    // "x(org).csv" and "x(cpy).csv"; a name without a dot is kept whole.
    if (pack.CopyData.IsNull()) return result.Add(u"orgFile", Upload(pack.File, pack.OrgData));
    const String stem(pack.File.View().substr(0, pack.File.View().rfind(u'.')));
    result.Add(u"orgFile", Upload(stem + u"(org).csv", pack.OrgData));
    result.Add(u"copyFile", Upload(stem + u"(cpy).csv", pack.CopyData));
}

void OpenTemplatePage(HttpForm&, HttpForm::ResultData& result) {
    // A missing key means that the template had no second file, and null is passed on. This runs
    // after a success only, since the form shows errors itself.
    const String copy = result.HasKey(u"copyFile") ? result.Get(u"copyFile").As<String>() : nullptr;
    VeltoBase::GetInstance().ConnectLangPackWeb(result.Get(u"orgFile").As<String>(), copy);
}

}  // namespace

// ---- The button

teskel::type::Point LanguageChoice::ButtonPlace(int32_t anchor) {
    constexpr int32_t kMargin = 20;
    const auto place = [=](int32_t length, int32_t middle, int32_t end) {
        // The middle is tested before the end, and neither means the near edge. A length of 320
        // gives 160, 300 or 20.
        return anchor & middle ? length / 2 : anchor & end ? length - kMargin : kMargin;
    };
    const VfGameView& view = VfGameView::Instance();
    return {place(view.GetGameWidth(), Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT),
            place(view.GetGameHeight(), Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM)};
}

void LanguageChoice::DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback,
                                bool showsGlyph) {
    constexpr float kSize = 0.5f, kPressedSize = kSize * 1.1f;
    constexpr int32_t kGlyph = 9, kGlyphDistance = 14;
    if (!Language::IsLanguageSwitch()) return;
    // Replaced at each drawing, so the callback of the latest call is the one that a switch runs.
    callback_ = std::move(callback);
    const auto absolute = teskel::ui::pushed::NoOrigin(g);

    const auto centerX = static_cast<float>(x), centerY = static_cast<float>(y);
    const bool pressed = VfGameView::Instance().CheckTouch(kButtonId, kButtonValue);
    {
        // The scale and the brightening end with this block, before the glyph and the touch area
        // are placed.
        const float size = pressed ? kPressedSize : kSize;
        const auto bright =
            teskel::ui::pushed::BlendMode(g, pressed ? Graphics::BLEND_COLOR : Graphics::BLEND_NONE,
                                          Graphics::GetColorOfRGB(255, 255, 255, 128));
        const auto scaled = teskel::ui::pushed::Scale(g, size);
        Veltolib::ButtonLanguage()->Draw(g, centerX, centerY, 0, -1);
    }
    const auto pixels = [ratio = VfFormBase::app_().GetScaleRatio()](int32_t units) {
        // The joystick glyph is placed in pixels, not view units: at a ratio of 150, 40 units are
        // 60 pixels.
        return ToInt(static_cast<float>(units) * ratio / 100);
    };
    if (showsGlyph) {
        VfFormBase::canvas_().SetJoystickButtonDraw(kGlyph, pixels(x + kGlyphDistance),
                                                    pixels(y - kGlyphDistance), 0, 100);
    }
    const teskel::type::Rect frame = Veltolib::ButtonLanguage()->GetBRect(0);
    const auto half = [](int32_t length) { return static_cast<float>(length) * kSize; };
    // The area keeps the unpressed size. If it grew with the picture, a finger at the edge would
    // meet a different area once pressed.
    VfGameView::AddTouch(&g, kButtonId, centerX + half(frame.X), centerY + half(frame.Y), half(frame.Width),
                         half(frame.Height), kButtonValue);

    // The exchange comes last, so the flag is set only when the warning is really shown, and then
    // once.
    if (Config::DEBUG && !Graphics::IsAutoTextLayout() && !std::exchange(warningTextLayout_, true)) {
        VeltoPlugin::ShowToast(
            Language::LT(u"自動テキストレイアウトが無効になっています。\n"
                         u"Graphics.SetAutoTextLayout() を使って有効にする事を推奨します。"),
            1);
    }
}

bool LanguageChoice::IsButton(const teskel::surface::TouchEvent& e) {
    return e.component->id == kButtonId && e.component->value == kButtonValue;
}

// ---- The panel

void LanguageChoice::Init() {
    // Another mode that was asked for stays as it is; the normal one alone gives way when creating
    // is off.
    if (mode_ == kNormal && !Language::IsLanguageCreate()) mode_ = kWithoutCreating;
}

bool LanguageChoice::Update() {
    // The first call just opens the panel. Later calls return false until the panel has finished,
    // and true ends the wait.
    if (!std::exchange(start_, true)) {
        OpenPanel();
        return false;
    }
    if (!VeltoPlugin::IsLanguagePanelFinish()) return false;
    const Array<String> result = VeltoPlugin::GetLanguagePanelResult();
    // A null first entry means no answer, so nothing changes. The second entry is the text that
    // goes with some answers, such as the address to download from.
    if (!result[0].IsNull()) Act(java::lang::JInteger::ParseInt(result[0]), result[1]);
    return true;
}

void LanguageChoice::OpenPanel() {
    languages_ = ListLanguages();
    std::vector<String> titles;
    int32_t index = 0;
    for (const Language::PackFiles& pack : languages_) {
        // The size before the push is this pack's own index. If none matches the current pack, the
        // first is preselected.
        if (pack.Files == Language::GetLanguagePackFile()) index = static_cast<int32_t>(titles.size());
        titles.push_back(pack.Title);
    }
    if (langDownloadUrl_.IsNull()) langDownloadUrl_ = Language::GetCustomLanguagePackLocation();
    // The titles stand in the order of languages_, because Act uses the answer as an index into
    // it.
    VeltoPlugin::StartLanguagePanel(titles, index, langDownloadUrl_, mode_);
}

void LanguageChoice::Act(int32_t answer, const String& text) {
    // The named answers are tested first; what remains is an index, and one outside the list is
    // ignored.
    if (answer == kGuide) {
        Canvas::OpenBrowser(Config::URL_LANGUAGE_GUIDE);
    } else if (answer == kDownload) {
        langDownloadUrl_ = text;
        Download();
    } else if (answer == kUpload) {
        form_.Push(New<HttpForm>(std::bind_front(UploadTemplate, text == u"ja"), OpenTemplatePage));
    } else if (answer >= 0 && answer < std::ssize(languages_)) {
        const String& file = languages_[static_cast<size_t>(answer)].Files;
        // Choosing the language in use does nothing, so the callback doesn't run either.
        if (file != Language::GetLanguagePackFile()) Switch(file, nullptr);
    }
}

void LanguageChoice::Download() {
    // The worker gets its own copy of the address, so it doesn't read a member that the UI thread
    // may change.
    const auto fetch = [url = langDownloadUrl_](HttpForm&, HttpForm::ResultData& result) {
        result.Add(u"data", Value::Box(teskel::io::Http::Connect(url, nullptr, false)));
    };
    // The failure handler is copied as well, so the routine doesn't need this panel to be alive
    // when the download ends.
    const auto wait = New<HttpForm>(fetch, [failed = onFailure_](HttpForm&, HttpForm::ResultData& result) {
        if (result.Succeed) return Switch(langDownloadUrl_, result.Get(u"data").As<Bytes>());
        failed(result.Error);
    });
    // Otherwise the form would show the error itself and the handler would not hear of it.
    wait->ProcessError = false;
    form_.Push(wait);
}

// Data is null for a pack from the list and holds the fetched bytes after a download. The callback
// runs only once the pack has been accepted.
void LanguageChoice::Switch(const String& file, const Bytes& data) {
    // A copy, because the title replaces it each time that it draws the button.
    if (const auto callback = callback_; Language::SetLanguagePack(file, data, true) && callback) callback();
}

}  // namespace tarnwick::velto::framework::system::form
