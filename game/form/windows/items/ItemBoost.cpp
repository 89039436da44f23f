// item_ makes a few facilities more popular, chosen by chance, and the weak ones most. qlist1_ has a row for
// each; the raises count once switch_ says that they have been shown, and the player goes on.
#include <numeric>

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/form/windows/shared/Lines.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"

namespace tarnwick::form::item_boost {
namespace {

using data::ChipModel;
using Ints = Array<int32_t>;

enum Column : int32_t { kModel, kBefore, kRaise };

constexpr int32_t kBlinkEnd = 48, kRisen = 62;  // frames

// The mean of the best three tenths.
int32_t StandardOf(const std::vector<ChipModel*>& bestFirst) {
    const int32_t count = std::max(static_cast<int32_t>(bestFirst.size()) * 30 / 100, 1);
    return std::transform_reduce(bestFirst.begin(), bestFirst.begin() + count, 0, std::plus(),
                                 std::mem_fn(&ChipModel::GetQuality)) /
           count;
}

int32_t DrawLotForRaise(int32_t percentOfStandard) {
    const int32_t least = percentOfStandard < 40    ? 4
                          : percentOfStandard < 70  ? 3
                          : percentOfStandard < 100 ? 2
                                                    : 1;
    return least + ui::Util::Random(2);
}

void Prepare(SubForm& w) {
    constexpr size_t kMost = 5;
    auto models = ChipModel::data().Where([](const ChipModel& model) {
        return model.state_ == ChipModel::STATE_FINDED && model.GetQuality() > 0;
    });
    std::ranges::stable_sort(models, std::greater(), &ChipModel::GetQuality);
    const int32_t standard = models.empty() ? 0 : StandardOf(models);
    while (models.size() > kMost)
        models.erase(models.begin() + ui::Util::Random(static_cast<int32_t>(models.size())));
    std::ranges::stable_sort(models, std::greater(), &ChipModel::sort_);
    std::vector<Ints> rows;
    for (const ChipModel* model : models)
        rows.push_back(Ints::Of(
            {model->id_, model->GetQuality(), DrawLotForRaise(Percent(model->GetQuality(), standard))}));
    w.qlist1_ = Array<Ints>::Of(rows);
}

void Update(SubForm& w) {
    constexpr int32_t kEnd = 100;
    if (++w.frame_ >= kRisen) w.switch_ = true;
    if (!Selects()) return;
    if (!std::exchange(w.switch_, true)) return void(w.frame_ = kEnd);
    for (const Ints& row : w.qlist1_)
        ChipModel::Get(row[kModel]).qualityUp_ += row[kRaise];
    w.Pop();
}

void DrawCard(SubForm& w, Graphics& g, const velto::teskel::type::Rect& area, const Ints& row, int32_t y) {
    const ChipModel& model = ChipModel::Get(row[kModel]);
    const int32_t right = area.Right() - 8;
    R::Com::RoundBox()->DrawRectLayer(g, area.X, y, area.Width, 24, 0, 0);
    ui::AppDraw::DrawIcon(g, area.X + 8, y + 4, model);
    DrawFitted(g, model.name_, area.X + 28, y + 6, 80, kFromLeft, kInk);
    DrawFitted(g, u"人気", right - 30, y + 6, 35, kFromRight, kHeadingBlue);
    if (w.frame_ < kBlinkEnd && w.frame_ % 14 > 5)
        g.DrawString(u"+" + String::Of(row[kRaise]), right, y + 6, kFromRight, Graphics::BLUE);
    if (w.frame_ <= kBlinkEnd) return;
    const auto inside = pushed::Clip(g, area.X + 3, y + 3, area.Width - 6, 18);
    ui::GUtil::DrawNumQuality(g, row[kBefore] + row[kRaise], right, y + 7.5f + std::max(kRisen - w.frame_, 0),
                              kFromRight, 0.82f);
}

void Draw(SubForm& w, Graphics& g) {
    constexpr int32_t kStep = 27;
    const WindowInfo window =
        Window::Draw2(&g, SubForm::LT(u"<0>の使用結果", w.item_->name_), {.header = -1});
    for (int32_t i = 0; i < w.qlist1_.Length(); i++)
        DrawCard(w, g, window.Area, w.qlist1_[i], window.Area.Y + i * kStep);
    GameView::AddTouch(GameView::ID_DLGCMD);
    if (!w.switch_) return;
    DrawFootnote(g, window, u"施設の人気がアップしました!!", kInk);
    DrawPushMark(g, window, 7);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::item_boost
