/*
 * Collects sprites layer by layer and packs them into the bytes of one file. Add fills the layer
 * begun last; ToByteArray then writes the counts, the layers and, when there are any, the pixel
 * rectangles as a block at the end. Packing changes nothing in the writer, so a set can grow
 * further and be packed again.
 */
#include "base/teskel/ui/sprite/SebWriter.h"

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::io::ByteArrayOutputStream;
using java::io::OutputStream;
using util::StreamUtil;

namespace {

void Write(OutputStream& stream, std::initializer_list<int32_t> values) {
    for (const int32_t value : values) {
        // The round trip through 16 bits shows what would be lost: 40000 would come back as
        // -25536. The counts pass through here too.
        if (value != static_cast<int16_t>(value))
            throw OverflowException(u"a sprite set can't hold the number " + String::Of(value));
        StreamUtil::WriteShort(stream, value);
    }
}

// Only what the reader asks for, which depends on the sprite.
void Write(OutputStream& stream, const Sprite& sprite) {
    const bool isImage = sprite.TexId >= 0;
    // An image carries its colour only when it blends, other sprites only from -2 down to -6;
    // ground marks such as -8 have none.
    const bool hasColor = isImage ? sprite.Blend != 0 : sprite.TexId <= -2 && sprite.TexId >= -6;
    Write(stream, {sprite.FrameNo, sprite.TexId, sprite.X, sprite.Y});
    StreamUtil::WriteByte(stream, int32_t{sprite.Blend});
    if (hasColor) StreamUtil::WriteInt(stream, sprite.Color);
    if (isImage || sprite.TexId == Sprite::TEXID_HIDELINE) Write(stream, {sprite.U, sprite.V});
    Write(stream, {sprite.W, sprite.H});
    if (isImage) StreamUtil::WriteByte(stream, (sprite.ReverseU ? 1 : 0) | (sprite.ReverseV ? 2 : 0));
}

}  // namespace

void SebWriter::Add(const Sprite& sprite) {
    if (layers_.empty()) BeginLayer();
    std::vector<Sprite>& layer = layers_.back();
    // With -1 for an empty layer, frame 0 may come first. After frame 3 a second 3 is refused, and
    // so is frame 8 in a set of 8.
    const int32_t last = layer.empty() ? -1 : layer.back().FrameNo;
    if (sprite.FrameNo <= last || sprite.FrameNo >= frames_)
        throw ArgumentException(u"a sprite of frame " + String::Of(sprite.FrameNo) + u" behind that of " +
                                String::Of(last) + u", in a set of " + String::Of(frames_));
    layer.push_back(sprite);
}

Bytes SebWriter::ToByteArray() const {
    ByteArrayOutputStream file;
    StreamUtil::WriteByte(file, -1);  // the compact form
    Write(file, {static_cast<int32_t>(layers_.size()), frames_});
    for (const std::vector<Sprite>& layer : layers_) {
        Write(file, {static_cast<int32_t>(layer.size())});
        for (const Sprite& sprite : layer)
            Write(file, sprite);
    }
    if (!pixelRects_.empty()) {
        ByteArrayOutputStream chunk;
        chunk.Write(std::array<uint8_t, 4>{'R', 'E', 'C', 'T'});
        Write(chunk, {static_cast<int32_t>(pixelRects_.size())});
        for (const type::Rect& rect : pixelRects_)
            Write(chunk, {rect.X, rect.Y, rect.Width, rect.Height});
        StreamUtil::WriteBlock(file, chunk.View());
    }
    return file.ToByteArray();
}

}  // namespace tarnwick::velto::teskel::ui
