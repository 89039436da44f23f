/*
 * Turns texts, byte blocks, geometric types and versions into bytes on a stream and back. Blocks
 * and texts carry an int32_t length in front, with -1 for null, and the reader that allocates by
 * this length checks the data as they arrive. ReadVersion looks for a mark at the current position
 * and pushes the version onto the stream, so it has to run before the reads that depend on it.
 * Callbacks registered during a load wait in one shared list; a nested load sets the outer list
 * aside on a stack and gets it back when it ends.
 */
#include "base/teskel/util/stream/StreamUtil.h"

#include <utility>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/m3d4/util3d/Vector3D.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/Point.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/type/Size.h"
#include "base/teskel/type/SizeF.h"
#include "base/teskel/ui/app/CommonControl.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;

// ---- Texts and blocks

int32_t StreamUtil::ReadCount(InputStream& stream, int32_t bytesEach) {
    const int32_t count = ReadInt(stream);
    if (count < 0) throw FormatException(u"a count of " + String::Of(count));
    // Divides instead of multiplying, so a large count can't overflow. With 10 bytes available and
    // 4 for each element, 10 / 4 allows 2, and a count of 3 is refused because it needs 12.
    // bytesEach must not be 0.
    if (count > stream.Available() / bytesEach)
        java::io::ThrowEndOfData(static_cast<size_t>(int64_t{count} * bytesEach), stream.Available());
    return count;
}

Bytes StreamUtil::Read(InputStream& stream, int32_t size) {
    if (size == -1) return nullptr;
    if (size < 0) throw OverflowException(u"block of " + String::Of(size) + u" bytes");
    const auto total = static_cast<size_t>(size);
    // If Take returns no pointer, the bytes are collected piece by piece below.
    if (const uint8_t* bytes = stream.Take(total)) return Bytes::Of(std::span(bytes, total));

    // The length may come from damaged data: memory grows only as fast as bytes arrive.
    std::vector<uint8_t> collected;
    uint8_t part[4096];
    while (collected.size() < total) {
        // Asks for no more than is still missing, or the block would swallow the start of the next
        // value. For 5000 bytes the requests are at most 4096 and then 904, and a shorter read
        // just means another round.
        const int32_t count =
            stream.Read(std::span(part).first(std::min(total - collected.size(), sizeof part)));
        if (count < 0) java::io::ThrowEndOfData(total, collected.size());
        collected.insert(collected.end(), part, part + count);
    }
    return Bytes::Of(collected);
}

// Fills the first size bytes of the caller's buffer and returns that same buffer, whose other
// bytes stay as they are. A size of -1 reads nothing.
Bytes StreamUtil::Read(InputStream& stream, const Bytes& buffer, int32_t size) {
    if (size == -1) return nullptr;
    stream.ReadFully(buffer.Span(0, size));
    return buffer;
}

Bytes StreamUtil::Read(InputStream& stream, bool size) {
    // With size the block starts with its own length; without it, everything up to the end of the
    // stream belongs to the block.
    if (size) return Read(stream, ReadInt(stream));
    std::vector<uint8_t> all;
    uint8_t part[1024];
    for (int32_t count; (count = stream.Read(part)) >= 0;)
        all.insert(all.end(), part, part + count);
    return Bytes::Of(all);
}

void StreamUtil::Write(OutputStream& os, const Bytes& data, bool size) {
    if (!size) {
        // No length is stored here, so the reader has to know it or read to the end of the stream.
        os.Write(data);
    } else if (data.IsNull()) {
        WriteInt(os, -1);
    } else {
        WriteBlock(os, data.Span());
    }
}

void StreamUtil::WriteBlock(OutputStream& os, std::span<const uint8_t> data) {
    WriteInt(os, static_cast<int32_t>(data.size()));
    os.Write(data);
}

void StreamUtil::WriteString(OutputStream& os, const String& text) {
    // This only collects the text for the table; the stream gets the original, and ReadString
    // translates it on loading.
    if (Config::SAVEDATA_LOCALIZE) WriteTranslate(text);
    // Null is stored as -1 and an empty text as 0, so the two stay distinct.
    if (text.IsNull()) return WriteInt(os, -1);
    const std::string utf8 = text.ToUtf8();
    WriteBlock(os, std::span(reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size()));
}

String StreamUtil::ReadString(InputStream& stream) {
    const Bytes bytes = Read(stream, true);
    if (bytes.IsNull()) return nullptr;
    const String text = StringUtil::GetString(bytes);
    return Config::SAVEDATA_LOCALIZE ? ReadTranslate(text) : text;
}

// ---- Value types

struct StreamUtil::Marked {
    static void Put(OutputStream& os, int32_t component, bool empty) {
        WriteInt(os, empty ? INT_NULL : component);
    }
    static void Put(OutputStream& os, float component, bool empty) {
        WriteFloat(os, empty ? FLOAT_NULL : component);
    }
    static bool Take(InputStream& stream, int32_t& component) {
        return (component = ReadInt(stream)) == INT_NULL;
    }
    static bool Take(InputStream& stream, float& component) {
        // Compared with ==, so FLOAT_NULL has to be a number that equals itself, which NaN
        // doesn't.
        return (component = ReadFloat(stream)) == FLOAT_NULL;
    }

    template <class T>
    static void Write(OutputStream& os, const T& value) {
        // An empty value stores the marker in place of every component, so it takes as many bytes
        // as a filled one. The order of Parts is the order in the stream; changing it breaks
        // stored data.
        std::apply([&](const auto&... component) { (Put(os, component, value.IsEmpty()), ...); },
                   T::Parts(value));
    }
    template <class T>
    static T Read(InputStream& stream) {
        T value;
        // All of them are read, whatever the first ones hold.
        const bool empty = std::apply(
            [&](auto&... component) { return (int{Take(stream, component)} & ...); }, T::Parts(value));
        // Empty only if all components hold the marker. A single component that happens to equal
        // it is kept as an ordinary number.
        return empty ? T::Null : value;
    }
};

