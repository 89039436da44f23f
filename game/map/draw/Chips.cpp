// What is drawn for each chip and facility: once, into the picture that stays, and anew in every frame.
#include "framework/map/data/ModelCore.h"
#include "game/R.h"
#include "game/data/items/ItemData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/grounds/Forest.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/building/services/Labo.h"
#include "game/map/draw/Scopes.h"
#include "game/map/draw/Sites.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::map {
namespace {

using building::Forest;
using building::Labo;
using building::Spot;
using data::ChipModel;
using ui::AppData;
using velto::framework::map::DepthLayer;
using velto::framework::map::ShadeStyles;
using velto::teskel::ui::Seb;
using velto::teskel::ui::Sprite;

constexpr int32_t kUpgrade = static_cast<int32_t>(VfBuilding::WorkingModes::Upgrade);

// A model in a frame, on a chip.
struct Entry {
    // Borrowed from the caller, like the model and the facility, so an entry must not outlive the
    // render call.
    const MapChip& chip;
    const ChipModel* model;
    int32_t frame;
    int32_t lift;
    Building* facility;  // null for a layer

    // The casts are unchecked: chip, model and building must really be objects of the game's own
    // classes.
    Entry(VfMapChip& on, VfMap::IChipModel& what, int32_t inFrame, int32_t groundHeight, VfBuilding* building)
        : chip(static_cast<MapChip&>(on)),
          model(&static_cast<ChipModel&>(what)),
          frame(inFrame),
          lift(groundHeight),
          facility(static_cast<Building*>(building)) {}

