// A request that the player can take on: to build, to please a guest, to fly a tour, to invest, or to reach a
// quality.
//
// QuestData.cpp has its target, its reward and the save; QuestCourse, …Terms, …Texts and …Picture have the
// rest.
#pragma once

#include <optional>

#include "base/teskel/type/Point.h"
#include "game/data/Records.h"

namespace tarnwick {

namespace game {
class Airplane;
class Human;
}  // namespace game
namespace ui {
class DataPack;
}
namespace velto::teskel::ui {
class Graphics;
}

namespace data {

class Character;
class TourData;

class QuestData : public BaseDataOf<QuestData> {
public:
#define FIELDS "game/data/story/QuestData.def"
#include "game/data/Members.inc"

    // To the id of a record, the start of its table is added: these are the starts for the target and the
    // reward of a request.
    static constexpr int32_t kModelTarget = 0, kAreaTarget = kIdsPerTable,
                             kCharacterTarget = 2 * kIdsPerTable, kZoneTarget = 3 * kIdsPerTable,
                             kNumberTarget = 4 * kIdsPerTable, kTourTarget = 5 * kIdsPerTable;
    static constexpr int32_t kItemReward = 0, kModelReward = kIdsPerTable, kAreaReward = 2 * kIdsPerTable;

    QuestData() {
        conditionValue_ = conditionValueSub1_ = conditionValueSub2_ = -1;
    }

    static std::vector<QuestData*> invests_, invites_, autoQuests_, nationalMayors_, internationalMayors_;
    // The number of invitations whose difficulty is worked out.
    static int32_t AutoInviteNum() {
        return autoInviteNum_;
    }
    static void OnLoadAll();

    // An empty one after those of the table, which exists only in this game.
    static QuestData& AddRandomQuest();
    bool IsRandomQuest() const {
        return dataType_ == DataType::Random;
    }
    bool IsNew() const {
        return new_;
    }

    // ---- What it asks and what it gives

    // The target: as a record of class T, or with int32_t as a number. None if it is something else.
    template <class T>
    auto GetConditionTarget() const {
        if constexpr (std::is_same_v<T, int32_t>) {
            const int32_t number = TargetId(kNumberTarget);
            return number == -1 ? std::nullopt : std::optional(number);
        } else {
            return dynamic_cast<T*>(TargetRecord());
        }
    }
    Ref<ui::DataPack> GetConditionTarget() const;  // null for none
    void SetConditionTarget(const BaseData* record);
    void SetConditionTarget(int32_t number) {
        conditionTarget_ = kNumberTarget + number;
    }
    // The id of the target in the table that begins at `first`; -1 if it is in another table.
    int32_t TargetId(int32_t first) const {
        return conditionTarget_ >= first && conditionTarget_ < first + kIdsPerTable ? conditionTarget_ - first
                                                                                    : -1;
    }
    // Only for an invitation and a tour; throws for all others.
    Character& Guest() const;
    TourData& Tour() const;
    int32_t CityId() const;  // that a mayor's request opens; -1 for none

    int64_t GetConditionValue() const {
        return conditionValue_;
    }
    int64_t GetConditionValueSub1() const {
        return conditionValueSub1_;
    }
    int64_t GetConditionValueSub2() const {
        return conditionValueSub2_;
    }
    void SetConditionValue(int64_t value) {
        conditionValue_ = value;
    }
    void SetConditionValueSub1(int64_t value) {
        conditionValueSub1_ = value;
    }
    void SetConditionValueSub2(int64_t value) {
        conditionValueSub2_ = value;
    }

    Ref<ui::DataPack> GetRewardItem() const;  // null for none
    void SetRewardItem(const ui::DataPack& pack);

    // ---- Its conditions. The later it was found, the harder they are.

    int32_t GetCost() const;  // -1 when it is free
    float GetDifficulty() const;
    int32_t GetInvestHours() const;
    int64_t GetInvestFinishTime(int32_t hours) const;  // if it began now; never in the night
    // In cells.
    int32_t GetGuideSpotRange() const {
        return type_ == Types::Tour ? 3 : 2;
    }

    // ---- Its course

    void ChangeState(int32_t state);
    void Appear();  // it is found, and the player is told
    void PayAndStart();  // unless it is an investment, the player attempts it from then on
    void Start();
    struct Progress {
        int32_t Value = 0;  // facilities built, the best quality, or percent of an investment's time
        bool Complete = false;
    };
    Progress GetProgress() const;
    bool CheckTodayInvite() const;  // the guest comes today, or the tour leaves
    void ChangeMonth() {
        progress_ = 0;
    }
    static constexpr int32_t kPleasedPercent = 95;  // of the satisfaction that a tour can reach
    bool HasPleasedTour() const;                    // now that it is back
    void ConcludeTour();
    int32_t GetServiceBonus(const game::Airplane& plane) const;  // to the satisfaction of its passengers
    void Complete();
    void Close();  // as completed; the last step, after any reward
    void Cancel(bool popup = true);
    void CancelQuietly() {
        Cancel(false);
    }
    // The guests didn't come, or couldn't fly. An event tells the player why, and he gets his money back.
    void CallOff(int32_t event);
    void End();  // nobody counts as its guest any more

    // ---- As windows show it

    String GetName() const;
    String GetConditionText() const;
    String GetExplain() const;
    String GetArguments() const;  // for the placeholders of those two
    String GetRewardText(int32_t count = 1) const;
    String GetProgressText() const;
    String GetPostPeriodText() const;
    static String GetInvestTimeText(int64_t time, bool simple);
    void DrawImage(velto::teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                   float scale, const velto::teskel::type::Point& offset) const;

protected:
    bool IsMadeInPlay() const override {
        return IsRandomQuest();
    }
    void OnLoad(DataPointer& row) override;
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;

private:
    BaseData* TargetRecord() const;
    BaseData* RewardRecord() const;
    bool IsAutoInvite() const;
    void TakeNumbers();
    template <class Transfer>
    void ForOwnData(Transfer transfer);

    // The values of the table. A save replaces the reward of a request that can be repeated, but the next
    // game begins with these.
    int32_t tableReward_ = -1, tableRewardNum_ = 0;

    static inline int32_t autoInviteNum_ = 0;
};

}  // namespace data
}  // namespace tarnwick
