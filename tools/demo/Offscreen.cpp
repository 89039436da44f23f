// A small map behind the screen: the ground is painted once and then only moved, the aircraft every frame.
// The names of the gates are painted with the ground's picture, yet stay sharp at its double size. A press of
// the mouse stops the map and softens it.
#include <cmath>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "tools/demo/Demonstrations.h"

namespace tarnwick::demo {
namespace {

using velto::teskel::graphics::Offscreen;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Graphics;

constexpr int32_t kWidth = 240, kHeight = 427;  // of the part that is seen, at half the size of the screen
constexpr int32_t kMap = 12;                    // cells on each side
constexpr float kCellWidth = 60, kCellHeight = 30;
constexpr int32_t kGrass = Graphics::GetColorOfRGB(126, 176, 104),
                  kMeadow = Graphics::GetColorOfRGB(138, 186, 112);
constexpr int32_t kTarmac = Graphics::GetColorOfRGB(120, 118, 128),
                  kPaint = Graphics::GetColorOfRGB(244, 238, 220);
constexpr int32_t kWall = Graphics::GetColorOfRGB(226, 170, 120),
                  kRoof = Graphics::GetColorOfRGB(196, 92, 84);
constexpr int32_t kShade = Graphics::GetColorOfRGB(52, 44, 60, 90);
constexpr int32_t kRunway = 6;  // its row

struct Place {
    float x, y;
};

// Gives the top corner of a cell's diamond. A column more moves it by 30 right and 15 down, a row
// more by 30 left and 15 down: column 3, row 1 lies at (60, 60). Fractions are welcome, since the
// aircraft glides between the cells.
Place CellAt(float column, float row) {
    return {(column - row) * kCellWidth / 2, (column + row) * kCellHeight / 2};
}

// The place is the top corner, not the centre. Two triangles meet on the horizontal line at half
// the height.
void DrawDiamond(Graphics& g, Place top, float width, float height, int32_t color) {
    const float middle = top.y + height / 2;
    g.FillTriangle(top.x - width / 2, middle, top.x, top.y, top.x + width / 2, middle, color);
    g.FillTriangle(top.x - width / 2, middle, top.x + width / 2, middle, top.x, top.y + height, color);
}

// The three places are the lower corners of the two walls that can be seen; up is towards smaller
// y. Each wall is made of two triangles.
void DrawHangar(Graphics& g, Place at) {
    const Place left{at.x - 24, at.y + 15}, front{at.x, at.y + 27}, right{at.x + 24, at.y + 15};
    constexpr float kTall = 20;
    for (const auto& [from, to, color] : {std::tuple{left, front, kWall}, std::tuple{front, right, kRoof}}) {
        g.FillTriangle(from.x, from.y, to.x, to.y, to.x, to.y - kTall, color);
        g.FillTriangle(from.x, from.y, to.x, to.y - kTall, from.x, from.y - kTall, color);
    }
    // The top closes exactly on the walls: its side corners lie at at.y + 3 - 20 + 12 = at.y - 5,
    // which is 15 - 20, and its front corner at at.y + 7, which is 27 - 20.
    DrawDiamond(g, {at.x, at.y + 3 - kTall}, 48, 24, kPaint);
}

bool DrawGround(Graphics& g, Offscreen&) {
    // Cells are painted from the back to the front. A hangar rises above its own cell, over cells
    // that are already painted, so another order would let the ground cut into it.
    for (int32_t row = 0; row < kMap; row++) {
        for (int32_t column = 0; column < kMap; column++) {
            const Place at = CellAt(static_cast<float>(column), static_cast<float>(row));
            const int32_t grass = (row + column) % 2 ? kGrass : kMeadow;
            DrawDiamond(g, at, kCellWidth, kCellHeight, row == kRunway ? kTarmac : grass);
            // The mark is 4 high and begins at 13, so its middle is at 15, the middle of the cell.
            if (row == kRunway) DrawDiamond(g, {at.x, at.y + 13}, 8, 4, kPaint);
            // Hangars stand two rows behind the runway, in columns 1, 4, 7 and 10.
            if (row == kRunway - 2 && column % 3 == 1) DrawHangar(g, at);
        }
    }
    return true;
}

class OffscreenDemo : public host::Application {
    void OnStart() override {
        velto::teskel::ui::IApplication::SetUiThread();
        // The first function paints what moves and the second the ground; the layout gives only
        // the part that is seen. The first one captures this object, so the picture must not be
        // used after it is gone.
        map_ = Offscreen::CreateOffscreen([this](Graphics& g, Offscreen& map) { return DrawTraffic(g, map); },
                                          DrawGround,
                                          [] {
                                              return Offscreen::Layout{kWidth, kHeight};
                                          },
                                          0, 1);
    }

