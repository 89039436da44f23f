#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"

namespace tarnwick::R::Framework {

using velto::teskel::type::Dir;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::IApplication;

void Component::DrawFinger(Graphics& g, int32_t x, int32_t y, int32_t dir) {
    const int32_t offset = 2 * (IApplication::TotalFrames() / 3 % 2);
    const auto step = Dir::GetCellOffset(dir);
    Finger()->Draw(g, static_cast<float>(x + step.Xi * offset), static_cast<float>(y + step.Yi * offset), dir,
                   -1);
}

void System::DrawArrow(Graphics& g, float cx, float cy, int32_t dir, bool animation) {
    constexpr int32_t kFrames[] = {4, 2, 5, 0};  // up, right, down, left
    int32_t frame = 0;
    if (dir >= 0 && dir < Dir::END) {
        const int32_t outwards = animation ? IApplication::TotalFrames() / 5 % 4 : 0;
        const auto step = Dir::GetCellOffset(dir);
        cx += static_cast<float>(step.Xi * outwards);
        cy += static_cast<float>(step.Yi * outwards);
        frame = kFrames[dir];
    }
    Arrow()->DrawAnchor(g, cx, cy, frame, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

}  // namespace tarnwick::R::Framework
