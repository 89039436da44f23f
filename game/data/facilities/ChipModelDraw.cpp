// A facility model as the map engine sees it: its core, its sprites, and the ways to draw it.
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"
#include "game/resource/Resource.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using resource::Resource;
using velto::framework::map::data::ModelCore;
using velto::teskel::type::Point;
using velto::teskel::ui::Seb;

// Works because a core carries the id of the record it was made from.
ChipModel* ChipModel::From(const ModelCore* core) {
    return core ? &Get(core->Id()) : nullptr;
}

// Translates the record into the engine's terms. The core receives the values as they are at this
// moment, so the row must have been loaded and tidied before.
Ref<ModelCore> ChipModel::MakeCore() {
    using Flags = ModelCore::Flags;
    const auto core = New<ModelCore>(MAPFOLDER, *this, type_, seb_, Ints::Of({frame_}), sizeWidth_,
                                     sizeHeight_, spaces_, rotation_);
    core->SetRoute(moveGroups_, moveCostOK_, moveCostNG_);
    core->SetEditor(frame_, random_, 1);
    // Set only when it applies; otherwise the core keeps its own default. The flags below are
    // written either way.
    if (Check(FLAG_BUILDING)) core->SetFlag(Flags::Building, true);
    core->SetFlag(Flags::Destructible, Check(FLAG_DESTRUCT));
    core->SetFlag(Flags::Lowest, Check(FLAG_LOWEST));
    core->SetFlag(Flags::Underlayer, Check(FLAG_UNDER_LAYER));
    // The table says what a model allows and the core what it rules out, hence the negations. A
    // model with any kind of charge is never marked NonDynamics, even without FLAG_DYNAMICS.
    core->SetFlag(Flags::NonStatics, !Check(FLAG_STATICS));
    core->SetFlag(Flags::NonDynamics, !Check(FLAG_DYNAMICS) && chargeType_ == ChargeTypes::None);
    core->SetBuildInfo(buildTime_, false);
    return core;
}

Ref<ModelCore> ChipModel::Core() const {
    return ModelCore::GetCore(*this);
}

velto::framework::map::data::ChipStructure* ChipModel::Structure() const {
    return Core()->Structure();
}

// ---- Its sprites

Ref<velto::teskel::ui::ResourceManager> ChipModel::GetResource(int32_t seb) const {
    // The number alone decides the set: 999 is in chip, 1000 to 1999 are in seasonChip, and 2000
    // and above in chip2.
    constexpr int32_t kFirstSeasonal = 1000, kFirstGraded = 2000;
    if (seb == -1) return nullptr;
    return seb < kFirstSeasonal ? Resource::chip
           : seb < kFirstGraded ? Resource::seasonChip
                                : Resource::chip2;
}

Ref<velto::teskel::ui::ResourceManager> ChipModel::GetResource() const {
    return GetResource(seb_);
}

Ref<Seb> ChipModel::GetSeb() const {
    // The number counts on through the folders, so the remainder is the place within one. The test
    // for -1 comes first because there is no resource to index then.
    return seb_ == -1 ? nullptr : GetResource()->seb[seb_ % ModelCore::SEBS_PER_FOLDER];
}

map::Size ChipModel::GetSize(int32_t frame) const {
    return Core()->GetSize(frame);
}

float ChipModel::GetScale(int32_t maxWidth) const {
    const map::GameMap& airport = Game().map_();
    const map::Size size = GetSize(frame_);
    // The outermost cells to the left and right of the footprint. Their distance lacks the width
    // of one cell, which the two steps below add. For a single cell the distance is 0 and the
    // steps alone keep the divisor above 0.
    const int32_t left = airport.GetCellPosition(1 - size.Width, 0).X;
    const int32_t right = airport.GetCellPosition(0, 1 - size.Height).X;
    return static_cast<float>(maxWidth) / static_cast<float>(right - left + 2 * map::GameMap::STEP_X);
}

Array<Point> ChipModel::GetLampPoint(int32_t frame) const {
    constexpr int32_t kLampMark = -20;
    if (seb_ == -1) return nullptr;
    // The sprites of a frame are searched once. A frame without lamps is remembered too, as an
    // empty array, so null is left to mean that there are no sprites.
    if (const auto known = lampTable_.find(frame); known != lampTable_.end()) return known->second;

    // A mirrored frame turns around the left edge of its chip, so the lamps have to be moved by the chip's
    // width.
    const int32_t shift = Seb::IsFlipFrame(frame) ? Game().map_().ViewMode().ChipSize.Width : 0;
    std::vector<Point> lamps;
    // Sprites with this texture id mark the place of a lamp; only their position is used.
    for (const velto::teskel::ui::Sprite& sprite : GetSeb()->GetSprites(frame))
        if (sprite.TexId == kLampMark) lamps.emplace_back(sprite.X + shift, sprite.Y);
    return lampTable_[frame] = Array<Point>::Of(lamps);
}

// ---- Drawing

void ChipModel::Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                       bool renderObjects) const {
    // The four drawing methods keep nothing in the model. Each fetches the core and hands its
    // arguments on, so what they draw depends on the core and not on later changes to the record's
    // fields.
    Core()->Render(g, x, y, h, frame, map, renderObjects);
}

void ChipModel::Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame) const {
    Core()->Render(g, mc, h, frame, {}, false);
}

void ChipModel::RenderShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame,
                              ShadeStyles shadeStyle, int32_t emissiveColor, const Point& offset) const {
    Core()->RenderShading(g, mc, h, frame, shadeStyle, emissiveColor, offset, false);
}

void ChipModel::DrawShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame,
                            ShadeStyles shadeStyle, int32_t emissiveColor) const {
    Core()->DrawShading(g, mc, h, frame, shadeStyle, emissiveColor);
}

}  // namespace tarnwick::data
