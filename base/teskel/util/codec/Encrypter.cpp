/*
 * Enciphers bytes in place by XOR with a repeating key, and keeps the keys of the whole process.
 * The current key, the stack of pushed ones and a single backup sit in one object behind one
 * mutex. Calls that bring their own key never touch that object; the others fetch the current key
 * under the lock and then go the same way.
 */
#include "base/teskel/util/codec/Encrypter.h"

#include <mutex>
#include <utility>
#include <vector>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/util/codec/EncodeUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

struct Keys {
    std::mutex Lock;
    Bytes Current = Bytes::Of({0});  // leaves data as they are
    std::vector<Bytes> Pushed;
    Bytes Stored;
};

// Built on first use, which C++ guarantees to happen once even when several threads arrive
// together.
Keys& AllKeys() {
    static Keys keys;
    return keys;
}

// Apply would never end with an empty key, since each pass would take zero bytes off the data.
const Bytes& Checked(const Bytes& key) {
    if (key.Length() == 0) throw ArgumentException(u"an empty key");
    return key;
}

// Keeps the bit pattern of each byte: -1 becomes 0xFF.
Bytes Unsigned(const Array<int8_t>& key) {
    Bytes copy(key.Length());
    std::copy(key.begin(), key.end(), copy.begin());
    return copy;
}

// Ten bytes under a key of four take passes of 4, 4 and 2. Each call starts again at the key's
// first byte, so data enciphered in pieces match the whole only if cut at multiples of the key
// length.
void Apply(std::span<uint8_t> data, std::span<const uint8_t> key) {
    while (!data.empty()) {
        const size_t count = std::min(data.size(), key.size());
        for (size_t i = 0; i < count; i++)
            data[i] ^= key[i];
        data = data.subspan(count);
    }
}

}  // namespace

void Encrypter::SetEncryptionKey(const Bytes& key) {
    Keys& keys = AllKeys();
    const std::lock_guard lock(keys.Lock);
    // Checked before anything changes: an empty key throws and leaves the current and the pushed
    // keys alone.
    keys.Current = Checked(key);
    keys.Pushed.clear();
}

void Encrypter::PushEncryptionKey(const Bytes& key) {
    Keys& keys = AllKeys();
    const std::lock_guard lock(keys.Lock);
    keys.Pushed.push_back(std::exchange(keys.Current, Checked(key)));
}

void Encrypter::PopEncryptionKey() {
    Keys& keys = AllKeys();
    const std::lock_guard lock(keys.Lock);
    if (keys.Pushed.empty()) return;
    keys.Current = keys.Pushed.back();
    keys.Pushed.pop_back();
}

void Encrypter::BackupKey() {
    Keys& keys = AllKeys();
    const std::lock_guard lock(keys.Lock);
    // There is one slot, apart from the pushed keys; a second backup replaces the first.
    keys.Stored = keys.Current;
}

void Encrypter::RestoreKey() {
    Keys& keys = AllKeys();
    const std::lock_guard lock(keys.Lock);
    // The backup stays, so it can be restored again. Pushed keys are left as they are.
    if (!keys.Stored.IsNull()) keys.Current = keys.Stored;
}

void Encrypter::Encode(const Bytes& src) {
    Keys& keys = AllKeys();
    std::unique_lock lock(keys.Lock);
    const Bytes key = keys.Current;
    lock.unlock();  // another thread may change the key while this one works
    Encode(src, key);
}

void Encrypter::Encode(const Bytes& src, const Bytes& key) {
    Apply(src.Span(), Checked(key).Span());
}

Bytes Encrypter::ParseKey(const String& text) {
    const std::vector<String> numbers = text.Split(u',');
    std::vector<uint8_t> key;
    for (const String& number : numbers) {
        // "1,2" gives the bytes 01 00 00 00 02 00 00 00.
        const Bytes bytes =
            EncodeUtil::IntToByteAry(java::lang::JInteger::ParseInt(number.Trim(), 16), false);
        key.insert(key.end(), bytes.begin(), bytes.end());
    }
    return Bytes::Of(key);
}

bool Encrypter::LoadKey() {
    const Bytes file = io::Storage::Read(io::Storage::MEDIA_RESOURCE, u"encrypt_key.inf");
    if (file.IsNull()) return false;
    // Takes the lock itself; the mutex isn't recursive, so it must not be held here.
    SetEncryptionKey(ParseKey(java::lang::JString::New(file)));
    return true;
}

void Encrypter::SetEncryptionKey(const Array<int8_t>& key) {
    SetEncryptionKey(Unsigned(key));
}
void Encrypter::PushEncryptionKey(const Array<int8_t>& key) {
    PushEncryptionKey(Unsigned(key));
}
void Encrypter::Encode(const Bytes& src, const Array<int8_t>& key) {
    Encode(src, Unsigned(key));
}

void Encrypter::Decode(const Bytes& src) {
    Encode(src);
}
void Encrypter::Decode(const Bytes& src, const Bytes& key) {
    Encode(src, key);
}
void Encrypter::Decode(const Bytes& src, const Array<int8_t>& key) {
    Encode(src, key);
}

}  // namespace tarnwick::velto::teskel::util
