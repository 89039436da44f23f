// The game as an application. All that the framework must be told of it, it tells here: the content, the
// types that files may name, and the classes that take the framework's roles.
//
//     main::Main game;
//     host::FrameLoop(game.Callbacks(), *display).Run();
#pragma once

#include "framework/main/VfMain.h"

namespace tarnwick::main {

class Main : public velto::framework::main::VfMain {
public:
    Main();
    ~Main() override;

protected:
    std::vector<const TypeInfo*> GetGameClasses() const override;
    void OnAwake() override;
};

}  // namespace tarnwick::main
