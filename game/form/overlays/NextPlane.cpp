// The banner below the top bar, on the right: the aircraft that comes next flies into it, waits there over a
// gauge that fills, and leaves it for the airport.
#include <limits>

#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameFormBase.h"
#include "game/form/overlays/Kit.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {
namespace {

using namespace overlays;
using game::TimeTable;
using ui::AppDraw;
using velto::teskel::graphics::RectangleF;

constexpr int64_t kHeraldTime = 4 * 3'600'000;  // for so long before it appears a flight is in the banner
constexpr int32_t kFlyInFrames = 20;

// True for the first 20 counts of NextPlaneFrame, unless the aircraft is already leaving the
// banner.
bool IsFlyingIn(const TimeTable& flight) {
    return flight.appearFrame_ < 1 && S::NextPlaneFrame() < kFlyInFrames;
}

void DrawAircraft(Graphics& g, const TimeTable& flight, int32_t right) {
    constexpr int32_t kWayX = 46, kWayY = 23;  // from where it waits to where it is out of sight
    const int32_t age = S::NextPlaneFrame();
    // Gives the distance from the waiting point, for x and y alike. Flying in, it goes from -way
    // to 0; once appearFrame_ has started, from 0 to way. So the aircraft begins at right - 63,
    // left of the clip that starts at right - 47, and ends at right + 29, past its other side.
    const auto moved = [&](int32_t way) {
        if (flight.appearFrame_ >= 1)
            return Graph::Easing(0, way, TimeTable::APPEAR_FRAME_LENGTH, flight.appearFrame_, 0);
        return Graph::Easing(-way, 0, kFlyInFrames, age, 30);
    };
    // While it waits, the aircraft moves by half a unit every ten frames. The bobbing starts only
    // after the flight in, so as not to disturb it.
    const float bob = age > kFlyInFrames ? Blink(10) * 0.5f : 0;
    const auto inside = pushed::Clip(g, right - 47, 37, 44, 15);
    const auto half = pushed::Scale(g, 0.5f);
    AppDraw::DrawPlane(g, right - 17 + moved(kWayX), 48 + bob + moved(kWayY), 0,
                       velto::teskel::type::Dir::RIGHT, SpinningPropeller(), *flight.data_, flight.GetColor(),
                       AppDraw::PlaneBits::Plane, -1);
}

// The gauge is already full shortly before the aircraft flies on.
void DrawCountdown(Graphics& g, int64_t remaining, int32_t right) {
    constexpr int64_t kStep = AppData::FRAME_TIME;
    // Runs backwards over the remaining time: full at 40 steps left, and empty at kHeraldTime + 35
    // steps. A flight that has just entered the banner thus starts slightly above empty.
    const int64_t percent =
        Graph::Easing(int64_t{100}, int64_t{0}, kHeraldTime - 5 * kStep, remaining - 40 * kStep, 0);
    const auto half = pushed::Scale(g, 0.5f);
    AppDraw::DrawGauge(g, right - 30, 49, 52, percent, 0);
}

void DrawPassengers(Graphics& g, const TimeTable& flight, int32_t right) {
    constexpr int32_t kMostFigures = 5, kPitch = 11, kTail = 48;
    const auto half = pushed::Scale(g, 0.5f);
    const auto* quest = flight.questId_ == -1 ? nullptr : &data::QuestData::Get(flight.questId_);
    // A tour shows its flight name, whatever the number of passengers.
    if (quest && quest->type_ == data::QuestData::Types::Tour) {
        const auto measure = pushed::FontSize(g, 6);
        Balloon name(quest->Tour().flightName_, Balloon::COLOR_BLUE);
        // The x moves with the length of the name: a width of 40 gives right + 10 - 40 = right -
        // 30.
        return name.Draw(g, right + g.StringWidth(name.Text()) / 4 - 40, kTail);
    }

    const auto count = static_cast<int32_t>(flight.crew_.size());
    if (count == 0) return;
    // Up to five passengers are drawn as figures, from six on only their number is given.
    if (count > kMostFigures)
        return Balloon(Wording::LT(u"乗客 <0>人", count), Balloon::COLOR_BLUE).Draw(g, right - 28, kTail);
    Balloon cabin(u"", Balloon::COLOR_BLUE);
    // The function captures by reference, so the balloon must be drawn before this method returns,
    // as it is below.
    cabin.SetSpace(kPitch * count, 0, 0, 0, [&](Graphics& on, float, RectangleF room, RectangleF) {
        for (int32_t i = 0; i < count; i++)
            AppDraw::DrawChara(on, room.left + 6 + kPitch * i, room.bottom + 3, R::Body::BUSTUP, 0,
                               *flight.crew_[i]);
    });
    // Each figure adds 11 units of room and moves the balloon by 3: one passenger puts it at right
    // - 40, five at right - 28.
    cabin.Draw(g, right + 3 * count - 43, kTail);
}

void DrawBanner(Graphics& g, const TimeTable& flight, int64_t remaining, int32_t right) {
    {
        // The block ends the half scale before DrawAircraft, which sets its own.
        const auto half = pushed::Scale(g, 0.5f);
        R::Game::NextPlane()->Draw(g, right - 48, 36);
    }
    DrawAircraft(g, flight, right);
    {
        const auto tiny = pushed::FontSize(g, 5);
        g.SetColor(kInk);
        g.DrawText(u"NEXT", right - 45, 54.5f, 16, Graphics::ANCHOR_BOTTOM);
    }
    // Gauge and balloons wait until the aircraft has arrived.
    if (IsFlyingIn(flight)) return;
    DrawCountdown(g, remaining, right);

    // There is only room for one balloon, so "holding" and the passengers take turns.
    constexpr int32_t kTurn = 30;
    // Without passengers a holding flight says so all the time. With some, Blink gives 30 frames
    // to the message and the next 30 to DrawPassengers.
    const bool saysHolding = flight.holding_ && (flight.crew_.empty() || Blink(kTurn) == 0);
    if (!saysHolding) return DrawPassengers(g, flight, right);
    const auto small = pushed::Scale(g, 0.67f);
    Say(g, right - 17, 44, 0, u"上空待機");
}

}  // namespace

