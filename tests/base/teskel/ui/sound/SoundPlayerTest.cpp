/*
 * Plays silent clips on the sound player and moves the frame clock by hand, then reads back
 * states, volumes, playing times and the playing list. The fixture sets up the shared player
 * before a test and disposes of it afterwards. Pass is the one way time goes on: it advances the
 * clock and then lets the player update its jingle, which is when muted music gets its volume and
 * place back.
 */
#include "base/teskel/ui/sound/SoundPlayer.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/common/cfg/Config.h"
#include "host/Clock.h"
#include "host/sound/OggWriter.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;

// What the device is told; its clock is the test's.
class SoundPlayerTest : public testing::Test {
protected:
    SoundPlayerTest() {
        host::Clock::StartFrameTime();
        Config::TESKEL_EDITOR = false;
        SoundPlayer::Init();
    }
    ~SoundPlayerTest() override {
        // The configuration flag is global too, so it goes back to true once the player is gone.
        SoundPlayer::Dispose();
        Config::TESKEL_EDITOR = true;
    }

    // The length matters, since the tests compare playing times. Ten seconds are 80000 samples,
    // long enough that the music in the jingle tests never reaches its end and wraps round.
    static Ref<SoundOGG> Make(int32_t type, int32_t loop, float seconds = 10) {
        constexpr int32_t kRate = 8000;
        const std::vector<float> silence(static_cast<size_t>(seconds * kRate));
        return New<SoundOGG>(host::SoundClip::Decode(host::EncodeOgg(silence, 1, kRate)), type, loop);
    }
    static Ref<SoundOGG> Music() { return Make(SoundPlayer::TYPE_BGM, SoundPlayer::LOOP_INFINITY); }
    static Ref<SoundOGG> Effect() { return Make(SoundPlayer::TYPE_SE, SoundPlayer::LOOP_NONE); }

    // One call is one frame however long it lasts, so the jingle is updated once per call, at the
    // end of that time.
    void Pass(float seconds) {
        host::Clock::NextFrame(static_cast<int64_t>(seconds * host::Clock::kTicksPerSecond));
        Player().UpdateJingle();
    }
    static SoundPlayer& Player() { return SoundPlayer::GetInstance(); }
};

TEST_F(SoundPlayerTest, MusicComesBackAfterAJingle) {
    const Ref<SoundOGG> music = Music(), jingle = Make(SoundPlayer::TYPE_SE, 0, 2);
    Player().SetVolume(SoundPlayer::TYPE_BGM, 153);
    Player().Play(music);
    Pass(3);
    Player().PlayJingle(jingle);
    EXPECT_EQ(Player().GetVolume(SoundPlayer::TYPE_BGM), 0);
    Pass(1);
    Player().PlayJingle(jingle);  // a second one remembers the volume of the first
    // The restarted jingle began at 4 seconds and lasts 2, so this update at 6.5 finds it over.
    // The music stays muted for a while after that: still at 7.4, no longer at 7.6.
    Pass(2.5f);
    EXPECT_EQ(jingle->GetState(), SoundBase::PAUSED);
    Pass(0.9f);
    EXPECT_EQ(Player().GetVolume(SoundPlayer::TYPE_BGM), 0);
    EXPECT_NEAR(music->GetTime(), 7.4f, 0.01f);  // it went on unheard
    Pass(0.2f);
    EXPECT_EQ(Player().GetVolume(SoundPlayer::TYPE_BGM), 153);
    EXPECT_NEAR(music->GetTime(), 4, 0.01f);  // where the second jingle found it
    Pass(1);
    EXPECT_NEAR(music->GetTime(), 5, 0.01f);  // and only once
}

TEST_F(SoundPlayerTest, WhoeverSetsTheVolumeUnderAJingleKeepsIt) {
    Player().Play(Music());
    Player().PlayJingle(Make(SoundPlayer::TYPE_SE, 0, 1));
    Player().SetVolume(SoundPlayer::TYPE_BGM, 51);
    // The first step goes past the end of the one-second jingle, the second past the wait that
    // follows it. By then the remembered volume would have replaced the 51.
    Pass(1.5f);
    Pass(1.5f);
    EXPECT_EQ(Player().GetVolume(SoundPlayer::TYPE_BGM), 51);
}

