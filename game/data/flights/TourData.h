// A group that asks to be flown somewhere, with what it likes, and how its journey is going.
#pragma once

#include "base/teskel/type/FixedFloat.h"
#include "game/data/Records.h"

namespace tarnwick::game {
class Airplane;
}

namespace tarnwick::data {

class Character;
class ChipModel;
class CityData;
class QuestData;

class TourData : public BaseDataOf<TourData> {
    using FixedFloat = velto::teskel::type::FixedFloat;

public:
#define FIELDS "game/data/flights/TourData.def"
#include "game/data/Members.inc"

    static constexpr int32_t kMember = 0, kDifficulty = 1;  // in a row of members_
    // In a talk, the number of a tour as a speaker is its id plus this.
    static constexpr int32_t kFirstSpeaker = 10000;

    static void OnLoadAll();

    int32_t GetAffinity(const ChipModel& model) const;
    int32_t GetAffinityBonus(const CityData& city) const;  // percent
    int32_t Search(const Character& chara) const;          // the row of members_, or -1
    String GetGroupName() const;
    // Gives the points one by one to members, chosen by chance, who can still take more.
    void Please(int32_t points);

protected:
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::data
