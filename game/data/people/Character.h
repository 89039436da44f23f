// Everybody in the game: customers, staff and the people of the story. A customer's record stands for all
// visitors of that kind, and counts how many fans the airport has among them.
#pragma once

#include <array>

#include "base/teskel/type/FixedFloat.h"
#include "game/data/Records.h"

namespace tarnwick::game {
class Human;
}

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::data {

class ChipModel;
class QuestData;

class Character : public BaseDataOf<Character> {
    using FixedFloat = velto::teskel::type::FixedFloat;

public:
    struct DayLog {
        int32_t month_ = 0;
        int32_t stay_ = 0;
        int32_t satisfaction_ = 0;
    };

#define FIELDS "game/data/people/Character.def"
#include "game/data/Members.inc"

    static const std::array<String, GENDER_END> GENDERNAMES;
    static const std::array<String, AGE_END> AGENAMES;
    static const std::array<String, 7> CLAIM_TEXT;

    // Lists of characters with the type TYPE_CUSTOMER: all of them, and those with certain flags or
    // conditions.
    static std::vector<Character*> customers_, initCustomers_, residents_, autoFinds_;
    static int32_t NormalCustomerNum() {
        return normalCustomerNum_;
    }
    static void OnLoadAll();

    bool CheckNormalCustomer() const {
        return Check(FLAG_CUSTOMER) && !Check(FLAG_SPECIAL | FLAG_GROUP);
    }
    bool CheckGroupCustomer() const;
    bool IsStarGuest() const {
        return id_ == ID_ZENTRIK || id_ == ID_GORREL;
    }                               // who come in their own aircraft
    int32_t GetGenderBits() const;  // 1 << gender, of all members when it is a group
    int32_t GetHeight() const {
        return height_;
    }
    int32_t GetCarryingForce() const {
        return 1;
    }
    float GetMoveSpeed() const;
    bool CheckAttention(const ChipModel&) const {
        return false;
    }
    void DrawBustup(velto::teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t dir) const;

    void ChangeState(int32_t state);
    void Meet();      // on its first visit
    void Discover();  // it will come from now on

    // ---- Fans. This section and the next are in CharacterVisits.cpp

    static int64_t CountFans();  // of all kinds that the player knows
    int32_t GetSatisfactMaxRatio() const {
        return 100;
    }
    int32_t GetSatisfactionMax() const;  // how much the next fans need; -1 if the airport has won all
    void AddSatisfaction(int32_t value);
    bool CheckSatisfactEventExecuted(int32_t milestone) const;
    void AddSatisfactEvent(int32_t milestone);
    void DoClearPrizeEvent(bool skip);  // happens only once; with `skip`, nothing is said

    // ---- As a visitor. `h` may be null. Somebody who was invited is harder to please, but brings more.

    float GetDifficulty(const game::Human* h) const;
    float GetDifficulty(const QuestData* quest) const;
    float GetClaimLevel(const game::Human* h) const;
    int32_t GetClaimStars(const game::Human* h) const;
    const String& GetClaimText(const game::Human* h) const;  // not yet translated
    int32_t GetBaseWallet(const game::Human* h) const;
    int32_t GetMoney(const game::Human* h) const;

protected:
    void OnLoad(DataPointer& row) override;
    void OnNewGame() override;
    void OnSerialize(OutputStream& stream) override;
    void OnDeserialize(InputStream& stream) override;

private:
    Ints2 ListInterests() const;
    Ints2 ListMilestones() const;

    static inline int32_t normalCustomerNum_ = 0;
};

}  // namespace tarnwick::data
