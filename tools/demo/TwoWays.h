// Draws a sheet twice: above at once, and below collected in a bracket. The two agree but for soft edges.
#pragma once

#include "base/teskel/ui/draw/Graphics.h"
#include "host/loop/Application.h"

namespace tarnwick::demo {

class TwoWays : public host::Application {
public:
    static constexpr int32_t kWidth = 240, kHeight = 212;  // of the sheet, in drawing units

    using Sheet = void (*)(velto::teskel::ui::Graphics& g, float angle);  // which grows by a degree a frame
    explicit TwoWays(Sheet sheet) : sheet_(sheet) {}

private:
    void OnGui(host::GuiEvent event) override;

    const Sheet sheet_;
    float angle_ = 30;
};

}  // namespace tarnwick::demo
