// A tour on the screen: the city on the left, the course scrolling past the bus, the friendship at the top.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "game/R.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/tours/Tourism.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"

namespace tarnwick::game {

using namespace velto::teskel::ui;
using data::Character;
using data::CityData;
using ui::AppDraw;
using ui::GUtil;
using velto::teskel::graph::Graph;
using velto::teskel::type::Point;

namespace {

using TourEvent = Tourism::TourEvent;

constexpr int32_t kPanelWidth = 48, kCourseLeft = 50, kScrollLength = 1030;
constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr int32_t kStanding = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
constexpr int32_t kRightMiddle = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE;
constexpr int32_t kLeftMiddle = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;

// `draw` draws around the origin. The result is scaled and lies at the point.
template <class Draw>
void At(Graphics& g, float x, float y, float scale, const Draw& draw) {
    // Both objects need names: they keep scale and origin until draw has run, and a nameless one
    // would be destroyed at once.
    const auto scaled = pushed::Scale(g, scale);
    const auto local = pushed::LocalCoordinates(g, x, y);
    draw();
}

void DrawSpark(Graphics& g, int32_t frame) {
    Seb& spark = *R::Effect::Spark();
    // Frames outside the animation draw nothing, so a caller can delay the spark with a negative
    // frame, as DrawPrize does.
    if (frame >= 0 && frame < spark.Length()) spark.Draw(g, 0, 0, frame, -1);
}

// The character who waits by the road, or null.
const Character* FigureOf(const TourEvent& event, const CityData& city) {
    if (event.type_ == TourEvent::TYPE_GOAL_EVENT) return Character::Find(city.mayor_);
    // Hidden stories show nobody, because the bus passes them without a stop.
    if (event.type_ != TourEvent::TYPE_EVENT || !event.show_) return nullptr;
    const data::CityEvent& story = data::CityEvent::Get(event.value_);
    const data::QuestData* quest = data::QuestData::Find(story.questId_);
    // The story's own character comes first; without one, the client of its quest stands there.
    return Character::Find(story.chara_ == -1 && quest ? quest->client_ : story.chara_);
}

// Built anew for each drawing. It keeps references to the tour and its city, so it mustn't outlive
// them.
class Strip {
public:
    // scroll_ keeps the bus in the middle, except near both ends. With a width of 250 the course
    // is 200 wide: position 500 gives 400, position 50 gives 0, and position 900 gives 780, the
    // limit of 1030 - 250.
    Strip(Graphics& g, const Tourism& tour, int32_t x, int32_t y, int32_t width, int32_t height)
        : g_(g),
          tour_(tour),
          city_(CityData::Get(tour.city_)),
          x_(x),
          y_(y),
          width_(width),
          height_(height),
          scroll_(std::max(std::min<float>(tour.pos_ - CourseWidth() / 2, kScrollLength - width), 0.0f)) {}

    void Draw() {
        g_.FillRect(x_, y_, width_, height_, Graphics::BLACK);
        DrawPanel();
        DrawCourse();
        DrawCounter();
        // Drawn last and outside the clip of the course, so the points can fly over everything on
        // their way to the counter.
        for (const Ref<Tourism::Effect>& effect : tour_.effects_)
            DrawEffect(*effect);
    }

private:
    int32_t CourseWidth() const { return width_ - kCourseLeft; }
    int32_t Right() const { return x_ + width_; }
    float Ground() const { return y_ + height_ - 2; }
    // Turns a place on the course into one on the screen: with x_ 10 and scroll_ 400, position 500
    // lies at 10 + 50 + 500 - 400 = 160.
    float XOf(float position) const { return x_ + kCourseLeft + position - scroll_; }

    void DrawPanel() {
        const auto panel = pushed::Clip(g_, x_, y_, kPanelWidth, height_);
        R::Chart::Minimap()->Draw(g_, x_, y_, city_.bg_, -1);
        const int32_t pointX = x_ + 29, pointY = y_ + height_ / 2 + 10;
        At(g_, pointX, pointY, 0.4f, [&] {
            constexpr int32_t kFound = 1;
            R::Chart::Cursor()->DrawAnchor(g_, 0, 0, 0, kCentred);
            R::Chart::Point()->DrawAnchor(g_, 0, 0, kFound, kCentred);
        });
        At(g_, x_ + 12, pointY - 2, 0.75f,
           [&] { R::Com::CityIcon()->DrawAnchor(g_, 0, 0, city_.icon_, kCentred); });

        const auto font = pushed::FontSize(g_, 9);
        g_.SetColor(Graphics::WHITE);
        g_.DrawTextBold(city_.name_, x_ + 1, y_ + 3, kPanelWidth - 2, Graphics::BLACK,
                        Graphics::ANCHOR_CENTER);

        // The plane starts 27 pixels to the right of the city and eases in over 35 steps,
        // beginning at step 15. It arrives at step 50, before the start ends at step 60.
        const int32_t away =
            tour_.state_ == Tourism::STATE_START ? Graph::Easing(27, 0, 35, tour_.frame_ - 15, 0) : 0;
        const auto westward = pushed::Transform(g_, Matrix::Rotate(-90, 0, 0).PostScale(0.5f, 0.5f, 0, 0));
        R::Chart::Transport()->Draw(g_, pointX + away, pointY - 2, 0, -1);
    }

