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
using data::ChipModel;
using data::EventData;
using data::GoodsData;
using data::Ints;
using map::Building;
using ui::GUtil;
using velto::teskel::graph::Graph;

constexpr int32_t kWalkIn = 30, kCountAt = 20, kStepEnd = 40;  // frames

struct Dish {
    const GoodsData* goods;
    bool isShown = false;
    int32_t frame = 0;  // since it was last in the limelight
    int32_t gain = 0;   // of quality; at least 1 once it is rated
    int32_t percent = 0;
    int32_t pairs = 0;
    bool isPaired = false;  // just now
};

struct Pair {
    size_t first, second;
    int32_t affinity;
    int32_t frame = 0;
};

struct Presentation : Object {
    std::vector<Dish> dishes;
    size_t turn = 0;         // the dish that is being presented
    std::deque<Pair> pairs;  // still to come
    bool showsPairs = false;
    int32_t quality = 0;  // as it is shown
    int32_t pending = 0;  // gained, and not yet counted into that
};

Presentation& Show(const SubForm& w) {
    return *Cast<Presentation>(w.object_);
}

bool& IsComplete(SubForm& w) {
    return w.switch_;
}

void Prepare(SubForm& w) {
    w.chipModel_ = &w.building_->Model();
    w.object_ = New<Presentation>();
    Presentation& show = Show(w);
    show.quality = w.chipModel_->quality_;
    for (const GoodsData* goods : w.building_->goods_)
        if (goods) show.dishes.push_back({goods});
    for (size_t a = 0; a < show.dishes.size(); a++) {
        for (size_t b = a + 1; b < show.dishes.size(); b++) {
            const int32_t affinity = show.dishes[a].goods->GetGoodsAffinity(*show.dishes[b].goods);
            if (affinity > kUsualFit) show.pairs.push_back({a, b, affinity});
        }
    }
}

// ---- The course of it

bool Delights(const SubForm& w, const Dish& dish) {
    return !Show(w).showsPairs && dish.goods->GetBuildAffinity(w.chipModel_) > kUsualFit;
}

void SetGain(Presentation& show, Dish& dish, int32_t gain) {
    show.pending += gain - std::exchange(dish.gain, gain);
}

// A point an update, for which the step's clock stands still.
void CountUp(Presentation& show, int32_t& frame) {
    if (frame != kCountAt || show.pending < 1) return;
    show.quality++;
    if (--show.pending > 0) frame--;
}

void EndStep(SubForm& w) {
    Show(w).quality += std::exchange(Show(w).pending, 0);
    w.text_ = nullptr;
}

void Rate(SubForm& w, Dish& dish) {
    SetGain(Show(w), dish, dish.goods->GetQuality(w.chipModel_, true));
    dish.percent = dish.goods->GetBuildAffinity(w.chipModel_);
    if (dish.percent > kUsualFit)
        w.text_ = SubForm::LT(u"<co=60,100,200><0></co>の人気が大幅アップ!!", dish.goods->name_);
    if (dish.percent < kUsualFit)
        w.text_ = SubForm::LT(u"<co=60,100,200><0></co>の人気が<co=255,0,0>ダウン…</co>", dish.goods->name_);
}

void PresentDish(SubForm& w, bool isSkipped) {
    Presentation& show = Show(w);
    Dish& dish = show.dishes[show.turn];
    if (!dish.isShown && (dish.frame >= kWalkIn || isSkipped)) {
        dish.isShown = true;
        dish.frame = 0;
    }
    if (!dish.isShown) return;
    if (dish.gain == 0 && (dish.frame > 0 || isSkipped)) Rate(w, dish);
    CountUp(show, dish.frame);

    const bool isLast = show.turn + 1 == show.dishes.size();
    const bool hasNoMoreToSay = isLast && show.pairs.empty() && w.text_.IsNull();
    if (!isSkipped && dish.frame < (hasNoMoreToSay ? kCountAt : kStepEnd)) return;
    if (dish.percent > kUsualFit)
        AppData::TryExecEvent(EventData::ID_GOODS_GOOD, w.chipModel_->name_ + u"\t" + dish.goods->name_);
    EndStep(w);
    show.turn++;
    show.showsPairs = isLast && !show.pairs.empty();
}

