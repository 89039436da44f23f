// The game's packs: items, facility models, areas and other records, parts, and numbers. Shops, the inventory
// and the prize windows ask a pack what they show of it, whatever it holds.
#pragma once

#include "framework/ui/VfDataList.h"

namespace tarnwick::ui {

class DataPack : public velto::framework::ui::VfDataPackOf<DataPack> {
public:
    String Name() const override;  // as the table has it; a part's with its level
    bool IsNew() const;
    String GetExplain() const;     // null unless it is an item, a model, an area or a part
    String GetComment() const;     // its first line
    int32_t GetSalePrice() const;  // 0 for what no shop sells

    // ---- Of items and facility models; 0, false or -1 for all else
    int32_t GetSaleNum() const;
    bool IsSaleInfinity() const;
    bool IsAcquired() const;
    int32_t ToGiftId() const;  // the number that stands for it in a script that gives it

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

protected:
    int32_t DataToId(const TypeInfo&, const Ref<Object>&) const override { return kNoId; }
    Ref<Object> DataFromId(const TypeInfo&, int32_t) const override { return nullptr; }
};

class DataList : public velto::framework::ui::VfDataList<DataPack> {
public:
    using VfDataList::VfDataList;
};

}  // namespace tarnwick::ui

extern template class tarnwick::velto::framework::ui::VfDataList<tarnwick::ui::DataPack>;  // in DataPack.cpp
