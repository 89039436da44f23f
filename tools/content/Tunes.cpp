#include "tools/content/Tunes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace tarnwick::content {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kMaxSeconds = 240;
constexpr float kSilence = 0.002f;  // nobody hears the end of a note

double Triangle(double phase) {
    return 4 * std::abs(phase - std::floor(phase + 0.5)) - 1;
}

// Each voice tells how loud its wave stands at a phase, counted in whole waves, `t` seconds after the note
// began.
struct Voice {
    const char* name;
    double (*wave)(double phase, double t);
    double fade;  // how quickly a note dies away; what is left after its beats ends within kRelease seconds
    bool rings;   // sounds on after its beats, as a string would
};

constexpr double kAttack = 0.004, kRelease = 0.03, kRingSeconds = 1.4;

constexpr Voice kVoices[] = {
    // A plucked tongue: its overtones die sooner than its ground tone.
    {"pluck",
     [](double phase, double t) {
         return std::sin(kTurn * phase) + 0.4 * std::exp(-4 * t) * std::sin(3 * kTurn * phase) +
                0.2 * std::exp(-9 * t) * std::sin(5.4 * kTurn * phase);
     },
     3, true},
    {"sine", [](double phase, double) { return std::sin(kTurn * phase); }, 0.8, false},
    {"triangle", [](double phase, double) { return Triangle(phase); }, 0.8, false},
    {"square", [](double phase, double) { return phase - std::floor(phase) < 0.5 ? 0.6 : -0.6; }, 1.5, false},
    {"saw", [](double phase, double) { return 1.4 * (phase - std::floor(phase)) - 0.7; }, 1.5, false},
    // Steps eight times a wave: high notes hiss, low ones rumble.
    {"noise",
     [](double phase, double) {
         uint32_t step = static_cast<uint32_t>(phase * 8) * 0x9E3779B1u;
         step = (step ^ step >> 15) * 0x2C1B3C6Du;
         return static_cast<double>((step ^ step >> 13) & 0xFFFF) / 32768 - 1;
     },
     6, false},
};

class Player {
public:
    explicit Player(Source& source) : source_(source) {}

    std::vector<float> Play() {
        while (source_.NextLine()) {
            if (source_.Accept("tempo")) {
                beat_ = 60 / std::max(source_.Decimal(), 1.0);
            } else if (source_.Accept("ring")) {
                rings_ = true;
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
        fade_ = source_.Accept("fade") ? source_.Decimal() : voice_->fade;
        now_ = 0;
    }

    void PlayWord() {
        if (source_.Accept("(")) return Repeat();
        const std::string word = source_.Word();
        const size_t colon = word.find(':'), glide = word.find('>');
        const double beats = colon == std::string::npos ? 1 : ReadBeats(word.substr(colon + 1));
        const double seconds = beats * beat_;
        if (now_ + seconds > kMaxSeconds) source_.Fail("this is too long");
        if (word[0] != '-') {
            const double from = ReadPitch(word.substr(0, std::min(colon, glide)));
            const double to = glide < colon ? ReadPitch(word.substr(glide + 1, colon - glide - 1)) : from;
            AddNote(from, to, seconds);
        }
        now_ += seconds;
        length_ = std::max(length_, now_);
    }

    // "( … )3"
    void Repeat() {
        const Source::Place begin = source_.Here();
        int32_t times = 0;
        for (int32_t played = 1;; ++played) {
            while (!EndOfRepeat(times))
                PlayWord();
            if (played >= times) return;
            source_.Return(begin);
        }
    }

    bool EndOfRepeat(int32_t& times) {
        const Source::Place place = source_.Here();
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
        const int32_t key =
            kSemitones[word[0] - 'a'] + (sharp ? 1 : 0) - (flat ? 1 : 0) + 12 * (word.back() - '0');
        return 440 * std::exp2((key - 57) / 12.0);
    }

    void AddNote(double from, double to, double seconds) {
        const double sounding = voice_->rings ? std::max(seconds, kRingSeconds) : seconds + kRelease;
        const auto start = static_cast<size_t>(now_ * kSoundRate);
        const auto count = static_cast<size_t>(sounding * kSoundRate);
        if (samples_.size() < start + count) samples_.resize(start + count);
        double phase = 0;
        for (size_t i = 0; i < count; ++i) {
            const double t = static_cast<double>(i) / kSoundRate;
            const double end = std::min((sounding - t) / kRelease, 1.0);
            const double envelope = std::min(t / kAttack, 1.0) * std::exp(-fade_ * t) * std::max(end, 0.0);
            samples_[start + i] += static_cast<float>(loudness_ * envelope * voice_->wave(phase, t));
            phase += (from + (to - from) * std::min(t / seconds, 1.0)) / kSoundRate;
        }
    }

    // What sounds past the last beat is heard at the beginning of music that repeats.
    std::vector<float> Finish() {
        const auto length = static_cast<size_t>(length_ * kSoundRate);
        if (rings_) {
            for (size_t i = length; i < samples_.size(); ++i)
                samples_[i % length] += samples_[i];
            samples_.resize(length);
        } else {
            while (samples_.size() > 1 && std::abs(samples_.back()) < kSilence)
                samples_.pop_back();
        }
        for (float& sample : samples_)
            sample = std::clamp(sample, -1.0f, 1.0f);
        return std::move(samples_);
    }

    Source& source_;
    const Voice* voice_ = kVoices;
    double loudness_ = 0.4, fade_ = kVoices[0].fade;
    double beat_ = 0.5;  // seconds
    double now_ = 0, length_ = 0;
    bool rings_ = false;
    std::vector<float> samples_;
};

}  // namespace

std::vector<float> PlayTune(Source source) {
    return Player(source).Play();
}

}  // namespace tarnwick::content
