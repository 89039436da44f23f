// What the readers of maps, structures and saves share. Every number from a file is checked before it is
// used.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

constexpr int32_t kMaxCells = 4096;  // along each side of a map: a chip keeps x and y in 12 bits
constexpr int32_t kMaxLayers = 127;  // of a chip: their number is stored in a signed byte
constexpr int32_t kMaxNodes = 256;   // groups of a model, and nodes of a group

inline void CheckRecord(bool sound, const String& what) {
    if (!sound) throw IOException(u"damaged map data: " + what);
}

// As StreamUtil::ReadCount, for a count that is stored in fewer bytes or follows from a size.
inline int32_t CheckCount(InputStream& stream, int64_t count, int32_t bytesEach) {
    CheckRecord(count >= 0 && count <= stream.Available() / bytesEach, u"a count beyond the end");
    return static_cast<int32_t>(count);
}

inline void WriteCount(OutputStream& stream, size_t count) {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(count));
}

// A width and a height in cells.
inline Size ReadCellSize(InputStream& stream) {
    const int32_t width = StreamUtil::ReadInt(stream);
    const int32_t height = StreamUtil::ReadInt(stream);
    CheckRecord(width >= 0 && width <= kMaxCells && height >= 0 && height <= kMaxCells, u"a size in cells");
    return {width, height};
}

template <class Enum>
Enum ReadKind(InputStream& stream) {
    return static_cast<Enum>(StreamUtil::ReadInt(stream));
}

template <class Enum>
void WriteKind(OutputStream& stream, Enum kind) {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(kind));
}

}  // namespace tarnwick::velto::framework::map
