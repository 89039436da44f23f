#pragma once

#include <span>

namespace tarnwick::demo::windows {

// `demo windows FOLDER [WORD…]` writes a picture of every scene into the folder: SCENE.en.upright.png, and so
// for ja and wide. With words, only those whose name holds them all. The result is the program's status.
int WriteAlbum(std::span<char*> arguments);

}  // namespace tarnwick::demo::windows
