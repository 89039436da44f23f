// Settings that touch areas read and write by number: which row is selected, which key a tap means. The upper
// 16 bits of `type` name the setting, the lower 16 carry an index or the value itself.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::surface {

class TouchValueAccessor {
public:
    virtual ~TouchValueAccessor() = default;
    virtual int32_t GetTouchValue(int32_t type, int32_t index) = 0;
    virtual void SetTouchValue(int32_t type, int32_t value) = 0;
};

}  // namespace tarnwick::velto::teskel::surface
