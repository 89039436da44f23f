/*
 * Copies the host screen's size into the shared fields, which stay 0 until the first call.
 */
#include "base/teskel/util/diagnostics/DisplayMetrics.h"

#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::util {

void DisplayMetrics::Update() {
    widthPixels_ = host::Screen::Width();
    heightPixels_ = host::Screen::Height();
}

}  // namespace tarnwick::velto::teskel::util
