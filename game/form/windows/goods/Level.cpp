// goods_ has reached its next level.
#include "base/teskel/graph/Graph.h"
#include "framework/component/EventDialogComponent.h"
#include "game/data/items/GoodsData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/WindowKind.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::goods_level {
namespace {

using velto::framework::component::EventDialogComponent;
using velto::teskel::graph::Graph;

// The opener must have set goods_, as it is used here and in the drawing without a null test.
void Prepare(SubForm& w) {
    w.SetEvent(SubForm::EVENT_SPECIAL,
               SubForm::LT(u"<co=60,100,200><0></co>が\nレベルアップして\nより美味しくなりました!!",
                           w.goods_->name_));
}

void Update(SubForm& w) {
    // The event and the closing follow in the same update once the dialog has finished, so the
    // event is tried once.
    if (!w.GetComponent<EventDialogComponent>()->IsFinished()) return;
    AppData::TryExecEvent(data::EventData::ID_GOODS_LEVELUP, w.goods_->name_);
    w.Close();
}

void DrawGoods(Graphics& g, const data::GoodsData& goods, int32_t x, int32_t y) {
    // Goods without an icon fall through to their sample image at double size.
    if (goods.icon_ != -1) return R::Dish::List()->DrawAnchor(g, x, y + 4, goods.icon_, kCentred);
    const auto large = pushed::Scale(g, 2);
    ui::AppDraw::DrawGadget(g, x, y + 10, 1, goods.sampleImage_, goods, 0);
}

void Draw(const SubForm& w, Graphics& g) {
    constexpr int32_t kBannerFrom = 5, kAllLayers = 0xFFFF;
    const auto picture = w.GetComponent<EventDialogComponent>()->BackGroundArea;
    const int32_t x = picture.Center().X, y = picture.Center().Y;
    R::Event::Box()->DrawAnchor(g, x, y, kCentred);
    DrawGoods(g, *w.goods_, x, y);

    // The lower edge of the box, with half its height rounded up, less 4: a height of 61 gives y +
    // 27. The label and the digits both stand on this line.
    const int32_t line = y + (R::Event::Box()->GetBRect().Height + 1) / 2 - 4;
    R::Com::Level()->DrawAnchor(g, x - 11, line, kFromLeft | Graphics::ANCHOR_BOTTOM);
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(), w.goods_->level_, x + 8, line, 0, Graphics::ANCHOR_BOTTOM);
    if (w.loopCounter_ < kBannerFrom) return;
    // Easing is subtracted, so the banner starts 5 pixels low at frame 5 and has risen to its
    // place by frame 10.
    ui::GUtil::DrawShine(g, x, picture.Y + 18 - Graph::Easing(-5, 0, 5, w.loopCounter_ - kBannerFrom, 80),
                         R::Com::Levelup(), 0, 2, 40, 1, -1, kAllLayers);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::goods_level
