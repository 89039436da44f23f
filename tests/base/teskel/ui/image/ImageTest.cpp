/*
 * Follows images from file bytes to pixels: recognising a format, decoding, loading on demand from
 * a pack, giving textures back, changing pixels and sizes, and reading the piece tables and
 * palettes that lie beside a picture. Many tests write small PNGs with known pixels and compare
 * what comes back. OfPack puts files into a record and makes an image that reads them when
 * CheckUse or Use is called. Images expire by the frame counter in Config, so tests move that
 * counter by hand, and the fixture expects no image to be left at the end.
 */
#include "base/teskel/ui/image/Image.h"

#include <gmock/gmock.h>

#include <map>

#include "base/common/cfg/Config.h"
#include "base/java/io/InputStream.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/graphics/Material.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/ImageParts.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "host/drawing/PictureFile.h"
#include "host/files/Files.h"
#include "tests/Paths.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using testing::ElementsAre;

// Colours with full alpha exceed the range of int32_t, so they are written unsigned and cast.
constexpr int32_t Argb(uint32_t value) {
    return static_cast<int32_t>(value);
}
constexpr int32_t kRed = Argb(0xFFFF0000), kGreen = Argb(0xFF00FF00), kBlue = Argb(0xFF0000FF);
constexpr int32_t kWhite = Argb(0xFFFFFFFF), kHalf = Argb(0x80FFFFFF), kNone = 0;

// Rows from the top.
Bytes Png(int32_t width, int32_t height, const std::vector<int32_t>& argb) {
    host::Picture picture{width, height, {}};
    // A Picture holds its lowest row first, so the rows are appended from the last to the first.
    for (int32_t row = height; row-- > 0;)
        picture.argb.insert(picture.argb.end(), argb.begin() + row * width, argb.begin() + (row + 1) * width);
    return Bytes::Of(std::span<const uint8_t>(host::WritePng(picture)));
}

Bytes File(const char* name) {
    const auto data = host::Files::Read(SourcePath("tests/host/pictures/") + name);
    return Bytes::Of(std::span<const uint8_t>(data.value()));
}

std::vector<int32_t> Pixels(const Image& image) {
    const Array<int32_t> pixels = image.GetARGBPixels(0, 0, image.GetWidth(), image.GetHeight());
    return {pixels.begin(), pixels.end()};
}

class ImageTest : public testing::Test {
protected:
    ImageTest() {
        IApplication::SetUiThread();
        graphics::MaterialManager::Clear();  // images of other tests
        host::Files::SetDataFolder(folder_);
        io::RecordStore::Setup();
        Config::checkCount_ = 100;
    }
    ~ImageTest() override {
        Image::SetSourceImageMaxCount(0);
        ResourceManager::CloseJarCache();
        // The images of a test are locals and gone by now; one still listed here is held somewhere
        // else.
        EXPECT_TRUE(Image::All().empty());
    }

    // One of the files in pack_, which lie in a record.
    Ref<Image> OfPack(const String& file, const String& palette = nullptr) const {
        constexpr int32_t kStore = 0, kRecord = 7;
        util::JarWriter pack;
        for (const auto& [name, content] : pack_)
            pack.Add(name, content);
        io::RecordStore::WriteRecord(kStore, kRecord, pack.ToByteArray());
        // The pack is written under the same record number each time. A cached one from an earlier
        // call would hide what a test has since changed in pack_.
        ResourceManager::CloseJarCache();
        return New<Image>(kStore, kRecord, file, palette, Image::Format::Default, Image::Filter::Default);
    }

    std::map<String, Bytes> pack_;

private:
    const TemporaryFolder folder_;
};

