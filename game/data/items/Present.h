// Things that the player is given: presents, rewards of requests, and what the pedlar wraps up.
#pragma once

#include <cstdint>

namespace tarnwick {

namespace ui {
class DataPack;
}

namespace data {
void Give(const ui::DataPack& present, int32_t moneyReport);  // the category under which money is booked
}  // namespace data
}  // namespace tarnwick
