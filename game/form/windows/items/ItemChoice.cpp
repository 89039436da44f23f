// Which of the items in list1_ to use on chipModel_, for which building_ stands. The list stays open, so that
// one can be used after another.
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::item_choice {
namespace {

using data::ChipModel;
using data::ItemData;

constexpr RowStyle kRows{.rows = SubForm::SHOW_ITEM_H, .top = 7, .takesTwoTaps = true, .keepsInk = true};

// The piece is spent here, before the effect window opens. That window counts the use but doesn't
// touch the stock, so nothing is taken twice.
void Use(SubForm& w, ItemData& item) {
    // Rows stay in the list when their stock runs out, so a press on such a row has to be caught.
    if (item.GetStock() < 1) return Refuse(u"そのアイテムは持っていません");
    item.SubStock(1);
    const auto effect = New<SubForm>(SubForm::TYPE_USE_ITEM_EFFECT);
    effect->item_ = &item;
    // May be null; the effect window then shows the figures of the model instead.
    effect->building_ = w.building_;
    effect->chipModel_ = w.chipModel_;
    w.Push(effect);
}

void Update(SubForm& w) {
    w.ScrollControl(w.list1_.Length(), kRows.rows);
    // list1_ holds ids, not items. Chosen gives a pointer into it, so the test is for a missing
    // choice and not for an id of 0.
    if (const int32_t* id = Chosen(w, w.list1_); id && Selects()) return Use(w, ItemData::Get(*id));
    if (Soft::MODORU) w.Close();
}

void DrawRow(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row) {
    const ItemData& item = ItemData::Get(w.list1_[row.index]);
    // The colour is set on g first, and the name takes it from there through GetColor.
    g.SetColor(item.GetStock() < 1 ? kGreyedOut : kInk);
    ui::AppDraw::DrawIcon(g, window.Area.X, row.y - 1, item.icon_);
    DrawFitted(g, item.name_, window.Area.X + 20, row.y + 2, 96, kFromLeft, g.GetColor());
    DrawItemEffect(g, *w.chipModel_, item, window.Box.Right - 60, row.y + 2);
    g.DrawString(Pieces(item.GetStock()), window.Area.Right(), row.y + 2, kFromRight);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"アイテムの一覧");
    const auto& box = window.Box;
    // A facility that belongs to an area goes by the area's name; otherwise the model's is used.
    DrawFitted(g, w.chipArea_ ? w.chipArea_->name_ : w.chipModel_->name_, window.Area.X, window.Header.Y, 110,
               kFromLeft, kHeadingBlue);
    DrawFitted(g, u"効果", box.Right - 60, window.Header.Y, 34, kAround, kHeadingBlue);
    DrawFitted(g, u"所有", box.Right - 5, window.Header.Y, 35, kFromRight, kHeadingBlue);
    DrawFootnote(g, window, u"選択して使用します");
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, w.list1_.Length(), [&](const Row& row) { DrawRow(w, g, window, row); });
    DrawRule(g, window, box.Bottom - 20);
    if (const int32_t* id = Chosen(w, w.list1_))
        DrawExplanation(g, ItemData::Get(*id).GetExplain(), box.Left + 5, box.Bottom - 19, box.Width() - 10,
                        18);
}

}  // namespace

// There is no prepare step: whoever opens this window must already have filled list1_ and set
// chipModel_, which drawing dereferences.
extern constexpr WindowKind kWindow{.update = Update, .draw = Draw, .spendsAtOnce = true};

}  // namespace tarnwick::form::item_choice