TEST_F(ImageTest, FilesTellTheirKindAndSizeWithoutBeingDecoded) {
    // -1 is the answer where the kind of alpha isn't known, as for a PNG that has not been
    // decoded. The width of 300 needs more than one byte. The fourth case has a wrong last byte in
    // its signature and so is no PNG at all.
    struct {
        Bytes data;
        String format;
        int32_t width, height, alphaType;
    } const cases[] = {
        {Png(300, 2, std::vector<int32_t>(600, kRed)), u"png", 300, 2, -1},
        {File("frames.gif"), u"gif", 4, 3, Image::ALPHATYPE_ALPHATEST},
        {File("halves.jpg"), u"jpg", 16, 8, Image::ALPHATYPE_OPAQUE},
        {Bytes::Of({137, 'P', 'N', 'G', 13, 10, 26, 11}), nullptr, 0, 0, -1},
        {Bytes::Of({}), nullptr, 0, 0, -1},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Image::GetFileFormat(each.data), each.format);
        EXPECT_EQ(Image::GetAreaSize(each.data).Width, each.width);
        EXPECT_EQ(Image::GetAreaSize(each.data).Height, each.height);
        EXPECT_EQ(Image::GetAlphaType(each.data), each.alphaType);
    }
    // The part from the comma on is dropped and only the last ending replaced, so a.b stays whole.
    EXPECT_EQ(Image::GetOptionFile(u"a.b.png,bin"), u"a.b.opt");
}

TEST_F(ImageTest, HowAnImageIsDrawnFollowsFromItsPixels) {
    // Full alpha throughout is opaque, full and none together make an alpha test, and half beside
    // full needs both ways of drawing. Without a full pixel the image is transparent. An alpha of
    // 2 is low enough to count as none.
    struct {
        std::vector<int32_t> pixels;
        int32_t type;
    } const cases[] = {
        {{kRed, kGreen, kBlue, kWhite}, Image::ALPHATYPE_OPAQUE},
        {{kRed, kGreen, kBlue, kNone}, Image::ALPHATYPE_ALPHATEST},
        {{kRed, kGreen, kHalf, kNone}, Image::ALPHATYPE_OPATRANS},
        {{kHalf, kHalf, kHalf, kNone}, Image::ALPHATYPE_TRANSPARENT},
        {{kRed, Argb(0x02FFFFFF), kRed, kRed}, Image::ALPHATYPE_ALPHATEST},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Image::Load(Png(2, 2, each.pixels))->GetAlphaType(), each.type);
}

TEST_F(ImageTest, LoadsWhenItIsNeededAndGivesTheTextureBackWhenItIsNot) {
    pack_[u"a.png"] = Png(2, 1, {kRed, kHalf});
    const Ref<Image> image = OfPack(u"a.png");
    // 240 is the width an image reports before its file has been read.
    EXPECT_EQ(image->GetWidth(), 240);
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_OPAQUE);  // as long as nobody knows
    image->CheckUse();
    EXPECT_EQ(image->GetWidth(), 2);
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_OPATRANS);

    const Ref<Image> drawn = Image::CreateImage(3, 3);
    EXPECT_FALSE(drawn->IsExpiration());
    // Both images date from count 100. At 140 the age of 40 is not yet above the limit of image,
    // at 141 it is, and at 151 drawn passes its limit of 50 as well.
    drawn->SetExpiration(true, 50);
    image->SetExpiration(true, 40);
    Config::checkCount_ += 40;
    Image::UnuseExpirationImages();
    EXPECT_NE(image->GetImage(), nullptr);
    Config::checkCount_ += 1;
    Image::UnuseExpirationImages();
    EXPECT_EQ(image->GetImage(), nullptr);
    EXPECT_FALSE(drawn->IsDisposed());
    Config::checkCount_ += 10;
    Image::UnuseExpirationImages();
    EXPECT_TRUE(drawn->IsDisposed());  // its pixels can't be had again

    image->CheckUse();
    EXPECT_THAT(Pixels(*image), ElementsAre(kRed, kHalf));
    image->SetExpiration(false, -1);
    Config::checkCount_ = 0;  // the counter begins anew after 2,147,483,646 frames
    // The counter now lies behind the 151 at which the image was loaded again; this must not be
    // taken for a great age.
    Image::UnuseExpirationImages();
    EXPECT_NE(image->GetImage(), nullptr);
}

TEST_F(ImageTest, TooManyTexturesMakeTheLongestUnusedGo) {
    Image::SetSourceImageMaxCount(2);
    const Bytes png = Png(1, 1, {kRed});
    const Ref<Image> images[] = {New<Image>(png), New<Image>(png), New<Image>(png)};
    images[0]->Use();
    images[1]->Use();
    // images[0] now carries 101 while images[1] stays at 100, so the third texture, which exceeds
    // the limit of 2, pushes out images[1].
    images[0]->checkCount_ = ++Config::checkCount_;
    images[2]->Use();
    EXPECT_NE(images[0]->GetImage(), nullptr);
    EXPECT_EQ(images[1]->GetImage(), nullptr);
    EXPECT_NE(images[2]->GetImage(), nullptr);
}

