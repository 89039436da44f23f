// The score sheet of a finished game, counted up line by line on two pages. Closing it enters the result
// among the player's records.

#include "game/data/facilities/ChipModel.h"
#include "game/form/windows/WindowKind.h"
#include "game/game/reports/Clearpoint.h"
#include "game/map/Building.h"

namespace tarnwick::form::final_score {
namespace {

using game::Clearpoint;

constexpr int32_t kLastPage = 1, kLineStep = 16;
constexpr int32_t kFigureColor = Graphics::GetColorOfRGB(0, 0, 60);

struct State {
    Ref<Clearpoint> sheet = New<Clearpoint>();
    // Runs on over both pages. Lines before it are complete, and Draw shows none beyond it.
    int32_t line = 0;  // that is being counted
};

// The line behind the last of the page, so the page's sum is at one less.
int32_t EndOfPage(const SubForm& w) {
    return Clearpoint::POINT_PAGE.at(w.page_);
}

void Prepare(SubForm&, State& state) {
    // The sheet must be filled before the first Update, which reads its steps and targets.
    state.sheet->Init();
}

// The back key also goes on, because the player must not leave before his score is stored.
bool GoesOn() {
    return Selects() || Soft::MODORU;
}

// Adds one step a frame until the target is reached or the player goes on. The last step may
// overshoot, so the exact value is put in at the end: 250 points in steps of 100 show 100, 200 and
// then 250. The caller makes sure that line lies on the present page.
void CountLine(State& state) {
    Clearpoint& sheet = *state.sheet;
    int64_t& shown = sheet.edEffectPoints_[state.line];
    shown += sheet.pointTable_[state.line].Count;
    if (!GoesOn() && shown < sheet.edPoints_[state.line]) return;
    shown = sheet.edPoints_[state.line++];
}

// Counting comes first, so a press during it completes just one line and cannot turn the page.
// After the turn EndOfPage lies further on, and the next frame counts again.
void Update(SubForm& w, State& state) {
    if (state.line < EndOfPage(w)) return CountLine(state);
    if (!GoesOn()) return;
    if (w.page_ == kLastPage) return w.Close();
    w.page_++;
}

void Finish(SubForm&, State& state) {
    state.sheet->Enter();
}

// The result is the top of the next.
int32_t DrawLine(Graphics& g, const WindowInfo& window, const Clearpoint& sheet, int32_t kind, int32_t y) {
    const auto& [name, value] = sheet.edItems_[kind];
    const int32_t x = window.Area.X;
    g.SetColor(kHeadingBlue);
    g.DrawString(name, x, y);
    g.DrawString(value, x + (SubForm::Jp() ? 54 : 80), y);
    // The points of an entry with two lines belong on its second, where the mood's name also goes.
    if (sheet.pointTable_[kind].Lines > 1) y += kLineStep;
    if (kind == Clearpoint::POINT_MOOD) {
        g.SetColor(sheet.bestMood_ ? kFigureColor : Graphics::GRAY);
        // There may be no best mood, in which case a grey notice stands in for its name.
        g.DrawText(sheet.bestMood_ ? sheet.bestMood_->Model().name_ : u"該当 無し", x + 12, y, 95,
                   Graphics::ANCHOR_DEFAULT);
    }
    g.DrawString(SubForm::LT(u"= + <0>P", AppData::CommaSeparate(sheet.edEffectPoints_[kind])),
                 window.Area.Right(), y, kFromRight, kFigureColor);
    return y + kLineStep;
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const Clearpoint& sheet = *state.sheet;
    const WindowInfo window = Window::Draw2(&g, u"クリアポイント", {.wider = 10, .taller = -8});
    g.DrawString(SubForm::LT(u"ｸﾘｱﾎﾟｲﾝﾄの計算") + (w.page_ == 0 ? u" A" : u" B"), kMiddle, window.Header.Y,
                 kAround, kInk);
    const int32_t first = w.page_ == 0 ? 0 : Clearpoint::POINT_PAGE[0], sum = EndOfPage(w) - 1;
    for (int32_t kind = first, y = window.Area.Y; kind <= state.line && kind < sum; kind++)
        y = DrawLine(g, window, sheet, kind, y);
    g.SetColor(kInk);
    if (state.line >= sum) {
        const auto& [name, value] = sheet.edItems_[sum];
        g.DrawString(name + u" " + value, 110, window.Footer.Y, kAround);
    }
    // The sum itself has been counted too, which is exactly when Update accepts a choice to go on.
    if (state.line > sum)
        w.DrawCommand(g, u"次へ", window.Box.Right, window.Footer.Y, kFromRight, true, 0, false);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>};

}  // namespace tarnwick::form::final_score
