// Gives objects the numbers by which records refer to them, and finds them again. The application holds one;
// the framework's knows the content records.
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::ui {

class CommonControl {
public:
    virtual ~CommonControl() = default;

    // `type` is the type of the field that refers to the object.
    virtual int32_t ToId(const Ref<Object>&, const TypeInfo& /*type*/) { return -1; }
    virtual Ref<Object> FromId(int32_t, const TypeInfo& /*type*/) { return nullptr; }
};

}  // namespace tarnwick::velto::teskel::ui
