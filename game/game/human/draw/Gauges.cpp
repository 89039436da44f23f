// The gauges over an agent's head: an aircraft's fuel; a customer's satisfaction, or its stamina while it
// rests.
#include "base/teskel/graph/Graph.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/util/GraphicsUtil.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/game/human/draw/Drawing.h"
#include "game/ui/AppDraw.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::game {

using namespace draw;
using ui::AppDraw;
using ui::HotelTime;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Seb;

namespace {

// Added to the depth of the agent, this brings its gauge in front of the things around it.
constexpr float kOverAll = 100;
constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

float TopOfHead(const Human& agent) {
    return agent.Position.Y - agent.Position.H - static_cast<float>(agent.GetHeadHeight());
}

// Where a customer's satisfaction is shown.
float TopOfBar(const Human& customer) {
    return TopOfHead(customer) - 11;
}

void DrawFuel(Graphics& g, const Human& aircraft) {
    constexpr int32_t kMarksOfRange = 5;
    const auto fuel = static_cast<float>(aircraft.fuel_);
    // Fuel is a percentage here. The gauge is left out at both ends, when the tank is full and
    // when it is empty.
    if (fuel <= 0 || fuel >= 100) return;
    const float x = aircraft.Position.X, y = TopOfHead(aircraft) - 6;
    // DrawInfo hands aircraft over before its own test of the camera, so the test is made here.
    if (!aircraft.GetWorld().Camera().CheckHitRect(x - 30, y - 10, 60, 30)) return;
    const int32_t range = aircraft.GetPlaneData()->distance_;
    SetDepth(g, aircraft, aircraft.Position, kOverAll);
    // Each unit of range counts as five marks, so a longer range gives a longer gauge: with a
    // range of 4 and 50 percent of fuel, 10 of 20 marks are filled.
    AppDraw::DrawStaminaGauge(g, ToInt(x), ToInt(y), static_cast<float>(range) * fuel * kMarksOfRange / 100,
                              range * kMarksOfRange, kCentred);
}

void DrawFill(Graphics& g, Seb& bar, float x, float y, int32_t width, int32_t frame) {
    // A width of 0 or less draws nothing, so callers can pass a computed width as it is. Otherwise
    // the picture is stretched to the width and keeps its own height.
    if (width <= 0) return;
    bar.DrawRect(g, x, y, static_cast<float>(width), static_cast<float>(bar.GetSprite(frame, 0).H), frame,
                 Seb::WrapModes::Scale, Seb::WrapModes::Scale);
}

void DrawChange(Graphics& g, float x, float y, int32_t change) {
    if (change == 0) return;
    // The sign is shown by the choice of number pictures, one set for gains and one for losses, so
    // the number itself is passed without it.
    velto::framework::util::GraphicsUtil::DrawNumImage(g, change > 0 ? R::Com::Num18() : R::Com::Num19(),
                                                       u"b", std::abs(change), u"", x, y, 0,
                                                       Graphics::ANCHOR_DEFAULT);
}

// How close an invited guest is to being satisfied.
void DrawGuestBar(Graphics& g, const Human& guest) {
    constexpr int32_t kFrame = 1, kFill = 2, kWidth = 24;
    SetDepth(g, guest, guest.Position, kOverAll);
    Seb& bar = *R::Com::PassBar();
    // The bar sits 12 right of centre, because the face is anchored with its right edge at x and
    // takes the space to the left.
    const float x = guest.Position.X - static_cast<float>(bar.GetBRect().Width / 2) + 12, y = TopOfBar(guest);
    const int32_t value = guest.inviteSatisfaction_, most = guest.GetEvalMax();
    // Once the maximum is reached, the happiest face is shown in place of the one from the last
    // change.
    const int32_t face =
        value >= most ? resource::Resource::BARBG_SATISFACTION_LHAPPY : guest.addSatisfactionFace_;
    R::Com::Face()->DrawAnchor(g, x, y - 1, face, Graphics::ANCHOR_RIGHT);
    bar.DrawHorizontalLayer(g, x, y, kWidth, kFrame, 0);
    // The scale runs from 1 to the maximum rather than from 0, so the first point already fills a
    // width of 1. The maximum fills 20, which leaves 2 free at each end of the 24.
    if (value > 0)
        DrawFill(g, bar, x + 2, y + 2, Graph::Easing(1, kWidth - 4, most - 1, value - 1, 0), kFill);
    DrawChange(g, x + kWidth + 1, y, guest.addSatisfactionValue_);
}

std::pair<int32_t, int32_t> SatisfactionAndMost(const Human& customer) {
    // While a change is being shown, the bar uses the values noted with it. Afterwards an invited
    // guest has values of his own, while others show those of their character, which customers of
    // the same kind share.
    if (customer.addSatisfactionFrame_ > 0)
        return {customer.addSatisfactionNow_, customer.addSatisfactionMax_};
    if (customer.IsInvited()) return {customer.inviteSatisfaction_, customer.GetEvalMax()};
    return {customer.Character().satisfaction_, customer.Character().GetSatisfactionMax()};
}

// How close customers of this kind are to the next fans.
void DrawFanBar(Graphics& g, const Human& customer) {
    constexpr int32_t kFrame = 0, kFill = 1, kWidth = 40;
    SetDepth(g, customer, customer.Position, kOverAll);
    Seb &bar = *R::Com::EstimationGague(), &star = *R::Com::EstimationStar();
    const float x = customer.Position.X - kWidth / 2, y = TopOfBar(customer);
    const auto [value, most] = SatisfactionAndMost(customer);
    bar.DrawHorizontalLayer(g, x, y, kWidth, kFrame, 0);
    // This scale starts at 0, unlike that of the guest bar: no satisfaction leaves the bar empty,
    // and the maximum fills 34 of the 40.
    DrawFill(g, bar, x + 3, y + 2, Graph::Easing(0, kWidth - 6, most, value, 0), kFill);
    star.Draw(g, x - static_cast<float>(star.GetBRect().Width) + 2, y - 2);
    DrawChange(g, x + kWidth + 1, y + 1, customer.addSatisfactionValue_);
}

// The bar belongs to the current challenge: a guest who was invited by another quest doesn't get
// it, even with showInviteGague_ set.
bool ShowsGuestBar(const Human& customer) {
    return customer.IsInvited() && customer.showInviteGague_ &&
           customer.inviteQuestId_ == S::ChallengeQuest();
}

bool ShowsFanBar(const Human& customer) {
    // A change is shown for every customer. Without one, the bar appears only over a customer who
    // is followed or focused, and not over those of the type Guest.
    return customer.addSatisfactionFrame_ > 0 || (customer.customerType_ != Human::CustomerTypes::Guest &&
                                                  (IsFollowed(customer) || IsFocused(customer)));
}

bool ShowsStamina(const Human& customer) {
    if (customer.stamina_ >= static_cast<float>(customer.staminaMax_)) return false;
    // The target is tested before its model is looked up, as a customer may be staying without
    // one.
    const bool isOnBench =
        IsStaying(customer) && customer.targetBuild_ &&
        data::ChipModel::Get(customer.targetBuild_->ModelId()).type_ == data::ChipModel::TYPE_BENCH;
    if (!isOnBench && customer.task_().FirstId() != HumanTask::ID_STROLL) return false;
    // Sleepers show their stamina only by day, from their wake-up time on. For everybody else on a
    // bench or strolling, the time doesn't matter.
    return customer.state_ != Human::STATE_SLEEP ||
           (HotelTime::IsDaytime() && HotelTime::Time() >= customer.wakeupTime_);
}

void DrawStamina(Graphics& g, const Human& customer) {
    // Stamina is shown in about ten marks: a maximum of 250 makes 25 per mark and 10 marks, a
    // maximum of 25 makes 2 per mark and 12 marks. Below 10 the quotient would be 0, so at least 1
    // is used, which also prevents a division by zero further down.
    const int32_t perMark = std::max(customer.staminaMax_ / 10, 1);
    SetDepth(g, customer, customer.Position, kOverAll);
    AppDraw::DrawStaminaGauge(g, ToInt(customer.Position.X), ToInt(TopOfHead(customer) - 2),
                              (customer.stamina_ + 1) / static_cast<float>(perMark),
                              customer.staminaMax_ / perMark, kCentred);
}

void DrawNewFans(Graphics& g, const Human& customer) {
    // The sign fades from 255 to 0 over five frames, starting at frame 15. Once the opacity is
    // below 1, nothing is drawn, though the counter may still run.
    const int32_t frame = customer.repeaterUpFrame_, opacity = Graph::Easing(255, 0, 5, frame - 15, 0);
    if (opacity < 1) return;
    const auto fade = map::Faded(g, opacity);
    // One more than the depth of the gauges, so that the sign covers them where they overlap.
    SetDepth(g, customer, customer.Position, kOverAll + 1);
    // At the start the sign moves up, from 15 to 23 above the head within five frames.
    R::Com::Levelup()->Draw(g, customer.Position.X,
                            TopOfHead(customer) - static_cast<float>(15 + Graph::Easing(0, 8, 5, frame, 80)));
}

using Gauge = void (*)(Graphics& g, const Human& customer);

// A customer has one gauge at a time, and the order here decides which. A challenge guest whose
// satisfaction changes keeps the guest bar, and stamina gives way to both bars.
Gauge GaugeOf(const Human& customer) {
    if (ShowsGuestBar(customer)) return DrawGuestBar;
    if (ShowsFanBar(customer)) return DrawFanBar;
    return ShowsStamina(customer) ? DrawStamina : nullptr;
}

}  // namespace

void Human::DrawInfo(Graphics& g) const {
    if (type_ == TYPE_PLANE) return DrawFuel(g, *this);
    // Members of a party who have a parent get no gauge; it appears over the leader alone.
    if (type_ != TYPE_CUSTOMER || groupParent_) return;
    const Gauge gauge = GaugeOf(*this);
    const bool hasNewFans = repeaterUpFrame_ >= 1;
    // A gauge and the sign for new fans are independent, so either is enough to go on. The camera
    // is asked only after this, as many customers have nothing to show.
    if (!gauge && !hasNewFans) return;
    if (!GetWorld().Camera().CheckHitRect(Position.X - 30, Position.Y - Position.H - 60, 60, 70)) return;
    if (gauge) gauge(g, *this);
    if (hasNewFans) DrawNewFans(g, *this);
}

}  // namespace tarnwick::game
