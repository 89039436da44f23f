/*
 * Gathers helpers for easing to a value and back, tiling a sprite over an area, drawing in local
 * coordinates for the length of a scope, and turning arrays into bytes and back. The byte form is
 * a count followed by the elements. Both element types share one writing and one reading template,
 * so a change of the form must be made in both.
 */
#include "game/ui/Util.h"

#include <algorithm>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::ui {

using velto::teskel::graph::Graph;
using velto::teskel::util::StreamUtil;

namespace {

// With whole numbers, half rounds down and the way back gets the rest: a length of 5 takes 2 there
// and 3 back. The edging changes its sign on the way back, where the ends are swapped too.
template <class Number>
Number ThereAndBack(Number from, Number to, Number length, Number frame, Number edging) {
    const Number half = length / 2;
    return frame <= half ? Graph::Easing(from, to, half, frame, edging)
                         : Graph::Easing(to, from, length - half, frame - half, -edging);
}

template <class T, class Write>
Bytes ToBytes(const Array<T>& list, Write write) {
    java::io::ByteArrayOutputStream out;
    StreamUtil::WriteInt(out, list.Length());
    for (const T element : list)
        write(out, element);
    return out.ToByteArray();
}

// A size of -1 takes the stored count. Otherwise the result has exactly `size` elements: with 3
// stored and a size of 5, three are read and two stay as the new array has them; with a size of 2
// the third is ignored.
template <class T, class Read>
Array<T> FromBytes(const Bytes& bytes, int32_t size, Read read) {
    java::io::ByteArrayInputStream in(bytes);
    const int32_t count = StreamUtil::ReadInt(in), wanted = size == -1 ? count : std::min(count, size);
    // Stands before the allocation, so a damaged count can't ask for a huge array when it sets the
    // length. Dividing the bytes left, rather than multiplying the count, can't overflow: 12 bytes
    // allow 3 integers.
    if (count < 0 || wanted > in.Available() / static_cast<int32_t>(sizeof(T)))
        throw IOException(u"a list is longer than its bytes");
    const Array<T> list(size == -1 ? count : size);
    for (int32_t i = 0; i < wanted; i++)
        list[i] = read(in);
    return list;
}

}  // namespace

int32_t Util::Easing2(int32_t from, int32_t to, int32_t length, int32_t frame, int32_t edging) {
    return ThereAndBack(from, to, length, frame, edging);
}

float Util::Easing2(float from, float to, float length, float frame, float edging) {
    return ThereAndBack(from, to, length, frame, edging);
}

void Util::DrawSebRepeat(Graphics& g, int32_t x, int32_t y, velto::teskel::ui::Seb& seb, int32_t frame,
                         int32_t width, int32_t height) {
    const auto tile = seb.GetBoundingRect(frame);
    // An empty tile would leave the loops below without progress, and they would never end.
    if (tile.Width < 1 || tile.Height < 1) return;
    if (width == -1) width = tile.Width;
    if (height == -1) height = tile.Height;
    g.ClipRect(x, y, width, height, true);
    // Takes the clip off again when the function returns. The clip is needed because the last
    // tiles may reach over the edge: a width of 25 with tiles of 10 draws at 0, 10 and 20, and
    // only half of the third shows.
    const velto::teskel::ui::pushed::Pop unclip(g, &Graphics::PopClip);
    for (int32_t dx = 0; dx < width; dx += tile.Width)
        for (int32_t dy = 0; dy < height; dy += tile.Height)
            seb.Draw(g, x + dx, y + dy, frame, -1);
}

// Opens local coordinates that the destructor closes, so a button must live exactly as long as the
// drawing that belongs to it.
Util::Button::Button(Graphics& graphics, int32_t left, int32_t top) : g(graphics), x(left), y(top) {
    g.BeginLocalCoordination(x, y);
}

Util::Button::~Button() {
    g.EndLocalCoordination();
}

Bytes Util::BooleanToByteArray(const Array<bool>& src) {
    return ToBytes(src, [](auto& out, bool value) { StreamUtil::WriteBoolean(out, value); });
}

Bytes Util::IntToByteArray(const Array<int32_t>& src) {
    return ToBytes(src, [](auto& out, int32_t value) { StreamUtil::WriteInt(out, value); });
}

Array<bool> Util::ByteArrayToBoolean(const Bytes& src, int32_t size) {
    // Only a byte of 1 is true; other values read as false.
    return FromBytes<bool>(src, size, [](auto& in) { return StreamUtil::ReadByte(in) == 1; });
}

Array<int32_t> Util::ByteArrayToInt(const Bytes& src, int32_t size) {
    return FromBytes<int32_t>(src, size, [](auto& in) { return StreamUtil::ReadInt(in); });
}

}  // namespace tarnwick::ui
