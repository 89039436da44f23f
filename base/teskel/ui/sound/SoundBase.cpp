/*
 * Plays, stops and adjusts single sounds through a port that SoundPlayer lends them. A sound keeps
 * its own loop, pitch, base volume and start time, and looks up its source anew at each call, so
 * what is set without a port takes effect when TakePort applies it. Play either rewinds a sound
 * that is still running or gives up its port, asks for one by priority and starts there. Work on
 * the source runs on the UI thread, and an error while playing, stopping or setting the volume
 * makes the sound leave its port.
 */
#include "base/teskel/ui/sound/SoundBase.h"

#include <algorithm>
#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using common::cfg::Config;

namespace {

constexpr int32_t kFullVolume = 255;

// How loud a source plays for a volume setting, 0 to 1. The desktop store's edition rises slowly and leaves
// the rest of the way to the last step.
float Loudness(int32_t volume) {
    // In proportion: 128 of 255 gives about 0.5. A volume above 255 gives more than 1 here, which
    // ApplyVolume cuts off.
    if (Config::APPLI_TYPE != Config::APPLITYPE_STEAM) return static_cast<float>(volume) / kFullVolume;
    return volume >= kFullVolume
               ? 1
               : graph::Graph::Easing(0.0f, 0.6f, 204.0f, static_cast<float>(volume), -50.0f);
}

}  // namespace

host::SoundSource* SoundBase::Track() const {
    return SoundPlayer::GetInstance().GetAudioSource(*this);
}

void SoundBase::Dispose() {
    // Without data Begin starts nothing and GetState reports NO_DATA.
    data_ = nullptr;
    type_ = SoundPlayer::TYPE_BGM;
}

void SoundBase::SetLoop(int32_t loop) {
    loop_ = loop;
    UiThread::RunOnUiThread([&] {
        if (host::SoundSource* track = Track()) track->SetLoop(loop == SoundPlayer::LOOP_INFINITY);
    });
}

void SoundBase::SetPitch(float pitch) {
    pitch_ = pitch;
    UiThread::RunOnUiThread([&] {
        if (host::SoundSource* track = Track()) track->SetPitch(pitch);
    });
}

void SoundBase::SetBaseVolume(int32_t volume) {
    // Kept in the field first, because SetVolume reads it there. The volume of the kind has to be
    // asked for, since the sound does not store it.
    baseVolume_ = volume;
    const SoundPlayer& player = SoundPlayer::GetInstance();
    SetVolume(player.GetVolume(type_), player.IsMute(type_));
}

float SoundBase::GetTime() const {
    return UiThread::RunOnUiThread([&] {
        const host::SoundSource* track = Track();
        return track != nullptr ? track->Seconds() : kNoTime;
    });
}

void SoundBase::SetTime(float time) {
    UiThread::RunOnUiThread([&] {
        host::SoundSource* track = Track();
        // Under a jingle the time is put off even if the sound has a port. SeekReserved uses it at
        // the next play.
        if (track == nullptr || SoundPlayer::GetInstance().IsJinglePlaying()) {
            playTimeReserve_ = time;
        } else {
            track->SetSeconds(time);
        }
    });
}

String SoundBase::ToString() const {
    return u"[" + name_ + u"] " + Object::ToString();
}

// ---- SoundOGG

Ref<SoundOGG> SoundOGG::Load(const String& file) {
    const int32_t dot = file.LastIndexOf(u'.');
    // The clip is asked for without its ending: "data/sound/title.ogg" becomes "data/sound/title".
    const std::string name = (dot < 0 ? file : file.Substring(0, dot)).ToUtf8();
    return New<SoundOGG>(host::SoundClip::Load(name), SoundPlayer::TYPE_SE, SoundPlayer::LOOP_NONE);
}

Ref<SoundOGG> SoundOGG::Load(const Bytes& /*data*/) {
    throw NotSupportedException(u"load:バイナリからのロードは対応していません。");
}

Ref<SoundOGG> SoundOGG::Load(java::io::InputStream& /*stream*/) {
    throw NotSupportedException(u"load:ストリームからのロードは対応していません。");
}

template <class Step>
void SoundOGG::Guarded(Step step) {
    UiThread::RunOnUiThread([&] {
        // The catch stands inside the task, so that leaving the port also happens on the UI
        // thread.
        try {
            step();
        } catch (const std::exception& error) {
            util::Log::Survived(u"a sound", error);
            LeavePorts();
        }
    });
}

void SoundOGG::Play(int32_t volume, bool mute) {
    Guarded([&] { Begin(volume, mute); });
}

