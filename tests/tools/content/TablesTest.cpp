// Runs the compiler of the tables on the game's own sources and one more file.
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

// Works on a copy of the game's own content, so names such as cafe, nell or tarnwick in the
// sources below are real records with their real numbers. A test that needs more adds one file to
// the copy; the last one throws the tables away and begins with its own. A change to the game's
// tables can therefore fail a test here, for example when cafe is no longer facility 29.
class TablesTest : public ToolTest {
protected:
    TablesTest() : ToolTest("content") {
        // Without the recursive option the files in folders below, such as tables/facilities,
        // would stay behind.
        fs::copy(SourcePath("content/tables"), folder_ / "tables", fs::copy_options::recursive);
        // Pictures are looked up here: "head 99" further down is refused because this list has no
        // such number.
        fs::copy(SourcePath("content/resources.txt"), folder_ / "resources.txt");
    }

    // The rows of a compiled table, by id, and their cells by the names of the header.
    std::map<std::string, std::map<std::string, std::string>> Rows(const std::string& file) const {
        // With a file name behind it the command prints that one table, the header first, with a
        // tab between cells.
        const Result result = Run("tables . " + file);
        EXPECT_EQ(result.Status, 0) << result.Output;
        std::map<std::string, std::map<std::string, std::string>> rows;
        std::vector<std::string> header;
        std::istringstream lines(result.Output);
        for (std::string line; std::getline(lines, line);) {
            // getline yields no last cell for a line that ends in a tab, so an empty last cell
            // would be lost. The added tab closes the last cell: "7" and one tab then give "7" and
            // an empty cell. An empty line gets one cell as well, which row[0] below relies on.
            std::istringstream cells(line + "\t");
            std::vector<std::string> row;
            for (std::string cell; std::getline(cells, cell, '\t');)
                row.push_back(cell);
            // The header is not skipped afterwards: it enters the map as a row too, under the name
            // of its own first column.
            if (header.empty()) header = row;
            // Cells beyond the header share the key "more", so of several the last one stays. A
            // row shorter than the header simply lacks the other keys.
            for (size_t i = 0; i < row.size(); i++)
                rows[row[0]][i < header.size() ? header[i] : "more"] = row[i];
        }
        return rows;
    }

    // Each line that has "# !" must be refused with the words behind that, and no other.
    void ExpectRefused(const std::string& source) const {
        // The clash over facility 29 is expected in zz.txt and not at the cafe, so this file has
        // to be read after the game's own.
        Write("tables/zz.txt", source);
        const Result result = Run("tables .");
        EXPECT_EQ(result.Status, 1);
        std::istringstream lines(source);
        int32_t number = 0, mistakes = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            // The blank at the end belongs to the mark. Where nothing follows it, as for
            // fukidashi, just the file and the line number are compared; an editor that strips
            // blanks at line ends would remove such a mark, and the count at the end would no
            // longer fit.
            if (const size_t mark = line.find("# ! "); mark != line.npos) {
                EXPECT_THAT(result.Output,
                            HasSubstr("zz.txt:" + std::to_string(number) + ": " + line.substr(mark + 4)));
                mistakes++;
            }
        }
        // The search above can't notice a complaint too many. A mistake is told in one line, so
        // counting line breaks also catches an unmarked line that is refused, or a mistake that is
        // told again for a record that inherits it.
        EXPECT_EQ(std::ranges::count(result.Output, '\n'), mistakes) << result.Output;
    }
};

TEST_F(TablesTest, EveryTableIsAsWideAsTheGameExpects) {
    std::istringstream lines(Run("tables .").Output);
    std::vector<int32_t> widths;
    std::string word;
    // A line of the summary is read as six words, the fifth of them a number. Reading stops at the
    // first word that doesn't fit, so a changed wording shows up as a list that is too short. The
    // order of the tables counts as well as their widths.
    for (int32_t width; lines >> word >> word >> word >> word >> width >> word;)
        widths.push_back(width);
    EXPECT_EQ(widths, (std::vector{9, 21, 2,  1, 22, 6, 4, 82, 16, 7,  4, 6, 3, 2,
                                   5, 12, 11, 2, 27, 3, 1, 2,  15, 26, 5, 3, 5, 3}));
}

