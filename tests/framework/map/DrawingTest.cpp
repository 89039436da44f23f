// The map's lists, and the pixels of its models: who hides whom, and in which light.
#include <cmath>
#include <optional>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "framework/ui/Debug.h"
#include "host/loop/Application.h"
#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::ChipObject;
using data::ModelFlags;
using teskel::graphics::Offscreen;
using teskel::type::Color;
using teskel::ui::Image;
using teskel::ui::Seb;
using teskel::ui::Sprite;
using testing::ElementsAre;

// ---- The lists

class ListingMap : public TestMap {
public:
    // Of one chip, each as "model.frame ground-floor tenths of depth".
    std::vector<std::string> Entries(bool statics, int32_t xi, int32_t yi) {
        // Both passes go over the whole map; the overridden callbacks keep only the entries of
        // this chip.
        watched_ = &GetMapchip(xi, yi);
        // The picture only serves to get a Graphics. The callbacks write text and do not paint, so
        // its size does not matter.
        Graphics g(Image::CreateImage(8, 8));
        statics ? OnStaticRender(g) : OnDynamicRender(g);
        // Each chip shifts the depth for its levels, and the pass must take the shift back for
        // whatever is drawn next.
        EXPECT_EQ(g.GetDepthOffset(), 0);
        return std::exchange(entries_, {});
    }

    bool fails = false;
    int32_t passesEnded = 0;

private:
    void OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame, int32_t ground,
                               int32_t floor, VfBuilding*) override {
        // Comes before the question for the watched chip, so the first model reached already
        // breaks the pass.
        if (fails) throw InvalidOperationException();
        if (&chip != watched_) return;
        // "Floor.3 2-10 -1" is the model Floor in frame 3, from ground 2 to floor 10, at a depth
        // offset of -0.1. Rounding is needed because a tenth has no exact binary form.
        entries_.push_back(model.Record().name_.ToUtf8() + "." + std::to_string(frame) + " " +
                           std::to_string(ground) + "-" + std::to_string(floor) + " " +
                           std::to_string(std::lround(g.GetDepthOffset() * 10)));
    }
    void OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                int32_t ground, int32_t floor, VfBuilding* building) override {
        OnStaticRenderMapChip(g, chip, model, frame, ground, floor, building);
    }
    void OnPostStaticRender(Graphics&) override { passesEnded++; }

    const VfMapChip* watched_ = nullptr;
    std::vector<std::string> entries_;
};

class ChipListsTest : public MapFixture {
protected:
    // MakeMap fills the given listing_, so map_ and listing_ stand for the same map: what the
    // helpers build on map_ appears in the lists.
    ChipListsTest() { map_ = folder_.MakeMap({8, 8, {{kGrass, 0}}}, listing_); }

    const std::unique_ptr<host::Display> display_ = host::Display::OpenHeadless(8, 8);
    const Ref<ListingMap> listing_ = New<ListingMap>();
};

TEST_F(ChipListsTest, AChipShowsItsLevelsFromTheTopDownToTheFirstSolidOne) {
    Model(kGrass).SetFlag(ModelFlags::NonDynamics, true);
    Model(kBench).SetFlag(ModelFlags::NonStatics, true);
    map_->BuildAtOnce(kFloor, 1, 1, 3);
    EXPECT_THAT(listing_->Entries(true, 1, 1), ElementsAre("Floor.3 2-10 -1", "Grass.0 0-2 -2"));

    // The bench is left out of the static pass but still takes the first step of depth, so floor
    // and grass each move back by a tenth. The dynamic pass shows the bench at -1 and the floor at
    // -2, which fits the static list.
    Raise(kBench, 1, 1);
    EXPECT_THAT(listing_->Entries(true, 1, 1), ElementsAre("Floor.3 2-10 -2", "Grass.0 0-2 -3"));
    Chip(1, 1).Building()->SetFrame(5, false);
    EXPECT_THAT(listing_->Entries(false, 1, 1), ElementsAre("Bench.5 10-10 -1", "Floor.3 2-10 -2"));
}

