/*
 * Answers questions about a pack by trying the types it may hold, one after another, and asking
 * the first that matches. Parts are asked for themselves, before the general record. What items
 * and facility models have in common goes through one template, which takes the question as a
 * generic lambda and a fallback for all other contents.
 */
#include "game/ui/DataPack.h"

#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::ItemData;
using game::Parts;
using velto::framework::data::BaseData;

namespace {

// For the shop, items and facility models have fields of the same names, but no common base class.
template <class Result, class Question>
Result AskWare(const DataPack& pack, Result otherwise, Question question) {
    // The question is compiled once for each of the two types, so it may only use members that
    // both have under the same name. Result is deduced from the fallback.
    if (const Ref<ChipModel> model = pack.Get<ChipModel>()) return question(*model);
    if (const Ref<ItemData> item = pack.Get<ItemData>()) return question(*item);
    return otherwise;
}

}  // namespace

String DataPack::Name() const {
    if (const Ref<Parts> part = Get<Parts>()) return part->GetName();
    const Ref<BaseData> record = Get<BaseData>();
    // With no record the name is an empty string, whereas GetExplain gives null.
    return record ? record->name_ : String(u"");
}

bool DataPack::IsNew() const {
    // A part whose data is missing counts as not new; the general record isn't consulted for it.
    if (const Ref<Parts> part = Get<Parts>()) return part->Data() && part->Data()->new_;
    const Ref<BaseData> record = Get<BaseData>();
    return record && record->new_;
}

String DataPack::GetExplain() const {
    if (const Ref<Parts> part = Get<Parts>()) return part->GetExplain();
    if (const Ref<ChipModel> model = Get<ChipModel>()) return model->Explain();
    if (const Ref<data::ChipArea> area = Get<data::ChipArea>()) return area->explain_;
    if (const Ref<ItemData> item = Get<ItemData>()) return item->GetExplain();
    return nullptr;
}

String DataPack::GetComment() const {
    const String text = GetExplain();
    if (text.IsNull()) return text;
    // The search runs on a lowered copy so that <BR> is found too, but the cut is made in the
    // original text. A newline counts only if there is no tag: "a\nb<br>c" gives "a\nb".
    int32_t end = text.ToLower().IndexOf(u"<br>");
    if (end < 0) end = text.IndexOf(u'\n');
    return end < 0 ? text : text.Substring(0, end);
}

int32_t DataPack::GetSalePrice() const {
    if (const Ref<Parts> part = Get<Parts>()) return part->GetSpecialSalePrice();
    return AskWare(*this, 0, [](const auto& ware) { return ware.GetPrice(); });
}

int32_t DataPack::GetSaleNum() const {
    return AskWare(*this, 0, [](const auto& ware) { return ware.saleNum_; });
}

bool DataPack::IsSaleInfinity() const {
    return AskWare(*this, false, [](const auto& ware) { return ware.saleInfinity_; });
}

bool DataPack::IsAcquired() const {
    return AskWare(*this, false, [](const auto& ware) { return ware.acquired_; });
}

int32_t DataPack::ToGiftId() const {
    // Items and models number their records separately, so models are shifted by the size of one
    // table: item 5 gives 5, model 5 gives kIdsPerTable + 5. The fallback -1 is never shifted.
    const int32_t first = Get<ChipModel>() ? data::kIdsPerTable : 0;
    return AskWare(*this, -1, [=](const auto& ware) { return first + ware.id_; });
}

const TypeInfo& DataPack::Type() {
    static const TypeInfo type = TypeInfo::Class<DataPack>(u"ui.DataPack", &VfDataPack::Type());
    return type;
}

}  // namespace tarnwick::ui

// Supplies the code that the header's extern declaration tells other users not to generate.
template class tarnwick::velto::framework::ui::VfDataList<tarnwick::ui::DataPack>;
