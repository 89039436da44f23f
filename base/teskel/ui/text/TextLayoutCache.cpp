// Texts in one call. Most are drawn in frame after frame, so each is laid out once and found again.
#include <algorithm>
#include <cmath>

#include "base/java/lang/StringEx.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/FontScope.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using java::lang::StringEx;
using util::Language;
using util::Profiler;

// Draws and measures texts through one shared list of finished layouts. Drawing and measuring
// first settle the font and the replaced text, pack what shapes the layout into a key and pass it
// to Find, which lays the text out only when the list has no match. A hit or an insertion stamps
// the entry with the current frame, and FreeEntry goes by that stamp when it picks an entry to
// overwrite. Clearing and measuring switch to the UI thread before they touch the list.
struct Cache {
    TextLayout::CacheKey Key;
    int32_t LastAccess = 0;
    Ref<TextLayout> Layout;  // null while it is empty
};

// Built on first use, with empty entries. A reference to an entry holds only until the list grows
// or is resized.
std::vector<Cache>& Entries() {
    static std::vector<Cache> entries(TextLayout::DEFAULT_CACHE_SIZE);
    return entries;
}

// An empty one, else the one that was not used for longest; a new one while all are in use.
Cache& FreeEntry() {
    std::vector<Cache>& entries = Entries();
    // Empty entries count as INT32_MIN, so they come before those in use.
    const auto oldest = std::ranges::min_element(
        entries, {}, [](const Cache& entry) { return entry.Layout ? entry.LastAccess : INT32_MIN; });
    // What was used in this frame or the one before is kept: in frame 100 an entry from 98 is
    // overwritten, one from 99 is not, and the list grows instead. The check against end() covers
    // a list of size 0.
    const bool isFree =
        oldest != entries.end() && (!oldest->Layout || oldest->LastAccess < IApplication::TotalFrames() - 1);
    return isFree ? *oldest : entries.emplace_back();
}

// The result is both hashed and laid out, so texts that are the same after replacement can share
// an entry.
String Replaced(const String& text) {
    return text.IsNull() ? String(u"") : TextLayout::Replace(text);
}

}  // namespace

// ---- The cache

Ref<TextLayout> TextLayout::SearchCache(const CacheKey& key) {
    for (Cache& entry : Entries()) {
        // The hash is a quick first test; different texts can share one, so the whole key decides.
        if (entry.Key.HashCode != key.HashCode || entry.Key != key || !entry.Layout) continue;
        entry.LastAccess = IApplication::TotalFrames();
        return entry.Layout;
    }
    return nullptr;
}

// Doesn't look for an equal key; Find has searched before it calls this.
void TextLayout::AddCache(const CacheKey& key, const Ref<TextLayout>& lay) {
    FreeEntry() = {key, IApplication::TotalFrames(), lay};
}

void TextLayout::ClearCache() {
    IApplication::RunOnUiThread([] { std::ranges::fill(Entries(), Cache()); });
    Language::ClearCache();
}

// A negative size counts as 0. This is no upper limit, as FreeEntry can still add entries.
void TextLayout::SetCacheSize(int32_t size) {
    ClearCache();
    Entries().resize(static_cast<size_t>(std::max(size, 0)));
}

// Counts empty entries too, and those added beyond the size that was set.
int32_t TextLayout::GetCacheSize() {
    return static_cast<int32_t>(Entries().size());
}

Ref<TextLayout> TextLayout::Find(const CacheKey& key, bool ruby) {
    if (Ref<TextLayout> kept = SearchCache(key)) return kept;
    const auto layout = New<TextLayout>(true, true);
    layout->SetRubyEnable(ruby);
    layout->SetTextFormat(true);
    layout->SetGraphicsScale(key.ScaleRatio);
    layout->SetSize(key.Width, key.Height);
    layout->SetColor(key.Color);
    layout->SetLineSpace(key.LineSpace);
    layout->SetMultiLine(key.LineSpace > 0);
    layout->SetAnchor(key.Anchor);
    layout->SetFontSize(key.Font);
    layout->SetReplacedText(key.Text);
    // Comes after the setters and before AddCache, because callers read blocks and width straight
    // from the result.
    layout->Flush();
    AddCache(key, layout);
    return layout;
}

