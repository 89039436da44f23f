// Runs the compiler of the content on small sources of its own.
#include <gmock/gmock.h>

#include <map>

#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "host/drawing/PictureFile.h"
#include "tests/Paths.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

using velto::teskel::ui::Seb;
using velto::teskel::ui::Sprite;
using velto::teskel::util::Encrypter;
using velto::teskel::util::JarInflater;

class ContentTest : public ToolTest {
protected:
    ContentTest() : ToolTest("content") {
        // Pack opens the archives with the same key, so the two texts must be changed together.
        Write("Data/encrypt_key.inf", "00000001,00000002");
        // A colour has either one value for the whole year or four, one for each season from 0 to
        // 3.
        Write("colours.txt", "i ink #000000\nr red #ff0000\nm grass #00ff00 #00aa00 #ffff00 #ffffff\n");
        Write("resources.txt",
              "com set HAND 0 2 8x8 at -4 -8\n"
              "com set HOLE 3 1 4x4\n"
              "com image HAND 7 8x8\n"
              "season_chip image MEADOW 0 8x8\n"
              "sound sound BLIP 2\n");
    }

    // This hides the Write of ToolTest and puts everything below source/. A test that wants to
    // write elsewhere in the folder has to call ToolTest::Write by its full name.
    void Write(const std::string& name, std::string_view text) const {
        host::Files::Write(folder_ / "source/" + name, host::Bytes(text.begin(), text.end()));
    }
    // What the program says.
    std::string Build(const std::string& output = "out", int expected = 0) const {
        const Result result = Run("build source " + output);
        // A wrong status doesn't end the test, so the caller still gets the output and can compare
        // the message.
        EXPECT_EQ(result.Status, expected);
        return result.Output;
    }
    // Paths relative to the output folder are the keys, so two folders can be compared as a whole,
    // names and contents together.
    std::map<std::string, host::Bytes> Output(const std::string& output) const {
        std::map<std::string, host::Bytes> files;
        for (const std::string& name : host::Files::ListTree(folder_ / output))
            files[name] = host::Files::Read(folder_ / output + "/" + name).value();
        return files;
    }
    JarInflater Pack(const std::string& name) const {
        const Bytes data = Bytes::Of(std::span<const uint8_t>(Output("out").at("Data/" + name)));
        // Decode works in place on data, so it has to run before the inflater gets the bytes.
        Encrypter::Decode(data, Encrypter::ParseKey(u"00000001,00000002"));
        return JarInflater(data);
    }
    static int32_t PixelOf(const host::Bytes& png, int32_t x, int32_t y) {  // from the top left
        const host::Picture picture = host::ReadPicture(png).value();
        // The rows of a Picture run from the bottom up. In a picture 6 high, y = 0 from the top is
        // row 6 - 1 - 0 = 5.
        return picture.argb[static_cast<size_t>((picture.height - 1 - y) * picture.width + x)];
    }
};

TEST_F(ContentTest, MakesOnlyWhatChanged) {
    // Without any sources the build still succeeds and makes everything out of placeholders. Hand
    // is named twice because the list has it both as a set and as an image.
    EXPECT_EQ(Build(),
              "source/archives/com is missing: placeholders for hand hole hand\n"
              "source/archives/season_chip is missing: placeholders for meadow\n"
              "source/archives/sound is missing: placeholders for blip\n"
              "Archives made: 39\n");
    EXPECT_EQ(Build(), "");
    // No picture copies the shared one yet, so nothing has to be made again.
    Write("archives/shared/thing.pic", "size 2 2\nrect 0 0 2 2 red\n");
    EXPECT_EQ(Build(), "");
    Write("archives/com/hand.pic", "size 8 8\ncopy 1 1 shared/thing\n");
    EXPECT_EQ(Build(), "Archives made: 2\n");  // with the atlases, which have pictures of it
    // Only the shared picture changes here. The build must remember that hand copies it, or com
    // would keep the old pixels.
    Write("archives/shared/thing.pic", "size 2 2\nrect 0 0 1 1 red\n");
    EXPECT_EQ(Build(), "Archives made: 2\n");

    // A build from nothing must give byte for byte what the step by step builds gave. Otherwise
    // what was skipped above would show here.
    Build("again");
    EXPECT_EQ(Output("out"), Output("again"));
}

