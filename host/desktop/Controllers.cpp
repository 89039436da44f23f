/*
 * Turns SDL's controller events into reports to Input. Handle() gives arrivals and removals to
 * Add() and Remove(), which keep the opened controllers in open_ by instance id, and gives buttons
 * and axes to ReportButton() and ReportAxis(), which look them up in fixed tables. These two
 * aren't told which controller an event came from, so several controllers move the same keys and
 * axes.
 */
#include "host/desktop/Controllers.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "host/Log.h"
#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

// SDL gives a stick's position as a signed 16-bit number, so a half-pushed stick at 16384 is
// reported as about 0.5.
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

// The name by which the game asks for an axis, and the direction in which the control moves that axis. Most
// names from phones are misleading: "rightstick1horizontal" is the right stick's vertical axis.
struct Name {
    const char* axis;
    float sign;
};
// The id is an SDL axis in kAxes but an SDL button in kArrows, so an entry only makes sense in its
// own table.
struct Control {
    int id;
    Name onPhone, inEditor;

    // The name is chosen anew at each report. In the editor's naming both triggers share one axis:
    // the left one fully pulled gives -1 * 1 = -1, the right one 1.
    void Report(float value) const {
        const Name& name = Input::Current().EditorAxes() ? inEditor : onPhone;
        Input::Current().ReportAxis(name.axis, name.sign * value);
    }
};
constexpr Control kAxes[] = {
    {SDL_CONTROLLER_AXIS_LEFTX, {"leftstick1horizontal", 1}, {"leftstick1horizontal", 1}},
    {SDL_CONTROLLER_AXIS_LEFTY, {"leftstick1vertical", 1}, {"leftstick1vertical", 1}},
    {SDL_CONTROLLER_AXIS_RIGHTX, {"joystick1_right_trigger", 1}, {"rightstick1horizontal", 1}},
    {SDL_CONTROLLER_AXIS_RIGHTY, {"rightstick1horizontal", 1}, {"rightstick1vertical", 1}},
    {SDL_CONTROLLER_AXIS_TRIGGERLEFT, {"axis13", 1}, {"joystick1_right_trigger", -1}},
    {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, {"axis12", 1}, {"joystick1_right_trigger", 1}},
};
// The game reads the cross as two axes.
constexpr Control kArrows[] = {
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, {"rightstick1vertical", -1}, {"dpad1_horizontal", -1}},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, {"rightstick1vertical", 1}, {"dpad1_horizontal", 1}},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, {"dpad1_horizontal", -1}, {"dpad1_vertical", 1}},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, {"dpad1_horizontal", 1}, {"dpad1_vertical", -1}},
};

// The position in kButtons is the number added to Joystick0: B is at 1 and gives Joystick0 + 1.
// Buttons in neither table report nothing.
void ReportButton(int button, bool down) {
    const auto known = std::find(std::begin(kButtons), std::end(kButtons), button);
    if (known != std::end(kButtons)) {
        const auto number = static_cast<int32_t>(known - std::begin(kButtons));
        Input::Current().ReportKey(key::Joystick0 + number, down);
    }
    for (const Control& arrow : kArrows) {
        if (arrow.id == button) arrow.Report(down ? 1 : 0);
    }
}

void ReportAxis(int axis, float value) {
    for (const Control& known : kAxes) {
        if (known.id == axis) known.Report(value);
    }
}

}  // namespace

Controllers::Controllers() {
    if (::SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        LogLine(std::string("Controllers can't be used: ") + ::SDL_GetError());
}

Controllers::~Controllers() {
    // The controllers must be closed while SDL's subsystem still runs. Left to the member's own
    // destruction, they would be closed after the quit below.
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

// The index counts the devices present at the moment and may shift later. The instance id stays
// with the controller and is what the removal event carries, so it is the key.
void Controllers::Add(int index) {
    SDL_GameController* controller = ::SDL_GameControllerOpen(index);
    if (!controller) return;
    const SDL_JoystickID id = ::SDL_JoystickInstanceID(::SDL_GameControllerGetJoystick(controller));
    // If a controller is announced twice, SDL returns the same pointer and counts the opening. The
    // reset then closes the earlier one, which leaves the count at one.
    open_[id].reset(controller);
}

// Buttons that were held on it count as released.
void Controllers::Remove(SDL_JoystickID id) {
    // A controller that was not opened here has nothing to release.
    if (open_.erase(id) == 0) return;
    for (int button = 0; button < SDL_CONTROLLER_BUTTON_MAX; ++button)
        ReportButton(button, false);
    // No more motion events come from a removed controller, so a stick that was pushed has to be
    // centred here.
    for (const Control& axis : kAxes)
        axis.Report(0);
}

}  // namespace tarnwick::host
