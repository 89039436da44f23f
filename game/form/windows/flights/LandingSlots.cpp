// The airport's landing slots and the airlines that hold them; select_ is a slot.
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::landing_slots {
namespace {

using namespace travel;
using data::Character;
using data::EventData;

// Rows of height 38 at a step of 42 leave a gap of 4.
constexpr RowStyle kRows{.rows = SubForm::SHOW_SLOT_H, .top = 6, .step = 42, .height = 38};

// Null if the slot is free.
AirlineData* HolderOf(const SubForm& w, int32_t slot) {
    // A slot holds the id of an airline, or -1 if it is free, and no airline is found for -1.
    return AirlineData::Find(w.apdat_->landingSlot_[slot]);
}

void Prepare(SubForm& w) {
    if (AppData::CheckAlreadyEvent(EventData::ID_LANDINGSLOT_FULL))
        AppData::KillEvent(EventData::ID_LANDINGSLOT_FULL);
    if (!AppData::CheckAlreadyEvent(EventData::ID_SLOT_EXPLAIN, EventData::ID_SLOT_EXPLAIN_EMPTY)) {
        const int64_t known = std::ssize(AirlineData::data().Where(data::IsFound<AirlineData>));
        // The explanation depends on how many airlines are known: with none or one it is
        // ID_SLOT_EXPLAIN_EMPTY, from two on ID_SLOT_EXPLAIN. Both receive the number as text.
        AppData::ExecEvent(known < 2 ? EventData::ID_SLOT_EXPLAIN_EMPTY : EventData::ID_SLOT_EXPLAIN,
                           String::Of(known));
    }
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_SLOT);
}

// Works on the game's own array, so a contract takes effect as soon as the window of airlines
// closes.
void ChooseAirline(SubForm& w, int32_t slot) {
    Array<int32_t>& slots = w.apdat_->landingSlot_;
    std::vector<int32_t> offered;
    for (const AirlineData* airline : AirlineData::data().Where(data::IsFound<AirlineData>)) {
        // An airline can hold one slot at a time, but the holder of this one is offered so that
        // its contract can be ended. With the slots 3, 5 and -1, airline 3 is offered for the
        // first slot but not for the third, and airline 5 for neither.
        const bool isElsewhere = airline->id_ != slots[slot] && std::ranges::count(slots, airline->id_) > 0;
        if (airline->IsCompany() && !isElsewhere) offered.push_back(airline->id_);
    }
    // The window of airlines shows one on each page and can't be opened with an empty list.
    if (offered.empty()) return ToastDone(w.LT(u"全ての航空会社と契約済みです"));

    const auto choice = New<SubForm>(SubForm::TYPE_AIRLINE_SELECT);
    choice->list1_ = Ints::Of(offered);
    // Null for a free slot, which tells the window that nobody loses a contract.
    choice->airline_ = HolderOf(w, slot);
    // Three outcomes: -1 means that the window was left without a choice, and the slot stays as it
    // is; kNothingChosen frees the slot by writing -1; anything else is the id of the new holder.
    w.Push(choice, [&slots, slot](const auto& closed) {
        if (closed.result_ != -1) slots[slot] = closed.result_ == kNothingChosen ? -1 : closed.result_;
    });
}

void Update(SubForm& w) {
    const int32_t slots = w.apdat_->GetSlotNum();
    w.ScrollControl(slots, kRows.rows);
    if (Selects()) return ChooseAirline(w, w.select_);
    // What follows happens on leaving the window and not in each frame: the advice is given for
    // the home city of every airline that now holds a slot.
    if (!Soft::MODORU) return;
    for (int32_t slot = 0; slot < slots; slot++)
        if (const AirlineData* airline = HolderOf(w, slot))
            AdviseSecurityCheck(CityData::Find(airline->city_));
    w.Close();
}

void DrawHolder(Graphics& g, const WindowInfo& window, const Row& row, const AirlineData& airline) {
    constexpr int32_t kCityWidth = 41 + kRoomForCityNames;
    const int32_t left = window.Box.Right - 92 - kRoomForCityNames, right = window.Box.Right - 12;
    g.DrawText(airline.name_, window.Box.Left + 47, row.y + 14, 58, 0);
    DrawCaption(g, u"航空コード", left, row.y + 7);
    g.DrawString(airline.code_, right, row.y + 7, kFromRight);
    const CityData* base = CityData::Find(airline.city_);
    // Name and code are drawn by now; an airline whose city isn't found goes without the line for
    // its base.
    if (!base) return;
    DrawCaption(g, u"拠点", left, row.y + 22);
    // The width actually drawn decides where the icon goes. With right at 218 and a name 30 wide,
    // the icon ends at 218 - 30 - 2 = 186.
    const float width = g.DrawText(base->name_, right - kCityWidth, row.y + 22, kCityWidth, kFromRight);
    DrawCityIcon(g, *base, right - width - 2, row.y + 20, kFromRight);
}

void DrawSlot(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row) {
    const int32_t left = window.Box.Left, width = window.Box.Width();
    DrawCard(g, left + 5, row.y, width - 9, kRows.height + 1);
    if (row.isChosen) g.FillRoundRect(left + 8, row.y + 3, width - 16, 32, 3, Window::SelectBackColor());
    // A slot whose colour has no entry in the table is drawn without a stripe.
    if (const int32_t* stripe = EntryAt(AirplaneData::COLORRGBS, w.apdat_->landingSlotColor_[row.index]))
        g.FillRect(left + 11, row.y + 23, 22, 2, *stripe);
    // Slots count from 0 inside the game and from 1 for the player.
    DrawCaption(g, w.LT(u"No.<0>", row.index + 1), left + 12, row.y + 14);
    g.SetColor(row.ink);
    if (const AirlineData* airline = HolderOf(w, row.index)) {
        DrawHolder(g, window, row, *airline);
    } else {
        g.DrawString(u"--------", left + 47, row.y + 14);
    }
    // Stands after both branches, so that a free slot can be tapped just like one that is held.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, left + 5, row.y, width - 10, kRows.height,
                       w.Tv(GameView::VALUE_SELECT, row.index));
}

