#include "game/data/items/GoodsData.h"

#include <algorithm>
#include <map>

namespace tarnwick::data {

namespace {

// Of several, the smallest; -1 without any.
int32_t CommonestImage(const Ints2& sellers) {
    std::map<int32_t, int32_t> counts;
    for (const Ints& seller : sellers)
        if (seller[GoodsData::kImage] != -1) counts[seller[GoodsData::kImage]]++;
    const auto most = std::ranges::max_element(counts, {}, [](const auto& entry) { return entry.second; });
    return most == counts.end() ? -1 : most->first;
}

}  // namespace

void GoodsData::OnNewGame() {
    level_ = 1;
    exp_ = 0;
    sampleImage_ = CommonestImage(facilities_);
    state_ = Check(FLAG_INIT_FIND) ? STATE_FINDED : STATE_UNFINDED;
    if (Check(FLAG_INIT_FIND)) new_ = false;
}

}  // namespace tarnwick::data
