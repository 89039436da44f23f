// The grounds of the airport: facilities that nobody can get to, and the pier that is being built.
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

// Tells the player about a facility that nobody can get to. It costs upkeep and earns nothing, and on the map
// it looks like any other.
void TellOfUnreachable(const GameMap& map) {
    static constexpr char16_t kKey[] = u"unreachable";
    for (const auto& facility : map.GetBuildings())
        if (!facility->CanBeReached())
            return data::KeepTelling(kKey, Wording::LT(u"<co=200,0,0>入口から<0>への道がありません！</co>",
                                                       facility->Model().name_));
    data::StopTelling(kKey);
}

}  // namespace

void CheckRoads(GameMap& map) {
    map.RoadCheck();
    TellOfUnreachable(map);
}

void RecheckRoads(GameMap& map) {
    constexpr int32_t kInterval = 100;
    S::SetRoadCheck(S::RoadCheck() - 1);
    if (S::RoadCheck() > 0) return;
    CheckRoads(map);
    S::SetRoadCheck(kInterval);
}

// The pier isn't built by workers: it is finished after some time on the game's clock.
void BuildPier(const GameMap& map) {
    const auto piers = map.GetModelList(ChipModel::ID_PIER);
    if (!piers.empty() && piers.front()->IsConstructing())
        piers.front()->SetWorkingTime(HotelTime::Time() - S::BuildPierTime());
}

}  // namespace tarnwick::ui::step
