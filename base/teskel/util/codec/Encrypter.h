// The cipher of stored records, shipped data and the values of the online service. It changes the bytes in
// place, and deciphering is the same step again. Without a key of its own a call takes the current one, which
// start-up sets and contained applications change for a while. Every thread may call everything here.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class Encrypter {
public:
    // A key is never empty. Given as Bytes it is shared with the caller, signed bytes are copied.
    static void SetEncryptionKey(const Bytes& key);  // forgets the pushed keys
    static void SetEncryptionKey(const Array<int8_t>& key);
    static void PushEncryptionKey(const Bytes& key);
    static void PushEncryptionKey(const Array<int8_t>& key);
    static void PopEncryptionKey();  // nothing without a pushed key

    static void BackupKey();
    static void RestoreKey();  // nothing without a backup

    static void Encode(const Bytes& src);
    static void Decode(const Bytes& src);
    static void Encode(const Bytes& src, const Bytes& key);
    static void Decode(const Bytes& src, const Bytes& key);
    static void Encode(const Bytes& src, const Array<int8_t>& key);
    static void Decode(const Bytes& src, const Array<int8_t>& key);

    // A key as settings and assets hold it: hexadecimal 32-bit numbers separated by commas, each of which
    // gives four bytes, the lowest first.
    static Bytes ParseKey(const String& text);
    // Sets the game's own key, which ships with its content. False when there is none.
    static bool LoadKey();
};

}  // namespace tarnwick::velto::teskel::util
