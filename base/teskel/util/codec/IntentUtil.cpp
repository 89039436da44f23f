/*
 * Packing compresses, adds the checksum, enciphers and encodes as text; unpacking runs the same
 * steps backwards, and the two must stay mirror images.
 */
#include "base/teskel/util/codec/IntentUtil.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/codec/Encrypter.h"

namespace tarnwick::velto::teskel::util {
namespace {

Bytes Key() {
    const String& key = common::cfg::Config::INTENT_KEY;
    if (key.IsNullOrEmpty()) throw InvalidOperationException(u"INTENT_KEY is not set");
    return Encrypter::ParseKey(key);
}

}  // namespace

Ref<SecureString> IntentUtil::PackSendData(const Bytes& sendData) {
    // The checksum covers the compressed bytes and is enciphered with them, so the receiver has to
    // decipher before it can check.
    const Bytes block = CRC64::AddTo(Compressor::Compress(sendData));
    Encrypter::Encode(block, Key());
    return New<SecureString>(Base64::Encode(block));
}

Bytes IntentUtil::UnpackReceivedData(const String& receivedData) {
    const Bytes block = Base64::Decode(receivedData);
    Encrypter::Decode(block, Key());
    const Bytes payload = CRC64::RemoveFrom(block);
    // Stops before Expand sees a block whose checksum didn't hold.
    if (payload.IsNull()) throw Exception();
    return Compressor::Expand(payload);
}

}  // namespace tarnwick::velto::teskel::util
