// The choice of a part for building_, which has parts_ now. dataList_ begins with a null, for the row that
// takes the fitted part off; then comes a pack for each part that the player owns. The result is 1 when
// something has changed.
#include "game/form/windows/items/Fitting.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/PartsData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form {

using game::Parts;
using ui::DataPack;

Ref<Parts> Refit(map::Building& facility, const Ref<Parts>& parts) {
    // The facility gets a copy of its own, so it shares no object with the row or window that
    // offered the part. The exchange yields the previous fitting in the same step, and the store
    // needs that below.
    const Ref<Parts> old = std::exchange(facility.parts_, parts ? New<Parts>(*parts) : nullptr);
    // First, because a full store would have no place for the old one.
    if (parts) game::Store::GetInstance().Sub(*parts);
    // With null given, this is the one change to the store. When one part replaces another, the
    // store loses the new one and gains the old one.
    if (old) game::Store::GetInstance().Add(*old);
    return old;
}

namespace parts_choice {
namespace {

constexpr RowStyle kRows{.rows = SubForm::SHOW_PARTS_H, .top = 7, .takesTwoTaps = true};

// The null row doesn't count as fitted, even while the facility has no part.
bool IsFitted(const SubForm& w, const Ref<DataPack>& row) {
    return row && Equal(row->Get<Parts>(), w.parts_);
}

// Callers must rule out the null row first, since the pack and its part are both dereferenced
// here.
bool Fits(const SubForm& w, const DataPack& row) {
    return row.Get<Parts>()->Data()->CheckEquip(w.building_->Model());
}

void Prepare(SubForm& w) {
    const auto& rows = w.dataList_->List;
    // The index counts the leading null: with null, A, B and B fitted, select_ becomes 2. If
    // nothing matches, select_ keeps its value.
    const auto fitted = std::ranges::find_if(rows, [&](const auto& row) { return IsFitted(w, row); });
    if (fitted != rows.end()) w.select_ = static_cast<int32_t>(fitted - rows.begin());
    w.ScrollUpdate(w.dataList_->Count(), kRows.rows);
}

void Choose(SubForm& w, const Ref<DataPack>& row) {
    // This has to come before the stock test. The last piece may be the fitted one, and its row
    // with 0 in stock would then be refused instead of simply closing without a result.
    if (IsFitted(w, row)) return w.Close();
    if (row && row->Num() < 1) return Refuse(u"在庫がありません");
    if (row && !Fits(w, *row)) return Refuse(u"それは装備出来ません");
    // The null row has skipped both refusals and arrives here as null, which takes the part off.
    Refit(*w.building_, row ? row->Get<Parts>() : nullptr);
    w.Close(1);
}

void Update(SubForm& w) {
    w.ScrollControl(w.dataList_->Count(), kRows.rows);
    // Chosen points at an entry of the list, and that entry may itself be null. Testing the
    // pointer therefore asks only whether a row was chosen.
    if (const auto* row = Chosen(w, w.dataList_->List); row && Selects()) return Choose(w, *row);
    if (Soft::MODORU) w.Close();
}

void DrawRow(const SubForm& w, Graphics& g, const WindowInfo& window, const Row& row) {
    constexpr int32_t kFittedTint = Graphics::GetColorOfRGB(200, 255, 240, 200);
    const Ref<DataPack>& pack = (*w.dataList_)[row.index];
    if (!pack) return g.DrawString(u"[解除する]", window.Area.Center().X, row.y + 2, kAround);
    const int32_t left = window.Box.Left;
    // Lack of stock outranks being fitted: a fitted part with 0 left is greyed, though it keeps
    // its tint and check mark.
    const int32_t ink = pack->Num() < 1 || !Fits(w, *pack) ? kGreyedOut : IsFitted(w, pack) ? kInk : row.ink;
    if (IsFitted(w, pack))
        g.FillRect(left + kRows.left, row.y, window.Area.Width + 2, kRows.height, kFittedTint);
    ui::AppDraw::DrawIcon(g, left + 10, row.y - 1, *pack);
    DrawFitted(g, pack->Name(), left + 30, row.y + 2, 125, kFromLeft, ink);
    g.DrawString(Pieces(pack->Num()), window.Area.Right(), row.y + 2, kFromRight, ink);
    if (IsFitted(w, pack)) R::Com::Check()->Draw(g, left + 2, row.y + 2, 0, -1);
    if (!pack->IsNew()) return;
    // Being drawn is enough to mark a part as read. IsNew has been asked before, so the badge
    // still appears in this pass.
    pack->Get<Parts>()->Data()->SetRead(true);
    DrawNewBadge(g, left + 4, row.y - 4);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"施設用品の選択");
    const auto& area = window.Area;
    ui::AppDraw::DrawIcon(g, area.X, window.Header.Y - 2, w.building_->Model());
    DrawFitted(g, w.building_->GetModelName(), area.X + 22, window.Header.Y, 115, kFromLeft, kHeadingBlue);
    DrawCaption(g, u"所有", area.Right(), window.Header.Y, kFromRight);
    DrawFootnote(g, window, u"組み込む施設用品を選びましょう");
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, w.dataList_->Count(), [&](const Row& row) { DrawRow(w, g, window, row); });
    DrawRule(g, window, area.Bottom() - 25);
    // The second test is for the null row, which has nothing to explain.
    if (const auto* row = Chosen(w, w.dataList_->List); row && *row)
        DrawExplanation(g, (*row)->GetExplain(), window.Box.Left + 4, area.Bottom() - 19,
                        window.Box.Width() - 8, 24);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace parts_choice
}  // namespace tarnwick::form
