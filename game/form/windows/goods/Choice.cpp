// The goods for one slot of chipModel_, which holds goods_ now. list1_ has the rows; the result is the id of
// the chosen goods, or kRemoved.
#include <algorithm>

#include "game/form/windows/goods/Goods.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::goods_choice {
namespace {

using namespace goods;
using data::GoodsData;

constexpr RowStyle kRows{.rows = SubForm::SHOW_GOODS_H, .top = 6};

// list1_ mixes two kinds of entries: from kHeading upwards it is a heading, with the category
// added to kHeading, and below that a goods id or kNone. A row outside the list is no heading.
bool IsHeading(const SubForm& w, int32_t row) {
    const int32_t* entry = EntryAt(w.list1_, row);
    return entry && *entry >= kHeading;
}

// When the cursor reaches the first goods, their heading must be visible, too.
void FollowCursor(SubForm& w) {
    w.ScrollUpdate(w.list1_.Length(), kRows.rows);
    // Comes after ScrollUpdate, which knows nothing of headings and may have put row 1 at the top.
    if (w.select_ == 1 && IsHeading(w, 0)) w.scrollValue_ = 0;
}

void Prepare(SubForm& w) {
    // An empty slot looks for kNone, so the cursor starts on the row for removing if the list has
    // one. If nothing is found, it starts on the first row, or on the second if the first is a
    // heading.
    const auto present = std::ranges::find(w.list1_, w.goods_ ? w.goods_->id_ : kNone);
    w.select_ = present != w.list1_.end() ? present - w.list1_.begin() : IsHeading(w, 0) ? 1 : 0;
    FollowCursor(w);
}

void MoveCursor(SubForm& w) {
    const int32_t count = w.list1_.Length();
    const int32_t step = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    if (step == 0) return;
    // The limit ends the search after one full round when there are only headings. For an empty
    // list the loop doesn't run at all, so there is no division by zero.
    for (int32_t tries = 0; tries < count; tries++) {
        // Wraps at both ends. With 5 rows and a heading in row 0, up from row 1 first gives 0,
        // which is skipped, and then (0 - 1 + 5) % 5 = 4.
        w.select_ = (w.select_ + step + count) % count;
        if (!IsHeading(w, w.select_)) break;
    }
    FollowCursor(w);
}

// Removing gets its own result, so that the caller can tell it from a window that was closed
// without an answer.
void Answer(SubForm& w, int32_t goodsId) {
    AppData::PlaySe(R::Sound::CHOSEN);
    w.Close(goodsId == kNone ? kRemoved : goodsId);
}

void Update(SubForm& w) {
    MoveCursor(w);
    // A heading can't be chosen even if the cursor stands on it. The row for removing passes this
    // test and takes the same way as the soft key below.
    if (const int32_t* row = Chosen(w, w.list1_); row && *row < kHeading && Selects()) return Answer(w, *row);
    if (Soft::HAZUSU) return Answer(w, kNone);
    if (Soft::MODORU) w.Close();
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    // The soft key is a shortcut for the kNone row and is offered only together with it.
    if (data::Holds(w.list1_, kNone)) keys.left = Soft::HAZUSU.Id;
}

void DrawHeading(Graphics& g, const WindowInfo& window, int32_t category, int32_t y) {
    constexpr int32_t kCream = Graphics::GetColorOfRGB(255, 255, 200),
                      kEdge = Graphics::GetColorOfRGB(153, 153, 153);
    const int32_t left = window.Box.Left;
    g.FillRect(left + 7, y, window.Box.Width() - 14, kRows.height, kCream);
    g.DrawString(GoodsData::DISHCATENAMES.at(category), left + 20, y + 2, Graphics::ANCHOR_DEFAULT,
                 kHeadingBlue);
    g.DrawLine(left + 7, y + kRows.height, window.Box.Right - 8, y + kRows.height, 1, kEdge);
}

void DrawGoods(const SubForm& w, Graphics& g, const WindowInfo& window, GoodsData& goods, int32_t y) {
    const int32_t left = window.Box.Left, right = window.Area.Right();
    ui::AppDraw::DrawIcon(g, left + 10, y - 1, goods, w.chipModel_, -1);
    if (goods.Check(GoodsData::FLAG_STOCK)) {
        const auto half = pushed::Scale(g, 0.5f);
        // The comparison adds 1 for the goods that are in this slot now, as that piece would be
        // free again: a stock of 2 is shown as 3. It compares addresses, so goods_ must point to
        // the very object that GoodsData::Get returns.
        ui::GUtil::DrawNumImage(g, R::Com::Num18(), u"c", goods.stock_ + (&goods == w.goods_), u"", left + 9,
                                y + 15, 0, Graphics::ANCHOR_BOTTOM);
    }
    g.DrawText(goods.name_, left + 30, y + 2, 60, kFromLeft);
    DrawWorth(g, goods, *w.chipModel_, right - 85, right - 60, y + 2);
    {
        const auto small = pushed::Scale(g, 0.91f);
        R::Com::Level()->Draw(g, right - 50, y + 2);
    }
    DrawLevel(g, goods, right - 35, y + 2, 25);
    if (!goods.new_) return;
    // Drawing changes the goods here, which is why they aren't const. Only rows in sight are
    // drawn, so goods further down aren't marked as read before the player has scrolled to them.
    goods.SetRead(true);
    DrawNewBadge(g, left - 1, y - 4);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"商品選択", {.taller = -20});
    const int32_t right = window.Area.Right();
    g.SetColor(kHeadingBlue);
    g.DrawString(u"人気", right - 85, window.Header.Y, kFromRight);
    g.DrawText(u"相性", right - 83, window.Header.Y, 30, kFromRight);
    g.DrawString(u"レベル", right, window.Header.Y, kFromRight);
    DrawFootnote(g, window, SubForm::LT(u"<0>の商品を選びましょう", w.chipModel_->name_));

    SubForm::DrawScroll(g, window, w.list1_.Length(), kRows.rows, 0, GameView::VALUE_SELECT);
    const auto small = pushed::FontSize(g, kRowFont);
    for (const Row& row : RowsInSight(w, window, kRows, w.list1_.Length())) {
        const int32_t entry = w.list1_[row.index];
        // Headings leave the loop early and get neither the row's background nor the finger.
        if (entry >= kHeading) {
            DrawHeading(g, window, entry - kHeading, row.y);
            continue;
        }
        BeginRow(g, window, kRows, row);
        // Must be tested before GoodsData::Get, since kNone stands for removing and not for any
        // goods.
        if (entry == kNone) {
            g.DrawString(u"[解除する]", window.Box.Center(), row.y + 2, kAround);
        } else {
            DrawGoods(w, g, window, GoodsData::Get(entry), row.y);
        }
        DrawFinger(w, g, window, kRows, row);
    }
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = Update, .draw = Draw, .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::goods_choice
