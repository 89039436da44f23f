/*
 * Checks JarInflater over its sources: a pack held in memory, a folder with loose files and an
 * optional pack, and the resource of a library. Most packs are built with JarWriter, while one is
 * written out byte by byte to get contents that the writer refuses. The folder tests write real
 * files into a temporary folder and point the host's assets at it. AssetReader keeps a list of
 * files between calls, so it has to forget that list whenever the files change.
 */
#include "base/teskel/util/pack/JarInflater.h"

#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

using Texts = std::vector<String>;

std::string Text(const Bytes& data) {
    // Null and empty data must look different in a comparison, because a missing file gives null
    // and an empty one gives no bytes.
    return data.IsNull() ? "(null)" : std::string(data.begin(), data.end());
}

Texts Names(const JarInflater& jar) {
    // GetFiles is null for a jar over a folder, so this helper is for packs held in memory.
    const Array<String> files = jar.GetFiles();
    return {files.begin(), files.end()};
}

Bytes PackOf(std::initializer_list<std::pair<String, std::string_view>> files) {
    JarWriter pack;
    for (const auto& [name, text] : files)
        pack.Add(name, text);
    return pack.ToByteArray();
}

template <class Action>
String MessageOf(Action action) {
    try {
        action();
    } catch (const Exception& error) {
        return error.Message();
    }
    // A null message can't match an expected text, so an action that throws nothing fails the
    // comparison.
    return nullptr;
}

TEST(JarInflaterTest, FindsFilesOfAPackByNameWhateverItsCase) {
    const JarInflater jar(PackOf({{u"Img.inf", "list"}, {u"en/山.txt", ""}, {u"English.lproj/a.png", "A"}}));
    EXPECT_EQ(Names(jar), (Texts{u"img.inf", u"en/山.txt", u"english.lproj/a.png"}));
    // The name is trimmed and lowercased before the lookup, just as the stored names are
    // lowercased.
    EXPECT_EQ(Text(jar.GetData(u" IMG.INF ")), "list");
    EXPECT_EQ(Text(jar.GetData(u"en/山.txt")), "");
    EXPECT_EQ(jar.GetSize(u"img.inf"), 4);
    EXPECT_EQ(jar.GetInputStream(u"img.inf")->Available(), 4);
    EXPECT_TRUE(jar.GetDirectory().IsNull());

    common::cfg::Config::LANGUAGE = 1;
    EXPECT_EQ(Text(jar.GetData(u"a.gif")), "A");  // the player's variant, under the name of today's format
    // With another language the same name finds nothing, because the file is stored under
    // english.lproj. LANGUAGE is global, so it is set to -1 again afterwards.
    common::cfg::Config::LANGUAGE = 0;
    EXPECT_FALSE(jar.Exist(u"a.gif"));
    common::cfg::Config::LANGUAGE = -1;

    // A missing file is no error. Each getter has its own answer for it: null data, no stream, a
    // size of -1, or false.
    EXPECT_TRUE(jar.GetData(u"img").IsNull());
    EXPECT_EQ(jar.GetInputStream(u"img"), nullptr);
    EXPECT_EQ(jar.GetSize(u"img"), -1);
    EXPECT_FALSE(jar.Exist(nullptr));
}

TEST(JarInflaterTest, EachCallGivesBytesOfItsOwnAndNoneAfterClose) {
    JarInflater jar(PackOf({{u"a", "abc"}}));
    // The caller owns the returned array, so writing to it must not reach the pack that later
    // calls read.
    jar.GetData(u"a")[0] = 'X';
    EXPECT_EQ(Text(jar.GetData(u"a")), "abc");
    jar.Close();
    EXPECT_FALSE(jar.Exist(u"a"));
    EXPECT_TRUE(jar.GetData(u"a").IsNull());

    JarWriter writer;
    writer.Add(u"a", "1");
    // Names are compared without case, so "A" would hide "a" and the writer refuses it.
    EXPECT_THROW(writer.Add(u"A", "2"), ArgumentException);
}

// Two files whose names differ by case, behind a reserved number.
Bytes OldPack(uint8_t flag, uint8_t size) {
    // The parameters set the stored size and flag of the second file. Its data stays the single
    // byte y whatever size claims.
    return Bytes::Of({0, 0, 0, 9, 0,   0, 0, 10,   0, 0,    0, 2,  //
                      0, 0, 0, 1, 'A', 0, 0, 0,    1, 'a',         // names
                      0, 0, 0, 0, 0,   0, 0, 5,                    // offsets
                      0, 0, 0, 7, 0,   0, 0, size, 0, flag,        // sizes and flags
                      0, 0, 0, 1, 'x', 0, 0, 0,    1, 'y'});
}

TEST(JarInflaterTest, ReadsPacksOfOtherWriters) {
    const JarInflater jar(OldPack(0, 3));
    EXPECT_EQ(Names(jar), Texts{u"a"});
    // Both names become "a" and the later file wins, so x can't be reached. GetSize reports the
    // stored 3, although the data is one byte long.
    EXPECT_EQ(Text(jar.GetData(u"A")), "y");
    EXPECT_EQ(jar.GetSize(u"a"), 3);

    // The flag alone doesn't make a file compressed: with a stored size of 0 the bytes are handed
    // out as they are. With a size of 5 the file counts as compressed, which isn't supported.
    EXPECT_EQ(Text(JarInflater(OldPack(JarInflater::FLAG_DEFLATE, 0)).GetData(u"a")), "y");
    const JarInflater compressed(OldPack(JarInflater::FLAG_DEFLATE, 5));
    EXPECT_EQ(MessageOf([&] { compressed.GetInputStream(u"a"); }),
              u"JarInflater.getInputStream() 圧縮には対応していません");
}

