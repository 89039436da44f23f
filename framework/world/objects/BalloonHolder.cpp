/*
 * The setters hand ReplaceFukidashi a lambda that makes the balloon; it checks the priority, ends
 * the old balloon, adds the new one to the world and places it. The holder keeps only a reference
 * and an offset. Whether a balloon is shown is read from its disposed mark, so one that ran out by
 * itself counts as none.
 */
#include "framework/world/objects/BalloonHolder.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/ui/VfFukidashi.h"
#include "framework/world/objects/BalloonObject.h"

namespace tarnwick::velto::framework::world::objects {

using component::WorldComponent;
using teskel::type::Point;
using ui::VfFukidashi;

namespace {

constexpr int32_t kNoEntry = -1;

int32_t PriorityOf(int32_t id) {
    return id == kNoEntry ? 0 : VfFukidashi::Get(id).Priority;
}

}  // namespace

template <class Add>
bool BalloonHolder::ReplaceFukidashi(const Point& offset, int32_t id, const Add& add) {
    try {
        // A refusal comes before anything is touched, so the balloon on show stays. Past this
        // point the old one is ended, even if making the new one then fails.
        if (IgnoresFukidashi() || !CheckFukidashiPriority(PriorityOf(id))) return false;
        SetFukidashiObject(nullptr);
        CheckFukidashiError();
        fukidashi_ = add(*FukidashiWorld());
        fukidashi_->balloonId_ = id;
        fukidashiOffset_ = offset;
        PlaceFukidashi();
        return true;
    } catch (const std::exception& error) {
        if (!HidesFukidashiErrors()) throw;
        teskel::util::Log::Survived(u"a balloon", error);
        // Merely forgotten, a balloon without an end would hang in the air for good.
        SetFukidashiObject(nullptr);
        return false;
    }
}

bool BalloonHolder::SetFukidashi(const Point& offset, const String& text, int32_t length, int32_t delay,
                                 int32_t color, BalloonStyle style, const Value& arg) {
    return ReplaceFukidashi(offset, kNoEntry, [&](WorldComponent& world) {
        return VfFukidashi::Add(world, text, length, delay, color, style, arg);
    });
}

bool BalloonHolder::SetFukidashi(const Point& offset, const Ref<teskel::ui::Seb>& seb, int32_t frame,
                                 int32_t length, int32_t delay, BalloonStyle style, const Value& arg) {
    return ReplaceFukidashi(offset, kNoEntry, [&](WorldComponent& world) {
        return VfFukidashi::Add(world, seb, frame, length, delay, style, arg);
    });
}

bool BalloonHolder::SetFukidashi(const Point& offset, int32_t id, int32_t length, int32_t delay,
                                 const Value& arg) {
    // Taking away asks neither IgnoresFukidashi nor the priority, and answers true even if nothing
    // was shown.
    if (id == kNoEntry) {
        SetFukidashiObject(nullptr);
        return true;
    }
    return ReplaceFukidashi(
        offset, id, [&](WorldComponent& world) { return VfFukidashi::Add(world, id, length, delay, arg); });
}

bool BalloonHolder::ShowsFukidashi() const {
    return fukidashi_ && !fukidashi_->IsDisposed();
}

bool BalloonHolder::CheckFukidashiPriority(int32_t priority) const {
    // A tie lets the new one through: a text (0) replaces a text (0), but not an entry with
    // priority 2.
    return !ShowsFukidashi() || priority >= PriorityOf(fukidashi_->balloonId_);
}

void BalloonHolder::CheckFukidashiError() const {
    if (!FukidashiWorld()) throw InvalidOperationException(u"ワールド空間へ出現前にフキダシが設定されました");
}

int32_t BalloonHolder::GetFukidashiId() const {
    if (!ShowsFukidashi()) return -1;
    // A balloon without an entry holds -1 itself, which as an answer already means no balloon.
    return fukidashi_->balloonId_ == kNoEntry ? -2 : fukidashi_->balloonId_;
}

Ref<BalloonObject> BalloonHolder::FukidashiObject() {
    if (!ShowsFukidashi()) fukidashi_ = nullptr;
    return fukidashi_;
}

void BalloonHolder::SetFukidashiObject(const Ref<BalloonObject>& balloon) {
    // A new balloon given here doesn't dispose of the former one, so ReplaceFukidashi passes null
    // first.
    if (!balloon && fukidashi_) fukidashi_->Dispose();
    fukidashi_ = balloon;
}

void BalloonHolder::PlaceFukidashi() {
    // FukidashiObject drops an ended balloon first. The place is computed afresh from the holder,
    // so offsets don't add up.
    if (FukidashiObject()) fukidashi_->Position = GetFukidashiPosition() + fukidashiOffset_;
}

}  // namespace tarnwick::velto::framework::world::objects
