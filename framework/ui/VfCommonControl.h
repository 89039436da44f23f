// The framework's common control: it adds the events of buildings, and lets saves refer to a content record
// by its id. The game's subclass is the one that the application holds.
#pragma once

#include "base/teskel/ui/app/CommonControl.h"

namespace tarnwick::velto::framework::ui {

class VfCommonControl : public teskel::ui::CommonControl {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // Their value is the id of the building's model, their parameter "b" the building.
    static inline const teskel::ui::Id EVT_BUILD_START{6, TYPE, u"Unknown"};
    static inline const teskel::ui::Id EVT_BUILD_FINISH{7, TYPE, u"Unknown"};
    static inline const teskel::ui::Id EVT_BUILD_DESTRUCT{8, TYPE, u"Unknown"};

    // An id outside the record's table is an error.
    int32_t ToId(const Ref<Object>& object, const TypeInfo& type) override;
    Ref<Object> FromId(int32_t id, const TypeInfo& type) override;
};

}  // namespace tarnwick::velto::framework::ui