void Boost(SubForm& w, Dish& dish, int32_t affinity) {
    dish.percent = affinity * dish.percent / 100;
    dish.pairs++;
    dish.frame = 0;
    dish.isPaired = true;
    SetGain(Show(w), dish, std::max(dish.goods->GetQuality(w.chipModel_, false) * dish.percent / 100, 1));
}

void PresentPair(SubForm& w, bool isSkipped) {
    Presentation& show = Show(w);
    Pair& pair = show.pairs.front();
    Dish &first = show.dishes[pair.first], &second = show.dishes[pair.second];
    const String names = first.goods->name_ + u"\t" + second.goods->name_;
    if (pair.frame++ == 0) {
        Boost(w, first, pair.affinity);
        Boost(w, second, pair.affinity);
        w.text_ = SubForm::LT(u"<co=60,100,200><0></co>と<co=60,100,200><1></co>の相性アップ!!", names);
    }
    CountUp(show, pair.frame);
    if (!isSkipped && pair.frame < kStepEnd) return;
    AppData::TryExecEvent(EventData::ID_GOODS_GOOD_EACH, names);
    EndStep(w);
    show.pairs.pop_front();
    if (!show.pairs.empty()) first.isPaired = second.isPaired = false;
}

void Complete(SubForm& w) {
    std::vector<Ints> rows;
    for (const Dish& dish : Show(w).dishes) {
        rows.push_back(Ints::Of({dish.goods->id_, dish.gain, dish.percent, dish.pairs}));
        w.chipModel_->SetGoodsFind(dish.goods->id_, true);
    }
    w.building_->goodsInfo_ = Array<Ints>::Of(rows);
    IsComplete(w) = true;
}

int32_t AboveRecord(const SubForm& w) {
    return Show(w).quality - w.chipModel_->quality_ - w.chipModel_->bestGoodsQuality_;
}

bool BeatsRecord(const SubForm& w) {
    return w.chipModel_->bestGoodsQuality_ > 0 && AboveRecord(w) > 0;
}

void OpenForBusiness(SubForm& w) {
    if (BeatsRecord(w))
        AppData::ExecEvent(EventData::ID_GOODS_BEST,
                           w.chipModel_->name_ + u"\t" + String::Of(AboveRecord(w)));
    w.chipModel_->bestGoodsQuality_ += std::max(AboveRecord(w), 0);
    w.Pop();
}

void Update(SubForm& w) {
    Presentation& show = Show(w);
    for (Dish& dish : show.dishes)
        if (dish.frame++ == 0 && dish.isShown)
            AppData::PlaySe(Delights(w, dish) ? R::Sound::BOMB : R::Sound::COUNT);

    if (show.turn < show.dishes.size()) return PresentDish(w, Selects());
    if (!show.pairs.empty()) return PresentPair(w, Selects());
    if (!IsComplete(w)) return Complete(w);
    if (Repeats(Canvas::KEY_UP) || Repeats(Canvas::KEY_DOWN)) w.scrollValue_ = 1 - w.scrollValue_;
    if (Selects()) OpenForBusiness(w);
}

// ---- Drawing

