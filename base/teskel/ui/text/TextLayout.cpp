#include "base/teskel/ui/text/TextLayout.h"

#include <algorithm>
#include <vector>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr float kNoLimit = -1;
constexpr int32_t kSmallestSize = 2;

// Without tags; the name of a tag is letters, behind "=" comes its value.
String Without(String text, const String& names) {
    for (int32_t open = text.IndexOf(u'<'); open >= 0; open = text.IndexOf(u'<', open)) {
        const int32_t close = text.IndexOf(u'>', open);
        if (close < 0) break;
        const String name = text.Substring(open + 1, close - open - 1).Replace(u"/", u"").Split(u'=')[0];
        if (names.Contains(u"|" + name + u"|")) {
            text = text.Substring(0, open) + text.Substring(close + 1);
        } else {
            open++;
        }
    }
    return text;
}

float WidestLine(const Font& font, const std::vector<String>& lines) {
    float widest = 0;
    for (const String& line : lines)
        widest = std::max(widest, font.StringWidthF(line));
    return widest;
}

// Breaks lines between letters, as Japanese texts are.
std::vector<String> Wrap(const Font& font, const std::vector<String>& lines, float width) {
    std::vector<String> wrapped;
    for (const String& line : lines) {
        int32_t start = 0;
        for (int32_t end = 1; end <= line.Length(); end++) {
            if (end - start < 2 || font.StringWidthF(line.Substring(start, end - start)) <= width) continue;
            wrapped.push_back(line.Substring(start, end - 1 - start));
            start = end - 1;
        }
        wrapped.push_back(line.Substring(start));
    }
    return wrapped;
}

}  // namespace

String TextLayout::RemoveTag(const String& text) {
    return Without(text, u"|co|si|st|bl|po|pic|bo|br|btn|ff|em|rb|");
}

String TextLayout::RemoveColorTag(const String& text) {
    return Without(text, u"|co|");
}

float TextLayout::StringWidthF(const Font& font, const String& text) {
    return WidestLine(font, RemoveTag(text.Replace(u"<br>", u"\n")).Split(u'\n'));
}

type::RectF TextLayout::Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y,
                             int32_t color, int32_t anchor) {
    if (lf && !util::Language::Japanese()) {
        x = lf->GetX(x);
        y = lf->GetY(y);
        anchor = lf->GetAnchor(anchor);
    }
    return Draw(g, text, x, y, kNoLimit, kNoLimit, color, Graphics::GetLineSpace(), anchor);
}

type::RectF TextLayout::Draw(Graphics& g, const String& text, float x, float y, float width, float height,
                             int32_t color, int32_t lineSpace, int32_t anchor) {
    Graphics::PushAutoTextLayout(false);
    const Finally popLayout([] { Graphics::PopAutoTextLayout(); });
    const Finally restore([&, before = g.GetColor()] {
        g.SetColor(before);
        g.PopFont();
    });
    g.PushFont();
    g.SetColor(color);

    const String plain = RemoveTag(util::Language::TranslateText(text, true).Replace(u"<br>", u"\n"));
    std::vector<String> lines = plain.Split(u'\n');
    Font font = g.GetFont();
    if (width >= 0 && lineSpace > 0) lines = Wrap(font, lines, width);
    while (width >= 0 && font.GetHeight() > kSmallestSize && WidestLine(font, lines) > width)
        font.SetSize(font.GetHeight() - 1, false);
    g.SetFont(font);

    const int32_t lineHeight = font.GetHeight(), count = static_cast<int32_t>(lines.size());
    const float total = static_cast<float>(count * (lineHeight + lineSpace) - lineSpace);
    const float free = height < 0 ? -total : std::max(height - total, 0.0f);
    float lineY = y + (anchor & Graphics::ANCHOR_MIDDLE   ? free / 2
                       : anchor & Graphics::ANCHOR_BOTTOM ? free
                                                          : 0);
    float left = 0, right = 0;
    for (const String& line : lines) {
        const float lineWidth = font.StringWidthF(line), space = std::max(width, 0.0f) - lineWidth;
        const float offset = anchor & Graphics::ANCHOR_CENTER  ? space / 2
                             : anchor & Graphics::ANCHOR_RIGHT ? space
                                                               : 0;
        left = &line == &lines[0] ? offset : std::min(left, offset);
        right = std::max(right, offset + lineWidth);
        g.DrawString(line, x + offset, lineY);
        lineY += static_cast<float>(lineHeight + lineSpace);
    }
    return {left, y, right - left, height};
}

}  // namespace tarnwick::velto::teskel::ui
