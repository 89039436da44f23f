// How customers rate facilities, and what they pay there.
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Parts.h"
#include "game/game/reports/DayReport.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::game {
namespace {

using ChargeTypes = data::ChipModel::ChargeTypes;

// Checks the sums by which a visit turns into satisfaction, points and money. Most tests fix the
// draw with AlwaysDraw, so that a formula with luck in it gives one exact result, and call the
// rating and paying methods of Human directly on a guest at a café. Results are read from the
// guest, the building, its model, the day report and the saved money, because one payment writes
// to several of these.
TEST(SatisfactionTest, PointsComeHarderAndHarder) {
    for (const auto& [tenths, points] : {std::pair(-1, 0),
                                         {0, 0},
                                         {10, 10},
                                         {11, 10},
                                         {21, 15},
                                         {22, 15},
                                         {25, 16},
                                         {31, 17},
                                         {32, 17},
                                         {50, 20},
                                         {100, 23},
                                         {400, 31}}) {
        // What counts is the lead over the claim, in tenths of the claim. For 31 a tenth is 3, for
        // 8 it is 1: with 21 tenths, 94 against 31 and 29 against 8 both give 15 points.
        EXPECT_EQ(Human::CountSatisfaction(8 + tenths, 8), points) << tenths;
        EXPECT_EQ(Human::CountSatisfaction(31 + 3 * tenths, 31), points) << tenths;
    }
    EXPECT_EQ(Human::GetClaimValue(0), 8);
    EXPECT_EQ(Human::GetClaimValue(4), 31);
}

class HumanPaymentTest : public AgentFixture {
protected:
    HumanPaymentTest() { S::SetFirstSatisfaction(1); }

    int32_t Charge(ChargeTypes type, int32_t base, int32_t bonus, int32_t affinity) const {
        return guest_->GetCharge(*cafe_, static_cast<int32_t>(type), base, bonus, affinity);
    }

