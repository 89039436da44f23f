// The short answer to a touch: the picture of what was pressed grows, fades and may slide away. A game's
// subclass draws further kinds. TouchEffectManager makes them and uses each object again.
#pragma once

#include <variant>

#include "base/TypeInfo.h"
#include "base/teskel/surface/SurfaceBase.h"

namespace tarnwick::velto::teskel::ui {
class Seb;
}

namespace tarnwick::velto::framework::surface {

class VfTouchEffect : public Object {
public:
    using Graphics = teskel::ui::Graphics;
    using SurfaceBase = teskel::surface::SurfaceBase;
    using TouchComponent = teskel::surface::TouchComponent;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr int32_t ID_BUTTON = 0;
    struct Picture {  // what ID_BUTTON shows
        Ref<teskel::ui::Seb> seb;
        int32_t frame;
        float scaleX, scaleY;
    };
    using Argument = std::variant<std::monostate, Picture, std::vector<int32_t>>;

    // It stands still until it is given a speed. The area may be null.
    void Init(SurfaceBase& surface, int32_t id, float x, float y, const TouchComponent* component,
              Argument arg = {});
    bool Frame();  // moves it; true once it is over
    virtual void Draw(Graphics& g);

    SurfaceBase* surface_ = nullptr;
    float x_ = 0, y_ = 0;    // units of the surface
    float vx_ = 0, vy_ = 0;  // a second
    float ax_ = 0, ay_ = 0;  // these brake, and never turn it back
    int64_t time_ = 0;       // of its start
    int64_t key_ = 0;        // of the area that was touched
    int32_t id_ = ID_BUTTON;
    Argument arg_;

private:
    int64_t lastFrameTime_ = 0;
};

}  // namespace tarnwick::velto::framework::surface
