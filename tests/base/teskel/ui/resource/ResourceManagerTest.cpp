/*
 * Loads small packs and folders, built in memory or in a temporary folder, and checks which
 * numbered slots of the manager fill. A list maps its lines to slots and options; the manager then
 * reads the named files into images, sprite sets and sounds, and leaves a slot empty where a file
 * is missing. Image widths serve as marks that tell which file ended up in a slot. The register of
 * managers, the atlas, the records and the language are shared by the whole process, so the
 * fixture clears them after each test.
 */
#include "base/teskel/ui/resource/ResourceManager.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/java/io/InputStream.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/image/ImageParts.h"
#include "base/teskel/ui/sound/SoundBase.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "base/teskel/util/text/Language.h"
#include "host/drawing/PictureFile.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/util/text/EmptyPack.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using testing::ElementsAre;
using util::JarInflater;
using util::JarWriter;
using util::Language;

Bytes Png(int32_t width, int32_t height = 1) {
    const host::Picture picture{width, height, std::vector<int32_t>(static_cast<size_t>(width * height), -1)};
    return Bytes::Of(std::span<const uint8_t>(host::WritePng(picture)));
}

Bytes SebFile(int32_t frames) {
    SebWriter set(frames);
    set.Add({.FrameNo = 0, .TexId = 0, .X = 2, .Y = 3, .W = 4, .H = 4});
    return set.ToByteArray();
}

// The numbers of what is there.
template <class T>
std::vector<int32_t> Numbers(const Array<Ref<T>>& slots) {
    std::vector<int32_t> numbers;
    for (int32_t i = 0; i < slots.Length(); i++) {
        if (slots[i]) numbers.push_back(i);
    }
    return numbers;
}

class ResourceManagerTest : public testing::Test {
protected:
    ResourceManagerTest() { IApplication::SetUiThread(); }
    ~ResourceManagerTest() override {
        for (const Ref<ResourceManager>& manager : ResourceManager::All())
            manager->Dispose();
        ImageAtlasManager::GetInstance().Dispose();
        io::RecordStore::SetResourceFiles(nullptr);
        io::AssetReader::ForgetFileList();
        Language::InitStaticFields();
        Config::LANGUAGE = -1;
    }
    void Ship(const std::string& name, const Bytes& content) {
        host::Files::Write(folder_ / "Data/" + name, content.Span());
        host::Assets::SetFolder(folder_);
        io::AssetReader::ForgetFileList();
    }

    const TemporaryFolder folder_;
};

// ---- Lists

TEST(ResourceListTest, LinesWithoutANumberGetTheSmallestThatAreFree) {
    const auto read = [](std::vector<String> lines) {
        const ResourceList list(lines);
        return std::pair(list.ToText(), list.GetSlots());
    };
    using Result = std::pair<std::string, int32_t>;
    // 5 is given, b and c take 0 and 1; the highest number is 5, which makes 6 slots. Blanks and
    // the carriage return are cut off.
    EXPECT_EQ(read({u"5 \t a.png", u"b.png", u"c.png\r"}), Result("5\ta.png\n0\tb.png\n1\tc.png", 6));
    // b takes 0 as 1 is given, the empty line still uses up 2, and c gets 3; the third field is
    // dropped.
    EXPECT_EQ(read({u"1\ta\tx", u"b", u"", u"c"}), Result("1\ta\n0\tb\n2\t\n3\tc", 4));
    EXPECT_EQ(read({u"3\ta", u"3\tb"}), Result("3\ta\n3\tb", 4));
    EXPECT_EQ(read({}), Result("", 0));
    for (const char16_t* wrong : {u"-1\ta", u"x\ta", u"2000000000\ta"})
        EXPECT_THROW(read({String(std::u16string_view(wrong))}), Exception);
}

TEST(ResourceListTest, EntriesTellHowFilesAreLoaded) {
    const ImageEntry entry = ImageEntry::Parse(u"icon.png, BIN,Bi,4444,q-2,@3,Own.pal,640x480,e320x240");
    // Capitals and the blank before an option don't matter, and ToString writes the options in a
    // fixed order, with Own.pal ahead of q-2.
    EXPECT_EQ(entry.ToString(), u"icon.png,bin,bi,4444,Own.pal,q-2,@3,640x480,e320x240");
    EXPECT_EQ(entry.Filter, Image::Filter::Bilinear);
    EXPECT_EQ(entry.Format, Image::Format::ARGB4444);
    EXPECT_FALSE(entry.HasUnknown);
    // A bare `@` means slot 0, and an unknown option is left out of the text; HasUnknown alone
    // tells of it.
    EXPECT_EQ(ImageEntry::Parse(u"a,q+7,@,what").ToString(), u"a,q+7,@0");
    EXPECT_TRUE(ImageEntry::Parse(u"a,what").HasUnknown);

    // The capital U is not taken for the `u` of the next line, and c4 is written once.
    EXPECT_EQ(SebEntry::Parse(u"a.seb,c4,v,U,C4").ToString(), u"a.seb,v,c4");
    EXPECT_EQ(SebEntry::Parse(u"a.seb,v,u").ToString(), u"a.seb,u,v");
}

