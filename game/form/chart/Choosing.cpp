// The first tap on a city gives it the focus, and on an aircraft has the camera follow it; the second opens
// its window. With keys, whatever the cursor is on has the focus.
#include "base/Finally.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "game/R.h"
#include "game/S.h"
#include "game/chart/ChartCursor.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/form/SubForm.h"
#include "game/game/flights/Airplane.h"
#include "game/map/effect/MyEffect.h"
#include "game/surface/GamePad.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {
namespace {

using chart::ChartObject;
using data::CityData;
using map::effect::MyEffect;
using ui::Soft;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Canvas;

// GetSelectPlane takes each as both radius and padding, so a finger reaches twice as far as the
// cursor.
constexpr float kFingerReach = 10, kCursorReach = 5;

// -1 is ruled out before CityData::Get is asked. A place without a city, or with one that isn't
// found yet, gets the hotel window.
Ref<SubForm> MakeCityWindow(int32_t cityId) {
    if (cityId == -1 || !IsFound(CityData::Get(cityId))) return New<SubForm>(SubForm::TYPE_HOTEL_INFO);
    const auto window = New<SubForm>(SubForm::TYPE_CITY_INFO);
    window->city_ = &CityData::Get(cityId);
    window->list1_ = Array<int32_t>::Of({cityId});
    return window;
}

// The aircraft that the mouse has just left, or null.
Ref<ChartObject> KeptPlane(const velto::framework::map::Cursor& cursor) {
    const auto* kept = std::get_if<Ref<velto::framework::world::objects::WorldObject>>(&cursor.KeepObject());
    return kept ? As<ChartObject>(*kept) : nullptr;
}

}  // namespace

// Asks for the aircraft's position anew at each call. When there is none any more, as for a
// MapPlane past its endTime_, the following ends and a glide with it.
void ChartForm::UpdateFollow() {
    constexpr float kGlide = 6;  // frames
    PointF at;
    float angle;
    if (!followTarget_ || !GetPlanePosition(followTarget_->obj_, at, angle)) {
        followTarget_ = nullptr;
        focusFrame_ = -1;
        return;
    }
    // Aims at where the aircraft is now, so the glide meets a target that moves. The count goes up
    // before use: frames 1 to 6 are eased, the sixth sets -1, and after that the centre is the
    // aircraft itself.
    if (focusFrame_ >= 0) {
        const auto frame = static_cast<float>(++focusFrame_);
        at = {Graph::Easing(focusBegin_.X, at.X, kGlide, frame, 0.0f),
              Graph::Easing(focusBegin_.Y, at.Y, kGlide, frame, 0.0f)};
        if (frame >= kGlide) focusFrame_ = -1;
    }
    world_->Camera().SetCenter(at.X, at.Y);
}

void ChartForm::UpdateCursor() {
    map_->Cursor()->BeginMouse();
    // Runs at each return, so the early one below can't leave BeginMouse without its EndMouse.
    const Finally endMouse([&] { map_->Cursor()->EndMouse(); });
    moveCursor_ =
        world_->Camera().MoveCursor({0, 20, view_->GetGameWidth(), view_->GetGameHeight() - 38}, true);
    const bool moved = moveCursor_.IsMove();
    cursorHideWait_ = moved ? CURSOR_HIDE_WAIT : std::max(cursorHideWait_ - 1, 0);
    if (focusPlane_ && !CheckPlane(focusPlane_->obj_)) focusPlane_ = nullptr;
    // Movement drops the old focus before a new one is looked for. A resting cursor goes on
    // looking only in key mode, while it is visible and nothing is followed: an aircraft that
    // flies under it gets the focus, but a city is looked up only after movement.
    if (moved) {
        followTarget_ = onTouchPlane_ = focusPlane_ = nullptr;
        focusChip_ = nullptr;
    } else if (followTarget_ || cursorHideWait_ == 0 || !pad_->IsKeyMode()) {
        return;
    }

    const Point at = world_->Cursor();
    if (const Ref<Object> plane = GetSelectPlane(at.X, at.Y, kCursorReach, kCursorReach)) {
        focusPlane_ = New<ChartObject>(plane);
    } else if (moved) {
        focusChip_ = GetSelectChip(at.X, at.Y);
    }
}

int32_t ChartForm::CheckTouchScreenEnd() const {
    return moveCursor_.bits_ & ~moveCursor_.BIT_MOVE;
}

void ChartForm::UpdateCommands() {
    if (canvas_().CheckKeyPulse(Canvas::KEY_SELECT) && S::Scenemode() == 0) {
        OpenFocused();
    } else if (Soft::MENU) {
        Push(New<SubForm>(SubForm::TYPE_MAIN_MENU));
    } else if (Soft::SAVE) {
        Push(New<SubForm>(SubForm::TYPE_SAVE));
    } else if (Soft::MODORU) {
        formMan_->ChangeCurrentForm(apdat_->frmGame_);
    }
}

