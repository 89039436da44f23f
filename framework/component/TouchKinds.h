// The kinds of touch areas that the framework's components bring with them.
#pragma once

namespace tarnwick::velto::framework::component {

// At start-up, after the game's view has made its own. A second call does nothing.
void CreateTouchKinds();

}  // namespace tarnwick::velto::framework::component
