// The list of friends and a server that knows some.
#include <gmock/gmock.h>

#include <thread>

#include "base/teskel/ui/draw/Graphics.h"
#include "game/system/friends/FriendData.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::system::friends {
namespace {

using testing::IsEmpty;
using testing::StartsWith;
using Trouble = host::WebServer::Trouble;

class FriendsThreadTest : public testing::Test, public velto::teskel::system::TestService {
protected:
    // The answer is set anew before each refresh. What RefreshFriendList throws passes through to
    // the caller.
    void Refresh(const std::string& list) {
        SetAnswer("friend_get", Ok(list));
        friends_.RefreshFriendList();
    }
    // Writes each record as id:minute:state, so that a whole history can be compared as one line.
    static std::string History(const FriendData& friends) {
        String text = u"";
        for (const FriendPlayTimeData& record : friends.GetFriendHistory())
            text = text + record.friendId_.ToString() + u":" + String::Of(int32_t{record.minute_}) + u":" +
                   String::Of(int32_t{record.state_}) + u" ";
        return text.Trim().ToUtf8();
    }

    // Declared before friends_, so the login is done before the list of friends is built.
    Client& client_ = LoggedIn();
    MyFriend friends_;
};

TEST_F(FriendsThreadTest, OnlyAPlayerWithANameAsksAboutOthers) {
    // Without a name, an application throws while the two refreshes do nothing. None of the three
    // may reach the server.
    EXPECT_THROW(friends_.CgiApplyFriend(u"7"), Exception);
    EXPECT_FALSE(friends_.UpdateRandomFriend());
    friends_.RefreshFriendList();
    EXPECT_THAT(TakeScripts(), IsEmpty());

    EXPECT_FALSE(FriendData::IsEffectiveRegistName(u"  "));
    EXPECT_FALSE(FriendData::IsEffectiveRegistName(u"Ito", 2));
    EXPECT_TRUE(FriendData::IsEffectiveRegistName(u"Ito", 3));
    friends_.CgiRegistFriend(u"伊藤&", -1);
    friends_.SetFriendName(u"伊藤&");
    // The blanks around the number are dropped, as the query below shows friendid=7.
    EXPECT_FALSE(friends_.CgiSearchFriend(u" 7 "));
    friends_.CgiApplyFriend(u"7");
    friends_.CgiApproveFriend(u"8");
    friends_.CgiRefuseFriend(u"9");

    std::vector<std::string> asked;
    for (const Request& r : TakeRequests())
        asked.push_back(r.script + " " + r.query);
    // The & at the end of the name stands before the one that separates the fields. Had it not
    // been encoded, it would have ended the name.
    EXPECT_THAT(asked, testing::ElementsAre(StartsWith("regist_friend name=伊藤&&pid="),
                                            StartsWith("friend_search friendid=7&pid="),
                                            StartsWith("friend_apply friendid=7&max=5&"),
                                            StartsWith("friend_approve friendid=8&max=5&"),
                                            StartsWith("friend_refuse friendid=9&pid=")));

    // A comma separates friends in a list, so one within a name arrives as %2C and must be decoded
    // only after the split.
    SetAnswer("friend_random", Ok("31|A%2CB"));
    ASSERT_TRUE(friends_.UpdateRandomFriend());
    EXPECT_EQ(friends_.GetRandomFriend()->name_.ToString(), u"A,B\b");
}

TEST_F(FriendsThreadTest, WhatFriendsPlayIsCountedOnceAndSaved) {
    friends_.SetFriendName(u"Ito");
    const int32_t saves = client_.saves;
    // Only entries whose third field is 3 enter the history and count for the bonus, so the 500
    // minutes of the others add nothing. The expected values fit one point for every 40 minutes:
    // 50 + 29 = 79 gives 1.
    Refresh("1|Ann|3|50|9, 2|Bo|3|29|9, 3|Cy|1|500, 4|Di|2|500");
    EXPECT_EQ(History(friends_), "1:50:3 2:29:3");
    EXPECT_EQ(friends_.GetApplyList().size(), 1u);
    EXPECT_TRUE(friends_.IsFriendDataUpdated());
    EXPECT_EQ(friends_.GetPlayBonus(), 1);
    EXPECT_GT(client_.saves, saves);

    // Ann falls from 50 to 10, which must not take anything away. Bo's one minute more lifts the
    // sum to at least 80, and so the bonus to 2.
    Refresh("1|Ann|3|10,2|Bo|3|30");  // one has begun anew
    EXPECT_FALSE(friends_.IsFriendDataUpdated());
    EXPECT_EQ(friends_.GetPlayBonus(), 2);
    // Nearly 5000 new minutes would be worth far more, but the bonus stops at 20.
    Refresh("2|Bo|3|5000");
    EXPECT_EQ(friends_.GetPlayBonus(), 20);

    MyFriend loaded;
    loaded.Load(friends_.Write());
    // Ann was missing from the last list. She keeps her minutes with the state -1, so that they
    // are not counted again should she return.
    EXPECT_EQ(History(loaded), "1:10:-1 2:5000:3");
    EXPECT_EQ(loaded.GetNewFriendList().at(1).name_.ToString(), u"Bo\b");
}

TEST_F(FriendsThreadTest, ABadAnswerEmptiesTheListsAndLeavesTheHistory) {
    friends_.SetFriendName(u"Ito");
    Refresh("1|Ann|3|50");
    const std::string block = Text(friends_.Write());
    // The first list is sound until its second entry, and the second has a number too large for 32
    // bits. In both, Ann's 90 must not reach the history, which the comparison of the blocks would
    // show.
    for (const char* list : {"1|Ann|3|90,2|Bo|three", "1|Ann|3|99999999999999"})
        EXPECT_THROW(Refresh(list), Exception) << list;
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::CutOff, Trouble::Rubbish}) {
        Web().SetTrouble(trouble);
        EXPECT_THROW(Refresh("1|Ann|3|90"), Exception);
        EXPECT_FALSE(friends_.UpdateRandomFriend());
    }
    EXPECT_THAT(friends_.GetFriendList(), IsEmpty());
    EXPECT_EQ(Text(friends_.Write()), block);
}

