// building_ is ready to open, and its staff present the goods: one by one, then those that go together. What
// they come to is stored in the facility at the end. From then on scrollValue_ 1 shows it as a list.
#include <algorithm>
#include <deque>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/goods/Goods.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::goods_result {
namespace {

using namespace goods;
using data::EventData;
using data::GoodsData;
using data::Ints;
using ui::GUtil;
using velto::teskel::graph::Graph;

// kCountAt has to stay below kStepEnd, or a step could end before its points are counted one by
// one.
constexpr int32_t kWalkIn = 30, kCountAt = 20, kStepEnd = 40;  // frames

// A dish is rated once against the model and may then be boosted by several pairs. Its frame runs
// in Update whether or not it is its turn, and goes back to 0 when it appears or is boosted.
struct Dish {
    const GoodsData* goods;
    bool isShown = false;
    int32_t frame = 0;  // since it was last in the limelight
    int32_t gain = 0;   // of quality; at least 1 once it is rated
    int32_t percent = 0;
    int32_t pairs = 0;
    bool isPaired = false;  // just now
};

// Holds indices into State::dishes, first below second. They stay valid because dishes isn't
// changed in size after Prepare.
struct Pair {
    size_t first, second;
    int32_t affinity;
    int32_t frame = 0;
};

// The presentation passes through three stages: turn runs to the end of dishes, pairs is emptied,
// then isComplete is set. Update and Finish drive the same steps, so both arrive at the same
// gains.
struct State {
    std::vector<Dish> dishes;
    size_t turn = 0;         // the dish that is being presented
    std::deque<Pair> pairs;  // still to come
    bool showsPairs = false;
    int32_t quality = 0;  // as it is shown
    int32_t pending = 0;  // gained, and not yet counted into that
    String remark;        // on the present one; null for none
    bool isComplete = false;
};

void Prepare(SubForm& w, State& state) {
    w.chipModel_ = &w.building_->Model();
    // Counting starts from the model's own quality, which AboveRecord later takes off again.
    state.quality = w.chipModel_->quality_;
    // Empty slots are left out, so an index into dishes is not a slot number.
    for (const GoodsData* goods : w.building_->goods_)
        if (goods) state.dishes.push_back({goods});
    for (size_t a = 0; a < state.dishes.size(); a++) {
        // Starting at a + 1 takes each couple once: three dishes give 0-1, 0-2 and 1-2. Couples at
        // 100 percent or below are not presented.
        for (size_t b = a + 1; b < state.dishes.size(); b++) {
            const int32_t affinity = state.dishes[a].goods->GetGoodsAffinity(*state.dishes[b].goods);
            if (affinity > kUsualFit) state.pairs.push_back({a, b, affinity});
        }
    }
}

// ---- The course of it

bool Delights(const SubForm& w, const State& state, const Dish& dish) {
    return !state.showsPairs && dish.goods->GetBuildAffinity(w.chipModel_) > kUsualFit;
}

void SetGain(State& state, Dish& dish, int32_t gain) {
    // Only the difference becomes pending: a gain going from 12 to 15 adds 3. A lower new gain
    // makes pending smaller, possibly negative.
    state.pending += gain - std::exchange(dish.gain, gain);
}

// Counts one point in each update. Meanwhile the time of the step stands still.
void CountUp(State& state, int32_t& frame) {
    if (frame != kCountAt || state.pending < 1) return;
    state.quality++;
    if (--state.pending > 0) frame--;
}

void EndStep(State& state) {
    // Books at once what wasn't counted: the remainder of a skipped step, or a negative amount.
    state.quality += std::exchange(state.pending, 0);
    state.remark = nullptr;
}

// A fit of exactly 100 percent leaves no remark, which also lets the last dish end sooner.
void Rate(SubForm& w, State& state, Dish& dish) {
    SetGain(state, dish, dish.goods->GetQuality(w.chipModel_));
    dish.percent = dish.goods->GetBuildAffinity(w.chipModel_);
    if (dish.percent > kUsualFit)
        state.remark = SubForm::LT(u"<co=60,100,200><0></co>の人気が大幅アップ!!", dish.goods->name_);
    if (dish.percent < kUsualFit)
        state.remark =
            SubForm::LT(u"<co=60,100,200><0></co>の人気が<co=255,0,0>ダウン…</co>", dish.goods->name_);
}

// With isSkipped, one call shows, rates and ends the dish and always advances turn; Finish relies
// on that to leave its loop.
void PresentDish(SubForm& w, State& state, bool isSkipped) {
    Dish& dish = state.dishes[state.turn];
    // Waiting dishes age from the moment the window opens, so normally the first one has to wait
    // and the others appear as soon as their turn comes.
    if (!dish.isShown && (dish.frame >= kWalkIn || isSkipped)) {
        dish.isShown = true;
        // Back to 0 so that the next Update finds a shown dish at frame 0 and plays its sound.
        dish.frame = 0;
    }
    if (!dish.isShown) return;
    // A gain of 0 means not yet rated. Waiting for frame 1 lets the dish be seen before its points
    // arrive.
    if (dish.gain == 0 && (dish.frame > 0 || isSkipped)) Rate(w, state, dish);
    CountUp(state, dish.frame);

    const bool isLast = state.turn + 1 == state.dishes.size();
    // The last dish ends at frame 20 instead of 40 if no remark needs time to be read and no pair
    // follows.
    const bool hasNoMoreToSay = isLast && state.pairs.empty() && state.remark.IsNull();
    if (!isSkipped && dish.frame < (hasNoMoreToSay ? kCountAt : kStepEnd)) return;
    if (dish.percent > kUsualFit)
        AppData::TryExecEvent(EventData::ID_GOODS_GOOD, w.chipModel_->name_ + u"\t" + dish.goods->name_);
    EndStep(state);
    state.turn++;
    state.showsPairs = isLast && !state.pairs.empty();
}

void Boost(SubForm& w, State& state, Dish& dish, int32_t affinity) {
    // Boosts multiply: a dish at 110 percent in a pair of 120 goes to 132, and a further pair of
    // 120 makes it 158, as fractions are dropped.
    dish.percent = affinity * dish.percent / 100;
    dish.pairs++;
    dish.frame = 0;
    dish.isPaired = true;
    // Works from the quality asked for with false and the whole percentage, not from the previous
    // gain, so rounding doesn't pile up there. At 132 percent, 20 becomes 26; the floor of 1 keeps
    // the gain from reading as unrated.
    SetGain(state, dish, std::max(dish.goods->GetQuality(w.chipModel_, false) * dish.percent / 100, 1));
}

void PresentPair(SubForm& w, State& state, bool isSkipped) {
    Pair& pair = state.pairs.front();
    Dish &first = state.dishes[pair.first], &second = state.dishes[pair.second];
    const String names = first.goods->name_ + u"\t" + second.goods->name_;
    // Both dishes are boosted in the pair's first frame, even when it is skipped, so their gains
    // are pending together and are counted as one sum.
    if (pair.frame++ == 0) {
        Boost(w, state, first, pair.affinity);
        Boost(w, state, second, pair.affinity);
        state.remark = SubForm::LT(u"<co=60,100,200><0></co>と<co=60,100,200><1></co>の相性アップ!!", names);
    }
    CountUp(state, pair.frame);
    if (!isSkipped && pair.frame < kStepEnd) return;
    AppData::TryExecEvent(EventData::ID_GOODS_GOOD_EACH, names);
    EndStep(state);
    // This destroys pair, which must not be used below. first and second refer to dishes and
    // remain valid.
    state.pairs.pop_front();
    // After the last pair the flags stay set, so its arrows remain on the stage.
    if (!state.pairs.empty()) first.isPaired = second.isPaired = false;
}

// The row order is id, gain, percent, pairs. Must run after all steps, since gain and percent
// still change while pairs are presented.
void Complete(SubForm& w, State& state) {
    std::vector<Ints> rows;
    for (const Dish& dish : state.dishes) {
        rows.push_back(Ints::Of({dish.goods->id_, dish.gain, dish.percent, dish.pairs}));
        w.chipModel_->SetGoodsFind(dish.goods->id_);
    }
    w.building_->goodsInfo_ = Array<Ints>::Of(rows);
    state.isComplete = true;
}

// bestGoodsQuality_ is kept without the model's own quality. With 130 reached, 80 of its own and a
// best of 40, the result is 10; below the record it is negative.
int32_t AboveRecord(const SubForm& w, const State& state) {
    return state.quality - w.chipModel_->quality_ - w.chipModel_->bestGoodsQuality_;
}

bool BeatsRecord(const SubForm& w, const State& state) {
    // A best of 0 means there is no record to beat yet, so a first opening gets no badge or event,
    // though its result is still stored.
    return w.chipModel_->bestGoodsQuality_ > 0 && AboveRecord(w, state) > 0;
}

void OpenForBusiness(SubForm& w, State& state) {
    if (BeatsRecord(w, state))
        AppData::ExecEvent(EventData::ID_GOODS_BEST,
                           w.chipModel_->name_ + u"\t" + String::Of(AboveRecord(w, state)));
    // Comes after the event, whose text needs the old record; raised first, the difference would
    // be 0. The maximum keeps a weaker result from lowering the record.
    w.chipModel_->bestGoodsQuality_ += std::max(AboveRecord(w, state), 0);
}

void Update(SubForm& w, State& state) {
    // Runs before the stages, so a frame reset to 0 in one update gives its sound in the next.
    for (Dish& dish : state.dishes)
        if (dish.frame++ == 0 && dish.isShown)
            AppData::PlaySe(Delights(w, state, dish) ? R::Sound::BOMB : R::Sound::COUNT);

    // Each stage returns, so a press that skips the last step can't also close the window in the
    // same update.
    if (state.turn < state.dishes.size()) return PresentDish(w, state, Selects());
    if (!state.pairs.empty()) return PresentPair(w, state, Selects());
    if (!state.isComplete) return Complete(w, state);
    if (Repeats(Canvas::KEY_UP) || Repeats(Canvas::KEY_DOWN)) w.scrollValue_ = 1 - w.scrollValue_;
    if (Selects()) w.Close();
}

// However early the window closes, the remaining steps are run here as skipped ones, so
// goodsInfo_, the finds and the record don't depend on how much was watched.
void Finish(SubForm& w, State& state) {
    while (state.turn < state.dishes.size())
        PresentDish(w, state, true);
    while (!state.pairs.empty())
        PresentPair(w, state, true);
    if (!state.isComplete) Complete(w, state);
    OpenForBusiness(w, state);
}

// ---- Drawing

void DrawServer(const SubForm& w, const State& state, Graphics& g, const Dish& dish, int32_t x, int32_t y) {
    constexpr int32_t kWaiting = 0, kServing = 2, kFirstAura = 10, kRise = 7;
    if (!dish.isShown) {
        // The server rises from 15 pixels below to 2 above in 7 frames, then settles at 0 in 2
        // more.
        const int32_t below = dish.frame <= kRise ? Graph::Easing(15, -2, kRise, dish.frame, 80)
                                                  : Graph::Easing(-2, 0, 2, dish.frame - kRise, 0);
        return R::Event::GoodsStaff()->Draw(g, x, y + below, kWaiting, -1);
    }
    const int32_t top = y - 44, step = dish.frame / 2;
    R::Event::GoodsStaff()->Draw(g, x, y, kServing, -1);
    R::Com::Foodwindow()->Draw(g, x - 10, top);
    if (dish.pairs > 0) R::Com::Aura()->Draw(g, x + 0.5f, top + 18, kFirstAura + step % 2, -1);
    DrawRatedIcon(g, x - 8.5f, top + 2, *dish.goods, *w.chipModel_);
    if (dish.isPaired)
        R::Game::Up()->DrawAnchor(g, x, top + 7 - Graph::Easing(0, 3, 3, dish.frame, 80), kStanding);
    const auto& effect = Delights(w, state, dish) ? R::Effect::Fireworks() : R::Effect::Spark();
    // Each picture lasts two frames, and the effect isn't repeated until the dish's frame starts
    // again.
    if (step < effect->Length()) effect->Draw(g, x, top + 10, step, -1);
}

void DrawTotal(const SubForm& w, const State& state, Graphics& g, int32_t y) {
    g.SetColor(kHeadingBlue);
    g.DrawText(u"人気", 90, y, 30, kFromLeft);
    GUtil::DrawNumImage(g, R::Com::Num9(), state.quality, 150, y, 0, kFromRight);
    if (BeatsRecord(w, state))
        R::Com::Best()->DrawAnchor(g, 150, y - 1, kFromRight | Graphics::ANCHOR_BOTTOM);
    // While points are counted, the total and this figure change in opposite directions: 83 +7
    // becomes 84 +6.
    if (state.pending > 0)
        g.DrawString(u"+" + String::Of(state.pending), 155, y, Graphics::ANCHOR_DEFAULT, Graphics::BLUE);
}

void DrawStage(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    using enum velto::teskel::ui::Seb::WrapModes;
    constexpr int32_t kApart = 38;
    const auto size = R::Event::WideBox()->GetBRect();
    const int32_t middle = window.Box.Center(), left = middle - size.Width / 2;
    const int32_t top = window.Box.Top + 10, bottom = top + size.Height;
    R::Event::WideBox()->DrawRect(g, left, top, size.Width, size.Height,
                                  velto::teskel::ui::IApplication::TotalFrames() % 6 / 2, Scale, Scale);
    DrawModelWithin(g, *w.chipModel_, w.building_->Frame(),
                    {left + 2, top + 2, size.Width - 4, size.Height - 4});
    const std::vector<Dish>& dishes = state.dishes;
    // Centres the row: three dishes start 38 left of the middle, two start 19 left.
    int32_t x = middle - (std::ssize(dishes) - 1) * kApart / 2;
    for (const Dish& dish : dishes) {
        DrawServer(w, state, g, dish, x, bottom + 5);
        x += kApart;
    }
    DrawTotal(w, state, g, bottom + 10);
}

void DrawList(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const auto small = pushed::FontSize(g, kRowFont);
    const int32_t left = window.Area.X, right = window.Area.Right();
    int32_t y = window.Area.Y;
    g.SetColor(kHeadingBlue);
    g.DrawString(u"販売商品", left, y);
    g.DrawString(u"人気", right - 80, y, kFromRight);
    g.DrawString(u"効果", right - 40, y, kFromRight);
    g.FillRect(left, y + 14, window.Area.Width, 1);
    y += 24;
    g.SetColor(kInk);
    for (const Dish& dish : state.dishes) {
        DrawSlot(g, left, y - 3, kGoodsSlot);
        DrawRatedIcon(g, left, y - 3, *dish.goods, *w.chipModel_);
        const float figure = GUtil::GetNumWidth(g, R::Com::Num18(), u"", dish.gain, u"", 0, GUtil::kNoComma);
        // The name gets what is left between the icon and the figure, whose width is measured
        // first.
        g.DrawText(dish.goods->name_, left + 20, y, right - 85 - figure - 3 - (left + 20), kFromLeft);
        GUtil::DrawNumImage(g, R::Com::Num18(), dish.gain, right - 85, y, 0, kFromRight);
        // Shows the distance from the usual fit: 132 gives +32%, 85 gives -15%, and 100 leaves the
        // column empty.
        if (const int32_t more = dish.percent - kUsualFit; more != 0)
            g.DrawString((more > 0 ? u"+" + String::Of(more) : String::Of(more)) + u"%", right - 40, y,
                         kFromRight, more > 0 ? Graphics::BLUE : Graphics::RED);
        y += 20;
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"販売準備の完了", {.taller = -22});
    g.DrawString(w.building_->GetModelName(), kMiddle, window.Header.Y, kAround, kInk);
    w.scrollValue_ == 0 ? DrawStage(w, state, g, window) : DrawList(w, state, g, window);
    if (!state.isComplete) {
        if (!state.remark.IsNull()) DrawFootnote(g, window, state.remark, kInk);
        // Until completion a tap anywhere will do, as there is no command to aim at yet.
        return TakeAnyTap();
    }
    SubForm::DrawScroll(g, window, 2, 1, 0, -1);
    g.SetColor(kInk);
    window.DrawCommand(u"営業開始", kMiddle, window.Footer.Y, GameView::VALUE_DUMMY);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::goods_result