TEST_F(TablesTest, FieldsBecomeCells) {
    // The kiosk takes upkeep 2 from the pattern, while its own buildPrice replaces the 1 there.
    // Flags are merged instead: init is taken away, select stays and yellow_line is added. The seb
    // is written with chip2 before it because exit00 alone has two meanings.
    Write("tables/zz.txt", R"(
pattern facility tiny
    flags init select
    buildPrice 1
    upkeep 2
facility 990 kiosk  # a comment
    like
        tiny
    name 売店, 50%引き
        | Kiosk, 50% off
    flags -init yellow_line
    buildPrice 1_000
    seb chip2/exit00
    chargeType point
    groupLine
    lightPointColor #ff0001
    firstAffinity 3
    seasonBonus very_bad 7 normal good
    random 0 1, 2 3
        4 5
    designs bench
    rotation up 1 left 2 base left
)");
    using testing::Pair;
    // Cells that aren't listed may change freely. The flag is 2^31 + 16, two bits, and must not
    // turn negative; the colour gets ff in front, and 0xffff0001 as a signed number is -65535. One
    // firstAffinity fills all seven places, and words and numbers mix in seasonBonus. In random a
    // comma or a new line begins the next row, joined by "&". As commas separate values, those in
    // a name become %2C, and the percent sign itself %25.
    EXPECT_THAT(Rows("chips.txt")["990"],
                testing::IsSupersetOf(
                    {Pair("@sort", "990"), Pair("@name", "売店%2C 50%25引き"), Pair("@flag", "2147483664"),
                     Pair("buildPrice", "1000"), Pair("upkeep", "2"), Pair("seb", "2003"),
                     Pair("chargeType", "Point"), Pair("groupLine", "1"), Pair("ground", "-1"),
                     Pair("lightPointColor", "-65535"), Pair("firstAffinity", "3,3,3,3,3,3,3"),
                     Pair("seasonBonus", "100,7,102,103"), Pair("random", "0,1&2,3&4,5"),
                     Pair("designs", "113"), Pair("rotation", "AAH/////AAIDAA=="), Pair("spaces", "")}));
    // The English stands in a table of the same name in its own folder, under the same id and with
    // the same escapes.
    EXPECT_EQ(Rows("English.lproj/chips.txt")["990"]["@name"], "Kiosk%2C 50%25 off");
}

TEST_F(TablesTest, DecimalsDeepListsAndWhatIsSpoken) {
    // The talk and the message are looked up as row 0 below, so they must be numbered before all
    // those of the game.
    Write("tables/00.txt", R"(
tour 990 choir
    name 合唱団 | Choir
    flightName CH-1
    level 2.5
    members nell 100
item 990 polish
    name 磨き粉 | Polish
    category material
effect polish
    power 1
    effect
        cafe, mood great
        bench, quality bad, charge up
talk a_first_word
    speaker: 一 | One
        二 | Two
    tour/choir: 三 | Three
message a_first_page
    happy_hotel: 一 | One
        二\n三 | Two
)");
    EXPECT_EQ(Rows("tour.txt")["990"]["level"], "2.50");
    // "@" separates the facilities and "&" what belongs to one of them: cafe is 29 with mood 2 at
    // great 5; bench is 13 with quality 0 at bad 0, then charge 1 at up 3.
    EXPECT_EQ(Rows("item_effect.txt")["990"]["effect"], "29&2,5@13&0,0&1,3");
    auto talks = Rows("talk.txt");
    // The rows of a talk form a chain through "next". Both references stay valid although the
    // second lookup may add a row, since a std::map doesn't move its elements.
    auto &first = talks["0"], &second = talks[first["next"]];
    // A bare "speaker" is stored as -1, and the deeper line joins the same row as its further
    // text.
    EXPECT_EQ(first["chara"] + first["text"] + first["more"], "-1一二");
    // The tour 990 speaks as 10990, that is 10000 above its id, and -1 as "next" ends the talk.
    EXPECT_EQ(second["chara"] + second["text"] + second["next"], "10990三-1");
    auto message = Rows("evtmsgs.txt")["0"];
    // Pages are joined by commas, with one type for each page, hence "4,4". The line break within
    // the second page is kept as %0A.
    EXPECT_EQ(message["type"] + " " + message["text"], "4,4 一,二%0A三");
}

