// The notice board: investments, guests, tours and fairs; and the ranks that they lead to.
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/form/windows/customers/Roster.h"
#include "game/game/flights/Airplane.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

using data::CityData;
using data::FairData;
using data::QuestData;
using game::Airplane;
using Types = QuestData::Types;

// A request counts only once the board itself has been unlocked.
bool IsOpen(const QuestData& request) {
    return AppData::Check(SaveData::FLAG_QUEST) && IsFound(request);
}

bool HasGuests(const QuestData& request) {
    return request.type_ == Types::Invite || request.type_ == Types::Tour;
}

// RowOf throws Thwarted if the board doesn't list the request.
void Read(Hands& hands, const QuestData& request) {
    const auto board = hands.Open(Menu::ID_QUEST, SubForm::TYPE_QUEST_LIST);
    hands.Choose(*board, RowOf(*board, request.id_));
}

// Some requests ask a question after this, which the caller must answer with Agree. Those with
// guests go on to further choices instead.
void Accept(Hands& hands, const QuestData& request) {
    Read(hands, request);
    hands.Await(SubForm::TYPE_QUEST);
    hands.Press(kSelect);
}

// ---- Guests

// The cell from which a guest would see the most quality.
Location FinestSpot(int32_t range) {
    // Each place of leisure is tried as the middle of a square that reaches `range` cells to every
    // side. Qualities are squared, so one of 10 counts 100 and two of 5 only 50 together. Without
    // a place of leisure, the first entrance gate serves.
    const auto facilities = Airport().GetBuildings();
    const auto finest = Best(facilities, [&](const Building& middle) {
        if (!IsLeisure(middle.Model())) return 0;
        const Rect sight = map::Grown({middle.xi_, middle.yi_, 1, 1}, range);
        int32_t sum = 0;
        for (const Ref<Building>& near : facilities)
            if (IsLeisure(near->Model()) && sight.Contains(near->xi_, near->yi_))
                sum += near->GetTotalQuality() * near->GetTotalQuality();
        return sum;
    });
    return finest ? finest->RightBottom() : Airport().entranceGatePoints_.at(0);
}

void ChooseJourney(Hands& hands, const data::TourData& tour) {
    const auto fleet = hands.Await(SubForm::TYPE_TOUR_PLANE_SELECT);
    // Distance decides, and service settles ties as long as it stays below 100: 5 and 20 make 520,
    // which beats 4 and 99 with 499. The rows of this list hold places in airplanes_, not ids,
    // hence the lookup.
    const auto plane = Best(Game().GetAirplanes(),
                            [](const Airplane& one) { return 100 * one.GetDistance() + one.GetService(); });
    hands.Choose(
        *fleet, RowWhere(IdsIn(*fleet), [&](int32_t place) { return Game().airplanes_.at(place) == plane; }));
    const auto cities = hands.Await(SubForm::TYPE_TOUR_CITY_SELECT);
    const std::vector<int32_t> offered = IdsIn(*cities);
    // The city must be on offer and within reach of the plane just chosen. The 1 added to
    // popularity keeps an unknown city in the running. If no city qualifies, -1 is looked up, and
    // RowOf throws Thwarted when no row has it.
    const CityData* city = BestOf<CityData>([&](const CityData& one) {
        const bool isInReach =
            std::ranges::count(offered, one.id_) > 0 && one.distance_ <= plane->GetDistance();
        return isInReach ? (1 + one.GetTourismPopularity()) * tour.GetAffinityBonus(one) : 0;
    });
    hands.Choose(*cities, RowOf(*cities, city ? city->id_ : -1));
}

bool Invite(Hands& hands, const QuestData& request) {
    Accept(hands, request);
    if (request.type_ == Types::Tour) ChooseJourney(hands, request.Tour());
    // The cell can be aimed at only when the screen for it is up and a first cell has been marked.
    hands.AwaitScreen(GameForm::STATE_GUIDE_SPOT);
    hands.Press("Up");  // marks a cell
    hands.Aim(FinestSpot(request.GetGuideSpotRange()));
    hands.Press(kSelect);
    return true;
}

// Mayors come first. Guests who weren't satisfied are only invited again when there is money left.
double Urgency(const QuestData& request) {
    // Tours need an aircraft to fly with, so without one they are passed over before anything is
    // pressed.
    if (!IsOpen(request) || !HasGuests(request)) return 0;
    if (request.type_ == Types::Tour && Game().GetAirplanesNum() == 0) return 0;
    // After two failures, a request that costs 500 needs 1000 to spare. A mayor's then scores 4 /
    // 3, still ahead of an untried ordinary guest with 1.
    const int64_t cost = request.GetCost(), failures = request.inviteFailedCount_;
    if (failures > 0 ? !CanSpare(cost * failures) : !CanAfford(cost)) return 0;
    return (request.Check(QuestData::FLAG_MAYOR) ? 4.0 : 1.0) / static_cast<double>(1 + failures);
}

}  // namespace

