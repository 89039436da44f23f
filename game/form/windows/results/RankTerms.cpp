// What the next rank (rankup_) takes, and how far the airport is. select_ is a term, which is explained when
// it is chosen, or behind the last the command to apply.
#include <algorithm>

#include "game/S.h"
#include "game/data/story/RankupData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/ui/AppDraw.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::rank_terms {
namespace {

using data::RankupData;
using Term = Array<int32_t>;  // its kind, then its values
using velto::teskel::type::Rect;

constexpr int32_t kRowStep = 32;

// The terms take the rows from 0, so their number is also the row of the command: three terms put
// it in row 3.
int32_t ApplyRow(const SubForm& w) {
    return w.rankup_->terms_.Length();
}

bool MayApply(const SubForm& w) {
    return w.rankup_->state_ == RankupData::STATE_OK;
}

String ValueText(const Term& term, int64_t value) {
    return term[0] == RankupData::TERMID_MONEY ? SubForm::YEN(value) : String::Of(value);
}

// Joins the values with tabs, the form in which the texts take their arguments. It starts at 1
// because place 0 holds the kind, so 30 and 5 become "30", tab, "5", and a term without values
// gives an empty text.
String ArgumentsOf(const Term& term) {
    String arguments = u"";
    for (int32_t i = 1; i < term.Length(); i++)
        arguments = arguments + (i > 1 ? String(u"\t") : u"") + ValueText(term, term[i]);
    return arguments;
}

// The content may have fewer ranks than when the airport got its own.
RankupData& Reached() {
    // The entry numbered S::Rank() is the next rank, so the present one is a place lower. With
    // rank 10 and entries only up to 7 the search goes 9, 8, 7. It stops at 0, which has to exist.
    int32_t id = S::Rank() - 1;
    while (id > 0 && !RankupData::Find(id))
        id--;
    return RankupData::Get(id);
}

void Prepare(SubForm& w) {
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_RANKUP);
    // At the highest rank there is no next entry, so the window shows the terms of the one reached
    // and leaves them as they are.
    w.rankup_ = &(AppData::IsRankMax() ? Reached() : RankupData::Get(S::Rank()));
    if (AppData::IsRankMax()) return;
    // Must come before MayApply, which reads the state this leaves behind.
    w.rankup_->Update();
    // If everything is met the cursor starts on the command, so a single choice applies.
    if (MayApply(w)) w.select_ = ApplyRow(w);
}

void Apply(SubForm& w) {
    if (!MayApply(w)) return Refuse(SubForm::LT(u"条件を達成していません"));
    const auto celebration = New<SubForm>(SubForm::TYPE_RANKUP);
    // The celebration draws its number, name and prizes from this and calls Reach on it when it
    // closes, so it has to be set before the new window takes over.
    celebration->rankup_ = w.rankup_;
    w.GiveWayTo(celebration);
}

void Update(SubForm& w) {
    if (Soft::MODORU) return w.Close();
    // The list is only for reading now, and nothing but the back key has an effect.
    if (AppData::IsRankMax()) return;
    w.ScrollControl(ApplyRow(w) + 1, ApplyRow(w) + 1);
    if (!Selects()) return;
    // Has to be tested before the terms are read, because this row lies one behind the last of
    // them.
    if (w.select_ == ApplyRow(w)) return Apply(w);
    const Term& term = w.rankup_->terms_[w.select_];
    AppData::ExecEvent(RankupData::TERMHINT.at(term[0]), ArgumentsOf(term));
}

// A frame with a strip 30 high cut from a larger picture. The rank number comes from S::Rank() and
// the name from Reached, so both tell of the present rank and not of the one applied for.
void DrawPresentRank(Graphics& g, const WindowInfo& window) {
    constexpr int32_t kAbove = Graphics::ANCHOR_BOTTOM;
    const int32_t x = window.Box.Center(), top = window.Box.Top, width = R::Event::Bg()->GetBRect(0).Width;
    g.DrawRect2(x - width / 2 - 1, top + 6, width + 2, 32, kInk);
    const auto plate = pushed::Clip(g, window.Box.Left, top + 7, window.Box.Width(), 30);
    R::Event::Bg()->DrawAnchor(g, x, top + 72, 0, kAround | kAbove);
    // A dark plate, because the letters are white.
    g.FillRect(x - width / 2, top + 7, width, 30, Graphics::GetColorOfRGB(20, 40, 90, 140));
    R::Game::RankStr()->DrawAnchor(g, x + 10, top + 20, 0, kFromRight | kAbove);
    R::Com::NumColor()->DrawAnchor(g, x + 14, top + 20, S::Rank(), kAbove);
    g.SetColor(Graphics::WHITE);
    g.DrawStringBold(Reached().name_, x, top + 22, kInk, kAround);
}

