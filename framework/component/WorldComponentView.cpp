/*
 * Draws the world and converts between its units and the screen's. Static and dynamic objects are
 * rendered unzoomed into an offscreen picture; OnDraw stretches that picture over the viewport,
 * draws the drawable objects and effects on top and registers the touch area that drags the
 * camera. The camera's position and scale link all these steps. The touch kind has to be created
 * before the first draw, since its id is used there.
 */
#include <algorithm>
#include <utility>

#include "base/Finally.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/surface/TouchOption.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/component/WorldComponent.h"
#include "framework/effect/Effect.h"
#include "framework/map/Cursor.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::component {

using surface::VfGameView;
using teskel::surface::TouchOption;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::type::Rect;
using teskel::type::RectF;
using teskel::ui::Matrix;
using teskel::ui::Seb;

void WorldComponent::CreateTouchKind() {
    // An id of -1 means that no kind has been created yet; later calls keep the one there is.
    if (TID_CAMERA != -1) return;
    TID_CAMERA = VfGameView::CreateTouchComponent(0, 0, 0, 0, false, true, world::Camera::OnTouchCamera);
}

void WorldComponent::FitViewport() {
    camera_->SetViewport(Rect(RectF(Position().X, Position().Y, Size().Width, Size().Height)));
}

// Moves one side and leaves the other three, then has the camera apply the new border.
void WorldComponent::SetBorder(Border side, float position) {
    if (side == Border::Left) border_.left = position;
    if (side == Border::Top) border_.top = position;
    if (side == Border::Right) border_.right = position;
    if (side == Border::Bottom) border_.bottom = position;
    camera_->RestrictBorder();
}

// ---- The cursor

map::Cursor* WorldComponent::CursorObject() {
    const map::VfMap* map = GetMap();
    return map ? map->Cursor().Get() : nullptr;
}

// The mouse gives the cursor when the map's cursor allows it, the mouse has begun and the camera
// is not tracking; otherwise the stored one counts. A position from the mouse is neither stored
// nor limited to the border here.
Point WorldComponent::Cursor() {
    const map::Cursor* cursor = CursorObject();
    if (!cursor || !cursor->MouseEnable() || !cursor->isBeginMouse_ || camera_->IsTracking()) return cursor_;
    const Point mouse = VfGameView::Instance().GetMouseCursor();
    if (!mouse) return cursor_;
    const Point corner(camera_->Position());
    // The mouse is measured on the screen, so the viewport's corner comes off before the distance
    // is turned into world units and added to the camera's corner.
    return {corner.X + camera_->ToWorld(mouse.X - camera_->Viewport().X),
            corner.Y + camera_->ToWorld(mouse.Y - camera_->Viewport().Y), mouse.H};
}

void WorldComponent::SetCursor(const Point& cursor) {
    // The H of the argument is ignored: the cursor keeps the one it has now, which may come from
    // the mouse.
    cursor_ = InsideBorder({cursor.X, cursor.Y, Cursor().H});
}

// Leaves room for the cursor at the right and bottom. With a border from 0 to 100, -3 becomes 0
// and 98 becomes 94. The high side is tested last, so it decides when both limits apply.
Point WorldComponent::InsideBorder(const Point& cursor) const {
    constexpr float kCursorSize = 6;
    const auto limit = [](int32_t at, float low, float high) {
        if (static_cast<float>(at) < low) at = ToInt(low);
        if (static_cast<float>(at) > high - kCursorSize) at = ToInt(high - kCursorSize);
        return at;
    };
    return {limit(cursor.X, border_.left, border_.right), limit(cursor.Y, border_.top, border_.bottom),
            cursor.H};
}

void WorldComponent::SetCursor(int32_t x, int32_t y) {
    SetCursor(Point(x, y));
    // The camera gets the point as given, not the one limited for the cursor.
    camera_->SetCenter(Point(x, y));
}

void WorldComponent::ResetCursor() {
    SetCursor(Point(camera_->Center()));
}

// ---- Coordinates

PointF WorldComponent::GetScreenPosition(float x, float y) const {
    // The result counts from the viewport's corner, which is not added. At scale 2 with the camera
    // at (100, 50), the world point (110, 60) gives (20, 20).
    const float scale = camera_->Scale();
    return {scale * (x - camera_->Position().X), scale * (y - camera_->Position().Y)};
}

RectF WorldComponent::GetScreenPosition(const RectF& rect) const {
    // Both corners are converted, so the size is scaled as well: a width of 10 at scale 2 becomes
    // 20.
    const PointF from = GetScreenPosition(rect.X, rect.Y),
                 to = GetScreenPosition(rect.Right(), rect.Bottom());
    return {from.X, from.Y, to.X - from.X, to.Y - from.Y};
}