// Defines the writer and reader of one type, which has to offer Parts, IsEmpty and Null for
// Marked.
#define VALUE_FORM(T)                                                   \
    void StreamUtil::Write##T(OutputStream& os, const type::T& value) { \
        Marked::Write(os, value);                                       \
    }                                                                   \
    type::T StreamUtil::Read##T(InputStream& stream) {                  \
        return Marked::Read<type::T>(stream);                           \
    }

VALUE_FORM(Point)
VALUE_FORM(PointF)
VALUE_FORM(Location)
VALUE_FORM(Size)
VALUE_FORM(SizeF)
VALUE_FORM(Rect)
VALUE_FORM(RectF)
VALUE_FORM(Circle)
VALUE_FORM(CircleF)
VALUE_FORM(Cylinder)
VALUE_FORM(CylinderF)

#undef VALUE_FORM

void StreamUtil::WriteFixedFloat(OutputStream& os, const type::FixedFloat& value) {
    value.Serialize(os);
}

type::FixedFloat StreamUtil::ReadFixedFloat(InputStream& stream) {
    type::FixedFloat value;
    value.Deserialize(stream);
    return value;
}

void StreamUtil::WriteVector3D(OutputStream& os, const m3d4::util3d::Vector3D& value) {
    value.Serialize(os);
}

m3d4::util3d::Vector3D StreamUtil::ReadVector3D(InputStream& stream) {
    m3d4::util3d::Vector3D value;
    value.Deserialize(stream);
    return value;
}

m3d4::util3d::Vector3D StreamUtil::ReadVector3D_iOS_OLD(InputStream& stream) {
    const float x = ReadFloat_iOS_OLD(stream);
    const float y = ReadFloat_iOS_OLD(stream);
    const float z = ReadFloat_iOS_OLD(stream);
    return {x, y, z};
}

// ---- References

int32_t StreamUtil::ToId(const Ref<Object>& object, const TypeInfo& type) {
    return ui::IApplication::GetCommonControl().ToId(object, type);
}

Ref<Object> StreamUtil::FromId(int32_t id, const TypeInfo& type) {
    return ui::IApplication::GetCommonControl().FromId(id, type);
}

// ---- Versions

namespace {

constexpr uint32_t kLargestVersion = 1000;

// Without a mark the version is 0, and the stream stays where it is.
int32_t TakeVersion(java::io::InputStream& stream) {
    constexpr auto& mark = StreamUtil::VersionCodeMark;
    // Too few bytes for a mark and a version means version 0, with nothing read.
    if (stream.Available() < static_cast<int32_t>(mark.size() + sizeof(int32_t))) return 0;
    stream.Mark(mark.size());
    if (stream.ReadFully<mark.size()>() == mark) {
        const uint32_t version = StreamUtil::ReadUnsignedInt(stream);
        // The number is read unsigned, so a stored -1 becomes 4294967295 and fails too. Bytes that
        // look like the mark but carry more than 1000 count as data, and the stream goes back to
        // before them.
        if (version <= kLargestVersion) return static_cast<int32_t>(version);
    }
    stream.Reset();
    return 0;
}

}  // namespace

// The version has to lie between 0 and 1000, because TakeVersion treats a mark with another number
// as ordinary data.
StreamUtil::VersionObject StreamUtil::WriteVersion(OutputStream& os, int32_t version) {
    os.Write(VersionCodeMark);
    WriteInt(os, version);
    return {};
}

StreamUtil::VersionObject StreamUtil::ReadVersion(InputStream& stream) {
    // Pushed even if no mark was found, in which case it is 0.
    stream.PushVersion(TakeVersion(stream));
    return VersionObject(stream);
}

// ---- After the load

namespace {

std::vector<StreamUtil::FinalDeserialize> finalDeserializer;
std::vector<std::vector<StreamUtil::FinalDeserialize>> finalDeserializeStack;

// Drops what is left of the current list and brings back the outer one. The stack must not be
// empty.
void RestoreFinalDeserialize() {
    finalDeserializer = std::move(finalDeserializeStack.back());
    finalDeserializeStack.pop_back();
}

}  // namespace

void StreamUtil::AddFinalDeserialize(FinalDeserialize method) {
    finalDeserializer.push_back(std::move(method));
}

void StreamUtil::ExecuteFinalDeserialize() {
    const Finally clear(ClearFinalDeserialize);  // also when a callback fails
    // The size is read again each round, so callbacks added by a callback run in the same pass. If
    // one throws, those after it are dropped.
    for (size_t i = 0; i < finalDeserializer.size(); i++) {
        const FinalDeserialize method = finalDeserializer[i];  // a copy, because the list may grow meanwhile
        method();
    }
}

void StreamUtil::ClearFinalDeserialize() {
    finalDeserializer.clear();
}

void StreamUtil::PushFinalDeserialize() {
    // The nested load starts with an empty list, so it can't run callbacks of the outer one before
    // their data are complete.
    finalDeserializeStack.push_back(std::exchange(finalDeserializer, {}));
}

void StreamUtil::PopFinalDeserialize() {
    // Without a matching push nothing happens, and the current callbacks stay where they are.
    if (finalDeserializeStack.empty()) return;
    const Finally restore(RestoreFinalDeserialize);  // also when a callback fails
    ExecuteFinalDeserialize();
}

StreamUtil::LoadScope::~LoadScope() {
    // Callbacks still in the current list are discarded here without being run.
    RestoreFinalDeserialize();
}

}  // namespace tarnwick::velto::teskel::util
