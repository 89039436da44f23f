/*
 * Turns a requested size into a line height, measures and draws texts in it, and picks the letters
 * for the player's language. Heights come from SetSize, where presets and the scale of the
 * language pack meet; Init, Set, Shrink and UpdateFontScale go through it. To measure,
 * StringWidthF goes to the UI thread, translates, lets a FontScope set the size on a copy and sums
 * the letters with a Ruler, or hands marked-up texts to TextLayout. The chosen letters and the
 * pushed localize settings are shared by all fonts.
 */
#include "base/teskel/ui/text/Font.h"

#include <algorithm>
#include <vector>

#include "base/Number.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/FontScope.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using util::Language;

int32_t WholeWidth(float width) {
    return ToInt(width + 0.01f);
}

// The least that must be asked for to get letters of this height.
int32_t SizeOf(int32_t height, int32_t scale) {
    // Rounds up, as SetSize rounds down: for a height of 10 at scale 83 this gives 13, and 13 * 83
    // / 100 is 10 again, while 12 would give 9.
    return (height * 100 + scale - 1) / scale;
}

float ScreenRatio() {
    const IApplication* application = IApplication::GetCurrentApp();
    const float ratio = application ? application->GetScaleRatio() : 0;
    // Ruler divides by this, so it must not be 0: without an application, or with a ratio that is
    // not positive, 100 is used.
    return ratio > 0 ? ratio : 100;
}

// The code comes from a language pack, and must not lead to other files.
bool IsName(const String& part) {
    return !part.IsNullOrEmpty() && std::ranges::all_of(part.View(), [](char16_t unit) {
        return (unit >= u'a' && unit <= u'z') || (unit >= u'0' && unit <= u'9');
    });
}

// Those made for the country come first, then those for the language.
std::shared_ptr<host::Font> LoadLetters(const String& code) {
    const std::vector<String> parts = code.ToLower().Trim().Split(u'-');
    std::vector<String> endings;
    // For "pt-BR" the endings are -pt-br, then -pt, then the general ones, and the first file that
    // loads wins. A code whose first part is no plain name gets just the general ones.
    if (IsName(parts[0])) {
        if (parts.size() > 1 && IsName(parts[1])) endings.push_back(u"-" + parts[0] + u"-" + parts[1]);
        endings.push_back(u"-" + parts[0]);
    }
    if (Language::Japanese()) endings.emplace_back(u"-ja");
    endings.emplace_back(u"");
    for (const String& ending : endings) {
        if (auto letters = host::Font::Load("Fonts/default" + ending.ToUtf8())) return letters;
    }
    return nullptr;
}

}  // namespace

// ---- Size and style

void Font::Init() {
    isDisposed_ = false;
    face_ = FACE_PROPORTIONAL;
    SetSize(SIZE_SMALL, true);
    SetStyle(STYLE_PLAIN);
}

void Font::Set(const Font& other) {
    isDisposed_ = false;
    useFontTexture_ = other.useFontTexture_;
    SetSize(other.size_, other.usePreset_);
    SetStyle(other.style_);
}

void Font::SetSize(int32_t size, bool usePreset) {
    size_ = size;
    usePreset_ = usePreset;
    const bool isPreset = usePreset && size >= SIZE_SMALL && size <= SIZE_LARGE;
    // Size 1 as a preset is 24, which a scale of 83 turns into 24 * 83 / 100 = 19. Without
    // usePreset the 1 itself is scaled.
    usedSize_ = (isPreset ? HEIGHT[static_cast<size_t>(size)] : size) * fontScale_ / 100;
}

// By one pixel where the scale of the language pack allows that.
void Font::Shrink() {
    const int32_t before = usedSize_;
    // Starts from the size that gives the present height and goes down until the height falls. At
    // scale 50, 12 comes from 24, and 23 gives 11; at scale 200 it comes from 6, and 5 gives 10,
    // two pixels less.
    for (int32_t size = SizeOf(before, fontScale_); size >= 0 && usedSize_ >= before; size--)
        SetSize(size, false);
}

void Font::UpdateFontScale() {
    if (fontScale_ == requestFontScale_) return;
    fontScale_ = requestFontScale_;
    SetSize(size_, usePreset_);
}

void Font::Draw(Graphics& g, const String& text, float x, float y) const {
    IApplication::RunOnUiThread([&] {
        const auto lettering = pushed::Font(g, *this);
        g.DrawString(text, x, y);
    });
}

// ---- Widths

float Font::StringWidthF(const TextFormat* lf, const String& text) const {
    if (text.IsNull() || isDisposed_) return 0;
    return IApplication::RunOnUiThread([&] {
        const String translated = LT_DISABLE_TEXTLAYOUT ? text : Language::TranslateText(text, true);
        if (Graphics::PeekAutoTextLayout() && translated.IndexOf(u'<') >= 0)
            return StringWidthF2(lf, translated);
        // The scope changes the font it is given, so it gets a copy. The Ruler must come after it,
        // as it reads the height once, when it is made.
        Font font = *this;
        const FontScope scope(font, lf);
        return Ruler(font).Width(Language::UnicodeToChanakya(translated).View());
    });
}

