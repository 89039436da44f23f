// The further pages: who likes the facility and what its neighbours do for it, who came, and which items were
// used on it.
#include <algorithm>

#include "game/data/facilities/CombinationData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/facilities/info/Info.h"
#include "game/form/windows/shared/Hearts.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::facility_info {
namespace {

using data::Character;
using data::ChipModel;
using data::CombinationData;
using data::ItemData;
using map::Building;
using map::VisitorRecord;
using ui::AppDraw;

// DrawVisits and ScrollPage both take their row count from here, so the arrows stop where the
// drawing does. The bar of a month is 14 high in a step of 16, which leaves 2 pixels free under
// it.
constexpr RowStyle kVisits{.rows = SubForm::SHOW_BUILD_RECORD_H, .top = 5, .step = 16};
constexpr RowStyle kItems{.rows = SubForm::SHOW_BUILD_ITEM_H, .top = 7, .step = 16};

// ---- Affinities. The first sheet is that of the customers.

// A line for each partner. The explanation beside them needs at least two.
int32_t LinesOf(const CombinationData& combination) {
    // One partner still counts as 2 lines, or 28 pixels at the pitch of DrawCombinations; three
    // partners count as 3. The sorting and the drawing both go by this number, and they must keep
    // doing so, or a sheet gets taller than was reckoned.
    return std::max(combination.aroundFacility_.Length(), 2);
}

// Fills the sheets in the order of the data and opens a new one when the next combination does not
// fit. With 3, 2, 2 and 2 lines, the first three make up the 7 lines of one sheet and the fourth
// begins another. Sheet 0 stays an empty entry for the customers, so there is at least one sheet,
// and ScrollPage divides by their number.
void SortCombinationsOntoSheets(SubForm& w, State& state) {
    constexpr int32_t kMostLines = 7;
    state.sheets.assign(1, {});
    // Before it is built, or if it is no attraction, just the customers' sheet is left. Otherwise
    // a second sheet is opened at once, even if nothing gets sorted onto it; DrawCombinations then
    // says that nothing nearby has an effect.
    if (!w.building_ || !IsAttraction(*w.chipModel_)) return;
    state.sheets.emplace_back();
    int32_t lines = 0;
    for (const CombinationData& combination : CombinationData::data()) {
        // The counts are looked up by the id of the combination. They may be null as a whole, so
        // that is asked before the lookup.
        if (w.building_->combinations_.IsNull() || w.building_->combinations_[combination.id_] < 1) continue;
        // A combination of more than 7 lines still goes onto a fresh sheet. Without lines > 0 it
        // would leave an empty sheet in front of it.
        if (lines > 0 && lines + LinesOf(combination) > kMostLines) {
            state.sheets.emplace_back();
            lines = 0;
        }
        state.sheets.back().push_back(combination.id_);
        lines += LinesOf(combination);
    }
}

void DrawLegend(Graphics& g, const WindowInfo& window, int32_t x, int32_t mark, const String& text) {
    R::Com::Affinity()->Draw(g, x, window.Footer.Y + 1, mark, -1);
    DrawFitted(g, text, x + 20, window.Footer.Y, window.Box.Right - x - 20, kFromLeft, kHeadingBlue);
}

void DrawCustomerGrid(const SubForm& w, Graphics& g, const WindowInfo& window) {
    hearts::DrawGrid(g, window, 29, [&](const hearts::Cell& cell) {
        // The rank that the facility has reached is passed along with the basic one of its model.
        // Before it is built the two are the same, so no difference between them can show.
        const int32_t basic = w.chipModel_->GetAffinityRank(cell.zone);
        hearts::Draw(g, cell.left, cell.y, w.building_ ? w.building_->GetAffinityRank(cell.zone) : basic,
                     basic);
    });
}

// A combination is named for one side. If the window is about the other side, the partner is the facility for
// which it is named.
const ChipModel& Partner(const CombinationData& combination, int32_t partnerId, const ChipModel& model) {
    // Say a combination is named for facility 5 and has 8 as its partner. In the window of 5 this
    // gives 8; in the window of 8 the partner would be the facility itself, so it gives 5. A model
    // that is on both sides stays its own partner. The swap needs at least one entry in
    // facilities_.
    const bool isThisModel = partnerId == model.id_ && !data::Holds(combination.facilities_, model.id_);
    return ChipModel::Get(isThisModel ? combination.facilities_[0] : partnerId);
}

void DrawCombinations(const SubForm& w, Graphics& g, const WindowInfo& window,
                      const std::vector<int32_t>& ids) {
    const auto small = pushed::FontSize(g, kRowFont);
    constexpr int32_t kPitch = 14, kNames = 72;
    const int32_t left = window.Area.X, width = window.Area.Width;
    const String joint = SubForm::Jp() ? String(u" と") : String(u",");  // any one of the partners is enough
    int32_t top = window.Box.Top + 3;
    if (ids.empty()) DrawFitted(g, u"影響のある物は周囲にありません", left, top + 4, width, kFromLeft, kInk);
    for (const int32_t id : ids) {
        const CombinationData& combination = CombinationData::Get(id);
        const int32_t height = kPitch * LinesOf(combination);
        DrawExplanation(g, combination.explain_, left + kNames, top, width - kNames + 4, height - 2,
                        kFromLeft | Graphics::ANCHOR_MIDDLE);
        // The names are centred beside the explanation. One partner in a height of 28 begins at
        // top + 1 + 7; from two on there is nothing to share out and they begin at top + 1. The
        // count then runs down in the loop, so that the last name gets no joint.
        int32_t partners = combination.aroundFacility_.Length(),
                y = top + 1 + (height - kPitch * partners) / 2;
        for (const int32_t partnerId : combination.aroundFacility_) {
            const String name = SubForm::LT(Partner(combination, partnerId, *w.chipModel_).name_);
            DrawFitted(g, --partners > 0 ? name + joint : name, left - 2, y, kNames, kFromLeft, kHeadingBlue);
            y += kPitch;
        }
        top += height;
        DrawRule(g, window, top - 1, 2, kRuleBrown);
    }
}

void DrawAffinities(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    SubForm::DrawScroll(g, window, std::ssize(state.sheets), 1, 0, -1);
    // Sheet 0 is an entry too, though an empty one. Without scrollValue_ > 0 it would be drawn as
    // a list without combinations instead of the grid of customers.
    if (const auto* sheet = EntryAt(state.sheets, w.scrollValue_); sheet && w.scrollValue_ > 0) {
        g.DrawString(SubForm::LT(w.chipModel_->name_) + SubForm::LT(u" と"), window.Area.X, window.Header.Y,
                     kFromLeft, kInk);
        DrawCombinations(w, g, window, *sheet);
        return DrawLegend(g, window, window.Area.X, hearts::kBonusMark, u"発生している施設の影響効果");
    }
    DrawFitted(g, u"相性によって人気と料金が更にｱｯﾌﾟ", kMiddle, window.Header.Y, window.Box.Width(), kAround,
               kHeadingBlue);
    DrawCustomerGrid(w, g, window);
    DrawLegend(g, window, window.Area.X, hearts::kBasicMark, u"基本の相性");
    DrawLegend(g, window, 140, hearts::kBonusMark, u"ボーナス");
}

// ---- Visitors

void ListVisits(SubForm& w, State& state) {
    // This appends to visits and does not empty it first, whereas the sheets and items are set
    // anew. The state therefore has to come in fresh.
    if (!w.building_ || !w.chipModel_->Check(ChipModel::FLAG_VISIT)) return;
    // The records are indexed from 0, the calendar counts from 1. DrawVisit adds the 1 again for
    // the heading.
    const int32_t thisMonth = AppData::GetGameCalendar().Month() - 1;
    for (int32_t back = 0; back < Building::kMonths; back++) {
        // Goes back from the current month, so the newest comes first. kMonths is added before the
        // remainder to keep it from going negative: with 12 months, 3 back from month 1 is (1 - 3
        // + 12) % 12 = 10.
        const int32_t month = (thisMonth - back + Building::kMonths) % Building::kMonths;
        const std::vector<VisitorRecord>& visits = w.building_->visitorRecord_[month];
        // A month without visits gets no heading. The heading is a row of its own and counts when
        // the list is scrolled.
        if (!visits.empty()) state.visits.push_back({month, {}});
        for (const VisitorRecord& visit : visits)
            state.visits.push_back({month, visit});
    }
}

bool ChargesPoints(const SubForm& w) {
    return w.chipModel_->chargeType_ == ChipModel::ChargeTypes::Point;
}

String Takings(const SubForm& w, int64_t amount) {
    return ChargesPoints(w) ? SubForm::LT(u"<0>P", amount) : SubForm::YEN(amount);
}

// The rows, the totals and the record all go through here, which keeps their figures in line. A
// satisfaction of -1 and a null string leave their column blank, while a satisfaction of 0 is
// written out.
void DrawColumns(Graphics& g, const WindowInfo& window, int32_t y, int64_t satisfaction,
                 const String& takings) {
    if (satisfaction != -1)
        g.DrawString(SubForm::LT(u"<0>P", satisfaction), window.Box.Right - 80, y, kFromRight, kInk);
    if (!takings.IsNull()) g.DrawString(takings, window.Area.Right(), y, kFromRight, kInk);
}

void DrawVisitor(Graphics& g, const Character& chara, float x, float y) {
    const auto smaller = pushed::Scale(g, chara.CheckGroupCustomer() ? 0.5f : 0.65f);
    const auto local = pushed::LocalCoordinates(g, x, y);
    AppDraw::DrawChara(g, x, y, R::Body::STAND_D, 0, chara);
}

void DrawVisit(const SubForm& w, Graphics& g, const WindowInfo& window, const VisitRow& row, int32_t y) {
    const int32_t left = window.Box.Left;
    if (!row.visit) {
        g.FillRect(left + 9, y, window.Box.Width() - 18, 14, kHeadingBlue);
        return g.DrawString(SubForm::LT(u"<0>月", row.month + 1), left + 16, y + 1, kFromLeft,
                            Graphics::WHITE);
    }
    const VisitorRecord& visit = *row.visit;
    // If the visitor can't be found, the row lacks the picture and the name but still has its
    // figures, so it agrees with the totals.
    if (const Character* chara = Character::Find(visit.charaId_)) {
        DrawVisitor(g, *chara, left + 16, y + 15);
        DrawFitted(g, chara->name_, left + 25, y + 1, 74, kFromLeft, kInk);
    }
    DrawColumns(g, window, y + 1, visit.satisfaction_, visit.money_ > 0 ? Takings(w, visit.money_) : nullptr);
}

// Adds up the records of the building rather than the rows of the list, so the headings of the
// months don't count as visitors. Negative values count as 0: satisfactions of 40, -1 and 25 make
// 3 visitors and 65 points. It reads building_ unchecked, as DrawVisits does, so this page needs a
// facility that stands.
void DrawVisitTotals(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t y) {
    int64_t visitors = 0, satisfaction = 0, takings = 0;
    for (const std::vector<VisitorRecord>& month : w.building_->visitorRecord_) {
        for (const VisitorRecord& visit : month) {
            visitors++;
            satisfaction += std::max(visit.satisfaction_, 0);
            takings += std::max(visit.money_, 0);
        }
    }
    const auto small = pushed::FontSize(g, kRowFont);
    DrawCaption(g, u"合計", window.Area.X, y);
    g.DrawString(SubForm::LT(u"<0>人", visitors), window.Box.Left + 70, y, kFromRight, kInk);
    DrawColumns(g, window, y, satisfaction, Takings(w, takings));
}

void DrawVisits(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    DrawCaption(g, u"利用客の履歴", window.Area.X, window.Header.Y);
    DrawCaption(g, u"満足", window.Box.Right - 80, window.Header.Y, kFromRight);
    DrawFitted(g, ChargesPoints(w) ? String(u"研究ﾎﾟｲﾝﾄ") : String(u"料金"), window.Area.Right(),
               window.Header.Y, 66, kFromRight, kHeadingBlue);
    SubForm::DrawScroll(g, window, std::ssize(state.visits), kVisits.rows, 0, -1);
    for (const Row& row : RowsInSight(w, window, kVisits, std::ssize(state.visits)))
        DrawVisit(w, g, window, state.visits[row.index], row.y);
    DrawRule(g, window, window.Box.Bottom - 21, 2, kRuleBrown);
    DrawVisitTotals(w, g, window, window.Box.Bottom - 17);
    DrawCaption(g, u"過去最高記録", window.Area.X, window.Footer.Y);
    DrawColumns(g, window, window.Footer.Y, w.building_->highestSatisfaction_,
                w.chipModel_->GetChargeValue(w.building_->highestCharge_));
}

// ---- Items

void UpdateItemUseLogPage(SubForm& w, State& state) {
    std::vector<int32_t> used;
    // Items that can't be found are dropped here, because the sorting and DrawItems call Get on
    // each id without asking again. Items with the same sort_ keep the order of the log.
    for (const ChipModel::ItemUse& use : w.chipModel_->itemUseNum_)
        if (ItemData::Find(use.Item)) used.push_back(use.Item);
    std::ranges::stable_sort(used, {}, [](int32_t id) { return ItemData::Get(id).sort_; });
    state.items = Ints::Of(used);
}

void DrawItems(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    const int32_t nameX = window.Box.Left + 30;
    DrawCaption(g, u"使用素材", nameX, window.Header.Y);
    DrawCaption(g, u"回数", window.Area.Right(), window.Header.Y, kFromRight);
    SubForm::DrawScroll(g, window, state.items.Length(), kItems.rows, 0, -1);
    for (const Row& row : RowsInSight(w, window, kItems, state.items.Length())) {
        const ItemData& item = ItemData::Get(state.items[row.index]);
        AppDraw::DrawIcon(g, window.Area.X, row.y - 3, item.icon_);
        DrawFitted(g, item.name_, nameX, row.y, 125, kFromLeft, kInk);
        // The list holds just the ids; the count is read from the model on each drawing. Items and
        // counts alike belong to the model and not to building_.
        g.DrawString(SubForm::LT(u"<0>回", w.chipModel_->GetItemUseNum(item)), window.Area.Right(), row.y,
                     kFromRight, kInk);
    }
    DrawFootnote(g, window, u"この施設に使用した素材の履歴");
}

}  // namespace

