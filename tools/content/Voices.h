// The instruments of the content's tunes.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace tarnwick::content {

// The sine of a phase that is counted in whole waves. A tune asks for it hundreds of millions of times, so it
// is looked up.
inline double Sine(double phase) {
    constexpr size_t kSteps = 4096;
    static const auto wave = [] {
        std::array<double, kSteps + 1> values{};
        for (size_t i = 0; i <= kSteps; ++i)
            values[i] = std::sin(2 * std::numbers::pi * static_cast<double>(i) / kSteps);
        return values;
    }();
    const double at = (phase - std::floor(phase)) * kSteps;
    const size_t step = std::min(static_cast<size_t>(at), kSteps - 1);
    return wave[step] + (wave[step + 1] - wave[step]) * (at - static_cast<double>(step));
}

inline double Triangle(double phase) {
    return 4 * std::abs(phase - std::floor(phase + 0.5)) - 1;
}

// Each voice tells how loud its wave stands at a phase, counted in whole waves, `t` seconds after the note
// began.
struct Voice {
    const char* name;
    double (*wave)(double phase, double t);
    double fade;             // how quickly a note dies away
    double attack, release;  // seconds: how softly it begins, and ends after its beats
    double ring;             // seconds for which it sounds at least, as a string would
};

constexpr double kAttack = 0.004, kRelease = 0.03, kRing = 1.4;

constexpr Voice kVoices[] = {
    // A plucked tongue: its overtones die sooner than its ground tone.
    {"pluck",
     [](double phase, double t) {
         return Sine(phase) + 0.4 * std::exp(-4 * t) * Sine(3 * phase) +
                0.2 * std::exp(-9 * t) * Sine(5.4 * phase);
     },
     3, kAttack, kRelease, kRing},
    // A wooden bar, struck with a soft mallet.
    {"mallet",
     [](double phase, double t) {
         return Sine(phase) + 0.35 * std::exp(-22 * t) * Sine(4 * phase) +
                0.1 * std::exp(-60 * t) * Sine(9.2 * phase);
     },
     5.5, 0.002, 0.05, 0.8},
    // An electric piano: the harder the tine swings, the brighter it is.
    {"keys",
     [](double phase, double t) {
         const double swing = 0.04 + 0.143 * std::exp(-6 * t);
         return Sine(phase + swing * Sine(phase)) + 0.08 * std::exp(-14 * t) * Sine(7 * phase);
     },
     1.6, 0.005, 0.12, 0},
    // Breath, and a tremble that comes with the length of a note.
    {"flute",
     [](double phase, double t) {
         const double tremble = 0.25 * std::min(std::max(t - 0.2, 0.0), 0.5) * Sine(5.2 * t);
         const double p = phase + tremble;
         return (0.9 + 0.6 * tremble) * (Sine(p) + 0.22 * Sine(2 * p) + 0.1 * Sine(3 * p));
     },
     0.35, 0.035, 0.09, 0},
    // Several players who are never quite together.
    {"strings",
     [](double phase, double) {
         double sum = 0;
         for (int32_t player = -1; player <= 1; ++player) {
             const double p = phase * (1 + 0.0025 * player);
             sum += Sine(p) + 0.4 * Sine(2 * p) + 0.18 * Sine(3 * p) + 0.08 * Sine(4 * p);
         }
         return sum / 3;
     },
     0.1, 0.18, 0.3, 0},
    {"bass",
     [](double phase, double t) {
         return Sine(phase) + 0.45 * std::exp(-5 * t) * Sine(2 * phase) +
                0.2 * std::exp(-12 * t) * Sine(3 * phase);
     },
     1.8, 0.006, 0.05, 0},
    {"sine", [](double phase, double) { return Sine(phase); }, 0.8, kAttack, kRelease, 0},
    {"triangle", [](double phase, double) { return Triangle(phase); }, 0.8, kAttack, kRelease, 0},
    {"square", [](double phase, double) { return phase - std::floor(phase) < 0.5 ? 0.6 : -0.6; }, 1.5,
     kAttack, kRelease, 0},
    {"saw", [](double phase, double) { return 1.4 * (phase - std::floor(phase)) - 0.7; }, 1.5, kAttack,
     kRelease, 0},
    // Steps eight times a wave: high notes hiss, low ones rumble.
    {"noise",
     [](double phase, double) {
         uint32_t step = static_cast<uint32_t>(phase * 8) * 0x9E3779B1u;
         step = (step ^ step >> 15) * 0x2C1B3C6Du;
         return static_cast<double>((step ^ step >> 13) & 0xFFFF) / 32768 - 1;
     },
     6, kAttack, kRelease, 0},
};

}  // namespace tarnwick::content