    const Ref<map::Building> cafe_ = Place(ChipModel::ID_CAFE, 30, 35);
    const Ref<Human> guest_ = Customer();
    // Members are set up in the order they are declared, so this is read after the café was placed
    // and the differences show payments alone.
    const int64_t money_ = S::Money();
};

TEST_F(HumanPaymentTest, AUseIsWorthItsQualityByAffinityAndLuck) {
    AlwaysDraw(7);
    // (40 + 10) * 120 / 100 is 60. The draw of 7 is added to 80 percent when the last argument is
    // 2 and to 100 when it is 99, which gives 52 and 64.
    EXPECT_EQ(guest_->GetSatisfaction(*cafe_, 40, 10, 120, 2), 60 * 87 / 100);
    EXPECT_EQ(guest_->GetSatisfaction(*cafe_, 40, 10, 120, 99), 60 * 107 / 100);
    // Half of 1 would be cut to 0, but a use with some quality is worth at least 1. Without
    // quality it stays 0.
    EXPECT_EQ(guest_->GetSatisfaction(*cafe_, 1, 0, 50, 0), 1);
    EXPECT_EQ(guest_->GetSatisfaction(*cafe_, 0, 0, 50, 0), 0);

    data::GoodsData& coffee = data::GoodsData::Get(0);
    guest_->buildGoods_ = {&coffee};
    EXPECT_EQ(guest_->GetSatisfaction(*cafe_, 40, 0, 100, 10),
              (40 + coffee.GetQuality(&cafe_->Model()) / 2) * 107 / 100);
}

TEST_F(HumanPaymentTest, NobodyIsDelightedOnTheFirstDayOrInACrowd) {
    const int32_t rank = cafe_->GetAffinityRank(*guest_);
    // The delight below depends on the affinity rank, so a café that suits the guest too little
    // would spoil the test.
    ASSERT_GE(rank, 2);
    AlwaysDraw(19);
    EXPECT_FALSE(guest_->SpecialSatisfaction(*cafe_, false, -1));
    SetTime(1, 5, 12);
    EXPECT_TRUE(guest_->SpecialSatisfaction(*cafe_, false, -1));
    EXPECT_EQ(guest_->GetFukidashiId(), ui::Fukidashi::IINE);

    // 21 more guests are a crowd. The second argument, when true, gets past that limit.
    for (int32_t i = 0; i < 21; i++)
        Customer()->customerType_ = Human::CustomerTypes::Guest;
    EXPECT_FALSE(guest_->SpecialSatisfaction(*cafe_, false, -1));
    EXPECT_TRUE(guest_->SpecialSatisfaction(*cafe_, true, -1));
}

TEST_F(HumanPaymentTest, TheHalvesOfAPartyShareTheirPoints) {
    Character& chara = Character::Get(kDayTrippers);
    // Leaves room for the points, so that the character's maximum doesn't cut them.
    chara.satisfactionMax_ = 1000;
    cafe_->Model().quality_ = 200;
    const Ref<Human> party = Customer(kDayTrippers);
    AlwaysDraw(0);
    party->PaySatisfaction(*cafe_);
    const int32_t whole = party->evalPoints_;
    EXPECT_EQ(whole, Human::CountSatisfaction(party->GetSatisfaction(*cafe_),
                                              Human::GetClaimValue(party->GetClaimLevel())));
    EXPECT_GT(whole, 10);
    EXPECT_EQ(chara.dispSatisfaction_, party);

    const Ref<Human> member = SplitOff(party);
    // The member isn't marked with groupChildSatisfact_ yet, so its payment leaves the party's
    // points alone.
    member->PaySatisfaction(*cafe_);
    EXPECT_EQ(party->evalPoints_, whole);

    member->groupChildSatisfact_ = true;
    member->PaySatisfaction(*cafe_);
    // Half the points, give or take one for rounding. Both halves then show the same total.
    EXPECT_NEAR(member->addEvalPoints_, whole / 2, 1);
    EXPECT_EQ(member->evalPoints_, party->evalPoints_);
    EXPECT_EQ(chara.satisfaction_, party->evalPoints_);
    // Three payments were made, but only two count as uses.
    EXPECT_EQ(cafe_->Model().useNum_, 2);
}

TEST_F(HumanPaymentTest, AGuestOfHonourHasItsOwnScale) {
    guest_->inviteQuestId_ = kInvitation;
    guest_->Character().satisfactionMax_ = -1;
    data::QuestData::Get(kInvitation).inviteFailedCount_ = 3;
    guest_->inviteSatisfaction_ = 10;
    guest_->AddSatisfaction(90, cafe_);
    EXPECT_EQ(guest_->addSatisfactionMax_, 60);
    // 90 is 30 above the maximum of 60, and that excess counts for a third. Less the 10 already
    // there, 60 + 10 - 10 = 60 are added.
    EXPECT_EQ(guest_->addSatisfactionValue_, 60 + 30 / 3 - 10);
    EXPECT_EQ(guest_->Character().satisfaction_, 0);
}

TEST_F(HumanPaymentTest, AVisitHasARank) {
    for (const auto& [points, rank] :
         {std::pair(0, 0), {3, 1}, {4, 2}, {15, 2}, {16, 3}, {24, 3}, {25, 4}, {30, 5}, {99, 5}}) {
        guest_->evalPoints_ = points;
        EXPECT_EQ(guest_->GetEstimationRank(), rank) << points;
    }
    // The loop leaves 99 points behind, so this pays for rank 5.
    guest_->PayEstimation();
    EXPECT_EQ(std::pair(guest_->addEvalPoints_, guest_->Character().highEstimationRank_), std::pair(20, 5));
}

TEST_F(HumanPaymentTest, ChargesAreRoundedAndLimited) {
    guest_->SetMoney(2000);
    AlwaysDraw(30);
    // (1000 + 290) * 110 / 100 is 1419, charged as 1400. The base is the lower limit, so 1000 with
    // a bonus of -300 stays 1000, and the guest's 2000 is the upper one.
    EXPECT_EQ(Charge(ChargeTypes::Money, 1000, 290, 110), 1400);
    EXPECT_EQ(Charge(ChargeTypes::Money, 1234, 10, 100), 1234);
    EXPECT_EQ(Charge(ChargeTypes::Money, 1000, -300, 100), 1000);
    EXPECT_EQ(Charge(ChargeTypes::Money, 5000, 0, 100), 2000);
    // 25 points are cut to 20, whereas type None below keeps its 25.
    EXPECT_EQ(Charge(ChargeTypes::Point, 20, 5, 100), 20);
    EXPECT_EQ(Charge(ChargeTypes::Point, 1, 0, 50), 1);
    EXPECT_EQ(Charge(ChargeTypes::None, 20, 5, 100), 25);
}

TEST_F(HumanPaymentTest, ACustomerWithTooLittleMoneyPaysWhatItHas) {
    guest_->SetMoney(300);
    guest_->buildGoods_ = {&data::GoodsData::Get(0)};
    // With a delay the payment is only noted, and no money moves yet.
    guest_->PayCharge(*cafe_, 5);
    EXPECT_EQ(std::pair(guest_->payChargeDelay_->wait, S::Money() + 0), std::pair(5, money_));

    guest_->PayCharge(*cafe_, 0);
    EXPECT_EQ(std::pair(guest_->Money(), S::Money() - money_), std::pair(0, int64_t{300}));
    // The report books the full charge, not the 300 that the guest could pay.
    EXPECT_GT(app().dayReport_()->facilityProfit_, 300);
    EXPECT_EQ(app().dayReport_()->facilityProfit_ % 10, 0);
    EXPECT_EQ(data::GoodsData::Get(0).exp_, 1);

    // With this part the guest pays 700 although its purse is empty: 300 + 700 makes 1000.
    cafe_->parts_ = New<Parts>(data::PartsData::Get(data::PartsData::ID_CASHLESS), 1);
    guest_->PayCharge(700, *cafe_);
    EXPECT_EQ(std::tuple(guest_->Money(), S::Money() - money_, cafe_->bestProfit_), std::tuple(0, 1000, 700));
}

TEST_F(HumanPaymentTest, TheTycoonPaysFivefoldAndSetsNoRecord) {
    const Ref<Human> tycoon = Customer(Character::ID_ZENTRIK);
    const int32_t usual =
        tycoon->GetCharge(*cafe_, static_cast<int32_t>(ChargeTypes::Money), cafe_->GetCharge(),
                          cafe_->GetChargeBonus(), cafe_->GetAffinityBonus(*tycoon));
    tycoon->PayCharge(*cafe_, 0);
    // Worked from left to right: five times the usual charge, cut down to a multiple of 10.
    EXPECT_EQ(S::Money() - money_, 5 * usual / 10 * 10);
    EXPECT_EQ(cafe_->bestProfit_, 0);
}

TEST_F(HumanPaymentTest, OneCustomerInFourLeavesPointsAfterTheFirstDay) {
    cafe_->Model().chargeType_ = ChargeTypes::Point;
    const int64_t before = S::Point();
    // Draw 0 on day 0 would be a lucky one, so there only the day prevents the points. On day 1 a
    // draw of 1 leaves none and a draw of 4 leaves 20.
    for (const auto& [days, draw, total] : {std::tuple(0, 0, 0), {1, 1, 0}, {1, 4, 20}}) {
        S::SetDays(days);
        AlwaysDraw(draw);
        guest_->PayCharge(20, *cafe_);
        EXPECT_EQ(S::Point() - before, total);
    }
    EXPECT_EQ(app().dayReport_()->facilityPoints_, 20);
}

}  // namespace
}  // namespace tarnwick::game
