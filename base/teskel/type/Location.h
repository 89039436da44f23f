// A cell of the map on a height level. Points and locations convert into each other by name: Location(point).
#pragma once

#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::type {

struct Location : Coordinates<Location, int32_t> {
    int32_t Xi = 0;
    int32_t Yi = 0;
    int32_t Hi = 0;

    static const Location Null;

    constexpr Location() = default;
    constexpr Location(int32_t xi, int32_t yi, int32_t hi = 0) : Xi(xi), Yi(yi), Hi(hi) {}
    // The numbers go over unscaled, so (3, 4, 1) stays (3, 4, 1); the point's mark is put on once
    // they are set.
    constexpr explicit Location(const Point& p) : Location(p.X, p.Y, p.H) { *this = Marked(p.IsEmpty()); }
    constexpr explicit operator Point() const { return Point(Xi, Yi, Hi).Marked(IsEmpty()); }
    // Leaving out hi puts the level back to 0 instead of keeping the old one.
    constexpr void Set(int32_t xi, int32_t yi, int32_t hi = 0) {
        Xi = xi;
        Yi = yi;
        Hi = hi;
    }

    // (12, 34, 5) gives 12034005. Cells stay distinct while Yi and Hi lie in 0 … 999 and the sum
    // fits an int32.
    constexpr int32_t GetHashCode() const { return Xi * 1000000 + Yi * 1000 + Hi; }

    static constexpr char16_t kName[] = u"velto.teskel.type.Location";
    static constexpr char16_t kText[] = u"( Xi:{0} Yi:{1} Hi:{2} )";
    static constexpr auto Parts(auto& l) { return std::tie(l.Xi, l.Yi, l.Hi); }
};

inline constexpr Location Location::Null = Location().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