// Wherever the file ends and whatever single byte changes, each read gives bytes or an error, and never more
// bytes than the file has.
TEST(JarInflaterTest, DamagedPacksAreErrors) {
    const Bytes pack = PackOf({{u"a", "abc"}, {u"b.txt", "de"}});
    const auto readAll = [](const Bytes& data) {
        const JarInflater jar(data);
        for (const String& name : Names(jar))
            EXPECT_LE(jar.GetData(name).Length(), data.Length());
    };
    readAll(pack);
    // The loop stops one byte short of the whole pack, which was read just before. A cut at 0
    // gives an empty array, and that too must end as an EOFException, not as a null error.
    for (int32_t length = 0; length < pack.Length(); length++) {
        const Bytes cut = Bytes::Of(std::span<const uint8_t>(pack.Span(0, length)));
        EXPECT_THROW(readAll(cut), java::io::EOFException) << length;
    }
    int32_t errors = 0;
    for (int32_t at = 0; at < pack.Length(); at++) {
        for (const uint8_t value : {0, 1, 0x7F, 0x80, 0xFF}) {
            const Bytes changed = pack.Clone();
            changed[at] = value;
            try {
                readAll(changed);
            } catch (const Exception&) {
                // Other kinds of exception aren't caught and so fail the test. A change may also
                // load well, for instance when it hits file contents or the byte already had that
                // value.
                errors++;
            }
        }
    }
    // Guards the loop itself: if damage were no longer noticed, the bounds above could still hold.
    EXPECT_GT(errors, 100);
    EXPECT_EQ(MessageOf([] {
                  JarInflater(Bytes::Of({0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF}));
              }),
              u"Jarファイルが破損しています");
    EXPECT_THROW(JarInflater{Bytes()}, NullReferenceException);
}

class JarFolderTest : public testing::Test {
protected:
    // The folder is deleted after this body, so the list of its files must not outlive it.
    ~JarFolderTest() override { io::AssetReader::ForgetFileList(); }
    void Ship(const std::string& name, const Bytes& content) {
        host::Files::Write(folder_ / name, content.Span());
        host::Assets::SetFolder(folder_);
        // Without this a reader could go on using a list made before the file was written.
        io::AssetReader::ForgetFileList();
    }
    void Ship(const std::string& name, std::string_view text) {
        Ship(name, Bytes::Of(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size())));
    }

    const TemporaryFolder folder_;
};

TEST_F(JarFolderTest, LooseFilesComeBeforeTheFoldersPack) {
    Ship("Data/img/a.png", "loose");
    Ship("Data/img/list.txt", "loose list");
    // The first pack stays in place during the second round, so that round shows which of two
    // packs wins. The file b.png contains the path of its own pack and thus tells which one was
    // read.
    for (const std::string_view place : {"Data/img/img.dat", "Data/img.dat"}) {  // the second one comes first
        Ship(std::string(place), PackOf({{u"a.png", "packed"}, {u"b.png", place}, {u"seb.txt", "list"}}));
        const JarInflater jar(u"img");
        EXPECT_EQ(jar.GetDirectory(), u"img/");
        EXPECT_TRUE(jar.GetFiles().IsNull());
        EXPECT_EQ(Text(jar.GetData(u"a.png")), "loose");
        EXPECT_EQ(jar.GetSize(u"a.png"), 5);
        EXPECT_EQ(Text(jar.GetData(u"b.png")), place);
        EXPECT_TRUE(jar.Exist(u"a.png"));
        // Exist looks at loose files only for a folder, so it is false here although GetData has
        // just found b.png in the pack.
        EXPECT_FALSE(jar.Exist(u"b.png"));
        EXPECT_EQ(Text(jar.GetData(u"list.INF")), "loose list");
        // Both text endings lead to the same file: list.INF finds the loose list.txt, and seb.inf
        // finds seb.txt in the pack.
        EXPECT_EQ(Text(jar.GetData(u"seb.inf")), "list");
        EXPECT_EQ(jar.GetInputStream(u"b.png")->Available(), static_cast<int32_t>(place.size()));
    }
    // A folder that doesn't exist is no error until a file is wanted, and even then the answer is
    // null.
    EXPECT_TRUE(JarInflater(u"other/").GetData(u"a.png").IsNull());
}

TEST_F(JarFolderTest, LibrariesHavePacksOfTheirOwn) {
    Ship("Library/VeltoLibrary.resource.veltolib.bytes", PackOf({{u"A.png", "library"}, {u"b.png", "B"}}));
    // Another library has a resource of the same name, without files. If it were picked by
    // mistake, b.png would be missing below.
    Ship("Library/Other.resource.veltolib.bytes", PackOf({}));
    Ship("Data/lib/veltolib/A.png", "own");
    const JarInflater jar(u"VeltoLibrary", u"veltolib");
    // A loose file under Data/lib wins over the library's pack, and its name is found whatever its
    // case.
    EXPECT_EQ(Text(jar.GetData(u"a.png")), "own");
    EXPECT_EQ(jar.GetSize(u"a.png"), 3);
    EXPECT_EQ(Text(jar.GetData(u"b.png")), "B");

    Ship("Data/extra/pack", PackOf({{u"c", "C"}}));
    EXPECT_EQ(Text(JarInflater(u"VeltoLibrary", u"extra/pack").GetData(u"c")), "C");
    // The folder Data/lib exists by now, but a folder alone is no resource, so the constructor
    // fails.
    EXPECT_EQ(MessageOf([] { JarInflater(u"VeltoLibrary", u"lib"); }), u"No resource assmbly. \"lib\"");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
