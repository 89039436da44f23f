// The touch frame of a surface. Motions are only noted when they come; once an update, the first and the
// latest of them are held against the areas of the last paint, and the events that follow are delivered.
#include <algorithm>
#include <cmath>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::surface {

using form::FormManagerBase;
using type::Point;
using util::BitUtil;

namespace {

constexpr float kClickReach = 15;  // units between down and up

int32_t Distance(const TouchEvent::PinchPoints& fingers) {
    // The squares are formed in double, so they can't overflow int32. Fingers at (0,0) and (30,40)
    // are 50 apart.
    const double dx = fingers[1][0] - fingers[0][0], dy = fingers[1][1] - fingers[0][1];
    return ToInt(std::sqrt(dx * dx + dy * dy));
}

bool IsPinch(const TouchEvent& e) {
    return e.type == TouchEvent::TYPE_PINCH_START || e.type == TouchEvent::TYPE_PINCH;
}

// Two fingers press nothing and drag nothing.
bool PassesPinch(const TouchEvent& e) {
    // LEAVE and LOST get through, so an area that was entered or pressed before the pinch still
    // hears that this is over.
    return IsPinch(e) || e.type == TouchEvent::TYPE_LEAVE || e.type == TouchEvent::TYPE_LOST;
}

}  // namespace

// ---- Motions come in

void SurfaceBase::OnReceiveTouchEvent(const MotionEvent& event) {
    // Assigns only the base part of the reused record; x and y are set after it.
    static_cast<MotionEvent&>(incoming_) = event;
    incoming_.x = event.GetX();
    // A finger's y is shifted, a mouse pointer's isn't. TrackPinch reads the raw places of both
    // fingers and has to add the same offset itself.
    incoming_.y = event.GetY() + (event.isMousePointer ? 0 : static_cast<float>(GetTouchOffset()));
    Receive(incoming_);
}

void SurfaceBase::Receive(const MotionEventRecord& motion) {
    // Between DoBegin and CloseFrame the motion waits in delay_, so start_ and last_ stay the same
    // while the areas are compared with them.
    if (lock_) return delay_.push_back(motion);
    // DOWN, MOVE and UP between two updates leave DOWN in start_ and UP in last_; the MOVE is
    // overwritten.
    if (start_.IsEmpty()) start_ = motion;
    last_ = motion;
    if (multiTouchEnable_) TrackPinch(motion);
}

void SurfaceBase::TrackPinch(const MotionEventRecord& motion) {
    if (motion.action == MotionEvent::ACTION_DOWN) pinchStartPoint_ = {};  // this touch hasn't pinched yet
    // pinchPointer_ stays empty unless both fingers are found below, so a value in before means
    // that the pinch goes on, and none that it begins.
    const auto before = std::exchange(pinchPointer_, std::nullopt);
    const auto pinches = [&](int32_t index) {
        const int32_t id = motion.GetPointerId(index);
        const int32_t lifted = id == 0 ? MotionEvent::ACTION_POINTER_1_UP : MotionEvent::ACTION_POINTER_2_UP;
        // A finger counts while the motion contains it, its id is 0 or 1 and the action doesn't
        // report it as lifted.
        return index < motion.GetPointerCount() && id < 2 && !BitUtil::CheckAll(motion.action, lifted);
    };
    const bool ended =
        motion.action == MotionEvent::ACTION_CANCEL || motion.action == MotionEvent::ACTION_OUTSIDE;
    if (ended || !pinches(0) || !pinches(1)) {
        // A change that no update has taken yet is dropped. pinchStartPoint_ is left alone,
        // because OnUp must still see that this touch has pinched.
        pinchDistance_ = 0;
        return;
    }

    const int32_t offset = motion.isMousePointer ? 0 : GetTouchOffset();
    const auto finger = [&](int32_t index) {
        return std::array{ToInt(motion.GetX(index)), ToInt(motion.GetY(index)) + offset};
    };
    pinchPointer_ = TouchEvent::PinchPoints{finger(0), finger(1)};
    if (before) {
        // Changes add up until InsertPinch takes them: distances of 100, 120 and 150 between two
        // updates give 20 + 30 = 50.
        pinchDistance_ += Distance(*pinchPointer_) - Distance(*before);
    } else {
        pinchStartPoint_ = *pinchPointer_;
        pinchStart_ = true;
        pinchDistance_ = 0;
    }
}

