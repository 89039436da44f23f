#include "host/drawing/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>
#include <vector>

namespace tarnwick::host {
namespace {

constexpr int32_t kPageSize = 512;
constexpr size_t kMostPages = 16;  // then all letters are painted anew: few are still in use
constexpr int32_t kGap = 1;        // transparent pixels between letters

// A letter is painted at four places between two pixels: its neighbours stay at an even distance, and its
// edges are as sharp as such places allow.
constexpr int32_t kShifts = 4;

struct Glyph {
    std::shared_ptr<Texture> texture;  // null: nothing to see
    Rect part;
    float left = 0, top = 0, width = 0, height = 0;
};

// A texture that fills up in rows from the bottom, each as high as its highest letter.
struct Page {
    std::shared_ptr<Texture> texture;
    int32_t x = kGap, y = kGap, rowHeight = 0;
    int32_t newFrom = 0, newTo = 0;  // the rows that no device has taken
};

class Atlas {
public:
    const Glyph& Find(const TextStyle& style, char32_t letter, int32_t shift);
    std::vector<Page>& Pages() { return pages_; }

private:
    Glyph Add(const LetterMask& mask);
    Page& PageFor(int32_t width, int32_t height);

    std::unordered_map<uint64_t, Glyph> glyphs_;
    std::vector<Page> pages_;
};

Atlas& All() {
    static Atlas atlas;
    return atlas;
}

const Glyph& Atlas::Find(const TextStyle& style, char32_t letter, int32_t shift) {
    const uint64_t key = uint64_t{letter} | static_cast<uint64_t>(shift) << 21 |
                         static_cast<uint64_t>(style.style) << 23 |
                         uint64_t{static_cast<uint16_t>(style.size)} << 25 |
                         static_cast<uint64_t>(style.UsedFont().Id()) << 41;
    const auto found = glyphs_.find(key);
    if (found != glyphs_.end()) return found->second;
    const float fraction = static_cast<float>(shift) / kShifts;
    return glyphs_[key] = Add(style.UsedFont().Paint(letter, style.size, style.style, fraction, 0));
}

Glyph Atlas::Add(const LetterMask& mask) {
    if (mask.coverage.empty()) return {};
    Page& page = PageFor(mask.width, mask.height);
    std::vector<int32_t> argb;
    for (int32_t y = mask.height - 1; y >= 0; --y) {
        for (int32_t x = 0; x < mask.width; ++x)
            argb.push_back(mask.At(x, y) << 24 | 0xFFFFFF);
    }
    page.texture->WriteBlock(page.x, page.y, mask.width, mask.height, argb);
    if (page.newFrom == page.newTo) page.newFrom = page.y;
    page.newTo = std::max(page.newTo, page.y + mask.height);

    const float size = static_cast<float>(page.texture->Width());
    const auto width = static_cast<float>(mask.width), height = static_cast<float>(mask.height);
    const Rect part{static_cast<float>(page.x) / size, static_cast<float>(page.y) / size, width / size,
                    height / size};
    page.x += mask.width + kGap;
    page.rowHeight = std::max(page.rowHeight, mask.height + kGap);
    return {page.texture, part, static_cast<float>(mask.left), static_cast<float>(mask.top), width, height};
}

// The page where the next letter goes, with room for it at (x, y).
Page& Atlas::PageFor(int32_t width, int32_t height) {
    if (!pages_.empty()) {
        Page& page = pages_.back();
        const int32_t size = page.texture->Width();
        if (page.x + width + kGap > size) {
            page.x = kGap;
            page.y += std::exchange(page.rowHeight, 0);
        }
        if (page.x + width + kGap <= size && page.y + height + kGap <= size) return page;
    }
    if (pages_.size() == kMostPages) {
        for (const Page& page : pages_)
            page.texture->Upload();  // labels may still wait to be drawn
        pages_.clear();
        glyphs_.clear();
    }
    const int32_t size = std::max({kPageSize, width + 2 * kGap, height + 2 * kGap});
    Page page{std::make_shared<Texture>(size, size)};
    page.texture->SetFilter(Texture::Filter::Point);
    pages_.push_back(std::move(page));
    return pages_.back();
}

}  // namespace

std::span<const GlyphAtlas::Letter> GlyphAtlas::Place(const Rect& label, std::u16string_view text,
                                                      const TextStyle& style) {
    static std::vector<Letter> letters;
    letters.clear();
    const float size = static_cast<float>(style.size);
    const float drop = style.align == TextStyle::Align::MiddleLeft ? (label.height - size) / 2 : 0;
    const float top = std::round(label.y + drop);
    for (float pen = label.x; !text.empty();) {
        const char32_t letter = Text::TakeLetter(text);
        const float place = std::round(pen * kShifts) / kShifts, left = std::floor(place);
        const Glyph& glyph = All().Find(style, letter, static_cast<int32_t>((place - left) * kShifts));
        pen += Text::Advance(letter, style);
        if (!glyph.texture) continue;
        letters.push_back(
            {glyph.texture, glyph.part, {left + glyph.left, top + glyph.top, glyph.width, glyph.height}});
    }
    return letters;
}

void GlyphAtlas::TakeNewRows(const std::function<void(const Texture&, int32_t, int32_t)>& take) {
    for (Page& page : All().Pages()) {
        if (page.newFrom == page.newTo) continue;
        take(*page.texture, page.newFrom, page.newTo - page.newFrom);
        page.newFrom = page.newTo = 0;
    }
}

}  // namespace tarnwick::host
