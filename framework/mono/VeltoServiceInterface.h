// The settings of the services around the game.
#pragma once

#include "base/teskel/mono/InterfaceBase.h"

namespace tarnwick::velto::teskel::system {
class VeltoBase;
}

namespace tarnwick::velto::framework::mono {

class VeltoServiceInterface : public teskel::mono::InterfaceBase {
public:
    static teskel::system::VeltoBase& KS();  // the online service

    String Name() const override { return u"VeltoServiceInterface"; }
    Accessors GetFieldAccessor() override;

private:
    void ChooseMode() const;

    bool offlineMode = false;  // even with a host
    String developHost = u"";  // empty: that of Config, as the next one
    String publicHost = u"";
    int32_t networkLevel = 2;  // see VeltoBase
    bool isRootBan = false;
    bool autoConnect = true;
    bool isUpdateAppList = true;
    bool isUpdateLineup = true;
    String analyticsId = u"";  // empty: the framework's own
    bool admobOn = false;
    String admobUnitId = u"";
    int32_t admobLocation = 0;  // 0 top, 1 bottom
};

}  // namespace tarnwick::velto::framework::mono
