// New things: goods_ for the counters, as chipModel_ sells them; parts_ to fit; an item_ in the shop.
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/notices/Notice.h"
#include "game/game/Parts.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

using namespace notice;
using data::ChipModel;
using data::GoodsData;
using ui::AppDraw;

namespace {

// The corner of an icon of double size.
constexpr int32_t kIconLeft = kMiddle - 16, kIconAboveFloor = 54;

}  // namespace

namespace new_goods {
namespace {

// A model that the player has found is better than any other, even if the goods suit that one more.
ChipModel* BestSeller(const GoodsData& goods) {
    constexpr int32_t kFoundBonus = 1000;
    ChipModel* best = nullptr;
    int32_t bestScore = 0;
    for (ChipModel& model : ChipModel::data()) {
        const int32_t fit = goods.GetBuildAffinity(&model);
        const int32_t score = fit + (IsFound(model) ? kFoundBonus : 0);
        if (fit < 1 || score <= bestScore) continue;
        best = &model;
        bestScore = score;
    }
    return best;
}

void Prepare(SubForm& w) {
    if (!w.chipModel_) w.chipModel_ = BestSeller(*w.goods_);
    if (IsFound(*w.goods_))
        return Announce(w, u"商品の入手", u"<co=3c64c8><0></co>を<br>手に入れました!!", w.goods_->name_);
    Announce(w, u"新しい商品", u"新たに<co=3c64c8><0></co>が<br>商品に追加されました!!", w.goods_->name_);
}

void Stock(SubForm& w) {
    w.goods_->Acquire(w.chipModel_);
}

void Draw(const SubForm& w, Graphics& g) {
    const int32_t floor = Stage(w).Bottom();
    {
        const auto inside = ClipTo(g, DrawBox(w, g));
        const auto large = pushed::Scale(g, 2);
        AppDraw::DrawIcon(g, kIconLeft, floor - kIconAboveFloor, *w.goods_, w.chipModel_, -1);
    }
    ui::Fukidashi::Show(g, kMiddle, floor - 45, 8, ui::Fukidashi::UMAI, w.loopCounter_);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Stock};

}  // namespace new_goods

namespace new_parts {
namespace {

void Prepare(SubForm& w) {
    // In Japanese, a long name would be broken at the end of the line.
    const String name = w.parts_->GetName();
    Announce(w, u"新しい施設用品", u"新しい施設用品<co=3c64c8><0></co>を<br>手に入れました!!",
             SubForm::Jp() ? u"<br>" + name : name);
}

void Find(SubForm& w) {
    w.parts_->Data()->ChangeState(data::PartsData::STATE_FINDED);
}

void Draw(const SubForm& w, Graphics& g) {
    const auto inside = ClipTo(g, DrawBox(w, g));
    const auto large = pushed::Scale(g, 2);
    AppDraw::DrawIcon(g, kIconLeft, Stage(w).Bottom() - kIconAboveFloor, *w.parts_);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Find};

}  // namespace new_parts

namespace new_sale {
namespace {

void Prepare(SubForm& w) {
    Announce(w, u"新発売", u"<co=3c64c8><0></co>の販売を<br>開始しました!!", w.item_->name_);
}

void Draw(const SubForm& w, Graphics& g) {
    const Rect& stage = Stage(w);
    {
        const auto inside = ClipTo(g, DrawBox(w, g));
        const auto large = pushed::Scale(g, 2);
        AppDraw::DrawIcon(g, kIconLeft - 8, stage.Bottom() - kIconAboveFloor, *w.item_);
    }
    AppDraw::DrawResident(g, stage.Center().X + 20, stage.Bottom() - 19, R::Resident::TALK, 0,
                          data::Character::Get(data::Character::ID_PUMPKIN));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = CloseOnceRead, .draw = Draw};

}  // namespace new_sale
}  // namespace tarnwick::form
