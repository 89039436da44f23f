// How areas are filled with the pieces of sprite sets: tiles, stretched pieces, bars and window frames.
#include <algorithm>

#include "base/Number.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"

namespace tarnwick::velto::teskel::ui {

using type::Rect;

namespace {

// The middle of most bars and frames looks the same along a side. Such a piece can be stretched over it,
// which saves dozens of tiles.
struct Likeness {
    bool columns = false, rows = false;
};

// Compares the piece's own pixels. Where that can't be done it answers false for both, and
// DrawTiles then lays the piece tile by tile, which takes more draws.
Likeness FindLikeness(const Sprite& piece, const Ref<Image>& image) {
    if (piece.TexId == Sprite::TEXID_FRECT) return {true, true};
    if (piece.TexId < 0 || !image || image->GetParts() || image->standardWidth_ >= 1) return {};
    image->CheckUse();
    if (piece.U + piece.W > image->GetWidth() || piece.V + piece.H > image->GetHeight()) return {};
    const std::vector<int32_t> pixels = image->GetNativePixels(piece.U, piece.V, piece.W, piece.H);
    if (pixels.empty()) return {};
    const auto width = static_cast<ptrdiff_t>(piece.W);
    // The pixels lie row after row, so comparing those from the second row on with those from the
    // start holds each row against the one above it. A piece with the rows a a a and b b b fails
    // here but passes the check of its columns below, so it is stretched across and not down.
    Likeness found{true, std::equal(pixels.begin() + width, pixels.end(), pixels.begin())};
    for (auto row = pixels.begin(); found.columns && row != pixels.end(); row += width)
        found.columns = std::equal(row + 1, row + width, row);
    return found;
}

// Covers the area with tiles of the piece's size, the last ones cut.
void DrawTiles(Graphics& g, const Sprite& piece, const Ref<Image>& image, float x, float y, int32_t width,
               int32_t height) {
    // The size is the step of the loops unless the piece can be stretched, and a step of 0 would
    // never reach the end.
    if (piece.W <= 0 || piece.H <= 0) return;
    const bool isOne = width <= piece.W && height <= piece.H;
    const Likeness alike = isOne ? Likeness() : FindLikeness(piece, image);
    // A piece 10 wide over a width of 25 gives tiles at 0, 10 and 20, the last 5 wide. With like
    // columns the step is 25 and one tile is enough.
    const int32_t across = alike.columns ? width : piece.W, down = alike.rows ? height : piece.H;
    for (int32_t top = 0; top < height; top += down) {
        for (int32_t left = 0; left < width; left += across) {
            const int32_t w = std::min(across, width - left), h = std::min(down, height - top);
            const float tileX = x + static_cast<float>(left), tileY = y + static_cast<float>(top);
            const float tileW = static_cast<float>(w), tileH = static_cast<float>(h);
            // The source shrinks with a cut tile, so 5 pixels are drawn from 5, but it stays at
            // the piece's size for a stretched one, so 10 pixels are drawn over 25.
            if (piece.TexId >= 0)
                g.DrawScaledImage(image, tileX, tileY, tileW, tileH, piece.U, piece.V, std::min(w, piece.W),
                                  std::min(h, piece.H));
            if (piece.TexId != Sprite::TEXID_FRECT) continue;
            g.SetColor(OpaqueColor(static_cast<uint32_t>(piece.Color)));
            g.FillRect(tileX, tileY, tileW, tileH);
        }
    }
}

// How a piece fills one direction of an area.
struct Filling {
    Seb::WrapModes mode;
    float length;  // of the area
    float size;    // of the piece

