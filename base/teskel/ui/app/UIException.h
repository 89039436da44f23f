// An error of the user interface. Reports to the maker show its status behind its text.
#pragma once

#include "base/Exception.h"

namespace tarnwick::velto::teskel::ui {

class UIException : public Exception {
public:
    static constexpr int32_t UNDEFINED = 0;
    static constexpr int32_t ILLEGAL_STATE = 1;
    static constexpr int32_t NO_RESOURCES = 2;
    static constexpr int32_t BUSY_RESOURCE = 3;
    static constexpr int32_t UNSUPPORTED_FORMAT = 4;

    int32_t GetStatus() const { return -1; }
    const char* TypeName() const override { return "UIException"; }
};

}  // namespace tarnwick::velto::teskel::ui
