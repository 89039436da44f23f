#include "host/desktop/Controllers.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "host/Input.h"
#include "host/Log.h"

namespace tarnwick::host {
namespace {

constexpr float kFullAxis = 32767;

// In the order of the game's numbers.
constexpr SDL_GameControllerButton kButtons[] = {
    SDL_CONTROLLER_BUTTON_A,
    SDL_CONTROLLER_BUTTON_B,
    SDL_CONTROLLER_BUTTON_X,
    SDL_CONTROLLER_BUTTON_Y,
    SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
    SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
};

// The names are those the game asks for. They were given by a phone, so most say something else than they
// mean.
struct Axis {
    SDL_GameControllerAxis axis;
    const char* name;
};
constexpr Axis kAxes[] = {
    {SDL_CONTROLLER_AXIS_LEFTX, "leftstick1horizontal"},
    {SDL_CONTROLLER_AXIS_LEFTY, "leftstick1vertical"},
    {SDL_CONTROLLER_AXIS_RIGHTX, "joystick1_right_trigger"},
    {SDL_CONTROLLER_AXIS_RIGHTY, "rightstick1horizontal"},
    {SDL_CONTROLLER_AXIS_TRIGGERLEFT, "axis13"},
    {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, "axis12"},
};

// The game reads the cross as two axes: to the right and down are positive.
struct Arrow {
    SDL_GameControllerButton button;
    const char* axis;
    float value;
};
constexpr Arrow kArrows[] = {
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "rightstick1vertical", -1},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "rightstick1vertical", 1},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, "dpad1_horizontal", -1},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "dpad1_horizontal", 1},
};

void ReportButton(int button, bool down) {
    const auto known = std::find(std::begin(kButtons), std::end(kButtons), button);
    if (known != std::end(kButtons)) {
        const auto number = static_cast<int32_t>(known - std::begin(kButtons));
        Input::Current().ReportKey(key::Joystick0 + number, down);
    }
    for (const Arrow& arrow : kArrows) {
        if (arrow.button == button) Input::Current().ReportAxis(arrow.axis, down ? arrow.value : 0);
    }
}

void ReportAxis(int axis, float value) {
    for (const Axis& known : kAxes) {
        if (known.axis == axis) Input::Current().ReportAxis(known.name, value);
    }
}

}  // namespace

Controllers::Controllers() {
    if (::SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        LogLine(std::string("Controllers can't be used: ") + ::SDL_GetError());
}

Controllers::~Controllers() {
    open_.clear();
    ::SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void Controllers::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED:
            return Add(event.cdevice.which);
        case SDL_CONTROLLERDEVICEREMOVED:
            return Remove(event.cdevice.which);
        case SDL_CONTROLLERBUTTONDOWN:
            return ReportButton(event.cbutton.button, true);
        case SDL_CONTROLLERBUTTONUP:
            return ReportButton(event.cbutton.button, false);
        case SDL_CONTROLLERAXISMOTION:
            return ReportAxis(event.caxis.axis, static_cast<float>(event.caxis.value) / kFullAxis);
        default:
            return;
    }
}

void Controllers::Add(int index) {
    SDL_GameController* controller = ::SDL_GameControllerOpen(index);
    if (!controller) return;
    const SDL_JoystickID id = ::SDL_JoystickInstanceID(::SDL_GameControllerGetJoystick(controller));
    open_[id].reset(controller);
}

// What was held on it is held no longer.
void Controllers::Remove(SDL_JoystickID id) {
    if (open_.erase(id) == 0) return;
    for (int button = 0; button < SDL_CONTROLLER_BUTTON_MAX; ++button)
        ReportButton(button, false);
    for (const Axis& axis : kAxes)
        Input::Current().ReportAxis(axis.name, 0);
}

}  // namespace tarnwick::host
