// What the player has to achieve to leave a rank, and the prizes for it.
#pragma once

#include <array>

#include "game/data/Records.h"
#include "game/data/story/EventData.h"

namespace tarnwick::data {

class RankupData : public BaseDataOf<RankupData> {
public:
#define FIELDS "game/data/story/RankupData.def"
#include "game/data/Members.inc"

    // By TERMID_…
    static inline const std::array<String, 6> TERMTEXT{
        u"人気<co=60,100,200><0></co>の施設を<co=60,100,200><1>種類</co>作ろう",
        u"空港の人気を<co=60,100,200><0></co>にしよう",
        u"資金を<co=60,100,200><0></co>手に入れよう",
        u"飛行機を<co=60,100,200><0>機</co>所有しよう",
        u"ファンを合計<co=60,100,200><0></co>以上増やそう",
        u"依頼を<co=60,100,200><0></co>件達成しよう"};
    static constexpr std::array TERMHINT{
        EventData::ID_RANKUPHINT_FACILITY, EventData::ID_RANKUPHINT_POPULARITY,
        EventData::ID_RANKUPHINT_MONEY,    EventData::ID_RANKUPHINT_AIRPLANE,
        EventData::ID_RANKUPHINT_FANS,     EventData::ID_RANKUPHINT_QUEST};

    struct Progress {
        bool Complete() const { return Value >= Target; }

        int64_t Value = 0, Target = 0;
    };
    Progress GetProgress(int32_t term) const;  // of a row of terms_, at this moment
    // Notes the conditions that are met; when all are, it becomes STATE_OK.
    void Update(bool announce = false);
    void Reach();  // the airport leaves its rank for the next, and gets the prizes
    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }

protected:
    void OnNewGame() override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace tarnwick::data
