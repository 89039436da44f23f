/*
 * Switches the map between day and night by rewriting its light map, and draws the models in that
 * light. SetNight keeps the flag, gives the light map its basic colour and at night adds the rooms
 * and then the lamps, before it refreshes the world. The two render hooks draw the bodies through
 * the same helper; the static one also reads the flag to decide on shining lamps, and the dynamic
 * one adds the objects of buildings.
 */
#include "tools/demo/LitMap.h"

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/draw/LightMap.h"
#include "framework/map/draw/Scopes.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"

namespace tarnwick::demo {
namespace {

using namespace velto::framework::map;
using tarnwick::data::ChipModel;
using velto::framework::map::data::ModelCore;
using velto::teskel::type::Color;
using velto::teskel::ui::Seb;

constexpr Color kNight(52, 62, 104), kGlowOfWindows(64, 64, 64);

void RenderBody(Graphics& g, const VfMapChip& chip, const ChipModel& model, int32_t frame, int32_t height) {
    const ShadeStyles style =
        model.Check(ChipModel::FLAG_SHADING) ? ShadeStyles::Point : ShadeStyles::Surface;
    ModelCore::GetCore(model)->RenderShading(g, chip, height, frame, style, model.lightEmissiveColor_, {},
                                             false);
}

// What shines on a model at night; null for most.
Ref<Seb> LampsOf(const ChipModel& model) {
    if (model.id_ == ChipModel::ID_HANGAR) return R::Lamp::HangarL();
    if (model.id_ == ChipModel::ID_CONTROL_TOWER) return R::Lamp::ControlTowerL();
    return nullptr;
}

}  // namespace

void LitMap::SetNight(bool night) {
    // Set before the refresh at the end, because the static hook reads it when it draws.
    isNight_ = night;
    // White by day, a dark blue at night. The lights are set between this call and EndUpdate, so a
    // new source of light belongs there too.
    Light()->BeginUpdate(night ? kNight.GetArgb() : Graphics::WHITE);
    if (night) {
        LightRooms();
        LightLamps();
    }
    Light()->EndUpdate();
    RefreshWorld();
}

void LitMap::LightRooms() {
    for (const VfMapChip* chip : Mapchips()) {
        const ChipModel& model = ChipModel::Get(chip->ModelId());
        const bool isWall = model.id_ == ChipModel::ID_WALL;
        // A wall gets both a glow at its point and a white surface, an indoor chip only the white
        // surface. Everything else keeps the colour of the night.
        if (isWall) Light()->SetPointColor(chip->Xi(), chip->Yi(), kGlowOfWindows);
        if (isWall || model.Check(ChipModel::FLAG_INDOOR))
            Light()->SetSurfaceColor(chip->Xi(), chip->Yi(), Graphics::WHITE);
    }
}

void LitMap::LightLamps() {
    // The walls are entered before the first lamp, so that they are known when the lights are
    // added.
    Light()->AddBorderLines(std::array{int32_t{ChipModel::ID_WALL}});
    for (const Ref<VfBuilding>& building : GetBuildings()) {
        const ChipModel& model = ChipModel::Get(building->ModelId());
        // A colour of 0 means that the model gives no light.
        if (model.lightPointColor_ != 0)
            Light()->AddPointLight(building->GetCenter(), model.lightPointColor_, model.lightPointRadius_);
    }
}

void LitMap::OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                   int32_t groundHeight, int32_t, VfBuilding* building) {
    const auto& record = static_cast<const ChipModel&>(model);
    RenderBody(g, chip, record, frame, groundHeight);
    // Lamps need a model that has them, a building to draw them with, and night. Since this is
    // static drawing, a change of isNight_ shows only after a refresh.
    if (const Ref<Seb> lamps = LampsOf(record); lamps && building && isNight_)
        building->RenderSeb(g, groundHeight, *lamps, 0, DepthLayer::Normal, 0, {});
}

void LitMap::OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                    int32_t groundHeight, int32_t, VfBuilding* building) {
    const auto& record = static_cast<const ChipModel&>(model);
    // Models with FLAG_STATICS are left to the static hook.
    if (!record.Check(ChipModel::FLAG_STATICS)) RenderBody(g, chip, record, frame, groundHeight);
    if (!building) return;
    // The light holds as long as this variable lives, so it needs a name and must stay in scope
    // until the objects are drawn.
    const pushed::Pop light = PushSurfaceLight(g, chip, ShadeStyles::Surface, 0);
    building->RenderObjects(g, groundHeight, frame);
}

}  // namespace tarnwick::demo
