// Gauges that are made of sprites: building time, ratios, stamina, the steps of an improvement.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/util/VfUtil.h"
#include "game/R.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;
using velto::framework::util::VfUtil;
using velto::teskel::graph::Graph;
using velto::teskel::util::TimeUtil;

namespace {

constexpr int32_t kTrough = 1, kFilling = 2;  // frames of the time bar and of the fair's gauge
constexpr int32_t kInset = 3;                 // of the filling in the trough

// The filling grows from 0 to the width less the inset on both sides, so up to 60 pixels in a bar
// of 66, as time goes from 0 to max. Callers turn away a max of 0 beforehand.
void DrawTimeBar(Graphics& g, float x, float y, int32_t width, int64_t time, int64_t max) {
    const auto filled =
        static_cast<int32_t>(Graph::Easing(int64_t{0}, int64_t{width - 2 * kInset}, max, time, 0));
    R::Game::Timebar()->DrawHorizontalLayer(g, x, y, width, kTrough, 0);
    R::Game::Timebar()->DrawRepeat(g, x + kInset, y + kInset, filled, -1, kFilling);
}

// One percent is always one pixel, however long the gauge is.
void Fill(Graphics& g, Seb& gauge, int32_t frame, float x, float y, float room, float percent) {
    // One percent gives one pixel and 100 percent the whole room, hence the 99 steps between them.
    // Below one percent nothing is drawn.
    if (percent >= 1)
        gauge.DrawRepeat(g, x, y, ToInt(Graph::Easing(1.f, room, 99.f, percent - 1, 0.f)), -1, frame);
}

// Draws the two halves of the sprite, and repeats the column between them. If the field is too narrow, the
// middle of the sprite is left out.
void DrawStretched(Graphics& g, const Seb& seb, int32_t frame, int32_t left, int32_t right, int32_t y) {
    const Sprite field = seb.GetSprite(frame, 0);
    const Ref<Image> image = seb.GetImage(field.TexId);
    // If the sprite is wider than the field, spare is negative and lacking holds the columns to
    // leave out. With halves of 10 and 3 columns lacking, the head keeps 8 and the tail 9, and the
    // loop below doesn't run.
    const int32_t half = field.W / 2, spare = right - left - 2 * half + 1, lacking = std::max(-spare, 0);
    const int32_t head = half - (lacking + 1) / 2, tail = half - lacking / 2;
    g.DrawImage(image, left, y, field.U, field.V, head, field.H);
    // The tail is taken from the right edge of the sprite, so whatever is left out comes from its
    // middle.
    g.DrawImage(image, right - tail, y, field.U + field.W - tail, field.V, tail, field.H);
    for (int32_t i = 0; i < spare; i++)
        g.DrawImage(image, left + head + i, y, field.U + head, field.V, 1, field.H);
}

}  // namespace

void AppDraw::DrawBuildTime(Graphics& g, int32_t x, int32_t y, int64_t time, int64_t max, int32_t,
                            int32_t width) {
    if (max == 0) return;
    // Halves the height, which makes the bar look as if it lay flat. The guards must have names: a
    // temporary would undo its change at the end of its own statement.
    const auto flat = pushed::Transform(g, Matrix::Scale(1, 0.5f, 0, 0));
    const auto local = pushed::LocalCoordinates(g, x, y);
    // The bar is centred on x and lies a little above y, both in the flattened coordinates.
    DrawTimeBar(g, x - width / 2, y - 7, width, time, max);
}

// The same bar without flattening, and here x and y are its upper left corner.
void AppDraw::DrawBuildGauge(Graphics& g, int32_t x, int32_t y, int64_t time, int64_t max, int32_t,
                             int32_t width) {
    if (max != 0) DrawTimeBar(g, x, y, width, time, max);
}

void AppDraw::DrawTime(Graphics& g, int32_t x, int32_t y, int32_t width, int64_t time, int64_t max,
                       int32_t anchor) {
    constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    if (max == 0) return;
    // The height comes from the sprite of the trough, as only the width can be chosen.
    const int32_t height = R::Game::Timebar()->GetBRect(kTrough).Height;
    const auto corner = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    DrawTimeBar(g, corner.X, corner.Y, width, time, max);
    // Without a width there is no room for the text either.
    if (width <= 0) return;

    // When the time has run past max, the text stays at zero instead of turning negative.
    const String left = TimeUtil::GetTimeTextUnit(std::max<int64_t>(max - time, 0), true, 2, true, u' ');
    const float middleX = corner.X + width / 2, middleY = corner.Y + height / 2;
    const auto small = pushed::FontSize(g, 6);
    // The black copy goes first and half a pixel lower, so it serves as a shadow under the white
    // text.
    g.DrawString(left, middleX, middleY + 0.5f, kCentred, Graphics::BLACK);
    g.DrawString(left, middleX, middleY, kCentred, Graphics::WHITE);
}

