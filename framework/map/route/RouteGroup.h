// The kinds of ways that an agent may use, such as pavements, taxiways or roads, as a set of small numbers.
// Each step of the map names the groups that it is meant for.
#pragma once

#include <cstdint>

#include "base/Array.h"

namespace tarnwick::velto::framework::map::route {

class RouteGroup {
public:
    constexpr RouteGroup() = default;  // empty
    explicit RouteGroup(const Array<int32_t>& groups) { Add(groups); }
    static constexpr RouteGroup All() { return FromInt(255); }
    static constexpr RouteGroup Only(int32_t group) { return FromInt(Bit(group)); }

    // In both, -1 stands for all groups.
    void Add(const Array<int32_t>& groups);
    void Remove(const Array<int32_t>& groups);

    constexpr bool Contains(int32_t group) const { return group == -1 || (group_ & Bit(group)) != 0; }
    bool Contains(std::span<const int32_t> groups) const;  // any of them; true without any
    bool Contains(const Array<int32_t>& groups) const { return groups.IsNull() || Contains(groups.Span()); }
    constexpr bool Empty() const { return group_ == 0; }

    constexpr int32_t ToInt() const { return group_; }
    static constexpr RouteGroup FromInt(int32_t v) {
        RouteGroup groups;
        groups.group_ = v;
        return groups;
    }
    String ToString() const;  // "0,3"

    constexpr bool operator==(const RouteGroup&) const = default;

private:
    static constexpr int32_t Bit(int32_t group) { return static_cast<int32_t>(1u << (group & 31)); }

    int32_t group_ = 0;
};

}  // namespace tarnwick::velto::framework::map::route
