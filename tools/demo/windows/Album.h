#pragma once

#include <span>

namespace tarnwick::demo::windows {

// `demo windows FOLDER [WORD…]` writes a picture of every scene into the folder: SCENE.en.upright.png, and so
// for ja, for "longer", a language in which every text is a third longer, and for wide. With words, only
// those whose name holds them all. The airport stays in FOLDER/data-en, for other programs to play on. The
// result is the program's status.
int WriteAlbum(std::span<char*> arguments);

}  // namespace tarnwick::demo::windows
