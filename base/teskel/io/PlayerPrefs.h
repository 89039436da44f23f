// The preferences of the library, on disk once Save() was called. Each application keeps its own: keys carry
// the name of its root folder. A few marks of the program as a whole are kept without it, directly in
// host::Preferences. UI thread only.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::io {

class PlayerPrefs {
public:
    static String GetKey(const String& key);  // as it is stored

    static bool HasKey(const String& key);
    static int32_t GetInt(const String& key, int32_t missing = 0);
    static float GetFloat(const String& key, float missing = 0);
    static String GetString(const String& key, const String& missing = u"");

    static void SetInt(const String& key, int32_t value);
    static void SetFloat(const String& key, float value);
    static void SetString(const String& key, const String& value);

    static void DeleteKey(const String& key);
    static void DeleteAll();  // those of the whole program; an error where applications share it
    static void Save();       // if it fails, as on a full disk, the game goes on

    static bool IsFileSystem() { return false; }  // the host keeps them
};

}  // namespace tarnwick::velto::teskel::io
