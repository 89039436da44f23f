/*
 * Draws what the scenes share: a pair of commands, a balloon and a moving sea. Nothing is
 * remembered between calls: the highlighted command follows from the window's select_, and the
 * position of the sea from the time passed in.
 */
#include "game/form/windows/shared/Cues.h"

#include "framework/util/VfUtil.h"
#include "game/map/GameMap.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second) {
    for (const int32_t index : {0, 1}) {
        const auto column = velto::framework::util::VfUtil::GetDivisionArea(
            window.Box.Left + inset, window.Box.Right - inset, 0, index, 2);
        const bool isChosen = w.select_ == index;
        // The touch value carries the same index that is compared with select_, so a tap and the
        // keys mean the same command.
        window.DrawCommand(index == 0 ? first : second, column.Center(), window.Footer.Y, 5, isChosen,
                           isChosen, GameView::VALUE_SELECT | index);
    }
}

void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text, int32_t color) {
    ui::Fukidashi::Show(g, x, y, height, text, color, velto::framework::world::objects::BalloonStyle::Normal,
                        0);
}

void DrawSea(Graphics& g, const velto::teskel::type::Rect& view, int32_t time) {
    // The drift starts again at 0 after each stepY. Tiles move 2 left for each 1 up, so the jump
    // back can't be seen if STEP_X is twice STEP_Y.
    const int32_t stepX = map::GameMap::STEP_X, stepY = map::GameMap::STEP_Y, drift = 3 * time % stepY;
    // Odd rows are shifted by stepX to fill the gaps of the even ones. Rows and columns begin
    // outside the view and run past its far edges, because the drift pulls them up and to the
    // left.
    for (int32_t row = -2; row * stepY < view.Height + stepY; row++)
        for (int32_t x = row % 2 == 0 ? -2 * stepX : -stepX; x < view.Width + stepX; x += 2 * stepX)
            R::Chip::Sea()->Draw(g, view.X + x - 2 * drift, view.Y + row * stepY - drift, 0, -1);
}

}  // namespace tarnwick::form
