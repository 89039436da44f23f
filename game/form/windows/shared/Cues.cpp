#include "game/form/windows/shared/Cues.h"

#include "framework/util/VfUtil.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second) {
    for (const int32_t index : {0, 1}) {
        const auto column = velto::framework::util::VfUtil::GetDivisionArea(
            window.Box.Left + inset, window.Box.Right - inset, 0, index, 2);
        const bool isChosen = w.select_ == index;
        window.DrawCommand(index == 0 ? first : second, column.Center(), window.Footer.Y, 5, isChosen,
                           isChosen, GameView::VALUE_SELECT | index);
    }
}

void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text, int32_t color) {
    ui::Fukidashi::Show(g, x, y, height, text, color, velto::framework::world::objects::BalloonStyle::Normal,
                        0);
}

}  // namespace tarnwick::form
