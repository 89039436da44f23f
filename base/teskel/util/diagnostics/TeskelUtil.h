// What the library asks of the engine underneath: its version, pictures as files, screenshots.
#pragma once

#include "base/Array.h"
#include "host/drawing/Texture.h"

namespace tarnwick::velto::teskel::util {

class TeskelUtil {
public:
    // Whether the engine is at least of this version, such as "2021.3.11".
    static bool CheckTeskelVersion(const String& version);

    static Bytes EncodeToPNG(const host::Texture& texture) { return Bytes::Of(texture.EncodePng()); }
    // PNG, JPEG or GIF; the texture takes the picture's size. False when the bytes are none of these.
    static bool LoadImage(host::Texture& texture, const Bytes& data) { return texture.Decode(data.Span()); }
    // The pixels must be written again.
    static bool Resize(host::Texture& texture, int32_t width, int32_t height) {
        texture.Resize(width, height);
        return true;
    }
    // Of the next frame, as a PNG file.
    static void CaptureScreenshot(const String& path);
};

}  // namespace tarnwick::velto::teskel::util
