/*
 * Defines the soft buttons from one list and registers their captions in the same order, throwing
 * if a caption gets a number other than its button's.
 */
#include "game/ui/Soft.h"

#include "base/Exception.h"

namespace tarnwick::ui {

#define SOFT_LABEL(NAME, id, caption) const velto::framework::ui::SoftButton Soft::NAME{id, caption};
#include "game/ui/SoftLabels.def"

void Soft::RegistAll() {
#define SOFT_LABEL(NAME, id, caption) \
    if (Regist(caption) != id)        \
        throw InvalidOperationException(u"the soft label " #NAME " has another number");
#include "game/ui/SoftLabels.def"
}

}  // namespace tarnwick::ui
