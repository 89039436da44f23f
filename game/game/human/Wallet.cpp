// What a customer pays for the use of a facility, in money or in research points, and where that is booked.
#include "game/game/human/Wallet.h"

#include "framework/component/WorldComponent.h"
#include "framework/util/VfUtil.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/events/Fair.h"
#include "game/game/reports/DayReport.h"
#include "game/game/reports/HotelRecord.h"
#include "game/map/Building.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using data::ChipModel;
using map::Building;
using map::Point;
using map::effect::MyEffect;
using ui::AppData;
using velto::framework::util::VfUtil;
using ChargeTypes = ChipModel::ChargeTypes;

// The lift depends on what already stands over the agent's head. With a balloon it is
// kAboveBalloon, 22; without one, an invited guest gets aboveGauge, 5 by default; for everybody
// else it is 0. The result is cut to whole numbers, as the effects that use it take integers.
Point PlaceOfFigure(const Human& agent, int32_t aboveGauge) {
    const map::PointF at = agent.GetFukidashiPosition();
    const int32_t lift = agent.GetFukidashiId() != -1 ? kAboveBalloon : agent.IsInvited() ? aboveGauge : 0;
    return {ToInt(at.X), ToInt(at.Y), ToInt(at.H + static_cast<float>(lift))};
}

namespace {

// The sound is tied to the place of the agent: a payment outside the camera's view is booked like
// every other, but silently.
void PlayInView(const Human& agent, int32_t sound) {
    if (agent.GetWorld().Camera().CheckHitPoint(agent.Position.X, agent.Position.Y)) AppData::PlaySe(sound);
}

bool IsCashless(const Building& facility) {
    return facility.GetPartsId() == data::PartsData::ID_CASHLESS;
}

// Each sale also brings the goods nearer to their next level.
int32_t SellGoods(const Building& facility, const std::vector<data::GoodsData*>& chosen) {
    int32_t sum = 0;
    for (data::GoodsData* goods : chosen) {
        const int32_t price = goods->GetCharge(&facility.Model());
        // The facility's bonus is a percentage on top of the price: a price of 300 with a bonus of
        // 20 gives 360. A fifth of the facility's own charge goes along as the limit for
        // HalvedAbove.
        sum +=
            data::HalvedAbove(facility.GetCharge() / 5, price + price * facility.GetEnviromentBonus() / 100);
        // The threshold is read before the experience rises. A value of -1 means that there is no
        // next level: the experience still grows, but LevelUp isn't called. Reaching the threshold
        // is enough, so with 10 needed, the sale that brings 9 to 10 raises the level.
        const int32_t needed = goods->GetNextLevelExp();
        if (++goods->exp_ >= needed && needed != -1) goods->LevelUp();
    }
    // Only the sum is rounded down to tens, not each price: 47 and 38 make 85, which becomes 80,
    // whereas rounding them singly would leave 70.
    return sum / 10 * 10;
}

// The factor by which PayCharge multiplies a charge in money. A factor of 1 means an ordinary
// customer, whose charge skips that step.
int32_t GenerosityOf(int32_t charaId) {
    return charaId == data::Character::ID_ZENTRIK ? 5 : charaId == data::Character::ID_GORREL ? 2 : 1;
}

// ID_GORREL leaves points at every use, without a draw. Others need a draw of 0 and at least one
// day on the count.
bool LeavesResearchPoints(const Human& customer) {
    return customer.charaId_ == data::Character::ID_GORREL || (VfUtil::Random(4) == 0 && S::Days() >= 1);
}

// The first payment in a facility doesn't count as a record.
bool BeatsRecord(const Building& facility, int32_t amount) {
    // An amount equal to the best one is no record. The answer is only right as long as
    // bestProfit_ doesn't yet contain the amount, so callers must ask before they update it.
    return facility.bestProfit_ != 0 && facility.bestProfit_ < amount;
}

void EnterInLedger(int32_t amount) {
    const auto& ledgers = AppData::GetInstance().hotelLog_;
    // The entry goes into the newest ledger, at the end of the list. Without a ledger nothing is
    // entered, and the payment goes on.
    if (!ledgers.empty()) ledgers.back()->Add(HotelRecord::Types::Facility, amount, true);
}

void PayPoints(Human& customer, int32_t points, Building& facility) {
    // This also catches the -1 with which PayCharge marks a customer who leaves no points: no
    // effect, no ledger entry and no sound.
    if (points < 1) return;
    // The record is checked here, before the next line raises bestProfit_; the other way round, no
    // payment could ever beat it.
    customer.AddPoint(points, BeatsRecord(facility, points));
    facility.bestProfit_ = std::max(facility.bestProfit_, points);
    EnterInLedger(points);
    AppData::GetInstance().dayReport_()->facilityPoints_ += points;
    PlayInView(customer, R::Sound::SPARKLE);
}

void PayMoney(Human& customer, int32_t charge, Building& facility) {
    // The wallet limits the payment here once more, because PayCharge adds goods after GetCharge
    // has applied its limit. With 500 in the wallet, a price of 500 and goods for 80, the charge
    // is 580 and 500 are paid. A cashless facility takes the full charge.
    const int32_t paid = IsCashless(facility) ? charge : std::min(charge, customer.Money());
    if (paid < 1) return;
    AppData& app = AppData::GetInstance();
    customer.AddMoney(paid, BeatsRecord(facility, paid), false, AppData::REPORT_FACILITY);
    // The tycoon pays so much that nobody could ever break his records, so they don't count.
    if (customer.charaId_ != data::Character::ID_ZENTRIK)
        facility.bestProfit_ = std::max(facility.bestProfit_, paid);
    // Takings count for a fair only once it has started; one that is merely set up gets nothing.
    if (app.fair_ && app.fair_->start_) app.fair_->profit_ += paid;
    EnterInLedger(paid);
    app.dayReport_()->facilityProfit_ += charge;
    PlayInView(customer, facility.Check(ChipModel::FLAG_REGI) ? R::Sound::BELL : R::Sound::COIN);
    // AddMoney credits the airport only, so the customer's own money has to be lowered here. In a
    // cashless facility it stays as it is.
    if (!IsCashless(facility)) customer.SetMoney(customer.Money() - paid);
}

}  // namespace

