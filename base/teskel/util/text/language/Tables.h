// The translations of the code's own texts lie among the content tables, a line for each: source, tab,
// translation.
#pragma once

#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/text/language/State.h"

namespace tarnwick::velto::teskel::util::language {

// As the language in use has them. A file that is missing leaves its table as it is.
void LoadPlainTables(JarInflater& archive, State& state);

}  // namespace tarnwick::velto::teskel::util::language