PointF WorldComponent::GetWorldPosition(float x, float y) const {
    // The inverse of GetScreenPosition: at scale 2 with the camera at x 100, a screen x of 20
    // gives 20 / 2 + 100 = 110.
    const float scale = camera_->Scale();
    return {x / scale + camera_->Position().X, y / scale + camera_->Position().Y};
}

// Gives a place in the unzoomed picture, so no scale is applied. H lifts a point: (110, 60) with H
// 5, seen from a corner at (100, 50) with H 0, lands on (10, 5).
Point WorldComponent::PointToScreen(const PointF& point) const {
    const PointF& corner = camera_->Position();
    return {ToInt(point.X - corner.X), ToInt(point.Y - point.H - (corner.Y - corner.H))};
}

Rect WorldComponent::RectToScreen(const RectF& rect) const {
    // Both corners become whole numbers before they are subtracted, so rectangles that share an
    // edge still share it afterwards.
    const Point from = PointToScreen({rect.X, rect.Y}), to = PointToScreen({rect.Right(), rect.Bottom()});
    return {from.X, from.Y, to.X - from.X, to.Y - from.Y};
}

float WorldComponent::DepthMethod(float x, float y) {
    const map::VfMap* map = GetMap();
    return map ? map->GetDepthPosition(x, y, 0) : y;
}

// ---- The picture of the world, which is not zoomed

// Large enough for the widest view, so that zooming never makes a new one.
void WorldComponent::OnOffscreenLayout(teskel::graphics::OffscreenLayout& layout) {
    // A minimum zoom above 50 counts as 50. For a viewport 300 wide, a minimum of 25 gives 300 *
    // 100 / 25 + 1 = 1201, and one of 80 gives 601.
    const int32_t zoom = std::min(camera_->GetZoomMin(), 50);
    layout.width = camera_->Viewport().Width * 100 / zoom + 1;
    layout.height = camera_->Viewport().Height * 100 / zoom + 1;
    layout.shownWidth = camera_->GetGameWidth() + 1;
    layout.shownHeight = camera_->GetGameHeight() + 1;
}

void WorldComponent::Render(Graphics& g, const Role& role, void (WorldObject::*render)(Graphics&),
                            const RenderMethodDelegate& hook) {
    // The depth method is shared by all Seb drawing, so this world's own is in place just for the
    // pass and the hook. The earlier one comes back even if an object throws.
    auto before = std::exchange(Seb::DepthMethod, [this](float x, float y) { return DepthMethod(x, y); });
    const Finally restore([&] { Seb::DepthMethod = std::move(before); });
    Pass(*this, role).ForEach([&](WorldObject& object) { (object.*render)(g); });
    if (hook) hook(g);
}

void WorldComponent::OnStaticRender(Graphics& g, teskel::graphics::Offscreen&) {
    Render(g, renderableStaticObjects_, &WorldObject::StaticRender, staticRender_);
}

void WorldComponent::OnPreDynamicRender(Graphics&, teskel::graphics::Offscreen&) {
    camera_->CheckViewSizeChanging();
}

float WorldComponent::CameraDepth() {
    const PointF& corner = camera_->Position();
    const map::VfMap* map = GetMap();
    // Other depth modes, and a world without a map, use the top edge of the view as the depth.
    if (!map || map->DepthMode() != map::DepthModes::Delux) return corner.Y;
    return map->GetDepthPosition(corner.X + static_cast<float>(camera_->Viewport().Width / 2),
                                 corner.Y + static_cast<float>(camera_->Viewport().Height / 2), 0);
}

namespace {

// Sorts by insertion, because hardly any object has changed places since the frame before. Two that are less
// than a unit apart keep their order, unless one of them has to pass a third.
void SortByDepth(std::vector<world::objects::WorldObject*>& objects) {
    for (size_t next = 1; next < objects.size(); next++) {
        const float y = objects[next]->Position.Y;
        size_t place = next;
        // Looks back past every object with a greater Y, but moves only in front of one that is at
        // least a unit greater. With 11.2, 10.5, 10 the first two stay; then 10 goes before 11.2
        // and so passes 10.5 too, which gives 10, 11.2, 10.5.
        for (size_t i = next; i > 0 && objects[i - 1]->Position.Y > y; i--)
            if (objects[i - 1]->Position.Y - y >= 1) place = i - 1;
        world::objects::WorldObject** const all = objects.data();
        // Takes the one object out and shifts those between by one place. Nothing moves when place
        // equals next.
        std::rotate(all + place, all + next, all + next + 1);
    }
}

}  // namespace