// ---- One use

int32_t Human::GetCharge(const Building& facility, int32_t chargeType, int32_t charge, int32_t chargeBonus,
                         int32_t affinityBonus) const {
    const int32_t plain = charge * affinityBonus / 100;
    // A negative bonus counts as 0, so the total is never below the plain charge. With a charge of
    // 1000, a bonus of 200 and an affinity of 120 percent, plain is 1200 and total 1440.
    const int32_t total = plain + std::max(chargeBonus * affinityBonus / 100, 0);
    switch (static_cast<ChargeTypes>(chargeType)) {
        case ChargeTypes::Point:
            // Points vary by chance, from 50 percent upwards: a total of 40 with a draw of 30
            // gives 80 percent, so 32. The result is at least 1.
            return std::max(total * (VfUtil::Random(70) + 50) / 100, 1);
        case ChargeTypes::Money: {
            // The total is rounded down to hundreds, but not below the plain charge: with a plain
            // charge of 1250, a total of 1370 becomes 1300, while 1290 would become 1200 and is
            // raised to 1250.
            const int32_t price = std::max(total / 100 * 100, plain);
            return IsCashless(facility) ? price : std::min(price, Money());
        }
        default:
            return total;
    }
}

void Human::PayCharge(Building& facility, int32_t delay) {
    // Nothing is charged yet. The facility is noted by its model and cell, not by reference, and a
    // payment that was still waiting is overwritten.
    if (delay >= 1) {
        payChargeDelay_ = DelayedPayment{0, delay, facility.ModelId(), facility.xi_, facility.yi_};
        return;
    }
    const ChipModel& model = facility.Model();
    int32_t charge = GetCharge(facility, static_cast<int32_t>(model.chargeType_), facility.GetCharge(),
                               facility.GetChargeBonus(), facility.GetAffinityBonus(*this));
    if (model.chargeType_ == ChargeTypes::Money) {
        // Goods come on top of the charge that is already limited by the wallet, and selling them
        // raises their experience even if the wallet can't cover them.
        if (model.HasGoods()) charge += SellGoods(facility, buildGoods_);
        // The multiplied charge is limited by the wallet: 1200 times 5 is 6000, but with 5000 in
        // the wallet it is 5000.
        if (const int32_t times = GenerosityOf(charaId_); times > 1)
            charge = std::min(charge * times, Money());
    }
    PayCharge(charge / 10 * 10, facility);
}

void Human::PayCharge(int32_t charge, Building& facility) {
    const bool inPoints = facility.Model().chargeType_ == ChargeTypes::Point;
    // The -1 stands for a visit without payment. The visit is still recorded for the facility and
    // for the customer, and PayPoints then does nothing.
    if (inPoints && !LeavesResearchPoints(*this)) charge = -1;
    facility.AddVisitorRecord(*this, charge, -1);
    AddActionRecord(facility, charge, -1);
    if (inPoints) return PayPoints(*this, charge, facility);
    PayMoney(*this, charge, facility);
}

// ---- The airport's accounts

void Human::AddMoney(int32_t money, bool best, bool landingFee, int32_t category) {
    AppData::GetInstance().AddMoney(money, category);
    const Point at = PlaceOfFigure(*this);
    if (landingFee) return MyEffect::AddLandingFee(at.X, at.Y, at.H, money, best);
    MyEffect::AddSurplus(at.X, at.Y, at.H, money, best);
}

void Human::SubMoney(int32_t money, int32_t category) {
    AppData::GetInstance().SubMoney(money, category);
    // The larger lift is passed for the gauge too, so over an invited guest a cost starts at 22
    // even without a balloon, where income starts at 5.
    const Point at = PlaceOfFigure(*this, kAboveBalloon);
    MyEffect::AddCost(at.X, at.Y, at.H, money);
}

void Human::AddPoint(int32_t points, bool best) {
    AppData::AddPoint(points);
    const Point at = PlaceOfFigure(*this);
    MyEffect::AddPoint(at.X, at.Y, at.H + 5, points, best);
    AppData::TryExecEvent(data::EventData::ID_GET_POINT);
}

// ---- Fans spend more

int32_t Human::MoneyUp() {
    data::Character& chara = Leader().Character();
    // Each full thousand of the base wallet adds 10 to a fixed 200: a wallet of 12345 gives 12 *
    // 10 + 200 = 320. The raise is added up on the leader's character, not on this agent.
    const int32_t raise = chara.GetBaseWallet(this) / 1000 * 10 + 200;
    chara.moneyRevise_ += raise;
    return raise;
}

int32_t Human::GetTip() const {
    const data::Character& chara = Character();
    // Only half of what the wallet ratio has above 100 counts: a ratio of 140 gives 120 percent.
    const int32_t percent = (chara.walletRatio_ - 100) / 2 + 100;
    // Dividing by 100000 before multiplying by 1000 applies the percentage and cuts the tip to
    // full thousands. With 120 percent and a difficulty of 2, it is 120 * 40000 / 100000 * 1000 =
    // 48000.
    return percent * ToInt(chara.GetDifficulty(this) * 5000 + 30000) / 100000 * 1000;
}

}  // namespace tarnwick::game
