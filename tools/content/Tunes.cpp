/*
 * Turns the words of a tune into samples by adding each note to two channels of floats at the
 * second where it begins. Lines for tempo and voice change the state that later notes use, and
 * each voice line starts again at second zero, so the voices of a tune sound together. Once all
 * lines are read, Finish folds or lengthens the mix, adds the hall, interleaves the channels and
 * clips them. It has to come last, because it needs the final length and whether any voice stood
 * to one side.
 */
#include "tools/content/Tunes.h"

#include <algorithm>
#include <array>

#include "base/Finally.h"
#include "tools/content/Voices.h"

namespace tarnwick::content {
namespace {

constexpr double kMaxSeconds = 240;
constexpr float kSilence = 0.002f;  // nobody hears the end of a note

using Channel = std::vector<float>;

// The echo of a hall, as it comes back to one ear: four walls, and two corners that scatter it.
class Hall {
public:
    // Stretches all delays by the same factor: the first wall is 654 samples long at 1 and 676 at
    // 1.033. No delay may shrink to zero samples, since Answer divides by their sizes.
    explicit Hall(double farther) {
        constexpr double kWalls[] = {0.0297, 0.0371, 0.0411, 0.0437}, kCorners[] = {0.005, 0.0017};
        for (size_t i = 0; i < walls_.size(); ++i)
            walls_[i].resize(ToSamples(kWalls[i] * farther));
        for (size_t i = 0; i < corners_.size(); ++i)
            corners_[i].resize(ToSamples(kCorners[i] * farther));
    }

    // Every call moves the hall on by one sample, so samples must be given in order and without
    // gaps. The walls are delays side by side that feed back into themselves; the corners follow
    // one another and blur the echo in time without favouring any pitch.
    float Answer(float sample) {
        constexpr float kReflects = 0.74f, kScatters = 0.6f;
        float sum = 0;
        for (size_t i = 0; i < walls_.size(); ++i) {
            // This slot was last written one buffer length ago, which makes it the delay; it is
            // read before it is overwritten below.
            float& heard = walls_[i][now_ % walls_[i].size()];
            sum += heard;
            dull_[i] += 0.45f * (heard - dull_[i]);  // carpets swallow the high notes
            // The factor must stay below one, or the echo would never die away.
            heard = sample + kReflects * dull_[i];
        }
        sum /= static_cast<float>(walls_.size());
        for (Channel& corner : corners_) {
            float& kept = corner[now_ % corner.size()];
            const float heard = kept - kScatters * sum;
            kept = sum + kScatters * heard;
            sum = heard;
        }
        ++now_;
        return sum;
    }

private:
    static size_t ToSamples(double seconds) { return static_cast<size_t>(seconds * kSoundRate); }

    std::array<Channel, 4> walls_;
    std::array<Channel, 2> corners_;
    std::array<float, 4> dull_{};
    size_t now_ = 0;
};

class Player {
public:
    explicit Player(Source& source) : source_(source) {}

    Sound Play() {
        while (source_.NextLine()) {
            if (source_.Accept("tempo")) {
                // Tempo 120 gives 0.5 seconds a beat. The lower limit of 1 keeps the division from
                // zero and negative tempos.
                beat_ = 60 / std::max(source_.Decimal(), 1.0);
            } else if (source_.Accept("ring")) {
                rings_ = true;
            } else if (source_.Accept("hall")) {
                hall_ = static_cast<float>(source_.Decimal());
            } else if (source_.Accept("voice")) {
                ChooseVoice();
            } else {
                while (source_.HasWord())
                    PlayWord();
            }
        }
        if (length_ == 0) source_.Fail("a sound has notes");
        return Finish();
    }

private:
    void ChooseVoice() {
        const std::string& name = source_.Word();
        voice_ = std::find_if(std::begin(kVoices), std::end(kVoices),
                              [&](const Voice& v) { return v.name == name; });
        if (voice_ == std::end(kVoices)) source_.Fail("there is no voice \"" + name + "\"");
        loudness_ = source_.Decimal();
        // Without the word, the fade goes back to the voice's own and the side to the middle, so
        // neither carries over from the voice before. "fade" must stand before "side", as each is
        // looked for once.
        fade_ = source_.Accept("fade") ? source_.Decimal() : voice_->fade;
        side_ = source_.Accept("side") ? std::clamp(source_.Decimal(), -1.0, 1.0) : 0;
        isWide_ = isWide_ || side_ != 0;
        now_ = 0;
    }