TEST_F(ContentTest, AGameThatIsReadingMeanwhileReadsTheOldFileToItsEnd) {
    Build();
    const std::string file = folder_ / "out/Data/com.dat", opened = folder_ / "opened";
    // The hard link stands for a game that has the file open. If the build wrote into the existing
    // file, the link would show the new content; it has to put a new file in its place.
    std::filesystem::create_hard_link(file, opened);
    const auto old = host::Files::Read(opened);
    // This file belongs to no listed picture. When the archive is made again, the build has to
    // clear it away.
    ToolTest::Write("out/Data/season_chip/gone.png", "of a picture that there was");
    for (const char* picture : {"com/hand", "season_chip/meadow"})
        Write(std::string("archives/") + picture + ".pic", "size 8 8\nrect 0 0 2 2 red\n");
    Build();
    EXPECT_EQ(host::Files::Read(opened), old);
    EXPECT_NE(host::Files::Read(file), old);
    EXPECT_FALSE(Exists("out/Data/season_chip/gone.png"));
}

TEST_F(ContentTest, NamesTextAndReasonOfALanguagePackThatTheGameWouldRefuse) {
    Write("english.txt", "\"門\" \"Gate\"");
    Write("archives/xls/manual.txt", "一,二");
    Write("archives/xls/English.lproj/manual.txt", "One,Two");
    Build();
    const host::Bytes list = Output("out").at("Data/language_pack_template_en.txt");
    // The template is taken apart by its last line, which belongs to Gate. Its number, up to the
    // first comma, becomes the reference that the packs below use.
    const std::string lines(list.begin(), list.end()), last = lines.substr(lines.rfind('\n') + 1);
    const std::string id = "#" + last.substr(0, last.find(','));
    // The search goes from the name back to the beginning of its line and takes the nine digits of
    // the number there.
    const std::string manual = "#" + lines.substr(lines.rfind('\n', lines.find(",manual,")) + 1, 9);
    // Each pack has one mistake, and the message must name the text by number and English wording
    // where there is one. The manual has two pages, so three fields are one too many. The lone
    // byte FC is a letter in an old western encoding but can't occur in UTF-8.
    const std::pair<std::string, std::string> cases[] = {
        {"@title,Deutsch", "de.csv has no @language."},
        {"@language,de\n" + id + ",Tor\t2",
         id + " (Gate) has a character that separates texts, such as a tab."},
        {"@language,de\n" + id + ",<btn=A>Tor",
         id + " (Gate) has a size, picture or button tag with a bad number."},
        {"@language,de\n#2000000000,Tor", "#2000000000 is not a text of this game."},
        {"@language,de\n" + id + ",=" + id + " auf", "a reference stands alone."},
        {"@language,de\n" + manual + ",Eins,Zwei,Drei", manual + " (One,Two) must have 2 page(s)"},
        {"@language;de\n" + id + ";Tor", "It begins with lines such as @language,fr-FR"},
        // What spreadsheets make of a pack.
        {"@language,de\n" + id + ",T\xFCr", "This is not UTF-8."},
        {"@language,de\n" + id + ",#NAME?", "took texts that begin with = for formulas."},
    };
    for (const auto& [pack, reason] : cases) {
        Write("languages/de.csv", pack);
        EXPECT_THAT(Build("out", 1),
                    testing::AllOf(testing::HasSubstr("de.csv"), testing::HasSubstr(reason)));
    }
    const std::string good = "@language,de\n" + id + ",Tor";
    Write("languages/de.csv", good);
    Write("languages/my pack.csv", good);
    EXPECT_THAT(Build("out", 1), testing::HasSubstr("my pack.csv: The name"));
    // The badly named pack has to go first, as it would make each later build fail as well.
    std::filesystem::remove(folder_ / "source/languages/my pack.csv");
    Build();
    EXPECT_TRUE(Pack("language.dat").Exist(u"de.csv"));
    const std::string another = "#" + lines.substr(0, lines.find(','));
    // A reference to another text and a formula around one are both accepted when they fill the
    // whole field. Among the cases above, the same reference with a word behind it was refused.
    for (const std::string& expression : {"=" + another, "=MID(" + another + ",1,-1)&'2'"}) {
        Write("languages/de.csv", "@language,de\n" + id + "," + expression);
        Build();
    }
    // These are copies of one pack without a @title line, so their titles come out equal although
    // the file names differ.
    for (const char* name : {"languages/de-2.csv", "languages/de-3.csv"})
        Write(name, good);
    EXPECT_THAT(Build("out", 1), testing::HasSubstr("These have the same @title"));
}

