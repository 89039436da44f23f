/*
 * Renders a two-voice loop as float samples. PlayVoice walks a note table and turns the running
 * count of eighths into a sample position, where Pluck adds a decaying tone. Both voices mix by
 * addition into one buffer, which needs its full length before the first note because Pluck wraps
 * by that length.
 */
#include "tools/demo/Tune.h"

#include <cmath>
#include <numbers>
#include <span>

namespace tarnwick::demo {
namespace {

struct Note {
    int32_t key;  // semitones above A4
    int32_t eighths;
};

constexpr Note kMelody[] = {{3, 2}, {7, 2}, {12, 3}, {10, 1}, {8, 2}, {5, 2}, {7, 4},
                            {5, 2}, {8, 2}, {7, 3},  {3, 1},  {2, 2}, {5, 2}, {3, 4}};
constexpr Note kBass[] = {{-21, 4}, {-14, 4}, {-16, 4}, {-21, 4}, {-16, 4}, {-21, 4}, {-14, 4}, {-21, 4}};

constexpr float kSecondsPerEighth = 0.2f;
// The eighths of each table add up to this; 32 * 0.2 s * 22050 makes 141120 samples.
constexpr int32_t kEighths = 32;

// A plucked tongue: its overtones die sooner than its ground tone. What rings past the end is heard at the
// beginning.
void Pluck(std::vector<float>& tune, size_t start, int32_t key, float loudness) {
    constexpr float kRingSeconds = 1.6f;
    const float turn = 2 * std::numbers::pi_v<float> * 440 * std::exp2(static_cast<float>(key) / 12);
    for (size_t i = 0; i < static_cast<size_t>(kRingSeconds * kTuneRate); ++i) {
        const float t = static_cast<float>(i) / kTuneRate;
        const float attack = std::min(t / 0.004f, 1.0f);
        const float sound = std::exp(-3 * t) * std::sin(turn * t) +
                            0.4f * std::exp(-7 * t) * std::sin(3 * turn * t) +
                            0.2f * std::exp(-12 * t) * std::sin(5.4f * turn * t);
        // The last melody note starts at sample 123480 and rings for 35280, so its tail ends at
        // 17640, 0.8 s into the next round.
        tune[(start + i) % tune.size()] += loudness * attack * sound;
    }
}

void PlayVoice(std::vector<float>& tune, std::span<const Note> notes, float loudness) {
    int32_t eighth = 0;
    for (const Note& note : notes) {
        const float start = static_cast<float>(eighth) * kSecondsPerEighth * kTuneRate;
        Pluck(tune, static_cast<size_t>(start), note.key, loudness);
        eighth += note.eighths;
    }
}

}  // namespace

std::vector<float> PlayTune() {
    std::vector<float> tune(static_cast<size_t>(kEighths * kSecondsPerEighth * kTuneRate));
    PlayVoice(tune, kMelody, 0.3f);
    PlayVoice(tune, kBass, 0.35f);
    return tune;
}

}  // namespace tarnwick::demo