// Whether a term is met is taken from termsComplete_ and not worked out from the numbers. A met
// term shows a full gauge whatever its value is.
void DrawProgress(Graphics& g, const RankupData& rank, int32_t index, int32_t right, int32_t y) {
    const Term& term = rank.terms_[index];
    const bool isMet = rank.termsComplete_[index];
    const auto [value, target] = rank.GetProgress(index);
    String text = ValueText(term, value);
    // Money stands without its target, unlike the other kinds, which read like "12/20".
    if (term[0] != RankupData::TERMID_MONEY) text = text + u"/" + String::Of(target);
    const auto font = pushed::FontSize(g, 8);
    g.DrawString(isMet ? u"達成" : text, right - 3, y, kFromRight, isMet ? Graphics::BLUE : Graphics::GRAY);
    const auto flat = pushed::Transform(g, velto::teskel::ui::Matrix::Scale(1, 0.67f, 0, 0));
    // Keeps the gauge within its frame: a value of 30 for a target of 20 would otherwise fill 150
    // percent.
    ui::AppDraw::DrawGauge(g, right - 155, y, 100, isMet ? 100 : std::clamp(Percent(value, target), 0, 100),
                           isMet);
}

void DrawTerm(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t index) {
    const Term& term = w.rankup_->terms_[index];
    // Cards are 31 high in steps of 32, which leaves a gap of one.
    const Rect row(window.Box.Left + 5, window.Box.Top + 44 + kRowStep * index, window.Box.Width() - 10, 31);
    DrawCard(g, row.X, row.Y, row.Width, row.Height);
    const auto font = pushed::FontSize(g, kRowFont);
    g.SetColor(kInk);
    g.DrawText(
        String::Of(index + 1) + u". " + SubForm::LT(RankupData::TERMTEXT.at(term[0]), ArgumentsOf(term)),
        row.X + 8, row.Y + 5, row.Width - 14, Graphics::ANCHOR_DEFAULT);
    DrawProgress(g, *w.rankup_, index, window.Area.Right(), row.Y + 19);
    // Matches Update, which takes no choice at the highest rank, so neither cursor nor touch area
    // is offered.
    if (AppData::IsRankMax()) return;
    if (index == w.select_) R::Com::FingerR()->Draw(g, row.X - 3, row.Y + row.Height / 2);
    GameView::AddTouch(&g, GameView::ID_DLGSEL, row.X, row.Y, row.Width, row.Height,
                       GameView::VALUE_SELECT | index);
}

void Draw(const SubForm& w, Graphics& g) {
    constexpr int32_t kUsualTerms = 3;
    // The window has room for three terms and grows by a row for each further one: five make it 64
    // taller.
    const int32_t taller = kRowStep * std::max(ApplyRow(w) - kUsualTerms, 0);
    const WindowInfo window =
        Window::Draw2(&g, u"ランクアップ", {.wider = -10, .taller = taller - 6, .header = -1});
    DrawPresentRank(g, window);
    for (int32_t index = 0; index < ApplyRow(w); index++)
        DrawTerm(w, g, window, index);
    if (AppData::IsRankMax()) return DrawFootnote(g, window, u"最大ランクに達しました!!");
    const bool isChosen = w.select_ == ApplyRow(w);
    // Grey but still open to choice; Apply then answers with a refusal that gives the reason.
    g.SetColor(MayApply(w) ? kInk : Graphics::GRAY);
    window.DrawCommand(u"ランクアップを申請する", kMiddle, window.Footer.Y, 10, isChosen, isChosen,
                       GameView::VALUE_SELECT | ApplyRow(w));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::rank_terms