TEST_F(ImageTest, PixelsCountFromTheUpperLeftCorner) {
    const Ref<Image> image = Image::Load(Png(2, 2, {kRed, kGreen, kBlue, kNone}));
    EXPECT_EQ(image->GetARGBPixel(1, 0), kGreen);
    EXPECT_EQ(image->GetRGBPixel(1, 1), Graphics::BLACK);
    EXPECT_EQ(image->GetARGBPixelBilinear(0, 1), kBlue);
    // Native rows begin at the bottom, so blue and none come before red and green.
    EXPECT_THAT(image->GetNativePixels(0, 0, 2, 2), ElementsAre(kBlue, kNone, kRed, kGreen));
    // The last argument is the index in the given array where writing starts, so the 0 in front
    // stays untouched.
    const Array<int32_t> column = image->GetARGBPixels(0, 0, 1, 2, Array<int32_t>(3), 1);
    EXPECT_THAT(std::vector(column.begin(), column.end()), ElementsAre(0, kRed, kBlue));

    image->SetARGBPixels(1, 0, 1, 2, Array<int32_t>::Of({kWhite, kRed}));
    image->SetPixel(0, 0, host::FromArgb(kHalf));
    EXPECT_THAT(Pixels(*image), ElementsAre(kHalf, kWhite, kBlue, kRed));
    image->Clear(0, 1, 2, 1, kGreen);
    EXPECT_THAT(Pixels(*image), ElementsAre(kHalf, kWhite, kGreen, kGreen));

    const Image empty;
    // Without a texture a pixel is white and a block of pixels is null; neither call throws.
    EXPECT_EQ(empty.GetPixel(5, 5), host::kWhite);
    EXPECT_TRUE(empty.GetARGBPixels(0, 0, 5, 5).IsNull());
}

TEST_F(ImageTest, OneColourCanBeSeenThrough) {
    const Ref<Image> image = Image::Load(Png(3, 1, {kRed, kGreen, kBlue}), Image::Format::RGB24);
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_OPAQUE);
    image->SetTransparentColor(0x00FF00);
    image->SetTransparentEnabled(true);
    // Green keeps its colour bits and loses its alpha. Switching this off gives the alpha back, so
    // the original must not be lost, and the alpha type has to follow both times.
    EXPECT_THAT(Pixels(*image), ElementsAre(kRed, 0x0000FF00, kBlue));
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_ALPHATEST);
    image->SetTransparentEnabled(false);
    EXPECT_THAT(Pixels(*image), ElementsAre(kRed, kGreen, kBlue));
    EXPECT_EQ(image->GetAlphaType(), Image::ALPHATYPE_OPAQUE);
}

TEST_F(ImageTest, OtherSizes) {
    const Ref<Image> image =
        Image::Load(Png(4, 2, {kRed, kRed, kBlue, kBlue, kGreen, kGreen, kWhite, kWhite}));
    // 50 is a percentage: 4 by 2 becomes 2 by 1. The result is taken from the lower row and not
    // mixed with the upper.
    image->Resize(50);
    EXPECT_THAT(Pixels(*image), ElementsAre(kGreen, kWhite));
    // The new size comes first, then the part to take: x 1, y 0, 1 by 1. That is the white pixel,
    // stretched to two.
    image->Resize(2, 1, 1, 0, 1, 1);
    EXPECT_THAT(Pixels(*image), ElementsAre(kWhite, kWhite));

    // Also from a single column.
    host::Texture texture(1, 2);
    texture.WriteBlock(0, 0, 1, 2, std::vector{kRed, kBlue});
    // The second row falls halfway between red and blue: 255 / 2 is cut to 127, or 7F, for both.
    // With one column there is no neighbour to the right to mix in.
    Image::Resize(texture, 2, 2, Image::Filter::Bilinear);
    EXPECT_THAT(texture.ReadBlock(0, 0, 2, 2), ElementsAre(kRed, kRed, Argb(0xFF7F007F), Argb(0xFF7F007F)));
    Image::Resize(texture, 1, 4, Image::Filter::Point);
    EXPECT_THAT(texture.ReadBlock(0, 0, 1, 4), ElementsAre(kRed, kRed, Argb(0xFF7F007F), Argb(0xFF7F007F)));
}