TEST_F(ChipListsTest, ABuildingSiteIsPaintedInEachFrameAndMayShowItsGround) {
    // The last argument leaves the shop unfinished. It is then listed only in the dynamic pass and
    // only at its anchor (5, 5); the other chip looked at, (4, 5), stays empty.
    const auto shop = Raise(kShop, 5, 5, 0, false);
    EXPECT_THAT(listing_->Entries(true, 5, 5), ElementsAre());
    EXPECT_THAT(listing_->Entries(false, 5, 5), ElementsAre("Shop.0 0-3 -1"));
    EXPECT_THAT(listing_->Entries(false, 4, 5), ElementsAre());

    Model(kShop).SetFlag(ModelFlags::ShowConstructGround, true);
    // The flag is set on the model without the map learning of it, so the lists must be dropped to
    // be built anew. Completing the work below needs no such call.
    map_->ClearRenderChips();
    EXPECT_THAT(listing_->Entries(true, 4, 5), ElementsAre("Grass.0 1-3 -1"));

    shop->CompleteWorking();
    EXPECT_THAT(listing_->Entries(true, 5, 5), ElementsAre("Shop.0 0-3 -1"));
    EXPECT_THAT(listing_->Entries(true, 4, 5), ElementsAre());
}

TEST_F(ChipListsTest, APassThatFailsIsStillEnded) {
    listing_->fails = true;
    EXPECT_THROW(listing_->Entries(true, 0, 0), InvalidOperationException);
    // The end of the pass is reported although the exception has left it.
    EXPECT_EQ(listing_->passesEnded, 1);
}

// ---- Pixels

// Its models are plain white. The shop is a rectangle over all its cells and 60 above them; so are its two
// objects, in red and in green.
class ModelPixels : public testing::Test {
protected:
    using enum TestFolder::Id;
    static constexpr int32_t kWhite = Graphics::WHITE, kNothing = Graphics::BLACK, kAgent = Graphics::BLUE;
    static constexpr int32_t kRedFrame = 2, kGreenFrame = 7, kTall = 9;
    // The part of the map that the picture covers, in map coordinates. Paint moves the origin by
    // it and PixelAt subtracts it again, so the tests can use map positions, negative ones
    // included.
    static constexpr Rect kSeen{-250, -60, 512, 400};

    void Open(DepthModes mode) {
        // The map was made from the old folder, so it is let go before emplace destroys that
        // folder.
        map_ = nullptr;
        folder_.emplace(assets_.Path(),
                        data::MapSetting::Entry{.DepthMode = mode, .ChipSize{60, 30}, .IgnoreDepth = -999});
        const auto pictures = TestFolder::Model(kShop).GetResource();
        // The order here is the TexId that SetOf chooses: 0 is white, 1 red and 2 green.
        pictures->img = Seb::Images::Of({Plain(kWhite), Plain(Graphics::RED), Plain(Graphics::LIME)});
        // The first shape covers one cell of 60 by 30. The second fits the shop, whose two sides
        // add up to five cells: 5 * 30 = 150 wide, and 5 * 15 = 75 high plus the 60 above makes
        // 135.
        pictures->seb = Array<Ref<Seb>>::Of(
            {SetOf({.W = 60, .H = 30}), SetOf({.X = -60, .Y = -105, .W = 150, .H = 135})});
        for (const Ref<Seb>& seb : pictures->seb)
            seb->SetResource(pictures);
        // Selects the second shape, the large one, for the shop. This happens before the map is
        // made.
        TestFolder::Model(kShop).seb_ = 1;
        map_ = folder_->MakeMap(10, 10);
    }

    // Clears the picture each time, so PixelAt sees only the latest call.
    void Paint(const std::function<void(Graphics&)>& paint) {
        Offscreen::Render(picture_, [&](Graphics& g, Offscreen& target) {
            target.Clear(kNothing);
            g.SetOrigin(-kSeen.X, -kSeen.Y);
            paint(g);
            return true;
        });
    }
    Color PixelAt(const Point& at) const { return picture_->GetARGBPixel(at.X - kSeen.X, at.Y - kSeen.Y); }