// ---- Steering the touch

void SurfaceBase::TouchDown(int32_t componentId) {
    // The press is only carried out by ProcessTouchDown, so a copy is kept that later changes to
    // the registered area don't reach. An unknown id leaves an earlier request standing.
    if (const Ref<TouchComponent> area = GetComponentId(componentId))
        touchDownComponent_ = TouchComponent::Copy(*area);
}

void SurfaceBase::ClearTouchEvent() {
    if (GetTypeName().Contains(u"Pad")) return;
    // The next two runs of DoEnd throw their motion away. The flag makes the first of them also
    // send LEAVE to the areas under the finger.
    invalidTouchFrames_ = 2;
    clearTouchEvent_ = true;
}

void SurfaceBase::ForgetTouchPoints() {
    // Nobody is told. Where areas are owed a LEAVE, InsertLeaves must run first, since it reads
    // both lists.
    startTouchList_.clear();
    lastTouchList_.clear();
}

void SurfaceBase::RegistTouchEventHook(form::FormBase& form, TouchEventHook hook) {
    // The form is held weakly, so a hook doesn't keep it alive. A form may have several hooks;
    // FindHook takes the one added last.
    touchEventHooks_.push_back({RefTo(&form).Shared(), std::move(hook)});
}

void SurfaceBase::UnregistTouchEventHook(const form::FormBase& form) {
    std::erase_if(touchEventHooks_, [&](const Hook& hook) { return hook.form_.lock().get() == &form; });
}

// ---- The frame begins

void SurfaceBase::DoBegin() {
    // The calls of a frame depend on their order: DoBegin empties the buffers and places the
    // finger, DoEvent and ProcessTouchDown fill taskBuffer_, and DoEnd delivers and takes the lock
    // off.
    lock_ = true;
    touchEvents_.clear();
    taskBuffer_.clear();
    CancelVanished(startTouchList_);
    CancelVanished(lastTouchList_);
    SortByPriority(components_);
    if (last_.IsEmpty()) return;
    const Point at = ToLocal(last_);
    lastTouchX = at.X;
    lastTouchY = at.Y;
}

void SurfaceBase::CancelVanished(TouchList& list) {
    // Runs from the back, so that erasing an entry doesn't move those still to be looked at. The
    // CANCEL carries the remembered area, as there is no registered one.
    for (size_t i = list.size(); i-- > 0;) {
        if (FindArea(list[i].key)) continue;
        touchEvents_.push_back({TouchEvent::TYPE_CANCEL, list[i].component});
        list.erase(list.begin() + static_cast<ptrdiff_t>(i));
    }
}

// There are only five priorities: each in turn is picked out.
void SurfaceBase::SortByPriority(std::vector<Ref<TouchComponent>>& areas) {
    const auto lower = [](const auto& a, const auto& b) { return a->GetPriority() < b->GetPriority(); };
    if (std::is_sorted(areas.begin(), areas.end(), lower)) return;
    // Shared by all surfaces, so it must be empty again whenever this method returns.
    static std::vector<Ref<TouchComponent>> sorted;  // kept for its memory
    for (const int32_t priority : TouchComponent::kPriorities) {
        // Areas of equal priority keep their order, on which the choice between them rests: 1, 0,
        // 1, -10 becomes -10, 0, 1, 1. Those moved out in an earlier pass are null by now. A
        // priority missing from kPriorities would lose its area here.
        for (Ref<TouchComponent>& area : areas)
            if (area && area->GetPriority() == priority) sorted.push_back(std::move(area));
    }
    areas.swap(sorted);
    sorted.clear();
}