// ---- Folders

TEST_F(ResourceManagerTest, LoadsWhatTheListsName) {
    JarWriter pack;
    pack.Add(u"img.inf", "2\tb.png\na.png,bin,@,q+3\nmissing.png\n4\tgone.png");
    pack.Add(u"seb.inf", "a.seb\na.seb,v");
    pack.Add(u"a.png", Png(3));
    pack.Add(u"b.png", Png(5));
    pack.Add(u"a.seb", SebFile(7));
    const auto folder = New<ResourceManager>();
    folder->SetFolderName(u"road.dat");
    folder->Load(pack.ToByteArray());

    // b.png has 2; a.png takes 0, missing.png 1 and gone.png 4. The last two are not in the pack,
    // so their slots stay empty but still count for the length of 5.
    EXPECT_THAT(Numbers(folder->img), ElementsAre(0, 2));
    EXPECT_EQ(folder->img.Length(), 5);
    EXPECT_EQ(folder->img[0]->GetWidth(), 3);
    EXPECT_EQ(folder->img[0]->renderQueue_, 3);
    EXPECT_EQ(folder->img[2]->GetFullName(), u"road/b.png");
    EXPECT_EQ(folder->seb[0]->GetBRect(0), (type::Rect{2, 3, 4, 4}));
    // `v` mirrors upwards: -(3 + 4) = -7.
    EXPECT_EQ(folder->seb[1]->GetBRect(0), (type::Rect{2, -7, 4, 4}));
    EXPECT_EQ(folder->seb[1]->Resource(), folder);
    EXPECT_EQ(folder->seb[1]->GetImage(2), folder->img[2]);
    EXPECT_EQ(folder->GetProgNow(), folder->GetProgTotal());
    EXPECT_EQ(folder->GetProgLevel(), 100);
    EXPECT_THAT(ResourceManager::All(), ElementsAre(folder));

    const Ref<Seb> kept = folder->seb[0];
    folder->Dispose();
    EXPECT_EQ(folder->img.Length(), 0);
    EXPECT_EQ(kept->Length(), 0);
    EXPECT_TRUE(ResourceManager::All().empty());
}

TEST_F(ResourceManagerTest, SoundsLieBesideTheGamesAssets) {
    Ship("sound/snd.txt", Bytes::Of({'A', '.', 'M', 'L', 'D', '\n', 'b', '.', 'm', 'i', 'd'}));
    const auto folder = New<ResourceManager>();
    folder->Load(u"sound");
    EXPECT_THAT(Numbers(folder->sound), ElementsAre(0));
    // The name is put in small letters and its ending replaced by .ogg; b.mid leaves slot 1 empty.
    // No sound file is shipped, hence NO_DATA below.
    EXPECT_EQ(folder->sound[0]->GetName(), u"a.ogg");
    EXPECT_EQ(folder->sound[0]->GetState(), SoundBase::NO_DATA);
}

TEST_F(ResourceManagerTest, FilesOfOtherPacksComeWithASecondStart) {
    JarWriter first, second;
    first.Add(u"img2.inf", "a.png\n../common/b.png\n..\\common\\c.png");
    first.Add(u"a.png", Png(1));
    second.Add(u"a.png", Png(9));
    second.Add(u"b.png", Png(2));
    const auto folder = New<ResourceManager>(u"img2", u"");
    folder->Load(first.ToByteArray());
    EXPECT_THAT(Numbers(folder->img), ElementsAre(0));
    // The second pack has no list, so the slots of the first stay: b.png is found by its bare name
    // and fills slot 1, a.png keeps its width of 1, not 9, and c.png is in neither pack.
    folder->LoadStart(second.ToByteArray());
    EXPECT_THAT(Numbers(folder->img), ElementsAre(0, 1));
    EXPECT_EQ(folder->img[0]->GetWidth(), 1);
    EXPECT_EQ(ResourceManager::All().size(), 1u);
}

TEST_F(ResourceManagerTest, ListsOfALanguageAddToThePlainOnes) {
    Ship("road/img.txt", Bytes::Of({'a', '\n', 'b', '\n', '7', '\t', 'c'}));
    Ship("road/pack/img.txt", Bytes::Of({'1', '\t', 'B'}));
    util::SpeakEmptyPack(u"pack");
    JarInflater jar(u"road");
    const auto folder = New<ResourceManager>();
    folder->LoadReady(jar);
    // Slot 1 stands in both lists but counts once: 0, 1 and 7.
    EXPECT_EQ(folder->GetProgTotal(), 3);  // 1 is the language's, 0 and 7 are missing there
    EXPECT_TRUE(Language::UseResourceLanguage());
    EXPECT_EQ(folder->GetFolderName(), u"road");
}

