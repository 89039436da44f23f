/*
 * Works out a voice's place in its clip from the clock alone: a base position plus the time since,
 * scaled by the pitch. Count() takes no lock itself, so its callers hold mutex_ first.
 */
#include "host/sound/Voice.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "host/Clock.h"

namespace tarnwick::host {

Voice::Voice(std::shared_ptr<const SoundClip> clip, double from, const Tone& tone)
    : clip_(std::move(clip)), tone_(tone), begin_(from), from_(from), fromTicks_(Clock::Ticks()) {}

Voice::Tone Voice::CurrentTone() const {
    std::lock_guard lock(mutex_);
    return tone_;
}

void Voice::SetTone(const Tone& tone) {
    std::lock_guard lock(mutex_);
    // Count() still needs the old base and tone here: 2 s at pitch 1.5 from the start give 3 s,
    // and the new pitch goes on from there. Storing tone_ first would rescale time already played.
    from_ = Count();
    fromTicks_ = Clock::Ticks();
    tone_ = tone;
}

double Voice::Count() const {
    const double passed = static_cast<double>(Clock::Ticks() - fromTicks_) / Clock::kTicksPerSecond;
    const double at = from_ + passed * tone_.pitch;
    return tone_.loop ? std::fmod(at, clip_->seconds) : std::min(at, clip_->seconds);
}

double Voice::Seconds() const {
    std::lock_guard lock(mutex_);
    return Count();
}

double Voice::TakeUp() {
    std::lock_guard lock(mutex_);
    return std::exchange(begin_, std::nullopt).value_or(Count());
}

bool Voice::IsPlaying() const {
    std::lock_guard lock(mutex_);
    return !stopped_ && Count() < clip_->seconds;
}

void Voice::Stop() {
    std::lock_guard lock(mutex_);
    stopped_ = true;
}

bool Voice::IsStopped() const {
    std::lock_guard lock(mutex_);
    return stopped_;
}

}  // namespace tarnwick::host
