/*
 * Cuts a model's frame into pieces of one depth each and keeps the result with the model. A
 * request goes first to the kept cuts and falls through to Cut when there is none. Cut asks the
 * sprite set for runs of layers; runs without a depth of their own are split into upright strips
 * along the edge of the footprint, the others go in whole. The same strips also give every half
 * cell its depth, so the drawn pieces and the depths that GetRenderDepth hands out come from one
 * cut.
 */
#include "framework/map/data/RenderContents.h"

#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using teskel::ui::DepthInfo;
using teskel::ui::Seb;

constexpr int32_t kBeyondFootprint = 1000;  // the outer strips take in whatever reaches over the footprint
constexpr int32_t kUnderlayerDepth = 100;

struct Strip {
    int32_t Left, Right;
    int32_t Depth;
};

// For the parts of a frame that have no depth of their own. Cells are counted from the anchor.
int32_t DefaultDepth(const ModelCore& model, const VfMap& map, const Rect& cells) {
    const int32_t back = map.GetCellPosition(cells.X, cells.Y).Y;
    if (map.ViewMode().Mode == ViewMode::Modes::Diagonal) {
        // This returns before Underlayer and the Delux mode are looked at, so neither changes the
        // depth here.
        return model.Check(ModelFlags::Lowest) ? back : map.SIZE_H();
    }
    const int32_t front = 2 * map.ViewMode().YStep.Y;
    // From the back corner to just before the front one. With YStep.Y 8 and back 0, front is 16:
    // Lowest gives 0, Closed 15, and other models lie midway at 8. Lowest wins where Closed is set
    // too.
    const int32_t plain = model.Check(ModelFlags::Lowest)   ? back
                          : model.Check(ModelFlags::Closed) ? front - 1
                                                            : back + (front - back) / 2;
    // Under Delux the depth is added to that of the anchor cell, so 0 means level with the anchor.
    // Underlayer is lowered in both depth modes.
    const int32_t depth = map.DepthMode() == DepthModes::Delux ? 0 : plain;
    return model.Check(ModelFlags::Underlayer) ? depth - kUnderlayerDepth : depth;
}

// From the left corner of the footprint to the right one, by way of the front or the back corner. The
// corner cell is a strip of double width.
std::vector<Strip> Strips(const VfMap& map, const Rect& cells, bool front) {
    const int32_t half = map.ViewMode().XStep.X;
    // Number of the strip where the path turns. A footprint 3 wide and 2 high has four strips: by
    // the front they stand on (0,0), (1,0), (2,0), (2,-1) and turn at 2; by the back on (0,0),
    // (0,-1), (1,-1), (2,-1) and turn at 1.
    const int32_t corner = (front ? cells.Width : cells.Height) - 1;
    std::vector<Strip> strips;
    int32_t xi = cells.X, yi = 0;
    for (int32_t i = 0; i < cells.Width + cells.Height - 1; i++) {
        const Point at = map.GetCellPosition(xi, yi);
        const int32_t depth = map.DepthMode() == DepthModes::Delux ? (xi + yi) * VfMap::DEPTH_BAND
                                                                   : at.Y + map.ViewMode().YStep.Y / 2;
        // Before the corner a strip takes the left half of its cell, at the corner both halves,
        // after it the right half. Thus the strips adjoin without overlapping.
        strips.push_back({at.X + (i > corner ? half : 0), at.X + (i < corner ? half : 2 * half), depth});
        // The front path goes along xi until the corner and then along yi; the back path takes the
        // two legs the other way round.
        if ((i < corner) == front) {
            xi++;
        } else {
            yi--;
        }
    }
    strips.front().Left -= kBeyondFootprint;
    strips.back().Right += kBeyondFootprint;
    return strips;
}

// A half cell belongs to the strip that contains the middle of that half, so all cells above one
// another on the screen share a depth. With half 16 and a cell centre at 16, the middles are 8 and
// 24.
void SpreadOverCells(const Strip& strip, const VfMap& map, const Rect& cells, RenderContents& contents) {
    const int32_t half = map.ViewMode().XStep.X;
    for (const auto [xi, yi] : CellsOf(cells)) {
        for (int32_t side = 0; side < 2; side++) {
            const int32_t middle = map.GetCellCenter(xi, yi).X - half / 2 + side * half;
            if (strip.Left < middle && middle < strip.Right) {
                contents.CellDepths[yi - cells.Y][xi - cells.X][side] = strip.Depth;
            }
        }
    }
}

}  // namespace

