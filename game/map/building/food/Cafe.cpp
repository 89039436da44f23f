/*
 * Shows the cafe's orders in two places: at the seats, from the dishes that Tables keeps, and in
 * the keeper's hands, from cookGoods_. The second is drawn when her own picture is, because its
 * place comes from a marker in her current frame.
 */
#include "game/map/building/food/Cafe.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfMapChip.h"
#include "game/data/items/GoodsData.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"

namespace tarnwick::map::building {
namespace {

constexpr int32_t kSeats = 1;  // node group
// In the keeper's frames, a marker shows where she holds the order.
constexpr int32_t kKeeper = 2, kHandLayer = 1, kMarker = -10;

}  // namespace

void Cafe::Reset() {
    Tables::Reset();
    cookGoods_ = nullptr;
}

void Cafe::Render(Graphics& g, VfMapChip& mc, const Point&, int32_t) {
    constexpr int32_t kTableHeight = 7;
    for (int32_t seat = 0; seat < goods_.Length(); seat++) {
        const Dish* dish = Shown(seat);
        if (!dish) continue;
        Point at;
        int32_t dir = 0;
        Facility().GetUsagePosition(kSeats, seat, at, dir);
        // From the seat, the dish moves three steps the way the guest looks and one step to the
        // side, so it doesn't stand in the middle. The height is then set outright, from the floor
        // and the table.
        at += Dir::GetIsometricOffset(dir) * 3 + Dir::GetIsometricOffset((dir + 3) % Dir::END);
        at.H = mc.GetFloorHeight() + kTableHeight;
        const float nearer = seat == 0 ? kOverTable : 0;
        SetDepth(g, at, nearer);
        DrawPlate(g, at, dish->Goods);
        // The food lies 0.1 nearer than its plate, so that the plate can't cover it.
        SetDepth(g, at, nearer + 0.1f);
        DrawFood(g, at, dish->Goods, dish->Frame);
    }
}

void Cafe::OnRenderObject(Graphics& g, int32_t objectId, const Point& pos, velto::teskel::ui::Seb& seb,
                          int32_t frame) {
    if (objectId != kKeeper || cookGoods_.IsNullOrEmpty() || seb.GetLayersNum() <= kHandLayer) return;
    const auto marker = seb.Item(frame, kHandLayer);
    // Not every frame needs to have the marker. The goods are looked up with Find first, as
    // Describe reads cookGoods_ unchecked and DrawDish uses Get.
    if (marker.TexId != kMarker || !data::GoodsData::Find(cookGoods_[0])) return;
    // The marker's offset is turned with the facility before it is added to her position.
    const PointF hand = PointF(pos) + Facility().GetRotatePoint(Point(marker.X, marker.Y));
    SetDepth(g, {hand.X, hand.Y + 10});
    DrawDish(g, hand, cookGoods_[0], Dish::kFull);
}

void Cafe::Describe(Fields& fields) {
    fields(cookGoods_);
    Tables::Describe(fields);
}

}  // namespace tarnwick::map::building
