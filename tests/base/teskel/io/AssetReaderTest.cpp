/*
 * Checks how a requested name is turned into a file of the asset folder: by picture density,
 * language and extension, or by a file list, with some packs deciphered on the way. Ship() gives
 * each file its place in the list as its single byte, so the byte that comes back tells which
 * variant was read. Language, security and the file list are static state, which the fixture's
 * destructor puts back.
 */
#include "base/teskel/io/AssetReader.h"

#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/java/io/InputStream.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/text/Language.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/util/text/EmptyPack.h"

namespace tarnwick::velto::teskel::io {
namespace {

using common::cfg::Config;
using testing::ElementsAre;
using util::Encrypter;
using util::Language;

using Texts = std::vector<String>;

Texts Variants(const String& file) {
    const Array<String> paths = AssetReader::GetAccessFilesList(file);
    return {paths.begin(), paths.end()};
}

class AssetReaderTest : public testing::Test {
protected:
    AssetReaderTest() { Config::LANGUAGE = 1; }
    ~AssetReaderTest() override {
        AssetReader::ForgetFileList();
        AssetReader::SetSecurity(nullptr, false);
        Language::InitStaticFields();
        Config::LANGUAGE = -1;
        Config::DEBUG = true;
    }

    // Files that hold their number in this list.
    void Ship(std::initializer_list<const char*> names) {
        uint8_t number = 0;
        for (const char* name : names)
            host::Files::Write(folder_ / "Data/" + name, host::Bytes{number++});
        host::Assets::SetFolder(folder_);
        // The reader keeps its list of files, so it has to forget it once the folder is filled;
        // otherwise it would answer from an older list.
        AssetReader::ForgetFileList();
    }

    const TemporaryFolder folder_;
};

TEST_F(AssetReaderTest, VariantsInTheOrderOfTheirWorth) {
    // Five density steps, from xhdpi down to none, each with and without the language folder, make
    // 10 paths. Density outweighs language, and .gif is looked up as .png.
    EXPECT_EQ(Variants(u"img/a.gif"),
              (Texts{u"img/drawable-xhdpi/English.lproj/a.png", u"img/drawable-xhdpi/a.png",
                     u"img/drawable-hdpi/English.lproj/a.png", u"img/drawable-hdpi/a.png",
                     u"img/drawable-mdpi/English.lproj/a.png", u"img/drawable-mdpi/a.png",
                     u"img/drawable-ldpi/English.lproj/a.png", u"img/drawable-ldpi/a.png",
                     u"img/English.lproj/a.png", u"img/a.png"}));
    util::SpeakEmptyPack(u"fr-FR", {u"fr"});
    // With a language pack each density step has four places instead of two. The last four are
    // those without a density, from the closest language to none.
    const Texts packed = Variants(u"xls.dat");
    EXPECT_EQ(Texts(packed.end() - 4, packed.end()),
              (Texts{u"fr-FR/xls.dat", u"fr/xls.dat", u"English.lproj/xls.dat", u"xls.dat"}));
    Language::SetUseResourceLanguage(false);
    EXPECT_EQ(Variants(u"xls.dat").size(), 10);
    Language::SetUseResourceLanguage(true);
}

TEST_F(AssetReaderTest, TheBestVariantIsRead) {
    Ship({"a.png", "drawable-ldpi/a.png", "English.lproj/a.png", "b", "b.txt", "custom/drawable-ldpi/a.png"});
    // a.png holds 0, its ldpi variant 1 and the English one 2, so 1 shows that even the lowest
    // density comes before the language. b.gif falls back to the plain b, number 3.
    EXPECT_THAT(AssetReader::GetData(u"a.png").Span(), ElementsAre(1));
    EXPECT_THAT(AssetReader::GetData(u"b.txt").Span(), ElementsAre(4));  // the exact name wins
    EXPECT_THAT(AssetReader::GetData(u"b.gif").Span(), ElementsAre(3));
    EXPECT_THAT(AssetReader::GetCustomResource(u"custom", u"a.png").Span(), ElementsAre(5));
    EXPECT_TRUE(AssetReader::GetData(u"c.png").IsNull());
    EXPECT_TRUE(AssetReader::GetCustomResource(u"other", u"a.png").IsNull());
    EXPECT_EQ(Storage::Open(Storage::MEDIA_RESOURCE)->GetSize(u"a.png"), 1);
    EXPECT_TRUE(Storage::Open(Storage::MEDIA_RESOURCE)->GetFiles().IsNull());
}

TEST_F(AssetReaderTest, PacksOfTheTopLevelAreDeciphered) {
    Ship({"xls.dat", "save.bytes", "a.txt", "save/0000.dat"});
    Encrypter::SetEncryptionKey(Bytes::Of({0x40}));
    const auto read = [](const String& name) { return int{AssetReader::GetData(name)[0]}; };
    EXPECT_EQ(read(u"xls.dat"), 0);
    AssetReader::SetSecurity(nullptr, true);
    // The file holds 0 and the key is 0x40, which gives 0x40; the 1 in save.bytes becomes 0x41
    // below. Another extension or a folder in the name leaves the data as it is.
    EXPECT_EQ(read(u"xls.dat"), 0x40);
    EXPECT_EQ(read(u"a.txt"), 2);
    EXPECT_EQ(read(u"save/0000.dat"), 3);
    EXPECT_EQ(read(u"save.bytes"), 1);  // developers store it plain
    Config::DEBUG = false;
    EXPECT_EQ(read(u"save.bytes"), 0x41);
    Encrypter::SetEncryptionKey(Bytes::Of({0}));
}

TEST_F(AssetReaderTest, ExistenceIsAskedByExactName) {
    Ship({"img/a.png", "drawable-xhdpi/c.png"});
    EXPECT_TRUE(AssetReader::Exist(u"img/a.gif"));
    EXPECT_FALSE(AssetReader::Exist(u"img/A.png"));
    // GetData() would find this one through its density folder. Exist() looks for the name itself,
    // except that .gif stands for .png.
    EXPECT_FALSE(AssetReader::Exist(u"c.png"));
    EXPECT_EQ(AssetReader::GetInputStream(u"img/a.png")->Read(), 0);
    EXPECT_FALSE(AssetReader::GetInputStream(u"c.png"));

    const std::string_view list = "img/b.png\r\n\n lib/x \n";
    host::Files::Write(folder_ / "Data/filelist", host::Bytes(list.begin(), list.end()));
    // Ship() makes the reader forget its list, so the one written above counts from here. Its
    // blank line, the carriage return and the spaces around lib/x must not end up in a name.
    Ship({"img/a.png"});
    for (const String& name : std::initializer_list<String>{u"img/b.png", u"img/b", u"lib/x"})
        EXPECT_TRUE(AssetReader::Exist(name)) << name.ToUtf8();
    EXPECT_FALSE(AssetReader::Exist(u"img/a.png"));           // the list alone answers
    EXPECT_FALSE(AssetReader::GetInputStream(u"img/b.png"));  // listed, but not there
}

}  // namespace
}  // namespace tarnwick::velto::teskel::io
