/*
 * Hands a present over to the player. Give asks the pack for one type after another and acts on
 * the first that it holds; a pack with none of them changes nothing. Items take the longer way
 * through GiveItem, which may run a script, fill a stock or book money, and then counts the item
 * if it is flagged for that.
 */
#include "game/data/items/Present.h"

#include "base/Finally.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/EventData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::data {

using formula::CustomFormula;
using ui::AppData;

namespace {

void GiveItem(ItemData& item, int32_t count, int32_t moneyReport) {
    // Popups are off until this function is left by whichever return. The earlier value is put
    // back rather than true, so a gift inside another one doesn't switch them on too soon.
    const Finally announce(
        [before = std::exchange(CustomFormula::popup, false)] { CustomFormula::popup = before; });
    // A research item runs no script and is never turned into a facility model, so it goes on to
    // the id check and the item stock.
    const bool isResearch = item.category_ == CategoryData::ID_RESEARCH;
    if (!isResearch && !item.Check(ItemData::FLAG_USE)) AppData::ExecuteScript(item.execsScript_);
    if (ChipModel* model = isResearch ? nullptr : item.GetModel()) {
        AddToStock(*model, count);
    } else if (item.id_ == ItemData::ID_MONEY) {
        Game().AddMoney(count, moneyReport);
    } else {
        item.AddStock(count);
    }
    if (!item.Check(ItemData::FLAG_TAKE)) return;
    // Goes up by one for each gift, whatever the count.
    item.buyNum_++;
    AppData::ExecEvent(EventData::ID_GET_TAKEITEM_ITEM, item.name_);
}

}  // namespace

// A part that was made already is in the store; only a design makes a new one.
void Give(const ui::DataPack& present, int32_t moneyReport) {
    if (const auto item = present.Get<ItemData>()) {
        GiveItem(*item, present.Num(), moneyReport);
    } else if (const auto model = present.Get<ChipModel>()) {
        AddToStock(*model, present.Num());
        // A model that was found before keeps its state.
        if (!IsFound(*model)) model->ChangeState(ChipModel::STATE_FINDED);
    } else if (const auto area = present.Get<ChipArea>()) {
        area->ChangeState(ChipArea::STATE_FINDED);
    } else if (const auto design = present.Get<PartsData>()) {
        // The pack's number isn't used for a design: one present adds one part.
        game::Store::GetInstance().Add(game::Parts(*design, 1));
        if (design->Check(PartsData::FLAG_TAKE))
            AppData::ExecEvent(EventData::ID_GET_TAKEITEM, design->name_);
    }
}

}  // namespace tarnwick::data
