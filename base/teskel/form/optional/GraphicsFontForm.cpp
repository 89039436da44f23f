/*
 * Turns the captions waiting in GraphicsFont::taskList_ into picture files. Draw paints the first
 * task in flat colours on blue and notes in captureRect_ where it lies. Update counts frames, asks
 * for a screenshot, waits until its file can be read, then cuts the caption out, converts it and
 * stores it. Draw must have run for a task before its picture is developed. When the list is
 * empty, a dialog says so and the form pops itself.
 */
#include "base/teskel/form/optional/GraphicsFontForm.h"

#include "base/teskel/form/optional/CaptionSketch.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/TeskelUtil.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::form {
namespace {

using host::Files;
using ui::Graphics;
using ui::IApplication;
using ui::Image;
using util::GraphicsFont;
using util::TeskelUtil;

constexpr char16_t TEMP_FILE[] = u"gfont_temp.png";
// The frames before it leave time for a new sketch to reach the screen.
constexpr int32_t kShotFrame = 2;
constexpr float kCorner = 20;  // where the letters begin, across and down

void DrawThick(Graphics& g, const GraphicsFont::Data& look, float dx, float dy, int32_t color) {
    // WideSize 2 paints the text three times, 0, 1 and 2 units to the right; 0 paints it once.
    for (int32_t shift = 0; shift <= look.WideSize; shift++)
        g.DrawString(look.Text, kCorner + dx + shift, kCorner + dy, Graphics::ANCHOR_DEFAULT, color);
}

// An outline one unit wide, which begins `inside` units beside the letters.
void DrawRing(Graphics& g, const GraphicsFont::Data& look, float inside, int32_t color) {
    // With inside 1 the shifts are 1.33, 1.67 and 2 units. The unshifted text is painted too, so
    // what belongs in the middle must be drawn afterwards.
    for (const float third : {1, 2, 3})
        for (const float dx : {-1, 0, 1})
            for (const float dy : {-1, 0, 1})
                DrawThick(g, look, dx * (inside + third / 3), dy * (inside + third / 3), color);
}

void Store(const GraphicsFont::Data& look) {
    const std::string stem =
        Files::DataFolder() +
        (u"/Assets/Resources/Data/" + GraphicsFont::GetFolder() + u"/" + look.File).ToUtf8();
    const std::string hash = std::to_string(look.GetHashCode());
    // Needs image_, which Update sets just before.
    Files::Write(stem + ".png.bytes", TeskelUtil::EncodeToPNG(*look.image_->GetTexture2D()).Span());
    Files::Write(stem + "_hash.txt", host::Bytes(hash.begin(), hash.end()));
}

}  // namespace

const TypeInfo& GraphicsFontForm::Type() {
    static const TypeInfo type = TypeInfo::Class<GraphicsFontForm>(u"velto.teskel.form.GraphicsFontForm");
    return type;
}

bool GraphicsFontForm::Init() {
    OverlayForm::Init();
    // No soft key is offered: the form stays until the list is empty.
    SetSoftLabel(u"", u"");
    return true;
}

bool GraphicsFontForm::Update() {
    OverlayForm::Update();
    auto& tasks = GraphicsFont::taskList_;
    if (tasks.empty()) {
        const auto dialog = New<ui::Dialog>(ui::Dialog::DIALOG_INFO, u"OK");
        dialog->SetText(u"グラフィックフォントを作成しました");
        dialog->Show();
        return Pop();
    }
    const String shot = IApplication::GetDataPath() + u"/" + TEMP_FILE;
    if (++frame_ == kShotFrame) {
        // A picture left from an earlier task must not be read as the new one.
        Files::Delete(shot.ToUtf8());
        TeskelUtil::CaptureScreenshot(shot);
    }
    // The file may appear some frames later. Until then the task stays first in the list and the
    // next Update tries again.
    const Bytes screen = frame_ > kShotFrame ? native::VeltoPlugin::ReadFile(shot) : nullptr;
    if (screen.IsNull()) return true;

    // This reference keeps the task alive once it is erased from the list.
    const Ref<GraphicsFont::Data> look = tasks.front();
    tasks.erase(tasks.begin());
    frame_ = 0;
    Files::Delete(shot.ToUtf8());
    look->image_ = Develop(*Image::Load(screen), *look);
    Store(*look);
    return true;
}

Ref<Image> GraphicsFontForm::Develop(const Image& screen, const GraphicsFont::Data& look) const {
    // Cuts off what would lie beyond the right or lower edge: X 10 and width 300 on a screen 200
    // wide leave 190.
    const int32_t width = std::min(captureRect_.Width, screen.GetWidth() - captureRect_.X);
    const int32_t height = std::min(captureRect_.Height, screen.GetHeight() - captureRect_.Y);
    const Array<host::Color> seen = screen.GetPixels(captureRect_.X, captureRect_.Y, width, height);
    CaptionSketch sketch(width, {seen.begin(), seen.end()});
    sketch.CutToLetters(ToInt(IApplication::GetCurrentApp()->GetScaleRatio() * 5 / 100));
    sketch.Smooth();
    sketch.Convert(look);
    // The size is asked of the sketch after the steps above, not taken from the captured
    // rectangle.
    const auto picture = Image::CreateImage(sketch.Width(), sketch.Height(), Image::Format::ARGB32);
    picture->SetPixels(0, 0, sketch.Width(), sketch.Height(), Array<host::Color>::Of(sketch.Pixels()));
    return picture;
}

void GraphicsFontForm::Draw(Graphics& g) {
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    const type::SizeF view = ViewSize(g);
    g.FillRect(0, 0, view.Width, view.Height, Graphics::BLUE);
    if (GraphicsFont::taskList_.empty()) return;

    const GraphicsFont::Data& look = *GraphicsFont::taskList_.front();
    const auto font = ui::pushed::FontSize(g, look.FontSize);
    const size_t outlines = look.OutlineColors.size();
    // From the outside in, as each layer covers the middle of the one before: black and white
    // rings for two outlines or more, one black ring for a single outline, then the red letters.
    if (outlines >= 2) DrawRing(g, look, 1, Graphics::BLACK);
    if (outlines >= 1) DrawRing(g, look, 0, outlines >= 2 ? Graphics::WHITE : Graphics::BLACK);
    DrawThick(g, look, 0, 0, Graphics::RED);

    // At scale 200, 10 units become 20 pixels. The 0.1 lifts a product that rounding left just
    // below a whole number.
    const auto pixels = [&](float units) { return ToInt(units * g.GetScale() / 100 + 0.1f); };
    const type::RectF& area = g.GetRenderArea();
    // Starts 10 units before the letters and ends 11 after them, which leaves room for outlines of
    // up to 2 units. The text is measured here because the task's font size is still set.
    captureRect_ = {ToInt(area.X) + pixels(kCorner / 2), ToInt(area.Y) + pixels(kCorner / 2),
                    pixels(look.WideSize + g.StringWidth(look.Text) + kCorner + 1),
                    pixels(g.GetFont().GetHeight() + kCorner)};
}

}  // namespace tarnwick::velto::teskel::form
