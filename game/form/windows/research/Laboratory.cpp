// What the laboratories can work on. A row is the id of a subject of research, that of an aircraft model plus
// kFirstAircraft, or leads to another window.
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/research/Research.h"
#include "game/form/windows/shared/Answers.h"
#include "game/formula/CustomFormula.h"
#include "game/savedata/SaveData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::laboratory {
namespace {

using namespace research;
using data::AirplaneData;
using data::EventData;
using data::ItemData;
using savedata::SaveData;
using ui::AppDraw;
using ui::TouchGuide;

// Lists the work open to the laboratories and starts it or leads on to the window that does.
// Prepare packs different things into one list of numbers: from 1000 up an aircraft, from 0 up a
// subject, and below 0 a way to another window. Choose, DrawList and DrawDetails each unpack it
// again and have to agree. So 1007 is aircraft 7, and the id of a subject has to stay below 1000.
// A subject starts here in Begin, directly or after the aircraft shop has answered; the other rows
// pass through LeadTo.
constexpr int32_t kToUpgrades = -3, kToAnalysis = -2, kFirstAircraft = 1000;
constexpr RowStyle kRows{.rows = SubForm::SHOW_RESEARCH_H, .top = 9, .left = 29, .takesTwoTaps = true};

struct State {
    Ints rows;
};

bool IsRunning(const ItemData& subject) {
    return subject.state_ == ItemData::STATE_RESEARCH;
}

void Prepare(SubForm& w, State& state) {
    std::vector<int32_t> rows;
    // Aircraft come first, and only once improving has been unlocked, for models already flown
    // that are still below 100 percent.
    for (const AirplaneData& model : AirplaneData::data())
        if (AppData::Check(SaveData::FLAG_PLANE_IMPROVE) && model.acquire_ && model.GetImproveRatio() < 100)
            rows.push_back(kFirstAircraft + model.id_);
    std::vector<ItemData*> subjects = ItemData::researchItems_;
    // Taking off 1000 brings running subjects to the front: one with sort_ 250 counts as -750 and
    // goes before an idle one with 3. This works while the values of sort_ lie less than 1000
    // apart. Equal ones keep their order.
    std::ranges::stable_sort(subjects, {},
                             [](const ItemData* one) { return one->sort_ - (IsRunning(*one) ? 1000 : 0); });
    // Subjects in other states are left out, so neither unknown nor finished research can be
    // chosen.
    for (const ItemData* subject : subjects)
        if (subject->state_ == ItemData::STATE_FINDED || IsRunning(*subject)) rows.push_back(subject->id_);
    if (AppData::Check(SaveData::FLAG_PARTS_UPGRADE)) rows.push_back(kToUpgrades);
    // Added without a condition, so the list has at least this row.
    rows.push_back(kToAnalysis);
    state.rows = Array<int32_t>::Of(rows);
    w.apdat_->touchGuide_()->Remove(TouchGuide::ID_LABO);
    SpeakOverOnce(w, EventData::ID_ENTER_LABO);
}

// Whether a laboratory is free. If not, the player is told why.
bool HasRoom(const SubForm& w) {
    // Besides answering, this plays the event when there is no room, so it should be called only
    // once the player has chosen something.
    if (IdleLaboratories(w) > 0) return true;
    AppData::ExecEvent(EventData::ID_RESEARCH_FULL);
    return false;
}

void Begin(SubForm& w, ItemData& subject, const String& message) {
    // Takes the points without looking whether there are enough, so that has to be settled before
    // the call. The name of the subject fills <0> in the message.
    AppData::SubPoint(subject.GetResearchCost());
    subject.StartResearch();
    TellBegun(message, subject.name_);
    w.Close();
}

// The aircraft shop shows the finished aircraft, and asks the player.
void OfferAircraft(SubForm& w, ItemData& subject, AirplaneData& model) {
    const auto shop = New<SubForm>(SubForm::TYPE_PLANE_SHOP);
    shop->planeData_ = &model;
    shop->item_ = &subject;
    w.Push(shop, [&w, &subject](auto& closed) {
        // Any other result leaves the list open with nothing spent. The callback refers to the
        // window and the subject, so both must outlast the shop.
        if (closed.result_ == 1) Begin(w, subject, u"<co=60,100,200><0></co>の研究を開始しました");
    });
}

void ChooseSubject(SubForm& w, ItemData& subject) {
    if (IsRunning(subject) || !HasRoom(w)) return;
    // A subject whose script has an aircraft as its argument is shown in the shop. If no aircraft
    // is found it is an ordinary subject, and only then are the points checked here.
    if (auto* model =
            AirplaneData::Find(data::ArgumentOf(subject.execsScript_, formula::CustomFormula::AIRPLANE)))
        return OfferAircraft(w, subject, *model);
    if (RefuseUnlessPaidInPoints(subject.GetResearchCost(), kLackOfPoints)) return;
    Begin(w, subject, u"『<co=60,100,200><0></co>』の研究を開始しました");
}

void LeadTo(SubForm& w, const SubForm::Id& type, AirplaneData* model = nullptr) {
    // Tested before the next window opens, so the player does not choose there in vain.
    if (!HasRoom(w)) return;
    const auto next = New<SubForm>(type);
    // Tells the improvement window which page to begin with. It stays null for the windows that
    // are not about an aircraft.
    next->planeData_ = model;
    PushAndPassOn(w, next);
}

void Choose(SubForm& w, int32_t row) {
    // The largest range has to be tested first, as 1007 would otherwise pass for a subject. What
    // is left after the upgrades is the row for analysis.
    if (row >= kFirstAircraft)
        return LeadTo(w, SubForm::TYPE_PLANE_IMPROVE, &AirplaneData::Get(row - kFirstAircraft));
    if (row >= 0) return ChooseSubject(w, ItemData::Get(row));
    if (row == kToUpgrades) {
        // Comes before the test for a free laboratory in LeadTo, so a player with nothing to make
        // is told so even when all of them are busy.
        if (w.apdat_->GetUpgradePartsList(0).empty()) return Refuse(u"作成可能な施設用品がありません");
        return LeadTo(w, SubForm::TYPE_UPGRADE_PARTS_SELECT);
    }
    // The same condition by which the analysis window fills its list, so it is not opened with no
    // rows.
    if (std::ranges::none_of(ItemData::analyzeItems_,
                             [](const ItemData* item) { return item->GetStock() > 0; }))
        return Refuse(u"分解出来るアイテムを持っていません");
    LeadTo(w, SubForm::TYPE_ANALYZE_SELECT);
}

void Update(SubForm& w, State& state) {
    // Scrolling is handled first, so that Chosen gives the row the player has just moved to.
    w.ScrollControlLR(state.rows.Length(), kRows.rows);
    w.ScrollControl(state.rows.Length(), kRows.rows);
    if (const int32_t* row = Chosen(w, state.rows); row && Selects()) return Choose(w, *row);
    if (Soft::MODORU) w.Close();
}

// ---- Drawing

void DrawName(Graphics& g, const WindowInfo& window, const Row& row, const String& name, int32_t room) {
    DrawFitted(g, name, window.Box.Left + 31, row.y + 2, room, kFromLeft, row.ink);
}

void DrawCost(Graphics& g, const WindowInfo& window, const Row& row, int32_t points) {
    ui::GUtil::DrawNumPointCost(g, points, window.Area.Right(), row.y + 2, kFromRight, false);
}

void DrawWayOn(Graphics& g, const WindowInfo& window, const Row& row, bool toUpgrades) {
    constexpr int32_t kAnalysisIcon = 196, kPartsIcon = 197;
    AppDraw::DrawIcon(g, window.Area.X, row.y - 1, toUpgrades ? kPartsIcon : kAnalysisIcon);
    DrawCaption(g, toUpgrades ? String(u"『施設用品の作成』") : String(u"『アイテムの分解』"),
                window.Box.Left + 31, row.y + 2);
    DrawOnwardArrows(g, window.Area.Right(), row.y + 3);
}

void DrawAircraft(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row,
                  const AirplaneData& model) {
    AppDraw::DrawIcon(g, window.Area.X, row.y - 4, model, -1, 14);
    DrawName(g, window, row, SubForm::LT(u"<0>の改良", model.name_), 125);
    const int32_t seats = model.GetImproveCapacityCost(), comfort = model.GetImproveQualityCost();
    // The lower of the two costs, unless one is not above 0, when the other counts. 30 and 50 give
    // 30, 0 and 50 give 50, and 0 and 0 show no price.
    const int32_t cheaper = seats > 0 && comfort > 0 ? std::min(seats, comfort) : std::max(seats, comfort);
    if (cheaper > 0) DrawCost(g, window, row, cheaper);
    // The guide follows the first row only while that row is an aircraft and in sight. Its point
    // is set during drawing because the row's place is known only here.
    if (row.index == 0 && w.apdat_->touchGuide_()->IsShow(TouchGuide::ID_IMPROVE))
        w.touchGuidePoint_ = {window.Area.Right() - 40, row.y + 6};
}

void DrawSubject(Graphics& g, const WindowInfo& window, const Row& row, ItemData& subject) {
    constexpr int32_t kGauge = 30;
    AppDraw::DrawIcon(g, window.Area.X, row.y - 1, subject);
    // A running subject has 25 less for its name, to make room for the percentage and the gauge.
    DrawName(g, window, row, subject.name_, IsRunning(subject) ? 100 : 125);
    if (IsRunning(subject)) {
        const int32_t percent = Percent(subject.researchProgress_, subject.GetResearchTime());
        g.DrawString(String::Of(percent) + u"%", window.Area.Right() - kGauge - 2, row.y + 2, kFromRight);
        AppDraw::DrawGauge(g, window.Area.Right() - kGauge, row.y + 2, kGauge, percent, 0);
    } else {
        DrawCost(g, window, row, subject.GetResearchCost());
    }
    if (!subject.new_) return;
    // Read as soon as it has been drawn. Only rows in sight are drawn, so a new subject further
    // down keeps its badge until the player scrolls to it.
    subject.SetRead(true);
    DrawNewBadge(g, window.Box.Left + 4, row.y - 4);
}

void DrawDetails(Graphics& g, const WindowInfo& window, int32_t row) {
    const int32_t y = window.Box.Bottom - 16, right = window.Area.Right();
    // Rows that lead to other windows have nothing to explain. This has to come before the next
    // test, which would take them for subjects.
    if (row < 0) return;
    if (row < kFirstAircraft)
        return DrawFitted(g, ItemData::Get(row).GetExplain(), window.Box.Center(), y, window.Box.Width() - 10,
                          kAround, kInk);
    const AirplaneData& model = AirplaneData::Get(row - kFirstAircraft);
    DrawFitted(g, u"座席", window.Area.X, y, 40, kFromLeft, kHeadingBlue);
    AppDraw::DrawTuneGauge(g, 75, 115, y, model.improveCapacity_, model.capacityImproveMax_, false);
    DrawFitted(g, u"快適性", 125, y, 40, kFromLeft, kHeadingBlue);
    AppDraw::DrawTuneGauge(g, right - 40, right, y, model.improveQuality_, model.qualityImproveMax_, false);
}

void DrawList(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    // Leaves out the indent of 29 that kRows has, so the finger is placed before the icon and not
    // before the name.
    constexpr RowStyle kFingerBeforeIcon{.rows = kRows.rows, .top = kRows.top};
    SubForm::DrawScroll(g, window, state.rows.Length(), kRows.rows, 0, GameView::VALUE_SELECT);
    for (const Row& row : RowsInSight(w, window, kRows, state.rows.Length())) {
        const int32_t entry = state.rows[row.index];
        BeginRow(g, window, kRows, row);
        if (entry >= kFirstAircraft) {
            DrawAircraft(w, g, window, row, AirplaneData::Get(entry - kFirstAircraft));
        } else if (entry >= 0) {
            DrawSubject(g, window, row, ItemData::Get(entry));
        } else {
            DrawWayOn(g, window, row, entry == kToUpgrades);
        }
        // Drawn after the contents of the row so that they do not cover it.
        DrawFinger(w, g, window, kFingerBeforeIcon, row);
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"研究", {.taller = 2});
    DrawCaption(g, u"全", window.Area.X, window.Header.Y);
    DrawCaption(g, SubForm::LT(u"<0>種", state.rows.Length()), window.Area.X + 20, window.Header.Y);
    DrawPointsCaption(g, u"消費ﾎﾟｲﾝﾄ", window.Area.Right() + 5, window.Header.Y);
    const int32_t idle = IdleLaboratories(w);
    DrawFootnote(g, window,
                 idle > 0 ? SubForm::LT(u"あと <co=30,30,30><0>件</co>研究出来ます", idle)
                          : String(u"これ以上は同時に研究出来ません"));
    // Set after the header and the footnote, so only the list and the details use the smaller
    // font.
    const auto small = pushed::FontSize(g, kRowFont);
    DrawList(w, state, g, window);
    DrawRule(g, window, window.Box.Bottom - 21);
    if (const int32_t* row = Chosen(w, state.rows)) DrawDetails(g, window, *row);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::rows>,
                                    .spendsAtOnce = true};

}  // namespace tarnwick::form::laboratory