    void PlayWord() {
        constexpr int32_t kMostWords = 100'000;  // with all repeats
        // Counts words as played, not as written: eight brackets of ")9" in one another would play
        // a single word 43 million times.
        if (++words_ > kMostWords) source_.Fail("this has too many notes");
        if (source_.Accept("(")) return Repeat();
        const std::string word = source_.Word();
        // "c4:2" lasts two beats, which is one second at tempo 120; without a colon it is one
        // beat.
        const size_t colon = word.find(':');
        const double beats = colon == std::string::npos ? 1 : ReadBeats(word.substr(colon + 1));
        const double seconds = beats * beat_;
        if (now_ + seconds > kMaxSeconds) source_.Fail("this is too long");
        if (word[0] != '-') PlayChord(word.substr(0, colon), seconds);
        now_ += seconds;
        length_ = std::max(length_, now_);
    }

    void PlayChord(const std::string& notes, double seconds) {
        constexpr double kMostSounding = 20'000;
        const auto further = static_cast<double>(std::count(notes.begin(), notes.end(), '+'));
        // "c4+e4+g4" has two plus signs and counts three times. The sum is checked before any note
        // is made, since the work grows with it.
        sounding_ += SoundingTime(seconds) * (1 + further);
        if (sounding_ > kMostSounding) source_.Fail("this has too many notes");
        // The last note has no plus after it, so end becomes npos, substr takes the rest and the
        // loop stops.
        for (size_t begin = 0, end = 0; end != std::string::npos; begin = end + 1) {
            end = notes.find('+', begin);
            const std::string note = notes.substr(begin, end - begin);
            const size_t glide = note.find('>');
            const double from = ReadPitch(note.substr(0, glide));
            AddNote(from, glide == std::string::npos ? from : ReadPitch(note.substr(glide + 1)), seconds);
        }
    }

    // "( … )3"
    void Repeat() {
        constexpr int32_t kDeepest = 8;
        if (++depth_ > kDeepest) source_.Fail("too many brackets stand in one another");
        // Lowers the depth on every way out, by return or by exception.
        const Finally end([this] { --depth_; });
        const Source::Place begin = source_.Here();
        int32_t times = 0;
        // The number of rounds stands behind the closing bracket, so the first round is played
        // before it is known. With ")3" the reader returns to the beginning twice and then goes on
        // behind the bracket.
        for (int32_t played = 1;; ++played) {
            while (!EndOfRepeat(times))
                PlayWord();
            if (played >= times) return;
            source_.Return(begin);
        }
    }

    bool EndOfRepeat(int32_t& times) {
        const Source::Place place = source_.Here();
        // Word fails at the end of a line, so a bracket must close on the line where it opens.
        const std::string& word = source_.Word();
        if (word.size() == 2 && word[0] == ')' && word[1] > '0' && word[1] <= '9') {
            times = word[1] - '0';
            return true;
        }
        source_.Return(place);
        return false;
    }

    double ReadBeats(const std::string& word) const {
        char* end = nullptr;
        const double beats = std::strtod(word.c_str(), &end);
        if (word.empty() || *end != 0 || !(beats > 0 && beats < 1000))
            source_.Fail("\"" + word + "\" is no length");
        return beats;
    }

    // In waves a second: "c4", "f#5", "bb3".
    double ReadPitch(const std::string& word) const {
        constexpr int32_t kSemitones[] = {9, 11, 0, 2, 4, 5, 7};  // of a to g above c
        const bool sharp = word.size() == 3 && word[1] == '#', flat = word.size() == 3 && word[1] == 'b';
        if (word.size() != (sharp || flat ? 3 : 2) || word[0] < 'a' || word[0] > 'g' || word.back() < '0' ||
            word.back() > '9')
            source_.Fail("\"" + word + "\" is no note");
        // "a4" gives 9 + 48 = 57, the key of 440 waves a second, and "bb3" gives 11 - 1 + 36 = 46,
        // about 233.
        const int32_t key =
            kSemitones[word[0] - 'a'] + (sharp ? 1 : 0) - (flat ? 1 : 0) + 12 * (word.back() - '0');
        return 440 * std::exp2((key - 57) / 12.0);
    }

    // A "pluck" of half a second would end after 0.53 seconds, but its ring keeps it for 1.4, over
    // the notes that follow.
    double SoundingTime(double seconds) const { return std::max(seconds + voice_->release, voice_->ring); }