TEST_F(ResourceManagerTest, ImagesOfRecordsAreReadWhenTheyAreDrawn) {
    JarWriter pack;
    pack.Add(u"img.inf", "a.png,bin");
    pack.Add(u"a.png", Png(3));
    Ship("test_record.dat", pack.ToByteArray());
    const int32_t record = io::RecordStore::CreateResource(u"test_record");
    const auto folder = New<ResourceManager>();
    folder->Load(1, record);
    const Ref<Image> image = folder->img[0];
    // Loading from a record leaves the picture unread until it is used.
    EXPECT_EQ(image->GetImage(), nullptr);
    folder->UseAllImages();
    EXPECT_EQ(image->GetWidth(), 3);
    EXPECT_EQ(ResourceManager::OpenJarCache(1, record), ResourceManager::OpenJarCache(1, record));
    ResourceManager::CloseJarCache();

    folder->LoadJarImages();
    EXPECT_FALSE(image->src_.IsNull());
    // Drops the file's bytes and the decoded picture alike, so neither stays behind.
    folder->DisposeJarImages();
    EXPECT_TRUE(image->src_.IsNull());
    EXPECT_EQ(image->GetImage(), nullptr);
}

// Also those whose images refer to each other, or lie in an atlas until the next one needs room there.
TEST_F(ResourceManagerTest, FoldersThatNobodyHoldsLeaveNothing) {
    JarWriter pack;
    pack.Add(u"img.inf", "a.png\nb.png,@0");
    pack.Add(u"a.png", Png(5, 4));
    pack.Add(u"b.png", Png(2, 2));
    // One block: a piece of 1 by 1 pixels that lies in the picture itself.
    pack.Add(u"a.opt", Bytes::Of({16, 16, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1}));
    const auto load = [&] {
        const auto folder = New<ResourceManager>();
        folder->Load(pack.ToByteArray());
        // Makes sure that the parts and the atlas region really exist, so that the test covers
        // what they hold on to.
        EXPECT_TRUE(folder->img[0]->GetParts()->GetImage(folder->img[0]->GetParts()->GetBlock(0, 0)[0]));
        EXPECT_TRUE(folder->img[1]->GetAtlasRegion());
    };
    load();
    // Taken after a first round, since one folder's images may still lie in the atlas; five more
    // rounds must not add to that.
    const size_t images = Image::All().size();
    for (int32_t i = 0; i < 5; i++)
        load();
    EXPECT_EQ(Image::All().size(), images);
}

// Wherever a real folder's pack ends and whichever byte of it changes, the folder loads without what is
// damaged, or not at all.
TEST_F(ResourceManagerTest, DamagedFoldersLeaveNothingHalfLoaded) {
    JarWriter pack;
    pack.Add(u"img.inf", "a.png\nb.png,bi");
    pack.Add(u"seb.inf", "a.seb,u");
    pack.Add(u"a.png", Png(5, 4));
    pack.Add(u"b.png", Png(2, 2));
    pack.Add(u"a.seb", SebFile(3));
    pack.Add(u"a.opt", Bytes::Of({16, 16, 1, 1, 0, 0}));
    const Bytes file = pack.ToByteArray();
    const bool print = std::exchange(Config::PRINT, false);
    const size_t images = Image::All().size();
    int32_t errors = 0, losses = 0;
    const auto load = [&](const Bytes& data) {
        const auto folder = New<ResourceManager>();
        try {
            folder->Load(data);
            const size_t there = Numbers(folder->img).size() + Numbers(folder->seb).size();
            // Two images and one set make 3; fewer means that loading went on without what was
            // damaged.
            if (there < 3) losses++;
            EXPECT_EQ(ResourceManager::All().size(), 1u);
            folder->Dispose();
        } catch (const Exception&) {
            errors++;
            // After a failed Load the manager holds no images and is not registered, though
            // `folder` still refers to it.
            EXPECT_EQ(folder->img.Length(), 0);
        }
        EXPECT_TRUE(ResourceManager::All().empty());
    };
    for (int32_t length = 0; length < file.Length(); length += 3)
        load(Bytes::Of(std::span<const uint8_t>(file.Span(0, length))));
    // Each cut pack has to fail. Lengths 0, 3, 6 and 9 of a 10-byte file would give 4, which is
    // (10 + 2) / 3.
    EXPECT_EQ(errors, (file.Length() + 2) / 3);
    for (int32_t at = 0; at < file.Length(); at++) {
        const Bytes changed = file.Clone();
        // Flips all eight bits, so the byte surely differs; the clone leaves `file` whole for the
        // next round.
        changed[at] = static_cast<uint8_t>(changed[at] ^ 0xFF);
        load(changed);
    }
    Config::PRINT = print;
    // Shows that damage to single files is really survived and not always answered with an
    // exception.
    EXPECT_GT(losses, 100);
    EXPECT_EQ(Image::All().size(), images);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