// ---- Drawing

type::RectF TextLayout::Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y,
                             int32_t color, int32_t anchor, bool ruby) {
    return Draw(lf, g, text, x, y, kUnbounded, kUnbounded, color, Graphics::GetLineSpace(), anchor, ruby);
}

type::RectF TextLayout::Draw(const TextFormat* lf, Graphics& g, const String& text, float x, float y, float w,
                             float h, int32_t color, int32_t lineSpace, int32_t anchor, bool ruby) {
    const Profiler::Controller sample(Profiler::BeginSample(u"TextLayout"));
    if (anchor == 0) anchor = Graphics::ANCHOR_DEFAULT;
    if (lf && !Language::Japanese()) {
        // The small addition keeps a result just below a whole number from losing one: 11.995
        // becomes 12, not 11.
        x = std::trunc(lf->GetX(x) + 0.01f);
        y = std::trunc(lf->GetY(y) + 0.01f);
        anchor = lf->GetAnchor(anchor);
    }
    Font font = g.GetFont();
    const FontScope scope(font, lf);
    y += scope.Drop(anchor);

    const String replaced = Replaced(text);
    // The position is not part of the key, so a text that moves keeps its layout, while a new
    // colour, scale or box size needs another.
    const Ref<TextLayout> layout = Find({StringEx::HashCode(replaced), w, h, color, lineSpace, anchor,
                                         font.GetSize(), g.GetScale(), replaced},
                                        ruby);
    const std::vector<TextBlock>& blocks = layout->textBlocks_;
    if (blocks.empty()) return {0, y, 0, h};
    // A quarter of the difference: height 24 and rendering size 16 move the text down by 2.
    if (anchor & Graphics::ANCHOR_MIDDLE)
        y += static_cast<float>(font.GetHeight() - layout->GetRenderingFontSize()) * 0.25f;

    // Takes the old value before the next line changes it, and puts it back on every way out.
    const Finally restore([&, before = g.fontScaleOffsetEnable_] { g.fontScaleOffsetEnable_ = before; });
    if (anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)) g.fontScaleOffsetEnable_ = false;
    layout->Draw(g, x, y);

    // Lines can begin at different places, so all blocks are compared. One block at -25 with width
    // 50 gives left -25, right 25 and width 50.
    float left = blocks[0].x_, right = left;
    for (const TextBlock& block : blocks) {
        left = std::min(left, block.x_);
        right = std::max(right, block.x_ + block.width_);
    }
    return {left, y, right - left, h};
}

// ---- Measuring

float TextLayout::StringWidthF(const TextFormat* lf, const Font& font, const String& text) {
    constexpr float kWidest = 1000;
    // The height and size for the key are read after FontScope has had the copy of the font.
    return IApplication::RunOnUiThread([&] {
        Font used = font;
        const FontScope scope(used, lf);
        const String replaced = Replaced(text);
        const CacheKey key{.HashCode = StringEx::HashCode(replaced),
                           .Width = kWidest,
                           .Height = static_cast<float>(used.GetHeight()),
                           .Color = Graphics::BLACK,
                           .Anchor = Graphics::ANCHOR_DEFAULT,
                           .Font = used.GetSize(),
                           .ScaleRatio = 100,
                           .Text = replaced};
        return Find(key, false)->textWidth_;
    });
}

// The addition makes a width of 41.995 count as 42.
int32_t TextLayout::StringWidth(const TextFormat* lf, const Font& font, const String& text) {
    return ToInt(StringWidthF(lf, font, text) + 0.01f);
}

}  // namespace tarnwick::velto::teskel::ui
