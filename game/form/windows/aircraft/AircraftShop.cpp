// The aircraft on sale, one model on each page. The laboratory opens this window, too, with a single model
// (planeData_) and the item_ that develops it: then it only asks the player whether he wants it. The result
// is 1 for his yes, and for a purchase.
#include "game/S.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/aircraft/Dealings.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::aircraft_shop {
namespace {

using namespace travel;
using data::EventData;

constexpr int32_t kAgreed = 1;

struct State {
    Ints models;  // one on each page
};

// Null when the page has no entry, as when nothing is on sale. Update and Draw both depend on that
// test.
AirplaneData* ShownModel(const SubForm& w, const State& state) {
    const int32_t* id = EntryAt(state.models, w.page_);
    return id ? &AirplaneData::Get(*id) : nullptr;
}

std::vector<int32_t> ModelsOnSale() {
    std::vector<int32_t> ids;
    for (const AirplaneData& model : AirplaneData::data())
        if (model.sale_) ids.push_back(model.id_);
    // The balloon is offered by its stock and not by sale_, and it takes the last page.
    if (S::TakeVeltoballoon() > 0) ids.push_back(AirplaneData::ID_VELTOBALLOON);
    return ids;
}

void Prepare(SubForm& w, State& state) {
    // The list is made once, when the window opens, so the pages don't shift under the player
    // while he turns them. A planeData_ given by the opener replaces the whole offer with that one
    // model.
    state.models = Ints::Of(w.planeData_ ? std::vector{w.planeData_->id_} : ModelsOnSale());
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_PLANE_SHOP);
}

void Develop(SubForm& w) {
    // Both conditions have to hold before the window closes with kAgreed. If either fails, this
    // function returns without an agreement, and the opener sees none.
    if (RefuseUnlessPaidInPoints(w.item_->GetResearchCost(), u"研究ポイントが不足しています")) return;
    if (!w.apdat_->HasHangarForAnother()) return AppData::ExecEvent(EventData::ID_LACK_HANGAR);
    w.Close(kAgreed);
}

void Order(SubForm& w, AirplaneData& model) {
    // BuyPlane doesn't look at the balance, so it has to be checked here, before the player is
    // asked. A lack of money is reported ahead of a lack of hangars.
    if (!AppData::CheckMoney(model.GetPrice())) return Refuse(w, w.LT(u"費用が足りません"));
    if (!w.apdat_->HasHangarForAnother()) return AppData::ExecEvent(EventData::ID_LACK_HANGAR);

    // The purchase runs only after the player has answered in another window. It holds references,
    // so both this window and the model must still exist by then.
    const auto buy = [&w, &model] {
        dealings::BuyPlane(model);
        w.Close(kAgreed);
    };
    // A model that can't be painted needs a plain confirmation. For the others the choice of a
    // colour is the confirmation, and no further question follows.
    if (!model.Check(AirplaneData::FLAG_COLOR)) {
        w.Ask(w.LT(u"<0>を購入します", model.GetModelAndName()), SubForm::kYes, buy);
        return;
    }
    const auto livery = New<SubForm>(SubForm::TYPE_AIRPLANE_COLOR_SELECT);
    livery->planeData_ = &model;
    // This makes the colour window word its button as a purchase and choose who asks the question.
    livery->arg1_ = SubForm::kPaintForPurchase;
    w.Push(livery, [buy](const auto& closed) {
        // A chosen colour gives 0, so 0 has to count as consent. Only -1 stands for a window that
        // was left without a choice.
        if (closed.result_ != -1) buy();
    });
}

void Update(SubForm& w, State& state) {
    // Pages turn before the model is looked up, so a press in the same update applies to the page
    // that was just reached.
    TurnWithArrows(w.page_, state.models.Length());
    // The item_ decides what a press means: with it the model is developed, without it bought.
    // When there is no model, only the key to go back has an effect.
    if (AirplaneData* model = ShownModel(w, state); model && Selects())
        return w.item_ ? Develop(w) : Order(w, *model);
    if (Soft::MODORU) w.Close();
}

void DrawFigures(Graphics& g, const WindowInfo& window, const AirplaneData& model) {
    constexpr std::u16string_view kCaptions[] = {u"航続距離", u"燃費", u"ｻｰﾋﾞｽ力", u"座席数"};
    // Lines are 16 apart, so the fourth begins 48 below the top of the area. The order of the
    // captions above must match the line numbers used for the values below.
    const auto lineAt = [&](int32_t line) { return window.Area.Y + 16 * line; };
    for (int32_t line = 0; line < std::ssize(kCaptions); line++)
        DrawCaptionIn(g, String(kCaptions[line]), window.Area.X + 100, lineAt(line) + 1, 50);
    const int32_t right = window.Area.Right();
    R::Com::NumColor()->DrawAnchor(g, right, lineAt(0), model.distance_, kFromRight);
    R::Com::RankGrade()->DrawAnchor(g, right, lineAt(1), model.GetFuleCostRank(), kFromRight);
    DrawDigits(g, model.GetService(), right, lineAt(2) + 1, kFromRight);
    g.DrawString(model.GetCapacityText(), right, lineAt(3) + 1, kFromRight, kInk);
}