void SoundOGG::Begin(int32_t volume, bool mute) {
    if (BeginAgain(volume, mute)) return;
    // Gives back a port left from an earlier play before a new one is sought, so one sound never
    // holds two.
    LeavePorts();
    const bool isEffect = type_ == SoundPlayer::TYPE_SE;
    // A muted effect is not started at all. Muted music does start, at loudness 0, so that it can
    // be heard once the mute is lifted.
    if (!data_ || (isEffect && mute)) return;
    SoundPlayer& player = SoundPlayer::GetInstance();
    if (!isEffect) player.ForgetPausedBgm(*this);
    ChoosePriority();
    // Without a free or replaceable port the number is -1, and this play is dropped without an
    // error.
    const int32_t port = player.GetPort(priority_);
    if (port >= 0) TakePort(port, volume, mute);
}

// A sound that still plays goes back to its beginning and keeps its port.
bool SoundOGG::BeginAgain(int32_t volume, bool mute) {
    host::SoundSource* track = Track();
    if (track == nullptr || !data_ || !track->IsPlaying()) return false;
    ApplyVolume(volume, mute);
    SeekReserved(*track);
    return true;
}

void SoundOGG::ChoosePriority() {
    // Anything that repeats gets 2, music that plays once 1 and an effect that plays once 0.
    // GetPort lets a sound replace only those of its own priority or lower.
    const int32_t once = type_ == SoundPlayer::TYPE_SE ? MIN_PRIORITY : NORM_PRIORITY;
    priority_ = loop_ != SoundPlayer::LOOP_NONE ? MAX_PRIORITY : once;
}

void SoundOGG::TakePort(int32_t port, int32_t volume, bool mute) {
    SoundPlayer& player = SoundPlayer::GetInstance();
    const Ref<SoundBase> self = RefTo(this);
    // Must come first: Track finds the source by looking for this sound among the ports, and would
    // give null for the volume and the lines below.
    player.SetPort(port, self);
    ApplyVolume(volume, mute);
    host::SoundSource& track = *Track();
    track.SetLoop(loop_ != SoundPlayer::LOOP_NONE);
    // Only repeating sounds are listed, so StopAll and a volume change for a whole kind do not
    // reach those that play once.
    if (loop_ != SoundPlayer::LOOP_NONE) player.AddPlayingList(self);
    track.SetPitch(pitch_);
    SeekReserved(track);
    track.Play();
}

void SoundOGG::SeekReserved(host::SoundSource& track) {
    // Not a number means that no time is reserved. A reserved time serves once: after 12.5 the
    // sound begins at 12.5, and at the next play at 0 again.
    track.SetSeconds(std::isnan(playTimeReserve_) ? 0 : playTimeReserve_);
    ReserveTime();
}

void SoundOGG::SetVolume(int32_t volume, bool mute) {
    Guarded([&] { ApplyVolume(volume, mute); });
}

void SoundOGG::ApplyVolume(int32_t volume, bool mute) {
    host::SoundSource* track = Track();
    if (track == nullptr) return;
    // The editor plays at a tenth, in whole numbers: 255 becomes 25.
    if (Config::TESKEL_EDITOR) volume = volume * 10 / 100;
    // The base volume is a share of the kind's loudness: outside the Steam edition, 128 with a
    // base of 128 gives about 0.25.
    const float loudness = mute ? 0 : Loudness(volume) * static_cast<float>(baseVolume_) / kFullVolume;
    track->SetVolume(std::clamp(loudness, 0.0f, 1.0f));
}

void SoundOGG::Stop() {
    Guarded([&] { LeavePorts(); });
}

void SoundOGG::LeavePorts() {
    // Stopped while the port is still held, because Track finds nothing after RemovePort.
    if (host::SoundSource* track = Track()) track->Stop();
    SoundPlayer& player = SoundPlayer::GetInstance();
    // The port may hold the last reference.
    const Ref<Object> self(weak_from_this().lock());
    player.RemovePort(*this);
    player.RemovePlayingList(*this);  // also when it was told meanwhile not to repeat
}

void SoundOGG::Dispose() {
    Stop();
    SoundBase::Dispose();
}

int32_t SoundOGG::GetState() const {
    if (!data_) return NO_DATA;
    return UiThread::RunOnUiThread([&] {
        const host::SoundSource* track = Track();
        // A sound that lost its port to another also counts as PAUSED.
        return track != nullptr && track->IsPlaying() ? PLAYING : PAUSED;
    });
}

}  // namespace tarnwick::velto::teskel::ui
