// The lineup between its pack, its cache and a server.
#include <gmock/gmock.h>

#include "base/teskel/system/lineup/ui/LineupManager.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "base/teskel/util/text/Language.h"
#include "host/drawing/PictureFile.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::system::lineup::ui {
namespace {

using common::cfg::Config;
using testing::ElementsAre;
using testing::IsEmpty;
using Trouble = host::WebServer::Trouble;

class LineupThreadTest : public testing::Test, public TestService {
protected:
    LineupThreadTest() {
        Config::LANGUAGE = util::Language::ENGLISH;
        Config::TESKEL_EDITOR = false;
        host::Assets::SetFolder(assets_);
        // The answer has to be in place before LoggedIn, which comes last. The tests rely on these
        // ids: a game that is not among them, such as 99, gets no weight.
        SetAnswer("appli", Ok(Int(1) + Block("0,12\n11,1\n12,1\n13,1\n163,1\n40000,1")));
        LoggedIn();
    }
    // The asset folder is a global setting and must not go on pointing at assets_, which is
    // removed right after this.
    ~LineupThreadTest() override { host::Assets::SetFolder(""); }

    static std::string Packed(const std::string& list) {
        return Text(util::Compressor::Compress(BytesOf(list)));
    }
    // A picture of two by two pixels with all bits set, just enough to be a real PNG.
    static std::string Banner() {
        const host::Bytes file = host::WritePng({2, 2, std::vector<int32_t>(4, -1)});
        return {file.begin(), file.end()};
    }
    void Ship(const std::map<std::string, std::string>& files) {
        util::JarWriter pack;
        for (const auto& [name, content] : files)
            pack.Add(String::FromUtf8(name), BytesOf(content));
        host::Files::Write(assets_ / "Data/lineup.dat", pack.ToByteArray().Span());
        host::Assets::SetFolder(assets_);
    }
    // A request with the mode "list" gets the first answer, and one with another mode, as for
    // banners, gets the second. Both are copied into the handler, so temporaries may be passed.
    void Offer(const std::string& listAnswer, const std::string& imageAnswer) {
        Serve("lineup",
              [=](const Request& r) { return r.Field("mode") == "list" ? listAnswer : imageAnswer; });
    }
    static std::vector<int32_t> Ids(const LineupManager::Lineups& entries) {
        std::vector<int32_t> ids;
        for (const Ref<LineupData>& entry : entries)
            ids.push_back(entry->GetGameId());
        return ids;
    }

