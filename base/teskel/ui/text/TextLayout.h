// A text with mark-up (see Markup.h), translated and laid out in a box: wrapped, aligned, made smaller until
// it fits, and revealed as by a typewriter. Most texts need no object of their own:
//
//     TextLayout::Draw(g, u"<co=FF0000>満席</co>です", x, y, width, height, color, 4,
//     Graphics::ANCHOR_CENTER);
//
// Whoever reveals or scrolls a text keeps one:
//
//     layout.SetSize(200, 48);
//     layout.SetText(text);
//     layout.Frame();              in each update; or Flush(), once
//     layout.Draw(g, x, y);
//
// Any thread may set a text and fill the tables that all texts share, and waits while the UI thread does so.
// The code lies in TextLayout.cpp and, by subject, in TextLayoutLines, …Ruby, …Cache and …Tables.cpp.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/ui/text/TextBlock.h"

namespace tarnwick::velto::teskel::ui {

class Pictograph;
class Seb;

class TextLayout : public Object {
public:
    static constexpr float kUnbounded = -1;  // as a width or height of the box

    TextLayout();  // shrinks texts in other languages than Japanese, for which the boxes were made
    TextLayout(bool autoScale, bool localizeFontEnable);
    void Init();
    void Dispose();

    // ---- These hold from the next text on
    void SetSize(float width, float height) { width_ = width, height_ = height; }
    void AdjustSize();  // cuts the box down to whole lines
    void SetLineSpace(int32_t lineSpace) { lineSpace_ = lineSpace; }
    void SetAnchor(int32_t anchor) { anchor_ = anchor; }
    void SetColor(int32_t color) { color_ = color; }
    void SetFont(const Font& font);
    void SetFontSize(int32_t size);
    void SetMultiLine(bool on) { multiLine_ = on; }  // off: only line feeds begin a new line
    void SetTextFormat(bool on) { format_ = on; }    // on: "、" and "。" hang past the end of a full line
    void SetLocalizeFontEnable(bool on) { localizeFontEnable_ = on; }
    void SetGraphicsScale(float percent) { scaleRatio_ = percent; }
    void SetRubyEnable(bool on) { rubyEnable_ = on; }  // words of the dictionary get their readings
    // While developing: a red frame shows when the text had to shrink below this size; -1 is the font's.
    void SetTextCheckSize(int32_t size);

    void SetText(const String& text);  // null is empty

    const String& GetText() const { return text_; }
    const Font& GetFont() const { return font_; }
    int32_t GetColor() const { return color_; }
    int32_t GetAnchor() const { return anchor_; }
    int32_t GetLineSpace() const { return lineSpace_; }

    // ---- What came of it
    const std::vector<TextBlock>& GetBlocks() const { return textBlocks_; }
    int32_t GetLength() const { return length_; }       // in units of the typewriter
    float GetTextWidthF() const { return textWidth_; }  // of the widest line
    int32_t GetTextWidth() const;
    int32_t GetHeight() const;  // down to the end of the last letters
    int32_t GetLineHeight() const;
    int32_t GetLineStep() const { return GetLineHeight() + lineSpace_; }
    // The size of the first letters, and what it was before they shrank; -1 without any.
    int32_t GetRenderingFontSize() const;
    int32_t GetRenderingRequestFontSize() const { return textBlocks_.empty() ? -1 : requestFontSize_; }
    // The box; it grows for a text that doesn't even fit in the smallest letters.
    float GetRenderingWidthF() const { return width_; }
    float GetRenderingHeightF() const { return height_; }
    int32_t GetRenderingWidth() const { return ToInt(width_); }
    int32_t GetRenderingHeight() const { return ToInt(height_); }

    // ---- The typewriter. A new text shows nothing yet.
    void Frame();  // goes by the clock; each further call in one frame adds 50 milliseconds
    void Flush();  // shows all
    void Reset();  // begins anew
    bool IsEnd() const { return pos_ >= End(); }
    void SetSpeed(int32_t speed);  // 1000 is a letter in 50 milliseconds; faster where words are long
    int32_t GetSpeed() const { return speed_; }
    int32_t GetNextHeight() const;  // down to the end of the line that is being written
    int32_t StringWidth() const;    // from the first letter to behind the last that shows

    // The text is moved up in its box by `scrollV`.
    void Draw(Graphics& g, float x, float y, float scrollV = 0);

