/*
 * Settles what a tour has brought home: the finds become the player's, and the city's friendship
 * is announced when it begins or is complete. HandOver parts the result from its aircraft, while
 * CheckFriendship goes by the city's own totals and not by the points of this tour.
 */
#include "game/game/tours/TourismResult.h"

#include <ranges>

#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/Fields.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using namespace saved;
using data::ChipModel;
using data::CityData;
using data::EventData;

void TourismResult::CheckFriendship() const {
    CityData& city = CityData::Get(city_);
    // Reaching the maximum exactly is enough: 100 of 100 tells the news, 99 leaves even the flag
    // alone.
    if (city.friendship_ < city.friendshipMax_) return;
    city.checkedFriendMax_ = true;
    ui::AppData::TryExecEvent(EventData::ID_NEWS_FRIENDSHIIP_MAX, city.name_);
}

// Goes backwards, because each window opens over the one before, and the player reads the last one first.
void TourismResult::HandOver(Airplane& plane) {
    // The aircraft must carry a result here. This reference keeps it alive once the aircraft has
    // let go of it.
    const Ref<TourismResult> result = std::exchange(plane.tourResult_, nullptr);
    for (const Ref<ui::DataPack>& find : std::views::reverse(result->pickItems_)) {
        if (const auto item = find->Get<data::ItemData>()) item->AddStock(find->Num());
        if (const auto model = find->Get<ChipModel>()) data::HandOver(*model);
    }
    const CityData& city = CityData::Get(result->city_);
    // Equal numbers mean that the city had no friendship before this tour: 5 earned of 5 in total
    // is a first, 5 of 12 is not.
    if (result->points_ > 0 && city.friendship_ == result->points_)
        ui::AppData::ExecEvent(EventData::ID_FIRST_FRIENDSHIP, city.name_);
}

void TourismResult::Describe(Fields& fields) {
    fields.Id<CityData>(city_);
    fields.List(members_, sizeof(int32_t), [&](data::Character*& member) { fields.Data(member); });
    fields(pickItems_, points_);
}

}  // namespace tarnwick::game