TEST_F(ContentTest, AnEmptyLanguagePackTakesNoTranslationsPlace) {
    Write("languages/de.csv", "@language,de");
    const Result result = Run("pack source/languages/de.csv");
    EXPECT_EQ(result.Status, 1);
    EXPECT_THAT(result.Output, testing::HasSubstr("de.csv is there already"));
    // The file still has the 12 bytes of "@language,de", so the refused command hasn't touched it.
    EXPECT_EQ(host::Files::Read(folder_ / "source/languages/de.csv")->size(), 12u);
}

TEST_F(ContentTest, SourcesReplacePlaceholders) {
    Build();
    // The placeholder already has the measures from the list, 8x8 at -4 -8, so the game can place
    // it before there is a picture.
    EXPECT_EQ(Seb(Pack("com.dat").GetData(u"hand.seb")).GetBRect(1), velto::teskel::type::Rect(-4, -8, 8, 8));
    EXPECT_FALSE(Pack("com.dat").Exist(u"hand.txt"));

    // Three fields of 4x6 lie side by side. Field 1 therefore starts at U = 4, and the origin 2 5
    // puts its sprite at X = -2, Y = -5. TexId 7 is the number of the image HAND in the list.
    Write("archives/com/hand.pic", "cells 3 4 6\norigin 2 5\ncell 1\nrect 0 0 2 2 red\noutline #000000\n");
    Write("archives/com/hand.txt", "as it is");
    Build();
    const JarInflater com = Pack("com.dat");
    const Seb hand(com.GetData(u"hand.seb"));
    EXPECT_EQ(hand.Length(), 3);
    const Sprite second{.FrameNo = 1, .TexId = 7, .X = -2, .Y = -5, .U = 4, .W = 4, .H = 6};
    EXPECT_EQ(hand.Get(1, 0), second);
    const Bytes png = com.GetData(u"hand.png");
    const host::Bytes picture(png.begin(), png.end());
    // The red square covers x = 4 and 5 of the sheet, and the outline follows at 6. On the left it
    // would fall on x = 3, which belongs to field 0 and must stay empty.
    EXPECT_EQ(PixelOf(picture, 4, 0), static_cast<int32_t>(0xFFFF0000));
    EXPECT_EQ(PixelOf(picture, 6, 1), static_cast<int32_t>(0xFF000000));
    EXPECT_EQ(PixelOf(picture, 3, 0), 0);  // the outline stays in its field
    EXPECT_TRUE(com.Exist(u"hand.txt"));
    EXPECT_TRUE(com.Exist(u"hole.seb"));

    // A set of its own replaces the frames that the cells would give. All three frames show field
    // 1 mirrored, while the second layer has something in frame 2 only, so it is empty in frame 1.
    Write("archives/com/hand.set", "0-2 hand:1 at 0 0 mirror\nlayer\n2 fill 1 2 3 4 red\n");
    Build();
    const Seb moving(Pack("com.dat").GetData(u"hand.seb"));
    EXPECT_TRUE(moving.Get(1, 0).ReverseU);
    EXPECT_TRUE(moving.Get(1, 1).IsEmpty());
    EXPECT_EQ(moving.Get(2, 1).Color, static_cast<int32_t>(0xFFFF0000));
}

