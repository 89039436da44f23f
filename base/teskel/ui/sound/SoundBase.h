// One sound of the game: music, a jingle or an effect. The resource manager makes them, SoundPlayer plays
// them and tells them how loud their kind is. Any thread may call: what concerns the device runs on the UI
// thread.
#pragma once

#include <limits>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/String.h"
#include "host/sound/Sound.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::ui {

class SoundBase : public Object {
public:
    using Clip = std::shared_ptr<host::SoundClip>;

    // States
    static constexpr int32_t NO_DATA = 0;
    static constexpr int32_t READY = 1;  // never reported
    static constexpr int32_t PLAYING = 2;
    static constexpr int32_t PAUSED = 3;  // stopped, over, or not played yet

    static constexpr int32_t MIN_PRIORITY = 0;
    static constexpr int32_t NORM_PRIORITY = 1;
    static constexpr int32_t MAX_PRIORITY = 2;

    // Numbers of other sound devices, which report events. This one never does: ask GetState().
    static constexpr int32_t EVENT_END = -1, EVENT_LOOP = -2, EVENT_PAUSE = -3;
    static constexpr int32_t MAX_VOLUME_SPF = 127;

    // The kind is one of SoundPlayer's, 0 for music; a loop count other than 0 repeats for ever.
    SoundBase(Clip data, int32_t type, int32_t loop) : data_(std::move(data)), type_(type), loop_(loop) {}

    // The volume is 0 to 255. Players of sounds call SoundPlayer instead, which knows it.
    virtual void Play(int32_t volume, bool mute) = 0;
    virtual void SetVolume(int32_t volume, bool mute) = 0;
    virtual void Stop() = 0;
    virtual void Dispose();  // has no data from now on
    virtual int32_t GetState() const = 0;

    const String& GetName() const { return name_; }
    void SetName(const String& name) { name_ = name; }
    const Clip& GetData() const { return data_; }
    int32_t GetSoundType() const { return type_; }
    void SetSoundType(int32_t type) { type_ = type; }
    int32_t GetPriority() const { return priority_; }

    int32_t GetLoop() const { return loop_; }
    void SetLoop(int32_t loop);
    float GetPitch() const { return pitch_; }
    void SetPitch(float pitch);
    void SetBaseVolume(int32_t volume);  // 0 to 255, its share of the volume of its kind

    // In seconds; not a number while it has no port. A time that is set then, or under a jingle, is where the
    // next play begins.
    float GetTime() const;
    void SetTime(float time);
    float ReservedTime() const { return playTimeReserve_; }
    void ReserveTime(float time = kNoTime) { playTimeReserve_ = time; }

    String ToString() const override;

protected:
    static constexpr float kNoTime = std::numeric_limits<float>::quiet_NaN();

    host::SoundSource* Track() const;  // of its port; null without one

    String name_ = u"";
    Clip data_;
    int32_t type_;
    int32_t loop_;
    int32_t priority_ = NORM_PRIORITY;
    float pitch_ = 1;
    int32_t baseVolume_ = 255;
    float playTimeReserve_ = kNoTime;
};

// A sound of the game's content, which is Ogg Vorbis.
class SoundOGG : public SoundBase {
public:
    using SoundBase::SoundBase;

    // "Data/sound/title.ogg": an effect that plays once. Without such a file it has no data.
    static Ref<SoundOGG> Load(const String& file);
    // Always an error: only files of the content can be played.
    static Ref<SoundOGG> Load(const Bytes& data);
    static Ref<SoundOGG> Load(java::io::InputStream& stream);

    void Play(int32_t volume, bool mute) override;
    void SetVolume(int32_t volume, bool mute) override;
    void Stop() override;
    void Dispose() override;
    int32_t GetState() const override;

private:
    void Begin(int32_t volume, bool mute);
    void ChoosePriority();
    bool BeginAgain(int32_t volume, bool mute);
    void TakePort(int32_t port, int32_t volume, bool mute);
    void SeekReserved(host::SoundSource& track);
    void ApplyVolume(int32_t volume, bool mute);
    void LeavePorts();
    // Errors of the device end the sound, not the game.
    template <class Step>
    void Guarded(Step step);
};

}  // namespace tarnwick::velto::teskel::ui
