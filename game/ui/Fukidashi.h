// What people, vehicles and facilities say in balloons: `human.SetFukidashi(Fukidashi::UMAI, …)`. Some come
// with an arrow or a small animation beside the text; those of money and points take the amount as argument.
#pragma once

#include "framework/ui/VfFukidashi.h"

namespace tarnwick::ui {

class Fukidashi : public velto::framework::ui::VfFukidashi {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    enum : int32_t {
#define BALLOON(NAME, ...) NAME,
#include "game/ui/Balloons.def"
    };

    static void RegistAll();  // at start-up, in place of whatever the catalogue holds

protected:
    void OnMakeBalloon(Balloon& balloon, int32_t id, const Value& arg) override;
};

}  // namespace tarnwick::ui