    void DrawCourse() {
        const auto course = pushed::Clip(g_, x_ + kCourseLeft, y_, CourseWidth(), height_);
        // Layer 0 scrolls at half speed and so seems farther away.
        for (int32_t layer = 0; layer < 3; layer++)
            DrawScenery(layer, layer == 0 ? scroll_ / 2 : scroll_);
        for (const Ref<TourEvent>& event : tour_.events_) {
            const float along = event->pos_ - scroll_;
            // The course is 50 narrower than the strip, so width_ - 30 lies 20 pixels past its
            // right edge, the same margin as on the left. Figures half outside are still drawn.
            if (along >= -20 && along <= width_ - 30) DrawEvent(*event);
        }
        // No bus is seen while the plane arrives, nor after the course has ended.
        if (tour_.state_ == Tourism::STATE_MOVE || tour_.state_ == Tourism::STATE_EVENT) DrawBus();
        // A second pass, so that prizes lie above the bus and the figures.
        for (const Ref<TourEvent>& event : tour_.events_)
            if (event->state_ == TourEvent::STATE_OPEN && event->data_) DrawPrize(*event);
    }

    void DrawScenery(int32_t layer, float scroll) {
        Seb& scenery = *R::Tour::Bg();
        const auto tile = scenery.GetBRect(city_.bg_, layer);
        // An empty layer would otherwise lead to a division by zero below.
        if (tile.Width <= 0) return;
        const int32_t y = y_ + height_ - scenery.GetBRect(city_.bg_).Height;
        // Begins up to one tile left of the course: scroll 250 with tiles of 100 starts 50 pixels
        // early, and the clip cuts off what sticks out.
        for (int32_t x = x_ + kCourseLeft - ToInt(scroll) % tile.Width; x < Right(); x += tile.Width)
            scenery.Draw(g_, x, y, city_.bg_, layer);
    }

    void DrawEvent(const TourEvent& event) {
        At(g_, XOf(event.pos_), Ground(), 0.8f, [&] {
            if (event.type_ == TourEvent::TYPE_ITEM) {
                // The casket's state doubles as the number of its picture.
                R::Game::Casket()->DrawAnchor(g_, 0, 0, event.state_, kStanding);
            } else if (const Character* figure = FigureOf(event, city_)) {
                AppDraw::DrawChara(g_, 0, 0, R::Body::STAND_D, 0, *figure);
            }
        });
        if (event.type_ != TourEvent::TYPE_POINTS) return;
        // Points that wait by the road bob by one pixel every ten steps, and burst into a spark
        // when opened. Once closed, nothing of them is drawn.
        if (event.state_ == TourEvent::STATE_UNFINDED) {
            g_.FillArc(XOf(event.pos_) - 4, Ground() - 3, 8, 3, 0, 360, Graphics::GetColorOfRGB(40, 40, 50));
            At(g_, XOf(event.pos_), Ground() - 3 - event.frame_ / 10 % 2, 0.8f,
               [&] { R::Com::Friendship()->DrawAnchor(g_, 0, 0, 0, kStanding); });
        } else if (event.state_ == TourEvent::STATE_OPEN) {
            At(g_, XOf(event.pos_), Ground() - 8, 0.8f, [&] { DrawSpark(g_, event.frame_); });
        }
    }

    void DrawBus() {
        R::Tour::Bus()->Draw(g_, XOf(tour_.pos_), Ground(), tour_.frame_ / 10 % 2, -1);
        if (tour_.event_ && !tour_.charas_.empty()) DrawMember(*tour_.event_);
        if (tour_.tourSatisfactionMax_ > 0)
            At(g_, XOf(tour_.pos_) - 9, Ground() - 20, 0.5f, [&] { DrawSatisfaction(); });
    }

    // One of the group has left the bus, to open the casket or to talk.
    void DrawMember(const TourEvent& event) {
        const Character* member = Character::Find(tour_.eventBusChara_);
        if (!member) return;
        const float x = XOf(tour_.pos_) + 2;
        const int32_t pose = event.type_ == TourEvent::TYPE_ITEM ? R::Body::HAND_R : R::Body::STAND_R;
        At(g_, x, Ground() + 1, 0.8f, [&] { AppDraw::DrawChara(g_, 0, 0, pose, 0, *member); });
        // The bubble shows for the first 30 of the 40 steps of a stop, and only if someone is
        // there to talk to.
        if (event.type_ == TourEvent::TYPE_EVENT && FigureOf(event, city_) && tour_.frame_ < 30)
            At(g_, x - 8, Ground() - 12, 0.6f,
               [&] { ui::Fukidashi::Show(g_, 0, 0, 0, ui::Fukidashi::DOT3, tour_.frame_); });
    }

