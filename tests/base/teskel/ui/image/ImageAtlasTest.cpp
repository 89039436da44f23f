/*
 * Puts images into shared atlas textures and takes them out again, checking where they land and
 * that their pixels survive. The tests work on the one ImageAtlasManager and on images that the
 * fixture makes and keeps. SetImageAtlasId moves an image in, or out with -1; atlases can also be
 * filled in batches, compacted, or saved as a picture with a hint and loaded from these. At the
 * end the fixture disposes the atlases, lets go of the images and compares the number of living
 * objects.
 */
#include "base/teskel/ui/image/ImageAtlasManager.h"

#include <gmock/gmock.h>

#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using Result = Image::Result;

constexpr int32_t kAtlasRed = static_cast<int32_t>(0xFFFF0000);

class ImageAtlasTest : public testing::Test {
protected:
    ImageAtlasTest() { IApplication::SetUiThread(); }
    ~ImageAtlasTest() override {
        // The manager outlives the fixture, so its atlases have to go here. The member before was
        // counted ahead of the other members, so an object that stays alive shows up as a
        // difference.
        atlases.Dispose();
        images.clear();
        EXPECT_EQ(Object::Living(), before);
    }

    // Filled with its colour.
    Ref<Image> Make(int32_t width, int32_t height, int32_t argb = kAtlasRed, const String& name = u"a.png") {
        const Ref<Image> image = Image::CreateImage(width, height, Image::Format::ARGB32);
        image->Clear(argb);
        image->SetName(name);
        images.push_back(image);
        return image;
    }
    // (-1, -1) stands for an image that has no region in an atlas.
    static std::pair<int32_t, int32_t> Place(const Ref<Image>& image) {
        const AtlasRegion* region = image->GetAtlasRegion();
        return region ? std::pair(region->X, region->Y) : std::pair(-1, -1);
    }

    const int64_t before = Object::Living();
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    std::vector<Ref<Image>> images;
};

TEST_F(ImageAtlasTest, ImagesLieSideBySideAndThenInTheNextRow) {
    const Ref<Image> first = Make(100, 100), second = Make(400, 100, 0x80123456), third = Make(100, 100);
    for (const Ref<Image>& image : images)
        EXPECT_EQ(image->SetImageAtlasId(0), Result::Success);
    EXPECT_EQ(Place(first), std::pair(0, 0));
    // Neighbours are one pixel apart, so a width of 100 puts the next at 101. That one ends at
    // 501, too far right for another 100, and the third starts a new row below the height of 100
    // plus the gap.
    EXPECT_EQ(Place(second), std::pair(101, 0));
    EXPECT_EQ(Place(third), std::pair(0, 101));
    // In the atlas an image gives up its own texture; reads are answered from its region.
    EXPECT_EQ(second->GetImage(), nullptr);
    EXPECT_EQ(second->GetARGBPixel(399, 99), 0x80123456);
    EXPECT_EQ(second->GetAlphaType(), Image::ALPHATYPE_TRANSPARENT);
    second->SetPixel(0, 0, host::kWhite);  // reaches only textures of its own
    EXPECT_EQ(second->GetARGBPixel(0, 0), 0x80123456);
    EXPECT_THROW(second->Resize(50), InvalidOperationException);
}

TEST_F(ImageAtlasTest, FreedPlacesAreClearedAndUsedAgainWhereTheyFitWell) {
    const Ref<Image> gone = Make(50, 40), other = Make(50, 40);
    gone->SetImageAtlasId(0);
    other->SetImageAtlasId(0);
    gone->Dispose();
    EXPECT_EQ(atlases.GetAtlas(0)->GetImage()->GetARGBPixel(10, 10), 0);
    // The hole left by gone is 50 by 40. poor would fit but waste 3 columns and 2 rows, and goes
    // to the end of the row at 2 * 51 = 102; good has the full height and takes the hole.
    const Ref<Image> poor = Make(47, 38), good = Make(20, 40);
    poor->SetImageAtlasId(0);
    good->SetImageAtlasId(0);
    EXPECT_EQ(Place(poor), std::pair(102, 0));
    EXPECT_EQ(Place(good), std::pair(0, 0));
    const ImageAtlas::AtlasInfo info = atlases.GetAtlas(0)->GetAtlasInfo();
    EXPECT_EQ(info.atlasImages, 3);
    EXPECT_EQ(info.fragmentPixels, 0);

    // -1 takes the image out, which has to bring its pixels along.
    other->SetImageAtlasId(-1);
    EXPECT_EQ(other->GetARGBPixel(49, 39), kAtlasRed);
    // Closes the gaps: good is 20 wide, so poor moves from 102 to 21, and its pixels must move
    // with it.
    atlases.Compaction(-1);
    EXPECT_EQ(Place(good), std::pair(0, 0));
    EXPECT_EQ(Place(poor), std::pair(21, 0));
    EXPECT_EQ(poor->GetARGBPixel(46, 37), kAtlasRed);
}

