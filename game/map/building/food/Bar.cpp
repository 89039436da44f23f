#include "game/map/building/food/Bar.h"

#include "game/S.h"
#include "game/map/Building.h"

namespace tarnwick::map::building {

void Bar::Reset() {
    Tables::Reset();
    cookTarget_ = cookDish_ = -1;
}

void Bar::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    for (int32_t seat = 0; seat < goods_.Length(); seat++) {
        const Dish* drink = Shown(seat);
        if (!drink) continue;
        const Point at = Facility().GetUsagePosition(0, seat) + Point(6, -3, 5);
        SetDepth(g, at);
        DrawFood(g, at, drink->Goods, drink->Frame);
    }
}

void Bar::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, cookTarget_);
    StreamUtil::WriteInt(stream, cookDish_);
    Tables::Serialize(stream);
}

void Bar::Deserialize(InputStream& stream) {
    constexpr int32_t kOrdersVersion = 12, kBytesBefore = 6 * sizeof(int32_t);
    cookTarget_ = ReadIndex(stream, goods_.Length());
    if (S::SavedataVersion() < kOrdersVersion) {
        StreamUtil::Read(stream, kBytesBefore);
        return;
    }
    cookDish_ = ReadGoodsId(stream);
    Tables::Deserialize(stream);
}

}  // namespace tarnwick::map::building
