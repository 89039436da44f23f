/*
 * Frames the hooks of the subclasses with the work that all objects share. Control damps Speed
 * before its hooks run; Update remembers the old state, moves by Speed, calls its hooks and then
 * carries the balloon along. Dispose only marks the object and tells the world, while Destroy has
 * the world remove it. Saving writes the common fields first and the subclass's own data after
 * them.
 */
#include "framework/world/objects/WorldObject.h"

#include <algorithm>
#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/component/WorldComponent.h"

namespace tarnwick::velto::framework::world::objects {

using teskel::util::Profiler;
using teskel::util::StreamUtil;

namespace {

bool IsFinite(const teskel::type::PointF& point) {
    return std::isfinite(point.X) && std::isfinite(point.Y) && std::isfinite(point.H);
}

// The name of the sample is put together here, apart from BeginSample, so that no string is built
// while the profiler is off.
bool BeginSampleOf(const WorldObject& object, const char16_t* phase) {
    Profiler::ReadySample();
    return Profiler::BeginSample(object.GetType()->SimpleName() + String(std::u16string_view(phase)));
}

}  // namespace

WorldObject::WorldObject(int32_t flags) : flag_(flags) {}
WorldObject::~WorldObject() = default;

const TypeInfo& WorldObject::Type() {
    static const TypeInfo type = TypeInfo::Class<WorldObject>(u"velto.framework.world.objects.WorldObject");
    return type;
}

String WorldObject::ToString() const {
    const String name = GetName();
    return name.IsNull() ? GetType()->FullName : u"[" + name + u"] " + GetType()->FullName;
}

// Called several times a frame for each object. Usually the profiler is off, so this is checked first.
bool WorldObject::BeginSample(const char16_t* phase) const {
    return Profiler::Enabled() && BeginSampleOf(*this, phase);
}

// ---- In its world

component::WorldComponent& WorldObject::GetWorld() const {
    if (!world_) ThrowNullReference();
    return *world_;
}

void WorldObject::Dispose() {
    // A second call does nothing, nor does one on an object that was loaded as disposed. OnDispose
    // still finds the object unmarked, with its world and balloon; the world hears of it last,
    // when the mark is set.
    if (isDisposed_) return;
    OnDispose();
    isDisposed_ = true;
    SetFukidashiObject(nullptr);
    if (world_) world_->OnObjectDisposed(*this);
}

void WorldObject::Destroy() {
    GetWorld().Remove(*this);
}

bool WorldObject::HidesFukidashiErrors() const {
    // Without DEBUG, ReplaceFukidashi logs a failed balloon and returns false; with it, the
    // exception goes on to the caller.
    return !common::cfg::Config::DEBUG;
}

// ---- Movement

bool WorldObject::Move(float x, float y, float step) {
    // This must come first: a NaN step would fail both comparisons below and make the position
    // NaN.
    if (std::isnan(step)) step = GetMoveSpeed();
    const PointF way(x - Position.X, y - Position.Y);
    const float distance = way.Length();
    // A distance of 0 counts as a jump too, which also keeps the division below from dividing by
    // 0. Jumps add nothing to moveDistance_.
    const bool jumps = step < 0 || distance <= 0;
    // Only the way really gone counts. From 10 away with a step of 4, three calls add 4, 4 and 2,
    // and the third returns true.
    if (!jumps) moveDistance_ += std::min(distance, step);
    if (jumps || distance <= step) {
        // The last step sets the target itself, so no rounding is left over and it can't
        // overshoot. H stays as it is.
        Position.Set(x, y, Position.H);
        return true;
    }
    Position.X += way.X / distance * step;
    Position.Y += way.Y / distance * step;
    return false;
}

// No comparison with an open side, which is NaN, comes true.
void WorldObject::KeepInsideBorder() {
    // Cuts the speed so that the edge of the box lands on the border: at 95 with a front of 4 and
    // a border at 100, a speed of 3 becomes 1. At 98 it becomes -2, which brings the object back
    // in. An object at rest isn't moved.
    const auto limit = [](float& speed, float at, float back, float front, float low, float high) {
        if (speed < 0 && speed + at + back < low) speed = low - at - back;
        if (speed > 0 && speed + at + front > high) speed = high - at - front;
    };
    // The caller must have checked world_.
    const auto& border = world_->GetBorder();
    limit(Speed.X, Position.X, boundingRect.X, boundingRect.Right(), border.left, border.right);
    limit(Speed.Y, Position.Y, boundingRect.Y, boundingRect.Bottom(), border.top, border.bottom);
}

void WorldObject::MoveBySpeed() {
    if (world_) KeepInsideBorder();
    if (Speed.X == 0 && Speed.Y == 0) return;
    // Taken after KeepInsideBorder, so it is the length of the speed as cut, and Move is asked to
    // cover the whole way in one step.
    const float step = Speed.Length();
    Move(Position.X + Speed.X, Position.Y + Speed.Y, step);
    // In addition to what Move counts: an object that drifts has that much less left to walk.
    moveDistance_ += step;
}

teskel::type::PointF WorldObject::GetScreenPosition() const {
    // H is taken off y, since up is towards smaller y. Naming the class calls exactly its own
    // version, without virtual dispatch.
    return GetWorld().WorldComponent::GetScreenPosition(Position.X, Position.Y - Position.H);
}

// ---- The phases

void WorldObject::Control() {
    const Profiler::Controller sample(BeginSample(u".Control"));
    // A friction of 0.25 turns a speed of 8 into 6; the default of 1 stops the object. As this
    // precedes the hooks, a speed they set isn't damped before the next Control.
    Speed *= 1 - GetFriction();
    PreControl();
    OnControl();
    PostControl();
}

void WorldObject::Update() {
    {
        const Profiler::Controller sample(BeginSample(u".PreUpdate"));
        // All of this must precede MoveBySpeed. LastPosition is then where the movement began, and
        // LastSpeed is the speed before the border cut it.
        moveDistance_ = 0;
        lastSpeed_ = Speed;
        lastPosition_ = Position;
        lastRotate_ = Rotate;
        MoveBySpeed();
        PreUpdate();
    }
    {
        const Profiler::Controller sample(BeginSample(u".OnUpdate"));
        OnUpdate();
    }
    const Profiler::Controller sample(BeginSample(u".PostUpdate"));
    PostUpdate();
    // Comes after all the hooks, so that the balloon also follows what they did to Position.
    CarryFukidashi();
    // An object can't come back from such a place, and a save with it couldn't be loaded.
    if (!IsFinite(Position) || !IsFinite(Speed)) Dispose();
}

void WorldObject::StaticRender(Graphics& g) {
    if (!visible_) return;
    // Set before the hook, so that what it draws gets this object's depth, by default its
    // Position.Y.
    g.SetDepth(GetDepth());
    OnStaticRender(g);
}

void WorldObject::DynamicRender(Graphics& g) {
    if (!visible_) return;
    const Profiler::Controller sample(BeginSample(u""));
    g.SetDepth(GetDepth());
    OnDynamicRender(g);
}

void WorldObject::Draw(Graphics& g) {
    if (!visible_) return;
    const Profiler::Controller sample(BeginSample(u""));
    OnDraw(g);
}

void WorldObject::SetVisible(bool visible) {
    // Only the change from visible to hidden ends the balloon; hiding a hidden object again leaves
    // it alone.
    if (visible_ && !visible) SetFukidashiObject(nullptr);
    visible_ = visible;
}

// ---- The record

namespace {

// A wrong position would spread to objects nearby, and to the next save. So it is refused here.
teskel::type::PointF ReadFinite(java::io::InputStream& stream) {
    // The exception leaves DeserializeLocal midway, so the fields after the bad one aren't read
    // and the object is only partly filled.
    const teskel::type::PointF point = StreamUtil::ReadPointF(stream);
    if (!IsFinite(point)) throw IOException(u"damaged world data: a place that is no number");
    return point;
}

}  // namespace

void WorldObject::Serialize(OutputStream& stream) const {
    SerializeLocal(stream);
    // The subclass writes into a buffer first, because the length of its block has to stand before
    // the data.
    java::io::ByteArrayOutputStream own;
    OnSerialize(own);
    StreamUtil::WriteBlock(stream, own.View());
}

void WorldObject::Deserialize(InputStream& stream) {
    DeserializeLocal(stream);
    // The hook gets a stream over its own block alone. If it reads less than was written, the
    // outer stream still stands at the next record.
    java::io::ByteArrayInputStream own(StreamUtil::Read(stream, StreamUtil::ReadCount(stream, 1)));
    OnDeserialize(own);
}

// DeserializeLocal must read the same fields in the same order and widths. The visibility, the
// distance moved and the balloon aren't written, so a load doesn't restore them.
void WorldObject::SerializeLocal(OutputStream& stream) const {
    StreamUtil::WriteLong(stream, id_);
    StreamUtil::WritePointF(stream, Position);
    StreamUtil::WritePointF(stream, Speed);
    StreamUtil::WriteFloat(stream, Rotate);
    StreamUtil::WritePointF(stream, lastPosition_);
    StreamUtil::WritePointF(stream, lastSpeed_);
    StreamUtil::WriteFloat(stream, lastRotate_);
    StreamUtil::WritePointF(stream, Scale);
    StreamUtil::WriteInt(stream, flag_);
    StreamUtil::WriteBoolean(stream, isDisposed_);
    WriteShapes(stream);
    StreamUtil::WriteRectF(stream, boundingRect);
}

void WorldObject::DeserializeLocal(InputStream& stream) {
    id_ = StreamUtil::ReadLong(stream);
    Position = ReadFinite(stream);
    Speed = ReadFinite(stream);
    Rotate = StreamUtil::ReadFloat(stream);
    lastPosition_ = ReadFinite(stream);
    lastSpeed_ = ReadFinite(stream);
    lastRotate_ = StreamUtil::ReadFloat(stream);
    Scale = StreamUtil::ReadPointF(stream);
    // An object that was in a save is also in the next one.
    flag_ = StreamUtil::ReadInt(stream) | Flags::Serialize;
    // Read straight into the field, without Dispose, so neither OnDispose nor the world is called
    // for an object saved as disposed.
    isDisposed_ = StreamUtil::ReadBoolean(stream);
    ReadShapes(stream);
    boundingRect = StreamUtil::ReadRectF(stream);
}

}  // namespace tarnwick::velto::framework::world::objects
