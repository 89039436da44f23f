/*
 * Keeps a list of dishes for each seat and an index that says which one is seen. Order fills the
 * list and sets the index to its start, which hides the dishes where somebody has to serve them
 * first. Update clears a seat when the timer of its last dish runs out, and the drawing methods go
 * through Shown, which turns each index without a dish into null.
 */
#include "game/map/building/food/Tables.h"

#include <algorithm>

#include "game/R.h"
#include "game/data/items/GoodsData.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::map::building {

using data::GoodsData;

Tables::Tables(int32_t seats, int32_t firstIndex)
    : goods_(seats), goodsIndex_(seats), firstIndex_(firstIndex) {
    // A constructor doesn't reach the overrides of derived classes; the qualified name makes that
    // plain.
    Tables::Reset();
}

void Tables::Reset() {
    for (std::vector<Dish>& dishes : goods_)
        dishes.clear();
    std::ranges::fill(goodsIndex_, firstIndex_);
}

void Tables::Order(int32_t seat, std::span<const int32_t> goodsIds) {
    goods_[seat].clear();
    for (const int32_t id : goodsIds)
        goods_[seat].push_back({id});
    goodsIndex_[seat] = firstIndex_;
}

void Tables::Update() {
    for (std::vector<Dish>& dishes : goods_) {
        // Only the last dish's timer counts down. Set to 20, it empties the seat at the twentieth
        // step, while a timer of 0 is at rest. The index stays, but Shown finds no dish for it in
        // an empty list.
        if (!dishes.empty() && dishes.back().Timer > 0 && --dishes.back().Timer == 0) dishes.clear();
    }
}

// ---- Drawing

const Dish* Tables::Shown(int32_t seat) const {
    const int32_t index = goodsIndex_[seat];
    if (index < 0 || index >= std::ssize(goods_[seat])) return nullptr;
    const Dish& dish = At(goods_[seat], index);
    return dish.Goods == -1 ? nullptr : &dish;
}

Point Tables::BeforeSeat(int32_t group, int32_t node) const {
    constexpr int32_t kReach = 4, kTableHeight = 8;
    Point seat;
    int32_t dir = 0;
    Facility().GetUsagePosition(group, node, seat, dir);
    return seat + Dir::GetIsometricOffset(dir) * kReach + Point(0, 0, kTableHeight);
}

void Tables::DrawTablesForTwo(Graphics& g, int32_t firstGroup) const {
    for (int32_t seat = 0; seat < goods_.Length(); seat++) {
        const Dish* dish = Shown(seat);
        if (!dish) continue;
        // Two seats make a table: seat 3 is node 1 of group firstGroup + 1. Node 0 is the far
        // seat, so its dish is drawn nearer.
        const Point at = BeforeSeat(firstGroup + seat / 2, seat % 2);
        SetDepth(g, at, seat % 2 == 0 ? kOverTable : 0);
        DrawDish(g, at, dish->Goods, dish->Frame);
    }
}

void Tables::DrawPlate(Graphics& g, const PointF& at, int32_t goodsId) const {
    const int32_t plate = GoodsData::Get(goodsId).plate_;
    if (plate != -1) DrawAt(g, *R::Gadget::Plate(), at, plate);
}

void Tables::DrawFood(Graphics& g, const PointF& at, int32_t goodsId, int32_t frame) const {
    // A dish in the hand still has its plate on the table, because DrawDish draws that separately.
    if (frame == Dish::kInHand) return;
    const GoodsData& goods = GoodsData::Get(goodsId);
    ui::AppDraw::DrawGadget(g, at.X, at.Y - at.H, frame, goods.GetImage(&Facility().Model()), goods, 0);
}

void Tables::DrawDish(Graphics& g, const PointF& at, int32_t goodsId, int32_t frame) const {
    DrawPlate(g, at, goodsId);
    DrawFood(g, at, goodsId, frame);
}

// ---- The record

void Tables::GoodsOrNone(Fields& fields, int32_t& id) {
    fields(id);
    // A dish with unknown goods stays in the list as -1, so the indexes of the others still fit,
    // and Shown passes over it.
    if (fields.AreRead() && !GoodsData::Find(id)) id = -1;
}

void Tables::Describe(Fields& fields) {
    for (int32_t seat = 0; seat < goods_.Length(); seat++) {
        fields.List(goods_[seat], 3 * sizeof(int32_t), [&](Dish& dish) {
            GoodsOrNone(fields, dish.Goods);
            // 0 to 2 are kept. Anything else becomes -1, which is kInHand, so no food is drawn for
            // it.
            IndexOrNone(fields, dish.Frame, Dish::kHalf + 1);
            fields(dish.Timer);
        });
        // The index is read unchecked; Shown tests its range at each use.
        fields(goodsIndex_[seat]);
    }
}

}  // namespace tarnwick::map::building
