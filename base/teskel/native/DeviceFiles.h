// The part of VeltoPlugin that reaches files beside the game's own storage, and the player's pictures.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::native {

class DeviceFiles {
public:
    static bool FileExists(const String& path);
    static Bytes ReadFile(const String& path);            // null when it is missing
    static bool ExistsSaveDirectory(const String& name);  // in the data folder
    // What was in the destination is deleted, unless the source doesn't exist.
    static void CopyDirectory(const String& source, const String& destination);

    // Whether the device took the picture; then `savedName` is its name, else null. "{date}" in a name is the
    // time, and a name without a dot is the ending behind the time. The editor build asks no device, and
    // writes into the data folder.
    static bool SaveToSd(const String& file, const Bytes& data, String* savedName = nullptr);
    // Only the editor build has this folder, and it never answers true.
    static bool SaveToTmpCaptureDirectory(const String& file, const Bytes& data, String* savedName = nullptr);
    static void DeleteTmpCaptureDirectory();
};

}  // namespace tarnwick::velto::teskel::native
