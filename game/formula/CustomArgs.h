// What belongs to one run of a script: the text for its talks, and who speaks. If the script is continued
// later, this goes with it and is saved, too.
#pragma once

#include "framework/formula/FormulaArgs.h"

namespace tarnwick::map {
class MapChip;
}

namespace tarnwick::formula {

class CustomArgs : public velto::framework::formula::FormulaArgs {
public:
    CustomArgs() = default;
    CustomArgs(String replace, int32_t chara) : Replace(std::move(replace)), Character(chara) {}

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    String Replace;  // its parts between tabs fill "<0>", "<1>" …
    int32_t Character = -1;
    // The cell that the run is about; only for the code that starts it, and not saved.
    map::MapChip* MapChip = nullptr;
    int32_t Estimation = 0;
    int32_t VisitMoney = -1;
    int32_t VisitSatisfaction = -1;
    int32_t LastCharacter = -1;  // who spoke last in this run: a gift comes from them

protected:
    void OnSerialize(java::io::OutputStream& stream) const override;
    void OnDeserialize(java::io::InputStream& stream) override;
};

}  // namespace tarnwick::formula
