// Fonts, and the settings that all texts share.
#include <algorithm>

#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {

using native::VeltoPlugin;
using util::Language;

// SetFont carries useFontTexture_ over, so a reset leaves that choice as it was.
void Graphics::ResetFont() {
    Font::UnlockLocalizeSetting();
    Font::ClearLocalizeSettings();
    fontStack_.clear();
    autoTextLayoutStack_.clear();
    fontScaleOffsetEnable_ = true;
    TextLayout::SetPictographVisible(true);
    SetFont(Font());
}

// The way texts are drawn is the context's, not the font's.
void Graphics::SetFont(const Font& font) {
    // Read before the assignment overwrites it. After PushFontTexture(true), a font whose own flag
    // is false is therefore still drawn as a picture.
    const bool useFontTexture = font_->useFontTexture_;
    *font_ = font;
    font_->useFontTexture_ = useFontTexture;
    font_->UpdateFontScale();
}

Font Graphics::GetFont() const {
    return *font_;
}

void Graphics::PushFont() {
    fontStack_.push_back(*font_);
}

void Graphics::PushFont(const Font& font) {
    const Font next = font;  // it may lie on the stack
    PushFont();
    SetFont(next);
}

// Works on a copy of the current font, so all but the size stays the same.
void Graphics::PushFont(int32_t size) {
    Font font = *font_;
    font.SetSize(size, true);
    PushFont(font);
}

void Graphics::PopFont() {
    Font font;
    // Goes through SetFont, so the font's scale is worked out again and the flag stored with the
    // old font is ignored.
    if (TakeTop(fontStack_, font)) SetFont(font);
}

// Kept on a stack of its own, so these pairs need not be nested neatly with PushFont and PopFont.
void Graphics::PushFontTexture(bool use) {
    useFontTextureStack_.push_back(font_->useFontTexture_);
    font_->useFontTexture_ = use;
}

void Graphics::PopFontTexture() {
    TakeTop(useFontTextureStack_, font_->useFontTexture_);
}

int32_t Graphics::StringWidth(const TextFormat* lf, const String& text) const {
    return font_->StringWidth(lf, text);
}

float Graphics::StringWidthF(const TextFormat* lf, const String& text) const {
    return font_->StringWidthF(lf, text);
}

// ---- Texts that must fit

int32_t Graphics::GetFontSize(int32_t widthMax, std::span<const String> strings) {
    constexpr int32_t kSmallest = 5;  // taken without measuring
    const auto fits = [&] {
        return std::all_of(strings.begin(), strings.end(), [&](const String& text) {
            return StringWidth(Language::LT(text, u"")) <= widthMax;
        });
    };
    // -1 says that the current size will do, also when there are no strings at all.
    // BeginReduceFont turns it into 0.
    if (fits()) return -1;
    // From a height of 20, the sizes 19 down to 6 are measured one by one, and 5 is the answer if
    // none of them fits. A font that begins at 5 gets 4 at once.
    for (int32_t size = font_->GetHeight() - 1;; size--) {
        if (size <= kSmallest) return size;
        // StringWidth measures with the current font, so the size on trial has to be pushed. It
        // holds for one round of the loop.
        const auto font = pushed::FontSize(*this, size);
        if (fits()) return size;
    }
}

// Returns by how much the font shrank, such as 4 when 20 became 16, and 0 when nothing was pushed.
int32_t Graphics::BeginReduceFont(int32_t widthMax, std::span<const String> strings) {
    if (Language::IsShortWords()) return 0;  // the texts were made to fit
    const int32_t before = font_->GetHeight(), size = GetFontSize(widthMax, strings);
    if (size == -1) return 0;
    PushFont(size);
    // Tells EndReduceFont whether there is a font to pop. One flag serves for all, so these pairs
    // cannot be nested.
    beginReduceFont_ = true;
    return before - size;
}

void Graphics::EndReduceFont() {
    if (beginReduceFont_) PopFont();
    beginReduceFont_ = false;
}

