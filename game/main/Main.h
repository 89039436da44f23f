// The game as an application. What the framework must be told of it, such as the content, the types that
// files may name and the classes that take its roles, RulesMain tells for the rules and this class for the
// screens.
//
//     main::Main game;
//     host::FrameLoop(game.Callbacks(), *display).Run();
#pragma once

#include "game/RulesMain.h"

namespace tarnwick::main {

class Main : public RulesMain {
public:
    ~Main() override;

protected:
    std::vector<const TypeInfo*> GetGameClasses() const override;
    void OnAwake() override;
};

}  // namespace tarnwick::main