    void DrawSatisfaction() {
        constexpr int32_t kTrough = 1, kFilling = 2, kWidth = 40;
        Seb& bar = *R::Com::PassBar();
        bar.DrawHorizontalLayer(g_, 0, -5, kWidth, kTrough, 0);
        if (tour_.tourSatisfaction_ > 0) {
            // The first point already fills one pixel: with a maximum of 100, satisfaction 1 gives
            // 1 and satisfaction 100 gives the full 36. That is why 1 is taken from both numbers.
            const int32_t filled =
                Graph::Easing(1, kWidth - 4, tour_.tourSatisfactionMax_ - 1, tour_.tourSatisfaction_ - 1, 0);
            bar.DrawRepeat(g_, 2, -3, filled, -1, kFilling);
        }
        R::Com::Face()->DrawAnchor(g_, 1, 0, 0, kRightMiddle);
        // The number slides 8 pixels to the right in its first 5 steps, then rests beside the bar.
        if (const auto& gain = tour_.tourSatisfactionEffect_)
            GUtil::DrawAddNumImage(g_, gain->amount, kWidth + 2 - Graph::Easing(8, 0, 5, gain->frame, 0), 0,
                                   kLeftMiddle);
    }

    void DrawPrize(const TourEvent& event) {
        const ui::DataPack& prize = *event.data_;
        // Null if the prize isn't an item, such as a ChipModel from a story; then its icon is
        // drawn.
        const Ref<data::ItemData> item = prize.Get<data::ItemData>();
        // The prize rises 10 pixels in 5 steps; the spark follows from step 10.
        At(g_, XOf(event.pos_), Ground() - 10 - Graph::Easing(0, 10, 5, event.frame_, 0), 0.8f, [&] {
            DrawSpark(g_, event.frame_ - 10);
            if (item && item->id_ == data::ItemData::ID_MONEY) {
                GUtil::DrawNumGold(g_, prize.Num(), 0, 0, kCentred);
            } else if (item && item->id_ == data::ItemData::ID_POINT) {
                GUtil::DrawNumPoint(g_, prize.Num(), 0, 0, kCentred, true, 1, 1);
            } else {
                AppDraw::DrawIcon(g_, -8, -8, prize);
            }
        });
    }

    void DrawCounter() {
        constexpr int32_t kGaugeWidth = 50;
        const int32_t hop = tour_.pointUp_ > 0 ? 1 : 0;
        At(g_, Right() - 19, y_ + 6, 0.67f, [&] {
            // Divided by the scale, so that the hop is one whole pixel on the screen.
            R::Com::Friendship()->DrawAnchor(g_, 0, -hop / 0.67f, 0, kCentred);
            GUtil::DrawNumImage(g_, R::Com::NumFriendship(), tour_.points_, 26, 0, 0, kRightMiddle);
        });
        // Uses friendship_, which grows as points land, and not the reserve, which Init raises
        // beforehand. So the gauge moves together with the counter.
        const float percent = city_.friendshipMax_ > 0
                                  ? std::min(city_.friendship_ * 100.0f / city_.friendshipMax_, 100.0f)
                                  : 0;
        At(g_, Right() - 27, y_ + 6, 0.5f, [&] {
            R::Com::CityIcon()->DrawAnchor(g_, -kGaugeWidth - 2, 0, city_.icon_, kRightMiddle);
            AppDraw::DrawFriendshipGauge(g_, -kGaugeWidth, -4, kGaugeWidth, percent);
            if (percent >= 100) R::Com::Max()->DrawAnchor(g_, -kGaugeWidth / 2, 0, 0, kCentred);
        });
    }

    // The points fly to the counter on one of several curves, which depends on where they come from.
    void DrawEffect(const Tourism::Effect& effect) {
        // Slots lie 30 apart, so way grows by 3 from one to the next, and neighbours take
        // different sides. Position 340 gives 34, which is even and goes past the start; with a
        // height of 60 its pivot lies at y_ - 16 + 578 % 124 = y_ + 66.
        const int32_t way = effect.pos_ / 10;
        const bool viaStart = way % 2 == 0;
        const float pivotX =
            viaStart ? x_ + kCourseLeft - CourseWidth() / 10 : x_ + kCourseLeft + CourseWidth() / 2;
        const float pivotY =
            viaStart ? y_ - 16 + way * 17 % (height_ + 64) : y_ - 8 + way * 17 % (height_ + 40);
        // The curve ends where DrawCounter puts the friendship sign, so the two places must be
        // changed together.
        const auto [x, y] = Graph::BezierF(XOf(effect.pos_), y_ + 8, pivotX, pivotY, Right() - 19, y_ + 6,
                                           Graph::Easing(0, 4096, effect.length_, effect.frame_, 0));
        const float size = Graph::Easing(160, 80, effect.length_, effect.frame_, 0) / 100.0f;
        At(g_, x, y, size, [&] { R::Com::Friendship()->DrawAnchor(g_, 0, 0, 0, kCentred); });
    }

    Graphics& g_;
    const Tourism& tour_;
    const CityData& city_;
    const int32_t x_, y_, width_, height_;
    // Must stay behind width_: fields are initialised in this order, and its value reads width_
    // through CourseWidth().
    const float scroll_;
};

}  // namespace

void Tourism::Draw(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) const {
    Strip(g, *this, x, y, width, height).Draw();
}

}  // namespace tarnwick::game
