// The small picture of each kind of record, and facilities in full size.
#include <algorithm>

#include "base/teskel/type/Dir.h"
#include "framework/map/data/ChipRotation.h"
#include "framework/ui/VfDataPack.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Parts.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;
using namespace data;
using formula::CustomFormula;
using velto::teskel::type::Dir;

namespace {

constexpr int32_t kIconSize = 16;
constexpr float kLargeIconSize = 30;  // of dishes and parts

// The scale holds only until this returns, so whatever the caller draws next has its normal size.
void DrawScaled(Graphics& g, Seb& seb, int32_t frame, float x, float y, float scale) {
    const auto scaled = pushed::Scale(g, scale);
    seb.Draw(g, x, y, frame, -1);
}

}  // namespace

// Where it isn't drawn into the world, money and points have finer pictures.
void AppDraw::DrawIcon(Graphics& g, float x, float y, int32_t icon) {
    if (g.IsRenderGUIMode()) {
        // The test compares icon numbers and not items, so any other item that uses the same icon
        // gets the finer picture too.
        if (icon == ItemData::Get(ItemData::ID_MONEY).icon_)
            return DrawScaled(g, *R::Com::Money(), 0, x, y, 0.35f);
        if (icon == ItemData::Get(ItemData::ID_POINT).icon_)
            return DrawScaled(g, *R::Com::Point(), 0, x, y, 0.83f);
    }
    R::Com::Icon()->Draw(g, x, y, icon, -1);
}

// The kinds are tried in turn and the first that the pack holds is drawn. A pack with none of them
// leaves the place empty.
void AppDraw::DrawIcon(Graphics& g, float x, float y, const velto::framework::ui::VfDataPack& pack) {
    if (const auto item = pack.Get<ItemData>()) return DrawIcon(g, x, y, *item);
    if (const auto quest = pack.Get<QuestData>())
        return R::Game::IconQuest()->Draw(g, x, y, quest->icon_, -1);
    if (const auto model = pack.Get<ChipModel>()) return DrawIcon(g, x, y, *model);
    if (const auto design = pack.Get<PartsData>()) return DrawIcon(g, x, y, *design);
    if (const auto parts = pack.Get<game::Parts>()) return DrawIcon(g, x, y, *parts);
}

// An item that unlocks something is shown as that.
void AppDraw::DrawIcon(Graphics& g, float x, float y, const ItemData& item) {
    constexpr int32_t kPlaneSize = 14;
    // The value -1 means that the script has no such command. The commands are tried in this
    // order, so an item that unlocks both a facility and goods is shown as the facility.
    if (const int32_t model = ArgumentOf(item.execsScript_, CustomFormula::BUILD); model != -1)
        return DrawIcon(g, x, y, ChipModel::Get(model));
    // No facility and no affinity are given, so the goods appear without the small mark in the
    // corner.
    if (const int32_t goods = ArgumentOf(item.execsScript_, CustomFormula::GOODS); goods != -1)
        return DrawIcon(g, x - 0.5f, y - 2, GoodsData::Get(goods), nullptr, -1);
    // The colour -1 lets the model choose its own, and the smaller size of 14 replaces the usual
    // 16.
    if (const int32_t plane = ArgumentOf(item.execsScript_, CustomFormula::AIRPLANE); plane != -1)
        return DrawIcon(g, x, y - 2, AirplaneData::Get(plane), -1, kPlaneSize);
    DrawIcon(g, x, y, item.icon_);
}

