/*
 * Founds the airport in a fixed order: clock and report, land and buildings, then the people,
 * airlines and aircraft that use them. Positions outside the halls are constants that fit each
 * other, while the facilities inside are placed one by one where FreeSite finds room on the map as
 * it is by then. Later steps read what earlier ones left in AppData and on the map, so they can't
 * be swapped freely. Crowd stands apart: it is called again and again while the game runs.
 */
#include "game/trial/ModelAirport.h"

#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/play/build/Works.h"
#include "game/game/human/Walkers.h"
#include "game/game/reports/DayReport.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/grounds/Spot.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::trial {

using namespace ui::flights;
using data::AirplaneData;
using data::ChipModel;
using data::Game;
using map::CellsOf;
using map::GameMap;
using map::Location;
using map::Rect;
using ui::AppData;

namespace {

constexpr Rect kLand{0, 12, 44, 28};
// The halls adjoin: the second covers rows 14 to 32, and the first begins at row 33. FreeSite
// searches them in this order.
constexpr std::array kHalls{Rect{4, 33, 32, 6}, Rect{4, 14, 12, 19}};
// The first three share their x with the hangars, two cells before them. The others form a line at
// x = 39 from y = 24 to 36, with a pair at 38 and 40 where it crosses y = 28.
constexpr Location kAprons[]{{18, 28}, {20, 28}, {22, 28}, {38, 28}, {40, 28}, {39, 24},
                             {39, 26}, {39, 30}, {39, 32}, {39, 34}, {39, 36}};
constexpr Rect kFlowerBed{27, 25, 6, 2};
constexpr Location kMiddle{31, 33};  // of the first terminal

// The airport gets these in addition to one of each model. They are placed first, in the best places.
constexpr std::array kBusiest{ChipModel::ID_CHECKIN_COUNTER, ChipModel::ID_SECURITY_CHECK,
                              ChipModel::ID_BELT_CONVEYOR,   ChipModel::ID_IMMIGRATION,
                              ChipModel::ID_BENCH,           ChipModel::ID_BENCH,
                              ChipModel::ID_NAP_ROOM};

// First the strip at the lower x beside the lot, only as high as the lot, then everything from row
// 12 up to the lot over the full width. So no cell is cleared twice.
void BuyLand(const GameMap& map) {
    const Rect owned = map.Lot().Range();
    form::build::ClearLand({kLand.X, owned.Y, owned.X - kLand.X, owned.Height});
    form::build::ClearLand({kLand.X, kLand.Y, kLand.Width, owned.Y - kLand.Y});
}

// Cells that aren't open ground are passed over, so whatever stands there already is kept.
void LayFloor(const GameMap& map, const Rect& area) {
    form::build::Verdict open;
    for (const auto [x, y] : CellsOf(area))
        if (form::build::IsOpenGround(map.GetMapchip(x, y))) open.cells.push_back(&map.GetMapchip(x, y));
    form::build::CarryOut(form::build::Filling{ChipModel::Get(ChipModel::ID_FLOOR)}, open);
}

// The facility is finished at once. Inside a batch, this shows no balloons or messages.
void Put(int32_t modelId, const Location& at) {
    ChipModel& model = ChipModel::Get(modelId);
    const Ref<map::Building> facility = form::build::Erect({model, model.frame_, at}).Building();
    if (facility->IsWorking()) facility->CompleteWorking();
}

void LayOutAirfield(GameMap& map) {
    for (const Location& apron : kAprons)
        Put(ChipModel::ID_APRON, apron);
    for (const int32_t x : {24, 26, 28, 32, 34, 36})
        Put(ChipModel::ID_SPOT, {x, 30});
    for (const int32_t x : {18, 20, 22})
        Put(ChipModel::ID_HANGAR, {x, 30});
    map.BuildRunway(map::RunWay::kTaxiwayLeft, {43, 37});
    Put(ChipModel::ID_CONTROL_TOWER, {19, 24});
    Put(ChipModel::ID_LABO, {19, 20});

    const auto plants = ChipModel::data().Where([](const ChipModel& model) {
        return model.Check(ChipModel::FLAG_GARDEN) && !model.Check(ChipModel::FLAG_INDOOR) &&
               model.sizeWidth_ * model.sizeHeight_ == 1;
    });
    // Goes backwards from the last plant: with 14 plants, the 12 cells get numbers 13 to 2. With
    // fewer, next wraps below 0 to the largest size_t, and the remainder keeps the index in range.
    // There must be at least one plant.
    for (size_t next = plants.size(); const auto [x, y] : CellsOf(kFlowerBed))
        Put(map::At(plants, static_cast<int32_t>(--next % plants.size()))->id_, {x, y});
}

void AddDoors(GameMap& map) {
    Put(ChipModel::ID_BOARDING_GATE, {22, 33});
    Put(ChipModel::ID_BOARDING_EXIT, {19, 32});
    Put(ChipModel::ID_ENTRANCE, {13, 39});
    Put(ChipModel::ID_PARKING, {39, 40});
    // The pier doesn't go through Put, so its work is completed here.
    map.BuildPier()->Building()->CompleteWorking();
}

void Furnish() {
    std::vector<int32_t> wanted(kBusiest.begin(), kBusiest.end());
    // The three models named here are taken even if CheckInVisit says no, but they too need
    // FLAG_BUILDING.
    auto models = ChipModel::data().Where([&](const ChipModel& model) {
        const bool isUsed = model.CheckInVisit() || model.id_ == ChipModel::ID_POLICE ||
                            model.id_ == ChipModel::ID_ARRIVAL_COUNTER ||
                            model.id_ == ChipModel::ID_CHECKIN_COUNTER;
        return isUsed && model.Check(ChipModel::FLAG_BUILDING);
    });
    for (const ChipModel* model : models)
        wanted.push_back(model->id_);
    for (const int32_t id : wanted) {
        // Each facility is placed before the next search, so FreeSite sees it as taken. If the
        // halls are full, value() throws, which ends the founding.
        const Location site = ModelAirport::FreeSite(ChipModel::Get(id)).value();
        Put(id, site);
    }
}

void Build(GameMap& map) {
    BuyLand(map);
    {
        const GameMap::Batch batch(map);
        for (const Rect& hall : kHalls)
            LayFloor(map, hall);
    }
    // The floor must lie before this, because FreeSite accepts only floor for a site. Furnish
    // comes last, so that it can't take the cells of the gate and the other fixed buildings.
    const GameMap::Batch batch(map);
    LayOutAirfield(map);
    AddDoors(map);
    Furnish();
}

// Does what the player would do with seeds, until the stands near the flowers have a bus.
void ImproveStands(GameMap& map) {
    const auto hasBus = [](const auto& stand) {
        return stand->template GetExtension<map::building::Spot>()->IsShowBus();
    };
    // One stand with a bus is enough to stop. At least one stand must exist, since none_of is true
    // for an empty list and the loop would go on forever.
    while (std::ranges::none_of(data::FacilitiesOf(ChipModel::ID_SPOT), hasBus)) {
        ChipModel::Get(ChipModel::ID_SPOT).moodUp_++;
        for (const Ref<map::Building>& stand : map.GetModelList(ChipModel::ID_SPOT))
            stand->UpdateMood();
    }
}

void MakeFriends() {
    for (CityData& city : CityData::data()) {
        city.ChangeState(CityData::STATE_FINDED);
        city.friendship_ = city.friendshipMax_ / 3;
    }
    for (Character* customer : Character::customers_) {
        // Special customers stay unknown, except the thieves.
        if (customer->Check(Character::FLAG_SPECIAL) && !customer->Check(Character::FLAG_THIEF)) continue;
        customer->ChangeState(Character::STATE_FINDED);
        customer->repeater_ = 5;
    }
    for (AirlineData* company : AirlineData::companies_)
        company->ChangeState(AirlineData::STATE_FINDED);
}

void SignContracts(AppData& app) {
    const auto& companies = AirlineData::companies_;
    const auto foreign = std::ranges::find_if(
        companies, [](const AirlineData* one) { return !IsDomestic(CityData::Get(one->city_)); });
    // The last slot goes to a foreign airline, and BuyFleet takes the destination of the second
    // plan from it. There must be at least two companies and a foreign one.
    app.landingSlot_ = Array<int32_t>::Of({companies.at(0)->id_, companies.at(1)->id_, (*foreign)->id_});
}

// One aircraft for each way of flying. They arrive on the first morning, as all aircraft do that are neither
// here nor expected.
void BuyFleet(AppData& app) {
    const auto& plans = app.flightSchedule_->plans_;
    plans.at(0)->toCity_ = CityData::ID_NEIGHBOUR;
    plans.at(1)->toCity_ = AirlineData::Get(app.landingSlot_[2]).city_;
    for (const int64_t kind :
         {AirplaneData::FLAG_PROPELLER, AirplaneData::FLAG_HELI, AirplaneData::FLAG_TOWING}) {
        AirplaneData& model = *AirplaneData::data().With(kind).at(0);
        // The comparison serves as the index: the propeller aircraft and the helicopter fly plan 0
        // to the neighbour, the towing aircraft flies plan 1 abroad.
        plans.at(kind == AirplaneData::FLAG_TOWING)
            ->planes_.push_back(app.RegistAirplane(model, AirlineData::My()));
    }
}

}  // namespace