TEST_F(TablesTest, ATextOfAScriptIsOneLineOfTheTranslations) {
    Write("tables/zz.txt", R"(
event 990 a
    execsScript [talk] "北\n口" | "North\nGate":
        nell: <0>
)");
    // The key is the Japanese text itself, with a backslash and an "n" as in the source. A real
    // line break would tear the row in two, and no row would have this key.
    EXPECT_EQ(Rows("English.lproj/text.txt").count("北\\n口"), 1);
}

TEST_F(TablesTest, MistakesInTheOutline) {
    ExpectRefused(R"(
facilty 990 a          # ! no kind of record is called "facilty"; did you mean "facility"?
facility b             # ! write: facility NUMBER NAME
facility 1000 c        # ! its number can be at most 999
goods 128 d            # ! its number can be at most 127
facility 29 e          # ! facility 29 is "cafe" already, at ./tables/facilities/
facility 991 cafe      # ! the facility "cafe" is there already, at
facility 992 Big       # ! "Big" can't be a name
effect phoen           # ! there is no item "phoen"; did you mean "phone"?
facility 993 f
    buildprize 1       # ! no facility has a field "buildprize"; did you mean "buildPrice"?
    upkeep 1
    upkeep 2           # ! upkeep was told already, in line 12
facility 994 g
    like caffe         # ! there is no facility "caffe"; did you mean "cafe"?
facility 995 h         # ! "h" is like itself
    like h
facility 996 i
    upkeep 1
  mood 1               # ! this line is indented less
)");
    // An ordinary literal, since a raw string would keep the escapes as letters. 0x94 can't begin
    // a character in UTF-8, so the file must be refused before its fields are understood.
    ExpectRefused("facility 990 a\n    name \x94\x84 | A  # ! please save this file as UTF-8\n");
    // The wide blank looks like an indent but is none of the blanks that are counted as one.
    ExpectRefused("facility 990 a\n\u3000name A  # ! this line is indented with a wide blank\n");
}

TEST_F(TablesTest, ALongLineOfLikesIsRefused) {
    std::string line;
    // Every pattern is like the next, 20000 deep, and p30000 ends the chain, so there is neither a
    // circle nor a missing name to complain of.
    for (int32_t i = 10000; i < 30000; i++)
        line += "pattern facility p" + std::to_string(i) + "\n    like p" + std::to_string(i + 1) + "\n";
    Write("tables/zz.txt", line + "pattern facility p30000\n    upkeep 1\n");
    const Result result = Run("tables .");
    EXPECT_EQ(result.Status, 1);
    EXPECT_THAT(result.Output, HasSubstr("zz.txt:129: too many are like one another"));
}

TEST_F(TablesTest, MistakesInFields) {
    // The wrong upkeep sits in a pattern that two facilities inherit, yet it is told once, at its
    // own line. A field that is missing has no line, so the head of the record is named. The
    // quality of twenty nines is too large even for 64 bits and must still be met with the
    // ordinary limit.
    ExpectRefused(R"(
pattern facility bad
    upkeep lots                # ! upkeep must be a whole number, not "lots"
facility 990 a                 # ! a needs the field name
    like bad
    flags biulding             # ! flags knows no word "biulding"; did you mean "building"?
    chargeType cash            # ! chargeType knows no word "cash"; choose from money, none, point
    seb exit00                 # ! "exit00" has two meanings; write chip/exit00 or chip2/exit00
    ground flor                # ! ground knows no facility "flor"; did you mean "floor"?
    buildPrice 90_000_000      # ! buildPrice can be at most 85000000
    quality 99999999999999999999  # ! quality can be at most 10000000
    groupLine true             # ! groupLine is yes or no
    firstAffinity 1 2          # ! firstAffinity takes 7 values, but "1 2" has 2
    random 1 2, 3              # ! random takes 2 values in each row
    rotation north 1           # ! "north" is no direction
    explain 説明               # ! the English is missing
    hint 説明 | せつめい        # ! the English has Japanese letters
    fukidashi <0>完成 | Done   # ! 
    saleTerms event(nothing)   # ! 
facility 991 b
    like bad
    name B
city 999 c                     # ! city 998 is missing; this table can have no gaps
    like tarnwick
    friendshipMax 0            # ! friendshipMax must be at least 1, not 0
character 990 d
    like nell
    difficulty 1.234           # ! difficulty must be a number with at most two places
    head 99                    # ! resources.txt has no picture 99 in "head"
request 990 e
    like fair
    investFinishDate 25:00     # ! the hour can be at most 23
    findScript
        [talk]:
            nel: 一 | One      # ! a talk knows no character or tour "nel"; did you mean "nell"?
talk f
    一 | One                   # ! begin with who speaks
talk g
    nell: 一 | One
    Nell: 二 | Two             # ! begin with who speaks, in small letters
talk two_speakers
    nell: <0>です | <0>
    posy: <0>? | <0>?          # ! a second speaker can't say <0>; let the talk end here and a new one begin
event 990 h
    execsScript
        [talk]:
            nell: 一 | One
            [money] 5          # ! "[money] 5" lacks its Japanese and the bar, or is no text and indented too far
facility 992 i
    name 店 | Shop
        buildPrice 100         # ! "buildPrice 100" lacks its Japanese
)");
}

