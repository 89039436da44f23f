// What shines at night and in the rain: the terminal from within, its walls and doors, and every lamp.
#include "framework/map/draw/LightMap.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using velto::framework::map::LightMap;
using velto::teskel::type::Color;

// Recomputes the light of one area in a single update. UpdateLigting starts it from an ambient
// colour that depends on hour and weather, lets LightChip add what the chip in each cell gives
// off, and then adds the point lights of the facilities. Both additions depend on CheckLighting,
// while the ambient colour is set either way.
constexpr Color kWhite(255, 255, 255), kNight(32, 39, 66), kRain(164, 164, 164);
constexpr Color kWhileBuilding(128, 128, 128);  // bright enough for the player to see what he does
constexpr Color kWindowGlow(64, 64, 64), kOrnamentGlow(20, 20, 12);
constexpr int32_t kDoorRadius = 90;

// The order of the branches decides: ornaments are tested before the INDOOR flag of their own
// model, and the last branch turns away whatever is neither wall, door nor indoor. What gets
// through ends with a white surface.
void LightChip(LightMap& light, const MapChip& chip) {
    const ChipModel* model = chip.Model();
    if (!model) return;
    const int32_t id = model->id_, x = chip.Xi(), y = chip.Yi();
    if (model->Check(ChipModel::FLAG_ORNAMENT)) {
        if (chip.Length() == 0 || !chip.Item(0).Check(ChipModel::FLAG_INDOOR)) return;
        light.SetPointColor(x, y, kOrnamentGlow);
    } else if (id == ChipModel::ID_WALL) {
        light.SetPointColor(x, y, kWindowGlow);
    } else if (id == ChipModel::ID_BOARDING_GATE || id == ChipModel::ID_ENTRANCE ||
               id == ChipModel::ID_BOARDING_EXIT) {
        light.AddPointLight(chip.GetCenter(), kWindowGlow, kDoorRadius);
    } else if (!model->Check(ChipModel::FLAG_INDOOR)) {
        return;
    }
    light.SetSurfaceColor(x, y, kWhite);
}

}  // namespace

int32_t GameMap::GetAmbientColor() {
    // Night comes before rain, so a rainy night has the night's colour.
    if (ui::HotelTime::IsNight()) return kNight;
    return ui::AppData::GetWeather() == ui::AppData::Weathers::Rain ? kRain : kWhite;
}

void GameMap::UpdateLigting(const Rect& area) {
    LightMap& light = *Light();
    const Rect lit = light.Reach(area);
    // Rain counts as dark too, so facilities with a lightPointColor_ also shine on a rainy day.
    const bool dark = GetAmbientColor() != int32_t{kWhite};
    light.BeginUpdate(lit, dark && showBlindChip_ ? int32_t{kWhileBuilding} : GetAmbientColor());
    if (ui::AppData::CheckLighting()) {
        // A larger area, because otherwise there would be a visible edge.
        const Rect sources = light.Reach(lit);
        for (const auto [x, y] : CellsOf(sources))
            LightChip(light, GetMapchip(x, y));
        for (const Ref<VfBuilding>& building : VfMap::GetBuildings()) {
            const ChipModel& model = static_cast<const Building&>(*building).Model();
            if (dark && model.lightPointColor_ != 0)
                light.AddPointLight(building->GetCenter(), model.lightPointColor_, model.lightPointRadius_);
        }
    }
    light.EndUpdate();
}

}  // namespace tarnwick::map
