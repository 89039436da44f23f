// The text input and the plain dialog that the application draws over everything else. While one is open, no
// input reaches the canvas. So far none ever opens.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

class ApplicationGui {
public:
    static constexpr int32_t GUI_MODE_NONE = 0;
    static constexpr int32_t GUI_MODE_INPUT = 1;
    static constexpr int32_t GUI_MODE_DIALOG = 2;

    bool IsOpenGUI() const { return guiMode_ != GUI_MODE_NONE; }
    bool UpdateGUI() { return false; }  // the keys; true when one has just closed it
    void DrawGUI() {}                   // in every event of the interface pass while one is open

private:
    int32_t guiMode_ = GUI_MODE_NONE;
};

}  // namespace tarnwick::velto::teskel::ui
