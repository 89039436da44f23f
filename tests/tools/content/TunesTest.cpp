/*
 * Plays short tunes written as text and judges them by their samples: how many there are, how loud
 * a stretch is, and whether two tunes come out equal. Nothing is compared with a stored recording,
 * so a sound may be tuned as long as these relations hold.
 */
#include "tools/content/Tunes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace tarnwick::content {
namespace {

Sound Play(const char* text) {
    return PlayTune(Source("test", text));
}

float Loudest(const Sound& sound, double from, double to) {  // in parts of the sound
    // Turns 0 to 1 into a position; 1 is the end itself, which the loop leaves out.
    const auto at = [&](double part) {
        return sound.samples.begin() +
               static_cast<ptrdiff_t>(part * static_cast<double>(sound.samples.size()));
    };
    float loudest = 0;
    std::for_each(at(from), at(to), [&](float sample) { loudest = std::max(loudest, std::abs(sample)); });
    return loudest;
}

TEST(TunesTest, AChordIsItsNotesTogether) {
    const Sound chord = Play("voice keys 0.2\n- c4+e4:2"),
                voices = Play("voice keys 0.2\n- c4:2\nvoice keys 0.2\n- e4:2");
    EXPECT_EQ(chord.channels, 1);
    EXPECT_EQ(chord.samples, voices.samples);
    EXPECT_THROW(Play("voice keys 0.2\nc4+"), SourceError);
}

TEST(TunesTest, ASideMakesItStereo) {
    const Sound left = Play("voice flute 0.3 side -1\nc4");
    ASSERT_EQ(left.channels, 2);
    float right = 0;
    // Left and right alternate, so the odd samples are the right side.
    for (size_t i = 1; i < left.samples.size(); i += 2)
        right = std::max(right, std::abs(left.samples[i]));
    EXPECT_EQ(right, 0);
    EXPECT_GT(Loudest(left, 0, 1), 0.2f);
}

// Otherwise one would hear every minute where the music begins again.
TEST(TunesTest, MusicThatRepeatsHasNoJoint) {
    const Sound music = Play("tempo 60\nring\nhall 0.5\nvoice pluck 0.3\n-:2 c5:1");
    // Three beats at tempo 60 are 3 seconds, in two channels, and the echo adds nothing to the
    // length.
    EXPECT_EQ(music.samples.size(), static_cast<size_t>(2 * 3 * kSoundRate));
    EXPECT_GT(Loudest(music, 0, 0.1), 0.005f);  // the echo of the round before
    // Compares the left side of the first and the last moment.
    EXPECT_LT(std::abs(music.samples.front() - music.samples[music.samples.size() - 2]), 0.05f);

    const Sound effect = Play("tempo 60\nhall 0.5\nvoice pluck 0.3\nc5:1");
    EXPECT_GT(effect.samples.size(), static_cast<size_t>(2 * kSoundRate));  // it fades out
    EXPECT_LT(Loudest(effect, 0.99, 1), 0.01f);
}

}  // namespace
}  // namespace tarnwick::content
