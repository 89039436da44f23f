// What chipModel_ is to sell: before it is built, or anew in building_. list1_ has the goods of each slot,
// and the result 1 confirms them. Goods that are counted leave the stock as they are chosen; every other way
// out returns to the stock as it was.
#include <algorithm>

#include "game/S.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/goods/Goods.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::goods_slots {
namespace {

using namespace goods;
using data::EventData;
using data::GoodsData;
using data::Ints;
using velto::teskel::surface::TouchOption;

constexpr int32_t kConfirmed = 1;

// Indexing by id needs ids that run from 0 to one less than the number of goods.
struct State {
    Ints stockBefore;  // by the ids of the goods
};

// The row after the last slot: with three slots, 0 to 2 are slots and 3 confirms. Selection, touch
// values and the footer all depend on this numbering.
int32_t ConfirmRow(const SubForm& w) {
    return w.list1_.Length();
}

// Before the facility is built there is nothing to swap, so the choice costs nothing here.
int32_t Cost(const SubForm& w) {
    return w.building_ ? GetGoodsSwapCost(w.list1_, *w.building_) : 0;
}

bool CanPay(int32_t cost) {
    return cost == 0 || AppData::CheckMoney(cost);
}

void Prepare(SubForm& w, State& state) {
    w.list1_ = Ints(w.chipModel_->GetGoodsSlotNum());
    for (int32_t slot = 0; slot < w.list1_.Length(); slot++) {
        // Two nulls are possible: no entry for this slot, or an entry that is empty. Both become
        // kNone.
        GoodsData* const* sold = w.building_ ? EntryAt(w.building_->goods_, slot) : nullptr;
        w.list1_[slot] = sold && *sold ? (*sold)->id_ : kNone;
    }
    // Taken before a choice can be made, because Choose changes stock_ directly in the shared
    // goods data.
    state.stockBefore = Ints(GoodsData::data().Length());
    for (const GoodsData& goods : GoodsData::data())
        state.stockBefore[goods.id_] = goods.stock_;
    S::SetTouchguideGoods(0);
    if (w.building_) return;
    const bool isFirst = !AppData::CheckAlreadyEvent(EventData::ID_GOODS_CUSTOM_FIRST);
    AppData::ExecEvent(isFirst ? EventData::ID_GOODS_CUSTOM_FIRST : EventData::ID_GOODS_CUSTOM,
                       w.chipModel_->name_);
}

void Finish(SubForm& w, State& state) {
    // On confirmation the stock already reflects the choices, so restoring it would hand the goods
    // back.
    if (w.result_ == kConfirmed) return;
    for (GoodsData& goods : GoodsData::data())
        goods.stock_ = state.stockBefore[goods.id_];
}

// ---- Choosing

bool IsOnOffer(const SubForm& w, const GoodsData& goods, int32_t slot) {
    if (!IsFound(goods)) return false;
    // Goods in one of the slots are offered in that slot alone, which prevents duplicates. This
    // comes before the stock test, since the article in the slot may have been the last one and
    // must still be listed.
    if (data::Holds(w.list1_, goods.id_)) return w.list1_[slot] == goods.id_;
    return !goods.Check(GoodsData::FLAG_STOCK) || goods.stock_ > 0;
}

// The rows of the choice; none when there is nothing to choose from.
std::vector<int32_t> Choices(const SubForm& w, int32_t slot) {
    const GoodsData* present = GoodsData::Find(w.list1_[slot]);
    const bool hasHeadings = !w.chipModel_->goodsMulti_;
    std::vector<int32_t> rows;
    // Goods that aren't dishes come first, without a heading.
    for (int32_t category = -1; category < GoodsData::DISHCATE_END; category++) {
        std::vector<int32_t> offered;
        for (const int32_t id : w.chipModel_->goods_) {
            const GoodsData& goods = GoodsData::Get(id);
            if (goods.dishCategory_ == category && IsOnOffer(w, goods, slot)) offered.push_back(id);
        }
        if (offered.empty()) continue;
        if (hasHeadings && category != -1) rows.push_back(kHeading + category);
        if (!hasHeadings && present && present->dishCategory_ == category) rows.push_back(kNone);
        rows.insert(rows.end(), offered.begin(), offered.end());
    }
    if (hasHeadings && present && !rows.empty()) rows.insert(rows.begin(), kNone);
    return rows;
}

void AddToStock(int32_t goodsId, int32_t count) {
    GoodsData* goods = GoodsData::Find(goodsId);
    // An empty slot finds no goods and is passed over, so callers needn't test for kNone.
    if (goods && goods->Check(GoodsData::FLAG_STOCK)) goods->stock_ += count;
}

void Choose(SubForm& w, int32_t slot) {
    const std::vector<int32_t> rows = Choices(w, slot);
    if (rows.empty()) return Refuse(u"設定出来る商品がありません");
    const auto choice = New<SubForm>(SubForm::TYPE_GOODS_SELECT);
    choice->chipModel_ = w.chipModel_;
    choice->list1_ = Ints::Of(rows);
    choice->goods_ = GoodsData::Find(w.list1_[slot]);
    // The old article goes back before the new one is taken, each under the id the slot holds at
    // that moment. Picking the same article again therefore leaves its stock unchanged.
    w.Push(choice, [&w, slot](auto& closed) {
        if (closed.result_ == -1) return;
        AddToStock(w.list1_[slot], 1);
        // kRemoved is needed because kNone has the same value as the -1 that means nothing was
        // chosen.
        w.list1_[slot] = closed.result_ == kRemoved ? kNone : closed.result_;
        AddToStock(w.list1_[slot], -1);
    });
}

void Confirm(SubForm& w) {
    // Worked out once and captured below, so the sum that was checked is the sum that is paid.
    const int32_t cost = Cost(w);
    if (!CanPay(cost)) return Refuse(w, SubForm::LT(u"費用が足りません"));
    if (std::ranges::count(w.list1_, kNone) == w.list1_.Length())
        return Refuse(w, SubForm::LT(u"商品は1つ以上設定してください"));
    w.Ask(w.building_ ? String(u"販売商品を変更します") : String(u"この商品内容で建築します"), SubForm::kYes,
          [&w, cost] {
              // Money is taken after the yes, directly before closing, so declining the question
              // costs nothing.
              if (cost > 0) w.apdat_->SubMoney(cost, AppData::REPORT_FACILITY);
              w.Close(kConfirmed);
          });
}

void Update(SubForm& w) {
    w.ScrollControl(ConfirmRow(w) + 1, ConfirmRow(w) + 1);
    if (Selects()) return Chosen(w, w.list1_) ? Choose(w, w.select_) : Confirm(w);
    // Closes without kConfirmed, so Finish puts the stock back.
    if (Soft::CANCEL || Soft::MODORU) w.Close();
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    if (w.building_) keys.right = Soft::MODORU.Id;
}

// ---- Drawing

void DrawPicture(const SubForm& w, Graphics& g, int32_t boxTop) {
    using enum velto::teskel::ui::Seb::WrapModes;
    const auto frame = R::Event::Box2()->GetBRect();
    const int32_t width = frame.Width * 3 / 4, height = frame.Height * 3 / 4;
    const int32_t x = kMiddle - width / 2, y = boxTop - height - 1;
    R::Event::Box2()->DrawRect(g, x, y, width, height, 0, Scale, Scale);
    // A negative buildFrame_ is drawn as frame 0.
    DrawModelWithin(g, *w.chipModel_, w.building_ ? w.building_->Frame() : std::max(w.buildFrame_, 0),
                    {x + 2, y + 2, width - 4, height - 4});
}

void DrawCaptions(Graphics& g, const WindowInfo& window, int32_t y) {
    const int32_t right = window.Area.Right();
    g.SetColor(kHeadingBlue);
    g.DrawString(u"販売商品", window.Area.X, y);
    g.DrawString(u"人気", right - 70, y, kFromRight);
    g.DrawText(u"相性", right - 72, y, 30, kFromRight);
    g.DrawString(u"レベル", right, y, kFromRight);
    g.FillRect(window.Area.X, y + 14, window.Area.Width, 1);
}

void DrawGoodsCard(const SubForm& w, Graphics& g, const WindowInfo& window, int32_t slot, int32_t y) {
    const int32_t left = window.Box.Left, right = window.Area.Right(), width = window.Box.Width();
    const bool isChosen = slot == w.select_;
    const GoodsData* goods = GoodsData::Find(w.list1_[slot]);
    DrawCard(g, left + 5, y, width - 9, 34);
    if (isChosen) g.FillRoundRect(left + 6, y + 1, width - 12, 31, 2, Window::SelectBackColor());
    if (isChosen && AppData::IsTopForm(w)) R::Com::FingerR()->Draw(g, left, y + 10);
    // There is no scroll bar to leave room for.
    GameView::AddTouch(&g, GameView::ID_SLIST, left + 5, y, width - 10, 33, GameView::VALUE_SELECT | slot,
                       TouchOption::Create()->Margin(5, 5, 2, 2));
    {
        // The scale ends with this block; the texts of the card below are placed in normal size.
        const auto large = pushed::Scale(g, 1.5f);
        DrawSlot(g, left + 10, y + 4, goods ? kGoodsSlot : kEmptySlot);
        // No mark on the icon itself, because DrawWorth shows the fit in its own column.
        if (goods) ui::AppDraw::DrawIcon(g, left + 10, y + 4, *goods, w.chipModel_, -1);
    }
    g.SetColor(isChosen ? Window::SelectTextColor() : kInk);
    if (!goods) return g.DrawString(u"未設定", left + 40, y + 11);

    DrawWorth(g, *goods, *w.chipModel_, right - 75, right - 47, y + 6);
    DrawLevel(g, *goods, right - 35, y + 6, 20);
    g.SetColor(kHeadingBlue);
    g.DrawText(goods->name_, left + 40, y + 6, 60, kFromLeft);
    const auto smaller = pushed::FontSize(g, 9);
    g.SetColor(kInk);
    g.DrawText(goods->explain_, left + 40, y + 18, 152, kFromLeft);
}

void DrawFooter(const SubForm& w, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kCostEnd = 100, kBehindCost = 110;
    const int32_t y = window.Footer.Y;
    if (w.building_) {
        g.DrawString(u"費用", window.Box.Left + 5, y, Graphics::ANCHOR_DEFAULT, kHeadingBlue);
        // The price changes colour by the same test that Confirm uses to refuse.
        g.DrawString(SubForm::YEN(Cost(w)), kCostEnd, y, kFromRight, CanPay(Cost(w)) ? kInk : kTooDear);
    }
    const bool isChosen = w.select_ == ConfirmRow(w);
    g.SetColor(kInk);
    // Beside a price the command is centred between 110 and the right edge: with an edge at 230,
    // at 170.
    window.DrawCommand(u"決定", w.building_ ? (kBehindCost + window.Area.Right()) / 2 : kMiddle, y, 10,
                       isChosen, isChosen, GameView::VALUE_SELECT | ConfirmRow(w),
                       TouchOption::Create(TouchOption::FLAG_TOUCH_F_RECT));
}

void Draw(const SubForm& w, Graphics& g) {
    constexpr int32_t kThirdSlot = 36, kTwoSlots = 108, kPitch = 37;
    const int32_t taller = w.list1_.Length() > 2 ? kThirdSlot : 0;
    const WindowInfo window = Window::Draw2(&g, SubForm::LT(u"<0>の商品", w.chipModel_->name_),
                                            {.taller = taller, .flags = Window::Flags::HideBox});
    // The box is 108 high for up to two slots and 144 for more. The third card begins at 30 + 2 *
    // 37 = 104 and ends at 138, so there is room for three; a fourth would need a taller box.
    const int32_t top = window.Box.Bottom - taller - kTwoSlots;
    window.DrawBox(window.Box.Left, top, window.Box.Width(), window.Box.Bottom - top);
    DrawPicture(w, g, top);
    {
        const auto small = pushed::FontSize(g, kRowFont);
        DrawCaptions(g, window, top + 10);
        for (int32_t slot = 0; slot < w.list1_.Length(); slot++)
            DrawGoodsCard(w, g, window, slot, top + 30 + kPitch * slot);
    }
    DrawFooter(w, g, window);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = Update,
                                    .draw = Draw,
                                    .finish = WithState<Finish>,
                                    .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::goods_slots
