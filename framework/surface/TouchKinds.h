// The kinds of touch areas that one class of surfaces knows, and its touch values. A kind gives its areas
// their margins and says who gets their events.
#pragma once

#include <array>
#include <functional>
#include <map>

#include "base/teskel/surface/SurfaceBase.h"

namespace tarnwick::velto::framework::surface {

using Area = Ref<teskel::surface::TouchComponent>;
using Option = Ref<teskel::surface::TouchOption>;

// `sender` is the component that owns the area, else the top form; `v` is the area's value.
using OnTouchEventDelegate =
    std::function<void(const Ref<Object>& sender, teskel::surface::SurfaceBase& surface, int32_t id,
                       int32_t type, int32_t v, const teskel::surface::TouchEvent& e)>;

struct TouchComponentData {
    int32_t Id;
    std::array<int32_t, 4> Margin;  // left, right, top, bottom
    bool IsCollision;               // where its areas overlap, each gets a part
    bool IsLimitedView;             // and end at the edge of the view
    OnTouchEventDelegate Method;    // empty: the surface's own handling
};

class TouchKinds {
public:
    void Add(TouchComponentData kind);  // an id that is taken is an error
    int32_t FreeId() const;             // the lowest
    TouchComponentData* Find(int32_t id);

    int32_t AddValue(const String& name);  // the name may be null
    String NameOfValue(int32_t type) const;

    // Bit n: the area keeps clear of those whose id & 31 is n.
    uint32_t CollisionBits(const teskel::surface::TouchComponent& area);

private:
    std::map<int32_t, TouchComponentData> touchComponentTable_;
    std::vector<String> touchValueNames_;  // in the order of the values
};

// Keeps the areas of one surface apart, so that neighbouring buttons never share a point.
class AreaSeparator {
public:
    // The last area of `all` may overlap others with the same owner and priority. Then each keeps the half
    // that is nearer to it.
    void Separate(teskel::surface::TouchComponent& area, std::span<const Area> all, TouchKinds& kinds);
    void Forget() { reach_.clear(); }  // the areas were removed or sorted

private:
    struct Neighbour {
        teskel::surface::TouchComponent* area;
        int64_t distance;  // squared, from middle to middle
    };
    std::vector<Neighbour> neighbours_;  // kept to use its memory again
    // The lowest edge of the first n + 1 areas. Screens are drawn from the top down, so the search for
    // neighbours soon comes to where all that is left lies higher.
    std::vector<int32_t> reach_;
};

}  // namespace tarnwick::velto::framework::surface