    // Whether somebody who stands in this cell can be seen. His head is where the shop's picture is.
    bool IsSeen(const Location& cell, const std::function<void(Graphics&)>& paintShop) {
        const Point feet = map_->GetCellCenter(cell), head = feet - Point(0, 20);
        Paint([&](Graphics& g) {
            // The depth comes from the feet, not from the head that is painted. The shop is
            // painted after him, so by order alone it would always cover him; only the depth can
            // keep him visible.
            g.SetDepth(map_->GetDepthPosition(feet));
            g.FillRect(head.X - 8, head.Y - 2, 16, 4, kAgent);
            paintShop(g);
        });
        // Looks on both sides of the middle, so a model that covers only half of him counts as
        // hiding him.
        return PixelAt(head - Point(4, 0)) == kAgent && PixelAt(head + Point(4, 0)) == kAgent;
    }

    const std::unique_ptr<host::Display> display_ = host::Display::OpenHeadless(8, 8);
    const TemporaryFolder assets_;
    std::optional<TestFolder> folder_;
    Ref<TestMap> map_;

private:
    static Ref<Image> Plain(int32_t color) {
        constexpr int32_t kSide = 256;
        const Ref<Image> image = Image::CreateImage(kSide, kSide);
        image->SetNativePixels(0, 0, kSide, kSide, std::vector(kSide * kSide, color));
        image->Apply();
        return image;
    }
    static Ref<Seb> SetOf(const Sprite& shape) {
        teskel::ui::SebWriter set(TestFolder::kFrames);
        set.BeginLayer();
        for (int32_t frame = 0; frame < TestFolder::kFrames; frame++) {
            // The tall frame has the same shape in each set: one cell wide and reaching 20 above
            // the cell, which gives the shading test a wall to look at.
            Sprite sprite = frame == kTall ? Sprite{.Y = -20, .W = 60, .H = 50} : shape;
            sprite.FrameNo = frame;
            sprite.TexId = frame == kRedFrame ? 1 : frame == kGreenFrame ? 2 : 0;
            set.Add(sprite);
        }
        return New<Seb>(set.ToByteArray());
    }

    const Ref<Image> picture_ = Image::CreateImage(kSeen.Width, kSeen.Height);
};

TEST_F(ModelPixels, ALargeModelHidesWhoIsBehindItAndNobodyElse) {
    for (const DepthModes mode : {DepthModes::Plain, DepthModes::Delux}) {
        // The mirrored frame swaps the footprint's sides, so the cells are taken from the building
        // and not written down.
        for (const int32_t frame : {0, Seb::FLIP_FRAME}) {
            Open(mode);
            const VfMapChip& anchor = map_->BuildAtOnce(kShop, 5, 5, frame);
            const Rect cells = anchor.Building()->GetFootprint();
            const auto paint = [&](Graphics& g) { anchor.Core()->Render(g, anchor, 0, frame, {}, false); };
            // The footprint and a border of one cell around it. Cells inside the footprint are
            // expected to be seen, as are those before it.
            for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
                // Right and Bottom are the first cells beyond the footprint. A corner such as x ==
                // Right with y < Y lies on both sides and counts as before, which is why isBehind
                // excludes it.
                const bool isBefore = x == cells.Right() || y == cells.Bottom();
                const bool isBehind = !isBefore && (x < cells.X || y < cells.Y);
                EXPECT_EQ(IsSeen({x, y}, paint), !isBehind)
                    << x << "," << y << " in frame " << frame << ", mode " << static_cast<int32_t>(mode);
            }
        }
    }
}

