#include "host/sound/Speaker.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <string_view>

#include "host/sound/OggWriter.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::host {
namespace {

using Steady = std::chrono::steady_clock;

constexpr int32_t kSpeakerRate = 22050;

std::shared_ptr<const SoundClip> Hum() {
    std::vector<float> samples(kSpeakerRate / 2);
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = 0.5f * std::sin(static_cast<float>(i) * 441 * 6.2831853f / kSpeakerRate);
    return std::make_shared<const SoundClip>(
        std::make_shared<const Bytes>(EncodeOgg(samples, 1, kSpeakerRate)), 0.5);
}

void KeepAllCoresBusy(std::chrono::milliseconds time) {
    const Steady::time_point end = Steady::now() + time;
    std::vector<std::jthread> busy;
    for (unsigned i = 0; i < 2 * std::thread::hardware_concurrency(); ++i) {
        busy.emplace_back([end] {
            while (Steady::now() < end) {
            }
        });
    }
}

// The loudest sample of each hundredth of a second; the file holds stereo floats.
std::vector<float> Loudness(const Bytes& wav) {
    const std::string_view text(reinterpret_cast<const char*>(wav.data()), wav.size());
    int32_t rate = 0;
    std::memcpy(&rate, wav.data() + text.find("fmt ") + 12, sizeof rate);
    const size_t start = text.find("data") + 8;
    std::vector<float> samples((wav.size() - start) / sizeof(float));
    std::memcpy(samples.data(), wav.data() + start, samples.size() * sizeof(float));
    std::vector<float> loudest;
    const size_t window = static_cast<size_t>(rate / 100) * 2;
    for (size_t at = 0; at + window <= samples.size(); at += window)
        loudest.push_back(*std::max_element(samples.begin() + at, samples.begin() + at + window));
    return loudest;
}

// The audio library writes what would be heard to a file. A loop of half a second must sound without a gap
// while every core is busy, and end when it is stopped.
TEST(SpeakerThreadTest, SoundsWithoutGapsWhileTheMachineIsBusy) {
    static const TemporaryFolder folder;  // the audio library asks for its settings only once
    const std::string config = "[wave]\nfile = " + folder / "heard.wav\n";
    Files::Write(folder / "openal.conf", Bytes(config.begin(), config.end()));
    ::setenv("ALSOFT_CONF", (folder / "openal.conf").c_str(), 1);
    ::setenv("ALSOFT_DRIVERS", "wave", 1);
    {
        Speaker speaker;
        const auto voice = std::make_shared<Voice>(Hum(), 0, Voice::Tone{.loop = true});
        speaker.Play(voice);
        constexpr int64_t kHalfSecond = 200'000;  // bytes; by then enough is decoded ahead
        for (int i = 0; i < 2000 && Files::Length(folder / "heard.wav") < kHalfSecond; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        KeepAllCoresBusy(std::chrono::milliseconds(1500));
        voice->Stop();
        speaker.Wake();
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
    }
    const std::vector<float> heard = Loudness(Files::Read(folder / "heard.wav").value());

    const auto isLoud = [](float loudness) { return loudness > 0.2f; };
    const auto first = std::find_if(heard.begin(), heard.end(), isLoud);
    const auto gap = std::find_if_not(first, heard.end(), isLoud);
    EXPECT_GT(gap - first, 50);  // a very busy machine may begin late
    EXPECT_EQ(std::find_if(gap, heard.end(), isLoud), heard.end());
}

}  // namespace
}  // namespace tarnwick::host
