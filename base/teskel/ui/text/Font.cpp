#include "base/teskel/ui/text/Font.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/Number.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using util::Language;

constexpr std::array kPresets{12, 24, 30};
constexpr std::array kStyles{host::FontStyle::Normal, host::FontStyle::Bold, host::FontStyle::Italic};

std::vector<bool>& LocalizeSettings() {
    static std::vector<bool> settings;
    return settings;
}

}  // namespace

void Font::SetSize(int32_t size, bool usePreset) {
    size_ = size;
    usePreset_ = usePreset;
    const bool isPreset = usePreset && size >= 0 && size < static_cast<int32_t>(kPresets.size());
    usedSize_ = (isPreset ? kPresets[static_cast<size_t>(size)] : size) * fontScale_ / 100;
}

void Font::UpdateFontScale() {
    if (fontScale_ == requestFontScale_) return;
    fontScale_ = requestFontScale_;
    SetSize(size_, true);
}

host::TextStyle Font::GetGUIStyle(int32_t size) const {
    const size_t style = static_cast<size_t>(std::clamp(style_, STYLE_PLAIN, STYLE_ITALIC));
    return {.size = size, .style = kStyles[style]};
}

// ---- Widths

float Font::StringWidthF(const TextFormat* /*lf*/, const String& text) const {
    if (text.IsNull()) return 0;
    if (IsNeedLocalizeScale()) {
        Font smaller = *this;
        smaller.SetSize(GetLocalizeScale(), true);
        LockLocalizeSetting();
        const float width = smaller.StringWidthF(text);
        UnlockLocalizeSetting();
        return width;
    }
    const IApplication* application = IApplication::GetCurrentApp();
    const float ratio = application ? application->GetScaleRatio() : 100;
    const host::TextStyle style = GetGUIStyle(ToInt(ratio * static_cast<float>(usedSize_) / 100 + 0.001f));

    // A blank counts as wide as a dot.
    static std::u16string letters;
    letters = Language::TranslateText(text, true).View();
    std::replace(letters.begin(), letters.end(), u' ', u'.');
    return host::Text::Measure(letters, style).width * 100 / ratio;
}

int32_t Font::StringWidth(const TextFormat* lf, const String& text) const {
    return ToInt(StringWidthF(lf, text) + 0.01f);
}

// ---- The smaller size of other languages

bool Font::IsNeedLocalizeScale() const {
    const std::vector<bool>& settings = LocalizeSettings();
    const bool on = settings.empty() ? Config::LOCALIZE_FONT_SCALE : settings.back();
    return on && !localizeSettingLock_ && usedSize_ > 5 && !Language::Japanese();
}

int32_t Font::GetLocalizeScale() const {
    constexpr float kSmaller = 0.83f;
    const int32_t size = ToInt(kSmaller * static_cast<float>(usedSize_) + 0.1f);
    return usedSize_ < 10 ? std::max(size, usedSize_ - 1) : size;
}

void Font::PushLocalizeSetting(bool on) {
    LocalizeSettings().push_back(on);
}

void Font::PopLocalizeSetting() {
    if (!LocalizeSettings().empty()) LocalizeSettings().pop_back();
}

void Font::ClearLocalizeSettings() {
    LocalizeSettings().clear();
}

}  // namespace tarnwick::velto::teskel::ui
