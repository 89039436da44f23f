// Only the UI thread may touch forms, drawing, preferences and the device. Every other thread hands it work
// here and may wait for the result; the UI thread waits here without leaving the others alone. IApplication
// carries these operations, and most callers name them there: IApplication::RunOnUiThread.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <type_traits>

namespace tarnwick::velto::teskel::ui {

class UiThread {
public:
    // Makes the calling thread the UI thread. Until a thread was named, every caller counts as it.
    static void SetUiThread();
    static bool CheckUiThread();

    // Runs `method` on the UI thread and returns its result; its error is raised here. A worker waits until
    // the UI thread runs its queue, so it must hold nothing that the UI thread may want meanwhile.
    template <class Method>
    static auto RunOnUiThread(Method method) {
        if (CheckUiThread()) return method();
        if constexpr (std::is_void_v<std::invoke_result_t<Method&>>) {
            Await(method);
        } else {
            std::invoke_result_t<Method&> result{};
            Await([&] { result = method(); });
            return result;
        }
    }
    // Without `wait` the call returns at once, and an error of the method is only logged.
    static void RunOnUiThread(std::function<void()> method, bool wait);

    // Runs what other threads have queued, including what is added meanwhile, but stops before the game seems
    // to hang. Returns how many ran without an error.
    static int32_t ExecuteUIMethods();

    // ---- On the UI thread only

    // Sleeps until another thread queues something. False when nobody did in that time.
    static bool WaitForUIMethods(std::chrono::nanoseconds time);

    // Runs `action` at once inside the frame's update, elsewhere in the next one. Whether it ran.
    static bool RunOnUpdate(std::function<void()> action);
    // Runs what waits for the update. The first error ends it and is raised; the rest waits for the next one.
    static int32_t ExecuteUpdateMethods();

    // ---- On any thread

    // Asks for the condition every `interval` milliseconds, for `timeout` at most (0: without end), and
    // returns its last answer. The UI thread serves the other threads meanwhile.
    static bool Wait(const std::function<bool()>& condition, int64_t interval, int64_t timeout);
    static bool IsWaiting();  // the UI thread is inside Wait

    // Sleeps while the layout of the screen follows its size.
    static void Sleep(int32_t millis);

protected:
    // Whether the application still lacks its settings: what asks for the UI thread now comes too early.
    static void SetCreating(bool creating);

    // Whether this is the part of a frame in which RunOnUpdate runs at once.
    static void SetUpdating(bool on);

private:
    // Hundreds of methods come this way, and a std::function of each would take the compiler long.
    static void Await(const auto& method) {
        Await([](const void* at) { (*static_cast<decltype(&method)>(at))(); }, &method);
    }
    static void Await(void (*call)(const void* method), const void* method);
    static void Run(std::function<void()> method, bool wait);
};

}  // namespace tarnwick::velto::teskel::ui