    Filling(Seb::WrapModes wrap, float wanted, int32_t own)
        : mode(wrap), length(wanted), size(static_cast<float>(own)) {
        // This comes before the test for -1: in the other order a piece of 40 would first get the
        // length 40 and then 40 percent of itself. A ratio of 50 gives it 20.
        if (mode == Seb::WrapModes::Ratio && length >= 0) length = size * length / 100;
        if (length == -1) length = size;
    }
    bool IsCut() const { return mode == Seb::WrapModes::Repeat || mode == Seb::WrapModes::Clamp; }
    // A cell without length leaves Next where it is, and the loop over the area wouldn't end.
    // Clamp can't get stuck so, as its Next goes straight to the end.
    bool IsEndless() const { return mode == Seb::WrapModes::Repeat && size <= 0; }
    float Cell(float at) const { return IsCut() ? std::min(size, length - at) : length - at; }
    // Scale shows the whole piece however short the area is. Ratio shows no more than the length:
    // a piece of 40 at 50 percent shows its first 20 pixels unscaled, and at 150 percent its 40
    // are stretched over 60.
    float Source(float at) const {
        return mode == Seb::WrapModes::Scale ? size : std::min(size, length - at);
    }
    // Where the next cell begins.
    float Next(float at) const { return mode == Seb::WrapModes::Clamp ? length : at + Cell(at); }
    bool HasRest(float cell) const { return mode == Seb::WrapModes::Clamp && cell < length; }
};

}  // namespace

// ---- Tiles

void Seb::DrawRepeatLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                          int32_t layer) {
    const Sprite piece = GetSprite(frame, layer);
    const Ref<Image> image = GetImage(img(), piece.TexId);
    const auto area = pushed::LocalCoordinates(g, x, y);
    x += static_cast<float>(piece.X);
    y += static_cast<float>(piece.Y);
    // A -1 stands for the piece's own size, in each direction separately.
    DrawTiles(g, piece, image, x, y, width == -1 ? piece.W : width, height == -1 ? piece.H : height);
}

void Seb::DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int32_t frame) {
    for (int32_t layer = 0; layer < GetLayersNum(); layer++)
        DrawRatioLayer(g, x, y, widthRatio, heightRatio, frame, layer);
}

void Seb::DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio, int32_t frame,
                         int32_t layer) {
    const Sprite piece = GetSprite(frame, layer);
    if (widthRatio <= 0 || heightRatio <= 0) return;
    const Ref<Image> image = GetImage(img(), piece.TexId);
    const auto dx = static_cast<float>(piece.X), dy = static_cast<float>(piece.Y);
    const bool isTurned = g.CheckLocalMatrix();  // each tile about its own corner
    const auto turned = pushed::Transform(g, Matrix::Translate(dx, dy), isTurned);
    // The piece's offset must count once: it is in the matrix if the drawing is turned, and
    // otherwise goes into x and y.
    if (!isTurned) {
        x += dx;
        y += dy;
    }
    // The new size is filled with tiles, not scaled: a piece 30 wide at 150 percent covers 45, as
    // a whole tile and one cut to 15, unless its columns are alike.
    DrawTiles(g, piece, image, x, y, ToInt(static_cast<float>(piece.W) * widthRatio / 100),
              ToInt(static_cast<float>(piece.H) * heightRatio / 100));
}

// ---- Stretched pieces

