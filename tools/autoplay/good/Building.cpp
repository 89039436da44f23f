// What to build next, and building it. Layout.h knows where.
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/story/EventData.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/RunWay.h"
#include "tools/autoplay/good/Chores.h"
#include "tools/autoplay/good/Layout.h"

namespace tarnwick::autoplay::good {
namespace {

// ---- The work

// Moves the cursor sideways only within the grid, because beyond its edge it goes on in the next tab.
void Pick(Hands& hands, int32_t tab, const std::function<bool(const Ref<DataPack>&)>& isWanted) {
    const auto catalogue = hands.Open(Menu::ID_BUILD, SubForm::TYPE_BUILD);
    const int32_t columns = SubForm::GetBuildTable().Width;
    hands.Steer(catalogue->page_, tab, "Right");
    const int32_t cell =
        RowWhere(catalogue->Rows(), [&](const Value& entry) { return isWanted(entry.AsObject<DataPack>()); });
    // The catalogue opens at the entry where it was closed.
    const int32_t aside = cell % columns - catalogue->select_ % columns;
    // Goes to the right column first, within the row where the cursor stands; Choose then only
    // moves up or down. With 5 columns, the cursor at 7 and the wanted cell 13, aside is 3 - 2 =
    // 1: one step right to 8, then down to 13.
    hands.Steer(catalogue->select_, catalogue->select_ + aside, aside < 0 ? "Left" : "Right");
    hands.Choose(*catalogue, cell);
}

// Entries are matched by address, so the model must be the one in the game's own table; a copy
// would match nothing.
void Pick(Hands& hands, const ChipModel& model) {
    Pick(hands, model.buildCategory_,
         [&](const auto& entry) { return entry->template Get<ChipModel>().Get() == &model; });
    // A model with FLAG_CONTINUE is laid over a range, and its screen takes two corners, as in
    // AddHall. Waiting for the wrong state would end in Thwarted.
    hands.AwaitScreen(model.Check(ChipModel::FLAG_CONTINUE) ? GameForm::STATE_BUILD_RANGE
                                                            : GameForm::STATE_BUILD);
}

void PressOn(Hands& hands, const Location& cell) {
    hands.Aim(cell);
    // Asked only after aiming, when the cursor is on the cell. Giving up here leaves the map
    // unchanged, as the key has not been pressed yet.
    if (!Screen().CheckBuildPermission()) throw Thwarted();
    // Read before the press, which brings up the question if something must be torn down. Agree
    // waits for a dialog and throws if none comes, so it may only be called when one is due.
    const bool asks = !Screen().GetBuildDestruction().empty();
    hands.Press(kSelect);
    if (asks) hands.Agree();
}

// The result is true whenever the method returns; a failure leaves it as Thwarted. A model with
// goods gets its shelves filled at once, in the window that opens after building.
bool Put(Hands& hands, const ChipModel& model, const Place& place) {
    Pick(hands, model);
    if (place.isTurned) hands.Press(kLeftSoftKey);
    PressOn(hands, place.at);
    if (model.HasGoods()) FillShelves(hands);
    return true;
}

// The catalogue's first tab has an entry for tearing down, marked by -1 in place of a model. It
// leads to a screen of its own, so the Pick for models can't be used.
bool Demolish(Hands& hands, const Location& cell) {
    constexpr int32_t kDemolish = -1;
    Pick(hands, 0, [](const auto& entry) { return *entry == kDemolish; });
    hands.AwaitScreen(GameForm::STATE_DESTRUCT);
    PressOn(hands, cell);
    return true;
}

bool AddHall(Hands& hands) {
    const ChipModel& floor = ChipModel::Get(ChipModel::ID_FLOOR);
    const std::optional<Rect> hall = NextHall();
    // The price is for the whole area: a hall of 4 by 3 cells must be affordable at 12 times the
    // price of one floor.
    if (!hall || !CanAfford(hall->Width * hall->Height * floor.GetBuildPrice())) return false;
    Pick(hands, floor);
    PressOn(hands, {hall->X, hall->Y});
    // The second press sets the opposite corner. Right() and Bottom() lie one past the last cell,
    // so a hall that starts at 10 and is 4 wide ends at 13.
    PressOn(hands, {hall->Right() - 1, hall->Bottom() - 1});
    return true;
}

// Builds the facility, or first the floor or the apron that it lacks.
bool Build(Hands& hands, const ChipModel& model) {
    // True means that something was done, not that the model now stands: it may have been a hall
    // or an apron. The need then still exists, and a later call finds the place prepared.
    if (!model.IsBuildPossible() || !CanAfford(model.GetBuildPrice())) return false;
    const std::optional<Place> place = PlaceFor(model);
    // More floor only helps a model that stands on floor, and doors are excepted. For others,
    // having no place means that nothing is done.
    if (!place)
        return model.ground_ == ChipModel::ID_FLOOR && !form::build::IsDoor(model.id_) && AddHall(hands);
    const auto apron = form::build::HoldsAircraft(model.id_) ? ApronBefore(place->at) : std::nullopt;
    return apron ? Put(hands, ChipModel::Get(ChipModel::ID_APRON), {*apron}) : Put(hands, model, *place);
}

bool AddRunway(Hands& hands) {
    data::ChipArea& runway = map::RunWay::Area();
    const std::optional<Location> place = PlaceForRunway();
    if (!place || !CanAfford(runway.cost_)) return false;
    // As in Build, a missing apron is laid first and the runway is left to a later call.
    if (const auto apron = ApronBeforeRunway())
        return Put(hands, ChipModel::Get(ChipModel::ID_APRON), {*apron});
    // The runway is an area and not a chip model, so its entry is matched by its data, and the
    // game goes on to the screen for areas.
    Pick(hands, data::BuildCategoryData::ID_AIRPORT,
         [&](const auto& entry) { return entry->Data.Get() == &runway; });
    hands.AwaitScreen(GameForm::STATE_BUILD_AREA);
    PressOn(hands, *place);
    return true;
}

// ---- What is needed

struct Need {
    // The count is the total that should stand, not how many to add. A need that can wait must
    // pass CanSpare on top of the price check in Build.
    int32_t model, count;
    bool canWait = false;
};

// The order of the list is the order of urgency, since any_of stops at the first need that Build
// acts on. One that can't be built now doesn't hold up those after it. A model may be listed
// twice, first with the number it must have and later with a higher one that can wait.
bool Meet(Hands& hands, std::initializer_list<Need> needs) {
    return std::ranges::any_of(needs, [&](const Need& need) {
        const ChipModel& model = ChipModel::Get(need.model);
        return model.PlacedNum() < need.count && (!need.canWait || CanSpare(model.GetBuildPrice())) &&
               Build(hands, model);
    });
}

int32_t LandingsToday() {
    return static_cast<int32_t>(std::ranges::count_if(Game().arriveTimeTable_, [](const auto& flight) {
        return main::GameCalender(flight->time_).DayNumber() == HotelTime::Calender().DayNumber();
    }));
}

// ---- Plants

// The mood that the plant would give to the facilities around it.
double MoodFrom(const ChipModel& plant, const Location& bed) {
    constexpr double kStand = 0.3, kRunway = 0.5, kEverywhere = 10;  // beside a place of leisure
    // One cell wider than the plant's own range on all sides; GetMoodEffectRatio then decides how
    // much of the effect arrives.
    const Rect reach = map::Grown({bed.Xi, bed.Yi, 1, 1}, plant.moodRange_ + 1);
    double share = plant.moodAllRange_                         ? kEverywhere
                   : Airport().GetRunway(bed + Location(0, 1)) ? kRunway
                                                               : 0;
    for (const auto [x, y] : CellsOf(reach)) {
        const Ref<Building> facility = Airport().GetBuildingFromLocation(x, y);
        // A facility covers several cells but is counted only at its lower right corner, so it
        // can't add its share twice. If that corner lies outside the reach, it isn't counted at
        // all.
        if (!facility || facility->RightBottom() != Location(x, y) ||
            map::GameMap::CheckBack(bed, plant, 0, *facility))
            continue;
        const double weight = IsLeisure(facility->Model())                ? 1
                              : facility->ModelId() == ChipModel::ID_SPOT ? kStand
                                                                          : 0;
        // The ratio is in percent: a spot reached at 50 adds 0.3 * 50 / 100 = 0.15 to the share.
        share += weight * map::GameMap::GetMoodEffectRatio(bed, plant, 0, *facility) / 100;
    }
    return share * plant.mood_;
}

// With a null plant, nothing worth planting was found.
struct Planting {
    const ChipModel* plant = nullptr;
    Location bed;
    double worth = 0;
};

// A poor player looks at the price, and a rich one only at the effect.
Planting BestPlanting() {
    constexpr double kForPoint = 3000;    // of mood at one facility: what that earns in about ten days
    constexpr int32_t kWorthDigging = 4;  // more mood than the plant that is there
    Planting best;
    for (const ChipModel& plant : ChipModel::data()) {
        if (!plant.Check(ChipModel::FLAG_ORNAMENT) || plant.buildCategory_ == -1 ||
            !plant.IsBuildPossible() || !CanRisk(plant.GetBuildPrice()))
            continue;
        if (plant.sizeHeight_ > 1 && plant.PlacedNum() > 0) continue;  // it takes a whole plot
        for (const Location& bed : BedsFor(plant)) {
            const Ref<Building> old = Airport().GetBuildingFromLocation(bed.Xi, bed.Yi);
            // A plant with mood 6 gives way only to one with at least 10, and one that works
            // everywhere is never replaced. Without this margin, plants would be swapped for tiny
            // gains.
            if (old && (old->Model().mood_ + kWorthDigging > plant.mood_ || old->Model().moodAllRange_))
                continue;
            const double gain = MoodFrom(plant, bed) - (old ? MoodFrom(old->Model(), bed) : 0);
            // A tenth of the money is added to the price. With 1000 in hand, prices of 100 and
            // 1000 become 200 and 1100, and the cheap plant has a great advantage; with 1000000
            // they become 100100 and 101000, and the gain decides. A kind never built before
            // counts double.
            const double worth =
                (plant.builded_ ? gain : 2 * gain) / (plant.GetBuildPrice() + S::Money() / 10.0);
            // A gain of 2 justifies any price below 6000. A dearer plant is taken only if the
            // money can be spared.
            const bool pays = gain * kForPoint > plant.GetBuildPrice() || CanSpare(plant.GetBuildPrice());
            if (worth > best.worth && gain >= 1 && pays) best = {&plant, bed, worth};
        }
    }
    return best;
}

}  // namespace

bool BuildAirfield(Hands& hands) {
    constexpr int32_t kForOneRunway = 8;
    const int32_t landings = LandingsToday();
    if (landings > kForOneRunway && AddRunway(hands)) return true;
    // With 8 landings, 8 * 3 / 4 + 1 = 7 spots are urgent, and the rest up to 9 wait until money
    // can be spared. WantsHangar() adds 1 or 0 to the hangars that stand, so at most one more is
    // asked for at a time.
    return Meet(hands, {{ChipModel::ID_SPOT, landings * 3 / 4 + 1},
                        {ChipModel::ID_HANGAR, Built(ChipModel::ID_HANGAR) + WantsHangar()},
                        {ChipModel::ID_LABO, 1},
                        {ChipModel::ID_CONTROL_TOWER, 1},
                        {ChipModel::ID_PARKING, 2},
                        {ChipModel::ID_PIER, 1},
                        {ChipModel::ID_SPOT, landings + 1, true},
                        {ChipModel::ID_LABO, 1 + S::Rank() / 6, true}});
}

bool BuildCheckpoints(Hands& hands) {
    const int32_t rank = S::Rank();
    const bool needsSecondDesk = AppData::CheckAlreadyEvent(data::EventData::ID_LONG_NIGHT);
    // Conditions serve as counts here: true asks for one, false for none, and a need of none is
    // always met. Ranks are divided as integers, so the second check-in counter is due at rank 6
    // and the third at rank 12.
    return Meet(hands, {{ChipModel::ID_CHECKIN_COUNTER, 1},
                        {ChipModel::ID_ARRIVAL_COUNTER, 1},
                        {ChipModel::ID_SECURITY_CHECK, 1},
                        {ChipModel::ID_IMMIGRATION, 1},
                        {ChipModel::ID_BENCH, Built(ChipModel::ID_SPOT) > 0},
                        {ChipModel::ID_BELT_CONVEYOR, 1, true},
                        {ChipModel::ID_POLICE, 1, true},
                        {ChipModel::ID_STOOL, rank / 3 > 0, true},
                        {ChipModel::ID_SOFA, 1, true},
                        {ChipModel::ID_CHECKIN_COUNTER, 1 + rank / 6},
                        {ChipModel::ID_SECURITY_CHECK, 1 + rank / 7},
                        {ChipModel::ID_IMMIGRATION, 1 + rank / 8, true},
                        {ChipModel::ID_ARRIVAL_COUNTER, 1 + needsSecondDesk},
                        {ChipModel::ID_BOARDING_GATE, 1 + rank / 5, true},
                        {ChipModel::ID_ENTRANCE, 1 + rank / 5, true}});
}

ChipModel* NextNovelty() {
    // The highest score wins, so the inverse of the price finds the cheapest. A model without a
    // place still counts while a hall can be added, because Build then adds it.
    return BestOf<ChipModel>([](const ChipModel& model) {
        const bool isWanted = IsLeisure(model) && model.IsBuildPossible() && model.PlacedNum() == 0;
        return isWanted && (PlaceFor(model) || NextHall()) ? 1.0 / model.GetBuildPrice() : 0;
    });
}

bool BuildNovelty(Hands& hands) {
    const ChipModel* model = NextNovelty();
    return model && Build(hands, *model);
}

// Builds one more of a facility that stands already: of good quality, small and still rare, and above all one
// that brings points. Room is kept for what is to come.
bool BuildAnother(Hands& hands) {
    const int32_t most = S::Rank() < 7 ? 2 : 3;
    const ChipModel* model = BestOf<ChipModel>([&](const ChipModel& one) {
        const int32_t built = one.PlacedNum(), cells = one.sizeWidth_ * one.sizeHeight_;
        const bool inspires = one.chargeType_ == ChipModel::ChargeTypes::Point;
        // A facility that brings points may stand once more often than others. Twice the price
        // must be spare, so that the purchase leaves some money over.
        if (!IsLeisure(one) || built == 0 || built >= most + inspires || !CanSpare(2 * one.GetBuildPrice()))
            return 0.0;
        // The square of the number built favours what is rare: quality 60 on 2 cells scores 30
        // with one standing, but only 7.5 with two.
        return (inspires ? 3.0 : 1.0) * one.GetQuality() / (built * built * cells);
    });
    const auto standing = std::ranges::count_if(
        Airport().GetBuildings(), [](const auto& facility) { return IsLeisure(facility->Model()); });
    // The limit grows with popularity: at 40, another one is built only while fewer than 7 places
    // of leisure stand.
    return model && standing < 2 + S::Popularity() / 8 && HasRoomToSpare() && Build(hands, *model);
}

bool Plant(Hands& hands) {
    // Asked first with a price of 0, which spares a poor player the long search through all plants
    // and beds.
    if (!CanRisk(0)) return false;
    const Planting planting = BestPlanting();
    if (!planting.plant) return false;
    const bool isTaken = !!Airport().GetBuildingFromLocation(planting.bed.Xi, planting.bed.Yi);
    // A taken bed is only cleared this time. Nothing is remembered, so the next call searches
    // again and will usually find the empty bed attractive.
    return isTaken ? Demolish(hands, planting.bed) : Put(hands, *planting.plant, {planting.bed});
}

}  // namespace tarnwick::autoplay::good
