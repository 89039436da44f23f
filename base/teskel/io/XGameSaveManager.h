// The cloud saves of a console: files in containers. There is no such service here, so nothing is ever found.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::io {

class XGameSaveManager {
public:
    static constexpr char16_t DEFAULT_BLOB_NAME[] = u"data";  // the file of a container that has only one

    static void Initialize() {}
    static void OnSuspend() {}
    static void OnResume() {}
    static void CheckUpdateProviderHandle() {}
    static void CloseGameSaveHandles() {}

    static void Write(const String& container, const Bytes& data) {
        Write(container, DEFAULT_BLOB_NAME, data);
    }
    static void Write(const String& /*container*/, const String& /*file*/, const Bytes& /*data*/) {}
    static Bytes Read(const String& /*container*/, const String& /*file*/ = DEFAULT_BLOB_NAME) {
        return nullptr;
    }
    static bool Exists(const String& /*container*/, const String& /*file*/ = DEFAULT_BLOB_NAME) {
        return false;
    }
    static int32_t GetSize(const String& /*container*/, const String& /*file*/ = DEFAULT_BLOB_NAME) {
        return -1;
    }
    static void Delete(const String& /*container*/, const String& /*file*/ = DEFAULT_BLOB_NAME) {}
    static Array<String> GetFiles() { return nullptr; }
};

}  // namespace tarnwick::velto::teskel::io
