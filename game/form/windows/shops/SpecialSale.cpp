// The pedlar's visit: a card for each of the game's special sales, of which select_ is explained. He comes
// unasked, so none is chosen until the player moves. He leaves for half a year when the window closes.
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/GameMap.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/Util.h"

namespace tarnwick::form::special_sale {
namespace {

using data::Character;
using data::ChipModel;
using data::EventData;
using data::ItemData;
using data::PartsData;
using game::Parts;
using ui::DataPack;

struct State {
    bool hasJustBought = true;  // at first, too: the game may have been saved right after the last purchase
};

bool IsLeft(const Ref<DataPack>& offer) {
    return offer->Num() > 0;
}

// The offers belong to the game's data and not to State, so they don't depend on this window. The
// reference gives access to the list itself: a number set to 0 by Buy is the one that the cards
// and IsLeft see.
std::vector<Ref<DataPack>>& Offers(const SubForm& w) {
    return w.apdat_->specialSales_;
}

int32_t PriceOf(const DataPack& offer) {
    return offer.Argi[0];
}

void Prepare(SubForm& w) {
    LeaveRow(w);
    // New offers are made only if there are none. Those that are already there are kept, with the
    // sold ones still at 0.
    if (Offers(w).empty()) w.apdat_->MakeSpecialSale();
    for (const Ref<DataPack>& offer : Offers(w))
        if (const auto parts = offer->Get<Parts>()) parts->Data()->saleNum_++;
}

// When the player gets his first part, one facility that it fits is named as an example, if possible one that
// he has built.
void ExplainParts(SubForm& w, const Parts& parts) {
    // For a part that fits no facility, the function returns before it tries the event. Otherwise
    // the first built model in the list is the example, or simply the first model if none is
    // built.
    const std::vector<ChipModel*> models = parts.Data()->GetEquipModels();
    if (models.empty()) return;
    const auto built = std::ranges::find_if(
        models, [&](const ChipModel* model) { return w.apdat_->map_().GetModelNum(model->id_) > 0; });
    const ChipModel& example = *(built == models.end() ? models.front() : *built);
    // The event takes one string, so a tab separates the name of the part from that of the
    // facility.
    AppData::TryExecEvent(EventData::ID_GET_PARTS, parts.GetName() + u"\t" + example.name_);
}

void Introduce(SubForm& w, const Parts& parts) {
    ExplainParts(w, parts);
    const auto notice = New<SubForm>(SubForm::TYPE_NEW_PARTS);
    // The notice gets a Parts object of its own, made from the one that was sold.
    notice->parts_ = New<Parts>(parts);
    w.Push(notice);
}

void Present(SubForm& w, const Ref<DataPack>& offer) {
    const auto gift = New<SubForm>(SubForm::TYPE_GIFT);
    gift->data_ = offer;
    gift->arg1_ = SubForm::kPaidPresent;
    gift->chara_ = &Character::Get(Character::ID_POMMO);
    w.Push(gift);
}

void Buy(SubForm& w, State& state, const Ref<DataPack>& offer) {
    // The card of a sold offer can still be chosen, but choosing it does nothing.
    if (offer->Num() < 1) return;
    if (RefuseUnlessPaid(PriceOf(*offer))) return;
    // Each offer is sold once, so its number goes straight to 0. This happens after the test for
    // money, so a refused offer stays for sale.
    offer->SetNum(0);
    w.apdat_->SubMoney(PriceOf(*offer), AppData::REPORT_SHOP);
    state.hasJustBought = true;
    const auto item = offer->Get<ItemData>();
    const auto parts = offer->Get<Parts>();
    // This must be read before ChangeState below, or no part would ever count as new. A new part
    // is introduced in a window of its own, while a known part or an item is handed over as a
    // gift.
    const bool isNew = parts && parts->Data()->state_ == PartsData::STATE_UNFINDED;
    if (item) item->AddStock(1);
    if (parts) game::Store::GetInstance().Add(*parts);
    if (isNew) parts->Data()->ChangeState(PartsData::STATE_FINDED);
    isNew ? Introduce(w, *parts) : Present(w, offer);
}

void MoveFinger(SubForm& w) {
    const auto count = static_cast<int32_t>(Offers(w).size());
    // While nothing is chosen, select_ is negative and the arrows enter the cards from one end.
    // With three cards, left or up goes to 2 and right or down to 0. After that, TurnWithArrows
    // moves on from card to card.
    if (w.select_ >= 0) return TurnWithArrows(w.select_, count);
    if (Repeats(Canvas::KEY_LEFT) || Repeats(Canvas::KEY_UP)) w.select_ = count - 1;
    if (Repeats(Canvas::KEY_RIGHT) || Repeats(Canvas::KEY_DOWN)) w.select_ = 0;
}

void Update(SubForm& w, State& state) {
    // The exchange comes first, so the flag is cleared even when something is left, and the offers
    // are looked at only in the first update and in the one after a purchase. When the last card
    // is sold, Buy still shows what was bought, and the next update here closes the window.
    if (std::exchange(state.hasJustBought, false) && std::ranges::none_of(Offers(w), IsLeft))
        return w.Close();
    MoveFinger(w);
    if (const auto* offer = Chosen(w, Offers(w)); offer && Selects()) return Buy(w, state, *offer);
    if (Soft::MODORU) w.Close();
}

void Finish(SubForm& w) {
    w.apdat_->EndSpecialSale();
}

// ---- Drawing

void DrawCard(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t index) {
    using velto::teskel::surface::TouchOption;
    constexpr int32_t kHeight = 70;
    const DataPack& offer = *Offers(w)[index];
    // The width is divided by the fixed number of sales, not by the number of offers, so the place
    // of a card depends on its index alone.
    const auto card =
        ui::Util::GetDivisionArea(window.Box.Left, window.Box.Right, 5, index, AppData::SPECIALSALE_NUM);
    const int32_t top = window.Box.Top + 10;
    const bool isChosen = index == w.select_;
    const int32_t ink = isChosen ? Window::SelectTextColor() : kInk;
    // The name needs its namespace, because ordinary lookup would stop at the DrawCard of this
    // namespace.
    form::DrawCard(g, card.Left, top, card.Width(), kHeight);
    if (isChosen)
        g.FillRoundRect(card.Left + 3, top + 3, card.Width() - 6, kHeight - 6, 2, Window::SelectBackColor());
    // The index is joined to VALUE_SELECT by its bits, so it must stay below those that the
    // constant uses.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, card.Left, top, card.Width(), kHeight,
                       GameView::VALUE_SELECT | index, TouchOption::Create(TouchOption::FLAG_MARKER));
    {
        // The block ends the double scale before the name and the price are drawn.
        const auto large = pushed::Scale(g, 2);
        ui::AppDraw::DrawIcon(g, card.Center() - 16, top + 21, offer);
    }
    const auto small = pushed::FontSize(g, 9);
    DrawFitted(g, offer.Name(), card.Center(), top + 7, card.Width() - 8, kAround, kInk);
    const bool isSold = offer.Num() < 1;
    DrawFitted(g, isSold ? String(u"売り切れ") : SubForm::YEN(PriceOf(offer)), card.Center(), top + 56,
               card.Width() - 8, kAround, isSold || !AppData::CheckMoney(PriceOf(offer)) ? kTooDear : ink);
    if (isChosen) R::Com::FingerR()->Draw(g, card.Left + 2, top + 40);
}

// As many as fit.
String NamesOf(const Graphics& g, const std::vector<ChipModel*>& models, int32_t width) {
    String names = u"";
    for (const ChipModel* model : models) {
        const String longer =
            (names.Length() > 0 ? names + SubForm::LT(u"、") : names) + SubForm::LT(model->name_);
        // The dots aren't measured, so the caller has to leave room for them. If two names take 80
        // of 100 and a third would make it 120, the result is the two names and the dots. If even
        // the first is too wide, only the dots remain.
        if (g.StringWidth(longer) > width) return names + u"...";
        names = longer;
    }
    return names;
}

void DrawDetails(Graphics& g, const WindowInfo& window, const DataPack& offer) {
    const auto& area = window.Area;
    const auto parts = offer.Get<Parts>();
    // With a part, the text begins 8 higher to make room for the line of facilities below it.
    DrawExplanation(g, offer.GetExplain(), area.X, window.Box.Top + (parts ? 95 : 103), area.Width, 26);
    if (!parts) return;
    const String caption = SubForm::LT(u"装備可能な施設");
    DrawCaption(g, caption, area.X, area.Bottom() - 5);
    // The widths are measured in the current font, which Draw has set to kRowFont by then. The 20
    // taken off keep the names away from the caption and leave room for the dots.
    g.DrawString(NamesOf(g, parts->Data()->GetEquipModels(), area.Width - g.StringWidth(caption) - 20),
                 area.Right(), area.Bottom() - 5, kFromRight, kInk);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, u"ポンモ商会",
                      {.taller = -5,
                       .header = -1,
                       .footer = 4,
                       .flags = Window::Flags::HideBox | Window::Flags::InvalidTouchClose});
    const auto& box = window.Box;
    for (int32_t index = 0; index < std::ssize(Offers(w)); index++)
        DrawCard(w, g, window, index);
    // The window's own box is hidden, and a smaller one is drawn here. The cards end 10 + 70 = 80
    // below the top, so a gap of 8 stays between them and this box. It is empty while nothing is
    // chosen.
    window.DrawBox(box.Left, box.Top + 88, box.Width(), box.Height() - 88);
    const auto small = pushed::FontSize(g, kRowFont);
    if (const auto* offer = Chosen(w, Offers(w))) DrawDetails(g, window, **offer);
    ui::AppDraw::DrawResident(g, box.Left + 10, window.Footer.Y + 16, R::Resident::BUSTUP, 0,
                              Character::Get(Character::ID_POMMO));
    g.SetColor(kHeadingBlue);
    ui::Fukidashi::ShowSideFukidashi(g, box.Left + 20, window.Footer.Y + 2, box.Width() - 20,
                                     SubForm::LT(u"欲しい商品を選んでください。"));
}

}  // namespace

// Only Update needs the State, so the other functions are entered without WithState.
extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = WithState<Update>, .draw = Draw, .finish = Finish};

}  // namespace tarnwick::form::special_sale
