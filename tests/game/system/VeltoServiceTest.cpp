// The game's service as it runs without a host, and what it does with its stored block.
#include "game/system/VeltoService.h"

#include <gmock/gmock.h>

#include "base/java/lang/JInteger.h"
#include "framework/main/VfAppData.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/system/friends/FriendData.h"
#include "host/Errors.h"
#include "host/Log.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick::system {
namespace {

using velto::framework::savedata::VfSystemData;
using velto::framework::system::Gift;

// ORing 0x100 into the byte gives three digits, so that cutting off the first one keeps the
// leading zero: 5 becomes "105" and then "05".
std::string Hex(const Bytes& bytes) {
    std::string digits;
    for (const uint8_t byte : bytes)
        digits += java::lang::JInteger::ToHexString(0x100 | byte).Substring(1).ToUpper().ToUtf8();
    return digits;
}

// The expected blocks are written with spaces between their fields, which have to go before they
// can equal what Hex returns.
std::string Digits(std::string spaced) {
    std::erase(spaced, ' ');
    return spaced;
}

class VeltoServiceTest : public ApplicationFixture<main::Main> {
protected:
    VeltoServiceTest() { Boot(); }

    void Boot() {
        Start();
        Until(IsOnTop<tarnwick::form::TitleForm>);
    }
    static VeltoService& service() { return VeltoService::GetInstance(); }
    // This is a reference into the system data, so a test can assign a cut block to it and change
    // what is stored.
    static Bytes& Stored() { return VfSystemData::Current()->sysBins()[VfSystemData::SYSBIN_VELTO_SERVICE]; }

