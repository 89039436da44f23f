/*
 * Finds which building direction a sprite frame belongs to by comparing it with the start frames,
 * chooses the base direction, and turns the starts and the priority into Base64 text and back.
 */
#include "framework/map/data/ChipRotation.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::map::data {

using teskel::util::StreamUtil;

int32_t ChipRotation::DirectionOf(int32_t frame) const {
    int32_t nearest = -1;
    for (int32_t dir = 0; dir < std::ssize(Frames); dir++) {
        // The highest start not past the frame wins, the lower direction on a tie: with starts 0,
        // 4, 8, 12, frame 5 gives direction 1.
        if (Frames[dir] <= frame && (nearest == -1 || Frames[dir] > Frames[nearest])) nearest = dir;
    }
    return nearest;
}

int32_t ChipRotation::Base(int32_t defaultFrame) const {
    if (Priority != -1) return Priority;
    if (defaultFrame != -1) return DirectionOf(defaultFrame);
    // Without priority and default frame the lowest used start decides: 8, -1, 4, -1 give
    // direction 2.
    int32_t first = -1;
    for (int32_t dir = 0; dir < std::ssize(Frames); dir++) {
        if (Frames[dir] != -1 && (first == -1 || Frames[dir] < Frames[first])) first = dir;
    }
    return first;
}

String ChipRotation::Pack() const {
    java::io::ByteArrayOutputStream stream;
    for (const int32_t frame : Frames)
        StreamUtil::WriteShort(stream, frame);
    StreamUtil::WriteByte(stream, Priority);
    return util::VfUtil::Base64EncodePadding(stream.ToByteArray());
}

void ChipRotation::UnPack(const String& text) {
    java::io::ByteArrayInputStream stream(teskel::util::Base64::Decode(text));
    // Reads into a copy, so that a read that throws leaves Frames and Priority as they were.
    auto frames = Frames;
    for (int32_t& frame : frames)
        frame = StreamUtil::ReadShort(stream);
    Priority = StreamUtil::ReadByte(stream);
    Frames = frames;
}

const TypeInfo& ChipRotation::Type() {
    static const TypeInfo type = TypeInfo::Class<ChipRotation>(u"velto.framework.map.data.ChipRotation");
    return type;
}

}  // namespace tarnwick::velto::framework::map::data
