// Offscreen pictures: their size, when they are painted, and real pixels where only those can tell.
#include "base/teskel/graphics/Offscreen.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "host/loop/Application.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using host::Camera;
using host::DrawCall;
using testing::ElementsAre;
using ui::Graphics;
using ui::Image;

// Runs one frame by hand, with the cameras' late updates before their rendering, so a new layout
// takes effect within the same frame.
void Frame() {
    Camera::LateUpdateAll();
    Camera::RenderAll();
}

class OffscreenTest : public testing::Test {
protected:
    OffscreenTest() { ui::IApplication::SetUiThread(); }
    ~OffscreenTest() override {
        // Offscreens and materials are kept in static lists that outlast a test. Left there, a
        // later Frame() could call painters whose captured locals are gone.
        Offscreen::DisposeAll();
        MaterialManager::Clear();
    }
};

TEST_F(OffscreenTest, FollowsItsLayout) {
    host::RecordingDrawing drawing;
    Offscreen::Layout layout{20, 10};
    // The last argument is the density: 20 by 10 at density 2 needs 40 by 20 pixels, and both
    // sides are rounded up to a power of two, 64 by 32. The layout is captured by reference, so
    // the assignment below reaches the target with the next frame.
    const Ref<Offscreen> target = Offscreen::CreateOffscreen(
        nullptr, nullptr, [&] { return layout; }, 0, 2);
    EXPECT_EQ(target->GetWidth(), 64);
    EXPECT_EQ(target->GetHeight(), 32) << "never less";
    layout = {300, 200};
    // 300 by 200 needs 600 by 400 pixels and so 1024 by 512, which takes a new image. The old one
    // must be disposed even though it is still referred to here. The standard width leaves out the
    // density: 1024 / 2 = 512.
    const Ref<Image> before = target->GetImage();
    Frame();
    EXPECT_EQ(target->GetWidth(), 1024);
    EXPECT_EQ(target->GetHeight(), 512);
    EXPECT_EQ(target->GetImage()->standardWidth_, 512);
    EXPECT_TRUE(before->IsDisposed());
    target->RenderMultiStatics(1, [](Graphics& g, Offscreen&, int32_t) {
        EXPECT_EQ(g.GetRenderRect(), type::RectF(0, 0, 1024, 512)) << "old layers know the new size";
        return true;
    });

    // 700 by 300 rounds up to the 1024 by 512 that is there, so nothing changes and the answer is
    // false. The same size with another format and filter makes it true.
    EXPECT_FALSE(target->Resize(700, 300, Image::Format::Default, Image::Filter::Bilinear, false));
    EXPECT_TRUE(target->Resize(700, 300, Image::Format::RGB565, Image::Filter::Point, false));
    EXPECT_EQ(Offscreen::AdjustDensity(5000, 300, 4), 1);
    EXPECT_EQ(Offscreen::AdjustDensity(1200, 500, 4), 4);
    // 1200 at density 2 would take 2400 pixels, more than 2048, so the density falls to 1.
    drawing.largestTarget = 2048;
    EXPECT_EQ(Offscreen::AdjustDensity(1200, 500, 2), 1) << "the device can't draw more";

    target->Dispose();
    EXPECT_FALSE(target->Resize(10, 10, Image::Format::Default, Image::Filter::Default, true));
    EXPECT_NO_THROW(target->Render());
}

TEST_F(OffscreenTest, KeepsItsPictureWhileNothingIsNew) {
    host::RecordingDrawing drawing;
    int32_t statics = 0, dynamics = 0;
    bool isNew = true;
    // The first painter is the dynamic layer, asked in each frame, the second the static one,
    // whose drawing is kept and replayed. A painter's result tells whether it has anything new.
    const Ref<Offscreen> target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            dynamics++;
            if (isNew) g.FillRect(0, 0, 10, 10);
            return isNew;
        },
        [&](Graphics& g, Offscreen&) {
            statics++;
            g.FillRect(0, 0, 20, 20);
            return true;
        },
        [] {
            return Offscreen::Layout{64, 64};
        },
        0, 1);
    Frame();
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Mesh).size(), 2U);
    const std::vector<DrawCall> meshes = drawing.Of(DrawCall::Kind::Mesh);
    // Vertices of the dynamic layer are already flipped, so its top edge lies at y = 64. The
    // static mesh keeps y = 0 and gets the 64 from its matrix, where element 13 is the shift in y;
    // so it can move without new vertices.
    EXPECT_EQ(meshes[0].vertices[0].y, 64) << "the dynamic layer first, from the bottom";
    EXPECT_EQ(meshes[1].vertices[0].y, 0);
    EXPECT_EQ(meshes[1].matrix.values[13], 64) << "static ones are moved there";

    isNew = false;
    // Empties the recording, so what follows counts from here. With nothing new from the dynamic
    // layer, not even the static mesh is drawn again.
    drawing.Take();
    Frame();
    EXPECT_TRUE(drawing.Of(DrawCall::Kind::Mesh).empty());
    isNew = true;
    target->SetStaticsTransform(-5, -7, 0, 1, 1);
    Frame();
    // The y axis of the target points up, so moving the layer by -7 gives 64 + 7 = 71.
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Mesh).at(1).matrix.values[13], 71);
    EXPECT_EQ(statics, 1) << "moved, not painted again";
    EXPECT_EQ(dynamics, 3);
}

