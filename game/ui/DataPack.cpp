#include "game/ui/DataPack.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::ItemData;
using velto::framework::data::BaseData;

namespace {

constexpr int32_t kFirstModelGift = 1000;

// Items and models have the same fields for the shop, but no base in common that holds them.
template <class Result, class Question>
Result AskWare(const DataPack& pack, Result otherwise, Question question) {
    if (const Ref<ChipModel> model = pack.Get<ChipModel>()) return question(*model);
    if (const Ref<ItemData> item = pack.Get<ItemData>()) return question(*item);
    return otherwise;
}

}  // namespace

String DataPack::Name() const {
    const Ref<BaseData> record = Get<BaseData>();
    return record ? record->name_ : String(u"");
}

bool DataPack::IsNew() const {
    const Ref<BaseData> record = Get<BaseData>();
    return record && record->new_;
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
    const int32_t first = Get<ChipModel>() ? kFirstModelGift : 0;
    return AskWare(*this, -1, [=](const auto& ware) { return first + ware.id_; });
}

const TypeInfo& DataPack::Type() {
    static const TypeInfo type = TypeInfo::Class<DataPack>(u"ui.DataPack", &VfDataPack::Type());
    return type;
}

}  // namespace tarnwick::ui