void SurfaceBase::ProcessTouchDown() {
    // Taking the request out makes it count once. The area then gets ENTER and DOWN as if a finger
    // had come down on it.
    const Ref<TouchComponent> area = std::exchange(touchDownComponent_, nullptr);
    if (!area) return;
    Emit(area, {TouchEvent::TYPE_ENTER});
    Start(area, Latest().IsEmpty() ? Point() : ToLocal(Latest()));
}

// ---- An area is offered the touch

bool SurfaceBase::DoEvent(const Ref<TouchComponent>& area) {
    if (last_.IsEmpty() || !area->Contains(lastTouchX, lastTouchY)) return false;
    // With FLAG_SAME_ID, a touch that began on id 7 is refused by an area with id 9, but not by
    // another area with id 7. DOWN is exempt, because touchDownComponentId_ may still be that of
    // the touch before.
    const bool beganElsewhere = touchDownComponentId_ != -1 && touchDownComponentId_ != area->id;
    if (last_.action != MotionEvent::ACTION_DOWN && area->Check(TouchOption::FLAG_SAME_ID) && beganElsewhere)
        return false;

    // Marks where this area's events begin, so that InsertPinch searches among them and not among
    // those of other areas.
    const size_t first = taskBuffer_.size();
    if (last_.action == MotionEvent::ACTION_DOWN) OnDown(area);
    if (last_.action == MotionEvent::ACTION_MOVE) OnMove(area);
    if (last_.action == MotionEvent::ACTION_UP) OnUp(area);
    InsertPinch(area, first);
    // True means that the area keeps the touch from those below it. This holds even if the action
    // was none of the three and gave no event.
    return !area->Check(TouchOption::FLAG_THROUGH);
}

void SurfaceBase::Emit(const Ref<TouchComponent>& area, std::initializer_list<int32_t> types) {
    for (const int32_t type : types)
        taskBuffer_.push_back({type, area});
}

// The touch begins on the area.
void SurfaceBase::Start(const Ref<TouchComponent>& area, const Point& at) {
    touchDownComponentId_ = area->id;
    Emit(area, {TouchEvent::TYPE_DOWN});
    // Keeps one start for each key. Areas are matched by key because a new paint registers them as
    // new objects.
    std::erase_if(startTouchList_, [&](const TouchPoint& point) { return point.key == area->GetKey(); });
    startTouchList_.push_back({area, area->GetKey(), static_cast<float>(at.X), static_cast<float>(at.Y)});
}

SurfaceBase::TouchPoint* SurfaceBase::FindStart(const TouchComponent& area) {
    const int32_t index = SearchTouchKey(startTouchList_, area.GetKey());
    // The pointer holds only until startTouchList_ changes.
    return index < 0 ? nullptr : &startTouchList_[static_cast<size_t>(index)];
}

// The finger came down on the area, but has moved or been lifted before the next update.
bool SurfaceBase::BeganInThisFrame(const TouchComponent& area) const {
    return start_.action == MotionEvent::ACTION_DOWN && CheckTouchComponent(area, start_.x, start_.y);
}

void SurfaceBase::OnDown(const Ref<TouchComponent>& area) {
    // An area that was already under the finger gets nothing from another DOWN.
    if (CheckTouchKey(lastTouchList_, area->GetKey())) return;
    Emit(area, {TouchEvent::TYPE_ENTER});
    if (!FindStart(*area)) Start(area, {lastTouchX, lastTouchY});
}

void SurfaceBase::OnMove(const Ref<TouchComponent>& area) {
    if (CheckTouchKey(lastTouchList_, area->GetKey())) {
        // An area that the finger was already on gets a drag if the touch began there, else MOVE.
        TouchPoint* start = FindStart(*area);
        return start ? Drag(area, *start) : Emit(area, {TouchEvent::TYPE_MOVE});
    }
    Emit(area, {TouchEvent::TYPE_ENTER});
    // Without the part below, a finger that comes down and moves within one frame would never
    // press the area. Down at x 10 and now at 40 gives ENTER, DOWN and a DRAG with dx 30.
    if (!BeganInThisFrame(*area)) return;
    Start(area, {lastTouchX, lastTouchY});
    const Point from = ToLocal(start_);
    taskBuffer_.push_back({.type = TouchEvent::TYPE_DRAG,
                           .component = area,
                           .dx = lastTouchX - from.X,
                           .dy = lastTouchY - from.Y});
}