void DrawServer(const SubForm& w, Graphics& g, const Dish& dish, int32_t x, int32_t y) {
    constexpr int32_t kWaiting = 0, kServing = 2, kFirstAura = 10, kRise = 7;
    constexpr int32_t kStanding = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
    if (!dish.isShown) {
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
    const auto& effect = Delights(w, dish) ? R::Effect::Fireworks() : R::Effect::Spark();
    if (step < effect->Length()) effect->Draw(g, x, top + 10, step, -1);
}

void DrawTotal(const SubForm& w, Graphics& g, int32_t y) {
    const Presentation& show = Show(w);
    g.SetColor(kHeadingBlue);
    g.DrawText(u"人気", 90, y, 30, Graphics::ANCHOR_LEFT);
    GUtil::DrawNumImage(g, R::Com::Num9(), show.quality, 150, y, 0, Graphics::ANCHOR_RIGHT);
    if (BeatsRecord(w))
        R::Com::Best()->DrawAnchor(g, 150, y - 1, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    if (show.pending > 0)
        g.DrawString(u"+" + String::Of(show.pending), 155, y, Graphics::ANCHOR_DEFAULT, Graphics::BLUE);
}

void DrawStage(const SubForm& w, Graphics& g, const WindowInfo& window) {
    using enum velto::teskel::ui::Seb::WrapModes;
    constexpr int32_t kApart = 38;
    const auto size = R::Event::WideBox()->GetBRect();
    const int32_t middle = window.Box.Center(), left = middle - size.Width / 2;
    const int32_t top = window.Box.Top + 10, bottom = top + size.Height;
    R::Event::WideBox()->DrawRect(g, left, top, size.Width, size.Height,
                                  velto::teskel::ui::IApplication::TotalFrames() % 6 / 2, Scale, Scale);
    DrawModelWithin(g, *w.chipModel_, w.building_->Frame(),
                    {left + 2, top + 2, size.Width - 4, size.Height - 4});
    const std::vector<Dish>& dishes = Show(w).dishes;
    int32_t x = middle - (std::ssize(dishes) - 1) * kApart / 2;
    for (const Dish& dish : dishes) {
        DrawServer(w, g, dish, x, bottom + 5);
        x += kApart;
    }
    DrawTotal(w, g, bottom + 10);
}

void DrawList(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const auto small = pushed::FontSize(g, kRowFont);
    const int32_t left = window.Area.X, right = window.Area.Right();
    int32_t y = window.Area.Y;
    g.SetColor(kHeadingBlue);
    g.DrawString(u"販売商品", left, y);
    g.DrawString(u"人気", right - 80, y, Graphics::ANCHOR_RIGHT);
    g.DrawString(u"効果", right - 40, y, Graphics::ANCHOR_RIGHT);
    g.FillRect(left, y + 14, window.Area.Width, 1);
    y += 24;
    g.SetColor(kInk);
    for (const Dish& dish : Show(w).dishes) {
        DrawSlot(g, left, y - 3, kGoodsSlot);
        DrawRatedIcon(g, left, y - 3, *dish.goods, *w.chipModel_);
        g.DrawText(dish.goods->name_, left + 20, y, 62, Graphics::ANCHOR_LEFT);
        GUtil::DrawNumImage(g, R::Com::Num18(), dish.gain, right - 85, y, 0, Graphics::ANCHOR_RIGHT);
        if (const int32_t more = dish.percent - kUsualFit; more != 0)
            g.DrawString((more > 0 ? u"+" + String::Of(more) : String::Of(more)) + u"%", right - 40, y,
                         Graphics::ANCHOR_RIGHT, more > 0 ? Graphics::BLUE : Graphics::RED);
        y += 20;
    }
}

void Draw(SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"販売準備の完了", {.taller = -22});
    g.DrawString(w.building_->GetModelName(), kMiddle, window.Header.Y, Graphics::ANCHOR_CENTER, kInk);
    w.scrollValue_ == 0 ? DrawStage(w, g, window) : DrawList(w, g, window);
    if (!IsComplete(w)) {
        if (!w.text_.IsNull()) DrawFootnote(g, window, w.text_, kInk);
        return TakeAnyTap();
    }
    SubForm::DrawScroll(g, window, 2, 1, 0, -1);
    g.SetColor(kInk);
    window.DrawCommand(u"営業開始", kMiddle, window.Footer.Y, 10, true, true, GameView::VALUE_DUMMY);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::goods_result