// The cheapest request that leads on, whether or not it can be paid yet, because the purse saves
// up for it. Investments that can be repeated without end are left out. The lower bound of 1
// avoids a division by zero for a free request.
QuestData* NextRequest() {
    return BestOf<QuestData>([](const QuestData& request) {
        const bool leadsOn = request.type_ == Types::Invest ? !request.Check(QuestData::FLAG_INFINITY)
                                                            : request.Check(QuestData::FLAG_MAYOR);
        return IsOpen(request) && leadsOn ? 1.0 / std::max(request.GetCost(), 1) : 0;
    });
}

bool Invest(Hands& hands) {
    // Takes the cheapest that can be paid. Endless investments must pass the stricter CanRisk, and
    // the fair is left to HoldFair, which has more to choose.
    const QuestData* request = BestOf<QuestData>([](const QuestData& one) {
        if (!IsOpen(one) || one.type_ != Types::Invest || one.id_ == QuestData::ID_FAIR) return 0.0;
        const bool canPay =
            one.Check(QuestData::FLAG_INFINITY) ? CanRisk(one.GetCost()) : CanAfford(one.GetCost());
        return canPay ? 1.0 / std::max(one.GetCost(), 1) : 0;
    });
    // Checked before the board is opened, so that a refusal leaves no window behind.
    if (!request || AppData::GetInvestNum() >= AppData::GetInvestMax()) return false;
    Accept(hands, *request);
    hands.Agree();
    return true;
}

// A campaign for quality runs whenever there are no guests.
bool TakeChallenge(Hands& hands) {
    // Guests who are under way are left to finish, and nothing else is begun meanwhile.
    const QuestData* running = AppData::GetChallengeQuest();
    if (running && HasGuests(*running)) return false;
    const QuestData* reached = QuestData::data().FirstWhere([](const QuestData& one) {
        const bool isGoal = one.type_ == Types::Quality || one.type_ == Types::Build;
        return IsOpen(one) && isGoal && one.GetProgress().Complete;
    });
    // A goal that has been reached is handed in before anything new starts, and needs no answer to
    // a question.
    if (reached) {
        Accept(hands, *reached);
        return true;
    }
    const QuestData* campaign = QuestData::data().FirstWhere(
        [](const QuestData& one) { return IsOpen(one) && one.type_ == Types::Quality; });
    // Guests are tried before the test for a running campaign, so a campaign doesn't keep them
    // waiting.
    if (const QuestData* guests = BestOf<QuestData>(Urgency)) return Invite(hands, *guests);
    if (running || !campaign) return false;
    Accept(hands, *campaign);
    hands.Agree();
    return true;
}

// Holds each fair in turn, for the customers who like it best.
bool HoldFair(Hands& hands) {
    constexpr size_t kGuests = 3;
    const QuestData& request = QuestData::Get(QuestData::ID_FAIR);
    // The fair held least often wins: one never held scores 1, one held twice 1 / 3. Its facility
    // must stand.
    const FairData* fair = BestOf<FairData>(
        [](const FairData& one) { return Built(one.facility_) > 0 ? 1.0 / (1 + one.count_) : 0; });
    if (!IsOpen(request) || !fair || !CanRisk(request.GetCost())) return false;
    Read(hands, request);
    const auto fairs = hands.Await(SubForm::TYPE_FAIR_FACILITY);
    hands.Choose(*fairs, RowOf(*fairs, fair->id_));
    const auto customers = hands.Await(SubForm::TYPE_FAIR_CUSTOMER);
    // The customers are sorted by city first, and the sort menu is closed if it is still on top.
    hands.Press(kLeftSoftKey);
    hands.ChooseEntry(*hands.Await(SubForm::TYPE_SORT_MENU), Menu::ID_SORT_CITY);
    if (TopWindow() != customers) hands.Press(kBack);
    hands.Await(SubForm::TYPE_FAIR_CUSTOMER);
    // Headings are rows too but no guests, so they are dropped. The rest are ordered by how much
    // they like the fair, and up to three stay. The bound on the new size matters, because a
    // longer one would add guests with the id 0.
    std::vector<int32_t> guests = IdsIn(*customers);
    std::erase_if(guests, form::roster::IsHeading);
    std::ranges::stable_sort(guests, {}, [&](int32_t id) { return -fair->GetCharaAffinity(id); });
    guests.resize(std::min(guests.size(), kGuests));
    for (const int32_t guest : guests)
        hands.Choose(*customers, RowOf(*customers, guest));
    hands.Press("Right");
    hands.Press(kSelect);
    hands.Await(SubForm::TYPE_FAIR_PLAN);
    hands.Press(kSelect);
    return true;
}

bool RankUp(Hands& hands) {
    using data::RankupData;
    // The test for the highest rank comes before the lookup, which would otherwise ask for a rank
    // beyond the last.
    if (!AppData::Check(SaveData::FLAG_RANKUP) || AppData::IsRankMax() ||
        RankupData::Get(S::Rank()).state_ != RankupData::STATE_OK)
        return false;
    hands.Open(Menu::ID_RANKUP, SubForm::TYPE_RANKUP_INFO);
    hands.Press(kSelect);
    return true;
}

}  // namespace tarnwick::autoplay::good