void SurfaceBase::OnUp(const Ref<TouchComponent>& area) {
    using E = TouchEvent;
    // All zeros stand for no pinch, which TrackPinch restores at the next ACTION_DOWN. The area
    // gets no event here, so InsertLeaves sends it LEAVE if it was under the finger.
    const bool hasPinched = pinchStartPoint_ != TouchEvent::PinchPoints{};
    if (hasPinched) return;  // or it would press what the thumb rested on
    if (!CheckTouchKey(lastTouchList_, area->GetKey())) {
        // The finger slid onto the area and was lifted before an update saw it there: no DOWN, so
        // no CLICK either.
        if (!BeganInThisFrame(*area)) return Emit(area, {E::TYPE_ENTER, E::TYPE_UP, E::TYPE_LEAVE});
        touchDownComponentId_ = area->id;
        // A whole tap within one frame. LEAVE and LOST are written out because InsertLeaves only
        // looks at areas from the frame before.
        return Emit(area, {E::TYPE_DOWN, E::TYPE_CLICK, E::TYPE_UP, E::TYPE_LEAVE, E::TYPE_LOST});
    }
    if (TouchPoint* start = FindStart(*area)) {
        const float dx = static_cast<float>(lastTouchX) - start->x;
        const float dy = static_cast<float>(lastTouchY) - start->y;
        // Compares squares, which needs no root: 9 and 11 give 202, below 225, a click; 9 and 12
        // give exactly 225, a drag.
        const bool near = dx * dx + dy * dy < kClickReach * kClickReach;
        near ? Emit(area, {E::TYPE_CLICK}) : Drag(area, *start);
    }
    // Also for areas on which the touch didn't begin. InsertLeaves puts LEAVE behind it, and LOST
    // if the touch began here.
    Emit(area, {E::TYPE_UP});
}

// A pinch belongs to the first area on which both fingers were when it began. That area gets the change after
// its positive events.
void SurfaceBase::InsertPinch(const Ref<TouchComponent>& area, size_t from) {
    const auto holds = [&](const std::array<int32_t, 2>& finger) {
        return CheckTouchComponent(*area, static_cast<float>(finger[0]), static_cast<float>(finger[1]));
    };
    if (pinchDistance_ == 0 || !pinchPointer_ || !holds(pinchStartPoint_[0]) || !holds(pinchStartPoint_[1]))
        return;

    auto at = std::find_if(taskBuffer_.begin() + static_cast<ptrdiff_t>(from), taskBuffer_.end(),
                           [](const TouchEvent& e) { return !e.IsPositive(); });
    TouchEvent e{.type = TouchEvent::TYPE_PINCH_START,
                 .component = area,
                 .pinchPointBegin_ = pinchStartPoint_,
                 .pinchPointNow_ = *pinchPointer_};
    // Inserting may move the buffer, so the place for the next event is taken from what insert
    // returns.
    if (pinchStart_) at = taskBuffer_.insert(at, e) + 1;
    e.type = TouchEvent::TYPE_PINCH;
    // Setting the distance to 0 keeps the areas offered later from getting the same change.
    // scaleRatio_ is in percent: 60 pixels at 200 become 30 units.
    e.pinch = ToInt(std::exchange(pinchDistance_, 0) / (scaleRatio_ / 100.0));
    taskBuffer_.insert(at, e);
}

// ---- The frame ends