TEST_F(ImageTest, DamagedPicturesAreErrorsAndLeaveNothingHalfLoaded) {
    const Bytes whole = Png(8, 8, std::vector<int32_t>(64, kHalf));
    // The closing chunk of a PNG takes 12 bytes, so a file cut inside it still has all its pixels.
    // Shorter ones have to fail.
    for (int32_t length = 0; length < whole.Length() - 12; length++) {  // the last chunk is empty
        const Bytes cut = Bytes::Of(std::span<const uint8_t>(whole.Span(0, length)));
        EXPECT_THROW(Image::Load(cut), IOException) << length;
        pack_[u"cut.png"] = cut;
        const Ref<Image> image = OfPack(u"cut.png");
        // Load throws, whereas an image that loads on demand swallows the error and stays as it
        // was: no texture and a width of 240.
        image->CheckUse();
        EXPECT_EQ(image->GetImage(), nullptr);
        EXPECT_EQ(image->GetWidth(), 240);
    }
    EXPECT_THROW(Image::Load(Bytes::Of({255, 216, 255, 224, 0, 4})), IOException);
    // The constructor doesn't turn the error into an IOException as Load does.
    EXPECT_THROW(New<Image>(Bytes::Of({255, 216, 255, 224, 0, 4})), IndexOutOfRangeException);
    OfPack(u"missing.png")->CheckUse();

    // Whatever a changed byte makes of a picture, it is one or an error.
    for (const char* name : {"frames.gif", "halves.jpg", "palette.png"}) {
        const Bytes file = File(name);
        for (uint8_t& byte : file) {
            // Flipped in place and flipped back below, so one byte at a time is wrong. An
            // exception other than IOException would fail the test.
            byte ^= 0xFF;
            try {
                EXPECT_GT(Image::Load(file)->GetWidth(), 0);
            } catch (const IOException&) {
            }
            byte ^= 0xFF;
        }
    }
}

TEST_F(ImageTest, ReloadingLeavesNothingBehind) {
    pack_[u"a.png"] = Png(16, 16, std::vector<int32_t>(256, kRed));
    const int64_t before = Object::Living();
    for (int32_t i = 0; i < 1000; i++) {
        const Ref<Image> image = OfPack(u"a.png");
        image->Use();
        // Half of the images are disposed, the others are simply let go with their last Ref;
        // neither way may leave an object.
        if (i % 2 == 0) image->Dispose();
    }
    EXPECT_EQ(Object::Living(), before);
}

TEST_F(ImageTest, AnyThreadMakesImagesAndLetsGoOfThem) {
    Ref<Image> later = Image::CreateAsyncImage([] { return Image::Load(Png(2, 1, {kRed, kBlue})); });
    // The image is returned before its content. Its width turns from 0 to 2 when loading is done,
    // which the wait below watches for.
    EXPECT_EQ(later->GetWidth(), 0);
    java::lang::JThread worker([] {
        const Ref<Image> image = Image::Load(Png(1, 1, {kRed}));
        EXPECT_EQ(image->GetARGBPixel(0, 0), kRed);
    });
    worker.Start();
    EXPECT_TRUE(IApplication::Wait([&] { return later->GetWidth() == 2; }, 1, 5000));
    EXPECT_THAT(Pixels(*later), ElementsAre(kRed, kBlue));
    worker.Join();
    Image::asyncImageTime_ = 0;
    // Releasing the last Ref need not remove the image at once, so the test waits until none is
    // listed, as the destructor requires.
    later = nullptr;
    EXPECT_TRUE(IApplication::Wait([] { return Image::All().empty(); }, 1, 5000));
}

// ---- Pictures of pieces

const auto kBlocks = Bytes::Of({16, 16,  2,   1,                                       // 2 by 1 blocks of 16
                                1,  255, 255, 0, 0, 0, 0, 1, 44, 0, 20, 0, 16, 0, 16,  // from x 300
                                0});
const auto kSprites = Bytes::Of({255, 1, 1, 255, 2, 30, 40, 0, 0, 255, 254, 0, 3, 0, 4, 0, 5, 0, 6, 0, 7});

