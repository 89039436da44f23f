// The airlines of list1_, one on each page, for a landing slot that airline_ holds or that is free. The
// result is the id of the one with which a contract was made, or kNothingChosen when the holder's was ended.
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::airline_choice {
namespace {

using namespace travel;
using data::Character;

// The page number is the index in list1_, so the list must not be empty; LandingSlots doesn't open
// this window without an airline to offer. The reference leads to the shared entry, which is why
// Update can compare addresses.
AirlineData& ShownAirline(const SubForm& w) {
    return AirlineData::Get(w.list1_[w.page_]);
}

void Prepare(SubForm& w) {
    // Opens on the page of the present holder. If he isn't in the list, the negative answer of the
    // search becomes page 0, and for a free slot page_ stays as it was.
    if (w.airline_) w.page_ = std::max(AppData::SearchInteger(w.list1_, w.airline_->id_), 0);
}

// The player may sign even if he can't pay: without any airline he would never earn money again. An airline
// that holds the slot already loses it.
void Sign(SubForm& w, AirlineData& airline) {
    // The preset passed is kNo if another airline would lose the slot, and kYes if the slot is
    // free. The answer comes later, so the function captures the airline's shared entry and the
    // window, not copies of them.
    w.Ask(u"費用を支払い、\n契約を結びます", w.airline_ ? SubForm::kNo : SubForm::kYes, [&w, &airline] {
        w.apdat_->SubMoney(airline.contractFee_, AppData::REPORT_ETC);
        const auto notice = New<SubForm>(SubForm::TYPE_AIRLINE_CONTRACT);
        notice->airline_ = &airline;
        // Set before the notice takes over, so that the id is there when the opener reads the
        // result. The slot itself is not written here; the opener does that.
        w.result_ = airline.id_;
        w.GiveWayTo(notice);
    });
}

// Called just for the airline that holds the slot, so airline_ is not null here.
void Terminate(SubForm& w) {
    // Counts the slots in use, where -1 is a free one. With 3, -1, -1 the count is 1 and the
    // contract must stay; with 3, 5, -1 it is 2 and the question is asked.
    if (std::ranges::count_if(w.apdat_->OpenSlots(), [](int32_t id) { return id != -1; }) < 2)
        return Refuse(w, w.LT(u"最後の１つは解除出来ません"));
    w.Ask(w.LT(u"<0>との\n契約を解除します", w.airline_->name_), SubForm::kNo, [&w] {
        w.Push(w.LT(u"契約を解除しました"));
        // A plain Close would look to the opener like the back key, and the slot would keep its
        // airline.
        w.Close(kNothingChosen);
    });
}

void Update(SubForm& w) {
    TurnWithArrows(w.page_, w.list1_.Length());
    // The same key signs or ends a contract, depending on the page shown. For a free slot airline_
    // is null and equals no entry, so each page leads to Sign.
    if (Selects()) return &ShownAirline(w) == w.airline_ ? Terminate(w) : Sign(w, ShownAirline(w));
    if (Soft::MODORU) w.Close();
}

void DrawHeader(Graphics& g, const WindowInfo& window, const AirlineData& airline, const CityData& base) {
    const int32_t right = window.Area.Right(), y = window.Header.Y;
    g.SetColor(kInk);
    g.DrawText(airline.name_, window.Box.Left + 5, y, 80, kAround);
    DrawCaption(g, u"拠点", right - 70, y, kFromRight);
    DrawCityIcon(g, base, right - 62, y);
    g.DrawText(base.name_, right - 44, y, 55, 0);
}

void DrawPortrait(Graphics& g, const WindowInfo& window, const AirlineData& airline) {
    const auto& box = window.Box;
    const int32_t x = box.Left + 45;
    {
        const AirplaneData& model = AirplaneData::Get(airline.plane_);
        // The block limits the shrinking to the aircraft; the badge and the code below it are
        // drawn at normal size.
        const auto fitted = ShrinkToFit(g, model, box.Height() - 62, 42);
        DrawAircraft(g, model, airline.GetColor(-1), x, box.Bottom - 60);
    }
    if (airline.new_) DrawNewBadge(g, box.Left + 2, box.Top - 1);
    DrawCaption(g, u"航空コード", x, box.Bottom - 32, kAround);
    g.DrawString(airline.code_, x, box.Bottom - 18, kAround, kInk);
}

void DrawPassenger(Graphics& g, const WindowInfo& window, int32_t y, const Character& resident) {
    // Kept free at the right edge for the number of fans, so that a long name is cut before it.
    constexpr int32_t kThreeDigits = 24;
    const int32_t x = window.Box.Left + 108, right = window.Area.Right();
    // A resident who isn't found shows neither face, name nor fans. The question marks or dashes
    // depend on FLAG_CITY_FIND, and the return comes before anything that would tell who he is.
    if (!IsFound(resident)) {
        const String hint =
            resident.Check(Character::FLAG_CITY_FIND) ? SubForm::LT(u"？？？？") : u"--------";
        return g.DrawString(hint, x, y, Graphics::ANCHOR_DEFAULT, Graphics::GRAY);
    }
    ui::AppDraw::DrawChara(g, x - 14, y + 12, R::Body::BUSTUP, 0, resident);
    g.SetColor(kInk);
    g.DrawText(NameAtHome(resident), x, y, right - kThreeDigits - x, 0);
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(), resident.repeater_, right, y, 0, kFromRight);
}

void DrawPassengers(Graphics& g, const WindowInfo& window, const CityData& base) {
    const int32_t left = window.Box.Left + 95, right = window.Area.Right(), top = window.Area.Y;
    DrawCaption(g, u"主な乗客", left, top);
    DrawCaption(g, u"ファン", right, top, kFromRight);
    g.FillRect(left, top + 12, right - left, 1, Window::BorderColor());
    // The lines are 18 apart: the first resident stands at top + 22, the second at top + 40, the
    // third at top + 58.
    for (int32_t i = 0; const Character* resident : MainResidents(base))
        DrawPassenger(g, window, top + 22 + 18 * i++, *resident);
}

// Makes the same distinction as Update, so that the command on show is the one that the key
// carries out.
void DrawTerms(const SubForm& w, Graphics& g, const WindowInfo& window, const AirlineData& airline) {
    const int32_t y = window.Footer.Y;
    g.SetColor(kInk);
    // Ending a contract costs nothing, so the fee is left out and the command moves to the middle.
    if (&airline == w.airline_) {
        window.DrawCommand(w.LT(u"契約を解除する"), kMiddle, y, GameView::VALUE_DUMMY);
        return;
    }
    DrawCaption(g, u"費用", window.Box.Left + 5, y);
    // Red is a warning and no more, since Sign goes ahead without enough money.
    g.DrawString(w.YEN(airline.contractFee_), kMiddle, y, kFromRight,
                 AppData::CheckMoney(airline.contractFee_) ? kInk : Graphics::RED);
    // Centred in the room that the fee leaves: with kMiddle at 120 and the box ending at 230, the
    // command stands at (130 + 230) / 2 = 180.
    window.DrawCommand(w.LT(u"契約する"), (kMiddle + 10 + window.Box.Right) / 2, y, GameView::VALUE_DUMMY);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(
        &g, w.LT(u"航空会社の選択"),
        {.wider = HasLongWords() ? 20 : 0, .taller = -12, .page = w.page_, .pages = w.list1_.Length()});
    AirlineData& airline = ShownAirline(w);
    const CityData& base = CityData::Get(airline.city_);
    DrawHeader(g, window, airline, base);
    DrawTerms(w, g, window, airline);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawPortrait(g, window, airline);
    DrawPassengers(g, window, base);
    // Comes after DrawPortrait has looked at new_, so that marking the airline can't take the
    // badge out of this frame. Airlines on pages that were never shown stay unmarked.
    airline.SetRead(true);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace tarnwick::form::airline_choice
