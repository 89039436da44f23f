#include "base/teskel/ui/app/WebBox.h"

#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/Device.h"
#include "host/Screen.h"
#include "host/WebView.h"

namespace tarnwick::velto::teskel::ui {

WebBox::WebBox() : view_(host::Device::Current().OpenWebView()) {
    if (const auto surfaces = Canvas::GetInstance().Surfaces(); !surfaces.empty())
        SetViewRect(nullptr, surfaces[0].Get(), 0, 0, surfaces[0]->GetGameWidth(),
                    surfaces[0]->GetGameHeight());
    if (!view_) return;
    view_->onLoaded = [this](const std::string& text) { OnLoaded(String::FromUtf8(text)); };
    view_->onError = [this](const std::string& text) { OnError(String::FromUtf8(text)); };
    view_->onMessage = [this](const std::string& text) { OnJS(String::FromUtf8(text)); };
}

void WebBox::LoadUrl(const String& url) {
    Url = url.Replace(u"http://", u"https://");
    LoadingState = LoadingStates::Loading;
    if (!view_) return OnError(Url);
    SetVisible(!InvisibleLoading && !ShowProgress);
    std::erase(WebList, this);
    WebList.push_back(this);
    view_->Load(Url.ToUtf8());
}

void WebBox::SetViewRect(const Graphics* g, const surface::SurfaceBase* surface, int32_t x, int32_t y,
                         int32_t width, int32_t height) {
    if (g) x += g->GetOriginX(), y += g->GetOriginY();
    if (surface) {
        for (int32_t* value : {&x, &y, &width, &height})
            *value = ToInt(surface->GetScaleRatio() * static_cast<float>(*value) / 100 + 0.01f);
        x += surface->GetX(), y += surface->GetY();
    }
    DisplayRect = {x, y, width, height};
    if (view_)
        view_->SetMargins(x, y, host::Screen::Width() - x - width, host::Screen::Height() - y - height);
}

void WebBox::SetVisible(bool visible) {
    Visibility = visible;
    if (view_) view_->SetVisible(visible);
}

void WebBox::Back() {
    if (!view_ || !view_->GoBack()) Dispose();
}

bool WebBox::ProcessBackKey() {
    const auto box = std::find_if(WebList.rbegin(), WebList.rend(), std::mem_fn(&WebBox::Fullscreen));
    if (box == WebList.rend()) return false;
    (*box)->Back();
    return true;
}

void WebBox::Dispose() {
    disposed_ = true;
    SetVisible(false);
    view_ = nullptr;
    std::erase(WebList, this);
}

// ---- What the page reports

void WebBox::OnLoaded(const String& address) {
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
    if (message.ToLower().StartsWith(jump)) {
        Canvas::OpenBrowser(message.Substring(jump.Length()));
    } else if (OnMessage) {
        OnMessage(message);
    }
}

}  // namespace tarnwick::velto::teskel::ui
