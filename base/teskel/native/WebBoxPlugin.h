// The two ways of a WebBox that belong to the device as a whole: there is one page of each kind. From any
// thread.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::native {

// A tab of the player's browser. The game can neither place nor hide it.
class WebBoxPlugin {
public:
    static bool Create();                    // false when the device has no such tab
    static bool LoadUrl(const String& url);  // whether it opened; an error before Create
    static void Dispose();

    static void SetViewRect(int32_t /*x*/, int32_t /*y*/, int32_t /*width*/, int32_t /*height*/) {}
    static bool Visible() { return true; }
    static void SetVisible(bool /*visible*/) {}
    static void SetJavaScriptEnabled(bool /*enabled*/) {}
    static void OpenAuthWebView(const String& /*url*/) {}
};

// The plain view of older phones, which tells nothing of its page. Without one, all answers are false.
class WebBoxPluginOld {
public:
    static bool Create();
    static bool LoadUrl(const String& url);
    static void Dispose();

    static void SetViewRect(int32_t x, int32_t y, int32_t width, int32_t height);  // in pixels
    static bool Visible();
    static void SetVisible(bool visible);
    static void SetJavaScriptEnabled(bool /*enabled*/) {}
    static void OpenAuthWebView(const String& /*url*/) {}
};

}  // namespace tarnwick::velto::teskel::native
