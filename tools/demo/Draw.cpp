// The drawing context at work: shapes in every mode, turned and clipped, and texts.
#include <array>

#include "tools/demo/Demonstrations.h"
#include "tools/demo/TwoWays.h"

namespace tarnwick::demo {
namespace {

using velto::teskel::ui::Graphics;
using velto::teskel::ui::Matrix;

constexpr int32_t kPaper = Graphics::GetColorOfRGB(250, 244, 228), kInk = Graphics::GetColorOfRGB(58, 46, 62);
constexpr int32_t kRose = Graphics::GetColorOfRGB(214, 92, 92), kSky = Graphics::GetColorOfRGB(92, 156, 204);
constexpr int32_t kLeaf = Graphics::GetColorOfRGB(112, 172, 96), kSun = Graphics::GetColorOfRGB(240, 188, 72);

void DrawOutlines(Graphics& g) {
    g.DrawRect(8, 8, 39, 19, kInk);
    g.FillRect(12, 12, 32, 12, kRose);
    g.FillRoundRect(56, 8, 40, 20, 6, kSky);
    g.FillTriangle(104, 28, 124, 8, 144, 28, kLeaf);
    g.SetColor(kInk);
    // DrawArc names no colour of its own and so relies on the SetColor before it; the shapes
    // around it bring theirs.
    g.DrawArc(152, 8, 36, 20, 0, 300, 2);
    g.FillArc(196, 8, 36, 20, 30, 240, kSun);
}

void DrawLines(Graphics& g) {
    for (int32_t width = 1; width <= 4; width++) {
        const float x = 8 + static_cast<float>(width - 1) * 28;
        g.DrawLine(x, 40, x + 20, 60, static_cast<float>(width), kInk);
    }
    // Each of the six pieces begins where the last one ended: the first runs from (124, 42) to
    // (142, 60), the second from there up to (160, 42). They belong to one graph between Begin and
    // End.
    g.BeginLineGraph();
    for (int32_t i = 0; i < 6; i++) {
        const float x = 124 + static_cast<float>(i) * 18;
        g.DrawLine(x, i % 2 ? 60 : 42, x + 18, i % 2 ? 42 : 60, 4, kRose);
    }
    g.EndLineGraph();
}

// For each way of mixing, one patch on a striped ground.
void DrawModes(Graphics& g) {
    constexpr std::array kModes{
        std::array{Graphics::OP_REPL, 255, 0},  std::array{Graphics::OP_REPL, 128, 0},
        std::array{Graphics::OP_ADD, 128, 127}, std::array{Graphics::OP_ADD, 100, 100},
        std::array{Graphics::OP_ADD, 255, 255}, std::array{Graphics::OP_SUB, 128, 127},
        std::array{Graphics::OP_SUB, 255, 255}, std::array{Graphics::OP_SUB, 0, 128},
    };
    // The stripes leave gaps of 4 between them, so each patch, from 74 to 100, shows its mode both
    // on the stripes and on the bare paper.
    for (int32_t stripe = 0; stripe < 4; stripe++)
        g.FillRect(8, 72 + static_cast<float>(stripe) * 8, 224, 4, kSky);
    float x = 12;
    for (const auto& [op, source, target] : kModes) {
        // Popped again after each patch, so that no mode reaches the next patch or the parts drawn
        // later.
        g.PushRenderMode(op, source, target);
        g.FillRect(x, 74, 20, 26, kSun);
        g.PopRenderMode();
        x += 28;
    }
}

// The same square under the same translucent colour three times; only the mode differs.
void DrawBlends(Graphics& g) {
    const int32_t modes[] = {Graphics::BLEND_NONE, Graphics::BLEND_COLOR, Graphics::BLEND_LIGHT};
    float x = 8;
    for (const int32_t mode : modes) {
        g.PushBlendMode(mode, Graphics::GetColorOfRGB(58, 46, 120, 160));
        g.FillRect(x, 112, 24, 24, kSun);
        g.PopBlendMode();
        x += 28;
    }
}

void DrawTurned(Graphics& g, float angle) {
    g.PushMatrix(Matrix::Rotate(angle, 0, 0));
    g.BeginLocalCoordination({124, 124});  // the whole turns about this point …
    // Both bars are centred on the local origin, so the cross turns about its middle.
    g.FillRect(-14, -2, 28, 4, kInk);
    g.FillRect(-2, -14, 4, 28, kRose);
    g.EndLocalCoordination();
    g.FillRect(168, 124, 20, 6, kLeaf);  // … and this about its own corner
    g.PopMatrix();
    g.PushMatrix(Matrix::Scale(1.5f, 0.75f, 0, 0));
    // The square of 20 by 20 comes out 30 wide and 15 high.
    g.FillRect(200, 112, 20, 20, kSky);
    g.PopMatrix();
}

void DrawClipped(Graphics& g) {
    g.ClipRect(8, 148, 64, 40, true);
    // The disc spans 0 to 60 across and 140 to 200 down, so the clip from (8, 148) to (72, 188)
    // cuts it at the left, top and bottom.
    g.FillArc(0, 140, 60, 60, 0, 360, kRose);
    g.PopClip();

    g.SetFigureClipBegin(true);  // only inside a disc
    // Shapes between Begin and End shape the clip instead of showing up, so this one needs no
    // colour. The clip then holds until ClearFigureClip.
    g.FillArc(88, 148, 40, 40, 0, 360);
    g.SetFigureClipEnd();
    for (int32_t i = 0; i < 6; i++)
        g.FillRect(84, 146 + static_cast<float>(i) * 8, 48, 4, kSky);
    g.ClearFigureClip();

    g.ClipRect(148, 148, 64, 40, true);
    g.SetFigureClipBegin(false);  // all but a disc
    g.SetFigureClipMode(false);
    g.FillArc(160, 148, 40, 40, 0, 360);
    g.SetFigureClipEnd();
    // Fills the whole clip rectangle, so the disc is left out as a hole showing the paper.
    g.FillRect(148, 148, 64, 40, kLeaf);
    g.ClearFigureClip();
    g.PopClip();
}

void DrawTexts(Graphics& g) {
    g.SetColor(kInk);
    g.DrawString(u"出発ロビー", 8, 194);
    g.DrawStringBold(u"12:40", 76, 194, kSun);
    g.DrawStringShadow(u"Gate 7", 114, 194, kSky);
    g.DrawText(u"made to fit into its box", 232, 194, -76, Graphics::ANCHOR_RIGHT);
}

// The paper comes first because it covers the whole sheet. Each part ends the modes, matrices and
// clips it begins, so only the current colour carries over from one part to the next.
void DrawSheet(Graphics& g, float angle) {
    g.FillRect(0, 0, TwoWays::kWidth, TwoWays::kHeight, kPaper);
    DrawOutlines(g);
    DrawLines(g);
    DrawModes(g);
    DrawBlends(g);
    DrawTurned(g, angle);
    DrawClipped(g);
    DrawTexts(g);
}

}  // namespace

// The sheet keeps no state between calls; what moves in it follows from the angle passed in.
std::shared_ptr<host::Application> MakeDrawDemo() {
    return std::make_shared<TwoWays>(DrawSheet);
}

}  // namespace tarnwick::demo
