// A web page as a piece of a screen: it keeps a WebBox over its own area, hides it when another form comes on
// top, and leaves when the page is closed.
#pragma once

#include "base/teskel/ui/app/WebBox.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class WebViewComponent : public ComponentBase {
public:
    using WebBox = teskel::ui::WebBox;

    WebViewComponent(String name, bool fullscreen);

    void LoadUrl(const String& url);  // once it is disposed, in the player's browser

    // ---- The state and settings of its box; an error once it is disposed
    WebBox::LoadingStates LoadingState() const { return webBox_->LoadingState; }
    bool& InvisibleLoading() const { return webBox_->InvisibleLoading; }
    bool& ShowProgress() const { return webBox_->ShowProgress; }
    WebBox::Report& OnLoadSuccess() const { return webBox_->OnLoadSuccess; }
    WebBox::Report& OnLoadFailure() const { return webBox_->OnLoadFailure; }
    WebBox::Report& OnMessage() const { return webBox_->OnMessage; }

    String Url;  // for its owner's use

protected:
    void OnPreUpdate() override;
    void OnPreDraw(teskel::ui::Graphics&, teskel::surface::SurfaceBase*) override { OnPreUpdate(); }
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;
    void OnDispose() override;
    void VisibleChanged() override;

private:
    Ref<WebBox> webBox_ = New<WebBox>(nullptr, teskel::ui::WebBoxFlags::Gree);
};

}  // namespace tarnwick::velto::framework::component
