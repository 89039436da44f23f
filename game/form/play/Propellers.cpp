// Propellers are heard while their aircraft is in sight, and fade towards the edges of the view.
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "game/R.h"
#include "game/data/flights/AirplaneData.h"
#include "game/form/play/Play.h"

namespace tarnwick::form::play {
namespace {

using velto::teskel::ui::SoundBase;
using velto::teskel::ui::SoundPlayer;

// Each axis is measured on its own and the larger distance counts, so the volume falls off in a
// rectangle shaped like the view, not in a circle.
int32_t VolumeAt(const Camera& camera, const PointF& at) {
    constexpr int32_t kLoudWithin = 30, kFade = 30;  // percent of the view, from its middle
    const auto fromMiddle = [](float offset, int32_t length) {
        // The middle gives 0 and either edge 50: in a view 400 wide, an offset of 380 is 95
        // percent, which makes 45.
        return std::abs(ToInt(offset * 100 / static_cast<float>(length)) - 50);
    };
    const int32_t away = std::max(fromMiddle(at.X - camera.Position().X, camera.GetGameWidth()),
                                  fromMiddle(at.Y - camera.Position().Y, camera.GetGameHeight()));
    // A distance of 45 is step 15 of the 30. The fade ends at 60, a little beyond the edge.
    return Graph::Easing(255, 0, kFade, away - kLoudWithin, -80);
}

// The nearest running engine gives the volume, even if that is a jet's.
std::optional<int32_t> Volume(const GameForm& screen) {
    constexpr float kReach = 30;
    const Camera& camera = screen.world_->Camera();
    int32_t nearest = INT32_MAX, volume = 0;
    bool hasPropeller = false;
    for (const Ref<Human>& plane : screen.world_->GetObjects<Human>()) {
        if (plane->type_ != Human::TYPE_PLANE || plane->propSpeed_ <= 0) continue;
        const PointF seen(plane->Position.X, plane->Position.Y - plane->Position.H);
        // The margin lets an aircraft count while its middle is just outside the view.
        if (!camera.CheckHitRect(seen.X - kReach, seen.Y - kReach, 2 * kReach, 2 * kReach)) continue;
        const Point way(camera.Center() - seen);
        if (way.Dot(way) >= nearest) continue;
        nearest = way.Dot(way);
        volume = VolumeAt(camera, plane->Position);
        hasPropeller |= plane->GetPlaneData()->Check(data::AirplaneData::FLAG_PROPELLER);
    }
    // No value means stop, whereas a volume of 0 keeps the sound running unheard.
    return hasPropeller ? std::optional(volume) : std::nullopt;
}

}  // namespace

// Update calls this in each frame, so the volume follows both camera and aircraft. Outside the
// main state there is no volume, which stops the sound.
void PlayPropellers(const GameForm& screen) {
    SoundBase& sound = *R::Sound::Propeller();
    const bool isPlaying = sound.GetState() == SoundBase::PLAYING;
    const std::optional<int32_t> volume = screen.IsMainState() ? Volume(screen) : std::nullopt;
    if (!volume) {
        if (isPlaying) AppData::StopPropellerSound();
        return;
    }
    const SoundPlayer& player = SoundPlayer::GetInstance();
    sound.SetBaseVolume(*volume);
    sound.SetVolume(player.GetVolume(SoundPlayer::TYPE_SE), player.IsMute(SoundPlayer::TYPE_SE));
    // Started only when silent, or it would begin anew in each frame.
    if (!isPlaying) AppData::PlaySe(R::Sound::PROPELLER);
}

}  // namespace tarnwick::form::play
