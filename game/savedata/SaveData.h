// The game's record of one airport. S reads and writes its slots by name.
#pragma once

#include "framework/savedata/VfSaveData.h"

namespace tarnwick::savedata {

class SaveData : public velto::framework::savedata::VfSaveData {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

#define SLOTS "game/savedata/GameSlots.def"
#include "game/savedata/SlotConstants.inc"
#undef SLOTS

    // What the game has unlocked so far: bits of SAVEI_FLAG.
    static constexpr int32_t FLAG_FAIR = 1 << 0;
    static constexpr int32_t FLAG_SHOP = 1 << 1;
    static constexpr int32_t FLAG_THIEF = 1 << 2;
    static constexpr int32_t FLAG_PARTS_UPGRADE = 1 << 3;
    static constexpr int32_t FLAG_PLANE_SHOP = 1 << 4;
    static constexpr int32_t FLAG_FLIGHT_PLAN = 1 << 5;
    static constexpr int32_t FLAG_EXAMINATION = 1 << 6;
    static constexpr int32_t FLAG_INTERNATIONAL = 1 << 7;
    static constexpr int32_t FLAG_POMMOSHOP = 1 << 8;
    static constexpr int32_t FLAG_AWARD = 1 << 9;
    static constexpr int32_t FLAG_QUEST = 1 << 17;
    static constexpr int32_t FLAG_LABO = 1 << 23;
    static constexpr int32_t FLAG_TOURIST = 1 << 24;  // the first sight for tourists is built
    static constexpr int32_t FLAG_RANKUP = 1 << 26;
    static constexpr int32_t FLAG_RESIDENT = 1 << 28;  // residents of the city come as guests
    static constexpr int32_t FLAG_CHART = 1 << 29;
    static constexpr int32_t FLAG_PLANE_IMPROVE = 1 << 30;

    static constexpr int32_t PLANSTATE_READY = 0;
    static constexpr int32_t PLANSTATE_EXEC = 1;

    SaveData();

    int32_t talkType_ = 0;
    // Of the yearly examination: meals, shops, facilities, service.
    static constexpr int32_t kSections = 4;
    Array<int32_t> greatestSectionScore_, latestSectionScore_;

protected:
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::savedata
