/*
 * Opens web pages in one of three ways, which the flags settle once when a box is made. LoadUrl
 * checks the address and Open passes it to the browser tab, the plain view or the embedded view.
 * The first two count as loaded as soon as they open, while an embedded page reports back through
 * OnLoaded, OnError and OnJS. WebList and hearsOfClosing_ hold bare pointers shared by all boxes,
 * so Dispose must take a box out of both.
 */
#include "base/teskel/ui/app/WebBox.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/native/WebBoxPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/WebPreview.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/device/Device.h"
#include "host/device/WebView.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {

using native::WebBoxPlugin;
using native::WebBoxPluginOld;

// The editor build previews every page in the embedded view.
WebBox::Way WebBox::WayOf(WebBoxFlags flag) {
    // The embedded view is tested first, so flags with both bits set (3) give Embedded, not Old.
    if (IsGree(flag) || common::cfg::Config::TESKEL_EDITOR) return Way::Embedded;
    return IsOld(flag) ? Way::Old : Way::Tab;
}

bool WebBox::Prepare(Way way) {
    return way == Way::Embedded || (way == Way::Old ? WebBoxPluginOld::Create() : WebBoxPlugin::Create());
}

Ref<WebBox> WebBox::Create(OnWebViewClosed callback, WebBoxFlags flag) {
    return Prepare(WayOf(flag)) ? New<WebBox>(std::move(callback), flag) : nullptr;
}

WebBox::WebBox(OnWebViewClosed callback, WebBoxFlags flag)
    : Fullscreen(!IsOld(flag) && !IsGree(flag)), flag_(flag), way_(WayOf(flag)) {
    const auto surfaces = Canvas::GetInstance().Surfaces();
    const surface::SurfaceBase* first = surfaces.empty() ? nullptr : surfaces[0].Get();
    if (first) DisplayRect = {first->x_, first->y_, first->width_, first->height_};
    if (way_ == Way::Embedded) {
        Embed();
        if (first) SetViewRect(first, 0, 0, first->GetGameWidth(), first->GetGameHeight());
    } else {
        // Create has done this already, but the constructor is public and may be called without
        // it.
        Prepare(way_);
        HearOfClosing(std::move(callback));
    }
}

void WebBox::Embed() {
    host::Device& device = host::Device::Current();
    const bool previews = common::cfg::Config::TESKEL_EDITOR && !device.WebPreview().empty();
    view_ = previews ? std::make_shared<WebPreview>(*this) : device.OpenWebView();
    // The box lives on without a view; Open then returns false and LoadUrl reports the failure.
    if (!view_) return;
    view_->onLoaded = [this](const std::string& text) { OnLoaded(String::FromUtf8(text)); };
    view_->onError = [this](const std::string& text) { OnError(String::FromUtf8(text)); };
    view_->onMessage = [this](const std::string& text) { OnJS(String::FromUtf8(text)); };
}

// The box is disposed first: its owner may let go of it in the callback.
void WebBox::HearOfClosing(OnWebViewClosed callback) {
    hearsOfClosing_ = this;
    host::Device::Current().onPageClosed = [callback = std::move(callback)] {
        // Copied because the callback may open another box, which replaces onPageClosed and with
        // it the function that is running here.
        const OnWebViewClosed tell = callback;
        if (!hearsOfClosing_) return;
        hearsOfClosing_->Dispose();
        if (tell) tell();
    };
}

void WebBox::LoadUrl(const String& url) {
    Url = url.Replace(u"http://", u"https://");
    // Set before Open, because OnError ignores whatever comes while nothing is loading, and a view
    // may fail inside Load.
    LoadingState = LoadingStates::Loading;
    if (!host::IsWebAddress(Url.ToUtf8()) || !Open()) return OnError(Url);
    if (way_ != Way::Embedded) LoadingState = LoadingStates::Success;  // nobody will tell more
}