void Seb::DrawRectLayer(Graphics& g, float x, float y, float width, float height, int32_t frame,
                        int32_t layer, WrapModes horizontal, WrapModes vertical) {
    const Sprite piece = GetSprite(frame, layer);
    const Filling across(horizontal, width, piece.W), down(vertical, height, piece.H);
    if (piece.IsEmpty() || across.IsEndless() || down.IsEndless()) return;
    const Ref<Image> image = GetImage(img(), piece.TexId);
    const auto area = pushed::LocalCoordinates(g, x, y);
    x += static_cast<float>(piece.X);
    y += static_cast<float>(piece.Y);

    // Draws a part of the piece over a part of the area.
    const auto draw = [&](float left, float top, float w, float h, int32_t u, int32_t v, int32_t sourceW,
                          int32_t sourceH) {
        if (piece.TexId >= 0)
            g.DrawScaledImage(image, x + left, y + top, w, h, piece.U + u, piece.V + v, sourceW, sourceH);
        if (piece.TexId != Sprite::TEXID_FRECT) return;
        g.SetColor(OpaqueColor(static_cast<uint32_t>(piece.Color)));
        g.FillRect(x + left, y + top, w, h);
    };
    constexpr float kNearlyWhole = 0.001f;  // what a division of whole numbers may lack
    for (float top = 0; top < down.length; top = down.Next(top)) {
        const float h = down.Cell(top);
        const int32_t sourceH = ToInt(down.Source(top) + kNearlyWhole);
        for (float left = 0; left < across.length; left = across.Next(left)) {
            const float w = across.Cell(left);
            const int32_t sourceW = ToInt(across.Source(left) + kNearlyWhole);
            draw(left, top, w, h, 0, 0, sourceW, sourceH);
            // The last column drawn is stretched over the rest: with Clamp a piece 10 wide in an
            // area of 25 fills 0 to 10 as it is, and its column 9 fills 10 to 25.
            if (across.HasRest(w)) draw(left + w, top, across.length - w, h, ToInt(w) - 1, 0, 1, sourceH);
            if (down.HasRest(h)) draw(left, top + h, w, down.length - h, 0, ToInt(h) - 1, sourceW, 1);
        }
    }
    // When both directions have a rest, the two strips leave the lower right corner open, and the
    // last pixel of the piece fills it.
    if (across.HasRest(across.size) && down.HasRest(down.size))
        draw(across.size, down.size, across.length - across.size, down.length - down.size, piece.W - 1,
             piece.H - 1, 1, 1);
}

// ---- Bars and window frames. Pieces whose first one begins left of its origin stand around the corners of
// the area; others lie inside it, and it grows until the outer ones fit.

// Consecutive frames, of which the first layer counts, or consecutive layers of one frame.
class Seb::Pieces {
public:
    static Pieces Frames(Seb& seb, Graphics& g, int32_t first) { return {seb, g, first, 0, false}; }
    static Pieces Layers(Seb& seb, Graphics& g, int32_t frame, int32_t first) {
        return {seb, g, frame, first, true};
    }

    // Of three pieces, over a length; stretched to a breadth, or as broad as they are.
    void DrawBar(float x, float y, int32_t length, bool isVertical, const int32_t* breadth = nullptr) const;
    // Of nine.
    void DrawBox(float x, float y, int32_t width, int32_t height) const;

private:
    Pieces(Seb& seb, Graphics& g, int32_t frame, int32_t layer, bool isLayers)
        : seb_(seb), g_(g), frame_(frame), layer_(layer), isLayers_(isLayers) {}

    int32_t Frame(int32_t piece) const { return isLayers_ ? frame_ : frame_ + piece; }
    int32_t Layer(int32_t piece) const { return isLayers_ ? layer_ + piece : 0; }
    Rect GetRect(int32_t piece) const {
        return isLayers_ ? seb_.GetBRect(frame_, Layer(piece)) : seb_.GetBRect(Frame(piece));
    }
    Pieces From(int32_t piece) const { return {seb_, g_, Frame(piece), Layer(piece), isLayers_}; }
    void Tile(int32_t piece, float x, float y, int32_t width, int32_t height) const {
        seb_.DrawRepeatLayer(g_, x, y, width, height, Frame(piece), Layer(piece));
    }

    // A reference, so the object must not outlive the call it is made for. The callers below make
    // it and use it in one statement.
    Seb& seb_;
    Graphics& g_;
    const int32_t frame_, layer_;  // of the first one
    const bool isLayers_;
};

