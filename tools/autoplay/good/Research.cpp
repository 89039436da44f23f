// Keeping the laboratories busy: with a subject if there are points for one, else with what gets more.
#include "game/game/Parts.h"
#include "game/game/flights/Airplane.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

constexpr int32_t kToUpgrades = -3, kToAnalysis = -2, kFirstAircraft = 1000;  // rows of the laboratory

// Rows are found by id, not by position: a subject has its own id, an aircraft 1000 plus that of
// its model, and the two other kinds of work have negative ones.
void ChooseWork(Hands& hands, int32_t row) {
    const auto laboratory = hands.Open(Menu::ID_LABO, SubForm::TYPE_LABORATORY);
    hands.Choose(*laboratory, RowOf(*laboratory, row));
}

// The cheapest subject, but goods and known facilities count as if they cost twice as much.
const ItemData* NextSubject() {
    // A new facility for 100 points scores 2 / 100 and beats goods for 60 with 1 / 60, but goods
    // for 40 come before it. Subjects not found yet score 0.
    return Best(ItemData::researchItems_, [](const ItemData& subject) {
        const ChipModel* model = subject.GetModel();
        const bool opensUp = (model && !IsFound(*model)) || subject.Check(ItemData::FLAG_AIRPLANE);
        return IsFound(subject) ? (opensUp ? 2.0 : 1.0) / subject.GetResearchCost() : 0;
    });
}

// Whatever could stand in the way is checked before the first key, so that on false Research can
// turn to other work from where it was. A new aircraft also needs a vacant hangar and no purchase
// pending.
bool Study(Hands& hands, const ItemData& subject) {
    if (!AppData::CheckPoint(subject.GetResearchCost())) return false;
    const bool isAircraft = subject.Check(ItemData::FLAG_AIRPLANE);
    if (isAircraft && (Game().GetVacantHangars(true).empty() || AppData::IsPurchasePending())) return false;
    ChooseWork(hands, subject.id_);
    if (isAircraft) hands.ChoosePage(*hands.Await(SubForm::TYPE_PLANE_SHOP), 0);
    return true;
}

bool Improve(Hands& hands, int64_t points) {
    if (!AppData::Check(SaveData::FLAG_PLANE_IMPROVE)) return false;
    for (const Ref<game::Airplane>& plane : Game().GetAirplanes()) {
        const AirplaneData& model = *plane->data_;
        const int32_t costs[] = {model.GetImproveCapacityCost(), model.GetImproveQualityCost()};
        // Capacity comes first, and quality has its turn once capacity has no cost left. If
        // capacity costs 50 and there are 40 points, the aircraft is passed over even if quality
        // would cost 30.
        const int32_t way = costs[0] > 0 ? 0 : 1;
        if (model.IsImproving() || costs[way] < 1 || costs[way] > points) continue;
        ChooseWork(hands, kFirstAircraft + model.id_);
        hands.Choose(*hands.Await(SubForm::TYPE_PLANE_IMPROVE), way);
        hands.Agree();
        return true;
    }
    return false;
}

bool Upgrade(Hands& hands) {
    constexpr int32_t kMaterials = 2;
    if (!AppData::Check(SaveData::FLAG_PARTS_UPGRADE)) return false;
    // The place in this list is also the page to turn to in the window, so the list mustn't be
    // filtered or sorted before the search.
    const auto pages = Game().GetUpgradePartsList(0);
    const auto page = std::ranges::find_if(pages, [](const Ref<DataPack>& one) {
        return one->Argi[0] >= kMaterials && AppData::CheckPoint(one->Get<game::Parts>()->GetUpgradeCost());
    });
    if (page == pages.end()) return false;
    ChooseWork(hands, kToUpgrades);
    hands.ChoosePage(*hands.Await(SubForm::TYPE_UPGRADE_PARTS_SELECT),
                     static_cast<int32_t>(page - pages.begin()));
    const auto materials = hands.Await(SubForm::TYPE_UPGRADE_PARTS_MATERIAL);
    for (int32_t row = 0; row < kMaterials; row++)
        hands.Choose(*materials, row);
    hands.Press(kLeftSoftKey);
    hands.Agree();
    return true;
}

// Takes only tickets apart, which have no other use.
bool Analyse(Hands& hands) {
    // The stock is checked first, because without a ticket there would be no row to choose.
    const ItemData& ticket = ItemData::Get(ItemData::ID_TICKET);
    if (ticket.GetStock() < 1) return false;
    ChooseWork(hands, kToAnalysis);
    const auto items = hands.Await(SubForm::TYPE_ANALYZE_SELECT);
    hands.Choose(*items, RowOf(*items, ticket.id_));
    return true;
}

}  // namespace

// Looks at the next subject alone: an aircraft that can be paid for but isn't next doesn't count.
// Hangars aren't considered here.
bool IsAircraftInReach() {
    const ItemData* subject = NextSubject();
    return subject && subject->Check(ItemData::FLAG_AIRPLANE) &&
           AppData::CheckPoint(subject->GetResearchCost());
}

bool Research(Hands& hands) {
    // Nothing is opened unless a laboratory has room for more work.
    if (!AppData::Check(SaveData::FLAG_LABO) || Game().GetResearchNum() >= Game().GetResearchMax())
        return false;
    const ItemData* subject = NextSubject();
    if (subject && Study(hands, *subject)) return true;
    // If it costs only a fraction of the next subject, it doesn't delay that for long.
    const int64_t spare =
        subject ? std::min<int64_t>(S::Point(), subject->GetResearchCost() / 4) : S::Point();
    // The first that finds something to do ends the round. Improve is held to the spare points:
    // with 120 points and a next subject for 200, that is 50. Upgrade goes by all points.
    return Upgrade(hands) || Improve(hands, spare) || Analyse(hands);
}

}  // namespace tarnwick::autoplay::good
