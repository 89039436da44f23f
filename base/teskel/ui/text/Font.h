// A size and a style of letters, and how wide texts are in them. Sizes are heights of a line in drawing
// units; 0, 1 and 2 can stand for three presets. Languages other than Japanese are written a little smaller,
// as long as that is switched on. UI thread only.
#pragma once

#include <cstdint>

#include "base/String.h"
#include "host/Text.h"

namespace tarnwick::velto::teskel::ui {

class TextFormat;

class Font {
public:
    static constexpr int32_t SIZE_SMALL = 0, SIZE_MEDIUM = 1, SIZE_LARGE = 2;  // 12, 24 and 30
    static constexpr int32_t STYLE_PLAIN = 0, STYLE_BOLD = 1, STYLE_ITALIC = 2;
    static constexpr int32_t FACE_SYSTEM = 0, FACE_MONOSPACE = 1, FACE_PROPORTIONAL = 2;

    Font() { SetSize(SIZE_SMALL, true); }

    void SetSize(int32_t size, bool usePreset);
    void SetStyle(int32_t style) { style_ = style; }
    void SetFace(int32_t face) { face_ = face; }  // remembered, but all faces look the same
    int32_t GetSize() const { return size_; }
    int32_t GetStyle() const { return style_; }
    int32_t GetFace() const { return face_; }

    int32_t GetHeight() const { return usedSize_; }
    float GetWidth() const { return static_cast<float>(usedSize_) * 0.5f; }  // of a narrow letter
    float GetOffset() const { return requestFontOffset_ * static_cast<float>(usedSize_) / 12; }
    int32_t GetFontScale() const { return fontScale_; }

    // As the device takes it, for letters of `size` pixels.
    host::TextStyle GetGUIStyle(int32_t size) const;

    float StringWidthF(const String& text) const { return StringWidthF(nullptr, text); }
    float StringWidthF(const TextFormat* lf, const String& text) const;
    int32_t StringWidth(const String& text) const { return StringWidth(nullptr, text); }
    int32_t StringWidth(const TextFormat* lf, const String& text) const;

    bool Equals(const Font& other) const {
        return face_ == other.face_ && size_ == other.size_ && style_ == other.style_;
    }

    // Texts are pictures, painted once, in place of labels.
    bool useFontTexture_ = false;

    // ---- What a language pack asks of all fonts
    static void SetScale(int32_t percent) { requestFontScale_ = percent; }
    static void SetOffset(float offset) { requestFontOffset_ = offset; }  // for a line of 12
    void UpdateFontScale();

    // ---- The smaller size of other languages
    bool IsNeedLocalizeScale() const;
    int32_t GetLocalizeScale() const;  // the size for it
    static void PushLocalizeSetting(bool on);
    static void PopLocalizeSetting();
    static void ClearLocalizeSettings();
    // Texts that are drawn as part of another one are not made smaller twice.
    static void LockLocalizeSetting() { localizeSettingLock_ = true; }
    static void UnlockLocalizeSetting() { localizeSettingLock_ = false; }

private:
    static inline int32_t requestFontScale_ = 100;
    static inline float requestFontOffset_ = 0;
    static inline bool localizeSettingLock_ = false;

    int32_t size_ = 0;      // as it was asked for
    int32_t usedSize_ = 0;  // the height that came of it
    int32_t style_ = STYLE_PLAIN;
    int32_t face_ = FACE_PROPORTIONAL;
    int32_t fontScale_ = requestFontScale_;
    bool usePreset_ = true;
};

}  // namespace tarnwick::velto::teskel::ui