TEST_F(TablesTest, MistakesThatWouldOnlyShowInPlay) {
    // These records are well formed line by line; it takes the whole record, or others beside it,
    // to see what is wrong. What is absent is told at the head: vehicle 11 gives no animation,
    // which counts as 0 and is below 1. Facility d names itself among its designs, so it would be
    // a design that has designs. Several values lie just past their limit, such as 128 for
    // firstHaveNum.
    ExpectRefused(R"(
item 990 a                     # ! a: without an effect of its name
    name A
    category material
    firstStock 1               # ! a: this can't be handed out before the airport exists
request 990 b
    name B
    flags mayor
    type invite
    conditionTarget cafe       # ! b: its conditionTarget must be a character
    inviteSucceed [money] 1    # ! b: a mayor's inviteSucceed must open a city
request 991 c                  # ! c: it ends in the prize window
    name C
    type quality
    conditionValue 1
    firstClient nell
facility 990 d
    name D
    designs d                  # ! d: a design can have no designs of its own
facility 991 h
    name H
    mood -10_000_000           # ! h: mood must be from -1000 to 1000, not -10000000
    moodRange 1_000_000        # ! h: moodRange must be from -1 to 99
    firstHaveNum 128           # ! h: firstHaveNum must be from 0 to 127
    moveCostOK 0               # ! h: moveCostOK must be from 1 to 1600
    popularity 20_000_000      # ! h: popularity must be from 0 to 100000
vehicle 11 i                   # ! i: animation must be from 1 to 99, not 0
    image fuel
character 991 k
    name K
    bodies 10_000 none         # ! k: there is no body 10000
character 990 e                # ! e: a customer needs a customerZone
    name E
    flags customer
    type customer
    talk 0
    satisfactionMax 1
item 991 f
    name F
    category other
    execsScript [gift] item.money, rank * 100  # ! f: the game reads its execsScript ahead
request 992 g
    like fair
    completeScript [sale] wren # ! g: every load repeats its first [sale]
)");
}

TEST_F(TablesTest, WithAMistakeTheLastGoodTablesStay) {
    // Without any tables the build has to succeed, so a few small files are enough for a first
    // good result.
    fs::remove_all(folder_ / "tables");
    fs::create_directory(folder_ / "Data");
    Write("Data/encrypt_key.inf", "00000001");
    Write("colours.txt", "i ink #000000\nr red #ff0000\nm grass #00ff00\n");
    Write("resources.txt", "");
    // Asserted, because without a first build there would be nothing to compare with at the end.
    ASSERT_EQ(Run("build . out").Status, 0);
    const std::string good = Read("out/Data/xls.dat");

    fs::create_directory(folder_ / "tables");
    // One event is enough to fail: once there are events, the one the game starts from must be
    // among them.
    Write("tables/story.txt", "event 1 alone\n");
    const Result result = Run("build . out");
    EXPECT_EQ(result.Status, 1);
    EXPECT_THAT(result.Output,
                HasSubstr("event 100 is missing; the game counts on it as EventData::ID_NEWGAME"));
    // Byte for byte the earlier file: a build that fails must not have begun to replace it.
    EXPECT_EQ(Read("out/Data/xls.dat"), good);
}

}  // namespace
}  // namespace tarnwick::content
