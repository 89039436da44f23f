/*
 * Counts a delay down, then counts frames and draws the sprite picture that belongs to the count,
 * until the pictures run out and the effect disposes itself. Updates change Delay, Frame and
 * Position; rendering only reads them. A tracked object supplies the position once the delay is
 * over.
 */
#include "framework/effect/Effect.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::effect {

Effect::Effect(Ref<map::VfMap> map)
    : WorldObject(Flags::Draw | Flags::Update | Flags::Render), Map(std::move(map)) {}

Ref<Effect> Effect::Make(const Ref<map::VfMap>& map, const PointF& pos, const Ref<teskel::ui::Seb>& seb,
                         int32_t wait, int32_t delay) {
    const auto effect = New<Effect>(map);
    effect->Position = pos;
    effect->Seb = seb;
    effect->Wait = wait;
    effect->Delay = delay;
    return map->GetWorld().Add(effect);
}

const TypeInfo& Effect::Type() {
    static const TypeInfo type =
        TypeInfo::Class<Effect>(u"velto.framework.effect.Effect", &WorldObject::Type());
    return type;
}

void Effect::SetTracking(const Ref<WorldObject>& obj, const PointF& offset) {
    TrackObject = obj;
    TrackOffset = offset;
    Position = obj->Position + offset;
}

void Effect::OnUpdate() {
    // With a Delay of 3, two updates return here and the third goes on, so Frame becomes 1 in it.
    // A Delay of 1 therefore begins as early as 0.
    if (Delay > 0 && --Delay > 0) return;
    if (TrackObject) {
        if (TrackObject->IsDisposed()) return Dispose();
        Position = TrackObject->Position + TrackOffset;
    }
    Frame++;
    // With a Wait of 1 and four pictures, SebFrame reaches 4 when Frame is 8, and the eighth
    // counted update ends the effect.
    if (Seb && SebFrame() >= Seb->Length()) Dispose();
}

// Just in front of whatever stands at the same place.
float Effect::GetDepth() const {
    return (Map ? Map->GetDepthPosition(Position) : Position.Y) + 1;
}

void Effect::OnDynamicRender(Graphics& g) {
    if (!Seb || Delay > 0) return;
    g.SetDepth(GetDepth());
    Seb->Draw(g, Position.X, Position.Y - Position.H, std::min(SebFrame(), Seb->Length() - 1), -1);
}

void Effect::Draw2D(Graphics& g) {
    if (!Visible()) return;
    const teskel::util::Profiler::Controller sample(BeginSample(u""));
    OnDraw2D(g);
}

}  // namespace tarnwick::velto::framework::effect
