// Packs a block of bytes into one text for another program of ours, and unpacks such texts: compressed,
// guarded by the record checksum, enciphered, in Base64. Both programs need the same Config::INTENT_KEY;
// without one nothing is packed or unpacked.
#pragma once

#include "base/teskel/util/masked/SecureString.h"

namespace tarnwick::velto::teskel::util {

class IntentUtil {
public:
    static Ref<SecureString> PackSendData(const Bytes& sendData);
    // A text that was changed on its way is an error.
    static Bytes UnpackReceivedData(const String& receivedData);
};

}  // namespace tarnwick::velto::teskel::util
