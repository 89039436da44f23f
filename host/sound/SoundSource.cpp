/*
 * Implements the sources and the loading of clips. A source makes a new Voice for each start and
 * hands it to the speaker, whose thread makes it heard; position and end are asked of the voice.
 * In frame time the speaker is left out, and the voice alone keeps the state.
 */
#include <algorithm>
#include <optional>
#include <stdexcept>
#include <utility>

#include "host/Clock.h"
#include "host/Errors.h"
#include "host/sound/OggStream.h"
#include "host/sound/Sound.h"
#include "host/sound/Speaker.h"
#include "host/sound/Voice.h"

namespace tarnwick::host {
namespace {

constexpr float kSlowest = 1.0f / 16, kFastest = 16;

class ClockedSource : public SoundSource {
public:
    // The speaker may still hold the voice, which would otherwise play on without its source.
    ~ClockedSource() override { Silence(); }

    void SetClip(std::shared_ptr<SoundClip> clip) override {
        // Comes first, as from_ is a place in the old clip.
        Stop();
        clip_ = std::move(clip);
    }

    // While playing, this begins anew from 0, because Start() has reset from_.
    void Play() override { Start(from_); }

    void Stop() override {
        Silence();
        from_ = 0;
    }

    bool IsPlaying() const override { return voice_ && voice_->IsPlaying(); }

    void SetLoop(bool on) override {
        tone_.loop = on;
        ApplyTone();
    }

    void SetVolume(float volume) override {
        tone_.volume = std::clamp(volume, 0.0f, 1.0f);
        ApplyTone();
    }

    void SetPitch(float pitch) override {
        tone_.pitch = std::clamp(pitch, kSlowest, kFastest);
        ApplyTone();
    }

    float Seconds() const override { return static_cast<float>(IsPlaying() ? voice_->Seconds() : from_); }

    void SetSeconds(float seconds) override {
        // Kept within the clip: 90 seconds in a clip of 60 become 60, and without a clip it is 0.
        const double from = clip_ ? std::clamp<double>(seconds, 0, clip_->seconds) : 0;
        if (IsPlaying()) {
            // A running voice is not moved but replaced by one that begins at the new place.
            Start(from);
        } else {
            from_ = from;
        }
    }

private:
    void Start(double from) {
        Silence();
        // Used up by this start, so a Play() after the sound has ended begins at 0.
        from_ = 0;
        if (!clip_) return;
        voice_ = std::make_shared<Voice>(clip_, from, tone_);
        if (!Clock::IsFrameTime()) Speaker::Main().Play(voice_);
    }

    // A sound that has reached its end by itself may ring out.
    void Silence() {
        if (!IsPlaying()) return;
        voice_->Stop();
        if (!Clock::IsFrameTime()) Speaker::Main().Wake();
    }

    void ApplyTone() {
        // Without a playing voice the tone just waits in tone_ for the next Start().
        if (!IsPlaying()) return;
        voice_->SetTone(tone_);
        if (!Clock::IsFrameTime()) Speaker::Main().Wake();
    }

    std::shared_ptr<const SoundClip> clip_;
    std::shared_ptr<Voice> voice_;  // of the last Play()
    Voice::Tone tone_;
    double from_ = 0;  // where the next Play() begins
};

}  // namespace

std::shared_ptr<SoundClip> SoundClip::Load(const std::string& name) {
    std::optional<Bytes> ogg = Assets::Read(name + ".ogg");
    // A missing asset is passed over quietly; only a damaged one is noted.
    if (!ogg) return nullptr;
    std::shared_ptr<SoundClip> clip = Decode(std::move(*ogg));
    if (!clip) Errors::Note("the sound " + name, "it is damaged");
    return clip;
}

std::shared_ptr<SoundClip> SoundClip::Decode(Bytes ogg) {
    const auto shared = std::make_shared<const Bytes>(std::move(ogg));
    try {
        // The stream is opened just to check the format and learn the length. It shares the bytes
        // with the clip and is gone afterwards.
        return std::make_shared<SoundClip>(shared, OggStream(shared).Seconds());
    } catch (const std::runtime_error&) {
        return nullptr;
    }
}

void SoundSource::SetHeard(bool heard) {
    if (!Clock::IsFrameTime()) Speaker::Main().SetHeard(heard);
}

std::unique_ptr<SoundSource> SoundSource::Create() {
    return std::make_unique<ClockedSource>();
}

}  // namespace tarnwick::host
