// A web page over the game, in the device's own view. Where the device has none, as on a desktop, every load
// fails. A page may send messages; "jump@ADDRESS" opens the player's browser. UI thread only.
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

class WebBox : public Object {
public:
    enum class LoadingStates : int32_t { None, Loading, Success, Failure };
    using Report = std::function<void(const String& text)>;

    WebBox();  // as large as the game's view
    ~WebBox() override { Dispose(); }

    void LoadUrl(const String& url);  // always by secure transport
    // In the units of the surface and from the context's origin; either may be null.
    void SetViewRect(const Graphics* g, const surface::SurfaceBase* surface, int32_t x, int32_t y,
                     int32_t width, int32_t height);
    void SetVisible(bool visible);
    bool Visible() const { return view_ && Visibility; }
    void Back();  // to the page before; from the first one it closes
    void Dispose();
    bool IsDispose() const { return disposed_; }

    // The back key is for the newest box that fills the screen. False when there is none.
    static bool ProcessBackKey();

    type::Rect DisplayRect;  // in pixels of the screen
    String Url;
    bool Visibility = false;
    bool Fullscreen = false;
    bool InvisibleLoading = false, ShowProgress = false;  // either keeps it hidden until the page is there
    LoadingStates LoadingState = LoadingStates::None;
    Report OnLoadSuccess, OnLoadFailure, OnMessage;

private:
    void OnLoaded(const String& address);
    void OnError(const String& error);
    void OnJS(const String& message);

    static inline std::vector<WebBox*> WebList;  // those with a page, oldest first

    std::shared_ptr<host::WebView> view_;  // null without one, and once it is disposed
    bool disposed_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
