/*
 * Shows the visible part of a list and reads the window's scrollValue_ and select_ to do so.
 * DrawRows runs the whole sequence: the scroll bar, then for each row its band and touch area, the
 * caller's contents, and the finger on top. Windows with a layout of their own can call the same
 * steps one by one. The functions at the end change the window's state instead of drawing.
 */
#include "game/form/windows/shared/Rows.h"

namespace tarnwick::form {

using velto::teskel::surface::TouchOption;

void DrawRows(const SubForm& w, Graphics& g, const WindowInfo& window, const RowStyle& style, int32_t count,
              const std::function<void(const Row&)>& draw) {
    SubForm::DrawScroll(g, window, count, style.rows, 0, GameView::VALUE_SELECT);
    for (const Row& row : RowsInSight(w, window, style, count)) {
        BeginRow(g, window, style, row);
        draw(row);
        DrawFinger(w, g, window, style, row);
    }
}

std::vector<Row> RowsInSight(const SubForm& w, const WindowInfo& window, const RowStyle& style,
                             int32_t count) {
    const int32_t first = std::max(w.scrollValue_, 0);
    // A style with its own band, or one that keeps its ink, shows the chosen row in the normal
    // text colour.
    const int32_t chosenInk = style.band || style.keepsInk ? kInk : Window::SelectTextColor();
    std::vector<Row> rows;
    // A short rest gives fewer rows: with a scroll of 3, 5 rows and 7 entries, min(5, 4) = 4 rows
    // are returned. A scroll past the end gives none.
    for (int32_t line = 0; line < std::min(style.rows, count - first); line++) {
        // After LeaveRow select_ is negative and matches no index, so no row has a band or a
        // finger.
        const bool isChosen = first + line == w.select_;
        rows.push_back({first + line, window.Box.Top + style.top + line * style.step, isChosen,
                        isChosen ? chosenInk : kInk});
    }
    return rows;
}

void BeginRow(Graphics& g, const WindowInfo& window, const RowStyle& style, const Row& row,
              WindowInfo::Option option) {
    const int32_t x = window.Box.Left + style.left, width = window.Box.Width() - style.left - style.right;
    if (row.isChosen)
        g.FillRect(x, row.y, width, style.height, style.band.value_or(Window::SelectBackColor()));
    // An option from the caller takes precedence over the one that the style would add.
    if (!option && style.takesTwoTaps) option = TouchOption::Create(TouchOption::FLAG_MARKER);
    GameView::AddTouch(&g, GameView::ID_SLIST, x, row.y, width, style.height,
                       GameView::VALUE_SELECT | row.index, option);
    // Set last, so that the caller's contents begin in the ink of this row.
    g.SetColor(row.ink);
}

void DrawFinger(const SubForm& w, Graphics& g, const WindowInfo& window, const RowStyle& style,
                const Row& row) {
    constexpr int32_t kBeforeBand = 9;
    // The finger is hidden under another form only if the style asks for it; the band stays.
    if (!row.isChosen || (style.hidesFinger && !AppData::IsTopForm(w))) return;
    R::Com::FingerR()->Draw(g, window.Box.Left + style.left - kBeforeBand, row.y + style.height / 2);
}

void ScrollWithArrows(SubForm& w, int32_t count, int32_t rows) {
    const int32_t step = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    // Moves the list without a selection and stops at both ends. max comes last because count -
    // rows is negative for a short list, which then stays at 0.
    w.scrollValue_ = std::max(std::min(w.scrollValue_ + step, count - rows), 0);
}

void LeaveRow(SubForm& w) {
    // Row 2 becomes -3, and a second call leaves it at -3, because the smaller of the two is kept.
    // The number of the row isn't lost: ScrollControl gets it back with ~.
    w.select_ = std::min(w.select_, ~w.select_);
}

void SpeakOver(SubForm& w, int32_t event) {
    // The row is left before the event starts, so the window shows no chosen row while the event
    // runs.
    LeaveRow(w);
    AppData::ExecEvent(event);
}

void SpeakOverOnce(SubForm& w, int32_t event) {
    // If the event has already happened, the row stays chosen too.
    if (!AppData::CheckAlreadyEvent(event)) SpeakOver(w, event);
}

}  // namespace tarnwick::form
