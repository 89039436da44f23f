// The grounds of the airport: facilities that nobody can get to, and the pier that is being built.
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

// It costs its upkeep and earns nothing, and from above it looks like any other.
void TellOfUnreachable(const GameMap& map) {
    static constexpr char16_t kKey[] = u"unreachable";
    for (const auto& facility : map.GetBuildings())
        if (!facility->CanBeReached())
            return data::KeepTelling(
                kKey, Wording::LT(u"<co=200,0,0><0>へ行く道がありません！</co>", facility->Model().name_));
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

// By the game's clock, not by carpenters.
void BuildPier(const GameMap& map) {
    const auto piers = map.GetModelList(ChipModel::ID_PIER);
    if (!piers.empty() && piers.front()->IsConstructing())
        piers.front()->SetWorkingTime(HotelTime::Time() - S::BuildPierTime());
}

}  // namespace tarnwick::ui::step