    // The facility's behaviour if the model has this id, otherwise null. It compares the entry's
    // current model, so an entry that was switched to grass no longer matches its former
    // behaviour.
    template <class Behaviour>
    Ref<Behaviour> As(int32_t modelId) const {
        return facility && model->id_ == modelId ? facility->GetExtension<Behaviour>() : nullptr;
    }
};

bool IsOnRunwaySite(const MapChip& chip) {
    // The map holds rows, so it is indexed by Yi first. Contains has to be asked before that, and
    // a cell without a runway holds null.
    const auto& runways = chip.Map().runwayMap_;
    if (!runways.Contains(chip.Xi(), chip.Yi())) return false;
    const Ref<RunWay>& runway = runways[chip.Yi()][chip.Xi()];
    return runway && runway->isConstructing_;
}

// A guest room has a light of its own, except while it is being cleaned or changed.
pushed::Pop InLightOf(Graphics& g, const Entry& entry) {
    // kUnlit makes Lit push no blend mode at all, so the room is drawn in its own colours. In the
    // upgrade mode it takes the light of its chip like other facilities.
    const bool ownLight = entry.facility && entry.facility->Model().type_ == ChipModel::TYPE_GUEST_ROOM &&
                          entry.facility->WorkingMode() != kUpgrade;
    return Lit(g, ownLight ? kUnlit : entry.chip.GetLightingColor(0));
}

// ---- Bodies

void DrawBody(Graphics& g, const Entry& entry) {
    // Models with the shading flag are lit at their corners and pass no emissive colour; the
    // others are lit as one surface and pass their own.
    const bool byCorners = entry.model->Check(ChipModel::FLAG_SHADING);
    entry.model->RenderShading(g, entry.chip, entry.lift, entry.frame,
                               byCorners ? ShadeStyles::Point : ShadeStyles::Surface,
                               byCorners ? 0 : entry.model->lightEmissiveColor_, {});
}

void DrawForest(Graphics& g, const Entry& entry, const Forest& forest) {
    // The shake is added to X alone, so a shaken forest moves sideways on the screen and keeps its
    // height.
    entry.model->RenderShading(g, entry.chip, entry.lift, entry.frame, ShadeStyles::Surface,
                               entry.model->lightEmissiveColor_, forest.offset_ + Point(forest.shake_, 0));
}

// The wall itself is lit by the hall. Below it, the floor of the hall and the ground outside are drawn.
void DrawWall(Graphics& g, const Entry& entry) {
    // The three pictures of a wall share one numbering: wall frame 12 goes with floor frame 52 and
    // ground frame 72.
    constexpr int32_t kFloorFrames = 40, kGroundFrames = 60;
    entry.model->RenderShading(g, entry.chip, entry.lift, entry.frame, ShadeStyles::Surface, Graphics::WHITE,
                               {});
    DrawOnChip(g, *R::Chip2::Wall(), entry.chip, 0, DepthLayer::Under, kFloorFrames + entry.frame);
    // A negative offset moves the ground one step away from the viewer, so that it doesn't cover
    // the floor although it is drawn later.
    const auto beneath = Nearer(g, -1);
    entry.model->RenderShading(g, entry.chip, entry.lift, kGroundFrames + entry.frame, ShadeStyles::Point, 0,
                               {});
}

// The frame of the set that shows the same part of an image; -1 if there is none.
int32_t PartLike(const Seb& parts, const Sprite& sprite) {
    // An invisible sprite fails the condition at once and gives -1. Parts are compared by texture
    // and by their place in it, and the first match wins.
    for (int32_t frame = 0; sprite.IsVisible() && frame < parts.Length(); frame++) {
        const Sprite part = parts.Item(frame, 0);
        if (part.TexId == sprite.TexId && part.U == sprite.U && part.V == sprite.V) return frame;
    }
    return -1;
}

// Finds the part for each layer of an apron frame by searching all parts, which is too slow to
// repeat for each chip. The result is therefore kept in AppData: the table is made on the first
// call, and a row is filled when its frame is first asked for. The frame is used as an index, so
// it must not be -1; DrawStaticBody sees to that.
const Array<int32_t>& PartsOfApron(int32_t frame) {
    Array<Array<int32_t>>& table = AppData::GetInstance().apronParts_;
    const Seb& apron = *R::Chip::Apron();
    if (table.IsNull()) table = Array<Array<int32_t>>(apron.Length());
    Array<int32_t>& parts = table[frame];
    if (!parts.IsNull()) return parts;
    parts = Array<int32_t>(apron.GetLayersNum());
    for (int32_t layer = 0; layer < parts.Length(); layer++)
        parts[layer] = PartLike(*R::Chip::ApronParts(), apron.Item(frame, layer));
    return parts;
}

// Each cell is drawn by itself, in the light of its own corners. Layers after the third belong to the
// anchor's cell.
void DrawApron(Graphics& g, const Entry& entry) {
    // Offsets from the anchor, which is the last cell of the two by two. Layer 0 lies on the cell
    // at (-1, -1), layer 3 on the anchor, and layer 5 is limited to 3 and so lies there too.
    constexpr std::array kCellOfLayer{Location(-1, -1), Location(-1, 0), Location(0, -1), Location(0, 0)};
    const ChipModel& parts = ChipModel::Get(ChipModel::ID_APRON_PARTS);
    const Array<int32_t>& frames = PartsOfApron(entry.frame);
    // The loop sets a depth for each cell, so the caller's depth is kept here and put back at the
    // end.
    const float depth = g.GetDepth();
    for (int32_t layer = 0; layer < frames.Length(); layer++) {
        // No part matches this layer, which also holds for invisible layers, so there is nothing
        // to draw.
        if (frames[layer] == -1) continue;
        const Location& cell = At(kCellOfLayer, std::min(layer, 3));
        const MapChip& chip =
            entry.chip.Map().GetMapchip(entry.chip.Xi() + cell.Xi, entry.chip.Yi() + cell.Yi);
        g.SetDepth(chip.GetDepth(DepthLayer::Under));
        parts.RenderShading(g, chip, entry.lift, frames[layer], ShadeStyles::Point, 0, {});
    }
    g.SetDepth(depth);
}

// Some models have a second look. It is this many frames after the first.
int32_t SecondLook(const Entry& entry) {
    constexpr int32_t kSpotWithMarshaller = 2, kTurnedDesk = 7;
    // The behaviour is found only if the chip's model is the spot itself, so the frames of other
    // models aren't shifted by 2.
    if (const auto spot = entry.As<Spot>(ChipModel::ID_SPOT))
        return spot->IsShowMarshaller() ? kSpotWithMarshaller : 0;
    // A desk counts as turned when its rotation differs from its base rotation; frame 3 then
    // becomes 10.
    const bool isTurnedDesk = entry.facility && entry.model->id_ == ChipModel::ID_INFOMATION &&
                              entry.facility->GetRotation() != entry.facility->GetRotationBase();
    return isTurnedDesk ? kTurnedDesk : 0;
}

// Chooses the way of drawing by model. Walls and forests are handled before the test for frame -1,
// which guards only aprons and plain bodies.
void DrawStaticBody(Graphics& g, const Entry& entry) {
    if (entry.model->id_ == ChipModel::ID_WALL) return DrawWall(g, entry);
    if (const auto forest = entry.As<Forest>(ChipModel::ID_FOREST)) {
        // A forest that is being developed is left out here, because OnDynamicRenderMapChip draws
        // it anew in every frame. Drawn in both places, a still copy would stay behind the shaking
        // one.
        if (!forest->develop_) DrawForest(g, entry, *forest);
    } else if (entry.frame != -1) {
        entry.model->id_ == ChipModel::ID_APRON ? DrawApron(g, entry) : DrawBody(g, entry);
    }
}

// ---- While the player places something

// Walls are hidden, because the player couldn't see where the facility will stand. Flower beds between walls
// are low, so they stay.
bool GivesWay(const GameMap& map, const Entry& entry) {
    constexpr int32_t kFirstBed = 12, kLastBed = 15;
    // With no model chosen yet, walls give way as they do for an indoor model. Frames 12 to 15 are
    // the beds that stay.
    return entry.model->id_ == ChipModel::ID_WALL && map.placing_ &&
           (!map.placedModel_ || map.placedModel_->Check(ChipModel::FLAG_INDOOR)) &&
           (entry.frame < kFirstBed || entry.frame > kLastBed);
}

// Small gardens shine through whatever stands in front of them.
void HighlightGarden(Graphics& g, const Entry& entry) {
    const ChipModel& model = *entry.model;
    // Both flags are needed, and the model must cover exactly one cell.
    if (!model.CheckAll(ChipModel::FLAG_BUILDING | ChipModel::FLAG_GARDEN) ||
        model.sizeWidth_ * model.sizeHeight_ != 1)
        return;
    const auto light = InLightOf(g, entry);
    // The garden is drawn a second time, added at about half strength over the picture. The depth
    // offset of 100 brings this copy before its neighbours.
    const auto half = pushed::RenderMode(g, Graphics::OP_ADD, 128, 128);
    const auto inFront = Nearer(g, 100);
    model.Render(g, entry.chip, entry.lift, entry.frame);
}

// ---- Lamps

// The set that has a model's lights, frame by frame; -1 for most.
int32_t LightsOf(int32_t modelId) {
    constexpr std::array<std::array<int32_t, 2>, 7> kLights{{
        {ChipModel::ID_PARKING, R::Lamp::PARKING_L},
        {ChipModel::ID_HANGAR, R::Lamp::HANGAR_L},
        {ChipModel::ID_SPOT, R::Lamp::SPOT0_L},
        {ChipModel::ID_RUNWAY, R::Lamp::RUNWAY_L},
        {ChipModel::ID_TAXIWAY, R::Lamp::TAXIWAY_L},
        {ChipModel::ID_CONTROL_TOWER, R::Lamp::CONTROL_TOWER_L},
        {ChipModel::ID_LABO, R::Lamp::LABO_L},
    }};
    for (const auto [id, lights] : kLights) {
        if (id == modelId) return lights;
    }
    // The outdoor model of the statue is known only at run time, so it can't stand in the table.
    // Find may give null, which means no lights.
    const ChipModel* statue = ChipModel::Find(ChipModel::ID_VELTO_BOSATSU);
    return statue && statue->outdoorModelId_ == modelId ? R::Lamp::VELTOBOSATSU_L : -1;
}

void DrawLampPoints(Graphics& g, const Entry& entry) {
    const Array<Point> points = entry.model->GetLampPoint(entry.frame);
    if (points.IsNullOrEmpty()) return;
    // Two steps above the top layer of the chip, so that the lamps aren't covered by the facility
    // they belong to.
    const float depth = entry.chip.GetDepth(DepthLayer::Top) + 2;
    for (const Point& point : points)
        R::Lamp::Lamp_()->Render(g, Point(entry.chip.X() + point.X, entry.chip.Y() + point.Y), depth, 0);
}

void DrawLamps(Graphics& g, const Entry& entry) {
    if (entry.frame == -1 || !AppData::CheckLighting()) return;
    // Models with a set of their own use it; all others fall back on single lamps at the points of
    // the model, if it has some.
    const int32_t lights = LightsOf(entry.model->id_);
    if (lights == -1) return DrawLampPoints(g, entry);
    // The flag is added to the frame as 0 or 1: in winter the statue's lights use the frame after
    // the usual one.
    const bool snowedOn = lights == R::Lamp::VELTOBOSATSU_L && AppData::GetSeason() == AppData::SEASON_WINTER;
    entry.model->Core()->RenderSeb(g, entry.chip.X(), entry.chip.Y(), 0, entry.frame, *R::Lamp::seb()[lights],
                                   Seb::GetRemoveFlipFrame(entry.frame) + snowedOn, entry.chip.Map(),
                                   lights == R::Lamp::SPOT0_L ? DepthLayer::Under : DepthLayer::Normal, 0);
}

// ---- What changes from frame to frame

void DrawMovingParts(Graphics& g, const Entry& entry, int32_t floorHeight) {
    // Needs an entry with a facility; OnDynamicRenderMapChip returns before this when there is
    // none.
    Building& facility = *entry.facility;
    const auto light = InLightOf(g, entry);
    // A building site replaces the facility's objects, fences and crew, so nothing else is drawn
    // for it here.
    if (facility.IsConstructing()) return DrawBuildingSite(g, facility, entry.lift, floorHeight);
    facility.RenderObjects(g, entry.lift, entry.frame);
    if (facility.WorkingMode() == kUpgrade) DrawUpgradeFences(g, facility, entry.lift);
    if (const auto spot = entry.As<Spot>(ChipModel::ID_SPOT)) spot->DrawCrew(g);
}

// Reads the first item of the tip, so CheckTip must have been true before the call.
void DrawTip(Graphics& g, const Building& facility) {
    constexpr float kIconHeight = 15;
    PointF at = facility.GetFukidashiPosition();
    g.SetDepth(facility.Map().GetDepthPosition(at.X, at.Y, 0));
    // Added after the depth is set, so bobbing moves the medal and its icon together without
    // changing what they cover.
    at.H += static_cast<float>(Bob());
    DrawAt(g, *R::Game::TipMedal(), at, 0);
    R::Com::Icon()->DrawAnchor(g, at.X, at.Y - at.H - kIconHeight,
                               data::ItemData::Get(facility.tip_->front()).icon_,
                               Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace

// At night a car park ignores the emissive colour and gets a fixed grey by cell. Columns 0 and 2
// are brighter in rows 0 and 1: cell (2, 1) gets 96, while (1, 0) and (0, 2) get 64. At other
// times, and for all other chips, the colour of the surface is used.
int32_t MapChip::GetLightingColor(int32_t emissiveColor) const {
    const Ref<VfBuilding>& facility = VfMapChip::Building();
    if (!facility || facility->ModelId() != ChipModel::ID_PARKING || !ui::HotelTime::IsNight())
        return GetSurfaceColor(emissiveColor);
    const Location cell = facility->OffsetOf(*this);
    const bool isUnderLamp = (cell.Xi == 0 || cell.Xi == 2) && cell.Yi <= 1;
    const int32_t grey = isUnderLamp ? 96 : 64;
    return Graphics::GetColorOfRGB(grey, grey, grey);
}

void GameMap::OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                    int32_t groundHeight, int32_t, VfBuilding* building) {
    Entry entry(chip, model, frame, groundHeight, building);
    // Sites change while work goes on, so they are kept out of the lasting picture; the dynamic
    // pass draws those of facilities.
    if (IsOnRunwaySite(entry.chip) || (building && building->IsConstructing())) return;
    if (GivesWay(*this, entry)) {
        // The entry itself is changed, so the body, the highlight and the lamps below all treat
        // the cell as grass.
        entry.model = &ChipModel::Get(ChipModel::ID_GRASS);
        entry.frame = 0;
    } else if (frame != -1) {
        // Frame -1 must not get here: a second look of 2 would turn it into frame 1, and something
        // would be drawn where nothing belongs.
        entry.frame += SecondLook(entry);
    }
    DrawStaticBody(g, entry);
    if (placing_) HighlightGarden(g, entry);
    DrawLamps(g, entry);
}

void GameMap::OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                     int32_t groundHeight, int32_t floorHeight, VfBuilding* building) {
    constexpr int32_t kBusyLaboFrame = 1;
    // Chips without a building have nothing that changes, and the code below relies on a facility.
    if (!building) return;
    Entry entry(chip, model, frame, groundHeight, building);
    const Building& facility = *entry.facility;
    const auto labo = entry.As<Labo>(ChipModel::ID_LABO);
    const auto forest = entry.As<Forest>(ChipModel::ID_FOREST);

    // The counterpart of DrawStaticBody, which skips the forest during this time.
    if (forest && forest->develop_) {
        DrawForest(g, entry, *forest);
    } else if (!facility.Check(ChipModel::FLAG_STATICS) && !facility.IsWorking()) {
        // The busy look is frame 1, flipped if the given frame was flipped. The entry keeps this
        // frame, so the moving parts and the lamps below match the body.
        if (labo && labo->IsResearching())
            entry.frame = Seb::GetFlipFrame(kBusyLaboFrame, Seb::IsFlipFrame(frame));
        DrawBody(g, entry);
    }
    if (!IsOnRunwaySite(entry.chip)) DrawMovingParts(g, entry, floorHeight);

    if (facility.IsWorking()) DrawProgress(g, facility, facility.WorkingTime(), facility.WorkingTimeMax());
    // Tips are only drawn while the game runs, because they can't be picked up at other times.
    if (facility.CheckTip() && GetWorld().IsPlaying()) DrawTip(g, facility);
    // What follows is for the laboratory: the progress of its research, where a total of 0 means
    // there is none to show, and its lamps.
    if (!labo) return;
    if (const auto [done, total] = labo->GetProgress(); total > 0) DrawProgress(g, facility, done, total);
    if (!facility.IsConstructing()) DrawLamps(g, entry);
}

}  // namespace tarnwick::map
