// Pieces of paper that flutter down over the component's rectangle. They are only for show, so they don't use
// the game's random numbers.
#pragma once

#include "base/java/util/JRandom.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class ConfettiComponent : public ComponentBase {
public:
    struct Confetti {
        int32_t X, Y;
        int32_t Color;  // its frame
        int32_t Frame;  // where it is in its swing
        bool Flip;
    };

    explicit ConfettiComponent(String name);

    void AddConfetti(int32_t x, int32_t y);
    void MakeConfettis();  // a shower above the upper edge, thick at first and then thinner
    const std::vector<Confetti>& Pieces() const { return confettis_; }

    bool Fade = true;  // near the lower edge

protected:
    void OnUpdate() override;
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;

private:
    void Flutter(Confetti& piece);

    java::util::JRandom random_;
    std::vector<Confetti> confettis_;
};

}  // namespace tarnwick::velto::framework::component