TEST_F(ModelPixels, ObjectsLieBehindOrBeforeTheirModelAndInFrontTheyHideWhoIsInside) {
    Open(DepthModes::Delux);
    VfMapChip& anchor = map_->BuildAtOnce(kShop, 5, 5, 0);
    VfBuilding& shop = *anchor.Building();
    ChipObject& red = *shop.Objects()[0];
    // The second object has the same shape in green and would cover the red one.
    shop.Objects()[1]->Show = false;
    // The objects are painted first, so whether one ends up over the model depends on the depth of
    // its layer and not on the order of painting.
    const auto paint = [&](Graphics& g) {
        shop.RenderObjects(g, 0, 0);
        anchor.Core()->Render(g, anchor, 0, 0, {}, false);
    };
    const struct {
        ChipObject::Layers layer;
        int32_t color;
        bool seenInside;
    } cases[] = {{ChipObject::Layers::Back, kWhite, true},
                 {ChipObject::Layers::Normal, Graphics::RED, true},
                 {ChipObject::Layers::Front, Graphics::RED, false}};
    for (const auto& c : cases) {
        red.Layer = c.layer;
        EXPECT_EQ(IsSeen({4, 5}, paint), c.seenInside);
        EXPECT_TRUE(IsSeen({4, 6}, paint));
        EXPECT_EQ(PixelAt(shop.GetCenter()), Color(c.color));
    }

    red.Alpha = 128;
    Paint(paint);
    // Red at 128 of 255 over the white model leaves 255 * 127 / 255 = 127 of its green. The
    // tolerance allows for rounding.
    EXPECT_NEAR(PixelAt(shop.GetCenter()).G(), 127, 2);
    // The switch is static, so it must be off again after the objects have been painted.
    EXPECT_FALSE(data::ModelCore::RenderObject);
}

TEST_F(ModelPixels, GroundUnderALargeModelStaysBelowItInBothHalves) {
    Open(DepthModes::Delux);
    const VfMapChip& anchor = map_->BuildAtOnce(kShop, 5, 5, 0);
    for (const ShadeStyles style : {ShadeStyles::None, ShadeStyles::Point}) {
        Paint([&](Graphics& g) {
            anchor.Core()->Render(g, anchor, 0, 0, {}, false);
            // The ground is painted after the model, in green and a little further back. Any green
            // that shows means its depth was not kept below the model's.
            g.SetDepthOffset(-0.2f);
            for (const VfMapChip* chip : anchor.Building()->Mapchips())
                TestFolder::Model(kGrass).Render(g, *chip, 0, kGreenFrame, style, 0, {}, false);
        });
        for (const VfMapChip* chip : anchor.Building()->Mapchips()) {
            // One point on each side of the centre, since either half of a cell could fail alone.
            for (const int32_t side : {-10, 10})
                EXPECT_EQ(PixelAt(chip->GetCenter() + Point(side, 0)), Color(kWhite));
        }
    }
}

TEST_F(ModelPixels, EachStyleTakesItsLightFromTheChip) {
    Open(DepthModes::Delux);
    VfMapChip& chip = map_->GetMapchip(3, 3);
    chip.SetSurfaceColor({10, 20, 30});
    chip.SetPointColor(Graphics::RED);
    // The neighbours' colours light the corners they share with this chip: (4, 3) the right one
    // and (3, 4) the left one, while the chip's own red is at the top.
    map_->GetMapchip(4, 3).SetPointColor(Graphics::LIME);
    map_->GetMapchip(3, 4).SetPointColor(Graphics::BLUE);
    const auto shade = [&](ShadeStyles style, const Point& at) {
        Paint([&](Graphics& g) { chip.Core()->DrawShading(g, chip, 0, kTall, style, Color(5, 5, 5)); });
        const Color color = PixelAt(Point(chip.X(), chip.Y()) + at);
        // Light between the corners is blended, so a channel is rounded to full or nothing: the
        // integer division turns 200 to 255 into 255 and less into 0. Surface is compared exactly,
        // since it is a plain sum: 10, 20, 30 plus 5 each gives 15, 25, 35.
        return style == ShadeStyles::Surface
                   ? color
                   : Color(color.R() / 200 * 255, color.G() / 200 * 255, color.B() / 200 * 255);
    };
    const struct {
        ShadeStyles style;
        Point at;
        Color color;
    } cases[] = {
        {ShadeStyles::None, {2, -18}, kWhite},           {ShadeStyles::Surface, {2, -18}, {15, 25, 35}},
        {ShadeStyles::Point, {30, 1}, Graphics::RED},    {ShadeStyles::Point, {56, 14}, Graphics::LIME},
        {ShadeStyles::Point, {3, 14}, Graphics::BLUE},   {ShadeStyles::Point, {2, -18}, kNothing},
        {ShadeStyles::Point2, {2, -18}, Graphics::BLUE}, {ShadeStyles::Point2, {57, 8}, Graphics::LIME},
    };
    for (const auto& c : cases)
        EXPECT_EQ(shade(c.style, c.at), c.color) << c.at.ToString().ToUtf8();
}