TEST_F(ContentTest, ABuildingIsCutCloseAndKnowsItsPartsAndMarks) {
    Write("archives/com/hand.pic",
          "building 1 1 10 3\n"
          "cell 0-2\nrect 20 12 4 5 red\n"
          "cell 1\nmark -20 1 0 3\n"
          "cell 2\nstands 1 1 in 0\n");
    Build();
    Seb hand(Pack("com.dat").GetData(u"hand.seb"));
    // Three fields give only two frames, because the last one is a part that stands in field 0.
    // That is also why field 0 has two depth entries and field 1 has one.
    EXPECT_EQ(hand.Length(), 2);
    // Only the painted 4x5 pixels are kept of the field. They lie at 20,12 in the sheet, and with
    // the building's height of 10 taken off, Y becomes 12 - 10 = 2.
    const Sprite body{.FrameNo = 0, .TexId = 7, .X = 20, .Y = 2, .U = 20, .V = 12, .W = 4, .H = 5};
    EXPECT_EQ(hand.Get(0, 0), body);
    const auto parts = hand.GetDepthInfo(0, 1);
    ASSERT_EQ(parts.Length(), 2);
    EXPECT_EQ(std::pair(parts[1]->x, parts[1]->y), std::pair(30, 30));
    EXPECT_EQ(hand.GetDepthInfo(1, 1).Length(), 1);
    const Sprite lamp{.FrameNo = 1, .TexId = -20, .X = 60, .Y = 12};
    EXPECT_EQ(hand.Get(1, 1), lamp);

    // What grows only in summer must not be cut off by the measures of spring.
    Write("archives/com/hand.pic", "building 1 1 10\nrect 20 12 4 5 red\nonly 1 rect 0 0 9 9 red\n");
    // Outside season 1 only the small rectangle is painted, which alone would be cut to a width of
    // 4. As one season paints more, the full width of 60 stays for all of them.
    Build();
    EXPECT_EQ(Seb(Pack("com.dat").GetData(u"hand.seb")).Get(0, 0).W, 60);
}

TEST_F(ContentTest, SeasonsDifferWhereTheirColoursDo) {
    // Grass differs from season to season by itself, and the red is painted in season 2 alone.
    // Stone has no colour that changes, so one file serves each list.
    Write("archives/season_chip/meadow.pic", "size 1 1\nrect 0 0 1 1 grass\nonly 2 rect 0 0 1 1 red\n");
    Write("archives/season_chip/stone.pic", "size 1 1\n");
    Build();
    const auto files = Output("out");
    const auto list = [&](const char* name) {
        const host::Bytes& text = files.at(std::string("Data/season_chip/") + name);
        return std::string(text.begin(), text.end());
    };
    EXPECT_EQ(list("img.txt"), "0\tmeadow.png\n1\tstone.png");
    EXPECT_EQ(list("img1.txt"), "0\tmeadow_1.png\n1\tstone.png");
    EXPECT_EQ(PixelOf(files.at("Data/season_chip/meadow_1.png"), 0, 0), static_cast<int32_t>(0xFF00AA00));
    // The red of this season lies over the grass, whose own third colour would have been yellow.
    EXPECT_EQ(PixelOf(files.at("Data/season_chip/meadow_2.png"), 0, 0), static_cast<int32_t>(0xFFFF0000));
}

