#pragma once

#include <cstdint>
#include <memory>
#include <mutex>

#include "host/sound/Sound.h"

namespace tarnwick::host {

// A clip keeps its packed bytes; every playing decodes them anew, so that music needs little memory.
class OggClip : public SoundClip {
public:
    OggClip(std::shared_ptr<const Bytes> ogg, double seconds) : ogg(std::move(ogg)), seconds(seconds) {}
    float Seconds() const override { return static_cast<float>(seconds); }

    const std::shared_ptr<const Bytes> ogg;
    const double seconds;
};

// One playing of a clip, from Play() to its end. The source that began it says how it should sound, the clock
// where it stands, and the speaker makes it heard. Any thread.
class Voice {
public:
    struct Tone {
        bool loop = false;
        float volume = 1;
        float pitch = 1;
    };

    Voice(std::shared_ptr<const OggClip> clip, double from, const Tone& tone);

    const OggClip& Clip() const { return *clip_; }
    Tone CurrentTone() const;
    void SetTone(const Tone& tone);

    double Seconds() const;
    bool IsPlaying() const;
    void Stop();
    bool IsStopped() const;  // not merely at its end: what is still in the speaker is cut off

private:
    double Count() const;

    const std::shared_ptr<const OggClip> clip_;
    mutable std::mutex mutex_;
    Tone tone_;
    double from_;        // where it stood
    int64_t fromTicks_;  // at this time
    bool stopped_ = false;
};

}  // namespace tarnwick::host
