/*
 * Turns a content record into its id for a save and an id back into the record.
 */
#include "framework/ui/VfCommonControl.h"

#include "framework/data/BaseData.h"

namespace tarnwick::velto::framework::ui {

using data::BaseData;

const TypeInfo& VfCommonControl::Type() {
    static const TypeInfo type = TypeInfo::Class<VfCommonControl>(u"velto.framework.ui.VfCommonControl");
    return type;
}

int32_t VfCommonControl::ToId(const Ref<Object>& object, const TypeInfo& type) {
    // Null and objects of other types both become -1, which FromId turns back into null without
    // touching a table.
    return object && type.Is(BaseData::Type()) ? Cast<BaseData>(object)->id_ : -1;
}

Ref<Object> VfCommonControl::FromId(int32_t id, const TypeInfo& type) {
    if (id == -1 || !type.Is(BaseData::Type())) return nullptr;
    return BaseData::GetDataList(type)[id];
}

}  // namespace tarnwick::velto::framework::ui
