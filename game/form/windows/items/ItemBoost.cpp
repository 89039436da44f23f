// item_ makes a few facilities more popular. They are chosen by chance, and weak ones gain most. The new
// figures count once the player has seen them all and goes on.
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

// The quality from before is kept for the cards, which add the points themselves; the model
// doesn't have them until Finish.
struct Raise {
    ChipModel* model;
    int32_t before, points;
};

// isShown turns true when the new figures have settled or the player has skipped to them. From
// then on, a press closes the window.
struct State {
    std::vector<Raise> raises;
    int32_t frame = 0;
    bool isShown = false;
};

constexpr int32_t kBlinkEnd = 48, kRisen = 62;  // frames

// The mean of the best 30 percent.
int32_t StandardOf(const std::vector<ChipModel*>& bestFirst) {
    // Ten models give 3, while three give 90 / 100 = 0 and are raised to 1. The list must be
    // sorted best first and must not be empty.
    const int32_t count = std::max(static_cast<int32_t>(bestFirst.size()) * 30 / 100, 1);
    return std::transform_reduce(bestFirst.begin(), bestFirst.begin() + count, 0, std::plus(),
                                 std::mem_fn(&ChipModel::GetQuality)) /
           count;
}

int32_t PickRaise(int32_t percentOfStandard) {
    // A model at 60 percent of the standard starts from 3, one at 100 or more from 1; the random
    // part comes on top.
    const int32_t least = percentOfStandard < 40    ? 4
                          : percentOfStandard < 70  ? 3
                          : percentOfStandard < 100 ? 2
                                                    : 1;
    return least + ui::Util::Random(2);
}

void Prepare(SubForm&, State& state) {
    constexpr size_t kMost = 5;
    // Leaving out models without quality also keeps the standard above 0 whenever there is a model
    // to compare with it.
    auto models = ChipModel::data().Where(
        [](const ChipModel& model) { return IsFound(model) && model.GetQuality() > 0; });
    std::ranges::stable_sort(models, std::greater(), &ChipModel::GetQuality);
    // Taken from all the candidates, so it has to come before the random removal and needs the
    // order by quality.
    const int32_t standard = models.empty() ? 0 : StandardOf(models);
    // Chance removes models one at a time until five are left: of eight, three go. Five or fewer
    // all stay.
    while (models.size() > kMost)
        models.erase(models.begin() + ui::Util::Random(static_cast<int32_t>(models.size())));
    // This order is only for the cards; the standard is already settled.
    std::ranges::stable_sort(models, std::greater(), &ChipModel::sort_);
    for (ChipModel* model : models)
        state.raises.push_back(
            {model, model->GetQuality(), PickRaise(Percent(model->GetQuality(), standard))});
}

void Update(SubForm& w, State& state) {
    constexpr int32_t kEnd = 100;
    if (++state.frame >= kRisen) state.isShown = true;
    if (!Selects()) return;
    // The first press during the animation only jumps to its end. Frame 100 lies past kRisen, so
    // the numbers are at rest, and the next press closes.
    if (!std::exchange(state.isShown, true)) {
        state.frame = kEnd;
        return;
    }
    w.Close();
}

// The points go to the models here, so a window closed before the animation ends still grants
// them.
void Finish(SubForm&, State& state) {
    for (const Raise& raise : state.raises)
        raise.model->qualityUp_ += raise.points;
}

void DrawCard(const State& state, Graphics& g, const velto::teskel::type::Rect& area, const Raise& raise,
              int32_t y) {
    const int32_t right = area.Right() - 8;
    // The form:: is needed, because the function of the same name in this namespace hides the
    // shared one.
    form::DrawCard(g, area.X, y, area.Width, 24);
    ui::AppDraw::DrawIcon(g, area.X + 8, y + 4, *raise.model);
    DrawFitted(g, raise.model->name_, area.X + 28, y + 6, 80, kFromLeft, kInk);
    DrawFitted(g, u"人気", right - 30, y + 6, 35, kFromRight, kHeadingBlue);
    // Visible for 8 frames out of 14: hidden at 0 to 5, shown at 6 to 13.
    if (state.frame < kBlinkEnd && state.frame % 14 > 5)
        g.DrawString(u"+" + String::Of(raise.points), right, y + 6, kFromRight, Graphics::BLUE);
    if (state.frame <= kBlinkEnd) return;
    const auto inside = pushed::Clip(g, area.X + 3, y + 3, area.Width - 6, 18);
    // The new figure rises inside the clipped card: 13 too low at frame 49, in place from 62 on.
    ui::GUtil::DrawNumQuality(g, raise.before + raise.points, right,
                              y + 7.5f + std::max(kRisen - state.frame, 0), kFromRight, 0.82f);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kStep = 27;
    const WindowInfo window =
        Window::Draw2(&g, SubForm::LT(u"<0>の使用結果", w.item_->name_), {.header = -1});
    // Each card gets the current y and moves it on by 27, which leaves a gap of 3 below its height
    // of 24.
    int32_t y = window.Area.Y;
    for (const Raise& raise : state.raises)
        DrawCard(state, g, window.Area, raise, std::exchange(y, y + kStep));
    GameView::AddTouch(GameView::ID_DLGCMD);
    if (!state.isShown) return;
    DrawFootnote(g, window, u"施設の人気がアップしました!!", kInk);
    DrawPushMark(g, window, 7);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::item_boost