void ChartForm::OpenFocused() {
    if (focusChip_) {
        Push(MakeCityWindow(focusChip_->Model()->city_));
        return;
    }
    // Only our own aircraft have a window; for an arrival or a MapPlane the cast gives null and
    // nothing opens.
    const Ref<ChartObject>& chosen = focusPlane_ ? focusPlane_ : followTarget_;
    const Ref<game::Airplane> own = chosen ? As<game::Airplane>(chosen->obj_) : nullptr;
    if (!own) return;
    const auto window = New<SubForm>(SubForm::TYPE_AIRPLANE_INFO);
    window->airplane_ = own;
    window->planeData_ = own->data_;
    Push(window);
}

void ChartForm::OnTouchCamera(int32_t type, int32_t /*value*/, const TouchEvent& e) {
    constexpr float kTremble = 5;
    const Point at(e.x, e.y);
    switch (type) {
        case TouchEvent::TYPE_DOWN:
            return OnTouchDown(at);
        case TouchEvent::TYPE_UP:
            return OnTouchUp(at);
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            return world_->Camera().SetSwipeEnable(true);
        case TouchEvent::TYPE_GRID_DRAG:
            // A drag by (4, 2) gives 16 + 4 = 20 and still counts as a tap; one by (3, 4) gives 25
            // and lets go. OnTouchUp then finds neither isDecide_ nor onTouchPlane_ and does
            // nothing.
            if ((at - onTouchPos_).Length2() >= kTremble * kTremble) ReleaseFocus();
    }
}

// Each pick wraps the aircraft in a new ChartObject, so this asks Equals and doesn't compare
// references.
bool ChartForm::HasFocus(const Ref<Object>& plane) const {
    return plane && (ChartObject::Equals(followTarget_, plane) || ChartObject::Equals(focusPlane_, plane));
}

// The order of choice: first an aircraft, then a city, then the aircraft that the mouse has just left.
Ref<Object> ChartForm::PickPlane(const Point& at, const Ref<chart::Building>& city) {
    velto::framework::map::Cursor& cursor = *map_->Cursor();
    const Ref<ChartObject> kept = KeptPlane(cursor);
    const Ref<Object> plane = GetSelectPlane(at.X, at.Y, kFingerReach, kFingerReach);
    if (!kept) return plane;
    // The kept aircraft counts only if the finger finds no other, no city lies there and nothing
    // is followed.
    if (!plane) return followTarget_ || city ? nullptr : kept->obj_;
    if (kept->obj_ != plane) cursor.ResetKeepObject();
    return plane;
}

// Settles whether this is a first or a second tap. isDecide_ is worked out before ReleaseFocus,
// which clears what the touch is compared with. A new city has the focus at once; an aircraft
// waits in onTouchPlane_ until the finger is lifted.
void ChartForm::OnTouchDown(const Point& at) {
    onTouchPos_ = at;
    focusFrame_ = -1;
    const Ref<chart::Building> city = GetSelectChip(at.X, at.Y);
    const Ref<Object> plane = PickPlane(at, city);
    isDecide_ = plane ? HasFocus(plane) : city && city == focusChip_;
    if (!isDecide_) {
        ReleaseFocus();
        if (plane) {
            onTouchPlane_ = New<ChartObject>(plane);
        } else {
            focusChip_ = city;
        }
    }

    PointF position;
    float angle;
    if (As<game::Airplane>(plane) && GetPlanePosition(plane, position, angle))
        MyEffect::AddChartPlane(R::Chart::TRANSPORT, 0, position, angle);
    if (!plane && city) MyEffect::AddChartCity(*city);
}

// The exchanges use up the state of the touch, so that it acts once. A second tap becomes a click
// of KEY_SELECT, which UpdateCommands looks for, only if the finger is still on what has the
// focus.
void ChartForm::OnTouchUp(const Point& at) {
    const Ref<Object> plane = GetSelectPlane(at.X, at.Y, kFingerReach, kFingerReach);
    if (std::exchange(isDecide_, false)) {
        const bool stayed = HasFocus(plane) || (focusChip_ && GetSelectChip(at.X, at.Y) == focusChip_);
        stayed ? canvas_().KeyClick(Canvas::KEY_SELECT) : ReleaseFocus();
    } else if (std::exchange(onTouchPlane_, nullptr)) {
        followTarget_ = New<ChartObject>(plane);
        focusFrame_ = 0;
        focusBegin_ = world_->Camera().Center();
    }
}

// focusFrame_ needs no reset here, as the next UpdateFollow finds no target and sets it to -1.
void ChartForm::ReleaseFocus() {
    followTarget_ = onTouchPlane_ = focusPlane_ = nullptr;
    focusChip_ = nullptr;
    isDecide_ = false;
}

}  // namespace tarnwick::form
