// What achievements and leaderboards share: a table in which a wrong number is only worth a line in the log.
#pragma once

#include <vector>

#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::system::social {

inline void LogNoKey(const String& owner, int32_t n, const String& reason) {
    util::Log::Info(owner + u".GetKey( " + String::Of(n) + u" )    [ERROR]" + reason);
}

// Null when the table lacks it.
template <class Row>
const Row* FindRow(const String& owner, const std::vector<Row>& table, int32_t n) {
    if (static_cast<size_t>(n) < table.size()) return &table[static_cast<size_t>(n)];
    LogNoKey(owner, n,
             table.empty() ? String(u"Not Set Data")
                           : u"Array Over(" + String::Of(n) + u"/" + String::Of(table.size()) + u")");
    return nullptr;
}

}  // namespace tarnwick::velto::teskel::system::social