float Font::StringWidthF2(const TextFormat* lf, const String& text) const {
    return text.IsNull() || isDisposed_ ? 0 : TextLayout::StringWidthF(lf, *this, text);
}

int32_t Font::StringWidth(const TextFormat* lf, const String& text) const {
    return WholeWidth(StringWidthF(lf, text));
}

int32_t Font::StringWidth2(const TextFormat* lf, const String& text) const {
    return WholeWidth(StringWidthF2(lf, text));
}

// Holds a bare pointer to the letters. GetDefaultGUIFont replaces them when the language changes,
// so a ruler is for use at once and not to be kept.
Font::Ruler::Ruler(const Font& font)
    : letters_((GetFont() ? GetFont() : host::Font::Default()).get()),
      ratio_(ScreenRatio()),
      isPicture_(font.useFontTexture_) {
    // At a ratio of 150 a height of 12 becomes 18 pixels. Advances are multiplied by that whole
    // number, and Width divides by the ratio again to get drawing units.
    const int32_t size = ToInt(ratio_ * static_cast<float>(font.usedSize_) / 100 + 0.001f);
    size_ = static_cast<float>(isPicture_ ? size * GetFontTextureScale() / 100 : size);
}

// In a label a blank counts as wide as a dot.
float Font::Ruler::Pixels(char32_t letter) const {
    return letters_->Advance(letter == U' ' && !isPicture_ ? U'.' : letter) * size_;
}

float Font::Ruler::Width(std::u16string_view text) const {
    if (isPicture_)
        return native::VeltoPlugin::GetFontTextureSize(String(text), ToInt(size_)).Width * 100 / ratio_;
    float pixels = 0;
    while (!text.empty())
        pixels += Pixels(host::Text::TakeLetter(text));
    return pixels * 100 / ratio_;
}

int32_t Font::GetFontTextureScale() {
    return Config::TESKEL_EDITOR ? 75 : 100;
}

// ---- The letters of the device

const std::shared_ptr<host::Font>& Font::GetDefaultGUIFont() {
    static std::shared_ptr<host::Font> letters;
    static String language;  // for which they were chosen
    const String code = Language::GetLanguageCode();
    if (code == language) return letters;
    letters = LoadLetters(code);
    // The exchange returns the language before, which is null at the first choice, so the cache is
    // cleared only on a change. A failed load is remembered too, and not tried again until the
    // code changes.
    if (!std::exchange(language, code).IsNull()) TextLayout::ClearCache();
    return letters;
}

const std::shared_ptr<host::Font>& Font::GetFont() {
    static const std::shared_ptr<host::Font> usual;
    return FONT_CANCEL ? usual : GetDefaultGUIFont();
}

host::FontStyle Font::GetFontStyle() const {
    return STYLE[static_cast<size_t>(std::clamp(style_, STYLE_PLAIN, STYLE_ITALIC))];
}

host::TextStyle Font::GetGUIStyle(int32_t size) const {
    return {.font = GetFont(), .size = size, .style = GetFontStyle()};
}

// ---- The smaller size of other languages

bool Font::IsNeedLocalizeScale() const {
    const auto& [pushed, isLocked] = localizeSettings_;
    const bool on = pushed.empty() ? Config::LOCALIZE_FONT_SCALE : pushed.back();
    return on && !isLocked && usedSize_ > 5 && !Language::Japanese();
}

int32_t Font::GetLocalizeScale() const {
    constexpr float kSmaller = 0.83f, kAsian = 0.98f;
    const String code = Config::ASIA_FONT_SCALE ? Language::GetLanguageCode().ToLower() : String(u"");
    const float factor = code.StartsWith(u"ko") || code.StartsWith(u"zh") ? kAsian : kSmaller;
    // With kSmaller, 24 gives 20. 9 gives 7.57, but below 10 the loss is held to one pixel, so the
    // result is 8.
    const int32_t height = ToInt(factor * static_cast<float>(usedSize_) + 0.1f);
    // The scale of the language pack is in the height already, and SetSize will apply it.
    return SizeOf(usedSize_ < 10 ? std::max(height, usedSize_ - 1) : height, fontScale_);
}

Font::LocalizeSettings Font::localizeSettings_;

void Font::PushLocalizeSetting(bool on) {
    localizeSettings_.pushed.push_back(on);
}

void Font::ClearLocalizeSettings() {
    localizeSettings_.pushed.clear();
}

Font::LocalizeSettings Font::ExchangeLocalizeSettings(LocalizeSettings settings) {
    return std::exchange(localizeSettings_, std::move(settings));
}

void Font::PopLocalizeSetting() {
    // The list can be empty here when ClearLocalizeSettings ran between a push and its pop.
    if (!localizeSettings_.pushed.empty()) localizeSettings_.pushed.pop_back();
}

}  // namespace tarnwick::velto::teskel::ui
