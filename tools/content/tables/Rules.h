// What must hold between the fields of a record and between records, beyond the form of each: content that
// would load, and then fail or lead nowhere in play.
#pragma once

#include "tools/content/Resources.h"
#include "tools/content/tables/Catalogue.h"

namespace tarnwick::content {

// Looks at the records as the game has loaded them from these sources.
void CheckRules(const Catalogue& catalogue, const std::vector<Resource>& resources, Mistakes& mistakes);

}  // namespace tarnwick::content
