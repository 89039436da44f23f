#include "game/formula/CustomFormula.h"

namespace tarnwick::formula {

CustomFormula::CustomFormula() {
    popup = true;
#define PROPERTY(constant, id, name, callArgs, getArgs, ...) AddProperty(id, name, callArgs, getArgs);
#include "game/formula/Properties.def"
#undef PROPERTY
}

}  // namespace tarnwick::formula