    // ---- A text in one call, in the context's font. It is wrapped when there is a space between lines, and
    // made smaller until it fits a box that has a height. The result says where it came to lie: its x in the
    // box and its width, its y and the height of the box.
    static type::RectF Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y, float w,
                            float h, int32_t color, int32_t lineSpace, int32_t anchor, bool ruby = false);
    static type::RectF Draw(Graphics& g, const String& text, float x, float y, float w, float h,
                            int32_t color, int32_t lineSpace, int32_t anchor, bool ruby = false) {
        return Draw(nullptr, g, text, x, y, w, h, color, lineSpace, anchor, ruby);
    }
    static type::RectF Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y,
                            int32_t color, int32_t anchor, bool ruby = false);
    static type::RectF Draw(Graphics& g, const String& text, float x, float y, int32_t color, int32_t anchor,
                            bool ruby = false) {
        return Draw(nullptr, g, text, x, y, color, anchor, ruby);
    }
    // Of its widest line.
    static float StringWidthF(const TextFormat* lf, const Font& font, const String& text);
    static float StringWidthF(const Font& font, const String& text) {
        return StringWidthF(nullptr, font, text);
    }
    static int32_t StringWidth(const TextFormat* lf, const Font& font, const String& text);
    static int32_t StringWidth(const Font& font, const String& text) {
        return StringWidth(nullptr, font, text);
    }

    // ---- The layouts of those calls are kept: at least all that were used in this frame and the last
    static constexpr int32_t DEFAULT_CACHE_SIZE = 20;
    struct CacheKey {
        int32_t HashCode = 0;  // of the text
        float Width = 0, Height = 0;
        int32_t Color = 0, LineSpace = 0, Anchor = 0;
        int32_t Font = 0;  // its size
        float ScaleRatio = 0;
        String Text;
        bool operator==(const CacheKey&) const = default;
    };
    static Ref<TextLayout> SearchCache(const CacheKey& key);  // null when there is none
    static void AddCache(const CacheKey& key, const Ref<TextLayout>& lay);
    static void ClearCache();  // whenever texts would come out otherwise: another language, other letters
    static void SetCacheSize(int32_t size);  // to begin with
    static int32_t GetCacheSize();

    // ---- Texts without their tags; null stays null
    static String RemoveTag(const String& text);  // colours, sizes, styles, places, pictographs, line breaks
    static String RemovePositionTag(const String& text);
    static String RemoveColorTag(const String& text);

    // ---- Words that stand for others in every text
    static void SetReplaceWord(const String& from, const String& to);
    static void ClearReplaceWords();
    // First fills "<0>", "<1>" … with the tab-separated arguments.
    static String Replace(const String& text, const String& arguments = nullptr);

    // ---- Pictographs, see Pictograph.h. Adding one again changes it.
    static Ref<Pictograph> AddPictograph(const String& key, const Ref<Seb>& seb, int32_t frame, int32_t wait,
                                         int32_t x, int32_t y, int32_t margin, int32_t scale,
                                         bool enableColor);
    static Ref<Pictograph> GetPictograph(const String& key);  // null when there is none
    static void RemovePictograph(const String& key);
    static void ClearPictographs();

    // Off while outlines and shadows are drawn.
    static void SetPictographVisible(bool on) { pictographVisible_ = on; }
    static bool IsPictographVisible() { return pictographVisible_; }
    static void SetButtonVisible(bool on) { buttonVisible_ = on; }
    static bool IsButtonVisible() { return buttonVisible_; }
    // While developing: a green frame around every box.
    static void SetRenderRectVisible(bool on) { renderRectVisible_ = on; }
    static bool GetRenderRectVisible() { return renderRectVisible_; }

    // ---- Readings over Japanese words: one for the whole word, or one for each letter with "/" between them
    static void AddRuby(const String& word, const String& reading);
    static void AddRuby(const String& source);  // lines of "word|reading"
    static void ClearRuby();
    struct Ruby {
        String word_;
        std::vector<String> ruby_;
    };
    // The one that begins at a letter of a block. That of a tag is given out once.
    std::optional<Ruby> CheckRuby(int32_t textBlockIndex, int32_t charaIndex);

private:
    class Typesetter;
    static constexpr int32_t kUnit = 1000;  // the typewriter counts thousandths of a letter

    void SetReplacedText(const String& text);
    void LayOut();
    void MakeBlocks(const String& text, const Font& font);
    bool Overflows() const;
    // Sums of the widths of letters are not exact, and a box that was measured for a text must hold it.
    bool IsWider(float width) const { return width_ != kUnbounded && width > width_ + 0.001f; }
    Font WithoutPackScale() const;
    Font Localized(Font font) const;
    void _makeTextRubies(const Font& font);
    int64_t End() const { return int64_t{length_} * kUnit; }
    int64_t Written(int64_t millis) const;
    void ClipToBox(Graphics& g, float x, float y) const;
    void DrawBoxes(Graphics& g, float x, float y) const;
    void DrawBlocks(Graphics& g, float x, float y, float scrollV) const;
    static Ref<TextLayout> Find(const CacheKey& key, bool ruby);

    static inline bool pictographVisible_ = true;
    static inline bool buttonVisible_ = true;
    static inline bool renderRectVisible_ = false;

    // ---- What was asked for
    String text_ = u"";
    Font font_;
    int32_t color_ = 0;
    float width_ = kUnbounded, height_ = kUnbounded;
    int32_t lineSpace_ = 0;
    int32_t anchor_ = 0;
    float scaleRatio_ = 100;  // of the context that it was laid out for
    int32_t textCheckSize_ = 0;
    bool autoScale_ = false;
    bool multiLine_ = true;
    bool format_ = false;
    bool localizeFontEnable_ = true;
    bool rubyEnable_ = false;
    bool adjustFontSize_ = false;  // the scale of the language pack was taken out of the font

    // ---- What came of it
    std::vector<TextBlock> textBlocks_;
    std::map<int32_t, Ruby> macroRubiesTemp_;  // of tags, by their place in the text, until they are placed
    int32_t length_ = 0;
    float textWidth_ = 0;
    int32_t requestFontSize_ = -1;
    bool overArea_ = false;  // something lies outside of the box

    // ---- The typewriter
    int64_t pos_ = 0;
    int32_t speed_ = kUnit;
    int64_t beginTime_ = 0;   // 0 until it has begun
    int64_t timeOffset_ = 0;  // what further calls in one frame have added
    int32_t lastAppFrame_ = 0;
    int32_t draw_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