TEST_F(ImageTest, PiecesAreFoundByBlockOrBySprite) {
    const Ref<Image> image = New<Image>();
    image->LoadOptimize(kBlocks, nullptr);
    ASSERT_EQ(image->GetParts()->GetBlock(0, 0).size(), 1);
    // No array of holders was passed, hence -1. The 300 is too large for a single byte.
    EXPECT_EQ(image->GetParts()->GetBlock(0, 0)[0].Holder, -1);
    EXPECT_EQ(image->GetParts()->GetBlock(0, 0)[0].SrcX, 300);
    // (1, 0) lies in the grid of 2 by 1 but has no pieces; the others lie outside and must give an
    // empty list, not an error.
    for (const auto& [x, y] : {std::pair(1, 0), {2, 0}, {0, 1}, {-1, 0}})
        EXPECT_TRUE(image->GetParts()->GetBlock(x, y).empty());

    const Ref<Image> holder = New<Image>();
    image->LoadOptimize(kSprites, Array<Ref<Image>>::Of({holder}));
    EXPECT_TRUE(image->GetParts()->GetSprite(255, 2, 30, 41).empty());
    const auto parts = image->GetParts()->GetSprite(255, 2, 30, 40);
    ASSERT_EQ(parts.size(), 1);
    EXPECT_EQ(parts[0].X, -2);
    EXPECT_EQ(parts[0].SrcH, 7);
    EXPECT_EQ(image->GetParts()->GetImage(parts[0]), holder);
}

TEST_F(ImageTest, DamagedPiecesAreErrorsAndThePictureIsDrawnWhole) {
    for (const Bytes& file : {kBlocks, kSprites}) {
        // Each shorter length has to throw and leave no half-read table behind, or HasOptimize
        // would be true.
        for (int32_t length = 0; length < file.Length(); length++) {
            const Bytes cut = Bytes::Of(std::span<const uint8_t>(file.Span(0, length)));
            const Ref<Image> image = New<Image>();
            EXPECT_THROW(image->LoadOptimize(cut, nullptr), IOException) << length;
            EXPECT_FALSE(image->HasOptimize());
        }
    }
    pack_[u"a.png"] = Png(1, 1, {kRed});
    // a.opt is looked up beside a.png on loading. A damaged one costs the image its pieces but not
    // its pixels, so the width is still 1.
    pack_[u"a.opt"] = Bytes::Of({16, 16, 200, 1});
    const Ref<Image> image = OfPack(u"a.png");
    image->CheckUse();
    EXPECT_FALSE(image->HasOptimize());
    EXPECT_EQ(image->GetWidth(), 1);
}

// ---- Palettes

TEST_F(ImageTest, PalettesReplaceTheColoursOfAGif) {
    pack_[u"a.png"] = File("frames.gif");  // packs know all pictures by this ending
    pack_[u"a.pal"] = Bytes::Of({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13});
    const std::optional<Image::PaletteInfo> table = Image::GetPaletteInfo(File("frames.gif"));
    ASSERT_TRUE(table);
    EXPECT_GE(table->Colors, 4);
    // Both read the same GIF, one of them with the palette, so pixels at the same index can be
    // compared.
    const Ref<Image> plain = OfPack(u"a.gif"), painted = OfPack(u"a.gif", u"a.pal");
    plain->Use();
    painted->Use();
    std::map<int32_t, int32_t> changes;
    for (size_t i = 0; i < Pixels(*plain).size(); i++)
        changes[Pixels(*plain)[i]] = Pixels(*painted)[i];
    // The palette counts up from 1, so in triples the blues are 3, 6, 9 and 12, all multiples of
    // 3. A table read from the wrong byte would break this. Pixels without alpha are exempt.
    for (const auto& [from, to] : changes)
        EXPECT_TRUE(from >> 24 == 0 || (to & 0xFF) % 3 == 0) << std::hex << from << " became " << to;

    // No table, or one that the file doesn't hold.
    for (const Bytes& other : {File("halves.jpg"), Png(1, 1, {kRed}), Bytes::Of({'G', 'I', 'F'}), Bytes()})
        EXPECT_FALSE(Image::GetPaletteInfo(other));
    // Colours take 3 bytes each, so the table ends at Offset + 3 * Colors; a file cut before that
    // has no complete table.
    for (int32_t length = 0; length < table->Offset + 3 * table->Colors; length++)
        EXPECT_FALSE(
            Image::GetPaletteInfo(Bytes::Of(std::span<const uint8_t>(File("frames.gif").Span(0, length)))));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