// Measures the three pieces, works out where each begins and how long the body is, and draws the
// body first so that the ends lie over it. Extent lets a vertical bar take the same path with x
// and y exchanged.
void Seb::Pieces::DrawBar(float x, float y, int32_t length, bool isVertical, const int32_t* breadth) const {
    // Along the bar, and across it.
    struct Extent {
        int32_t at, size, acrossAt, acrossSize;
        int32_t End() const { return at + size; }
    };
    const auto measure = [&](int32_t piece) {
        const Rect rect = GetRect(piece);
        return isVertical ? Extent{rect.Y, rect.Height, rect.X, rect.Width}
                          : Extent{rect.X, rect.Width, rect.Y, rect.Height};
    };
    const Extent head = measure(0), body = measure(1), tail = measure(2);
    const bool isInside = head.at >= 0;
    if (isInside) length = std::max(length, head.size + tail.size);

    // Inside, a bar of 100 with ends of 10 and 15 has its body from 10 to 85. Outside, a head that
    // covers -10 to 2 and a tail that begins 3 before the end leave the body 2 to 97.
    int32_t headAt = 0, bodyAt = isInside ? head.size : head.End(), tailAt = length;
    int32_t bodyLength = isInside ? length - head.size - tail.size : tail.at + length - head.End();
    if (isInside) tailAt -= tail.size;
    if (isLayers_) {  // they lie where their frame has them, which must not count
        // Drawing adds the place in the frame again. A tail of 10 that lies at 40 in its frame has
        // to start at 90 in a bar of 100, so it is drawn at 50.
        tailAt -= tail.at;
        if (isInside) {
            headAt -= head.at;
            bodyAt -= body.at;
        } else {
            bodyLength = length;
        }
    }
    const int32_t across = breadth && *breadth != -1 ? *breadth : body.acrossSize;

    const auto area = pushed::LocalCoordinates(g_, x, y);
    const auto draw = [&](int32_t piece, const Extent& extent, int32_t at, int32_t size, WrapModes mode) {
        const int32_t acrossAt = isLayers_ ? -extent.acrossAt : 0;
        const float px = x + static_cast<float>(isVertical ? acrossAt : at);
        const float py = y + static_cast<float>(isVertical ? at : acrossAt);
        const int32_t w = isVertical ? across : size, h = isVertical ? size : across;
        // A given breadth scales the pieces across, while along the bar the body repeats and the
        // ends keep their size. Without one the body is tiled and the ends are drawn as they are.
        if (breadth)
            seb_.DrawRectLayer(g_, px, py, static_cast<float>(w), static_cast<float>(h), Frame(piece),
                               Layer(piece), isVertical ? WrapModes::Scale : mode,
                               isVertical ? mode : WrapModes::Scale);
        else if (piece == 1)
            Tile(piece, px, py, isVertical ? -1 : size, isVertical ? size : -1);
        else
            seb_.Draw(g_, px, py, Frame(piece), isLayers_ ? Layer(piece) : -1);
    };
    if (bodyLength > 0) draw(1, body, bodyAt, bodyLength, WrapModes::Repeat);
    draw(0, head, headAt, head.size, WrapModes::Scale);
    draw(2, tail, tailAt, tail.size, WrapModes::Scale);
}

