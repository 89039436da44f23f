// A size and a style of letters, and how wide texts are in them. Sizes are heights of a line in drawing
// units; 0, 1 and 2 can stand for three presets. The letters themselves are those of the player's language,
// and languages other than Japanese are written a little smaller, as long as that is switched on.
//
// A font is a plain value. Any thread may measure with it, and waits while the UI thread does so.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <vector>

#include "base/String.h"
#include "host/drawing/Text.h"

namespace tarnwick::velto::teskel::ui {

class Graphics;
class TextFormat;

class Font {
public:
    static constexpr int32_t SIZE_SMALL = 0, SIZE_MEDIUM = 1, SIZE_LARGE = 2;
    static constexpr int32_t STYLE_PLAIN = 0, STYLE_BOLD = 1, STYLE_ITALIC = 2;
    static constexpr int32_t FACE_SYSTEM = 0, FACE_MONOSPACE = 1, FACE_PROPORTIONAL = 2;
    static constexpr std::array<int32_t, 3> HEIGHT{12, 24, 30};  // of the presets
    static constexpr std::array<int32_t, 3> WIDTH{6, 12, 15};    // of their narrow letters
    static constexpr std::array STYLE{host::FontStyle::Normal, host::FontStyle::Bold,
                                      host::FontStyle::Italic};

    Font() { Init(); }
    void Init();                  // small and plain
    void Set(const Font& other);  // its size and style, not its face
    void Copy(const Font& other) { *this = other; }
    void Dispose() { isDisposed_ = true; }  // from now on all texts measure 0

    void SetSize(int32_t size, bool usePreset);
    void Shrink();  // to the next smaller height
    void SetStyle(int32_t style) { style_ = style; }
    void SetFace(int32_t face) { face_ = face; }  // remembered, but all faces look the same
    int32_t GetSize() const { return size_; }
    int32_t GetStyle() const { return style_; }
    int32_t GetFace() const { return face_; }

    int32_t GetHeight() const { return usedSize_; }
    float GetWidth() const { return static_cast<float>(usedSize_) * 0.5f; }  // of a narrow letter
    float GetOffset() const { return requestFontOffset_ * static_cast<float>(usedSize_) / 12; }
    int32_t GetFontScale() const { return fontScale_; }

    bool Equals(const Font& other) const {
        return face_ == other.face_ && size_ == other.size_ && style_ == other.style_;
    }

    void Draw(Graphics& g, const String& text, float x, float y) const;

    // ---- Widths of texts as they are drawn: translated, and in the size that the language or the format
    // gives them. The names that end in 2 take mark-up, as the others do while the automatic layout is on.
    float StringWidthF(const String& text) const { return StringWidthF(nullptr, text); }
    float StringWidthF(const TextFormat* lf, const String& text) const;
    int32_t StringWidth(const String& text) const { return StringWidth(nullptr, text); }
    int32_t StringWidth(const TextFormat* lf, const String& text) const;
    float StringWidthF2(const String& text) const { return StringWidthF2(nullptr, text); }
    float StringWidthF2(const TextFormat* lf, const String& text) const;
    int32_t StringWidth2(const String& text) const { return StringWidth2(nullptr, text); }
    int32_t StringWidth2(const TextFormat* lf, const String& text) const;
    static inline bool LT_DISABLE_TEXTLAYOUT = false;  // on: texts are measured without being translated

    // Measures letters just as they stand, for whoever has many to measure. UI thread only.
    class Ruler {
    public:
        explicit Ruler(const Font& font);
        float Width(char32_t letter) const { return Pixels(letter) * 100 / ratio_; }
        float Width(std::u16string_view text) const;

    private:
        float Pixels(char32_t letter) const;

        const host::Font* letters_;
        float ratio_;  // of the screen, in percent: letters have a whole number of its pixels
        float size_;   // that number
        bool isPicture_;
    };

    // Texts are pictures, painted once, in place of labels.
    bool useFontTexture_ = false;
    static int32_t GetFontTextureScale();  // of their letters, in percent

    // ---- The letters of the device. UI thread only.
    // Those made for the player's language, else the usual ones; null when there are none at all.
    static const std::shared_ptr<host::Font>& GetDefaultGUIFont();
    static inline bool FONT_CANCEL = false;               // on: the usual ones in every language
    static const std::shared_ptr<host::Font>& GetFont();  // those in force; null stands for the usual ones
    host::FontStyle GetFontStyle() const;
    host::TextStyle GetGUIStyle(int32_t size) const;  // for letters of `size` pixels

    // ---- What a language pack asks of all fonts. A font that exists follows with UpdateFontScale().
    static void SetScale(int32_t percent) { requestFontScale_ = percent; }
    static int32_t GetScale() { return requestFontScale_; }
    static void SetOffset(float offset) { requestFontOffset_ = offset; }  // for a line of 12
    void UpdateFontScale();
    void AdjustFontSize(float /*ratio*/) { UpdateFontScale(); }  // sizes are the same at every ratio

    // ---- The smaller size of other languages. UI thread only.
    bool IsNeedLocalizeScale() const;
    int32_t GetLocalizeScale() const;  // the size for it
    static void PushLocalizeSetting(bool on);
    static void PopLocalizeSetting();
    static void ClearLocalizeSettings();
    // While this is locked, texts keep their full size, whatever is pushed.
    static void LockLocalizeSetting() { localizeSettings_.isLocked = true; }
    static void UnlockLocalizeSetting() { localizeSettings_.isLocked = false; }
    // Replaces all these settings at once, and returns those that were in force.
    struct LocalizeSettings {
        std::vector<bool> pushed;
        bool isLocked = false;
    };
    static LocalizeSettings ExchangeLocalizeSettings(LocalizeSettings settings);

private:
    static inline std::atomic<int32_t> requestFontScale_ = 100;
    static inline std::atomic<float> requestFontOffset_ = 0;
    static LocalizeSettings localizeSettings_;

    int32_t size_ = 0;      // as it was asked for
    int32_t usedSize_ = 0;  // the height that came of it
    int32_t style_ = STYLE_PLAIN;
    int32_t face_ = FACE_PROPORTIONAL;
    int32_t fontScale_ = requestFontScale_;
    bool usePreset_ = true;
    bool isDisposed_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
