/*
 * Lets the focus linger on what the mouse has just left. BeginMouse takes the frame's mouse point
 * and drops a kept target that has expired or can't be focused any more; the caller picks in
 * between; EndMouse keeps what was picked or gives the focus back to the kept one. Without a
 * BeginMouse before it, EndMouse does nothing.
 */
#include "framework/map/Cursor.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::map {
namespace {

Point MousePoint() {
    return surface::VfGameView::Instance().GetMouseCursor();
}

}  // namespace

Cursor::Cursor(VfMap& map)
    : map_(&map), mouseEnable_(common::cfg::Config::Platform() == common::cfg::Platforms::x86) {}

VfMap& Cursor::Map() const {
    if (!map_) ThrowNullReference();
    return *map_;
}

Point Cursor::Point() const {
    return Map().GetWorld().Cursor();
}

Location Cursor::Location() const {
    return Map().GetCursorLocation();
}

bool Cursor::IsValid() const {
    return Map().CheckCursorDataRange();
}

// A hidden object can't have the focus; for a building only disposal counts.
bool Cursor::CheckFocusable(const Ref<WorldObject>& object) const {
    return object && !object->IsDisposed() && object->Visible();
}

bool Cursor::CheckFocusable(const Ref<VfBuilding>& building) const {
    return building && !building->IsDisposed();
}

bool Cursor::CanFocusKept() const {
    if (const auto* object = std::get_if<Ref<WorldObject>>(&keepObject_)) return CheckFocusable(*object);
    const auto* building = std::get_if<Ref<VfBuilding>>(&keepObject_);
    return building && CheckFocusable(*building);
}

void Cursor::BeginMouse() {
    if (!mouseEnable_) return;
    const map::Point mouse = MousePoint();
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    // Must come before the two fields are overwritten below. After a skipped frame the old point
    // is stale, so no move is reported.
    const bool moved = lastUpdateFrame_ == frame - 1 && mouse && mouse != lastMousePoint_;
    isBeginMouse_ = true;
    changeMouse_ = false;
    lastMousePoint_ = mouse;
    lastUpdateFrame_ = frame;
    if (keepWait_ > 0) keepWait_--;
    // While the camera tracks, the count runs on, but nothing kept is dropped and changeMouse_
    // stays false.
    if (Map().GetWorld().Camera().IsTracking()) return;

    // What was kept in frame 100 with a count of 50 has 1 left in frame 149 and can still be
    // restored; in frame 150 it is dropped.
    if (keepWait_ < 1 || !mouse || !CanFocusKept()) keepObject_ = {};
    changeMouse_ = moved;
}

void Cursor::EndMouse() {
    if (!isBeginMouse_) return;
    if (MousePoint()) {
        // An object goes before a building, and either is kept for the full KEEP_TIMES again.
        if (const auto object = FocusObject(); object && CheckFocusable(object)) {
            SetKeepObject(object);
        } else if (const auto building = FocusBuilding(); building && CheckFocusable(building)) {
            SetKeepObject(building);
        } else {
            RestoreKeepObject();
        }
    }
    isBeginMouse_ = false;
}

void Cursor::MouseDrag() {
    if (!mouseEnable_) return;
    SetFocusBuilding(nullptr);
    SetFocusObject(nullptr);
    // Otherwise EndMouse could restore the kept target in the same frame.
    ResetKeepObject();
}

void Cursor::SetKeepObject(const Kept& object) {
    keepObject_ = object;
    keepWait_ = KEEP_TIMES;
}

// Clears the other kind first, so that object and building don't both have the focus. With nothing
// kept, the focus stays as it is.
void Cursor::RestoreKeepObject() {
    if (const auto* object = std::get_if<Ref<WorldObject>>(&keepObject_)) {
        SetFocusBuilding(nullptr);
        SetFocusObject(*object);
    } else if (const auto* building = std::get_if<Ref<VfBuilding>>(&keepObject_)) {
        SetFocusObject(nullptr);
        SetFocusBuilding(*building);
    }
}

void Cursor::ResetKeepObject() {
    keepObject_ = {};
    lastMousePoint_ = map::Point::Null;
}

}  // namespace tarnwick::velto::framework::map
