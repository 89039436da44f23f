// For methods of the device that start work on a thread of their own and answer with that worker.
#pragma once

#include "base/java/native/PluginBase.h"

namespace tarnwick::velto::teskel::native::util {

class AsyncThread {
public:
    // Waits for the worker's result. Null without one, and without the class.
    static String CallStatic(const host::NativeHandle& javaClass, std::string_view method,
                             const host::NativeArguments& args) {
        using java::native::PluginBase;
        const auto worker =
            javaClass ? PluginBase::CallStatic<host::NativeHandle>(javaClass, method, args) : nullptr;
        if (!worker) return nullptr;
        while (PluginBase::Call<bool>(worker, "isRunning")) {
        }
        return PluginBase::Call<String>(worker, "getResult");
    }
};

}  // namespace tarnwick::velto::teskel::native::util
