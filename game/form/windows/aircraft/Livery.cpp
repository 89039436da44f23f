// The paint of a new aircraft of the model planeData_, for which chara_ asks. The result is 0 once one is
// chosen.
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::livery {
namespace {

using namespace travel;
using data::Character;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Dir;

struct State {
    Ints colors;  // one on each page
};

bool IsForPurchase(const SubForm& w) {
    return w.arg1_ == SubForm::kPaintForPurchase;
}

void Prepare(SubForm& w, State& state) {
    // A purchase replaces whatever chara_ the opener has set. Otherwise the opener's choice
    // stands, and the next line fills in for none, so DrawQuestion can rely on chara_ being set.
    if (IsForPurchase(w)) w.chara_ = &Character::Get(Character::ID_PUMPKIN);
    if (!w.chara_) w.chara_ = &Character::Get(Character::ID_MOCHIPON);
    state.colors = Array<int32_t>::Of(AirplaneData::MAINCOLORS);
    const int32_t ours = AirlineData::My().GetColor(-1);
    // The company's colour is in place for the delivery before the player chooses. It remains so
    // if he leaves without a choice.
    S::SetDeliveryPlaneColor(ours);
    // EntryAt serves only as a check of the range here: the colour's number is taken as the page
    // if there is such a page, and otherwise the first page is shown.
    w.page_ = EntryAt(state.colors, ours) ? ours : 0;
}

void Update(SubForm& w, State& state) {
    const int32_t colors = state.colors.Length();
    // The number of colours is added before the remainder is taken, so that the page can't become
    // negative. With 8 colours, page 0 leads to (0 + 8 - 1) % 8 = 7, and page 7 leads back to 0 on
    // the other side.
    if (w.canvas_().CheckKeyPulse(Canvas::KEY_LEFT)) w.page_ = (w.page_ + colors - 1) % colors;
    if (w.canvas_().CheckKeyPulse(Canvas::KEY_RIGHT)) w.page_ = (w.page_ + 1) % colors;
    if (Selects()) {
        const int32_t color = state.colors[w.page_];
        // The colour is stored before the window closes, because the shop's callback buys the
        // aircraft on the strength of the result. The model remembers its own last colour, apart
        // from the last one chosen for any model.
        w.planeData_->lastColor_ = color;
        S::SetLastAirplaneColor(color);
        S::SetDeliveryPlaneColor(color);
        w.Close(0);
    } else if (Soft::MODORU) {
        // Leaving stores no colour and gives no result of its own, so the shop can tell it from
        // the 0 above.
        w.Close();
    }
}

void DrawQuestion(const SubForm& w, Graphics& g, const WindowInfo& window) {
    ui::AppDraw::DrawResident(g, window.Box.Left + 10, window.Header.Y + 13, R::Resident::BUSTUP, 1,
                              *w.chara_);
    const auto small = pushed::FontSize(g, kRowFont);
    g.SetColor(kHeadingBlue);
    ui::Fukidashi::ShowSideFukidashi(g, window.Box.Left + 24, window.Header.Y - 1, window.Box.Width() - 34,
                                     w.LT(u"機体のカラーを選んでください"));
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    constexpr int32_t kCommand = 1;
    const WindowInfo window =
        Window::Draw2(&g, w.planeData_->GetModelAndName(), {.wider = -20, .taller = -32});
    const int32_t top = window.Box.Top, color = state.colors[w.page_];
    DrawQuestion(w, g, window);
    {
        // The aircraft stands 55 below the top of the box, and 2 of that stay free, hence a height
        // of 53. The block ends the shrinking before the arrows and the text are drawn.
        const auto fitted = ShrinkToFit(g, *w.planeData_, 53, 50);
        DrawAircraft(g, *w.planeData_, color, kMiddle + 5, top + 55, Shadow::With,
                     PropellerFrame(velto::teskel::ui::IApplication::TotalFrames()));
    }
    GameView::DrawArrow(g, kMiddle - 55, top + 40, Dir::LEFT, GameView::VALUE_SELECT, true,
                        kFromRight | Graphics::ANCHOR_MIDDLE);
    GameView::DrawArrow(g, kMiddle + 55, top + 40, Dir::RIGHT, GameView::VALUE_SELECT, true,
                        kFromLeft | Graphics::ANCHOR_MIDDLE);
    g.SetColor(kInk);
    // The name is looked up by the colour's number, not by the page.
    g.DrawString(AirplaneData::COLORNAMES.at(color), kMiddle, top + 80, kAround);
    const bool isActive = w.select_ == kCommand;
    // Only the label depends on the purpose. Confirming does the same in both cases, and any
    // purchase is left to the opener.
    window.DrawCommand(w.LT(IsForPurchase(w) ? String(u"購入する") : u"決定"), kMiddle, window.Footer.Y, 10,
                       isActive, isActive, w.Tv(GameView::VALUE_SELECT, kCommand),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT));
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace tarnwick::form::livery
