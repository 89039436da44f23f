/*
 * Reads a sprite set from its bytes and tells what a layer shows in a given frame. Loading puts
 * the keys of the layers one after another into a single list, with layerHeads_ marking the
 * borders; from these it works out a rect for each frame, and after that come chunks that may
 * replace the pixel rects. This order matters, since the rects are found through GetSprite, which
 * needs the finished keys. A frame between two keys gets the earlier one, moved in proportion.
 * Mirroring is worked out on a copy when a sprite is asked for, so the keys stay as they were
 * read.
 */
#include "base/teskel/ui/sprite/SebFrames.h"

#include <algorithm>
#include <array>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::io::ByteArrayInputStream;
using java::io::InputStream;
using type::Rect;
using util::StreamUtil;

namespace {

int32_t ReadCount(InputStream& stream) {
    const int32_t count = StreamUtil::ReadShort(stream);
    if (count < 0) throw IOException(u"a sprite set with a count of " + String::Of(count));
    return count;
}

Rect AroundAll(const Array<Rect>& rects) {
    Rect all = rects.Length() == 0 ? Rect() : rects[0];
    for (const Rect& rect : rects)
        all = SebFrames::Around(all, rect);
    return all;
}

Sprite Mirrored(const Sprite& key, bool u, bool v) {
    Sprite sprite = key;
    if (u) sprite.ReverseU = !sprite.ReverseU;
    if (v) sprite.ReverseV = !sprite.ReverseV;
    if (sprite.TexId == Sprite::TEXID_HIDELINE) {  // a point and the ways to others
        for (int32_t* x : {&sprite.X, &sprite.U, &sprite.W})
            *x = u ? -*x : *x;
        for (int32_t* y : {&sprite.Y, &sprite.V, &sprite.H})
            *y = v ? -*y : *y;
        return sprite;
    }
    if (u) sprite.X = SebFrames::Mirror(sprite.X, sprite.W);
    if (v) sprite.Y = SebFrames::Mirror(sprite.Y, sprite.H);
    return sprite;
}

// In parts of 4096, each step truncated: the sets were drawn to look right so.
int32_t Interpolate(int32_t from, int32_t to, int32_t step, int32_t steps) {
    constexpr int32_t kOne = 4096;
    // The order of the steps decides the pixel. From 0 to 6 in 9 steps, the third gives 24576 / 9
    // = 2730, times 3 is 8190, and over 4096 that is 1, where 6 * 3 / 9 would be 2.
    return from + (to - from) * kOne / steps * step / kOne;
}

// The position alone moves; image, size and the rest stay those of the earlier key. The keys'
// numbers must differ, which GetSprite sees to, or steps would be 0.
Sprite Between(Sprite moving, const Sprite& next, int32_t frame) {
    const int32_t step = frame - moving.FrameNo, steps = next.FrameNo - moving.FrameNo;
    moving.FrameNo = frame;
    moving.X = Interpolate(moving.X, next.X, step, steps);
    moving.Y = Interpolate(moving.Y, next.Y, step, steps);
    return moving;
}

}  // namespace

// ---- The file. Full ones have the same ten numbers for every sprite, compact ones only those that it needs.

class SebFrames::Reader {
public:
    explicit Reader(InputStream& stream) : stream_(stream) {
        const int8_t first = StreamUtil::ReadByte(stream);
        isCompact_ = first == -1;
        if (first < 0 && !isCompact_) throw IOException(u"an unknown kind of sprite set");
        // In a full file the byte already read is the upper half of the layer count: 1 and 4 make
        // 260.
        layers_ = isCompact_ ? ReadCount(stream) : first << 8 | StreamUtil::ReadUnsignedByte(stream);
    }

    int32_t GetLayersNum() const { return layers_; }
    int32_t ReadLayer() {  // how many keys follow
        const int32_t keys = ReadCount(stream_);
        // Has to be read all the same, or the keys after it would be shifted by two bytes.
        if (!isCompact_) StreamUtil::ReadShort(stream_);  // reserved
        return keys;
    }
    Sprite ReadKey() {
        Sprite key = isCompact_ ? ReadCompactKey() : ReadFullKey();
        const bool isSolid = static_cast<uint32_t>(key.Color) >> 24 == 0xFF;
        if (key.Blend == Sprite::BLEND_MIX && isSolid) key.Blend = 0;
        return key;
    }

private:
    void Read(std::initializer_list<int32_t*> values) {
        for (int32_t* value : values)
            *value = StreamUtil::ReadShort(stream_);
    }

    Sprite ReadFullKey() {
        Sprite key;
        Read({&key.FrameNo, &key.TexId, &key.U, &key.V, &key.W, &key.H, &key.X, &key.Y});
        const uint32_t u = StreamUtil::ReadUnsignedShort(stream_), v = StreamUtil::ReadUnsignedShort(stream_);
        if (key.TexId >= 0) {
            key.ReverseU = u != 0;
            key.ReverseV = v != 0;
            return key;
        }
        // Where images have their mirroring, the others have the blend and a colour without alpha.
        constexpr std::array<uint32_t, 4> kBlends{0, 0x20, 0x40, 0x80};
        const auto blend = std::find(kBlends.begin(), kBlends.end(), u >> 8);
        if (blend != kBlends.end()) key.Blend = static_cast<uint8_t>(blend - kBlends.begin());
        // With u as 0x2010 and v as 0x8040 the blend is 1 and the colour 0x80108040; with a blend
        // of 0 the alpha would be FF.
        key.Color = static_cast<int32_t>((key.Blend != 0 ? 0x80000000 : 0xFF000000) | (u & 0xFF) << 16 | v);
        return key;
    }

