// The airport at a glance: its best figures, each of which leads to its details; the books; and how much is
// achieved.
#include <algorithm>

#include "game/S.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/airport/Completion.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/map/GameMap.h"
#include "game/ui/AppDraw.h"
#include "game/ui/WindowSize.h"

namespace tarnwick::form::airport_info {
namespace {

using data::Character;
using data::CityData;
using data::CombinationData;
using map::Building;
using velto::teskel::type::Rect;

// HOTELINFOPAGE_END is the number of pages, passed both to the page turning in Update and to the
// window frame in Draw, so a new page goes in before it.
enum : int32_t { HOTELINFOPAGE_MAIN, HOTELINFOPAGE_REPORT, HOTELINFOPAGE_ACHIVE, HOTELINFOPAGE_END };
enum : int32_t { kYearly, kMonthly, kTerms };                                  // select_ in the books
// These index kHeadlines and are compared with select_, so their order must match that of the
// table. A new row also needs a branch in DrawHeadlineValue.
enum : int32_t { kScenery, kFavourite, kPopularity, kUpkeep, kScore, kRows };  // and on the first page

struct Headline {
    std::u16string_view label, help;
    // Type of the window that Update opens for this row, or null if choosing the row opens
    // nothing.
    const SubForm::Id* details;
};

constexpr Headline kHeadlines[kRows] = {
    {u"最高景色", u"空港内の施設で最も良い景色です", &SubForm::TYPE_MOOD_TOP10},
    {u"最高人気", u"空港内で最も人気の高い施設です", &SubForm::TYPE_QUALITY_TOP10},
    {u"空港人気", u"観光地としての人気です", nullptr},
    {u"維持費", u"毎月引かれる維持費の合計です", &SubForm::TYPE_UPKEEP},
    {u"空港評価", u"ｴｱﾎﾟｰﾄ･ｱﾜｰﾄﾞの評価点数です", &SubForm::TYPE_RANKING_SCORE},
};

struct Best {
    Ref<Building> facility;  // null if none has a figure above 0
    int32_t value = 0;

