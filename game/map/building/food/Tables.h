// What bar, cafe, dining hall and restaurant share: the dishes at each seat, which are cleared away soon
// after the last is finished. The customer's stay orders them and eats.
#pragma once

#include <span>
#include <vector>

#include "game/map/building/Behaviour.h"

namespace tarnwick::data {
class GoodsData;
}

namespace tarnwick::map::building {

struct Dish {
    enum : int32_t { kInHand = -1, kEmpty, kFull, kHalf };  // frames of its picture
    static constexpr int32_t kClearTime = 20;

    int32_t Goods = -1;
    int32_t Frame = kFull;
    int32_t Timer = 0;  // kClearTime when the customer has finished it

    bool operator==(const Dish&) const = default;
};

class Tables : public Behaviour {
public:
    static constexpr int32_t kNotServed = -1;

    virtual void Reset();
    // Replaces what was on the table. The dishes look untouched.
    void Order(int32_t seat, std::span<const int32_t> goodsIds);

    Array<std::vector<Dish>> goods_;  // by seat, in the order in which they are eaten
    Array<int32_t> goodsIndex_;       // by seat: the one that is shown, or kNotServed

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    static constexpr float kOverTable = 2;  // the dish at the far seat would lie behind it

    Tables(int32_t seats, int32_t firstIndex);

    const Dish* Shown(int32_t seat) const;  // null for none
    // Where the dish of the customer on this seat stands.
    Point BeforeSeat(int32_t group, int32_t node) const;
    void DrawTablesForTwo(Graphics& g, int32_t firstGroup) const;
    void DrawPlate(Graphics& g, const PointF& at, int32_t goodsId) const;  // if it is served on one
    void DrawFood(Graphics& g, const PointF& at, int32_t goodsId, int32_t frame) const;
    void DrawDish(Graphics& g, const PointF& at, int32_t goodsId, int32_t frame) const;  // both

    static void GoodsOrNone(Fields& fields, int32_t& id);  // -1 for one that the table lacks

private:
    int32_t firstIndex_;
};

}  // namespace tarnwick::map::building