TEST_F(SoundPlayerTest, MusicThatBeginsUnderAJingleIsNotMoved) {
    const Ref<SoundOGG> old = Music(), next = Music();
    Player().Play(old);
    Pass(4);
    Player().PlayJingle(Make(SoundPlayer::TYPE_SE, 0, 1));
    Player().Stop(old);
    Player().Play(next);
    Pass(1.5f);
    Pass(1.5f);
    // The jingle found the old music at 4 seconds. That place belongs to the old music alone, so
    // the next one simply runs on to 3.
    EXPECT_NEAR(next->GetTime(), 3, 0.01f);
    Player().Play(old);
    EXPECT_EQ(old->GetTime(), 0);
}

TEST_F(SoundPlayerTest, ImportantSoundsTakeThePortsOfOthers) {
    const Ref<SoundOGG> tune = Make(SoundPlayer::TYPE_BGM, 0), clicks[] = {Effect(), Effect(), Effect()};
    // The tune and three clicks fill the four ports. Each further sound then pushes out the click
    // that has played longest, while the tune, being music, keeps its port.
    Player().Play(tune);
    for (const auto& click : clicks)
        Player().Play(click);
    const Ref<SoundOGG> music = Music(), click = Effect();
    Player().Play(music);
    EXPECT_EQ(clicks[0]->GetState(), SoundBase::PAUSED);
    EXPECT_EQ(music->GetState(), SoundBase::PLAYING);
    Player().Play(click);
    EXPECT_EQ(clicks[1]->GetState(), SoundBase::PAUSED);
    EXPECT_EQ(tune->GetState(), SoundBase::PLAYING);

    Player().StopAll();  // ends what repeats
    EXPECT_EQ(music->GetState(), SoundBase::PAUSED);
    EXPECT_EQ(click->GetState(), SoundBase::PLAYING);
    for (int32_t i = 0; i < 4; ++i)
        Player().Play(Music());
    EXPECT_EQ(click->GetState(), SoundBase::PAUSED);
    Player().Play(click);
    EXPECT_EQ(click->GetState(), SoundBase::PAUSED);  // there is no port for it
    // Every clip lasts 10 seconds, so after 11 what does not repeat is over and the four endless
    // ones remain.
    Pass(11);
    EXPECT_EQ(Player().GetPlayingList().size(), 4u);
}

TEST_F(SoundPlayerTest, MusicThatLostItsPortLeavesTheListWhenStopped) {
    const Ref<SoundOGG> music = Music();
    Player().Play(music);
    Player().RemovePort(*music);
    music->Stop();
    EXPECT_TRUE(Player().GetPlayingList().empty());
}

TEST_F(SoundPlayerTest, MusicThatNoLongerRepeatsLeavesTheListWhenStopped) {
    const Ref<SoundOGG> music = Music();
    Player().Play(music);
    music->SetLoop(SoundPlayer::LOOP_NONE);
    music->Stop();
    EXPECT_TRUE(Player().GetPlayingList().empty());
}

TEST_F(SoundPlayerTest, PlayingAgainBeginsAnewInTheSamePort) {
    const Ref<SoundOGG> effect = Effect();
    EXPECT_TRUE(std::isnan(effect->GetTime()));
    // A time set before playing is kept for the next start and used up by it: the first Play
    // begins at 6, the second at 0.
    effect->SetTime(6);
    Player().Play(effect);
    EXPECT_NEAR(effect->GetTime(), 6, 0.01f);
    const host::SoundSource* port = Player().GetAudioSource(*effect);
    Pass(1);
    Player().Play(effect);
    EXPECT_EQ(effect->GetTime(), 0);
    EXPECT_EQ(Player().GetAudioSource(*effect), port);
    effect->Dispose();
    EXPECT_EQ(effect->GetState(), SoundBase::NO_DATA);
    Player().Play(effect);
    EXPECT_EQ(Player().GetAudioSource(*effect), nullptr);
}

TEST_F(SoundPlayerTest, MutedEffectsAreNotPlayedMutedMusicIs) {
    Player().SetMute(SoundPlayer::TYPE_SE, true);
    Player().SetMute(SoundPlayer::TYPE_BGM, true);
    const Ref<SoundOGG> effect = Effect(), music = Music();
    Player().Play(effect);
    Player().Play(music);
    EXPECT_EQ(effect->GetState(), SoundBase::PAUSED);
    EXPECT_EQ(music->GetState(), SoundBase::PLAYING);
    // Lowering the number of ports also takes them from sounds that are playing.
    Player().SetPortMax(0);
    EXPECT_EQ(music->GetState(), SoundBase::PAUSED);
    EXPECT_THROW(Player().SetVolume(2, 100), Exception);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
