// A fair that is announced or running: whom it is meant for, how well it draws, and what it has brought in.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class Fair : public GameRecord {
public:
    Fair();
    void Start();
    void Conclude();  // tells how it went, and removes it from the airport

    String GetName() const;
    int64_t GetEndTime() const;
    int32_t GetQueueNum() const;  // who wait at the door in the morning
    bool CheckTargetCustomer(int32_t charaId) const;
    int32_t GetCharaAffinity(int32_t charaId) const;  // -1, 0 or 1

    void Describe(saved::Fields& fields) override;

    int32_t fairId_ = -1;
    std::vector<int32_t> customers_;
    int64_t beginTime_ = 0;
    bool start_ = false;
    int32_t effect_ = 100;  // percent
    int32_t visitors_ = 0;
    int64_t profit_ = 0;
    Array<int32_t> beforeFans_;  // of each character, at its start
    bool closeEvent_ = false;    // has run
};

}  // namespace tarnwick::game
