/*
 * Finds who speaks a line: its own chara_, or else S::TalkChara(), packed as a tour or a
 * character, and nullptr if both are -1.
 */
#include "game/data/story/TalkData.h"

#include "game/S.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/ui/DataPack.h"

namespace tarnwick::data {

Ref<velto::framework::ui::VfDataPack> TalkData::GetChara() const {
    const int32_t speaker = chara_ != -1 ? chara_ : S::TalkChara();
    if (speaker == -1) return nullptr;
    // Speakers from kFirstSpeaker up to just below twice that are tours: kFirstSpeaker + 3 is tour
    // 3.
    const int32_t id = speaker % TourData::kFirstSpeaker;
    if (speaker - id == TourData::kFirstSpeaker) return ui::DataPack::Make(TourData::Get(id));
    return ui::DataPack::Make(Character::Get(id));
}

}  // namespace tarnwick::data