// All but the depth are narrowed to 16 bits, so clips and layer numbers must fit.
void RenderContents::Add(int32_t depth, int32_t start, int32_t length, int32_t clipX, int32_t clipW) {
    Elements.push_back({static_cast<int16_t>(clipX), static_cast<int16_t>(clipW), depth,
                        static_cast<int16_t>(start), static_cast<int16_t>(length)});
}

void RenderContents::Add(const Ref<DepthInfo>& depthInfo, int32_t clipX, int32_t clipW) {
    Add(depthInfo->depth, depthInfo->start, depthInfo->length, clipX, clipW);
    Elements.back().DepthInfo = depthInfo;
}

RenderContents RenderContents::Cut(const ModelCore& model, const VfMap& map, int32_t frame, bool front) {
    const Rect cells = Footprint(0, 0, model.GetSize(frame));
    const ViewMode::Modes mode = map.ViewMode().Mode;
    RenderContents contents{.CellDepths{cells.Width, cells.Height}};
    // Other view modes get a grid of the right size but no elements, so there is nothing to draw.
    if (mode != ViewMode::Modes::Isometric && mode != ViewMode::Modes::Diagonal) return contents;

    const int32_t depth = DefaultDepth(model, map, cells);
    const auto runs =
        model.GetSeb()->GetDepthInfo(Seb::GetRemoveFlipFrame(frame), 1, depth, map.Setting()->IgnoreDepth);
    // One cell, or the diagonal view, needs no strips: each run is drawn unclipped, and every half
    // cell gets the default depth, even if some runs have their own.
    if (mode == ViewMode::Modes::Diagonal || cells.Width * cells.Height <= 1) {
        for (const auto& run : runs)
            contents.Add(run, 0, 0);
        std::ranges::fill(contents.CellDepths, std::array{depth, depth});
        return contents;
    }
    for (const Strip& strip : Strips(map, cells, front)) {
        SpreadOverCells(strip, map, cells, contents);
        for (const auto& run : runs) {
            if (run->isDefaultDepth) {
                contents.Add(strip.Depth, run->start, run->length, strip.Left, strip.Right - strip.Left);
            }
        }
    }
    // Added once and unclipped, after all strips. Their depths do not enter CellDepths.
    for (const auto& run : runs) {
        if (!run->isDefaultDepth) contents.Add(run, 0, 0);
    }
    return contents;
}

const RenderContents* ModelCore::GetRenderContents(const VfMap& map, int32_t frame, bool front) const {
    const int32_t plain = Seb::GetRemoveFlipFrame(frame);
    // A turned frame has width and height swapped and so needs a cut of its own, though its plain
    // number is the same. The map is not part of the key: a kept cut counts on unchanged view and
    // depth modes.
    auto& kept = renderContents_[front][IsTurned(frame)];
    if (plain >= 0 && plain < std::ssize(kept) && kept[plain]) return kept[plain].get();

    const auto seb = GetSeb();
    if (!seb) return nullptr;
    if (kept.empty()) kept.resize(seb->Length());
    try {
        auto& slot = At(kept, plain);
        // The slot is filled only once Cut has succeeded, so after an exception it stays null and
        // the next call tries again. The model owns the contents; callers get a bare pointer.
        slot = std::make_unique<RenderContents>(RenderContents::Cut(*this, map, frame, front));
        return slot.get();
    } catch (const std::exception&) {
        teskel::util::Log::Info(u"[ERROR] " + Name() + u" : seb=" + String::Of(seb_) + u" , frame=" +
                                String::Of(plain) + u"/" + String::Of(seb->Length()));
        throw;
    }
}

const Grid<std::array<int32_t, 2>>* ModelCore::GetRenderDepth(const VfMap& map, int32_t frame,
                                                              bool topMost) const {
    const RenderContents* contents = GetRenderContents(map, frame, topMost);
    return contents ? &contents->CellDepths : nullptr;
}

}  // namespace tarnwick::velto::framework::map::data
