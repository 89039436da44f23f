// Music, effects and jingles. A program that has loaded no sounds is silent.
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "game/R.h"
#include "game/S.h"
#include "game/game/events/Fair.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using velto::teskel::ui::SoundBase;
using velto::teskel::ui::SoundPlayer;

namespace {

// Plays music, effects and jingles through the shared SoundPlayer and sets their volume from the
// saved levels. Each playing method first asks whether sounds were loaded, because the sound table
// is only read when they were. A level is scaled to a volume, and level 0 also mutes its kind.
void ApplyLevel(int32_t kind, int32_t level) {
    SoundPlayer::GetInstance().SetVolume(kind, level * SoundPlayer::kVolumeOfLevel);
    SoundPlayer::GetInstance().SetMute(kind, level == 0);
}

bool IsSilent() {
    return !R::Sound::Resource();
}

}  // namespace

void AppData::PlayBgm(int32_t id) {
    if (IsSilent()) return;
    const Ref<SoundBase>& music = R::Sound::sound()[id];
    // Asking again for the current music must not start it from the beginning.
    if (music->GetState() == SoundBase::PLAYING) return;
    // Only one piece of music may play. Others are known by their type, which is set below
    // whenever music starts; empty places in the table are skipped.
    for (const Ref<SoundBase>& other : R::Sound::sound()) {
        if (other && other->GetSoundType() == SoundPlayer::TYPE_BGM &&
            other->GetState() == SoundBase::PLAYING)
            other->Stop();
    }
    music->SetLoop(SoundPlayer::LOOP_INFINITY);
    music->SetSoundType(SoundPlayer::TYPE_BGM);
    SoundPlayer::GetInstance().Play(music);
}

void AppData::PlaySe(int32_t id) {
    if (IsSilent()) return;
    const Ref<SoundBase>& effect = R::Sound::sound()[id];
    effect->SetSoundType(SoundPlayer::TYPE_SE);
    SoundPlayer::GetInstance().Play(effect);
}

void AppData::PlayJingle(int32_t id) {
    // Id -1 stands for no jingle and reaches the player as null.
    SoundPlayer::GetInstance().PlayJingle(id == -1 || IsSilent() ? nullptr : R::Sound::sound()[id]);
}

void AppData::StopPropellerSound() {
    if (!IsSilent()) R::Sound::Propeller()->Stop();
}

int32_t AppData::GetMainBGM() const {
    // The order is the priority: a delivery outranks a running fair, which outranks the usual
    // music.
    if (S::DeliverPlane() != -1) return R::Sound::DELIVERY;
    if (fair_ && fair_->start_) return R::Sound::MAIN3;
    return Check(savedata::SaveData::FLAG_INTERNATIONAL) ? R::Sound::MAIN2 : R::Sound::MAIN1;
}

void AppData::ApplySoundLevels() {
    ApplyLevel(SoundPlayer::TYPE_BGM, S::System::BgmLevel());
    ApplyLevel(SoundPlayer::TYPE_SE, S::System::SeLevel());
    SoundPlayer::GetInstance().ReflectVolumeAndMute();
}

}  // namespace tarnwick::ui
