#pragma once

#include <SDL.h>

#include <map>
#include <memory>

namespace tarnwick::host {

// Game controllers, which come and go at any time. All of them act as the one that the game knows.
class Controllers {
public:
    Controllers();
    ~Controllers();
    Controllers(const Controllers&) = delete;
    Controllers& operator=(const Controllers&) = delete;

    void Handle(const SDL_Event& event);  // ignores what is not about a controller

private:
    struct Close {
        void operator()(SDL_GameController* controller) const { ::SDL_GameControllerClose(controller); }
    };

    void Add(int index);
    void Remove(SDL_JoystickID id);

    std::map<SDL_JoystickID, std::unique_ptr<SDL_GameController, Close>> open_;
};

}  // namespace tarnwick::host
