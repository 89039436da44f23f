#include "base/teskel/util/diagnostics/DisplayMetrics.h"

#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::util {

int32_t DisplayMetrics::widthPixels_ = 0;
int32_t DisplayMetrics::heightPixels_ = 0;

void DisplayMetrics::Update() {
    widthPixels_ = host::Screen::Width();
    heightPixels_ = host::Screen::Height();
}

}  // namespace tarnwick::velto::teskel::util
