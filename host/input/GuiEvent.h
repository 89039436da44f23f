#pragma once

namespace tarnwick::host {

// Events of the interface pass. All mouse and finger events of a frame come as one; the repaint is always
// last.
enum class GuiEvent { MouseDown, MouseDrag, MouseUp, Other, Repaint };

}  // namespace tarnwick::host
