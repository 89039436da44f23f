// A web page over the game. Its flags say in what: a tab of the player's browser, or one of the device's own
// views, in which every load fails on a desktop. A page in the embedded view may send messages;
// "jump@ADDRESS" opens the player's browser. UI thread only.
#pragma once

#include <functional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/type/Rect.h"

namespace tarnwick::host {
class WebView;
}

namespace tarnwick::velto::teskel::surface {
class SurfaceBase;
}

namespace tarnwick::velto::teskel::ui {

class Graphics;

enum class WebBoxFlags : int32_t {
    None = 0,  // a tab of the browser
    Old = 1,   // the plain view of older phones
    Gree = 2,  // the embedded view, which reports on its page
};

constexpr bool HasFlag(WebBoxFlags source, WebBoxFlags flag) {
    return (static_cast<int32_t>(source) & static_cast<int32_t>(flag)) == static_cast<int32_t>(flag);
}

class WebBox : public Object {
public:
    enum class LoadingStates : int32_t { None, Loading, Success, Failure };
    using Report = std::function<void(const String& text)>;
    using OnWebViewClosed = std::function<void()>;  // by the player, outside of the game; may be null

    static bool IsOld(WebBoxFlags flag) { return HasFlag(flag, WebBoxFlags::Old); }
    static bool IsGree(WebBoxFlags flag) { return HasFlag(flag, WebBoxFlags::Gree); }
    bool IsGree() const { return IsGree(flag_); }

    // As large as the game's view. The first is null where the device has no such tab or plain view.
    static Ref<WebBox> Create(OnWebViewClosed callback, WebBoxFlags flag);
    WebBox(OnWebViewClosed callback, WebBoxFlags flag);
    ~WebBox() override { Dispose(); }

    void LoadUrl(const String& url);  // always by secure transport; what is no web address fails
    // In the units of the surface and from the context's origin; either may be null.
    void SetViewRect(const Graphics* g, const surface::SurfaceBase* surface, int32_t x, int32_t y,
                     int32_t width, int32_t height);
    void SetViewRect(const surface::SurfaceBase* surface, int32_t x, int32_t y, int32_t width,
                     int32_t height) {
        SetViewRect(nullptr, surface, x, y, width, height);
    }
    void SetVisible(bool visible);
    bool Visible() const;
    void Back();  // to the page before; from the first one it closes
    void Dispose();
    bool IsDispose() const { return disposed_; }

    // No device lets the game decide these.
    void SetJavaScriptEnabled(bool /*enabled*/) {}
    static void OpenAuthWebView(const String& /*url*/, WebBoxFlags /*flag*/) {}

    // The back key is for the newest embedded view that fills the screen. False when there is none.
    static bool ProcessBackKey();

    type::Rect DisplayRect;  // in pixels of the screen
    const surface::SurfaceBase* DisplaySurface = nullptr;
    String Url;
    bool Visibility = false;
    bool Fullscreen;
    bool InvisibleLoading = false, ShowProgress = false;  // either keeps it hidden until the page is there
    LoadingStates LoadingState = LoadingStates::None;
    Report OnLoadSuccess, OnLoadFailure, OnMessage;

private:
    enum class Way { Tab, Old, Embedded };
    static Way WayOf(WebBoxFlags flag);
    static bool Prepare(Way way);

    void Embed();
    void HearOfClosing(OnWebViewClosed callback);
    bool Open();

    void OnLoaded(const String& address);
    void OnError(const String& error);
    void OnJS(const String& message);

    static inline std::vector<WebBox*> WebList;  // embedded ones with a page, oldest first
    static inline WebBox* hearsOfClosing_ = nullptr;

    const WebBoxFlags flag_;
    const Way way_;
    std::shared_ptr<host::WebView> view_;  // the embedded one; null without it, and once it is disposed
    bool disposed_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
