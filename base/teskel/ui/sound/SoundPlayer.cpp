/*
 * Shares a few ports among the sounds, keeps volume and mute for each kind, and silences the music
 * under a jingle. Play hands a sound the numbers of its kind, and the sound calls back for a port
 * and, if it repeats, for a place in the playing list, through which later volume changes reach
 * it. A jingle saves the music's volume and times; UpdateJingle has to be called regularly to
 * notice its end, and puts them back after the wait. The one instance is made at first use.
 */
#include "base/teskel/ui/sound/SoundPlayer.h"

#include <algorithm>
#include <cmath>

#include "base/Finally.h"
#include "base/java/lang/JSystem.h"

namespace tarnwick::velto::teskel::ui {

namespace {

// The number at the start; SetPortMax can change it.
constexpr size_t kPorts = 4;

}  // namespace

std::unique_ptr<SoundPlayer>& SoundPlayer::Single() {
    // Never destroyed, because sounds need it until the program ends.
    static std::unique_ptr<SoundPlayer>& single = *new std::unique_ptr<SoundPlayer>;
    return single;
}

SoundPlayer& SoundPlayer::GetInstance() {
    if (!Single()) Single() = std::make_unique<SoundPlayer>();
    return *Single();
}

void SoundPlayer::Init(int32_t /*usePort*/) {
    // Starts over with a new player, so the volumes and mutes set before are gone.
    Dispose();
    GetInstance();
}

SoundPlayer::SoundPlayer() : port_(kPorts) {}

void SoundPlayer::Dispose() {
    // Asks the holder and not GetInstance, which would make a player just to destroy it.
    if (!Single()) return;
    // Done while the instance is still in place, because each sound calls GetInstance as it stops.
    Single()->StopAll();
    Single() = nullptr;
}

void SoundPlayer::Play(const Ref<SoundBase>& sound) {
    const Kind& kind = kinds_[sound->GetSoundType()];
    sound->Play(kind.volume * kind.master, kind.mute);
}

void SoundPlayer::StopAll() {
    // A copy of the list, because each sound removes itself when it stops.
    for (const Ref<SoundBase>& sound : std::vector(playingList_))
        sound->Stop();
    playingList_.clear();
}

void SoundPlayer::SetSuspended(bool on) {
    suspend2_ = on;
    host::SoundSource::SetHeard(!on);
}

// ---- Volumes

void SoundPlayer::Reflect(int32_t type) {
    const Kind kind = kinds_[type];
    for (const Ref<SoundBase>& sound : std::vector(playingList_)) {
        if (sound->GetSoundType() == type) sound->SetVolume(kind.volume * kind.master, kind.mute);
    }
}

void SoundPlayer::SetVolume(int32_t type, int32_t volume) {
    // A music volume set from outside during a jingle replaces the saved one. With 200 saved and
    // 120 set, the saved value becomes -1 and EndJingle leaves the music at 120. The player's own
    // calls within PlayJingle keep it.
    if (type == TYPE_BGM && !playJingleNow_) jingleBgmVolume_ = -1;
    kinds_[type].volume = volume;
    Reflect(type);
}

void SoundPlayer::SetMute(int32_t type, bool mute) {
    kinds_[type].mute = mute;
    Reflect(type);
}

void SoundPlayer::SetMasterVolume(int32_t type, int32_t volume) {
    type %= TYPE_MAX;
    // The master is a whole number and works as a switch: 0 silences the kind, and anything from 1
    // up leaves its volume as it is.
    kinds_[type].master = std::clamp(volume, 0, 1);
    SetVolume(type, kinds_[type].volume);
}

void SoundPlayer::ReflectVolumeAndMute() {
    for (const int32_t type : {TYPE_BGM, TYPE_SE}) {
        SetVolume(type, GetVolume(type));
        SetMute(type, IsMute(type));
    }
}

// ---- Jingles

void SoundPlayer::PlayJingle(const Ref<SoundBase>& sound, int32_t afterWait) {
    playJingleNow_ = true;
    // The flag marks only the run of this call, not the length of the jingle, and is taken back
    // even when an exception leaves it.
    const Finally done([this] { playJingleNow_ = false; });
    if (!sound) return EndJingle();
    jingleAfterWait_ = afterWait;
    BeginJingle(sound);
}

void SoundPlayer::BeginJingle(const Ref<SoundBase>& sound) {
    // A jingle that begins during another keeps the first saved volume. The current one is already
    // 0 then, and saving it would leave the music silent for good.
    if (jingleBgmVolume_ == -1) jingleBgmVolume_ = GetVolume(TYPE_BGM);
    for (const Ref<SoundBase>& music : playingList_) {
        if (music->GetSoundType() != TYPE_BGM) continue;
        // Not a number if the music has no port, which EndJingle takes as nothing to restore.
        music->ReserveTime(music->GetTime());
        jinglePauseBgm_ = music;
    }
    jingleState_ = JingleState::Play;
    jingle_ = sound;
    SetVolume(TYPE_BGM, 0);
    Play(sound);
}

void SoundPlayer::EndJingle() {
    jingleState_ = JingleState::None;
    if (jingle_) jingle_->Stop();
    jingle_ = nullptr;
    // Nothing is saved, either because no jingle ran or because the music's volume was set
    // meanwhile, so the present volume stays.
    if (jingleBgmVolume_ == -1) return;
    for (const Ref<SoundBase>& music : playingList_) {
        if (music->GetSoundType() != TYPE_BGM || std::isnan(music->ReservedTime())) continue;
        music->SetTime(music->ReservedTime());
        // Cleared once the time is handed back, or a later play would begin there instead of at
        // the start.
        music->ReserveTime();
        jinglePauseBgm_ = nullptr;
    }
    SetVolume(TYPE_BGM, jingleBgmVolume_);
    jingleBgmVolume_ = -1;
}

void SoundPlayer::UpdateJingle() {
    // Any state but PLAYING counts as the end, so a jingle that got no port or has no data does
    // not hold the music back.
    if (jingleState_ == JingleState::Play && (!jingle_ || jingle_->GetState() != SoundBase::PLAYING)) {
        jingleState_ = JingleState::End;
        jingle_ = nullptr;
        jingleEndTime_ = java::lang::JSystem::CurrentTimeMillis();
    }
    // Not an "else", so a wait of 0 brings the music back in the same call. With 500 it returns at
    // the first update at least 500 milliseconds after the end was noticed.
    if (jingleState_ == JingleState::End) {
        const int64_t passed = java::lang::JSystem::CurrentTimeMillis() - jingleEndTime_;
        // The player can set the clock back.
        if (passed < 0 || passed >= jingleAfterWait_) PlayJingle(nullptr);
    }
}

void SoundPlayer::ForgetPausedBgm(const SoundBase& begun) {
    // If the paused music itself begins again it keeps its reserved time and goes on from there.
    // When other music begins, the old one loses its time and will start from the beginning.
    if (!jinglePauseBgm_ || jinglePauseBgm_.Get() == &begun) return;
    jinglePauseBgm_->ReserveTime();
    jinglePauseBgm_ = nullptr;
}

// ---- Ports

host::SoundSource* SoundPlayer::GetAudioSource(const SoundBase& sound) const {
    for (const Port& port : port_) {
        // Compared by address: two sounds made from the same file are different ones.
        if (port.sound.Get() == &sound) return port.component.get();
    }
    return nullptr;
}

int32_t SoundPlayer::GetPort(int32_t priority) {
    const auto find = [this](auto&& fits) {
        const auto found = std::find_if(port_.begin(), port_.end(), fits);
        return found == port_.end() ? -1 : static_cast<int32_t>(found - port_.begin());
    };
    for (Port& port : port_) {
        // Ports whose sound has ended are freed only here, when somebody needs one.
        if (port.sound && !port.component->IsPlaying()) port.sound = nullptr;
    }
    int32_t port = find([](const Port& port) { return !port.sound; });
    // No port is empty by now, so each has a sound to ask. The lowest priority goes first: with 2,
    // 1, 0, 2 in the ports, a sound of priority 2 takes the third. If all hold 2, a sound of
    // priority 1 gets -1.
    for (int32_t level = 0; port < 0 && level <= priority; ++level)
        port = find([level](const Port& port) { return port.sound->GetPriority() == level; });
    return port;
}

void SoundPlayer::SetPort(int32_t port, const Ref<SoundBase>& sound) {
    RemovePort(port);
    // A number outside the ports throws instead of reaching past them.
    Port& taken = port_.at(static_cast<size_t>(port));
    taken.component->SetClip(sound->GetData());
    taken.sound = sound;
}

void SoundPlayer::RemovePort(int32_t port) {
    Port& freed = port_.at(static_cast<size_t>(port));
    freed.component->SetClip(nullptr);
    freed.sound = nullptr;
}

void SoundPlayer::RemovePort(const SoundBase& sound) {
    for (int32_t port = 0; port < GetPortMax(); ++port) {
        if (port_[static_cast<size_t>(port)].sound.Get() == &sound) RemovePort(port);
    }
}

void SoundPlayer::SetPortMax(int32_t max) {
    // A negative number counts as 0, and then GetPort finds no port for any sound.
    port_.resize(static_cast<size_t>(std::max(max, 0)));
}

void SoundPlayer::AddPlayingList(const Ref<SoundBase>& sound) {
    // A sound is listed once however often it is started, so that it is not stopped or set twice.
    if (std::find(playingList_.begin(), playingList_.end(), sound) == playingList_.end())
        playingList_.push_back(sound);
}

void SoundPlayer::RemovePlayingList(const SoundBase& sound) {
    std::erase_if(playingList_, [&](const Ref<SoundBase>& playing) { return playing.Get() == &sound; });
}

}  // namespace tarnwick::velto::teskel::ui
