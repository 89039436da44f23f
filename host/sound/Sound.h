#pragma once

#include <memory>
#include <string>

#include "host/files/Files.h"

namespace tarnwick::host {

// A sound of the game's content (Ogg Vorbis), ready to be played by any number of sources. Every
// playing decodes its packed bytes anew, so that music needs little memory.
struct SoundClip {
    // An asset by its name without ending, such as "Data/sound/bgm". Null when there is none or it is
    // damaged.
    static std::shared_ptr<SoundClip> Load(const std::string& name);
    static std::shared_ptr<SoundClip> Decode(Bytes ogg);  // null when the bytes are no such sound

    const std::shared_ptr<const Bytes> ogg;
    const double seconds;
};

// Plays one clip at a time. Where it stands is counted by the clock, so a sound also ends without an audio
// device and in runs faster than time. UI thread only; the playing itself never waits for the game.
class SoundSource {
public:
    static std::unique_ptr<SoundSource> Create();
    static void SetHeard(bool heard);  // of all sources; they play on unheard

    virtual ~SoundSource() = default;
    virtual void SetClip(std::shared_ptr<SoundClip> clip) = 0;  // stops; null for none
    virtual void Play() = 0;
    virtual void Stop() = 0;  // and goes back to the beginning
    virtual bool IsPlaying() const = 0;

    virtual void SetLoop(bool on) = 0;
    virtual void SetVolume(float volume) = 0;  // 0 to 1
    virtual void SetPitch(float pitch) = 0;    // 2 is twice as fast and an octave higher
    virtual float Seconds() const = 0;
    virtual void SetSeconds(float seconds) = 0;  // also while playing
};

}  // namespace tarnwick::host
