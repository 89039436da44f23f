#include "framework/ui/VfCommonControl.h"

#include "framework/data/BaseData.h"

namespace tarnwick::velto::framework::ui {

using data::BaseData;

const TypeInfo& VfCommonControl::Type() {
    static const TypeInfo type = TypeInfo::Class<VfCommonControl>(u"velto.framework.ui.VfCommonControl");
    return type;
}

int32_t VfCommonControl::ToId(const Ref<Object>& object, const TypeInfo& type) {
    return object && type.Is(BaseData::Type()) ? Cast<BaseData>(object)->id_ : -1;
}

Ref<Object> VfCommonControl::FromId(int32_t id, const TypeInfo& type) {
    if (id == -1 || !type.Is(BaseData::Type())) return nullptr;
    const Ref<BaseData> record = BaseData::GetDataList(type)[id];
    if (record && !record->GetType()->Is(type))
        throw InvalidCastException(u"record " + String::Of(id) + u" is no " + type.FullName);
    return record;
}

}  // namespace tarnwick::velto::framework::ui
