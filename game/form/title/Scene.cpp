/*
 * Moves and draws the traffic of the title picture. Each step shifts the cars and aircraft,
 * removes those that are done and may add new ones by chance; rendering only reads them. A landing
 * aircraft passes from Approach to TaxiToApron, a departing one from TaxiToRunway to TakeOff, with
 * taxing_ telling the two halves apart and wait_ holding it still in between. Begin must come
 * before the first step that is shown, as it picks the first aircraft's type and fills the roads.
 */
#include "game/form/title/Scene.h"

#include <algorithm>
#include <cstdlib>

#include "base/java/util/JRandom.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "game/R.h"

namespace tarnwick::form::title {

using velto::teskel::graph::Graph;
using velto::teskel::type::PointF;
using velto::teskel::type::Rect;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Matrix;
using velto::teskel::ui::Seb;
using Plane = Scene::PlaneObject;

namespace {

constexpr int32_t kWidth = 480;
constexpr float kRunway = 365;
constexpr int32_t kFadeSteps = 20;

// The frames of the aircraft.
enum Look : int32_t { kLeft, kRight, kLowerLeft, kUpperRight, kShadow, kDescending, kClimbing };

// A lane's firstCar must be ten times its index and cars at most 10, because AddCar finds the lane
// from the car's id. The sign of step has to lead away from x, the edge where cars enter.
struct Lane {
    int32_t firstCar, cars;  // frames of the set
    int32_t x, y, step;
};
constexpr Lane kLanes[] = {
    {0, 6, kWidth, 340, -1}, {10, 6, 0, 343, 1}, {20, 7, kWidth, 444, -2}, {30, 7, 0, 447, 2}};

// Holds the function that returns the picture, not the picture itself, so the table can be
// constant and the resource is fetched when drawn.
struct Figure {
    const Ref<Seb>& (*seb)();
    float x, y;
};
constexpr Figure kFigures[] = {{R::Title::Customer, 179, 428},
                               {R::Title::Whale, 160, 320},
                               {R::Title::Yacht, 256, 312},
                               {R::Title::Ship, 324, 307}};

// ---- What an aircraft does in a step

void Taxi(Plane& plane) {
    constexpr float kSpeed = 0.8f;
    // The list must not be empty here. TaxiToApron checks that, and TaxiToRunway clears taxing_ as
    // soon as the last point is reached.
    const PointF goal = plane.taxingList_.front(), step = (goal - plane.pos_).Normalize() * kSpeed;
    if (step.X < 0) plane.paintFrame_ = step.Y > 0 ? kLowerLeft : kLeft;
    if (step.X > 0 && step.Y < 0) plane.paintFrame_ = kUpperRight;
    plane.pos_.X += step.X;
    plane.pos_.Y += step.Y;
    // A step of 0.8 can't jump over the circle of one pixel that counts as arrival. Setting the
    // exact goal afterwards keeps the level stretch level: a leftover in Y could make step.Y
    // positive and show kLowerLeft instead of kLeft.
    if ((goal - plane.pos_).Length2() > 1) return;
    plane.pos_ = goal;
    plane.taxingList_.erase(plane.taxingList_.begin());
}

void Approach(Plane& plane) {
    constexpr float kSinking = 0.94f, kBrakingDistance = 200;
    PointF& pos = plane.pos_;
    pos.H *= kSinking;
    // The speed falls from 5 to 0.5 over the last 200 pixels. It doesn't fall to 0, or the
    // aircraft might never reach LANDING_POINT.
    plane.rapid_ = Graph::Easing(0.5f, 5.0f, kBrakingDistance, Scene::LANDING_POINT - pos.X, 60.0f);
    pos.X += plane.rapid_;
    if (pos.X < Scene::LANDING_POINT) return;
    plane.taxing_ = true;
    plane.wait_ = 9;
    plane.paintFrame_ = kRight;
    // Relative to where it really stopped, which may be a little past LANDING_POINT. From 352 the
    // way leads through x 325 and 265 to 235.
    plane.taxingList_ = {{pos.X - 27, pos.Y + 27}, {pos.X - 87, pos.Y + 27}, {pos.X - 117, pos.Y + 57}};
}

// On the last part of its way, the aircraft fades out.
void TaxiToApron(Plane& plane) {
    if (plane.fade_ >= 0 && ++plane.fade_ >= kFadeSteps) plane.gone_ = true;
    if (plane.gone_ || plane.taxingList_.empty()) return;
    Taxi(plane);
    // The last stretch is about 42 pixels, or 53 steps, so the aircraft is gone after 20 steps of
    // fading, before it gets there.
    if (plane.taxingList_.size() == 1 && plane.fade_ < 0) plane.fade_ = 0;
}

void TaxiToRunway(Plane& plane) {
    if (plane.fade_ >= 0 && ++plane.fade_ >= kFadeSteps) plane.fade_ = -1;
    Taxi(plane);
    if (!plane.taxingList_.empty()) return;
    plane.taxing_ = false;
    plane.wait_ = 19;
}

void TakeOff(Plane& plane) {
    constexpr float kLiftOff = 10, kFastest = 20, kClimb = 1.5f;
    // On the ground it takes about 25 steps of 0.4 to pass kLiftOff. From the step after it has
    // left the ground, it gains 1 a step.
    plane.rapid_ = std::min(plane.rapid_ + (plane.pos_.H > 0 ? 1.0f : 0.4f), kFastest);
    if (plane.rapid_ > kLiftOff) plane.pos_.H += kClimb;
    plane.pos_.X += plane.rapid_;
    plane.gone_ = plane.pos_.X >= kWidth;
}

// ---- Drawing

void RenderPlaneLook(Graphics& g, float x, float y, float depth, int32_t look, int32_t strength) {
    if (strength < 255) g.SetRenderMode(Graphics::OP_ADD, strength);
    // Without this, whatever is drawn next would also be blended.
    const Finally restore([&] { g.SetRenderMode(); });
    R::Title::Plane()->Render(g, x, y, depth, look);
}

void RenderPlane(Graphics& g, const PointF& corner, const Plane& plane) {
    const PointF& pos = plane.pos_;
    const bool landing = plane.type_ == Plane::Types::Landing;
    const float x = corner.X + pos.X, y = corner.Y + pos.Y;
    if (plane.taxing_) {
        const int32_t faded = Graph::Easing(0, 255, kFadeSteps, plane.fade_, 0);
        const int32_t strength = plane.fade_ < 0 ? 255 : landing ? 255 - faded : faded;
        return RenderPlaneLook(g, x, y - pos.H, pos.Y, plane.paintFrame_, strength);
    }
    // A landing aircraft's height only shrinks by a factor and doesn't come down to 0, so below 2
    // counts as standing. From 40 that takes 49 steps. A departing one flies from its first 1.5.
    const bool flies = landing ? pos.H >= 2 : pos.H > 1;
    // The shadow stays on the ground, just behind the aircraft in depth, and weakens from 200 to 0
    // at a height of 30.
    if (flies)
        RenderPlaneLook(g, x, y, pos.Y - 1, kShadow, ToInt(Graph::Easing(200.0f, 0.0f, 30.0f, pos.H, 0.0f)));
    RenderPlaneLook(g, x, y - pos.H, pos.Y, !flies ? kRight : landing ? kDescending : kClimbing, 255);
}

void RenderSky(Graphics& g, float width, float height) {
    const velto::teskel::ui::Sprite sky = R::Title::Bg()->GetSprite(1, 1);
    g.DrawScaledImage(R::Title::Bg()->GetImage(sky.TexId), 0, 0, width, height, sky.U, sky.V, sky.W, sky.H);
}

}  // namespace

void Scene::Begin() {
    // The slower cars move one pixel a step, so this is long enough for them to spread over the
    // whole width.
    constexpr int32_t kStepsUnseen = 480;
    carObejcts_.clear();
    planeObejcts_.clear();
    carAppearWait_ = {};
    nextlaneType_ = ChooseType();
    for (int32_t i = 0; i < kStepsUnseen; i++)
        UpdateObjects();
}

void Scene::UpdateObjects() {
    UpdateCars();
    UpdatePlanes();
}

void Scene::UpdateCars() {
    constexpr int32_t kBeyondEdge = 10, kOneIn = 50, kCarLength = 40;
    for (Car& car : carObejcts_)
        car.x += car.step;
    std::erase_if(carObejcts_,
                  [](const Car& car) { return car.x < -kBeyondEdge || car.x >= kWidth + kBeyondEdge; });

    for (size_t i = 0; i < carAppearWait_.size(); i++) {
        int32_t& wait = carAppearWait_[i];
        // No random number is drawn while the lane waits. The step in which the wait reaches 0 may
        // already bring a car.
        if ((wait > 0 && --wait > 0) || random_.NextInt(kOneIn) != 0) continue;
        const Lane& lane = kLanes[i];
        AddCar(lane.firstCar + random_.NextInt(lane.cars));
        // Keeps cars of a lane at least 40 pixels apart: 40 steps at speed 1, 20 at speed 2.
        wait = kCarLength / std::abs(lane.step);
    }
}

void Scene::AddCar(int32_t id) {
    constexpr int32_t kIdsOfLane = 10;
    // Id 23 belongs to lane 2, for example. The clamp keeps an id outside the table's range from
    // reading past it.
    const Lane& lane = kLanes[std::clamp<int32_t>(id / kIdsOfLane, 0, std::size(kLanes) - 1)];
    carObejcts_.push_back({id, lane.x, lane.y, lane.step});
}

void Scene::UpdatePlanes() {
    constexpr int32_t kOneIn = 30;
    for (Plane& plane : planeObejcts_) {
        if (plane.wait_ > 0) {
            plane.wait_--;
        } else if (plane.type_ == Plane::Types::Landing) {
            plane.taxing_ ? TaxiToApron(plane) : Approach(plane);
        } else {
            plane.taxing_ ? TaxiToRunway(plane) : TakeOff(plane);
        }
    }
    std::erase_if(planeObejcts_, [](const Plane& plane) { return plane.gone_; });

    // The type was chosen beforehand and is kept until the runway suits it, so a landing that has
    // to wait also holds back later departures.
    if (random_.NextInt(kOneIn) != 0 || !IsRunwayFree(nextlaneType_)) return;
    AddPlane(nextlaneType_);
    nextlaneType_ = ChooseType();
}

Plane::Types Scene::ChooseType() {
    // Relies on Types having just the values 0 and 1.
    return static_cast<Plane::Types>(random_.NextInt(2));
}

// An aircraft that is about to take off doesn't block the next departure, because it will be gone before that
// one arrives.
bool Scene::IsRunwayFree(Plane::Types type) const {
    return std::ranges::all_of(planeObejcts_, [=](const Plane& plane) {
        if (plane.type_ == Plane::Types::Landing) return plane.taxing_;
        return !plane.taxing_ && type == Plane::Types::Flight;
    });
}

void Scene::AddPlane(Plane::Types type) {
    if (type == Plane::Types::Landing)
        return planeObejcts_.push_back({.type_ = type, .pos_ = {-10, kRunway, 40}});
    // The new aircraft is drawn before its first Taxi, so it needs its paintFrame_ now. A landing
    // one gets its own at the end of Approach.
    planeObejcts_.push_back({.type_ = type,
                             .pos_ = {62, 405},
                             .taxing_ = true,
                             .taxingList_ = {{102, kRunway}},
                             .paintFrame_ = kUpperRight,
                             .fade_ = 0});
}

void Scene::Render(Graphics& g, const velto::teskel::type::Size& view, int32_t altitude,
                   int32_t frame) const {
    constexpr int32_t kFramesOfLook = 10;
    Seb& ground = *R::Title::Bg();
    const Rect picture = ground.GetBRect(0, 1);
    // A view 800 high at altitude 0 puts a picture 480 high at 320, and the sky fills the rows
    // above. A narrower view cuts off both sides equally.
    PointF corner(view.Width / 2 - picture.Width / 2, view.Height + altitude - picture.Height);
    if (corner.Y > 0) RenderSky(g, view.Width, corner.Y);

    // The picture is stretched if the view is wider.
    const bool stretched = view.Width > picture.Width;
    if (stretched) {
        corner.X = 0;
        // Only the width is scaled: a view of 960 doubles it. The sky is drawn before this, since
        // it already has the view's width.
        g.PushMatrix(Matrix::Scale(static_cast<float>(view.Width) / picture.Width, 1, 0, 0));
        g.BeginLocalCoordination(corner.X, corner.Y);
    }
    const Finally restore([&] {
        if (!stretched) return;
        g.EndLocalCoordination();
        g.PopMatrix();
    });

    for (const auto& part : ground.GetDepthInfo(0, 1))
        for (int32_t layer = part->start; layer <= part->GetLast(); layer++)
            ground.RenderLayer(g, corner, part->depth, 0, layer);
    // Figures, cars and aircraft pass their y as depth, so what stands lower in the picture covers
    // what is higher: cars at 444 pass in front of the runway, those at 340 behind it.
    for (const Figure& figure : kFigures)
        figure.seb()->Render(g, corner.X + figure.x, corner.Y + figure.y, figure.y,
                             frame / kFramesOfLook % 2);
    for (const Car& car : carObejcts_)
        R::Title::Car()->Render(g, corner.X + car.x, corner.Y + car.y, car.y, car.id);
    for (const Plane& plane : planeObejcts_)
        RenderPlane(g, corner, plane);
}

}  // namespace tarnwick::form::title