// The pieces run in rows: 0 to 2 at the top, 3 to 5 in the middle, 6 to 8 at the bottom. The
// middle row is tiled here, and the other two are bars, drawn last so that the corners lie over
// the sides.
void Seb::Pieces::DrawBox(float x, float y, int32_t width, int32_t height) const {
    const Rect topLeft = GetRect(0), topRight = GetRect(2), left = GetRect(3), right = GetRect(5);
    const Rect bottomLeft = GetRect(6);
    const bool isInside = topLeft.X >= 0;
    if (isInside) {
        width = std::max(width, topLeft.Width + topRight.Width);
        height = std::max(height, topLeft.Height + bottomLeft.Height);
    }

    // The sides and the centre, where they have room.
    int32_t centerW = width, centerH = height, side = height;
    int32_t leftY = topLeft.Bottom(), centerX = 0, centerY = 0, rightX = width, rightY = topRight.Bottom();
    if (isInside) {
        centerW = width - topLeft.Width - topRight.Width;
        centerH = side = height - topLeft.Height - bottomLeft.Height;
        rightX = width - topRight.Width;
        if (isLayers_) {
            rightX -= right.X;
            leftY = rightY = 0;  // they lie where their frame has them
        } else {
            centerX = topLeft.Width;
            leftY = centerY = topLeft.Height;
            rightY = topRight.Height;
        }
    } else if (isLayers_) {
        rightX -= topRight.X;
    } else {
        // From the bottom of the upper corner to the top of the lower one: if these are 2 below
        // the upper edge and 3 above the lower one, a height of 50 leaves 45.
        side = bottomLeft.Y + height - topLeft.Bottom();
    }

    const auto area = pushed::LocalCoordinates(g_, x, y);
    const auto at = [](float from, int32_t by) { return from + static_cast<float>(by); };
    // Inside, corners that take up the whole width leave out the sides too. Around the area the
    // height alone decides.
    if (side > 0 && (centerW > 0 || !isInside)) {
        Tile(3, x, at(y, leftY), left.Width, side);
        if (seb_.GetSprite(Frame(4), Layer(4)).TexId != Sprite::TEXID_NONE)
            Tile(4, at(x, centerX), at(y, centerY), centerW, centerH);
        Tile(5, at(x, rightX), at(y, rightY), right.Width, side);
    }
    // DrawBar takes off the place of a layer across the bar, so the height at which the outer
    // corners stand is added here.
    From(0).DrawBar(x, isLayers_ && !isInside ? at(y, topLeft.Y) : y, width, false);
    From(6).DrawBar(x, at(y, isInside ? height - bottomLeft.Height : height), width, false);
}

void Seb::DrawHorizontal(Graphics& g, float x, float y, int32_t width, int32_t head) {
    Pieces::Frames(*this, g, head).DrawBar(x, y, width, false);
}

void Seb::DrawHorizontalRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head) {
    // A pointer to the parameter is enough, as DrawBar doesn't keep it. A height of -1 gives the
    // body's own.
    Pieces::Frames(*this, g, head).DrawBar(x, y, width, false, &height);
}

void Seb::DrawHorizontalLayer(Graphics& g, float x, float y, int32_t width, int32_t frame,
                              int32_t headLayer) {
    Pieces::Layers(*this, g, frame, headLayer).DrawBar(x, y, width, false);
}

void Seb::DrawHorizontalRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                                  int32_t headLayer) {
    Pieces::Layers(*this, g, frame, headLayer).DrawBar(x, y, width, false, &height);
}

void Seb::DrawVertical(Graphics& g, float x, float y, int32_t height, int32_t head) {
    Pieces::Frames(*this, g, head).DrawBar(x, y, height, true);
}

void Seb::DrawVerticalRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head) {
    Pieces::Frames(*this, g, head).DrawBar(x, y, height, true, &width);
}

void Seb::DrawVerticalLayer(Graphics& g, float x, float y, int32_t height, int32_t frame, int32_t headLayer) {
    Pieces::Layers(*this, g, frame, headLayer).DrawBar(x, y, height, true);
}

void Seb::DrawVerticalRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                                int32_t headLayer) {
    Pieces::Layers(*this, g, frame, headLayer).DrawBar(x, y, height, true, &width);
}

void Seb::DrawRect(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t head) {
    Pieces::Frames(*this, g, head).DrawBox(x, y, width, height);
}

// With wrap modes the name means something else: there a single layer is stretched, here nine
// layers make up a window frame.
void Seb::DrawRectLayer(Graphics& g, float x, float y, int32_t width, int32_t height, int32_t frame,
                        int32_t headLayer) {
    Pieces::Layers(*this, g, frame, headLayer).DrawBox(x, y, width, height);
}

}  // namespace tarnwick::velto::teskel::ui
