#include "game/ui/AppData.h"

#include "base/teskel/ui/app/IApplication.h"
#include "framework/VeltoEngine.h"
#include "game/form/BootForm.h"
#include "game/form/TitleForm.h"

namespace tarnwick::ui {

const TypeInfo& AppData::Type() {
    static const TypeInfo type = TypeInfo::Class<AppData>(u"ui.AppData", &VfAppData::Type());
    return type;
}

AppData& AppData::GetInstance() {
    auto* instance = static_cast<AppData*>(VfAppData::GetInstance());
    if (!instance) ThrowNullReference();
    return *instance;
}

AppData::AppData() = default;
AppData::~AppData() = default;

void AppData::Init() {
    velto::common::cfg::Config::Init(velto::teskel::ui::IApplication::GetProperty(u"MIDlet-Jar-URL"));
    frmBoot_ = New<form::BootForm>();
    frmTitle_ = New<form::TitleForm>();
    velto::framework::VeltoEngine::GetInstance().Start(frmBoot_);
}

}  // namespace tarnwick::ui