void DrawCost(const SubForm& w, Graphics& g, const WindowInfo& window, const AirplaneData& model) {
    const int32_t left = window.Area.X + 10, right = window.Area.Right() - 10, y = window.Box.Bottom - 17;
    DrawRule(g, window, y - 7, 5);
    // A model in development costs research points, so the price in money and its colours don't
    // apply.
    if (w.item_) {
        DrawCaption(g, u"消費ポイント", left + 20, y);
        ui::GUtil::DrawNumPointCost(g, w.item_->GetResearchCost(), right, y, kFromRight, false);
        // The smaller scale is set after the cost has been drawn, so that it affects only the
        // icon.
        const auto small = pushed::Scale(g, 0.8f);
        return R::Com::Point()->Draw(g, left, y - 2);
    }
    const int32_t price = model.GetPrice();
    const bool isReduced = AppData::GetWeather() != AppData::Weathers::Sunny;
    // Red outranks blue: a reduced price that the player still can't pay is red. Any weather but
    // sunny counts as reduced.
    const int32_t ink = !AppData::CheckMoney(price) ? Graphics::RED : isReduced ? Graphics::BLUE : kInk;
    DrawCaption(g, u"購入価格", left, y);
    g.DrawString(w.YEN(price), right, y, kFromRight, ink);
}

void DrawModel(const SubForm& w, Graphics& g, const WindowInfo& window, AirplaneData& model) {
    constexpr int32_t kBalloonLower = 12;
    g.DrawString(model.GetModelAndName(), kMiddle, window.Header.Y, kAround, kInk);
    {
        // The balloon's extra 12 also enlarges the room for its height. With the area at 40 and
        // the box at 10, an airplane gets 80 - 10 - 2 = 68 and the balloon 80.
        const int32_t y = window.Area.Y + 40 + (IsBalloon(model) ? kBalloonLower : 0);
        const auto fitted = ShrinkToFit(g, model, y - window.Box.Top - 2, 52);
        DrawAircraft(g, model, model.GetColor(), window.Area.X + 45, y, Shadow::With,
                     PropellerFrame(w.loopCounter_));
    }
    // The page marks the model as read, but saleNew_ remains until Finish. If it were cleared
    // here, the badge would vanish after a single frame.
    if (model.saleNew_) {
        DrawNewBadge(g, window.Box.Left + 2, window.Box.Top - 1);
        model.SetRead(true);
    }
    const auto small = pushed::FontSize(g, kRowFont);
    DrawFigures(g, window, model);
    DrawExplanation(g, model.GetExplain(), window.Box.Left + 5, window.Area.Y + 70, window.Box.Width() - 10,
                    24);
    DrawCost(w, g, window, model);
}

void DrawFooter(const SubForm& w, Graphics& g, const WindowInfo& window, const AirplaneData& model) {
    constexpr int32_t kStockEnd = 90;
    // Only the balloon has a stock, and that matters only for a purchase. The button then moves to
    // the middle of what is left: with the box ending at 210, (90 + 210) / 2 = 150.
    const bool showsStock = !w.item_ && IsBalloon(model);
    g.SetColor(kInk);
    if (showsStock) {
        DrawCaption(g, u"在庫", window.Box.Left + 5, window.Footer.Y);
        g.DrawString(w.LT(u"<0>機", S::TakeVeltoballoon()), kStockEnd - 10, window.Footer.Y, kFromRight);
    }
    const auto [x, y, width, height] = w.DrawCommand(
        g, w.LT(w.item_ ? String(u"研究開始") : u"購入する"),
        showsStock ? (kStockEnd + window.Box.Right) / 2 : kMiddle, window.Footer.Y, kAround, true, 10, true);
    // The touch area is the rectangle that the button reports after drawing, so it follows the
    // button when the stock moves it aside.
    GameView::AddTouch(&g, GameView::ID_DLGCMD, x, y, width, height, 0);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, w.LT(w.item_ ? String(u"新型機の開発") : u"飛行機の購入"),
                                            {.page = w.page_, .pages = state.models.Length()});
    AirplaneData* model = ShownModel(w, state);
    if (!model) return;
    DrawModel(w, g, window, *model);
    DrawFooter(w, g, window, *model);
}

void Finish(SubForm&) {
    // A model whose page the player hasn't seen isn't marked as read, so it keeps its badge for
    // the next visit.
    for (AirplaneData& model : AirplaneData::data())
        if (model.sale_ && model.read_()) model.saleNew_ = false;
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = Finish,
                                    .rows = RowsOf<&State::models>};

}  // namespace tarnwick::form::aircraft_shop
