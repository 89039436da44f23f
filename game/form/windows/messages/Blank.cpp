// The two windows that show nothing.
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// Holds the game for value1_ updates.
namespace wait {
extern constexpr WindowKind kWindow{.update = [](SubForm& w) {
    if (w.value1_-- < 2) w.Close();
}};
}  // namespace wait

// Has nothing but what all windows share.
namespace warm_up {
extern constexpr WindowKind kWindow{};
}

}  // namespace tarnwick::form