TEST_F(ModelPixels, AnAnchorPlacesTheFootprintAlsoMirroredAndScaled) {
    Open(DepthModes::Delux);
    for (const int32_t frame : {0, Seb::FLIP_FRAME}) {
        for (const int32_t times : {1, 2}) {
            Paint([&](Graphics& g) {
                if (times > 1) g.PushMatrix(teskel::ui::Matrix::Scale(2, 2, 0, 0));
                TestFolder::Model(kShop).Draw(g, 0, 300, 0, frame, *map_,
                                              Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM, nullptr,
                                              true);
                // Draw must leave the caller's matrix as it found it, pushed or not.
                EXPECT_EQ(g.CheckLocalMatrix(), times > 1);
            });
            // Half of the shop's width of 150. The anchor stays at (0, 300) when scaled, so the
            // edges lie at 75 or 150 to either side, and the points are taken 2 inside and 2
            // outside of them.
            const int32_t half = 75 * times;
            EXPECT_EQ(PixelAt({2 - half, 298}), Color(Graphics::LIME)) << "the last object lies on top";
            EXPECT_EQ(PixelAt({half - 2, 298}), Color(Graphics::LIME));
            for (const Point outside : {Point(-2 - half, 298), Point(half + 2, 298), Point(0, 302)})
                EXPECT_EQ(PixelAt(outside), Color(kNothing));
        }
    }
}

TEST_F(ModelPixels, AGroundLiesUnderEachCellAndLiftsTheModel) {
    Open(DepthModes::Delux);
    data::ModelCore &counter = TestFolder::Model(kCounter), &floor = TestFolder::Model(kFloor);
    // Green tells the ground apart from the white counter.
    floor.frame_ = kGreenFrame;
    for (const int32_t frame : {0, Seb::FLIP_FRAME}) {
        Paint([&](Graphics& g) {
            counter.Draw(g, 0, 100, 0, frame, *map_, 0, RefTo(&floor), false);
            g.PushMatrix(teskel::ui::Matrix::Scale(2, 2, 0, 0));
            EXPECT_EQ(counter.GetDrawPosition(g, 0, 100, 0, frame, *map_, Graphics::ANCHOR_BOTTOM),
                      Point(0, 40));
        });
        // The lifted counter ends between y 120 and 124, and below that the ground shows. The
        // second cell lies to the left at x -20, or to the right at x 80 when mirrored, and has
        // ground of its own.
        EXPECT_EQ(PixelAt({30, 120}), Color(kWhite));
        EXPECT_EQ(PixelAt({30, 124}), Color(Graphics::LIME));
        EXPECT_EQ(PixelAt({frame == 0 ? -20 : 80, 100}), Color(Graphics::LIME));
    }
}

TEST_F(ModelPixels, DoorsAreShownOnlyToDevelopers) {
    Open(DepthModes::Delux);
    map_->AddDoor(nullptr, {0, 100}, {40, 100}, 10, nullptr);
    // The switch is static; this turns it off even when a check or an exception ends the test
    // early.
    const Finally hide([] { ui::Debug::Door = false; });
    for (const bool shown : {false, true}) {
        ui::Debug::Door = shown;
        Paint([&](Graphics& g) { map_->OnDynamicRender(g); });
        // The point lies near the middle of the door's line from (0, 100) to (40, 100). Its colour
        // does not matter, only that something was painted over the background.
        EXPECT_EQ(PixelAt({20, 104}) != kNothing, shown);
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
