// A request that the player can take on: to build, to please a guest, to fly a tour, to invest, or to reach a
// quality.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::game {
class Human;
}

namespace tarnwick::data {

class QuestData : public BaseDataOf<QuestData> {
public:
#define FIELDS "game/data/story/QuestData.def"
#include "game/data/Members.inc"

    // The target of a request is the id of a record plus the number of its table.
    static constexpr int32_t kTargetSpan = 1000, kCharacterTarget = 2000, kTourTarget = 5000;

    QuestData() {
        conditionValue_ = conditionValueSub1_ = conditionValueSub2_ = -1;
    }

    static inline std::vector<QuestData*> invests_, invites_, autoQuests_, nationalMayors_,
        internationalMayors_;
    // Of the invitations whose difficulty is computed.
    static int32_t AutoInviteNum() {
        return autoInviteNum_;
    }
    static void OnLoadAll();

    // The id of the target among those that begin at `first`; -1 when it is of another table.
    int32_t TargetId(int32_t first) const {
        return conditionTarget_ >= first && conditionTarget_ < first + kTargetSpan ? conditionTarget_ - first
                                                                                   : -1;
    }
    int32_t CityId() const;  // that a mayor's request opens; -1 for none
    bool IsRandomQuest() const {
        return dataType_ == DataType::Random;
    }
    void ChangeState(int32_t state);

protected:
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;

private:
    bool IsAutoInvite() const;
    void TakeNumbers();
    template <class Transfer>
    void ForOwnData(Transfer transfer);

    static inline int32_t autoInviteNum_ = 0;
};

}  // namespace tarnwick::data
