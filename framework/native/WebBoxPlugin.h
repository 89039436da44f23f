// The way of a web box for platforms without any: it never shows a page.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::framework::native {

class WebBoxPlugin {
public:
    static bool Create() { return false; }
    static void LoadUrl(const String& /*url*/) {}
    static void Dispose() {}

    static void SetViewRect(int32_t /*x*/, int32_t /*y*/, int32_t /*width*/, int32_t /*height*/) {}
    static bool Visible() { return false; }
    static void SetVisible(bool /*visible*/) {}
};

}  // namespace tarnwick::velto::framework::native