void ModelAirport::Found() {
    using savedata::SaveData;
    AppData& app = Game();
    // The clock comes first, because the report is made for its day. Five minutes before midnight
    // are 300,000 ms, or 15 steps of FRAME_TIME.
    S::SetGametime(AppData::GetGameTime(3, 3, 23, 55));
    app.dayReports_ = {game::DayReport::OfToday()};
    S::SetFirstPlane(1);
    app.On(SaveData::FLAG_SHOP | SaveData::FLAG_RESIDENT | SaveData::FLAG_THIEF);
    Build(app.map_());
    ImproveStands(app.map_());
    MakeFriends();
    SignContracts(app);
    BuyFleet(app);
    app.UpdatePopularity();
    app.ShowWeather();
    app.popup_->Clear();
}

void ModelAirport::Crowd(int32_t agents) {
    AppData& app = Game();
    const int32_t hour = ui::HotelTime::Calender().Hour();
    if (hour < ui::HotelTime::OPEN_HOUR || ui::HotelTime::IsNight()) return;
    if (ui::CountOf(app.world_->Agents()) >= agents) return;
    Character* guest = ui::Any(Character::customers_);
    // If the one picked isn't found yet, or can't come now, this call adds nobody, and a later one
    // picks again.
    if (const Ref<game::Human> agent = IsFound(*guest) ? app.AppearGuest(guest) : nullptr)
        agent->longVisitGuest_ = true;
}

// Behind the facility and on its left there may be a wall.
std::optional<Location> ModelAirport::FreeSite(const ChipModel& model) {
    const GameMap& map = Game().map_();
    const auto isFree = [&](const Rect& site) {
        // The site and a ring of one cell around it must be floor: for a model of 2 by 1 cells,
        // that is 4 by 3. Only the ring can contain a permitted wall, as its cells alone have an x
        // or y below the site's.
        for (const auto [x, y] : CellsOf(map::Grown(site, 1))) {
            const int32_t there = map.ModelAt(x, y);
            if (there != ChipModel::ID_FLOOR && !(there == ChipModel::ID_WALL && (x < site.X || y < site.Y)))
                return false;
        }
        return true;
    };
    const auto wayTo = [](const Location& cell) { return game::walkers::CellsBetween(cell, kMiddle); };
    std::optional<Location> best;
    for (const Rect& hall : kHalls)
        for (const auto [x, y] : CellsOf(hall))
            if ((!best || wayTo({x, y}) < wayTo(*best)) &&
                isFree(map::Footprint(x, y, model.GetSize(model.frame_))))
                best = Location(x, y);
    return best;
}

}  // namespace tarnwick::trial
