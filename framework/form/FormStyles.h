// What a framework form is for. The style picks its engine; those before Dialog are whole screens.
#pragma once

#include <cstdint>

namespace tarnwick::velto::framework::form {

enum class FormStyles : int32_t {
    Boot,
    Title,
    Game,
    Action,
    Dialog,      // a window of 240 × 240 in the middle of the view
    FullDialog,  // a window that hides all below it
    Popup        // one that leaves the window below it in sight
};

}  // namespace tarnwick::velto::framework::form
