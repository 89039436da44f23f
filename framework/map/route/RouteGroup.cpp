/*
 * Changes and reads a set of groups held as the bits of one integer, so that groups 0 and 3 give 1
 * + 8 = 9 and print as "0,3".
 */
#include "framework/map/route/RouteGroup.h"

#include <algorithm>

namespace tarnwick::velto::framework::map::route {

void RouteGroup::Add(const Array<int32_t>& groups) {
    for (const int32_t group : groups) {
        // The set is replaced as a whole, so entries after a -1 aren't looked at.
        if (group == -1) {
            *this = All();
            return;
        }
        group_ |= Bit(group);
    }
}

void RouteGroup::Remove(const Array<int32_t>& groups) {
    for (const int32_t group : groups)
        group_ &= group == -1 ? 0 : ~Bit(group);
}

bool RouteGroup::Contains(std::span<const int32_t> groups) const {
    return groups.empty() || std::ranges::any_of(groups, [&](int32_t group) { return group_ & Bit(group); });
}

String RouteGroup::ToString() const {
    String text = u"";
    for (int32_t group = 0; group < 32; group++) {
        if (!Contains(group)) continue;
        if (text.Length() > 0) text = text + u",";
        text = text + String::Of(group);
    }
    return text;
}

}  // namespace tarnwick::velto::framework::map::route
