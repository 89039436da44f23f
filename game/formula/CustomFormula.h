// The game's formula engine, which knows the properties of Properties.def. The record classes must be
// registered before it is first used.
#pragma once

#include "framework/formula/FormulaBase.h"
#include "game/formula/CustomArgs.h"

namespace tarnwick::formula {

class CustomFormula : public velto::framework::formula::FormulaBaseT<CustomFormula, CustomArgs> {
public:
#define PROPERTY(constant, id, name, callArgs, getArgs, ...) static constexpr int32_t constant = id;
#include "game/formula/Properties.def"
#undef PROPERTY

    // Whether the player is told what a script gives him. A window that shows this itself sets it to false
    // while the script runs.
    static inline bool popup = true;

    CustomFormula();
    bool NamesSpeech(int32_t id) const override {
        return id == TALK || id == NEWS || id == EVTMSG;
    }

protected:
    void CallProperty(int32_t id, velto::framework::formula::FormulaValues values, CustomArgs* args) override;
    velto::framework::formula::FormulaValue GetProperty(int32_t id,
                                                        velto::framework::formula::FormulaValues values,
                                                        CustomArgs* args) override;
};

}  // namespace tarnwick::formula