void WorldComponent::OnDynamicRender(Graphics& g, teskel::graphics::Offscreen& offscreen) {
    const RectF view = camera_->View();
    // Objects render at their world positions; moving by the view's corner brings them into the
    // picture, at scale 1 because zooming happens in OnDraw.
    offscreen.SetDynamicsTransform(-view.X, -view.Y, 0, 1, 1);
    offscreen.SetStaticsTransform(-view.X, -view.Y, 0, 1, 1);
    g.SetCameraDepth(ToInt(CameraDepth()));
    g.PushCulling(view.X, view.Y, view.Width, view.Height);
    const teskel::ui::pushed::Pop popCulling(g, &Graphics::PopCulling);

    // Sorts the member list itself, so the next frame starts from this order and has little left
    // to do.
    SortByDepth(renderableDynamicObjects_);
    Render(g, renderableDynamicObjects_, &WorldObject::DynamicRender, dynamicRender_);
}

// ---- On the screen

void WorldComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    // A colour whose top byte is 0 draws nothing: 0x00FFFFFF is skipped, 0xFF000000 is filled.
    if (static_cast<uint32_t>(BackColor) >> 24 != 0) g.FillRect(x, y, width, height, BackColor);

    RectF view = camera_->Viewport();
    view.X += offset_.X;
    view.Y += offset_.Y;
    if (const auto picture = Offscreen.Image()) {
        // The view's size is in whole units, but the screen may end within one.
        constexpr int32_t kRest = 1;
        // Target and source grow by the same world unit, so the picture keeps its proportions: at
        // scale 2, one more unit of the source covers two more on the screen.
        const float rest = kRest * camera_->Scale();
        g.DrawScaledImage(picture, view.X, view.Y, view.Width + rest, view.Height + rest, 0, 0,
                          camera_->GetGameWidth() + kRest, camera_->GetGameHeight() + kRest);
    }
    // While blurred, the picture alone is shown, but the camera's touch area is still added.
    if (!Blur()) {
        const Pass pass(*this, drawableObjects_);
        DrawObjects(g, pass, view);
        // Only effects draw here. Nearly all objects are agents, in the order of agents_, so the slow cast is
        // only tried on the others.
        auto agent = agents_.begin();
        // The iterator moves on only at a match. Should an agent be absent from the pass, the
        // iterator waits there and later agents take the slow cast, with the same result.
        pass.ForEach([&](WorldObject& object) {
            if (agent != agents_.end() && *agent == &object)
                ++agent;
            else if (auto* effect = dynamic_cast<effect::Effect*>(&object))
                effect->Draw2D(g);
        });
    }
    AddCameraTouch(g, view);
}

// The objects draw in the world's units.
void WorldComponent::DrawObjects(Graphics& g, const Pass& pass, const RectF& view) {
    g.PushClip(view.X, view.Y, view.Width, view.Height);
    g.PushOrigin(static_cast<float>(ToInt(view.X)), static_cast<float>(ToInt(view.Y)));
    // Scale and translation together give scale * (x - camera x), as in GetScreenPosition, so the
    // scale is pushed first.
    g.PushMatrix(Matrix::Scale(camera_->Scale(), camera_->Scale(), 0, 0));
    g.BeginLocalCoordination();
    g.PushMatrix(Matrix::Translate(-camera_->Position().X, -camera_->Position().Y));
    // Runs even if an object throws. One matrix comes off on each side of EndLocalCoordination,
    // mirroring the order in which they were pushed.
    const Finally restore([&] {
        g.PopOrigin();
        g.PopClip();
        g.PopMatrix();
        g.EndLocalCoordination();
        g.PopMatrix();
    });
    pass.ForEach([&](WorldObject& object) { object.Draw(g); });
}

void WorldComponent::AddCameraTouch(Graphics& g, const RectF& view) {
    // A drag that has begun keeps the camera, wherever the finger goes.
    constexpr RectF kEverywhere{-1000, -1000, 2000, 2000};
    constexpr int32_t kKeepsFinger = TouchOption::FLAG_TOP_PRIORITY | TouchOption::FLAG_CANCEL_SCREEN_LIMIT;

    // Until a drag has begun, the area is just the view and the touch has no special flags.
    const bool dragged = VfGameView::Instance().CheckFirstTouch(TID_CAMERA);
    const RectF& area = dragged ? kEverywhere : view;
    VfGameView::AddTouch(&g, TID_CAMERA, area.X, area.Y, area.Width, area.Height, 0,
                         TouchOption::Drag(1, 1, dragged ? kKeepsFinger : 0));
}

}  // namespace tarnwick::velto::framework::component
