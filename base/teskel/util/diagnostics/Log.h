// The one way to the log, for every thread. Lines are written while Config::PRINT is on; errors also go to a
// listener, always. Beside it stand a small log that outlives the run, and counts of what a frame drew.
//
//     Log::Info(u"[URL] " + url);
//     } catch (const std::exception& e) { Log::Error(u"load", e); }   writes "IO:load" and the whole error
#pragma once

#include <map>

#include "base/Exception.h"

namespace tarnwick::velto::teskel::util {

class LogListener {
public:
    virtual ~LogListener() = default;
    virtual void OnRecvLog(const String& text) = 0;  // on the thread that logs; the text may be null
};

class Log {
public:
    static constexpr std::string_view PREF_LOG = "@PREF_LOG";

    // Return the line: the text, behind the error's short name when there is an error; never null.
    static String Info(const String& text);
    static String Info(const String& text, const std::exception& error);
    static String Error(const String& text);
    static String Error(const String& text, const std::exception& error);
    // Write the error's full text and return the empty text.
    static String Info(const std::exception& error);
    static String Error(const std::exception& error);
    // For code that catches an unexpected error and goes on. It is always written, and counted, so that a run
    // without a window fails (host/Errors.h).
    static void Survived(const String& context, const std::exception& error);

    static void Print(const String& text);
    static void Println(const String& text) { Print(text); }
    static void DebugLog(const String& text);  // whatever PRINT says
    static void DebugLog(const std::exception& error);

    // At most one; null removes it. UI thread, while no worker logs errors.
    static void SetListener(LogListener* listener);

    // "IO" for an IOException.
    static String GetThrowableName(const std::exception& error);
    static String GetThrowableLog(const String& text, const std::exception& error);

    // ---- The log that outlives the run. From any thread; waits for the UI thread.
    static void Write(const String& text);
    static String Read();
    static void Delete();

    // ---- What one frame draws, by name of image or material. UI thread.
    struct Material {
        int32_t RenderQueue;
        String Shader;
        bool HasImage;
        String Image;
    };
    struct MeshLog {
        String Image;
        float X, Y, Z;
    };

    static inline bool IsLoggingDrawCall = false;
    static inline bool IsLoggingMesh = false;

    static void StartLogDrawCall();
    static void AddLogDrawCall(const String& name, int32_t count);  // nothing for a null name
    static void AddLogDrawCallOfImage(const String& image, int32_t count);
    static void AddLogDrawCall(const Material* material, int32_t count);
    static const std::map<String, int32_t>& EndLogDrawCall();

    static void StartLogMesh();
    static void AddLogMesh(const String& image, float x, float y, float z);
    static const std::vector<MeshLog>& EndLogMesh();
};

}  // namespace tarnwick::velto::teskel::util
