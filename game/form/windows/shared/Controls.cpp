// What lists and labels do alike in all windows.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "game/form/windows/WindowKind.h"
#include "game/surface/GamePad.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {

using surface::GamePad;
using velto::teskel::surface::TouchOption;

void SubForm::ScrollControl(int32_t count, int32_t rows) {
    if (count < 1) return;
    const int32_t step = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    if (step != 0) {
        // After LeaveRow select_ is the complement of the row that was chosen. From there, the down key goes
        // back to that row.
        const int32_t from = select_ >= 0 ? select_ : step > 0 ? ~select_ - 1 : ~select_;
        // Adding count lets the choice go round at both ends. With select_ at -3, which stands for
        // row 2, the down key gives 1 + 1 = 2 and the up key 2 - 1 = 1.
        select_ = (from + step + count) % count;
    }
    ScrollUpdate(count, rows);
}

void SubForm::ScrollUpdate(int32_t count, int32_t rows, int32_t row) {
    // A row below 0 means that none is chosen, as after LeaveRow; the list then stays where it is.
    if (count < 1 || row < 0) return;
    // Scrolls no further than needed to show the row. With 5 rows in sight, row 7 moves a scroll
    // of 0 to 3, and row 2 moves a scroll of 4 back to 2.
    scrollValue_ = std::min(std::max(scrollValue_, row - rows + 1), row);
    // Leaves no blank lines at the end when the list has become shorter. A negative scroll is
    // kept, and RowsInSight reads it as 0.
    if (scrollValue_ > 0) scrollValue_ = std::min(scrollValue_, std::max(count - rows, 0));
}

void SubForm::ScrollControlLR(int32_t count, int32_t rows, int32_t& select, int32_t& scroll) {
    if (!velto::common::cfg::Config::IsPS4() || count < 1) return;
    const int32_t pages = StepOf(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    if (pages == 0) return;
    // Jumps to the first row of the next or previous page and stops at the ends instead of going
    // round. With 12 entries and 5 rows, a step right from 5 selects 10, and the scroll becomes
    // min(10, 7) = 7.
    select = std::clamp((Div(select, rows) + pages) * rows, 0, count - 1);
    scroll = std::max(std::min(select, count - rows), 0);
}

void SubForm::DrawScroll(Graphics& g, const WindowInfo& window, int32_t count, int32_t rows, int32_t expand,
                         int32_t selectType) {
    constexpr int32_t kWidth = 3;
    // The bar stands 2 to the right of the box and 1 inside its upper and lower edges; `expand`
    // moves only its lower end.
    const float x = window.Box.Right + 2, y = window.Box.Top + 1, height = window.Box.Height() - 2 + expand;
    GameView::AddTouch(&g, GameView::ID_VSCROLLBAR, x, y, kWidth, height, GameView::VALUE_SCROLL,
                       TouchOption::Create(Ints::Of({count, rows, selectType})));
    GameView::AddTouch(&g, GameView::ID_SCROLLBG, x, y, kWidth, height, 0);
}

std::array<int32_t, 4> SubForm::DrawCommand(Graphics& g, const String& text, float x, float y, int32_t anchor,
                                            bool active, int32_t margin, bool cursor) const {
    return ui::AppDraw::DrawCommand(g, text, x, y, anchor, active, margin, cursor, *this, loopCounter_);
}

velto::teskel::type::Size SubForm::GetBuildTable() {
    if (GamePad::GetInstance()->IsOverlapStyle()) return {3, 3};
    return {2, 4};
}

void SubForm::BeginWindow(Graphics& g) const {
    if (pad_->IsOverlapStyle()) return view_->BeginWindow(g, 240, 270);
    view_->BeginWindow(g);
}

void SubForm::EndWindow() const {
    view_->EndWindow();
}

}  // namespace tarnwick::form
