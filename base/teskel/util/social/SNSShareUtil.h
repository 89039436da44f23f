// Lets the player hand a text, a link and perhaps a picture of the screen to another program of his phone. A
// desktop has nobody to take them. UI thread only.
#pragma once

#include <functional>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class SNSShareUtil {
public:
    using OnCaptureCompleted = std::function<void()>;  // may be null

    // The text is translated, and its "<br>" become line feeds.
    static void ShareText(const String& text, const String& url);
    static void ShareScreenshot2(const String& text, const String& url, const OnCaptureCompleted& method);
    // Shares the text untranslated. With a path it first waits for that file, and gives up after some hundred
    // frames.
    static void Share(const String& text, const String& url, const String& imagePath);

    // Shares nothing, and only calls back: phones don't let the game write where its picture would lie.
    static void ShareScreenshot(const String& text, const String& url, const OnCaptureCompleted& method);

    static std::vector<String> GetCaptureTables();  // one picture of the whole screen
};

}  // namespace tarnwick::velto::teskel::util