    void AddNote(double from, double to, double seconds) {
        const double sounding = SoundingTime(seconds);
        const auto start = static_cast<size_t>(now_ * kSoundRate);
        const auto count = static_cast<size_t>(sounding * kSoundRate);
        for (Channel& channel : channels_)
            channel.resize(std::max(channel.size(), start + count));
        // A side only weakens the far ear: 0.5 halves the left and leaves the right at full
        // loudness.
        const double left = loudness_ * std::min(1 - side_, 1.0),
                     right = loudness_ * std::min(1 + side_, 1.0);
        // The loss from one sample to the next, so that a second multiplies the strength by
        // exp(-fade_) without an exp for each sample.
        const double fades = std::exp(-fade_ / kSoundRate);
        double phase = 0, strength = 1;
        for (size_t i = 0; i < count; ++i, strength *= fades) {
            const double t = static_cast<double>(i) / kSoundRate;
            const double end = std::min((sounding - t) / voice_->release, 1.0);
            const double envelope = std::min(t / voice_->attack, 1.0) * strength * end;
            const double sample = envelope * voice_->wave(phase, t);
            channels_[0][start + i] += static_cast<float>(left * sample);
            channels_[1][start + i] += static_cast<float>(right * sample);
            // The phase is summed up step by step, so a glide bends the pitch without a jump in
            // the wave. After the beats the pitch stays at `to`.
            phase += (from + (to - from) * std::min(t / seconds, 1.0)) / kSoundRate;
        }
    }

    // In music that repeats, what still sounds after the last beat is heard at the beginning.
    Sound Finish() {
        const auto length = static_cast<size_t>(length_ * kSoundRate);
        if (rings_) {
            for (Channel& channel : channels_) {
                // The remainder matters when notes ring longer than a whole round: with a length
                // of 10, sample 25 lands on 5.
                for (size_t i = length; i < channel.size(); ++i)
                    channel[i % length] += channel[i];
                channel.resize(length);
            }
        }
        // Comes after the folding, so the hall hears the round as it repeats, and before the Sound
        // is made, because it sets isWide_.
        if (hall_ > 0) AddHall();
        // As long as no voice has a side, both channels hold the same samples and one is enough.
        Sound sound{isWide_ ? 2 : 1, {}};
        for (size_t i = 0; i < channels_[0].size(); ++i)
            for (int32_t channel = 0; channel < sound.channels; ++channel)
                sound.samples.push_back(std::clamp(channels_[static_cast<size_t>(channel)][i], -1.0f, 1.0f));
        if (!rings_) CutSilence(sound);
        return sound;
    }

    // In music that repeats, the echo of the last round is still heard when the next one begins.
    void AddHall() {
        constexpr double kOtherEar = 1.033;
        constexpr size_t kEchoes = kSoundRate * 3 / 2;
        isWide_ = true;
        for (size_t ear = 0; ear < channels_.size(); ++ear) {
            Channel& channel = channels_[ear];
            Hall hall(ear == 0 ? 1 : kOtherEar);
            // Plays one round into the hall and drops the answers, which fills its delays with the
            // echo that the next round begins with.
            if (rings_)
                for (const float sample : channel)
                    hall.Answer(sample);
            else
                channel.resize(channel.size() + kEchoes);
            for (float& sample : channel)
                sample += hall_ * hall.Answer(sample);
        }
    }

    static void CutSilence(Sound& sound) {
        const auto last = std::find_if(sound.samples.rbegin(), sound.samples.rend(),
                                       [](float sample) { return std::abs(sample) >= kSilence; });
        // Rounds up to whole frames, so the channels stay in step: if the last loud sample of two
        // channels is the fifth, 5 / 2 + 1 keeps three frames, or six samples.
        const auto frames = (sound.samples.rend() - last) / sound.channels + 1;
        sound.samples.resize(std::min(sound.samples.size(), static_cast<size_t>(frames * sound.channels)));
    }

    Source& source_;
    // Notes before the first voice line are played by the first voice, so this is never null.
    const Voice* voice_ = kVoices;
    double loudness_ = 0.4, fade_ = kVoices[0].fade, side_ = 0;
    double beat_ = 0.5;  // seconds
    double now_ = 0, length_ = 0;
    double sounding_ = 0;            // seconds of all notes together
    int32_t words_ = 0, depth_ = 0;  // played, and of the brackets around
    float hall_ = 0;
    bool rings_ = false, isWide_ = false;
    std::array<Channel, 2> channels_;
};

}  // namespace

// Takes a copy that lives until Play returns, as the Player holds only a reference to it.
Sound PlayTune(Source source) {
    return Player(source).Play();
}

}  // namespace tarnwick::content
