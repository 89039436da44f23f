// What an agent holds in its hand, drawn with its figure. -1 is nothing.
#pragma once

#include <cstdint>

namespace tarnwick::data {
class GoodsData;
}
namespace tarnwick::game::saved {
class Fields;
}

namespace tarnwick::map::human {

class Gadget {
public:
    Gadget() = default;
    Gadget(const data::GoodsData* goods, int32_t item);
    void Reset() { *this = {}; }

    void Describe(game::saved::Fields& fields);

    int8_t buildSet_ = -1;  // the goods
    int8_t item_ = -1;      // their picture
    int8_t cutlery_ = -1;
    int8_t case_ = -1;  // the plate under them
};

}  // namespace tarnwick::map::human