TEST_F(FriendsThreadTest, TheirListHasABackgroundInBandsThatScrollWithIt) {
    host::Screen::SetSize(480, 854);
    host::RecordingDrawing drawing;
    velto::teskel::ui::Graphics g;
    FriendData::DrawGradation(g, 0, 5, 0, 6, 10, 9, 0, 0, 0, 255, 0, 30);
    using testing::_, testing::HasSubstr;
    // Each band goes a third further from the first colour to the last: 255 / 3 = 85 is 55 in hex,
    // and 30 / 3 = 10 is 0A. The first two lines are not checked.
    EXPECT_THAT(drawing.TakeLines(),
                testing::ElementsAre(_, _, HasSubstr("(10,847 #FF55000A)"), HasSubstr("(10,843 #FFAA0014)"),
                                     HasSubstr("(10,840 #FFFF001E)")));
}

TEST_F(FriendsThreadTest, TheBlockMayBeWrittenDuringARefresh) {
    friends_.SetFriendName(u"Ito");
    // Writes without a pause while the lists change. Its destructor asks it to stop and joins it,
    // before the fixture's friends_ goes.
    const std::jthread saver([&](const std::stop_token& stop) {
        while (!stop.stop_requested())
            friends_.Write(), std::this_thread::yield();
    });
    for (int32_t id = 0; id < 8; id++)
        Refresh(std::to_string(id) + "|Ann|3|5");
    // Eight friends with 5 minutes each make 40, which is one point. A refresh that got lost would
    // leave it at 0.
    EXPECT_EQ(friends_.GetPlayBonus(), 1);
}

}  // namespace
}  // namespace tarnwick::system::friends