TEST_F(ContentTest, ErrorsNameTheirLineAndLeaveTheArchive) {
    Build();
    const auto before = Output("out");
    Write("archives/season_chip/meadow.pic", "size 1 1\n");  // sound, but it waits for the others
    // Repeats words, to build sources that are far too deep or too long without spelling them out.
    const auto many = [](int32_t count, const std::string& words) {
        std::string text;
        while (count-- > 0)
            text += words;
        return text;
    };
    const struct {
        std::string file, text, complaint;
    } kCases[] = {
        {"com/hand.pic", "rect 0 0 1 1 red", "hand.pic:1: a picture begins with its size"},
        {"com/hand.pic", "size 4 4\n# nothing\nrect 0 0 1 red", "hand.pic:3: \"red\" should be a number"},
        {"com/hand.pic", "size 4 4\nrect 0 0 1 1 rde", "hand.pic:2: there is no colour \"rde\""},
        {"com/hand.pic", "size 99999 4", "hand.pic:1: "},
        {"com/hand.pic", "size 4 4\ncopy 0 0 hand", "hand.pic:2: hand is made from this picture"},
        {"com/hand.pic", "cells 3 4 4\ncell 0-2\ncopy 0 0 self:0,1", "needs a number for each chosen field"},
        {"com/hand.pic", "building 1 1 0 2\ncell 0\nstands 1 1 in 1",
         "hand.pic:3: a part belongs to fields before"},
        {"com/hole.set", "0 hands", "hole.set:1: the archive has no picture \"hands\""},
        {"com/hole.set", "play hand 0 2", "hole.set:1: "},
        {"com/hole.set", "0-20000000000 fill 0 0 1 1 red", "hole.set:1: \"20000000000\" is beyond 9999"},
        {"sound/blip.tune", "c5 h5", "blip.tune:1: \"h5\" is no note"},
        {"com/hand.pic", "size 4 4\n" + many(20'000, "repeat 1 0 0 ") + "rect 0 0 1 1 red",
         "hand.pic:2: too many commands stand in one another"},
        {"com/hand.pic", "size 4 4\n" + many(3, "repeat 9999 0 0 ") + "rect 0 0 1 1 red",
         "hand.pic:2: this is repeated too often"},
        {"com/hand.pic", "size 4000 4000\nrepeat 9999 0 0 rect 0 0 9999 9999 red",
         "hand.pic:2: this paints too much"},
        {"com/hand.pic", "size 2000 2000\nrepeat 24 0 0 rect 0 0 2000 2000 red\nflood 0 0 ink",
         "hand.pic:3: this paints too much"},
        {"com/hand.pic", "size 4000 4000\npolygon red" + many(9999, " 0 0 4000 0 0 4000"),
         "hand.pic:2: this paints too much"},
        {"com/hand.pic", "size 4 4\nrepeat 9999 0 0 rod red" + many(999, " 0 0 0 9999 0 0"),
         "hand.pic:2: this paints too much"},
        {"com/hand.pic", "size 4 4\nrepeat 9999 0 0 pixels 0 0\n" + many(99, "|....|\n"),
         "this is repeated too often"},
        {"com/hand.pic", "size 4 4\nrepeat 9999 0 0 size 4000 4000", "hand.pic:2: a picture has one size"},
        {"com/hand.pic", "cells 9999 1 1 4000\ncell" + many(9999, " 0-9998"),
         "hand.pic:2: a field is chosen twice"},
        {"sound/blip.tune", many(20'000, "( ") + "c5", "blip.tune:1: too many brackets stand in one another"},
        {"sound/blip.tune", many(7, "( ") + many(7, ")9 ") + "c5", "blip.tune:1: this has too many notes"},
        {"sound/blip.tune", "c5" + many(99, "+c5") + ":400", "blip.tune:1: this has too many notes"},
    };
    for (const auto& [file, text, complaint] : kCases) {
        Write("archives/" + file, text);
        EXPECT_NE(Build("out", 1).find(complaint), std::string::npos) << complaint;
        // The changed meadow is in source all the while, so this also shows that one bad source
        // keeps the good archives from being written.
        EXPECT_EQ(Output("out"), before);
        // If the bad file stayed, its error would also turn up in the cases for other files.
        std::filesystem::remove(folder_ / "source/archives/" + file);
    }
}

TEST_F(ContentTest, EachKindOfAnArchiveHasANumberOnce) {
    // Three entries share the number 0 and are accepted, as a number must be unique only among
    // entries of the same archive and kind. The fourth line then repeats a number within one kind.
    const std::string sound = "com set HAND 0 1 4x4\ncom image HAND 0 4x4\nbody set HAND 0 1 4x4\n";
    Write("resources.txt", sound);
    Build();
    for (const char* second : {"com set hole 0 1 4x4", "com image thumb 0 as hand"}) {
        Write("resources.txt", sound + second);
        EXPECT_THAT(Build("out", 1), testing::ContainsRegex("resources.txt:4: .* has the number of hand"));
    }
}

TEST_F(ContentTest, AFileOfGigabytesIsNoSource) {
    Write("archives/com/hand.pic", "size 4 4");
    // Enlarging the file leaves a hole that needs hardly any disk space. The shift is done in
    // uintmax_t, because 3 << 30 doesn't fit into an int; the result is 3072 MB.
    std::filesystem::resize_file(folder_ / "source/archives/com/hand.pic", uintmax_t{3} << 30);  // of holes
    EXPECT_THAT(Build("out", 1), testing::HasSubstr("hand.pic: 3072 MB are no source"));
}

TEST_F(ContentTest, ShippedSourcesAreSound) {
    // The link lets the program find the real sources under content, relative to the test's
    // folder, while its results are written beside the link.
    std::filesystem::create_directory_symlink(SourcePath("content"), folder_ / "content");
    EXPECT_EQ(Run("draw com/finger finger.png").Status, 0);
    EXPECT_EQ(Run("play content/archives/sound/success.tune success.ogg").Status, 0);
    EXPECT_TRUE(host::ReadPicture(host::Files::Read(folder_ / "finger.png").value()));
}

}  // namespace
}  // namespace tarnwick::content