// Two airlines have no home city. They are shown by the face of their pilot.
void AppDraw::DrawIcon(Graphics& g, float x, float y, const AirlineData& airline) {
    constexpr int32_t kZentrikFace = 169, kGorrelFace = 171;
    if (airline.city_ != -1) return R::Com::CityIcon()->Draw(g, x, y, CityData::Get(airline.city_).icon_, -1);
    // Any other airline without a city gets no picture, because there is no face to stand for it.
    if (airline.id_ != AirlineData::ID_ZENTRIK && airline.id_ != AirlineData::ID_GORREL) return;
    const Character& pilot =
        Character::Get(airline.id_ == AirlineData::ID_ZENTRIK ? kZentrikFace : kGorrelFace);
    DrawChara(g, x + 7, y + 11, R::Body::BUSTUP, 0, pilot);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const ChipModel& model) {
    const float scale = model.GetScale(kIconSize);
    const int32_t height = model.GetSeb()->GetBRect().Height;
    // The value -1 among the frames stands for a direction without a picture, so the facility
    // faces four ways only if there is none.
    const bool facesFourWays = model.rotation_ && std::ranges::count(model.rotation_->Frames, -1) == 0;
    const int32_t lower = model.Check(ChipModel::FLAG_GARDEN) && facesFourWays ? 2 : 0;
    // Centres a low facility in the icon. At a scale of 0.5 a height of 20 becomes 10, which
    // leaves (16 - 10) / 2 = 3 pixels below it. One that is taller than the icon gets no margin
    // and stands on the lower edge.
    const int32_t margin = std::max(ToInt((kIconSize - scale * height) / 2), 0);
    const auto small = pushed::Scale(g, scale);
    // The anchor is the middle of the lower edge, which is why half the icon's size is added to x
    // and the whole of it to y. A negative frame means that none is set, and the first is used.
    model.Draw(g, ToInt(x) + kIconSize / 2, ToInt(y) + kIconSize + lower - margin, 0,
               std::max(model.frame_, 0), AppData::GetInstance().map_(),
               Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM, nullptr);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const AirplaneData& model, int32_t color,
                       int32_t size) {
    if (color == -1) color = model.GetColor();
    // From the corner of the icon to the point on which the plane stands. At size 14 it lies 8 to
    // the right and 14 down.
    x += size / 2 + 1;
    y += size + (model.id_ == AirplaneData::ID_VELTOBALLOON ? 3 : 0);
    // Only 80 percent of the sprite's width has to fit: a sprite of 70 pixels at size 14 is scaled
    // by 14 / 56 = 0.25 and comes out 17.5 wide, so it reaches a little beyond the icon.
    const auto small = pushed::Scale(g, size / (0.8f * R::Airplane::seb()[model.image_]->GetBRect(0).Width));
    const auto local = pushed::LocalCoordinates(g, x, y);
    // With the Plane bit alone there is no shadow and no lamp, and the beacon frame of -1 keeps
    // the beacon dark as well.
    DrawPlane(g, x, y, 0, Dir::RIGHT, 0, model, color, PlaneBits::Plane, -1);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const GoodsData& goods, const ChipModel* model,
                       int32_t affinity) {
    // Goods with an icon of their own use the list of dishes, reduced from 30 to 16 pixels. The
    // others are drawn as a gadget with an image that may depend on the facility, and nothing is
    // drawn if there is none.
    if (goods.icon_ != -1) {
        DrawScaled(g, *R::Dish::List(), goods.icon_, x, y, kIconSize / kLargeIconSize);
    } else if (const int32_t image = goods.GetImage(model); image != -1) {
        DrawGadget(g, x + 1, y + 1, 1, image, goods, Graphics::ANCHOR_DEFAULT);
    }
    // An affinity of -1 means that none is to be shown. The scale below is set only now, so it
    // shrinks the mark and not the goods.
    if (affinity == -1) return;
    const auto small = pushed::Scale(g, 0.5f);
    R::Com::Compati()->DrawAnchor(g, x + kIconSize + 1, y - 1, affinity, Graphics::ANCHOR_RIGHT);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const PartsData& parts) {
    DrawScaled(g, *R::Com::PartsIcon(), parts.icon_, x, y, kIconSize / kLargeIconSize);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const PartsData& parts, int32_t level, int32_t size) {
    const auto local = pushed::LocalCoordinates(g, x, y);
    DrawScaled(g, *R::Com::PartsIcon(), parts.icon_, x, y, size / kLargeIconSize);
    // The first level has no mark, so level 2 is frame 0 and level 3 is frame 1. DrawScaled has
    // already undone its scale here, and the mark keeps its own size in the lower right corner.
    if (level > 1)
        R::Com::IconGrade()->DrawAnchor(g, x + size, y + size, level - 2,
                                        Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
}

void AppDraw::DrawIcon(Graphics& g, float x, float y, const game::Parts& parts, int32_t size) {
    DrawIcon(g, x, y, *parts.Data(), parts.level_, size);
}

void AppDraw::DrawCompatiIcon(Graphics& g, float x, float y, int32_t frame, int32_t anchor) {
    const auto small = pushed::Scale(g, 0.71f);
    // The first three frames are drawn half a pixel higher than the others.
    R::Com::Compati()->DrawAnchor(g, x, frame >= 0 && frame <= 2 ? y - 0.5f : y, frame, anchor);
}

void AppDraw::DrawGadget(Graphics& g, float x, float y, int32_t frame, int32_t gadgetId,
                         const GoodsData& goods, int32_t anchor) {
    constexpr int32_t kCup = 1, kPlate = 3;  // the images of the two sets that the goods' own image replaces
    const bool isDrink = goods.dishCategory_ == GoodsData::DISHCATE_DRINK;
    const int32_t replaced = isDrink ? kCup : kPlate;
    // The table of custom images is shared by all drawing, so the image is lent to the sprite for
    // this one call.
    R::Gadget::CustomImages()[replaced] = R::Gadget::img()[gadgetId];
    // Takes the image out again on every way out, also when drawing throws. It erases the entry
    // and doesn't bring back an earlier one, so nobody else may rely on this slot during the call.
    const Finally restore([&] { R::Gadget::CustomImages().erase(replaced); });
    (isDrink ? R::Gadget::Gadget_() : R::Gadget::Dish())->DrawAnchor(g, x, y, frame, anchor);
}

void AppDraw::DrawItem(Graphics& g, float x, float y, float h, const ItemData& item) {
    // The visible pixels count here, not the whole icon: they are centred on x and end at y - h.
    // If they start at 2 and are 12 wide, the icon is drawn at x - 8, and they reach from x - 6 to
    // x + 6.
    const auto seen = R::Com::Icon()->GetPixelRect(item.icon_);
    DrawIcon(g, x - seen.X - seen.Width / 2, y - h - seen.Y - seen.Height, item.icon_);
}

void AppDraw::DrawChipModel(Graphics& g, const ChipModel& model, int32_t x, int32_t y, bool nightEnable) {
    DrawChipModel(g, model, x, y, nightEnable, std::max(model.frame_, 0));
}

void AppDraw::DrawChipModel(Graphics& g, const ChipModel& model, int32_t x, int32_t y, int32_t h, bool,
                            int32_t frame) {
    // A model without a resource has no sprite to draw and is passed over.
    if (model.GetResource()) model.GetSeb()->Draw(g, x, y - h, frame, -1);
}

// Unlike DrawChipModel, which draws just the sprite, this leaves the work to the model and gives
// it the current map.
void AppDraw::RenderChipModel(Graphics& g, const ChipModel& model, int32_t x, int32_t y, int32_t h,
                              int32_t frame) {
    model.Render(g, x, y, h, frame, AppData::GetInstance().map_());
}

}  // namespace tarnwick::ui
