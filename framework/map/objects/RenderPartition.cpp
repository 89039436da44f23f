#include <utility>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

using teskel::type::RectF;

namespace {

constexpr float kMargin = 100;  // so that slices only cut the sprite where they should

// One side of the screen, and what of the map lies there.
struct Side {
    bool isLeft;
    int32_t behind, inFront;  // the directions of the two cells that share an edge on this side
    int32_t wallBeside;       // the side of the cell at the corner that faces the one behind
};
constexpr Side kLeft{true, Dir::LEFT, Dir::DOWN, Dir::UP}, kRight{false, Dir::UP, Dir::RIGHT, Dir::LEFT};

// Takes slices off both ends of a sprite.
class Cutter {
public:
    Cutter(const MapObject& agent, const RectF& sprite)
        : agent_(agent),
          map_(*agent.Map),
          sprite_(sprite),
          left_(sprite.X - kMargin),
          right_(sprite.Right() + kMargin) {}

    std::vector<RenderPartition> Cut() && {
        const VfMapChip* own = agent_.GetMapchip();
        const VfMapChip* left = map_.GetChip(sprite_.X, agent_.Position.Y);
        const VfMapChip* right = map_.GetChip(sprite_.Right(), agent_.Position.Y);
        if (own && left && right) {
            CutSide(kLeft, *own, *left);
            if (left_ < right_) CutSide(kRight, *own, *right);
        }
        if (left_ < right_) Take(kLeft, right_, agent_.GetDepth());
        return std::move(slices_);
    }

private:
    // `other` is the chip into which the sprite reaches.
    void CutSide(const Side& side, const VfMapChip& own, const VfMapChip& other) {
        if (own.Building() && own.Building() == other.Building()) return;
        const Location cell(own.Xi(), own.Yi());
        const Location offset = Location(other.Xi(), other.Yi()) - cell;
        const Location behind = Dir::GetCellOffset(side.behind), inFront = Dir::GetCellOffset(side.inFront);

        if ((offset == behind && !own.GetBorder(side.behind) && other.GetBorder(side.inFront)) ||
            (offset == behind + inFront && other.GetBorder(side.wallBeside))) {
            const Point corner = map_.GetCellPosition(side.isLeft ? cell : cell + behind + inFront);
            Take(side, static_cast<float>(corner.X), own.GetDepth(DepthLayer::Normal) - 1);
        } else if (offset == inFront && !own.GetBorder(side.inFront)) {
            const auto middle = static_cast<float>(map_.GetCellCenter(cell).X);
            const bool straddles = sprite_.X <= middle && middle <= sprite_.Right();
            const float edge = side.isLeft ? sprite_.X : sprite_.Right();
            Take(side,
                 straddles     ? middle
                 : side.isLeft ? right_
                               : left_,
                 map_.GetDepthPosition(edge, agent_.Position.Y, agent_.Position.H));
        }
    }

    void Take(const Side& side, float upTo, float depth) {
        const float from = side.isLeft ? std::exchange(left_, upTo) : upTo;
        const float to = side.isLeft ? upTo : std::exchange(right_, upTo);
        slices_.emplace_back(depth, from, sprite_.Y - kMargin, to, sprite_.Bottom() + kMargin);
    }

    const MapObject& agent_;
    const VfMap& map_;
    const RectF sprite_;
    float left_, right_;  // of what is left
    std::vector<RenderPartition> slices_;
};

}  // namespace

std::vector<RenderPartition> MapObject::GetRenderPartition(RectF rect) const {
    rect.X += Position.X;
    rect.Y += Position.Y - Position.H - static_cast<float>(GetFloorHeight());
    return Cutter(*this, rect).Cut();
}

std::vector<RenderPartition> MapObject::GetRenderPartition(float radius) const {
    constexpr float kHeight = 50;
    return GetRenderPartition(RectF(-radius, -kHeight, 2 * radius, kHeight));
}

std::vector<RenderPartition> MapObject::GetRenderPartition(const teskel::ui::Seb& seb, int32_t frame) const {
    return GetRenderPartition(seb.GetPixelRect(frame));
}

}  // namespace tarnwick::velto::framework::map::objects