// ---- Texts as pictures
namespace {

// A painted text in the cache. Text, outline and the style's size, font and colour together are
// the key. The cache disposes of the image when the entry goes, so a caller should draw it at once
// and not keep it.
struct FontTexture {
    String text;
    host::TextStyle style;
    int32_t outline;  // how far the picture reaches beyond the text
    Ref<Image> image;
    int32_t lastFrame;
};

constexpr int32_t kKeptFrames = 40;
// The limit is soft: the list is compared before a new entry goes in, and it grows further while
// even its oldest entry is fresh.
constexpr size_t kManyTextures = 100;  // with more of them, a new one takes the place of the oldest …
constexpr int32_t kFreshFrames = 5;    // … unless that was drawn just now

// The ones used last come first.
std::vector<FontTexture>& FontTextures() {
    static std::vector<FontTexture> textures;
    return textures;
}

void RemoveExpiredFontTextures() {
    std::erase_if(FontTextures(), [](const FontTexture& texture) {
        // A picture last drawn in frame 100 stays through frame 140 and goes in frame 141. The
        // predicate sees each entry once, so no image is disposed of twice.
        if (IApplication::TotalFrames() - texture.lastFrame <= kKeptFrames) return false;
        texture.image->Dispose();
        return true;
    });
}

Ref<Image> PaintText(const String& text, const host::TextStyle& style, int32_t outline) {
    // The scale is a percentage: a size of 20 at 150 is painted at 30. The outline is passed on as
    // it is, because DrawFontTexture has already scaled it.
    const int32_t color = Graphics::ColorToArgb(style.color),
                  size = style.size * Font::GetFontTextureScale() / 100;
    return outline > 0
               ? VeltoPlugin::MakeFontTextureBold(text, color, size, outline, Graphics::GetOutlineQuality())
               : VeltoPlugin::MakeFontTexture(text, color, size);
}

// Painted solid: how far it is seen through is up to the draw.
Ref<Image> GetFontTexture(const String& text, host::TextStyle style, int32_t outline) {
    // Opacity thus stays out of the key, and a text that fades out finds the same picture in each
    // frame.
    style.color.a = 1;
    std::vector<FontTexture>& textures = FontTextures();
    const auto found = std::find_if(textures.begin(), textures.end(), [&](const FontTexture& each) {
        return each.outline == outline && each.style.size == style.size && each.style.font == style.font &&
               each.style.color == style.color && each.text == text;
    });
    if (found != textures.end()) {
        // Moves the found entry to the front and the ones before it back by one: A, B, C becomes
        // C, A, B. So the last entry is the one that has gone unused the longest, on which the
        // replacement below relies.
        std::rotate(textures.begin(), found, found + 1);
        textures[0].lastFrame = IApplication::TotalFrames();
        return textures[0].image;
    }
    if (textures.size() > kManyTextures &&
        IApplication::TotalFrames() - textures.back().lastFrame > kFreshFrames) {
        textures.back().image->Dispose();
        textures.pop_back();
    }
    const Ref<Image> image = PaintText(text, style, outline);
    // A failure is not stored, so the next draw tries to paint again.
    if (!image) return nullptr;
    if (IApplication* application = IApplication::GetCurrentApp())
        application->AddUpdatedEvent(&textures, RemoveExpiredFontTextures);
    textures.insert(textures.begin(), {text, style, outline, image, IApplication::TotalFrames()});
    return image;
}

}  // namespace

void Graphics::ClearFontTextures() {
    for (const FontTexture& texture : FontTextures())
        texture.image->Dispose();
    // The entries must go along with their images, or GetFontTexture would hand out pictures that
    // are disposed of.
    FontTextures().clear();
}

void Graphics::DrawFontTexture(const String& text, const host::TextStyle& style, float x, float y,
                               float scale) {
    // Bold texts get an outline of at least 1, since 0 would make PaintText choose the plain
    // picture.
    const int32_t outline = fontTextureBold_ ? std::max(ToInt(outlineWidth_ * scale), 1) : 0;
    const Ref<Image> image = GetFontTexture(text, style, outline);
    if (!image) return;
    // The picture is solid, so the opacity is taken from the colour of the text.
    const int32_t alpha = ToInt(style.color.a * 255), width = image->GetWidth(), height = image->GetHeight();
    PushRenderMode();
    const pushed::Pop popMode(*this, &Graphics::PopRenderMode);
    // The two weights add up to 255: an alpha of 128 leaves 127 for what is behind.
    if (alpha < 255)
        SetRenderMode(OP_ADD, alpha, 255 - alpha);
    else if (renderMode_.op == OP_REPL)
        SetRenderMode();  // the mode's ratio is already in the colour of the text
    // The picture is painted larger by scale and reaches beyond the text by the outline. With an
    // outline of 4 and a scale of 2, it starts 2 units further left and up, and 104 pixels cover
    // 52 units, which puts the text itself at x and y.
    const float around = static_cast<float>(outline) / scale;
    DrawScaledImage(image, x - around, y - around, static_cast<float>(width) / scale,
                    static_cast<float>(height) / scale, 0, 0, width, height);
}

// ---- Whether texts may hold mark-up

thread_local std::vector<bool> Graphics::autoTextLayoutStack_;

void Graphics::PushAutoTextLayout(bool enable) {
    autoTextLayoutStack_.push_back(enable);
}

// Returns the setting that was in force until now, not the one that follows. Without a push it is
// the default, and nothing is removed.
bool Graphics::PopAutoTextLayout() {
    const bool enable = PeekAutoTextLayout();
    if (!autoTextLayoutStack_.empty()) autoTextLayoutStack_.pop_back();
    return enable;
}

bool Graphics::PeekAutoTextLayout() {
    return autoTextLayoutStack_.empty() ? autoTextLayout_ : autoTextLayoutStack_.back();
}

}  // namespace tarnwick::velto::teskel::ui