    // The comparison is strict, so among equal figures the first one offered stays. Offered 3, 5
    // and 5, it keeps the second facility. As value starts at 0, a facility with a figure of 0
    // never gets in.
    void Consider(const Ref<Building>& other, int32_t itsValue) {
        if (itsValue > value) *this = {other, itsValue};
    }
};

// These figures need a look at the whole airport, so they are worked out once, when the window opens.
struct State {
    Best scenery, favourite;
    int32_t upkeep = 0, score = 0, cities = 0, combinations = 0;
    std::vector<Rate> rates;
};

// Fills the State that the draw methods only read. One pass over the attractions finds both
// winners, which may be the same facility.
void Prepare(SubForm& w, State& state) {
    for (const Ref<Building>& facility : Attractions()) {
        state.scenery.Consider(facility, facility->GetMood());
        state.favourite.Consider(facility, facility->GetTotalQuality());
    }
    // The condition is added as 0 or 1. Home is left out, so the figure counts only cities
    // elsewhere that have been found.
    for (const CityData& city : CityData::data())
        state.cities += city.id_ != CityData::ID_MY && IsFound(city);
    // Adds up the numbers the map holds for the found combinations, so one combination can add
    // more than 1, and one not yet found adds nothing.
    for (const CombinationData& combination : CombinationData::data())
        if (IsFound(combination)) state.combinations += w.apdat_->map_().combinations_.at(combination.id_);
    state.upkeep = w.apdat_->GetTotalUpkeep();
    state.score = w.apdat_->GetExamPoints().total;
    state.rates = Completion();
}

// Turns the page first, so that the rest of the step acts on the page now showing. The
// achievements have nothing to select, and there only turning and closing work.
void Update(SubForm& w) {
    const int32_t before = w.page_;
    TurnWithArrows(w.page_, HOTELINFOPAGE_END);
    // select_ means a row on the first page but a term in the books, so it can't be carried over.
    // Row 4, for example, would lie outside the two terms.
    if (w.page_ != before) w.select_ = w.scrollValue_ = 0;
    // One term is in view at a time, so scrolling by one switches between the year and the month.
    // DrawBooks gives DrawScroll the same two numbers.
    if (w.page_ == HOTELINFOPAGE_REPORT) w.ScrollControl(kTerms, 1);
    if (w.page_ == HOTELINFOPAGE_MAIN) {
        w.ScrollControl(kRows, kRows);
        // The remainder keeps the index inside the table for a select_ of kRows or more.
        const Headline& chosen = kHeadlines[w.select_ % kRows];
        if (chosen.details && Selects()) {
            w.Push(New<SubForm>(*chosen.details));
            // Leaves before the test for closing, so that one update can't both open the details
            // and close this window.
            return;
        }
    }
    if (Soft::MODORU) w.Close();
}

// ---- The first page

void DrawBest(Graphics& g, const Best& best, decltype(DrawMood) drawValue, const Rect& cell) {
    // Without a facility there is no model to draw, so this must come before the facility is used
    // below.
    if (!best.facility) return g.DrawString(u"--", cell.Center().X, cell.Y + 2, kAround);
    drawValue(g, best.value, cell.Center().X + 24, cell.Y + 3);
    // The model is kept to the left half of the cell, beside the value. In a cell 100 wide it
    // starts at 8 and is 42 wide, so it ends at the centre, and the value is placed at 74.
    DrawModelWithin(g, best.facility->Model(), best.facility->Frame(),
                    {cell.X + 8, cell.Y - 1, cell.Width / 2 - 8, cell.Height + 2});
}

// Exactly one of the tests holds for a row from 0 to kRows - 1. The popularity is read again at
// each drawing, while the other figures come from Prepare.
void DrawHeadlineValue(const State& state, Graphics& g, int32_t row, const Rect& cell) {
    const auto write = [&](const String& text) { g.DrawText(text, cell.X, cell.Y + 2, cell.Width, kAround); };
    if (row == kScenery) DrawBest(g, state.scenery, DrawMood, cell);
    if (row == kFavourite) DrawBest(g, state.favourite, DrawQuality, cell);
    if (row == kPopularity) DrawQuality(g, AppData::GetPopularity(), cell.Center().X + 24, cell.Y + 3);
    if (row == kUpkeep) write(SubForm::LT(u"<0>/月", SubForm::YEN(state.upkeep)));
    if (row == kScore) write(SubForm::LT(u"<0>点", state.score));
}

void DrawSummary(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const std::pair<String, String> entries[] = {
        {u"保有機", SubForm::LT(u"<0>機", std::ssize(w.apdat_->GetAirplanes()))},
        {u"発見都市", Pieces(state.cities)},
        {u"来客", SubForm::LT(u"<0>人", S::TotalLodgingCustomers())},
        {u"適用相性", Pieces(state.combinations)}};
    // Two columns with a gap of 10 fill the area. If it is 200 wide, each column is 95 wide and
    // the second starts at 105.
    const int32_t top = window.Box.Bottom - 36, width = window.Area.Width / 2 - 5;
    DrawRule(g, window, top - 5);
    const auto small = pushed::FontSize(g, kRowFont);
    for (int32_t i = 0; i < std::ssize(entries); i++) {
        // Entries fill the grid row by row: entry 2 has remainder 0 and quotient 1, so it starts
        // the second line, 17 lower.
        const int32_t x = window.Area.X + i % 2 * (width + 10), y = top + i / 2 * 17;
        DrawCaption(g, entries[i].first, x, y);
        g.DrawString(entries[i].second, x + width, y, kFromRight, kInk);
    }
}

void DrawHeadlines(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kPitch = 18, kPink = Graphics::GetColorOfRGB(255, 157, 187);
    const int32_t valueX = window.Left + (SubForm::Jp() ? 122 : 112) - 8;
    DrawFitted(g, S::strName(), kMiddle, window.Header.Y, window.Box.Width(), kAround, kInk);
    for (int32_t row = 0; row < kRows; row++) {
        // Bars are 16 high at a pitch of 18, which leaves 2 between them. The same bar serves as
        // highlight, touch area and frame for the value.
        const Rect bar(window.Area.X - 1, window.Box.Top + 7 + kPitch * row, window.Area.Width + 2, 16);
        if (row == w.select_) g.FillRect(bar.X, bar.Y, bar.Width, bar.Height, kPink);
        // The row travels in the low bits of the touch value, so VALUE_SELECT must not use the
        // bits needed for 0 to 4.
        GameView::AddTouch(&g, GameView::ID_DLGSEL, bar.X, bar.Y, bar.Width, bar.Height,
                           GameView::VALUE_SELECT | row);
        DrawCaption(g, String(kHeadlines[row].label), window.Area.X + 2, bar.Y + 2);
        // The texts in DrawHeadlineValue are drawn without a colour of their own, so it has to be
        // set here, after the caption.
        g.SetColor(kInk);
        DrawHeadlineValue(state, g, row, {valueX, bar.Y, bar.Right() - valueX, bar.Height});
        if (row == w.select_) R::Com::FingerL()->Draw(g, bar.Right() + 5, bar.Center().Y);
    }
    DrawSummary(w, state, g, window);
    DrawFootnote(g, window, String(kHeadlines[w.select_ % kRows].help));
}

// ---- The books

void DrawAccount(Graphics& g, const WindowInfo& window, int32_t row, const String& name, int32_t flags,
                 int64_t income, int64_t expense) {
    constexpr int32_t kIncome = Graphics::GetColorOfRGB(30, 30, 230),
                      kExpense = Graphics::GetColorOfRGB(230, 30, 30),
                      kLine = Graphics::GetColorOfRGB(240, 240, 255);
    constexpr int32_t kColumn = 66;
    const int32_t y = window.Box.Top + 7 + 17 * row, right = window.Area.Right();
    // The name gets what the two money columns leave and is fitted into that width.
    DrawFitted(g, name, window.Area.X, y, window.Area.Width - 2 * kColumn, kFromLeft, kHeadingBlue);
    // The flags decide which columns a row shows. A figure whose flag is missing is left blank,
    // not drawn as 0.
    if (flags & AppData::REPORTFLAG_IN)
        DrawFitted(g, SubForm::YEN(income), right - kColumn, y, kColumn - 3, kFromRight, kIncome);
    if (flags & AppData::REPORTFLAG_OUT)
        DrawFitted(g, SubForm::YEN(expense), right, y, kColumn - 3, kFromRight, kExpense);
    DrawRule(g, window, y + 14, 2, kLine);
}

void DrawBooks(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const bool isYearly = w.select_ == kYearly;
    // Binds references to the incomes and expenses of the chosen term, both indexed by the same
    // REPORT numbers.
    const auto& [in, out] =
        w.apdat_->recordReports_[isYearly ? AppData::REPORTTERM_YEAR : AppData::REPORTTERM_MONTH];
    const int32_t right = window.Area.Right();
    g.DrawString(isYearly ? String(u"年間収支") : String(u"月間収支"), window.Area.X, window.Header.Y,
                 kFromLeft, kInk);
    DrawCaption(g, u"収入", right - 66, window.Header.Y, kFromRight);
    DrawCaption(g, u"支出", right, window.Header.Y, kFromRight);
    DrawCaption(g, u"来客", window.Area.X, window.Footer.Y);
    // The entry at REPORT_CUSTOMER is a number of visitors, not money, so it is shown in the
    // footer and kept out of the sums.
    g.DrawString(SubForm::LT(u"<0>人", in[AppData::REPORT_CUSTOMER]), right - 66, window.Footer.Y, kFromRight,
                 kInk);
    SubForm::DrawScroll(g, window, kTerms, 1, 0, GameView::VALUE_SELECT);

    const auto small = pushed::FontSize(g, kRowFont);
    int64_t income = 0, expense = 0;
    // The accounts are the entries before REPORT_CUSTOMER. Both figures of a row are added
    // whatever its flags say, so the sums match the visible rows as long as the hidden figures are
    // 0.
    for (int32_t row = 0; row < AppData::REPORT_CUSTOMER; row++) {
        DrawAccount(g, window, row, String(AppData::REPORTTEXT[row]), AppData::REPORTFLAGS[row], in[row],
                    out[row]);
        income += in[row];
        expense += out[row];
    }
    // REPORT_CUSTOMER is also the first free row below the accounts, so the total goes there.
    DrawAccount(g, window, AppData::REPORT_CUSTOMER, u"合計",
                AppData::REPORTFLAG_IN | AppData::REPORTFLAG_OUT, income, expense);
}

// ---- Achievements

void DrawWellWishers(Graphics& g, const WindowInfo& window) {
    // Two figures stand at each side, 12 and 32 in from the edges of the box, which leaves the
    // middle free for the footnote.
    const int32_t left = window.Box.Left, right = window.Box.Right;
    for (const auto& [id, x] : {std::pair{Character::ID_CUSTOMER_DOREVEVA, left + 12},
                                {Character::ID_CUSTOMER_QUILLO, left + 32},
                                {Character::ID_CUSTOMER_POMMOKUN, right - 32},
                                {Character::ID_CUSTOMER_VELTOKEN, right - 12}})
        ui::AppDraw::DrawChara(g, x, window.Bottom - 4, R::Body::STAND_D, 0, Character::Get(id));
}

void DrawAchievements(const State& state, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kPitch = 20;
    const std::vector<Rate>& rates = state.rates;
    DrawCaption(g, u"達成率情報", kMiddle, window.Header.Y, kAround);
    int32_t y = window.Box.Top + 7;
    for (const Rate& rate : rates) {
        // Compares addresses to leave out the rule above the first rate. This works only because
        // the loop takes the rates by reference.
        if (&rate != &rates.front()) DrawRule(g, window, y - 4);
        DrawCaption(g, rate.name, window.Area.X, y);
        g.DrawString(String::Of(rate.percent) + u"%", window.Area.Right(), y, kFromRight, kInk);
        y += kPitch;
    }
    // A single rate of 99 is enough to make this false. For an empty list all_of gives true.
    const bool isPerfect = std::ranges::all_of(rates, [](const Rate& rate) { return rate.percent >= 100; });
    DrawFootnote(g, window, isPerfect ? String(u"パーフェクトです!!") : String(u"100%を目指そう!!"));
    if (isPerfect) DrawWellWishers(g, window);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    // The window must be drawn first: it lies under the page, and its result holds the areas in
    // which the pages place their contents.
    const WindowInfo window =
        Window::Draw(&g, ui::WindowSize::WINDOW4_WIDTH, ui::WindowSize::WINDOW4_HEIGHT, u"空港情報",
                     {.side = 8, .header = 24, .footer = 21}, w.page_, HOTELINFOPAGE_END);
    if (w.page_ == HOTELINFOPAGE_MAIN) DrawHeadlines(w, state, g, window);
    if (w.page_ == HOTELINFOPAGE_REPORT) DrawBooks(w, g, window);
    if (w.page_ == HOTELINFOPAGE_ACHIVE) DrawAchievements(state, g, window);
}

}  // namespace

// Update is entered without WithState because it needs no State. The extern gives the constant
// external linkage, which a constexpr at namespace level otherwise lacks.
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>, .update = Update, .draw = WithState<Draw>};

}  // namespace tarnwick::form::airport_info
