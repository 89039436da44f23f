// The ways to the two maps, and between the airport's cells and the screen.
#include "game/Announcements.h"
#include "game/S.h"
#include "game/chart/ChartMap.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using map::GameMap;
using velto::teskel::type::Location;
using velto::teskel::type::Point;

// Looks up the two maps, takes people out of the airport and converts between cells and screen
// points. LoadChart adds the chart that chart_() later finds. Both map getters keep what they
// found and search again once it has been disposed, so a reference from them shouldn't be kept for
// later use.
GameMap& AppData::map_() {
    if (!_map_ || _map_->IsDisposed()) _map_ = world_->GetObject<GameMap>();
    return *_map_;
}

chart::ChartMap& AppData::chart_() {
    if (!_chart_ || _chart_->IsDisposed()) _chart_ = worldChart_->GetObject<chart::ChartMap>();
    return *_chart_;
}

void AppData::LoadChart() {
    worldChart_->Add(New<chart::ChartMap>())->Load(u"chart_map", GetCharFile());
}

String AppData::GetCharFile() {
    return Check(savedata::SaveData::FLAG_INTERNATIONAL) ? String(u"world.mab") : String(u"japan.mab");
}

void AppData::RemoveHuman(game::Human& human) {
    const auto isThisAgent = [&](const Ref<game::Human>& other) { return other.Get() == &human; };
    Screens().LetGo(human);
    if (const Ref<map::Building>& home = human.home_) {
        std::erase_if(home->humans_, isThisAgent);
        if (home->humans_.empty()) home->checkInOutFrame_ = 0;
    }
    if (human.workshop_) std::erase_if(human.workshop_->humans_, isThisAgent);
    // Comes last, since the steps above still read the human's home and workshop.
    world_->Remove(human);
}

Point AppData::GetIsometric(int32_t xi, int32_t yi) {
    return {(xi - yi) * GameMap::STEP_X, (xi + yi) * GameMap::STEP_Y};
}

Point AppData::GetIsometric(int32_t xi, int32_t yi, const velto::framework::map::VfMap& map) {
    const auto& view = map.ViewMode();
    return {xi * view.XStep.X + yi * view.YStep.X, xi * view.XStep.Y + yi * view.YStep.Y};
}

Point AppData::GetCellCenter(int32_t xi, int32_t yi, int32_t ofsx, int32_t ofsy) {
    const Point cell = GetIsometric(xi, yi);
    // One step of ofsx goes 2 right and 1 down, one of ofsy 2 left and 1 down: offsets 3 and 1 add
    // (4, 4).
    return {cell.X + (ofsx - ofsy) * 2 + GameMap::STEP_X, cell.Y + ofsx + ofsy + GameMap::STEP_Y};
}

Location AppData::GetCellLocation(int32_t x, int32_t y) {
    constexpr int32_t kBias = 100;  // steps, which keep the coordinates positive in the first divisions
    const int32_t stepX = GameMap::STEP_X, stepY = GameMap::STEP_Y;
    const int32_t alongX = Div(x + (kBias - 1) * stepX + Div(y * stepX, stepY), stepX);
    const int32_t alongY = Div(y + (kBias + 1) * stepY - Div(x * stepY, stepX), stepY);
    // Both values count half cells. The centre of cell (3, 1) lies at 3 STEP_X and 5 STEP_Y, so
    // alongX is 107 and alongY 103, which gives 7 / 2 = 3 and 3 / 2 = 1.
    return {(alongX - kBias) / 2, (alongY - kBias) / 2};
}

}  // namespace tarnwick::ui
