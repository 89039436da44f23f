// The settings of play: how fast it runs, the pad, how fine worlds are drawn, and backups of saves.
#pragma once

#include "base/teskel/mono/InterfaceBase.h"

namespace tarnwick::velto::framework::form {
class FormManager;
}

namespace tarnwick::velto::framework::mono {

class VeltoGameInterface : public teskel::mono::InterfaceBase {
public:
    static form::FormManager& FM();

    String Name() const override { return u"VeltoGameInterface"; }
    Accessors GetFieldAccessor() override;

private:
    int32_t frameRate = 20;
    bool fullPad = true;  // the pad with the cross may be pulled out
    int32_t density = 1;  // pixels of a world's picture for each unit
    bool backup = true;
};

}  // namespace tarnwick::velto::framework::mono
