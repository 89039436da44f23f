/*
 * Ties the life, visibility and area of a WebBox to a component. OnPreUpdate runs in updates and
 * before drawing, and follows the box's state; OnDraw hands over the area. After OnDispose webBox_
 * is null, which the methods here test first.
 */
#include "framework/component/WebViewComponent.h"

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

WebViewComponent::WebViewComponent(String name, bool fullscreen) : ComponentBase(std::move(name)) {
    webBox_->Fullscreen = fullscreen;
}

void WebViewComponent::LoadUrl(const String& url) {
    if (webBox_) return webBox_->LoadUrl(url);
    teskel::ui::Canvas::OpenBrowser(url);
}

void WebViewComponent::OnPreUpdate() {
    if (!webBox_) return;
    if (webBox_->IsDispose()) return Dispose();
    // The device's view would lie over the other form too.
    const bool covered = Form() && DisplayMode == DisplayModes::Form &&
                         Form() != teskel::form::FormManagerBase::GetInstance()->GetTopForm().Get();
    if (covered) return SetVisible(false);
    // With InvisibleLoading, the page stays hidden in every loading state but Success, so a failed
    // load shows nothing.
    if (InvisibleLoading()) SetVisible(LoadingState() == WebBox::LoadingStates::Success);
}

void WebViewComponent::OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) {
    // A fullscreen box isn't given the component's area.
    if (!webBox_ || webBox_->Fullscreen) return;
    webBox_->SetViewRect(&g, surface::VfGameView::GetInstance(), ToInt(x), ToInt(y), ToInt(width),
                         ToInt(height));
}

void WebViewComponent::OnDispose() {
    // The member is emptied before the box is disposed, so a call that comes back meanwhile finds
    // null, and a second disposal does nothing.
    if (const Ref<WebBox> box = std::exchange(webBox_, nullptr)) box->Dispose();
}

void WebViewComponent::VisibleChanged() {
    if (webBox_) webBox_->SetVisible(Visible());
}

}  // namespace tarnwick::velto::framework::component