    // A new service, which stores nothing, over this block.
    static Bytes Reloaded(const Bytes& block, bool damaged) {
        // Without this override a trial load could write over the stored block of the running
        // game.
        struct Unsaved : VeltoService {
            void Save() override {}
        };
        VeltoService::SetInstance(nullptr);
        Unsaved next;
        next.Init(154, u"", u"", block, VeltoService::NETLEVEL_HIGH);
        // For a damaged block either outcome will do, and the short circuit leaves the error
        // untaken. For a whole one a load error fails the test and prints the block.
        EXPECT_TRUE(damaged || !next.TakeLoadError()) << Hex(block);
        next.Start();
        return next.Write();
    }
};

TEST_F(VeltoServiceTest, ItsBlocksAreThoseThatEveryVersionReads) {
    EXPECT_TRUE(VeltoService::OfflineMode());
    EXPECT_TRUE(service().IsStart());
    // Names and lists carry their length in front: 0000000A is the ten letters of first_boot. The
    // friends' 00000058 is 88 bytes, from the 00000005 up to the lineup: 4 + 8 + 32 + 8 + 12 + 24.
    // A change of layout here would leave stored blocks unreadable.
    EXPECT_EQ(Hex(Stored()),
              Digits("01 00000000 00000000 01 00000001 "            // version, ids, kind of account, starts
                     "0000000000000000 00000000 0000000000000000 "  // flags between two reserved places
                     "02 0000000A 66697273745F626F6F74 0000000000000001 "  // counters: first_boot
                     "00000004 626F6F74 0000000000000001 "                 // and boot
                     "00 00000000 "                                        // none of the player, no requests
                     "564552 00000000 00000001 00000006 4E4F54494659 00000000 "  // VER, and an empty NOTIFY
                     "00000058 00000005 "  // friends: values of five kinds
                     "00000000 00000000 "
                     "00000001 00000006 000000000000000000000000000000000000000000000000 "
                     "00000002 00000000 "
                     "00000003 00000001 00000000 "
                     "00000004 00000002 00000004 00000000 00000004 00000000 "
                     "00000002 0000"));  // the lineup
    EXPECT_EQ(Hex(service().WriteGame()),
              Digits("00000000 564552 00000000 00000001 00000006 4E4F54494659 00000004 00000000 "
                     "00000000 00000000"));

    friends::MyFriend::GetInstance().SetFriendName(u"Wren");
    service().Save();
    Boot();
    EXPECT_EQ(service().GetStartCount(), 2);
    // The name is followed by its eight-byte counter, which the second start has raised to 2.
    EXPECT_THAT(Hex(Stored()), testing::HasSubstr("626F6F74"
                                                  "0000000000000002"));
    EXPECT_EQ(friends::MyFriend::GetInstance().GetFriendName(), u"Wren");
}

TEST_F(VeltoServiceTest, AnAirportKeepsItsFlagsAndItsGifts) {
    constexpr int32_t kOfSystem = VeltoService::FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA;
    constexpr int32_t kOfGame = VeltoService::FLAG_INSTALL_BONUS_GAME_SAVE_DATA;
    const std::deque<Gift> gifts{{Gift::Creators::Push, u"medal_1"},
                                 {Gift::Creators::Compensation, u"gold_5"}};
    service().On(kOfSystem | kOfGame);
    service().gifts_ = gifts;
    // Taken while both flags and the gifts are set, as the restart below loses the game's share of
    // them.
    const Bytes airport = service().WriteGame();
    service().Save();

    Boot();
    EXPECT_TRUE(service().Check(kOfSystem));
    EXPECT_FALSE(service().Check(kOfGame));
    service().LoadGame(airport);
    // Loading an airport adds its own flags and must leave those of the system alone.
    EXPECT_TRUE(service().Check(kOfSystem) && service().Check(kOfGame));
    EXPECT_EQ(service().gifts_, gifts);
    service().NewGame(false);
    EXPECT_FALSE(service().Check(kOfGame));
}

TEST_F(VeltoServiceTest, ADamagedBlockIsToldOnceAndTheGameGoesOn) {
    host::SetLogSink([](std::string_view) {});
    // A whole block has 201 bytes here. Cutting at 120 leaves 13 of the friends' 88, so the starts
    // and counters in front can still be read.
    Stored() = Bytes::Of(Stored().Span(0, 120));
    service().Reboot();  // so that it leaves the block alone
    velto::framework::main::VfAppData::SaveSystem();

    // Boot would wait for the title, but the message comes up first and has to be dismissed.
    Start();
    Until([] { return !Message().IsNull(); });
    EXPECT_TRUE(Message().Contains(u"オンラインサービス"));
    Frames(20);
    Play("key Return");
    Until(IsOnTop<tarnwick::form::TitleForm>);
    // The count survived the damage, since it went on from 1 and didn't begin again.
    EXPECT_EQ(service().GetStartCount(), 2);

    // The start above stored a whole block again, so one more start must add no error.
    const int64_t errors = host::Errors::Count();
    Boot();
    EXPECT_EQ(host::Errors::Count(), errors);
}

TEST_F(VeltoServiceTest, WhateverIsDamagedTheNextBlockIsWhole) {
    host::SetLogSink([](std::string_view) {});
    VeltoService::ConnectAsync(u"a.php", Bytes(1));
    const Bytes whole = service().Write();
    for (int32_t at = 0; at < whole.Length(); at++) {
        // The inner call may meet an error, but the block it writes must load without one in the
        // outer call. At 0 the block is empty.
        Reloaded(Reloaded(Bytes::Of(whole.Span(0, at)), true), false);
        for (const int32_t run : {1, 4}) {
            const Bytes scribbled = whole.Clone();
            // Numbers are stored high byte first, so 0x7F at the front of a length makes it huge,
            // and four 0xFF make it -1. Near the end the run is clipped to the bytes that are
            // left.
            std::ranges::fill(scribbled.Span(at, std::min(run, whole.Length() - at)), run == 1 ? 0x7F : 0xFF);
            Reloaded(Reloaded(scribbled, true), false);
        }
    }
}

}  // namespace
}  // namespace tarnwick::system