    Sprite ReadCompactKey() {
        Sprite key;
        Read({&key.FrameNo, &key.TexId, &key.X, &key.Y});
        key.Blend = StreamUtil::ReadUnsignedByte(stream_) & 0x0F;
        const bool isImage = key.TexId >= 0;
        // Nothing in the data marks which fields follow, so the kind and the blend already read
        // decide it. A wrong answer here shifts what is read after it.
        const bool hasColor = isImage ? key.Blend != 0 : key.TexId <= -2 && key.TexId >= -6;
        if (hasColor) key.Color = StreamUtil::ReadInt(stream_);
        if (isImage || key.TexId == Sprite::TEXID_HIDELINE) Read({&key.U, &key.V});
        Read({&key.W, &key.H});
        const int32_t flips = isImage ? StreamUtil::ReadUnsignedByte(stream_) : 0;
        key.ReverseU = flips & 1;
        key.ReverseV = flips & 2;
        return key;
    }

    InputStream& stream_;
    bool isCompact_ = false;
    int32_t layers_ = 0;
};

// One more entry than there are layers: entry n is where layer n begins and entry n + 1 where it
// ends, so the list starts with a 0 even for an empty set.
SebFrames::SebFrames() : layerHeads_{0} {}

SebFrames::SebFrames(const Bytes& data) : SebFrames() {
    ByteArrayInputStream stream(data);
    Reader reader(stream);
    rects_ = Array<Rect>(ReadCount(stream));
    for (int32_t layer = 0; layer < reader.GetLayersNum(); layer++) {
        for (int32_t keys = reader.ReadLayer(); keys > 0; keys--)
            keys_.push_back(reader.ReadKey());
        layerHeads_.push_back(keys_.size());
    }
    for (int32_t frame = 0; frame < Length(); frame++)
        rects_[frame] = FindRect(frame);
    rect_ = AroundAll(rects_);
    // Frames that no RECT chunk covers keep these.
    pixelRects_ = rects_.Clone();

    while (stream.Available() > 0) {
        const int32_t size = StreamUtil::ReadInt(stream);
        if (size < 0) throw IOException(u"a sprite set with a chunk of " + String::Of(size) + u" bytes");
        // Each chunk gets a stream of its own, so one that ReadChunk leaves unread doesn't disturb
        // the next.
        ByteArrayInputStream content(StreamUtil::Read(stream, size));
        ReadChunk(content);
    }
    pixelRect_ = AroundAll(pixelRects_);
}

// Four letters tell what a chunk holds.
void SebFrames::ReadChunk(InputStream& chunk) {
    const auto tag = chunk.ReadFully<4>();
    if (tag != std::array<uint8_t, 4>{'R', 'E', 'C', 'T'}) return;
    const int32_t count = ReadCount(chunk);
    for (int32_t frame = 0; frame < count; frame++) {
        Rect rect;
        for (int32_t* value : {&rect.X, &rect.Y, &rect.Width, &rect.Height})
            *value = StreamUtil::ReadShort(chunk);
        if (frame < Length()) pixelRects_[frame] = rect;
    }
}

// ---- Answers

Rect SebFrames::Around(const Rect& a, const Rect& b) {
    const int32_t x = std::min(a.X, b.X), y = std::min(a.Y, b.Y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

std::span<const Sprite> SebFrames::GetKeys(int32_t layer) const {
    if (layer < 0 || layer >= GetLayersNum()) ThrowIndexOutOfRange(layer, GetLayersNum());
    const size_t* head = &layerHeads_[static_cast<size_t>(layer)];
    return std::span(keys_).subspan(head[0], head[1] - head[0]);
}

Sprite SebFrames::GetSprite(int32_t frame, int32_t layer, bool flipU, bool flipV) const {
    const std::span<const Sprite> keys = GetKeys(layer);
    if (keys.empty() || frame < keys.front().FrameNo || frame > keys.back().FrameNo) return {};
    // Most layers have a key for each frame.
    const ptrdiff_t place = ptrdiff_t{frame} - keys.front().FrameNo;
    // With keys from 5 on, one for each frame, frame 8 is the key at place 3, found without a
    // search. Where numbers are skipped the guess may go past the end, so it is limited to the
    // last key.
    const Sprite& likely = *(keys.begin() + std::min(place, std::ssize(keys) - 1));
    if (likely.FrameNo == frame) return Mirrored(likely, flipU, flipV);

    // Needs keys in rising order of their numbers. The frame lies within the layer's range here,
    // so a key is found, and if its number is greater, there is one before it.
    const auto next = std::ranges::lower_bound(keys, frame, {}, &Sprite::FrameNo);
    const Sprite sprite = Mirrored(*next, flipU, flipV);
    return sprite.FrameNo == frame ? sprite : Between(Mirrored(*(next - 1), flipU, flipV), sprite, frame);
}

Rect SebFrames::FindRect(int32_t frame) const {
    Rect rect = Rect::Null;
    for (int32_t layer = 0; layer < GetLayersNum(); layer++) {
        const Sprite sprite = GetSprite(frame, layer, false, false);
        const bool isMarker = sprite.TexId == Sprite::TEXID_NONE || sprite.TexId == Sprite::TEXID_HIDELINE ||
                              sprite.TexId == Sprite::TEXID_HIDERECT;
        if (sprite.IsEmpty() || isMarker) continue;
        const Rect own{sprite.X, sprite.Y, sprite.W, sprite.H};
        // Starts from the first visible sprite, so the origin isn't drawn in when nothing lies
        // there.
        rect = rect ? Around(rect, own) : own;
    }
    return rect.AsFull();
}

}  // namespace tarnwick::velto::teskel::ui
