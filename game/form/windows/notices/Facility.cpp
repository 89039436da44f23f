// Something more can be built: the model or area in data_, so many times as that pack counts.
#include "base/teskel/ui/image/Image.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::new_facility {
namespace {

using namespace notice;
using data::ChipArea;
using data::ChipModel;

// Announces an area or a model, and takes the same decision in each step: if data_ yields a
// ChipArea it is treated as one, otherwise as a ChipModel. Prepare creates the preview of an area,
// which Draw later shows, and Unlock makes the thing available at the finish. data_ must therefore
// hold one of the two.
void Prepare(SubForm& w) {
    if (const auto area = w.data_->Get<ChipArea>()) area->CreatePreview();
    Announce(w, u"新しい施設", u"<co=3c64c8><0></co>が<br>建築可能になりました!!", w.data_->Name());
}

void Unlock(SubForm& w) {
    if (w.arg1_ == SubForm::kPaidPresent) return;  // the shop has seen to it
    if (const auto area = w.data_->Get<ChipArea>()) return area->ChangeState(ChipArea::STATE_FINDED);
    data::Unlock(*w.data_->Get<ChipModel>());
}

void DrawModel(const SubForm& w, Graphics& g, const ChipModel& model, const Rect& box) {
    // One unit stays free on each side, so a box 40 wide leaves 38 for the model.
    DrawModelWithin(g, model, model.frame_, {box.X + 1, box.Y + 1, box.Width - 2, box.Height - 2});
    // A single piece shows no number; the count appears from 2 upwards, and for models only, since
    // Draw returns earlier for an area.
    if (w.data_->Num() < 2) return;
    ui::GUtil::DrawNumImage(g, R::Com::Num20(), u"a ", w.data_->Num(), nullptr, box.Right() - 4,
                            box.Bottom() - 4, 0, kFromRight | Graphics::ANCHOR_BOTTOM);
}

void Draw(const SubForm& w, Graphics& g) {
    const Rect box = DrawBox(w, g);
    const auto inside = ClipTo(g, box);
    if (const auto area = w.data_->Get<ChipArea>()) return DrawPreviewWithin(g, *area, box);
    DrawModel(w, g, *w.data_->Get<ChipModel>(), box);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Unlock};

}  // namespace tarnwick::form::new_facility
