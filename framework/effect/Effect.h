// An animation at a point of a world that plays once and disappears: smoke, sparks, a rising coin. It may
// wait before it begins, and move with another object. Effects aren't saved.
#pragma once

#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework {

namespace map {
class VfMap;
}

namespace effect {

class Effect : public world::objects::WorldObject {
public:
    explicit Effect(Ref<map::VfMap> map = nullptr);
    // It is added to the map's world.
    static Ref<Effect> Make(const Ref<map::VfMap>& map, const PointF& pos, const Ref<teskel::ui::Seb>& seb,
                            int32_t wait, int32_t delay);

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    Ref<map::VfMap> Map;       // tells the depth; may be null
    Ref<teskel::ui::Seb> Seb;  // without one, a subclass must end the effect
    int32_t Wait = 0;          // how many frames more than one each picture is shown
    int32_t Delay = 0;
    int32_t Frame = 0;      // since the delay ended
    Array<int64_t> Option;  // a subclass's own
    Ref<WorldObject> TrackObject;
    PointF TrackOffset;

    void SetTracking(const Ref<WorldObject>& obj, const PointF& offset);  // it ends with the object
    float GetDepth() const override;
    void Draw2D(Graphics& g);

protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;
    virtual void OnDraw2D(Graphics&) {}  // over the whole world, in the units of the screen
    void ReleaseLinks() override { TrackObject = nullptr; }

    int32_t SebFrame() const { return Frame / std::max(Wait + 1, 1); }
};

}  // namespace effect
}  // namespace tarnwick::velto::framework
