/*
 * Draws one sheet that exercises the host layer directly: blending, clipping groups, labels,
 * cameras with render targets, depth, touches, keys, sound and a text field. OnUpdate gathers
 * input and sets the sound; OnGui works out how the sheet fits the window, paints on Repaint and
 * runs the controls on every event. Positions are given in sheet units from the top left, and At
 * turns them into pixels. Touches and quads count from the bottom instead, so code that mixes the
 * two has to flip y.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "host/drawing/Camera.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/Screen.h"
#include "host/drawing/Text.h"
#include "host/input/Controls.h"
#include "host/input/Input.h"
#include "host/sound/Sound.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/HostSheet.h"

namespace tarnwick::demo {
namespace {

using namespace host;
using Blend = DrawState::Blend;

constexpr float kWidth = 480, kHeight = 854;  // of the sheet; it is stretched to fit the window
constexpr Color kPaper{0.09f, 0.11f, 0.15f, 1}, kFrame{0.3f, 0.36f, 0.45f, 1}, kInk{0.9f, 0.92f, 0.95f, 1};
constexpr Color kQuiet{0.6f, 0.66f, 0.75f, 1}, kGood{0.3f, 0.75f, 0.45f, 1}, kBad{0.9f, 0.2f, 0.2f, 1};

constexpr float kFading = 0.03f;  // of a touch's trace, each frame
// One past the last key code that OnUpdate asks for.
constexpr int32_t kKeys = key::Joystick0 + 6;

std::u16string Number(int32_t value) {
    const std::string digits = std::to_string(value);
    // The digits and the minus sign are ASCII, so each char becomes one UTF-16 unit unchanged.
    return {digits.begin(), digits.end()};
}

// Here y grows upwards. The corners go round from the lower left, an order on which the triangles
// in Layers rely.
std::array<Vertex, 4> Quad(const Rect& at, float z, const Color& color) {
    const float right = at.x + at.width, top = at.y + at.height;
    return {{{at.x, at.y, z, 0, 0, color},
             {right, at.y, z, 1, 0, color},
             {right, top, z, 1, 1, color},
             {at.x, top, z, 0, 1, color}}};
}

// A soft white spot, painted pixel by pixel.
std::shared_ptr<Texture> MakeSpot() {
    constexpr int32_t kSize = 32;
    auto spot = std::make_shared<Texture>(kSize, kSize);
    for (int32_t y = 0; y < kSize; ++y) {
        for (int32_t x = 0; x < kSize; ++x) {
            const float middle = (kSize - 1) / 2.0f;
            const float away = std::hypot(static_cast<float>(x) - middle, static_cast<float>(y) - middle);
            // The middle is at 15.5. Up to 9.5 away from it a pixel is opaque, at 12.5 its alpha
            // is one half, and from 15.5 on it is clear, so the corners of the square don't show.
            // The colour stays white so that the vertices can tint it.
            spot->SetPixel(x, y, {1, 1, 1, std::clamp((middle - away) / 6, 0.0f, 1.0f)});
        }
    }
    spot->Upload();
    return spot;
}

// ---- Pictures made by cameras

// Draws one dot a frame and never clears: what is seen is the colour kept from all renders before.
class Trail : public Camera {
public:
    explicit Trail(std::shared_ptr<Texture> spot) : Camera(0), spot_(std::move(spot)) {
        target = std::make_shared<RenderTarget>(216, 72);
        // Half the target's height, with the position at its centre: one unit is one pixel, and
        // the origin is the lower left corner.
        halfHeight = 36;
        position = {108, 36};
    }

protected:
    void Render() override {
        // The path closes after about 60 dots, a full turn of 2π in steps of 0.105. The colours
        // have longer periods, so a later round paints over the earlier one in other shades.
        const float turn = static_cast<float>(dots_++) * 0.105f;
        const Color color{0.5f + 0.5f * std::sin(turn * 0.37f), 0.5f + 0.5f * std::sin(turn * 0.23f + 2),
                          0.5f + 0.5f * std::sin(turn * 0.31f + 4), 1};
        Drawing::Current().Use({{.depthTest = false}, spot_});
        Drawing::Current().Draw(
            Drawing::List::Quads,
            Quad({101 + 94 * std::sin(turn * 2), 29 + 26 * std::sin(turn * 3), 14, 14}, 0, color));
    }

private:
    const std::shared_ptr<Texture> spot_;
    int32_t dots_ = 0;
};

// In every strip green lies the finest step nearer than red, and is drawn first: red must stay hidden.
class Layers : public Camera {
public:
    Layers() : Camera(1) {
        target = std::make_shared<RenderTarget>(216, 24);
        halfHeight = 12;
        position = {108, 12};
    }

protected:
    void Render() override {
        constexpr float kStep = 0.1575f, kFarthest = 1'498'976;
        constexpr int32_t kStrips = 54;
        Mesh mesh;
        for (int32_t strip = 0; strip < kStrips; ++strip) {
            const auto x = static_cast<float>(strip);
            // Runs from 0 in the first strip to about 1.47 million in the last. Floats of that
            // size lie 0.125 apart, so adding kStep still gives a different depth.
            const float z = kFarthest * x / kStrips;
            const Rect at{x * 4, 0, 4, 24};
            // Green goes into the mesh first, so red reaches each pixel second and only the depth
            // test can keep it out.
            for (const auto& quad : {Quad(at, z, kGood), Quad(at, z + kStep, kBad)})
                mesh.vertices.insert(mesh.vertices.end(), quad.begin(), quad.end());
        }
        // Two triangles for each four corners: 108 quads give 648 indices.
        for (uint32_t first = 0; first < mesh.vertices.size(); first += 4) {
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
                mesh.indices.push_back(first + corner);
        }
        // Without writing depth, green would leave nothing for red to be tested against.
        Drawing::Current().Use({{.depthWrite = true}});
        Drawing::Current().Draw(mesh, {});
    }
};

// ---- The sheet

class HostDemo : public Application {
public:
    void OnCreate() override {
        sound_->SetClip(clip_);
        sound_->SetLoop(true);
    }

    void OnUpdate() override {
        CountFrame();
        const Input& input = Input::Current();
        // Fading comes before new marks are added, so a new one is first drawn at full strength.
        // It is gone after 34 frames.
        for (Mark& mark : marks_)
            mark.strength -= kFading;
        std::erase_if(marks_, [](const Mark& mark) { return mark.strength <= 0; });
        for (const Touch& touch : input.Touches()) {
            // A resting touch leaves no trace; DrawTouches shows it anyway for as long as it
            // lasts.
            if (touch.phase != Touch::Phase::Stationary) marks_.push_back({touch.at, 1});
        }
        // Starts at 1 because 0 in key_ means that none was pressed yet. When several go down in
        // one frame, the highest code stays.
        for (int32_t key = 1; key < kKeys; ++key) {
            if (input.KeyDown(key)) key_ = key;
        }
        // Scrolling by 4 doubles the size and by -4 halves it, so equal ways up and down cancel
        // out unless a limit was hit.
        zoom_ = std::clamp(zoom_ * std::exp2(input.Scroll().y / 4), 0.25f, 4.0f);
        sound_->SetVolume(volume_);
        // The slider's 0 to 1 becomes half to double speed, with the original pitch at 0.5, where
        // it starts.
        sound_->SetPitch(std::exp2(pitch_ * 2 - 1));
    }

    void OnGui(GuiEvent event) override {
        // Worked out on every event, not just on Repaint, because the controls need At to know
        // where they are. The smaller ratio makes the whole sheet fit: a window of 960 by 854
        // gives scale 1 and a left margin of 240. Spare height stays below.
        scale_ = std::min(static_cast<float>(Screen::Width()) / kWidth,
                          static_cast<float>(Screen::Height()) / kHeight);
        left_ = (static_cast<float>(Screen::Width()) - kWidth * scale_) / 2;
        if (event == GuiEvent::Repaint) {
            Drawing::Current().ClearColor(kPaper);
            DrawMixtures();
            DrawGroups();
            DrawLabels();
            DrawCameras();
            DrawTouches();
        }
        if (event == GuiEvent::MouseDown)
            Controls::Focus("");  // whoever touches elsewhere has written enough
        AskSound(event);
        // The field is handed the text and returns what has become of it; the text itself is kept
        // here.
        text_ = Controls::TextField("text", At({12, 528, 456, 34}), text_, Style(20));
    }

private:
    struct Mark {
        // In pixels of the screen, as the touch reported it, not in units of the sheet.
        Point at;
        float strength;
    };

    void CountFrame() {
        ++frames_;
        const float passed = FrameLoop::Seconds() - counted_;
        // Until a second has passed, frames go on adding up and the old rate stays. 90 frames in
        // 1.5 seconds make 60.
        if (passed < 1) return;
        rate_ = static_cast<int32_t>(std::lround(static_cast<float>(frames_) / passed));
        frames_ = 0;
        counted_ += passed;
    }

    // From the sheet to whole pixels of the screen.
    Rect At(const Rect& at) const {
        // Edges are rounded, not sizes, so rectangles that touch on the sheet also touch on the
        // screen. At scale 1.5 without a margin, units 1 to 2 and 2 to 3 become pixels 2 to 3 and
        // 3 to 5.
        const float x = std::round(left_ + at.x * scale_), y = std::round(at.y * scale_);
        return {x, y, std::round(left_ + (at.x + at.width) * scale_) - x,
                std::round((at.y + at.height) * scale_) - y};
    }

    TextStyle Style(int32_t size, const Color& color = kInk, FontStyle style = FontStyle::Normal) const {
        return {.size = static_cast<int32_t>(std::lround(static_cast<float>(size) * scale_)),
                .style = style,
                .color = color};
    }

    void Label(float x, float y, std::u16string_view text, const TextStyle& style) const {
        // The rectangle only says where the text starts; a label may run out of it.
        Drawing::Current().DrawLabel(At({x, y, 1, 1}), text, style);
    }

    void Fill(const Rect& at, const Color& color, Blend blend = Blend::Over, float z = 0) const {
        FillPixels(At(at), color, blend, z);
    }

    static void FillPixels(const Rect& area, const Color& color, Blend blend = Blend::Over, float z = 0) {
        // Areas count from the top, quads from the bottom: on a screen 800 high, an area at 100
        // with height 50 starts at 650.
        const float bottom = static_cast<float>(Screen::Height()) - area.y - area.height;
        // A z of 0 means no depth at all: such fills simply cover each other in the order of
        // drawing.
        Drawing::Current().Use({{.blend = blend, .depthTest = z != 0, .depthWrite = z != 0}});
        Drawing::Current().Draw(Drawing::List::Quads,
                                Quad({area.x, bottom, area.width, area.height}, z, color));
    }

    // Also wipes the inside with paper, so it has to come before what goes into the frame. The
    // border is one pixel wide at any scale.
    void Outline(const Rect& at) const {
        const Rect area = At(at);
        FillPixels({area.x - 1, area.y - 1, area.width + 2, area.height + 2}, kFrame);
        FillPixels(area, kPaper);
    }

    void DrawMixtures() const {
        Label(12, 10, u"The machine underneath", Style(22));
        Label(330, 16,
              Number(Screen::Width()) + u" × " + Number(Screen::Height()) + u", " + Number(rate_) +
                  u" a second",
              Style(12, kQuiet));
        for (size_t row = 0; row < std::size(kMixRows); ++row) {
            Label(12, MixAt(row, 0, 0).y, kMixRows[row].name, Style(15, kQuiet));
            for (size_t ground = 0; ground < std::size(kMixGrounds); ++ground) {
                for (size_t i = 0; i < std::size(kMixStrengths); ++i) {
                    Color color = kMixColor;
                    color.a = kMixStrengths[i];
                    // Each strength gets fresh ground of its own, or the mixtures would build on
                    // one another.
                    Fill(MixAt(row, ground, i), kMixGrounds[ground]);
                    Fill(MixAt(row, ground, i), color, kMixRows[row].blend);
                }
            }
        }
    }

    // A text in a group too small for it; then a group opened inside another, which replaces it: nothing of
    // the outer one cuts it.
    void DrawGroups() const {
        Drawing& drawing = Drawing::Current();
        const Rect small{12, 188, 216, 34}, outer{244, 188, 108, 54}, inner{300, 204, 168, 30};
        // Drawn before any group opens, since each border lies one pixel outside its area and
        // would be cut off.
        for (const Rect& area : {small, outer, inner})
            Outline(area);
        drawing.BeginGroup(At(small));
        // Positions in a group count from its corner, so they are only scaled; At would add the
        // sheet's margin once more.
        drawing.DrawLabel({4 * scale_, 10 * scale_, 1, 1}, u"Cut to its group: 滑走路とゲート", Style(28));
        drawing.BeginGroup(At(outer));
        drawing.DrawLabel({4 * scale_, 0, 1, 1}, u"outer group", Style(16, kQuiet));
        drawing.BeginGroup(At(inner));
        // The inner group reaches to 468 while the outer one ends at 352, so text beyond that
        // shows that the outer one no longer cuts.
        drawing.DrawLabel({4 * scale_, 4 * scale_, 1, 1}, u"inner group 内側", Style(20));
        drawing.EndGroup();
    }

    // Both alignments in each style. The frames are the labels' rectangles; a label may leave its own.
    void DrawLabels() const {
        float x = 12;
        for (const FontStyle fontStyle : {FontStyle::Normal, FontStyle::Bold, FontStyle::Italic}) {
            float y = 256;
            for (const TextStyle::Align align : {TextStyle::Align::TopLeft, TextStyle::Align::MiddleLeft}) {
                const Rect at{x, y, 146, 44};
                Outline(at);
                TextStyle style = Style(22, kInk, fontStyle);
                style.align = align;
                Drawing::Current().DrawLabel(At(at), u"空港 Airport", style);
                y += 50;
            }
            x += 155;
        }
    }

    void DrawCameras() const {
        constexpr Rect kWhole{0, 0, 1, 1};
        Label(12, 360, u"kept between renders", Style(14, kQuiet));
        Outline({12, 380, 216, 72});
        Drawing::Current().DrawTexture(At({12, 380, 216, 72}), trail_.target, kWhole, true);

        Label(252, 360, u"nearest first: all green", Style(14, kQuiet));
        Drawing::Current().DrawTexture(At({252, 380, 216, 24}), layers_.target, kWhole, false);
        constexpr float kStep = 0.00716f, kFarthest = -99.9f;
        constexpr int32_t kStrips = 54;
        for (int32_t strip = 0; strip < kStrips; ++strip) {
            const auto x = static_cast<float>(strip);
            // From -99.9 in the first strip to -1.85 in the last. It must not reach 0, which
            // FillPixels takes as no depth. Here the greater z is nearer, the other way round than
            // in Layers.
            const float z = kFarthest * (1 - x / kStrips);
            Fill({252 + x * 4, 412, 4, 40}, kGood, Blend::Replace, z + kStep);
            Fill({252 + x * 4, 412, 4, 40}, kBad, Blend::Replace, z);
        }
    }

    void DrawTouches() const {
        Outline({12, 574, 456, 268});
        Label(20, 580, u"Touch, drag, turn the wheel, press a key", Style(14, kQuiet));
        if (key_ != 0) Label(20, 600, u"key " + Number(key_), Style(20));
        // Set once for all spots, as DrawSpot only draws. Outline and the labels have to come
        // before it, because they bring a drawing state of their own.
        Drawing::Current().Use({{.blend = Blend::Add, .depthTest = false}, spot_});
        for (const Mark& mark : marks_)
            DrawSpot(mark);
        for (const Touch& touch : Input::Current().Touches())
            DrawSpot({touch.at, 1});
    }

    void DrawSpot(const Mark& mark) const {
        // At zoom and scale 1, a fresh mark is 60 pixels wide and shrinks towards 24 as it fades.
        const float size = 60 * zoom_ * scale_ * (0.4f + 0.6f * mark.strength);
        Drawing::Current().Draw(Drawing::List::Quads,
                                Quad({mark.at.x - size / 2, mark.at.y - size / 2, size, size}, 0,
                                     {0.2f, 0.35f, 0.6f, mark.strength}));
    }

    void AskSound(GuiEvent event) {
        // Read once, so that the button's caption and what a press does agree within the event.
        const bool plays = sound_->IsPlaying();
        if (Controls::Button("play", At({12, 468, 92, 34}), plays ? u"Stop" : u"Play", Style(18))) {
            plays ? sound_->Stop() : sound_->Play();
        }
        Slide(event, {116, 468, 170, 34}, u"volume", volume_);
        Slide(event, {298, 468, 170, 34}, u"pitch", pitch_);
        // Without a clip there is no length to divide by, and so no progress bar.
        if (event != GuiEvent::Repaint || !clip_) return;
        Outline({12, 510, 456, 6});
        Fill({12, 510, 456 * sound_->Seconds() / static_cast<float>(clip_->seconds), 6}, kGood);
    }

    // A bar whose value is where it was touched last.
    void Slide(GuiEvent event, const Rect& at, std::u16string_view name, float& value) const {
        // Repaint only shows the value; on the other events the touches are read, so the bar also
        // follows a finger that drags.
        if (event == GuiEvent::Repaint) {
            Outline(at);
            Fill({at.x, at.y, at.width * value, at.height}, kFrame);
            return Label(at.x + 8, at.y + 7, name, Style(18));
        }
        const Rect area = At(at);
        for (const Touch& touch : Input::Current().Touches()) {
            const float x = (touch.at.x - area.x) / area.width;
            // Touches count from the bottom and the area from the top, hence the flip.
            const float y = (static_cast<float>(Screen::Height()) - touch.at.y - area.y) / area.height;
            // Only touches inside the bar count, which keeps the value from 0 to 1; the last of
            // several wins. A touch 85 units into the 170 gives 0.5.
            if (x >= 0 && x <= 1 && y >= 0 && y <= 1) value = x;
        }
    }

    const std::unique_ptr<SoundSource> sound_ = SoundSource::Create();
    const std::shared_ptr<SoundClip> clip_ = SoundClip::Load("Data/sound/title");
    // Must stay declared before trail_, which is constructed with it.
    const std::shared_ptr<Texture> spot_ = MakeSpot();
    Trail trail_{spot_};
    Layers layers_;
    std::vector<Mark> marks_;
    std::u16string text_ = u"名前 Name";
    int32_t key_ = 0;  // pressed last
    int32_t frames_ = 0, rate_ = 0;
    float counted_ = 0;  // until then
    float volume_ = 0.6f, pitch_ = 0.5f, zoom_ = 1;
    // Set at the start of each OnGui; At and Style depend on them, so call these only from there.
    float scale_ = 1, left_ = 0;
};

}  // namespace

std::shared_ptr<Application> MakeHostDemo() {
    return std::make_unique<HostDemo>();
}

}  // namespace tarnwick::demo
