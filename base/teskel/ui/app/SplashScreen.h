// The picture with which the desktop store's edition begins. For three seconds the application draws it in
// place of the forms, and nothing else runs.
#pragma once

#include <cstdint>
#include <functional>

namespace tarnwick::velto::teskel::ui {

class SplashScreen {
public:
    static inline std::function<void()> OnFinishedMethod;

    static void Start();  // frames come faster until it ends
    static void Draw();   // ends the splash when its time is over, and after an error
    static void Dispose();
    static bool IsDisposed() { return isDisposed_; }  // also before it was started

private:
    static inline int64_t beginTime_ = 0;  // of the first draw
    static inline int32_t bkTargetFrameRate_ = 0;
    static inline bool isDisposed_ = true;
};

}  // namespace tarnwick::velto::teskel::ui