void SurfaceBase::DoEnd() {
    // Runs when DoEnd is left, also by an exception from a handler. Otherwise lock_ would stay set
    // and motions would pile up in delay_.
    const Finally close([this] { CloseFrame(); });
    // A request that a handler makes during the delivery is the next frame's.
    const bool clears = std::exchange(clearTouchEvent_, false);
    if (clears) {
        // Must come before the lists are emptied, as they tell who is owed a LEAVE.
        InsertLeaves();
        ForgetTouchPoints();
        // The cancels stay: what a new window covers must hear that its touch has ended.
        touchEvents_.insert(touchEvents_.end(), taskBuffer_.begin(), taskBuffer_.end());
    }
    // After ClearTouchEvent, the first frame sends its leaves and cancels, the second drops what
    // it has gathered, and the third works as usual.
    if (invalidTouchFrames_ > 0) {
        invalidTouchFrames_--;
        last_.Clear();
        if (!clears) touchEvents_.clear();
    }
    const size_t cancels = touchEvents_.size();
    if (!last_.IsEmpty()) FollowMotion();
    // Runs without a motion too: areas under a resting finger get ON in each frame. It needs the
    // lastTouchList_ that FollowMotion has just rebuilt.
    InsertOns(cancels);
    PlaceEvents();
    Deliver();
}

// Adds a LEAVE for each area that was under the finger, unless its last event says that it still is.
void SurfaceBase::InsertLeaves() {
    for (auto point = lastTouchList_.rbegin(); point != lastTouchList_.rend(); ++point) {
        const auto last = std::find_if(taskBuffer_.rbegin(), taskBuffer_.rend(), [&](const TouchEvent& e) {
            return e.component->GetKey() == point->key;
        });
        const bool silent = last == taskBuffer_.rend();
        const Ref<TouchComponent> area = FindArea(point->key);
        // An area that is no longer registered is passed over; CancelVanished has dealt with it.
        if (!area || (!silent && last->IsPositive())) continue;
        // If the area has events, LEAVE goes right behind the last of them, for instance behind
        // UP; if it has none, the finger has moved off it and LEAVE goes to the end.
        const auto leave =
            taskBuffer_.insert(silent ? taskBuffer_.end() : last.base(), {TouchEvent::TYPE_LEAVE, area});
        if (CheckTouchKey(startTouchList_, point->key))
            taskBuffer_.insert(leave + 1, {TouchEvent::TYPE_LOST, area});
    }
}

void SurfaceBase::FollowMotion() {
    // Needs the areas of the previous frame, so it must run before the list is rebuilt.
    InsertLeaves();
    lastTouchList_.clear();
    for (const Ref<TouchComponent>& area : components_) {
        const int64_t key = area->GetKey();
        const bool touched = std::any_of(taskBuffer_.begin(), taskBuffer_.end(), [=](const TouchEvent& e) {
            return e.component->GetKey() == key && e.IsPositive();
        });
        if (touched)
            lastTouchList_.push_back(
                {area, key, static_cast<float>(lastTouchX), static_cast<float>(lastTouchY)});
    }
    // A start is lost as soon as the finger leaves its area. On coming back the area gets ENTER
    // and then MOVE, not DRAG.
    std::erase_if(startTouchList_,
                  [this](const TouchPoint& point) { return !CheckTouchKey(lastTouchList_, point.key); });

    pinchStart_ = false;
    // In a frame with a pinch, the other areas' presses and drags are held back too. The touch
    // lists were built before this filter, so they still follow the finger.
    const bool pinched = std::any_of(taskBuffer_.begin(), taskBuffer_.end(), IsPinch);
    std::copy_if(taskBuffer_.begin(), taskBuffer_.end(), std::back_inserter(touchEvents_),
                 [=](const TouchEvent& e) { return !pinched || PassesPinch(e); });

    touch_ = last_.action == MotionEvent::ACTION_DOWN || last_.action == MotionEvent::ACTION_MOVE;
    // After any other action the lists are emptied, so InsertOns finds no area to send ON to.
    if (!touch_) ForgetTouchPoints();
}

