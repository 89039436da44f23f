/*
 * Sets up, lights and paints the route chart. Loading the settings fills the shared chip sizes,
 * from which the view range and the meeting points of routes are computed. Painting is split into
 * a static and a dynamic pass, and both end in the same helper, which hides cities that haven't
 * been found.
 */
#include "game/chart/ChartMap.h"

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/draw/LightMap.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/resource/Resource.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::chart {
namespace {

using data::ChartChip;
using data::CityData;
using velto::framework::map::VfMapChip;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Seb;

// A model whose `city_` is -1 belongs to no city and is drawn without asking CityData, which would
// have no record to look up for it.
void RenderIfKnown(Graphics& g, const VfMapChip& chip, const ChartChip& model, int32_t frame,
                   int32_t height) {
    if (model.city_ != -1 && CityData::Get(model.city_).state_ == CityData::STATE_UNFINDED) return;
    const int32_t light = chip.GetSurfaceColor(0);
    // `lit` has to live until Render is done, because the blend mode only holds as long as it
    // does. A surface colour of -1 needs no blending.
    const auto lit = velto::teskel::ui::pushed::BlendMode(g, Graphics::BLEND_LIGHT, light, light != -1);
    model.Render(g, chip.X(), chip.Y(), height, frame, chip.Map());
}

}  // namespace

const TypeInfo& ChartMap::Type() {
    static const TypeInfo type = TypeInfo::Class<ChartMap>(u"chart.ChartMap", &VfMap::Type());
    return type;
}

// Until this has run, the sizes are 0, and so are the view range and the offset in
// Building::GetCityPoint.
void ChartMap::OnSettingLoaded() {
    SIZE_W = STEP_X = VfMap::SIZE_W();
    SIZE_H = STEP_Y = VfMap::SIZE_H();
}

// If a chart has two cities with the first model, the second one gets the other.
void ChartMap::OnSetup(int32_t /*stage*/) {
    const Buildings& cities = velto::framework::map::At(ModelTable(), ChartChip::ID_USA_CITY);
    if (cities.size() >= 2) {
        cities[1]->SetModelId(ChartChip::ID_VELTO_CITY);
        // The table groups buildings by model, so it has to be rebuilt after a city has changed
        // its model.
        UpdateModelTable();
    }
    UpdateViewRange();
    UpdateBrightness();
}

void ChartMap::UpdateViewRange() {
    SetViewRange(0, 0, Width() * SIZE_W, Height() * SIZE_H);
}

Ref<velto::teskel::ui::ResourceManager> ChartMap::GetResource(int32_t /*seb*/) const {
    return resource::Resource::chartChip;
}

int32_t ChartMap::GetAmbientColor() {
    using velto::teskel::type::Color;
    return ui::HotelTime::IsNight() ? Color(64, 78, 133) : Color(255, 255, 255);
}

void ChartMap::UpdateLigting(const Rect& area) {
    Light()->BeginUpdate(Light()->Reach(area), GetAmbientColor());
    Light()->EndUpdate();
}

void ChartMap::OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                     int32_t groundHeight, int32_t /*floorHeight*/, VfBuilding*) {
    if (frame != -1) RenderIfKnown(g, chip, static_cast<ChartChip&>(model), frame, groundHeight);
}

void ChartMap::OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                      int32_t groundHeight, int32_t /*floorHeight*/, VfBuilding* building) {
    constexpr int64_t kPaintedOnce = 0x4000;  // the same bit as ChipModel::FLAG_STATICS
    const auto& record = static_cast<ChartChip&>(model);
    // Leaves out what has no building, what is marked as painted once, and buildings that are at
    // work.
    if (!building || record.Check(kPaintedOnce) || building->IsWorking()) return;
    RenderIfKnown(g, chip, record, Seb::IsFlipFrame(frame) ? frame + Seb::FLIP_FRAME : frame, groundHeight);
}

}  // namespace tarnwick::chart