    void OnUpdate() override {
        // frame_, x_ and y_ stay as they are while stopped, so the map goes on from the same place
        // without a jump.
        if (stopped_) return;
        frame_++;
        const float angle = static_cast<float>(frame_) * 0.01f;
        // The map drifts in a circle, with x from 60 to 180 and y from -10 to 50. One round takes
        // about 628 frames, 2 pi / 0.01.
        x_ = 120 + 60 * std::sin(angle);
        y_ = 20 + 30 * std::cos(angle);
        // Moves the ground that is already painted. DrawTraffic sets the same x_ and y_ as its
        // origin, and the aircraft would slide off the runway if the two differed.
        map_->SetStaticsTransform(x_, y_, 0, 1, 1);
    }

    bool DrawTraffic(Graphics& g, Offscreen& map) {
        // Returning false keeps the last picture while stopped. An empty one has to be painted all
        // the same, or there would be nothing to show.
        if (stopped_ && !map.IsEmpty()) return false;
        map.Clear(Graphics::GetColorOfRGB(96, 148, 176));
        g.SetOrigin(x_, y_);
        g.SetDepth(1000);  // over the ground
        // At 0.05 cells a frame the aircraft crosses the 12 columns in 240 frames and then begins
        // again at column 0.
        const float column = std::fmod(static_cast<float>(frame_) * 0.05f, static_cast<float>(kMap));
        const Place at = CellAt(column, kRunway);
        DrawDiamond(g, {at.x, at.y + 10}, 28, 14, kShade);
        // The body follows the runway: 28 across and 14 down is the slope of a step in columns.
        // The wings in the next line take the slope of a step in rows.
        g.DrawLine(at.x - 14, at.y - 1, at.x + 14, at.y + 13, 5, kPaint);
        g.DrawLine(at.x - 12, at.y + 12, at.x + 12, at.y, 4, kRoof);
        g.SetColor(Graphics::WHITE);
        g.DrawString(u"TW 120", at.x, at.y - 16, Graphics::ANCHOR_CENTER);
        return true;
    }

    void OnGui(host::GuiEvent event) override {
        if (event == host::GuiEvent::MouseDown) {
            // Only the state changes here; the picture follows with the next repaint.
            stopped_ = !stopped_;
            map_->SetBlur(stopped_);
        }
        if (event != host::GuiEvent::Repaint) return;
        Canvas& canvas = Canvas::GetInstance();
        Graphics::InitGUIGroup();
        // Without a Graphics there is nothing to draw and EndPaint is not called, but the group
        // opened above is closed in either case.
        if (Graphics* g = canvas.BeginPaint()) {
            // The picture of 240 by 427 is stretched to 480 by 854, twice its size each way.
            g->DrawScaledImage(map_->GetImage(), 0, 0, kWidth * 2, kHeight * 2, 0, 0, kWidth, kHeight);
            canvas.EndPaint();
        }
        Graphics::EndGUIGroup();
    }

    void OnQuit() override { map_->Dispose(); }

    Ref<Offscreen> map_;
    int32_t frame_ = 0;
    float x_ = 0, y_ = 0;
    bool stopped_ = false;
};

}  // namespace

std::shared_ptr<host::Application> MakeOffscreenDemo() {
    return std::make_shared<OffscreenDemo>();
}

}  // namespace tarnwick::demo