// The ratio is a percentage from 0 to 100, not a fraction. Frame 0 is the trough, so colour 0 is
// filled from frame 1, and the colour of friendship, 2, from frame 3. The filling keeps two pixels
// free at either side.
void AppDraw::DrawGauge(Graphics& g, float x, float y, int32_t width, float ratio, int32_t color) {
    const auto local = pushed::LocalCoordinates(g, x, y);
    R::Com::Gauge()->DrawHorizontalLayer(g, x, y, width, 0, 0);
    Fill(g, *R::Com::Gauge(), color + 1, x + 2, y + 1, width - 4, ratio);
}

void AppDraw::DrawFriendshipGauge(Graphics& g, float x, float y, int32_t width, float ratio) {
    constexpr int32_t kFriendship = 2;
    DrawGauge(g, x, y, width, ratio, kFriendship);
}

// Differs from DrawGauge in its sprite and in the wider inset, so the filling has a room of width
// - 6.
void AppDraw::DrawFairGauge(Graphics& g, float x, float y, int32_t width, float ratio) {
    const auto local = pushed::LocalCoordinates(g, x, y);
    R::Com::FairGauge()->DrawHorizontalLayer(g, x, y, width, kTrough, 0);
    Fill(g, *R::Com::FairGauge(), kFilling, x + kInset, y + kInset, width - 2 * kInset, ratio);
}

void AppDraw::DrawStaminaGauge(Graphics& g, int32_t x, int32_t y, float value, int32_t max, int32_t anchor) {
    constexpr int32_t kHead = 4, kSteps = 5, kTail = 6;  // layers of frame 0
    constexpr int32_t kFullSteps = 1, kStep = 2;  // the frame of the lit steps, and the width of a step
    Seb& power = *R::Com::Power();
    // Each point of stamina is a step two pixels wide: with a maximum of 10 and a value of 7 the
    // track is 20 long and 14 of it are lit. The inner max keeps the bounds of the clamp in order
    // even if max is negative.
    const int32_t length = kStep * max, full = kStep * std::clamp(ToInt(value), 0, std::max(max, 0));
    // The anchor needs the whole width, so the end pieces are added before anything is drawn.
    const int32_t width = power.GetSprite(0, kHead).W + length + power.GetSprite(0, kTail).W;
    const auto corner = Graphics::GetAnchorPosition(x, y, width, power.GetSprite(0, kSteps).H, anchor);
    power.Draw(g, corner.X, corner.Y, 0, kHead);
    power.DrawRepeatLayer(g, corner.X + 1, corner.Y, length, -1, 0, kSteps);
    // The lit steps come after the unlit track and cover its beginning, one pixel lower.
    power.DrawRepeatLayer(g, corner.X + 1, corner.Y + 1, full, -1, kFullSteps, 0);
    power.Draw(g, corner.X + 1 + length, corner.Y, 0, kTail);
}

void AppDraw::DrawTuneGauge(Graphics& g, int32_t left, int32_t right, int32_t y, int32_t count, int32_t max,
                            bool active) {
    constexpr int32_t kOrange = Graphics::GetColorOfRGB(255, 128, 0), kMarkHeight = 12;
    for (int32_t i = 0; i < max; i++) {
        const VfUtil::DivisionArea field = VfUtil::GetDivisionArea(left, right, 1, i, max, true);
        // The mark belongs to the field that would be filled next. With a count of 2 the first two
        // fields are lit and the third is marked. Once count reaches max, no field is marked.
        const bool marked = active && i == count;
        if (marked) g.FillRect(field.Left - 1, y - 1, field.Width() + 1, kMarkHeight, kOrange);
        // The orange area has to be drawn before the field and the outline after it, or the sprite
        // would cover the outline.
        DrawStretched(g, *R::Game::TuneGauge(), i < count ? 1 : 0, field.Left, field.Right, y);
        if (marked) g.DrawRect2(field.Left - 1, y - 1, field.Width() + 1, kMarkHeight, kOrange);
    }
}

}  // namespace tarnwick::ui
