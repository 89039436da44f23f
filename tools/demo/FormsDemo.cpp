#include "tools/demo/FormsDemo.h"

#include <cstdio>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/ui/VfSoftLabel.h"
#include "game/resource/Resource.h"
#include "host/drawing/Screen.h"

namespace tarnwick::demo {

using velto::common::cfg::Config;
using velto::framework::surface::SurfaceManager;
using velto::framework::ui::VfSoftLabel;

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
    velto::teskel::ui::Canvas::GetInstance().RegistBackSoftLabel(VfSoftLabel::MODORU.Name);
    SurfaceManager::Setup();
    forms_.Push(makeFirst_());
}

void FormsDemo::OnLoadResources() {
    R::Framework::Component::Load();
}

void FormsDemo::OnUpdate() {
    forms_.Execute();
    host::Screen::SetFrameRate(forms_.GetTargetFps());
}

void Tell(const String& what) {
    std::printf("%s\n", what.ToUtf8().c_str());
    std::fflush(stdout);
}

}  // namespace tarnwick::demo
