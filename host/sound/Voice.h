#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>

#include "host/sound/Sound.h"

namespace tarnwick::host {

// One playing of a clip, from Play() to its end. The source that began it says how it should sound, the clock
// where it stands, and the speaker makes it heard. Any thread.
class Voice {
public:
    struct Tone {
        bool loop = false;
        float volume = 1;
        float pitch = 1;
    };

    Voice(std::shared_ptr<const SoundClip> clip, double from, const Tone& tone);

    const SoundClip& Clip() const { return *clip_; }
    Tone CurrentTone() const;
    void SetTone(const Tone& tone);

    double Seconds() const;
    // Where the speaker begins: at first where the voice did, however long the device took to open, and any
    // further time where it stands.
    double TakeUp();
    bool IsPlaying() const;
    void Stop();
    bool IsStopped() const;  // not merely at its end: what is still in the speaker is cut off

private:
    double Count() const;

    const std::shared_ptr<const SoundClip> clip_;
    mutable std::mutex mutex_;
    Tone tone_;
    std::optional<double> begin_;  // until it is taken up
    double from_;                  // where it stood
    int64_t fromTicks_;            // at this time
    bool stopped_ = false;
};

}  // namespace tarnwick::host
