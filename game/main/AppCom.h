// Here the game is told what happens to the application and to buildings. Without an airport it ignores that.
#pragma once

#include "framework/ui/VfCommonControl.h"

namespace tarnwick::main {

class AppCom : public velto::framework::ui::VfCommonControl {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    void OnEvent(const velto::teskel::ui::Id& event, int32_t value, const Parameters& parameters) override;
};

}  // namespace tarnwick::main
