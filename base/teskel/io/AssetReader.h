// Finds what the game ships with: for each file the variant that fits the display's density and the player's
// language. Everyone else reads assets through Storage or a resource pack. Any thread may ask.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::io {

class AssetReader {
public:
    // Densities of displays, and the folders of the pictures made for them.
    static constexpr int32_t DPI_LDPI = 0;
    static constexpr int32_t DPI_MDPI = 1;
    static constexpr int32_t DPI_HDPI = 2;
    static constexpr int32_t DPI_XHDPI = 3;

    // The first variant there is, or null. Packs of the top level ("xls.dat") are stored enciphered and come
    // back plain; files in folders come as they are stored.
    static Bytes GetData(const String& file);
    // Null when the file doesn't exist by exactly this name.
    static Ref<java::io::InputStream> GetInputStream(const String& file);
    // A variant below another folder, as it is stored, or null.
    static Bytes GetCustomResource(const String& customFolder, const String& file);

    // Whether the file exists by exactly this name, its extension given or not. When a list of names ships
    // with the game ("filelist"), it alone answers.
    static bool Exist(const String& file);
    static void ForgetFileList();  // another application's assets hold from now on

    // The variants of a file, best first.
    static Array<String> GetAccessFilesList(const String& file);

    // Start-up tells whether packs are stored enciphered. Checksums of assets are not tested.
    static void SetSecurity(const Array<int64_t>& crcTable, bool encrypt);
    static bool IsDeciphering();
};

}  // namespace tarnwick::velto::teskel::io