    const TemporaryFolder assets_;
    LineupManager lineup_;
};

TEST_F(LineupThreadTest, AWeightDependsOnTheGameThatShowsIt) {
    // The last field holds pairs of game and weight, where game 0 stands for all others. In
    // "0,5&34,-1&12,0", game 12 gets 0, while the -1 for game 34 falls back to the general 5. A
    // negative general weight, an empty first field, an unknown game or the showing game itself
    // gives 0.
    const std::tuple<int32_t, String, int32_t, int32_t> cases[] = {{11, u"a@b@@0@0,5&34,-1&12,0", 12, 0},
                                                                   {11, u"a@b@@0@0,5&34,-1&12,0", 34, 5},
                                                                   {11, u"a@b@@0@0,5&34,7", 34, 7},
                                                                   {11, u"a@b@@0@0,-3", 34, 0},
                                                                   {11, u"@b@@0@0,5", 34, 0},
                                                                   {11, u"a@b@@0@0,5", 11, 0},
                                                                   {99, u"a@b@@0@0,5", 34, 0}};
    for (const auto& [game, text, showing, weight] : cases) {
        // The weight is that for the running game, so the id is set before the entry is loaded.
        Config::PID = showing;
        LineupData entry;
        entry.Load(game, text);
        EXPECT_EQ(entry.GetRatio(), weight) << text.ToUtf8() << " in " << showing;
    }
}

TEST_F(LineupThreadTest, WithoutAPackNobodyIsAsked) {
    lineup_.Start(1);
    EXPECT_THAT(TakeScripts(), IsEmpty());
    EXPECT_EQ(lineup_.GetLineups().Length(), 0);
    // A pack that is there but has no list.bin gives null, without an error.
    Ship({{"other", "x"}});
    EXPECT_TRUE(lineup_.GetLineups().IsNull());
}

TEST_F(LineupThreadTest, ThePackedListFallsBackToAnEarlierLanguageAndLeavesOutWhatCouldHarm) {
    // The columns after the id belong to the languages, parted by tabs. Game 11 has an empty
    // second column and game 12 has none, so both use the first. Game 13 goes because its picture
    // name climbs out of the folder, and game 40000 goes although the service knows it.
    Ship({{"list.bin", Packed("11\ta@file:///x#http://@_b@0@0,1\t\n"
                              "12\ta@http://shop/@@0@0,1\n"
                              "13\ta@b@/../../x@0@0,1\n"
                              "40000\ta@b@@0@0,1")},
          {"gm11_b.png", Banner()}});
    const LineupManager::Lineups list = lineup_.GetLineups();
    ASSERT_THAT(Ids(list), ElementsAre(11, 12));
    EXPECT_TRUE(list[0]->GetURL().StartsWith(u"market://details?id="));
    EXPECT_EQ(list[1]->GetURL(), u"http://shop/");
    // The picture name is "gm", the id and the suffix from the entry, here gm11_b.png. Game 12 has
    // no picture in the pack, so its load fails without an exception.
    EXPECT_TRUE(list[0]->LoadImage());
    EXPECT_FALSE(list[1]->LoadImage());
    EXPECT_THAT(TakeScripts(), IsEmpty());
}

TEST_F(LineupThreadTest, ANewGameIsShownFirstAndItsBannerIsFetchedOnce) {
    Ship({{"update.txt", "old"}});
    // Only game 12 has a 1 in its fourth field, which marks it as new. So its banner is asked for
    // before that of game 11, though it stands second in the list.
    Offer(Ok(Block(Packed("11\t\ta@b@@0@0,1\n12\t\ta@b@@1@0,1")) + Block("new")), Ok(Block(Banner())));
    lineup_.Start(1);
    // An entry is showable only once its picture is there, so game 11 is still missing after the
    // first start.
    EXPECT_THAT(Ids(lineup_.GetShowableLineups()), ElementsAre(12));
    std::vector<Request> requests = TakeRequests();
    ASSERT_EQ(requests.size(), 2u);
    // The text of update.txt goes out as the time, first the one from the pack and at the next
    // start the one from the server's last answer.
    EXPECT_EQ(requests[0].Field("time"), "old");
    EXPECT_EQ(requests[1].Field("files"), "gm12.png");

    // An empty answer means that the list has not changed. The stored one stays in use, and only
    // the picture still missing is fetched.
    Offer(Ok(), Ok(Block(Banner())));
    lineup_.Start(2);
    requests = TakeRequests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].Field("time"), "new");
    EXPECT_EQ(requests[1].Field("files"), "gm11.png");
    // Two bytes give the length 13, then each id from 0 to 12 has one byte: eleven zeros, 1 for
    // game 11 and 2 for game 12. This matches the starts at which each was showable. The first
    // part needs its explicit length because it begins with a zero byte.
    EXPECT_EQ(Text(lineup_.Write()), std::string("\0\x0D", 2) + std::string(11, '\0') + "\x01\x02");

    lineup_.Start(3);  // too many
    EXPECT_EQ(lineup_.GetShowableLineups().Length(), 2);
    EXPECT_FALSE(lineup_.GetLineups()[0]->GetImage());
}

TEST_F(LineupThreadTest, NothingThatABadServerSaysIsKept) {
    // Only game 11 has its picture in the pack. If a banner for game 12 were accepted from a bad
    // answer, it would become showable and be noticed.
    Ship({{"list.bin", Packed("11\t\ta@b@@0@0,1\n12\t\ta@b@@1@0,1")}, {"gm11.png", Banner()}});
    const auto expectThePackedOne = [&] {
        lineup_.Start(1);
        EXPECT_THAT(Ids(lineup_.GetShowableLineups()), ElementsAre(11));
        for (const String& name : {String(u"list.bin"), String(u"update.txt"), String(u"gm12.png")})
            EXPECT_FALSE(LineupManager::ExistPreferences(name));
    };
    // In turn: a list that cannot be unpacked, an entry with too few fields, a good list without
    // its time, a length far beyond the data, and a refusal. Each is given for the list and the
    // pictures alike.
    for (const std::string& answer :
         {Ok(Block("rubbish") + Block("new")), Ok(Block(Packed("11\ta@b")) + Block("new")),
          Ok(Block(Packed("11\ta@b@@0@0,1"))), Ok(Int(INT32_MAX)), Refusal(3)}) {
        Offer(answer, answer);
        expectThePackedOne();
    }
    // Here the line itself fails, and the packed list must serve just as well.
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::CutOff, Trouble::Rubbish}) {
        Web().SetTrouble(trouble);
        expectThePackedOne();
    }
}

TEST_F(LineupThreadTest, TheEditorCopiesWhatIsNewIntoTheSources) {
    Config::TESKEL_EDITOR = true;
    // The data folder lies three levels below assets_, under which the folder of the sources is
    // made.
    host::Files::SetDataFolder(assets_ / "a/b/data");
    const std::string sources = assets_ / "Resource/903res/lineup";
    host::Files::CreateFolder(sources);
    Ship({{"other", "x"}});
    // The two columns name different pictures. The editor fetches both, whatever the language set,
    // and puts them beside the list and its time.
    Offer(Ok(Block(Packed("11\ta@b@_ja@0@0,1\ta@b@_en@0@0,1")) + Block("new")), Ok(Block(Banner())));
    lineup_.Start(1);
    EXPECT_THAT(host::Files::ListTree(sources),
                ElementsAre("gm11_en.png", "gm11_ja.png", "list.bin", "update.txt"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::system::lineup::ui
