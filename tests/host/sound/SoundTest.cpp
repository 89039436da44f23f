#include "host/sound/Sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "host/Clock.h"
#include "host/sound/OggStream.h"
#include "host/sound/OggWriter.h"
#include "host/sound/Voice.h"

namespace tarnwick::host {
namespace {

constexpr int32_t kRate = 22050;

Bytes Hum(float seconds) {
    std::vector<float> samples(static_cast<size_t>(seconds * kRate));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = 0.5f * std::sin(static_cast<float>(i) * 440 * 6.2831853f / kRate);
    return EncodeOgg(samples, 1, kRate);
}

void Pass(float seconds) {
    Clock::NextFrame(static_cast<int64_t>(seconds * Clock::kTicksPerSecond));
}

// In frame time no device is opened: what is tested is what the game relies on in every run.
class SoundTest : public testing::Test {
protected:
    SoundTest() {
        Clock::StartFrameTime();
        source_->SetClip(SoundClip::Decode(Hum(2)));
    }

    const std::unique_ptr<SoundSource> source_ = SoundSource::Create();
};

TEST_F(SoundTest, EndsByTheClock) {
    EXPECT_FALSE(source_->IsPlaying());
    source_->Play();
    Pass(1.5f);
    EXPECT_TRUE(source_->IsPlaying());
    EXPECT_NEAR(source_->Seconds(), 1.5f, 0.001f);
    Pass(0.6f);
    EXPECT_FALSE(source_->IsPlaying());
    source_->SetLoop(true);
    EXPECT_FALSE(source_->IsPlaying());  // a loop is a wish for the next time
    EXPECT_EQ(source_->Seconds(), 0);

    source_->Play();
    Pass(20.5f);
    EXPECT_NEAR(source_->Seconds(), 0.5f, 0.001f);
    source_->SetLoop(false);
    Pass(1.4f);
    EXPECT_TRUE(source_->IsPlaying());
    Pass(0.2f);
    EXPECT_FALSE(source_->IsPlaying());
}

TEST_F(SoundTest, PitchAndPositionMoveTheEnd) {
    source_->SetPitch(0.5f);
    source_->SetSeconds(1);
    source_->Play();
    Pass(1);
    EXPECT_NEAR(source_->Seconds(), 1.5f, 0.001f);
    source_->SetPitch(1);
    Pass(0.25f);
    EXPECT_NEAR(source_->Seconds(), 1.75f, 0.001f);
    source_->SetSeconds(0.25f);
    Pass(1.7f);
    EXPECT_TRUE(source_->IsPlaying());
    source_->Stop();
    EXPECT_FALSE(source_->IsPlaying());
    EXPECT_EQ(source_->Seconds(), 0);
    source_->Play();
    source_->SetClip(nullptr);
    source_->Play();
    EXPECT_FALSE(source_->IsPlaying());
}

// A sound that begins in the middle of a wave begins with a click.
TEST_F(SoundTest, IsHeardFromItsBeginningHoweverLateTheDeviceIs) {
    Voice voice(SoundClip::Decode(Hum(2)), 0.5, {});
    Pass(0.1f);
    voice.SetTone({.volume = 0.5f});
    EXPECT_EQ(voice.TakeUp(), 0.5);
    Pass(0.1f);
    EXPECT_NEAR(voice.TakeUp(), 0.7, 0.001);  // the device was unplugged
}

TEST_F(SoundTest, DecodesTheWholeSoundAndRefusesDamage) {
    const Bytes ogg = Hum(1);
    OggStream stream(std::make_shared<const Bytes>(ogg));
    std::vector<int16_t> samples(4 * kRate);
    EXPECT_EQ(stream.Read(samples), 2 * kRate);  // on both sides, though it has one channel
    const auto loudest = std::max_element(samples.begin(), samples.end());
    EXPECT_GT(*loudest, 14'000);
    EXPECT_EQ(*loudest, *std::next(loudest));
    stream.Seek(0.75);
    EXPECT_NEAR(static_cast<double>(stream.Read(samples)), kRate / 2, 4);

    EXPECT_EQ(SoundClip::Decode({}), nullptr);
    EXPECT_EQ(SoundClip::Decode(Bytes(5000, 'O')), nullptr);
    EXPECT_EQ(SoundClip::Load("Data/sound/none"), nullptr);
    for (size_t at = 0; at < ogg.size(); at += 97) {  // never a crash, whatever a damaged file still gives
        Bytes damaged = ogg;
        damaged[at] ^= 0x5A;
        damaged.resize(ogg.size() - at / 2);
        const auto clip = SoundClip::Decode(damaged);
        if (clip) OggStream(std::make_shared<const Bytes>(damaged)).Read(samples);
    }
}

}  // namespace
}  // namespace tarnwick::host
