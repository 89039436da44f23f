// The machine as the game's rules see it: the time of day, which counts milliseconds since 1970-01-01 UTC
// everywhere, copies between arrays, and the end of the program. For every thread.
#pragma once

#include "base/Array.h"
#include "base/java/lang/JRuntime.h"

namespace tarnwick::java::lang {

class JSystem {
public:
    static int64_t CurrentTimeMillis();

    // The ranges may overlap in one array. A range outside its array is an error before anything is copied.
    template <class T>
    static void Arraycopy(const Array<T>& from, int32_t fromPosition, const Array<T>& to, int32_t toPosition,
                          int32_t length) {
        CheckRange(from.IsNull() ? -1 : from.Length(), fromPosition, length);
        CheckRange(to.IsNull() ? -1 : to.Length(), toPosition, length);
        T* source = from.begin() + fromPosition;
        T* target = to.begin() + toPosition;
        if (target <= source) {
            std::copy(source, source + length, target);
        } else {
            std::copy_backward(source, source + length, target + length);
        }
    }

    // Copies plain values into masked holders or back, one by one. At an index outside its array this ends
    // with an error, and what was copied before stays.
    template <class T, class U>
    static void Arraycopy(const Array<T>& from, int32_t fromPosition, const Array<U>& to, int32_t toPosition,
                          int32_t length) {
        for (int64_t i = 0; i < length; i++)
            to[toPosition + i] = from[fromPosition + i];
    }

    // The device's model for "Platform" and "microedition.platform"; null for every other key.
    static String GetProperty(const String& key);

    [[noreturn]] static void Exit(int32_t status) { JRuntime::Exit(status); }
    static void Gc() { JRuntime::Gc(); }

private:
    static void CheckRange(int32_t arrayLength, int32_t position, int32_t length);
};

}  // namespace tarnwick::java::lang