TEST_F(OffscreenTest, ALayerThatHasBecomeEmptyForgetsItsPictures) {
    const host::RecordingDrawing drawing;
    Ref<Image> shown = Image::CreateImage(8, 8);
    int32_t painted = 0;
    const Ref<Offscreen> target = Offscreen::CreateOffscreen(
        nullptr,
        [&](Graphics& g, Offscreen&) {
            painted++;
            if (shown) g.DrawImage(shown, 0, 0);
            return true;
        },
        [] {
            return Offscreen::Layout{64, 64};
        },
        0, 1);
    Frame();
    // The layer is painted again without the picture before that one is disposed. If it still held
    // on to it, the ten frames below could each paint it anew and bring the count from 2 to 12.
    const Ref<Image> gone = std::exchange(shown, nullptr);
    target->RenderStatics();
    gone->Dispose();
    for (int32_t frame = 0; frame < 10; frame++)
        Frame();
    EXPECT_LE(painted, 3);
    EXPECT_FALSE(target->IsEmpty());
}

TEST_F(OffscreenTest, SurvivesErrorsOfItsPainters) {
    const host::RecordingDrawing drawing;
    Graphics outer;
    Graphics::SetCurrent(&outer);
    Ref<Offscreen> target = Offscreen::CreateOffscreen(
        [&](Graphics&, Offscreen& self) -> bool {
            // The painter destroys its target and then fails. The exception must end inside
            // Frame(), and the graphics that was current before must be current again.
            self.Dispose();
            throw IOException(u"no picture");
        },
        nullptr,
        [] {
            return Offscreen::Layout{64, 64};
        },
        0, 1);
    Frame();
    EXPECT_FALSE(Offscreen::IsRendering());
    EXPECT_FALSE(target->GetImage());
    EXPECT_EQ(Graphics::GetCurrent(), &outer) << "an open paint goes on";
    Frame();
}

TEST_F(OffscreenTest, APaintThatIsOpenKeepsItsWayOfWriting) {
    const host::RecordingDrawing drawing;
    common::cfg::Config::LANGUAGE = util::Language::ENGLISH;
    const Ref<Offscreen> target = Offscreen::CreateOffscreen(
        [](Graphics&, Offscreen&) {
            EXPECT_TRUE(ui::Font().IsNeedLocalizeScale()) << "its own begins anew";
            return true;
        },
        nullptr,
        [] {
            return Offscreen::Layout{64, 64};
        },
        0, 1);
    // Both settings are static and would leak into the painter. Inside, a new Font() must have the
    // localized scale again; afterwards the values set here must be back.
    ui::Font::PushLocalizeSetting(false);
    ui::TextLayout::SetPictographVisible(false);
    target->Render();
    EXPECT_FALSE(ui::Font().IsNeedLocalizeScale());
    EXPECT_FALSE(ui::TextLayout::IsPictographVisible());
    ui::Font::PopLocalizeSetting();
    ui::TextLayout::SetPictographVisible(true);
    common::cfg::Config::LANGUAGE = -1;
}

TEST_F(OffscreenTest, PaintsIntoImages) {
    const std::unique_ptr<host::Display> display = host::Display::OpenHeadless(64, 64);
    const Ref<Image> image = Image::CreateImage(20, 10, Image::Format::ARGB32);
    Offscreen::Render(image, [](Graphics& g, Offscreen& self) {
        self.Clear(0, 0, 0, 0);
        g.FillRect(2, 1, 3, 4, Graphics::RED);
        g.FillRect(3, 1, 1, 1, Graphics::BLUE);
        g.SetClipEnable(true);
        // The clip spans x 10 to 14 and y 0 to 4: (10, 4) is inside, (10, 5) and (15, 0) are just
        // outside.
        g.SetClip(10, 0, 5, 5);
        g.FillRect(0, 0, 20, 10, Graphics::LIME);
        return true;
    });
    EXPECT_EQ(image->GetARGBPixel(2, 1), Graphics::RED);
    EXPECT_EQ(image->GetARGBPixel(3, 1), Graphics::BLUE) << "later ones lie on top";
    EXPECT_EQ(image->GetARGBPixel(5, 1), 0);
    EXPECT_EQ(image->GetARGBPixel(10, 4), Graphics::LIME);
    EXPECT_EQ(image->GetARGBPixel(10, 5), 0) << "outside of the clip";
    EXPECT_EQ(image->GetARGBPixel(15, 0), 0);

    image->SetAlphaType(Image::ALPHATYPE_OPAQUE);
    // The painter draws nothing, and (10, 4) was lime before. Reading 0 shows that the old pixels
    // are gone and that the image no longer counts as opaque.
    Offscreen::Render(image, [](Graphics&, Offscreen&) { return true; });
    EXPECT_EQ(image->GetARGBPixel(10, 4), 0) << "a picture that was solid need not stay so";
}