// Head and shoulders, above the number of his fans.
void DrawResident(Graphics& g, int32_t x, int32_t y, const Character& resident) {
    constexpr int32_t kSmallStranger = 2;
    const bool isFound = IsFound(resident);
    {
        const auto small = pushed::Scale(g, 0.8f);
        // Leaves before the number is drawn, so a stranger's fans aren't shown either.
        if (!isFound) return R::Game::Unknown()->Draw(g, x, y, kSmallStranger, -1);
        // Copies, because the local coordinates are put into them, while the number below still
        // needs x and y as they were.
        int32_t localX = x, localY = y;
        const auto asOne = pushed::LocalCoordinates(g, localX, localY);
        ui::AppDraw::DrawChara(g, localX, localY - 3, R::Body::BUSTUP, 0, resident);
    }
    // The block above has ended its scale of 0.8 by now, so the number is drawn at half size and
    // not at half of 0.8.
    const auto tiny = pushed::Scale(g, 0.5f);
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(), resident.repeater_, x, y - 2, 0, kAround);
}

// In a wide window the soft keys cover both ends of this line, so it begins and ends further inside.
void DrawBase(Graphics& g, const WindowInfo& window, const CityData& city) {
    constexpr int32_t kUnderKeys = 8;
    const int32_t y = window.Footer.Y;
    DrawCityIcon(g, city, window.Box.Left + kUnderKeys, y);
    DrawCaptionIn(g, city.name_, window.Box.Left + kUnderKeys + 18, y, 44 + kRoomForCityNames);
    DrawCaption(g, u"住民", window.Box.Right - 94, y, kFromRight);
    // The faces stand 17 apart, beginning 82 from the right edge, then 65, then 48.
    for (int32_t i = 0; const Character* resident : MainResidents(city))
        DrawResident(g, window.Box.Right - 82 + 17 * i++, y + 12, *resident);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(u"スロット"), {.wider = kRoomForCityNames});
    ui::AppDraw::DrawResident(g, window.Area.X + 6, window.Header.Y + 12, R::Resident::BUSTUP, 0,
                              Character::Get(Character::ID_TAVISA));
    DrawCaptionIn(g, w.LT(u"航空会社の発着枠を変更します"), window.Area.X + 20, window.Header.Y, 172,
                  kFromLeft);
    {
        // The block ends the small font after the rows, so that the footer has the normal size.
        const auto small = pushed::FontSize(g, kRowFont);
        for (const Row& row : RowsInSight(w, window, kRows, w.apdat_->GetSlotNum()))
            DrawSlot(w, g, window, row);
    }
    // The footer speaks of the selected slot: a note if it is free, otherwise the home city of its
    // holder. If that city isn't found, the footer stays empty.
    const AirlineData* airline = HolderOf(w, w.select_);
    if (!airline) return DrawFootnote(g, window, w.LT(u"空きスロットです"));
    if (const CityData* base = CityData::Find(airline->city_)) DrawBase(g, window, *base);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::landing_slots