void PreparePages(SubForm& w, State& state) {
    SortCombinationsOntoSheets(w, state);
    ListVisits(w, state);
    UpdateItemUseLogPage(w, state);
}

void ScrollPage(SubForm& w, State& state, int32_t page) {
    if (page == BUILDINFOPAGE_RECORD) return ScrollWithArrows(w, std::ssize(state.visits), kVisits.rows);
    if (page == BUILDINFOPAGE_ITEM) return ScrollWithArrows(w, state.items.Length(), kItems.rows);
    const int32_t sheets = std::ssize(state.sheets);
    // The sheets go round in a circle, unlike the rows of the other pages. A step of -1 from sheet
    // 0 of 3 gives (0 + 3 - 1) % 3 = 2. PreparePages must have run before, since without sheets
    // this would divide by zero.
    w.scrollValue_ = (w.scrollValue_ + sheets + StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN)) % sheets;
}

// Draws nothing for BUILDINFOPAGE_DEFAULT, which is left to DrawPortrait.
void DrawPage(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, int32_t page) {
    if (page == BUILDINFOPAGE_AFFINITY) DrawAffinities(w, state, g, window);
    if (page == BUILDINFOPAGE_RECORD) DrawVisits(w, state, g, window);
    if (page == BUILDINFOPAGE_ITEM) DrawItems(w, state, g, window);
}

}  // namespace tarnwick::form::facility_info