// '#' where the picture is red.
std::vector<std::string> RowsOf(const Image& image) {
    std::vector<std::string> rows;
    for (int32_t y = 0; y < image.GetHeight(); y++) {
        std::string& row = rows.emplace_back();
        for (int32_t x = 0; x < image.GetWidth(); x++)
            row += image.GetARGBPixel(x, y) == Graphics::RED ? '#' : '.';
    }
    return rows;
}

TEST_F(OffscreenTest, ClipsToFigures) {
    const std::unique_ptr<host::Display> display = host::Display::OpenHeadless(64, 64);
    const Ref<Image> image = Image::CreateImage(8, 4, Image::Format::ARGB32);
    const auto paint = [&](bool clear, bool clip) {
        Offscreen::Render(image, [=](Graphics& g, Offscreen& self) {
            self.Clear(0, 0, 0, 0);
            g.SetClipEnable(true);
            g.SetClip(1, 0, 6, 4);
            // What is drawn between begin and end makes the figure, x 3 to 4 and y 1 to 2. With
            // mode true the red stays inside of it, with false outside. The ordinary clip, x 1 to
            // 6, applies as well, and is the one left for row 3.
            g.SetFigureClipBegin(clear);
            g.SetFigureClipMode(clip);
            g.FillRect(3, 1, 2, 2);
            g.SetFigureClipEnd();
            g.FillRect(0, 0, 8, 3, Graphics::RED);
            g.ClearFigureClip();
            g.FillRect(0, 3, 8, 1, Graphics::RED);
            return true;
        });
        return RowsOf(*image);
    };
    EXPECT_THAT(paint(true, true), ElementsAre("........", "...##...", "...##...", ".######."));
    EXPECT_THAT(paint(false, false), ElementsAre(".######.", ".##..##.", ".##..##.", ".######."));
}

TEST_F(OffscreenTest, APainterMayDoAnythingToItsTarget) {
    host::RecordingDrawing drawing;
    Ref<Offscreen> target;
    // Each deed runs in the middle of a paint, once from the dynamic and once from the static
    // layer, and the painter then goes on drawing. The last one also drops the reference held
    // here, so the painting code must keep the target alive by itself. The test passes if nothing
    // crashes or throws.
    const std::function<void()> deeds[] = {
        [&] { target->Dispose(); },
        [&] { target->Resize(300, 300, Image::Format::Default, Image::Filter::Default, false); },
        [&] { std::exchange(target, nullptr)->Dispose(); },
    };
    for (const auto& deed : deeds) {
        const auto painter = [&](Graphics& g, Offscreen&) {
            deed();
            g.FillRect(0, 0, 4, 4, Graphics::RED);
            return true;
        };
        const auto layout = [] { return Offscreen::Layout{64, 64}; };
        target = Offscreen::CreateOffscreen(painter, nullptr, layout, 0, 1);
        Frame();
        target = Offscreen::CreateOffscreen(nullptr, painter, layout, 0, 1);
        target->RenderStatics();
    }
    const Ref<Image> gone = Image::CreateImage(8, 8, Image::Format::ARGB32);
    gone->Dispose();
    EXPECT_THROW(Offscreen::Render(gone, nullptr), NullReferenceException);
}

TEST_F(OffscreenTest, OnlyWhatIsShownIsPainted) {
    const auto display = host::Display::OpenHeadless(64, 64);
    const auto painter = [](Graphics& g, Offscreen& self) {
        self.Clear(Graphics::BLUE);
        g.FillRect(0, 5, 128, 128, Graphics::RED);
        return true;
    };
    const auto layout = [] {
        return Offscreen::Layout{.width = 128, .height = 128, .shownWidth = 20, .shownHeight = 30};
    };
    const Ref<Offscreen> target = Offscreen::CreateOffscreen(painter, nullptr, layout, 0, 1);
    Frame();
    const auto pixel = [&](int32_t x, int32_t y) {
        host::Texture one(1, 1);
        // Rows of a render target count from the bottom, hence 127 - y for a height of 128.
        const auto& texture = static_cast<const host::RenderTarget&>(*target->GetImage()->GetImage());
        host::Drawing::Current().ReadTarget(texture, x, 127 - y, 1, 1, one);
        return one.ReadBlock(0, 0, 1, 1)[0];
    };
    // (19, 0) and (19, 29) are the right corners of the shown 20 by 30. The other two lie outside
    // and stay 0, although the painter clears and fills far beyond.
    EXPECT_THAT((std::array{pixel(19, 0), pixel(19, 29), pixel(100, 0), pixel(0, 100)}),
                ElementsAre(Graphics::BLUE, Graphics::RED, 0, 0));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::graphics
