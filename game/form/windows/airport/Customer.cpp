// Who the customer chara_ is. With human_, one who is at the airport, a second page lists what he has used.
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::customer_info {
namespace {

using data::Character;
using data::ChipModel;
using data::CityData;
using game::Human;
using game::TimeTable;
using map::human::ActionRecord;
using ui::AppDraw;

// The last value is no page: as the pages count from 0, it equals their number, 2.
enum : int32_t { CUSTOMERINFOPAGE_MAIN, CUSTOMERINFOPAGE_LOG, CUSTOMERINFOPAGE_END };
constexpr RowStyle kLogRows{.rows = SubForm::SHOW_ACTREC_H, .top = 6, .step = 15};

// By Human::CustomerTypes.
constexpr std::array<std::u16string_view, 6> kVisitKinds{u"",           u"立ち寄り客", u"搭乗客",
                                                         u"乗り継ぎ客", u"入国客",     u"宿泊客"};

int32_t Pages(const SubForm& w) {
    // The log belongs to the person at the airport. Without one there is only the first page,
    // which is why Log may use human_ unchecked.
    return w.human_ ? CUSTOMERINFOPAGE_END : 1;
}

const std::vector<ActionRecord>& Log(const SubForm& w) {
    // The record is kept by the leader, so each member of a group shows the same log.
    return w.human_->Leader().actionRecord_;
}

int32_t LogRows(const SubForm& w) {
    // The row after the last use holds the total. Three uses make four rows, and an empty log
    // still has one.
    return std::ssize(Log(w)) + 1;  // with the total
}

void Update(SubForm& w) {
    TurnWithArrows(w.page_, Pages(w));
    if (w.page_ == CUSTOMERINFOPAGE_LOG) {
        ScrollWithArrows(w, LogRows(w), kLogRows.rows);
    } else {
        // Turning back to the first page resets the scrolling, so the log starts at its top when
        // it is opened again.
        w.scrollValue_ = 0;
    }
    // Closing comes before the command menu, so if both are pressed in one update no menu is
    // pushed.
    if (Soft::MODORU || Selects()) return w.Close();
    if (!Soft::COMMAND) return;
    const auto menu = New<SubForm>(SubForm::TYPE_COMMAND_MENU);
    // The menu acts on the same person, and the soft key for it is offered only when there is one.
    menu->human_ = w.human_;
    w.Push(menu);
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    if (w.human_) keys.left = Soft::COMMAND.Id;
}

// ---- The first page

void DrawName(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const Human* human = w.human_.Get();
    // A member of a group can go by the leader's name, but only while CheckDisbandGroup holds.
    // Without a person at the airport, the name is that of chara_.
    const bool isNamedAfterLeader = human && human->groupParent_ && human->CheckDisbandGroup();
    DrawFitted(g, isNamedAfterLeader ? human->groupParent_->GetName() : w.chara_->name_, window.Box.Left + 62,
               window.Header.Y, 120, kAround, kInk);
    // The type is the index into kVisitKinds, so the order there must not change. The first kind
    // has an empty label, and at() throws for a type beyond the six.
    if (human)
        DrawFitted(g, String(kVisitKinds.at(static_cast<size_t>(human->customerType_))), window.Box.Right - 4,
                   window.Header.Y, 62, kFromRight, kHeadingBlue);
}

void DrawFigure(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    constexpr int32_t kSegments = 10, kFramesAStep = 4;
    // Each picture of the walk lasts four frames: counts 0 to 3 show the first, 4 to 7 the second,
    // and the remainder starts the walk again. A backpack of -1 stands for a customer who isn't at
    // the airport.
    AppDraw::DrawChara(g, x, y, R::Body::WALK_D, w.loopCounter_ / kFramesAStep % R::Body::WalkD()->Length(),
                       *w.chara_, Human::Costumes::Plain, nullptr, w.human_ ? w.human_->backpack_ : -1);
    if (!w.human_) return;
    // The gauge has about ten segments. The lower limit of 1 prevents a division by zero when the
    // maximum is below 10. With a maximum of 100, a stamina of 59 fills (59 + 1) / 10 = 6 of 10
    // segments.
    const int32_t segment = std::max(w.human_->staminaMax_ / kSegments, 1);
    R::Com::Stamina()->DrawAnchor(g, x - 13, y + 14, kCentred);
    AppDraw::DrawStaminaGauge(g, x - 5, y + 14, (w.human_->stamina_ + 1) / segment,
                              w.human_->staminaMax_ / segment, kFromLeft | Graphics::ANCHOR_MIDDLE);
}

void DrawHome(const Character& chara, Graphics& g, int32_t right, int32_t y) {
    constexpr int32_t kWidth = 62;
    const CityData* home =
        CityData::Find(chara.Check(Character::FLAG_RESIDENT) ? CityData::ID_MY : chara.city_);
    // The width that the name took up decides where the icon ends, 3 to the left of it.
    const float width = g.DrawText(home ? home->name_ : String(u"------"), right, y, -kWidth, kFromRight);
    if (home)
        R::Com::CityIcon()->DrawAnchor(g, right - width - 3, y + 6, home->icon_,
                                       kFromRight | Graphics::ANCHOR_MIDDLE);
}

void DrawSatisfaction(const SubForm& w, Graphics& g, int32_t left, int32_t right, int32_t y) {
    // An invited guest is judged by a satisfaction of his own, which the person holds. Value and
    // maximum must come from the same source, so both depend on this flag.
    const bool isInvited = w.human_ && w.human_->IsInvited();
    const int32_t value = isInvited ? w.human_->inviteSatisfaction_ : w.chara_->satisfaction_;
    const int32_t max = isInvited ? w.human_->GetInviteSatisfactionMax() : w.chara_->GetSatisfactionMax();
    g.DrawString(max == -1 ? String(u"---") : String::Of(value) + u"/" + String::Of(max), right, y,
                 kFromRight);

    const int32_t x = left + 8, width = right - x;
    // A maximum of -1 means that there is none: the text shows dashes and the bar is full.
    // Otherwise 30 of 120 is 25 percent, and a width of 100 gives a bar of 95 * 25 / 100 = 23. The
    // clamp keeps the bar in its frame when the value exceeds the maximum.
    const int32_t percent = max == -1 ? 100 : std::clamp(Percent(value, max), 0, 100);
    R::Com::EstimationGague()->DrawHorizontalLayer(g, x, y + 15, width, 0, 0);
    R::Com::EstimationGague()->DrawRepeat(g, x + 2, y + 17, (width - 5) * percent / 100, -1, 1);
    R::Com::EstimationStar()->DrawAnchor(g, x - 2, y + 19, 0, kCentred);
}

void DrawParticulars(const SubForm& w, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kPitch = 18;
    const int32_t left = window.Box.Left + 62, right = window.Area.Right(), top = window.Box.Top + 7;
    int32_t y = top;
    // exchange hands over the current y and moves it on by one line, so the captions stand at 0,
    // 18, 36 and 54 below the top. The values below use the same multiples of kPitch and must keep
    // this order.
    for (const String& label : {String(u"客層"), String(u"居住"), String(u"ファン"), String(u"満足度")})
        DrawCaption(g, label, left, std::exchange(y, y + kPitch));
    g.SetColor(kInk);
    // A customer without a known zone leaves this line blank after its caption.
    if (const auto* zone = data::CustomerZone::Find(w.chara_->customerZone_))
        g.DrawText(zone->name_, right, top, -85, kFromRight);
    DrawHome(*w.chara_, g, right, top + kPitch);
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(), w.chara_->repeater_, right, top + 2 * kPitch + 6, 0,
                            kFromRight | Graphics::ANCHOR_MIDDLE);
    DrawSatisfaction(w, g, left, right, top + 3 * kPitch);
}

String DepartureText(const TimeTable& flight) {
    const auto time = AppData::GetGameCalendar(flight.time_);
    // The whole day number is compared, so the clock time appears only for a flight of the current
    // day. Any other flight gets its year and month.
    if (time.DayNumber() != AppData::GetGameCalendar().DayNumber())
        return SubForm::LT(u"<0>年<1>月", String::Of(time.Year()) + u"\t" + String::Of(time.Month()));
    return SubForm::LT(u"<0>:<1>発",
                       SubForm::Format(time.Hour(), 2) + u"\t" + SubForm::Format(time.Minute(), 2, u'0'));
}

void DrawFlight(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t x = window.Box.Left + 2, y = window.Footer.Y, right = window.Box.Right - 2;
    const TimeTable* flight = w.human_ ? w.human_->plan_.Get() : nullptr;
    DrawFitted(g, u"搭乗予定", x, y, 50, kFromLeft, kHeadingBlue);
    g.SetColor(kInk);
    // Only a departure that still stands is a flight to board. An arrival, a cancelled flight and
    // no plan at all are shown alike, as none.
    if (!flight || flight->type_ != TimeTable::Types::Departure ||
        flight->state_ == TimeTable::States::Canceled)
        return g.DrawString(u"無し", right, y, kFromRight);
    // A flight without a city lacks only the icon. Its number and time are still drawn.
    if (flight->city_) R::Com::CityIcon()->DrawAnchor(g, x + 64, y + 6, flight->city_->icon_, kCentred);
    g.DrawText(flight->GetFlightNo(), x + 76, y, 50, kFromLeft);
    g.DrawText(DepartureText(*flight), right, y, -58, kFromRight);
}

// ---- The log

bool IsPaidIn(const ActionRecord& use, ChipModel::ChargeTypes type) {
    // A use without a model counts as paid in money. DrawUse and DrawTotal both ask here, so a
    // charge shown in money is also part of the total.
    return (use.Model() ? use.Model()->chargeType_ : ChipModel::ChargeTypes::Money) == type;
}

void DrawUse(Graphics& g, const WindowInfo& window, const ActionRecord& use, int32_t y) {
    const int32_t right = window.Area.Right();
    g.DrawText(use.Name, window.Area.X, y, 76, kFromLeft);
    // A satisfaction of -1 means that none was recorded, and its column stays blank. A real 0 is
    // drawn.
    if (use.Satisfaction != -1)
        g.DrawString(SubForm::LT(u"<0>P", use.Satisfaction), right - 70, y, kFromRight);
    // A charge of -1 likewise means none. It is the last column, so nothing more is left to draw.
    if (use.Charge == -1) return;
    if (!IsPaidIn(use, ChipModel::ChargeTypes::Point))
        return g.DrawString(SubForm::YEN(use.Charge), right, y, kFromRight);
    const String points = SubForm::LT(u"<0>P", use.Charge);
    g.DrawString(points, right, y, kFromRight);
    // The icon ends 2 to the left of the points, so their width has to be measured first. The
    // scale is halved only after that, or the text would shrink as well.
    const int32_t iconEnd = right - g.StringWidth(points) - 2;
    const auto half = pushed::Scale(g, 0.5f);
    R::Com::Point()->DrawAnchor(g, iconEnd, y + 5, kFromRight | Graphics::ANCHOR_MIDDLE);
}

void DrawTotal(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t y) {
    int64_t paid = 0, satisfaction = 0;
    for (const ActionRecord& use : Log(w)) {
        // Charges in points are left out, since the total is an amount of money. Charges of 300 in
        // money, 5 in points and -1 give 300. Satisfaction is added up for all uses that have one,
        // however they were paid.
        if (use.Charge != -1 && IsPaidIn(use, ChipModel::ChargeTypes::Money)) paid += use.Charge;
        if (use.Satisfaction != -1) satisfaction += use.Satisfaction;
    }
    DrawRule(g, window, y - 2, 2, kRuleBrown);
    DrawCaption(g, u"合計", window.Area.X, y + 1);
    g.DrawString(SubForm::LT(u"<0>P", satisfaction), window.Area.Right() - 70, y + 1, kFromRight);
    g.DrawString(SubForm::YEN(paid), window.Area.Right(), y + 1, kFromRight);
}

void DrawLog(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const auto small = pushed::FontSize(g, kRowFont);
    DrawCaption(g, u"施設", window.Area.X, window.Header.Y);
    DrawCaption(g, u"満足", window.Area.Right() - 70, window.Header.Y, kFromRight);
    DrawCaption(g, u"料金", window.Area.Right(), window.Header.Y, kFromRight);
    DrawFootnote(g, window, u"利用した施設の履歴です");
    // The scroll bar, the visible rows and Update all take their count from LogRows. If they
    // differed, the total could not be reached.
    SubForm::DrawScroll(g, window, LogRows(w), kLogRows.rows, 0, -1);
    g.SetColor(kInk);
    for (const Row& row : RowsInSight(w, window, kLogRows, LogRows(w))) {
        // The index just past the last use has no entry, and that null marks the row of the total.
        // With three uses, rows 0 to 2 are uses and row 3 is the total.
        const ActionRecord* use = EntryAt(Log(w), row.index);
        use ? DrawUse(g, window, *use, row.y) : DrawTotal(w, g, window, row.y);
    }
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, u"お客の情報", {.wider = -10, .taller = -15, .page = w.page_, .pages = Pages(w)});
    // The log uses the header and the footer for its own captions and note, so nothing of the
    // first page may be drawn with it.
    if (w.page_ == CUSTOMERINFOPAGE_LOG) return DrawLog(w, g, window);
    DrawName(w, g, window);
    DrawFigure(w, g, window.Box.Left + 30, window.Box.Top + 58);
    DrawParticulars(w, g, window);
    DrawFlight(w, g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.update = Update, .draw = Draw, .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::customer_info
