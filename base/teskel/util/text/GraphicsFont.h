// Decorated captions, with a gradient, outlines and a shadow, that were painted ahead of time for each
// language: "graphics_font/en-us/gameclear.png". Whoever draws one has something else ready for languages
// that lack it. UI thread only.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class Image;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::teskel::util {

class GraphicsFont {
public:
    // How a caption looks. Its hash is stored beside the picture, and tells whether that is still the right
    // one.
    class Data : public Object {
    public:
        using Colors = std::vector<host::Color>;

        Data();
        // The colours as texts, with "|" between those of a list: "41,255,122|182,255,128".
        Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize,
             const String& fontColors, const String& fontColorEasing, const String& shadowColor,
             const String& outlineColors);
        Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize,
             const Array<int32_t>& fontColors, const Array<int32_t>& fontColorEasing, int32_t shadowColor,
             const Array<int32_t>& outlineColors);
        Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize, Colors fontColors,
             const Array<int32_t>& fontColorEasing, const host::Color& shadowColor, Colors outlineColors);

        void Dispose();
        int32_t GetHashCode() const override;

        String File;  // without an ending
        String Text;
        int32_t FontSize = 12;
        int32_t WideSize = 0;  // by how much the letters are thicker
        Colors FontColors{{0, 0, 0, 1}};
        Array<int32_t> FontColorEasing;  // between each two of them; may be null
        Colors OutlineColors;
        host::Color ShadowColor{0, 0, 0, 0};

        Ref<ui::Image> image_;  // twice as large as it is drawn
        String langCode_;
        int32_t hashCode_ = 0;  // the stored one; 0 when it was not read
    };

    // False when the language has no such picture. It is made smaller to fit `widthMax`, unless that is -1.
    static bool Draw(ui::Graphics& g, const String& file, float x, float y, int32_t widthMax, int32_t anchor);

    // Null when there is none, or it was painted for another hash; 0 takes any.
    static Ref<Data> Search(const String& file, int32_t hashCode = 0);
    static String GetFolder();
    static void Clear();

    // In the editor, asks for a picture to be painted unless the right one is there.
    static void Create(const Ref<Data>& data, bool enforce);
    static inline std::vector<Ref<Data>> taskList_;  // those that were asked for

    static host::Color GetColor(const String& text);  // "red,green,blue" and maybe alpha; none is transparent
    static Array<int32_t> GetInts(const String& text);  // "-80,80"; null for null
};

}  // namespace tarnwick::velto::teskel::util
