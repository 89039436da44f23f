#include "base/teskel/system/VeltoClub.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;

String VeltoClub::PACKAGE_NAME() {
    return Config::COMPANION_PACKAGE;
}

String VeltoClub::SITE_URL() {
    return util::Language::Japanese() ? Config::COMPANION_GUIDE_JA : Config::COMPANION_GUIDE_EN;
}

bool VeltoClub::FinishActivity() {
    return native::VeltoPlugin::CloseVeltoClub();
}

}  // namespace tarnwick::velto::teskel::system
