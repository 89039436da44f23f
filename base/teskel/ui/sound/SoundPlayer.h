// Plays all sounds of the game: lends each one a port, of which there are few, keeps the volume of music and
// of effects, and silences the music while a jingle plays. UI thread only.
//
//     SoundPlayer::GetInstance().Play(R::Sound::Placed());
//     SoundPlayer::GetInstance().PlayJingle(R::Sound::Success());
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/teskel/ui/sound/SoundBase.h"

namespace tarnwick::velto::teskel::ui {

class SoundPlayer {
public:
    // Kinds of sounds
    static constexpr int32_t TYPE_BGM = 0;  // music
    static constexpr int32_t TYPE_SE = 1;   // effects
    static constexpr int32_t TYPE_MAX = 2;

    static constexpr int32_t LOOP_NONE = 0;
    static constexpr int32_t LOOP_INFINITY = -1;
    static constexpr int32_t LOOP_MAX = 255;
    static constexpr int32_t MAX_VOLUME = 255;
    static constexpr int32_t kVolumeOfLevel = MAX_VOLUME / 5;  // settings go from 0 to 5
    static constexpr int32_t MAX_PRIO = 255;

    static SoundPlayer& GetInstance();      // made at first use
    static void Init(int32_t usePort = 0);  // begins anew, with the first volumes

    SoundPlayer();
    SoundPlayer(const SoundPlayer&) = delete;
    SoundPlayer& operator=(const SoundPlayer&) = delete;
    static void Dispose();  // stops everything

    void Play(const Ref<SoundBase>& sound);
    void Stop(const Ref<SoundBase>& sound) { sound->Stop(); }
    void StopAll();  // what repeats

    // ---- Volumes, 0 to 255, by kind. What is playing follows if it repeats.
    void SetVolume(int32_t type, int32_t volume);
    int32_t GetVolume(int32_t type) const { return kinds_[type].volume; }
    void SetMute(int32_t type, bool mute);
    bool IsMute(int32_t type) const { return kinds_[type].mute; }
    void SetMasterVolume(int32_t type, int32_t volume);  // 0 silences the kind, everything above does not
    void ReflectVolumeAndMute();                         // tells all sounds again

    // ---- Jingles. The music goes on unheard; `afterWait` milliseconds after the jingle it jumps back to
    // where it was and is as loud as before, unless somebody has set its volume meanwhile. Null ends the
    // jingle.
    void PlayJingle(const Ref<SoundBase>& sound, int32_t afterWait = 1000);
    void UpdateJingle();  // once a frame
    bool IsJinglePlaying() const { return jingleState_ == JingleState::Play; }

    // While another window has the focus, everything plays on unheard.
    void Suspend() { SetSuspended(true); }
    void Resume() { SetSuspended(false); }
    bool IsSuspended() const { return suspend2_; }

    // Other applications' sounds don't concern a game that has the device to itself.
    static constexpr bool IsSilentMode() { return false; }
    static constexpr bool IsOtherAudioPlay() { return false; }

    // ---- Ports, for sounds
    host::SoundSource* GetAudioSource(const SoundBase& sound) const;  // null without a port
    // A free one, or that of the least important sound up to `priority`; -1 for none.
    int32_t GetPort(int32_t priority);
    void SetPort(int32_t port, const Ref<SoundBase>& sound);
    void RemovePort(int32_t port);
    void RemovePort(const SoundBase& sound);
    void SetPortMax(int32_t max);
    int32_t GetPortMax() const { return static_cast<int32_t>(port_.size()); }

    // Sounds that repeat, from their start until they are stopped.
    const std::vector<Ref<SoundBase>>& GetPlayingList() const { return playingList_; }
    void AddPlayingList(const Ref<SoundBase>& sound);
    void RemovePlayingList(const SoundBase& sound);

    // Other music has begun: what a jingle interrupted won't come back.
    void ForgetPausedBgm(const SoundBase& begun);

private:
    struct Port {
        std::unique_ptr<host::SoundSource> component = host::SoundSource::Create();
        Ref<SoundBase> sound;
    };
    struct Kind {
        int32_t volume = 127;
        bool mute = false;
        int32_t master = 1;
    };
    enum class JingleState { None, Play, End };

    static std::unique_ptr<SoundPlayer>& Single();

    void SetSuspended(bool on);
    void Reflect(int32_t type);
    void BeginJingle(const Ref<SoundBase>& sound);
    void EndJingle();

    std::vector<Port> port_;
    std::vector<Ref<SoundBase>> playingList_;
    Array<Kind> kinds_{TYPE_MAX};
    bool suspend2_ = false;

    JingleState jingleState_ = JingleState::None;
    Ref<SoundBase> jingle_;
    int64_t jingleEndTime_ = 0;
    int32_t jingleAfterWait_ = 20;
    int32_t jingleBgmVolume_ = -1;  // of the music, to come back to; -1 for none
    Ref<SoundBase> jinglePauseBgm_;
    bool playJingleNow_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