// Finds the flight for the banner and puts the time until it appears into `remaining`. If there is
// none, it returns null and `remaining` keeps the largest value.
Ref<TimeTable> GameFormBase::GetNextPlane(int64_t& remaining) const {
    Ref<TimeTable> next;
    remaining = std::numeric_limits<int64_t>::max();
    for (const Ref<TimeTable>& flight : apdat_->arriveTimeTable_) {
        if (flight->state_ == TimeTable::States::Canceled) continue;
        const int64_t left = flight->GetAppearTime() - S::Gametime();
        // A flight whose appearance has begun wins at once, even over a nearer one found before,
        // so that its way out of the banner is drawn to the end.
        if (flight->appearFrame_ >= 1) {
            remaining = left;
            return flight;
        }
        // A holding flight counts however much time is left, even zero or less. Others must be due
        // within kHeraldTime, so those that are past drop out.
        const bool near = flight->holding_ || (left > 0 && left < kHeraldTime);
        // Keeps the smallest time: of 9,000,000 and 3,000,000 the latter wins, and a holding
        // flight at -500 beats both. In a tie the earlier entry stays.
        if (flight->appear_ || !near || left >= remaining) continue;
        next = flight;
        remaining = left;
    }
    return next;
}

void GameFormBase::DrawNextPlane(Graphics& g) {
    const main::GameCalender now = AppData::GetGameCalendar();
    // Despite the name this is true for the whole of month 4 in year 1. No banner is drawn then,
    // and the counter below stands still.
    const bool isFirstDay = now.Year() == 1 && now.Month() == 4;
    if (isFirstDay) return;
    int64_t remaining = 0;
    if (const Ref<TimeTable> flight = GetNextPlane(remaining))
        DrawBanner(g, *flight, remaining, view_->GetGameWidth());
    // Counts calls and goes on even when there is no flight. It is raised after drawing, so that a
    // count of 0 is still seen as the first frame of the flight in.
    S::SetNextPlaneFrame(S::NextPlaneFrame() + 1);
}

}  // namespace tarnwick::form
