// The application object that the host drives. So far it gives every thread a way to run work on the UI
// thread, the only one that may touch forms, drawing, preferences and the device, and holds the common
// control.
#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace tarnwick::velto::teskel::ui {

class CommonControl;

class IApplication {
public:
    // Makes the calling thread the UI thread. Until a thread was named, every caller counts as it.
    static void SetUiThread();
    static bool CheckUiThread();

    // Runs `method` on the UI thread and returns its result; its error is raised here. A worker waits until
    // the UI thread runs its queue, so it must hold nothing that the UI thread may want meanwhile. Without
    // `wait` the call returns at once, and an error of the method is only logged.
    template <class Method>
    static auto RunOnUiThread(Method method, bool wait = true) {
        using Result = std::invoke_result_t<Method&>;
        if constexpr (std::is_void_v<Result>) {
            Run(std::move(method), wait);
        } else {
            Result result{};
            Run([&] { result = method(); }, true);
            return result;
        }
    }

    // Runs what other threads have queued, also what is queued meanwhile; returns how many ran without an
    // error.
    static int32_t ExecuteUIMethods();

    // How records refer to objects; the library's own until another is set, at start-up.
    static CommonControl& GetCommonControl();
    static void SetCommonControl(std::unique_ptr<CommonControl> control);

private:
    static void Run(std::function<void()> method, bool wait);
};

}  // namespace tarnwick::velto::teskel::ui