TEST_F(ImageAtlasTest, ABatchGoesOnInTheNextAtlasAndLeavesTheRestAlone) {
    for (int32_t i = 0; i < 3; i++)
        Make(60, 60);
    const Ref<Image> tooLarge = Make(70, 20);
    // An atlas of 64 holds one picture of 60, as 60 + 1 + 60 is too wide. The first two images
    // fill atlases 0 and 1, nothing is left for the third, and 70 exceeds the side.
    atlases.ImageToAtlas(0, 2, 64, images, nullptr);
    EXPECT_EQ(images[0]->ImageAtlasId(), 0);
    EXPECT_EQ(images[1]->ImageAtlasId(), 1);
    EXPECT_EQ(Place(images[1]), std::pair(0, 0));
    for (const Ref<Image>& outside : {images[2], tooLarge}) {
        EXPECT_EQ(outside->GetAtlasRegion(), nullptr);
        EXPECT_EQ(outside->GetARGBPixel(19, 19), kAtlasRed);
    }
    // Disposing an atlas must hand the pixels back to the image that still lies in it.
    atlases.Dispose(0);
    EXPECT_EQ(images[0]->GetARGBPixel(59, 59), kAtlasRed);
}

TEST_F(ImageAtlasTest, APreparedAtlasGivesItsImagesAndTakesThemBack) {
    const Ref<Image> wide = Make(40, 10, kAtlasRed, u"wide.png"), tall = Make(8, 30, 0x40FFFFFF, u"tall.png");
    wide->folderName_ = u"chip";
    wide->SetImageAtlasId(0);
    tall->SetImageAtlasId(0);
    const Bytes picture = atlases.GetAtlas(0)->GetPng(true);
    const String hint = atlases.GetAtlas(0)->GetHint();
    // Just the start of a PNG file: the signature, and at the end width and height in four bytes
    // each, highest byte first. That is enough to compare sizes without decoding pixels.
    const auto header = [](uint8_t width, uint8_t height) {
        return Bytes::Of(
            {137, 'P', 'N', 'G', 13, 10, 26, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, width, 0, 0, 0, height});
    };

    for (int32_t round = 0; round < 2; round++) {
        atlases.LoadImageAtlas(0, Image::Load(picture), hint, {u"other"});
        // wide was saved with its folder, so the bare name finds nothing. In the next line the
        // name is right, but the height is 11 instead of 10.
        EXPECT_EQ(atlases.LoadImageFromAtlas(u"wide.png", header(40, 10)), nullptr);
        EXPECT_EQ(atlases.LoadImageFromAtlas(u"chip/wide.png", header(40, 11)), nullptr);
        // The second request succeeds only if Dispose leaves the region available again.
        for (int32_t i = 0; i < 2; i++) {
            const Ref<Image> image = atlases.LoadImageFromAtlas(u"tall.png", header(8, 30));
            ASSERT_TRUE(image);
            EXPECT_EQ(image->GetWidth(), 8);
            EXPECT_EQ(image->GetARGBPixel(7, 29), 0x40FFFFFF);
            EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_TRANSPARENT);
            image->Dispose();
        }
    }
    // Names in the last list are left out of the atlas; they are given without their ending.
    atlases.LoadImageAtlas(0, Image::Load(picture), hint, {u"tall"});
    EXPECT_EQ(atlases.LoadImageFromAtlas(u"tall.png", header(8, 30)), nullptr);
}

TEST_F(ImageAtlasTest, DamagedHintsAreForgotten) {
    const String names[] = {u"",
                            u"1",
                            u"0\n1",
                            u"0\n1\na.png,0,0,10",
                            u"0\n1\na.png,0,0,x,10",
                            u"0\n1\na.png,500,0,100,10",
                            u"0\n1\na.png,-5,0,10,10",
                            u"1\n-1,0\n0",
                            u"99999999\n0,0"};
    // Among these are missing lines and numbers, a letter in place of a number, and places that
    // start below 0 or end beyond 512, such as 500 + 100. The image already inside has to keep its
    // pixels and gets the first place again.
    for (const String& hint : names) {
        atlases.CreateImageAtlas(0, 512, 512);
        const Ref<Image> kept = Make(10, 10);
        kept->SetImageAtlasId(0);
        atlases.GetAtlas(0)->SetHint(hint);
        EXPECT_EQ(kept->GetARGBPixel(9, 9), kAtlasRed);
        EXPECT_EQ(kept->SetImageAtlasId(0), Result::Success);
        EXPECT_EQ(Place(kept), std::pair(0, 0)) << hint.ToUtf8();
    }
    atlases.GetAtlas(0)->SetHint(u"0\n2\na.png,-1,-1,10,10\nb.png,200,100,5,5");
    // a.png is the default name of Make and matches the entry at -1,-1: the call succeeds, yet the
    // image gets no place in the atlas. b.png lands exactly where the hint puts it.
    const Ref<Image> outside = Make(10, 10), placed = Make(5, 5, kAtlasRed, u"b.png");
    EXPECT_EQ(outside->SetImageAtlasId(0), Result::Success);
    EXPECT_EQ(placed->SetImageAtlasId(0), Result::Success);
    EXPECT_EQ(outside->GetARGBPixel(9, 9), kAtlasRed);
    EXPECT_EQ(Place(outside), std::pair(-1, -1));
    EXPECT_EQ(Place(placed), std::pair(200, 100));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
