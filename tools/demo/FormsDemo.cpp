/*
 * Runs a stack of framework forms as an application. The hooks set up configuration, surfaces and
 * resources, and each update executes the forms; the functions at the end are shared by the
 * screens.
 */
#include "tools/demo/FormsDemo.h"

#include <cstdio>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/world/Camera.h"
#include "game/resource/Resource.h"
#include "host/drawing/Screen.h"

namespace tarnwick::demo {

using velto::common::cfg::Config;
using velto::framework::surface::SurfaceManager;
using velto::framework::surface::VfGameView;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::ui::Canvas;

// These are statics and would outlive the demonstration. Members are destroyed after this body, so
// forms_ still exists while the surfaces are disposed of.
FormsDemo::~FormsDemo() {
    SurfaceManager::Dispose();
    R::Framework::System::resource = R::Framework::Component::resource = nullptr;
}

void FormsDemo::OnAwake() {
    resource::Resource::OpenContent();
    Config::FRAMEWORK = true;
    Config::DEBUG = Config::SHOW_FPS = Config::TESKEL_EDITOR = Config::PRINT = false;
}

void FormsDemo::OnCreate() {
    VfSoftLabel::SetLabelColor(velto::teskel::ui::Graphics::WHITE);
    Canvas::GetInstance().RegistBackSoftLabel(VfSoftLabel::MODORU.Name);
    SurfaceManager::Setup();
    // Made last, so that the first form finds labels and surfaces set up.
    forms_.Push(makeFirst_());
}

void FormsDemo::OnLoadResources() {
    R::Framework::Component::Load();
}

void FormsDemo::OnUpdate() {
    forms_.Execute();
    // Asked again each frame, after the forms ran, since the form that now counts may want another
    // rate.
    host::Screen::SetFrameRate(forms_.GetTargetFps());
}

void Tell(const String& what) {
    std::printf("%s\n", what.ToUtf8().c_str());
    // Output to a pipe is buffered, so a reader waiting for this line might otherwise not get it
    // in time.
    std::fflush(stdout);
}

// The view's size is rounded down, so the world must be a little larger.
void FillView(velto::framework::component::WorldComponent& world) {
    const VfGameView& view = VfGameView::Instance();
    world.SetPosition(0, 0, static_cast<float>(view.GetGameWidth() + 1),
                      static_cast<float>(view.GetGameHeight() + 1));
}

void MoveByKeys(velto::framework::world::Camera& camera) {
    constexpr int32_t kZoomStep = 10;
    if (Canvas::GetInstance().CheckKeyRepeat(Canvas::KEY_1)) camera.SetZoom(camera.Zoom() - kZoomStep);
    if (Canvas::GetInstance().CheckKeyRepeat(Canvas::KEY_3)) camera.SetZoom(camera.Zoom() + kZoomStep);
    // Comes after the zoom, so the viewport passed on is the one the new zoom gives.
    camera.MoveCursor(camera.Viewport(), true);
}

}  // namespace tarnwick::demo