void SurfaceBase::InsertOns(size_t from) {
    for (const TouchPoint& point : lastTouchList_) {
        // ON goes behind the first positive event after the cancels, or to the end if there is
        // none: ENTER, DOWN becomes ENTER, ON, DOWN.
        auto at = std::find_if(touchEvents_.begin() + static_cast<ptrdiff_t>(from), touchEvents_.end(),
                               [](const TouchEvent& e) { return e.IsPositive(); });
        if (at != touchEvents_.end()) ++at;
        const Ref<TouchComponent> area = FindArea(point.key);
        touchEvents_.insert(at, {TouchEvent::TYPE_ON, area ? area : point.component});
    }
}

void SurfaceBase::PlaceEvents() {
    const MotionEventRecord& motion = Latest();
    if (motion.IsEmpty()) return;
    const Point at = ToLocal(motion);
    const float seconds = motion.GetDeltaTime();
    for (TouchEvent& e : touchEvents_) {
        if (e.type == TouchEvent::TYPE_CANCEL) continue;
        e.x = at.X;
        e.y = at.Y;
        // Movement of 30 in half a second is a speed of 60; without elapsed time it is 0, which
        // avoids dividing by zero.
        e.speedX = seconds > 0 ? motion.GetDeltaX() / seconds : 0;
        e.speedY = seconds > 0 ? motion.GetDeltaY() / seconds : 0;
    }
}

// The latest hook of the top form, or null.
const SurfaceBase::Hook* SurfaceBase::FindHook() {
    // Expired hooks go first, because they lock to null and would match a null top form.
    std::erase_if(touchEventHooks_, [](const Hook& hook) {
        const auto form = hook.form_.lock();
        return !form || form->GetProcessMode() == FormManagerBase::MODE_FINISH;
    });
    const Ref<form::FormBase> top = FormManagerBase::Top();
    const auto found = std::find_if(touchEventHooks_.rbegin(), touchEventHooks_.rend(),
                                    [&](const Hook& hook) { return hook.form_.lock() == top.Shared(); });
    return found == touchEventHooks_.rend() ? nullptr : &*found;
}

// Handlers may do anything: pop forms, change hooks, look at the events that are left.
void SurfaceBase::Deliver() {
    const Hook* found = FindHook();
    // The hook is copied, since a handler may change the list that found points into. The next
    // line keeps its form alive until the last event is out.
    const Hook hook = found && !touchEvents_.empty() ? *found : Hook{};
    const auto keptAlive = hook.form_.lock();
    while (!touchEvents_.empty()) {
        // Taken off the queue before its handler runs, so the handler sees only the events still
        // to come, and the loop ends if it clears them.
        const TouchEvent e = std::move(touchEvents_.front());
        touchEvents_.erase(touchEvents_.begin());
        const TouchComponent& area = *e.component;
        if (area.Check(TouchOption::FLAG_CANCEL_TOUCH)) continue;
        // The area's own callback gets the event alone. Otherwise the form's hook is asked, and
        // the surface handles the event if there is no hook or it returns true.
        if (area.option && area.option->onTouchEvent) {
            // Copied, so that it survives if the handler resets the option while it runs.
            const auto callback = area.option->onTouchEvent;
            callback(e);
        } else if (!hook.method_ || hook.method_(e)) {
            IsScrollBg(area.id) ? OnScrollBg(e) : OnTouchEvent(e);
        }
    }
}

void SurfaceBase::CloseFrame() {
    if (!last_.IsEmpty()) last2_ = last_;
    start_.Clear();
    last_.Clear();
    taskBuffer_.clear();
    // The lock must be off before the replay, or Receive would add to delay_ while it is being
    // walked. With start_ cleared, the first motion replayed begins the next frame.
    lock_ = false;
    for (const MotionEventRecord& motion : delay_)
        Receive(motion);
    delay_.clear();

    // The place where a touch began is still known for one frame after its end, because its last events may
    // come then.
    const host::Input& input = host::Input::Current();
    if (std::exchange(delayEraseTouchDownComponentId_, false)) {
        touchDownComponentId_ = -1;
    } else if (touchDownComponentId_ != -1 && input.Touches().empty() && !input.Mouse(0)) {
        delayEraseTouchDownComponentId_ = true;
    }
}

}  // namespace tarnwick::velto::teskel::surface
