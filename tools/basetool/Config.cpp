#include "base/common/cfg/Config.h"

#include "base/Value.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

void PrintConfig(const Arguments&) {
    for (const auto& [name, value] : velto::common::cfg::Config::All()) {
        const bool secret = name.EndsWith(u"_KEY") && !value.IsNone();
        PrintLine(name + u" = " + (secret ? String(u"(secret)") : value.ToString()));
    }
}

}  // namespace tarnwick::basetool