bool WebBox::Open() {
    if (disposed_) return false;
    if (way_ == Way::Tab) return WebBoxPlugin::LoadUrl(Url);
    if (way_ == Way::Old) return WebBoxPluginOld::LoadUrl(Url);
    if (!view_) return false;
    SetVisible(!InvisibleLoading && !ShowProgress);
    // A box that loads again moves to the end, so it is listed once and the newest stays last. It
    // is listed before Load, since a failure reported from there may dispose the box and must find
    // it in the list.
    std::erase(WebList, this);
    WebList.push_back(this);
    view_->Load(Url.ToUtf8());
    return true;
}

void WebBox::SetViewRect(const Graphics* g, const surface::SurfaceBase* surface, int32_t x, int32_t y,
                         int32_t width, int32_t height) {
    if (g) x += g->GetOriginX(), y += g->GetOriginY();
    if (surface) {
        // The ratio is a percentage: at 150, a width of 200 becomes 300. The 0.01 makes up for a
        // float product that ends just below a whole number. The surface's own position is added
        // afterwards, unscaled.
        for (int32_t* value : {&x, &y, &width, &height})
            *value = ToInt(surface->GetScaleRatio() * static_cast<float>(*value) / 100 + 0.01f);
        x += surface->GetX(), y += surface->GetY();
    }
    DisplaySurface = surface;
    DisplayRect = {x, y, width, height};
    if (way_ == Way::Old) WebBoxPluginOld::SetViewRect(x, y, width, height);
    // The view wants margins, not a size: on a screen of 1920 by 1080, a box of 800 by 600 at 100,
    // 50 leaves 1020 on the right and 430 below.
    if (view_)
        view_->SetMargins(x, y, host::Screen::Width() - x - width, host::Screen::Height() - y - height);
}

void WebBox::SetVisible(bool visible) {
    Visibility = visible;
    if (view_) view_->SetVisible(visible);
    if (way_ == Way::Old) WebBoxPluginOld::SetVisible(visible);
}

bool WebBox::Visible() const {
    if (way_ == Way::Embedded) return view_ && Visibility;
    return way_ == Way::Old ? WebBoxPluginOld::Visible() : WebBoxPlugin::Visible();
}

void WebBox::Back() {
    if (!view_ || !view_->GoBack()) Dispose();
}

bool WebBox::ProcessBackKey() {
    // Searched from the end, where the newest is. The constructor clears Fullscreen for the Gree
    // flag, so such a box takes part only if its owner sets it.
    const auto box = std::find_if(WebList.rbegin(), WebList.rend(), std::mem_fn(&WebBox::Fullscreen));
    if (box == WebList.rend()) return false;
    (*box)->Back();
    return true;
}

void WebBox::Dispose() {
    if (std::exchange(disposed_, true)) return;
    if (way_ == Way::Embedded) SetVisible(false);
    if (way_ == Way::Old) WebBoxPluginOld::Dispose();
    if (way_ == Way::Tab) WebBoxPlugin::Dispose();
    // A newer box may have taken this place, and it must go on hearing of its page.
    if (hearsOfClosing_ == this) hearsOfClosing_ = nullptr;
    view_ = nullptr;
    std::erase(WebList, this);
}

// ---- What the page reports

void WebBox::OnLoaded(const String& address) {
    // Together with the same test in OnError, this lets one LoadUrl end in one report at most. The
    // state changes before the callback, which may therefore load again.
    if (LoadingState != LoadingStates::Loading) return;
    LoadingState = LoadingStates::Success;
    SetVisible(true);
    if (OnLoadSuccess) OnLoadSuccess(address);
}

void WebBox::OnError(const String& error) {
    if (LoadingState != LoadingStates::Loading) return;
    LoadingState = LoadingStates::Failure;
    if (OnLoadFailure) OnLoadFailure(error);
}

void WebBox::OnJS(const String& message) {
    const String jump = u"jump@";
    // Lower case serves the comparison only; the address is cut from the message as it came, so
    // its capitals survive.
    if (message.ToLower().StartsWith(jump)) {
        Canvas::OpenBrowser(message.Substring(jump.Length()));
    } else if (OnMessage) {
        OnMessage(message);
    }
}

}  // namespace tarnwick::velto::teskel::ui
