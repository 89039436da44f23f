/*
 * Clears one corner of the airport, lays a hall and a park there, sets out the facilities and then
 * keeps them in play. The constructor does the building once: FreeStanding picks and sorts the
 * models, Arrange packs them in rows, and what is built goes into exhibits_, the list that Turn,
 * SetWork and KeepBusy work through. KeepBusy expects a running frame number and stages the
 * exhibits anew through Serve, PassThrough and Park. Invite gives one exhibit to walking customers
 * and notes it in visited_, and KeepBusy passes that one over from then on.
 */
#include "tools/demo/Showroom.h"

#include <algorithm>

#include "framework/component/WorldComponent.h"
#include "framework/map/CellArea.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/map/GameMap.h"
#include "game/map/building/food/Cafe.h"
#include "game/map/building/food/Dining.h"
#include "game/map/building/food/Restaurant.h"
#include "game/map/building/food/Sushi.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/building/services/Labo.h"
#include "game/map/building/terminal/ArrivalCounter.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/map/building/terminal/BoardingGate.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/map/building/terminal/Entrance.h"
#include "game/map/building/terminal/SecurityCheck.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"

namespace tarnwick::demo {
namespace {

using namespace map::building;
using game::Human;
using map::Building;
using map::Dir;
using map::Point;
using map::Rect;
using map::effect::MyEffect;
using velto::framework::map::CellsOf;
using velto::framework::map::Grown;

// Position, then size, in cells: the hall covers x 2 to 17 and y 2 to 37, the park x 22 to 41 and
// y 3 to 18. Both must stay inside the 44 by 40 cells that the constructor clears.
constexpr Rect kHall(2, 2, 16, 36), kPark(22, 3, 20, 16);
constexpr int32_t kRound = 80;  // frames after which the play begins again

// These have their places, at a wall, the apron, the street or the sea.
constexpr std::array kSited{ChipModel::ID_ENTRANCE, ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT,
                            ChipModel::ID_APRON,    ChipModel::ID_SPOT,          ChipModel::ID_HANGAR,
                            ChipModel::ID_PARKING,  ChipModel::ID_PIER};

// The longer side, so that a square of this size holds the model whichever way it is turned: a
// model of 3 by 2 counts as 3.
int32_t SideOf(const ChipModel* model) {
    return std::max(model->sizeWidth_, model->sizeHeight_);
}

// The pointers lead into the table of ChipModel::data(), so nothing is copied and the result is
// good only as long as that table stays in place.
std::vector<const ChipModel*> FreeStanding(bool indoors) {
    std::vector<const ChipModel*> models;
    for (const ChipModel& model : ChipModel::data()) {
        // A model that refers to a realModel_ is offered if that one can be built; its own flag is
        // not asked.
        const bool isOffered = (model.realModel_ ? *model.realModel_ : model).IsBuildEnable();
        if (isOffered && model.Check(ChipModel::FLAG_BUILDING) &&
            model.Check(ChipModel::FLAG_INDOOR) == indoors && std::ranges::count(kSited, model.id_) == 0)
            models.push_back(&model);
    }
    // The largest come first, so that neighbours in a row are of like height and little ground is
    // lost. Sides of 1, 3, 2, 3 become 3, 3, 2, 1, and models of equal side keep the order of the
    // table.
    std::ranges::stable_sort(models, std::greater(), SideOf);
    return models;
}

// Lays the tables from the model's own goods. Each cast that does not fit is passed over, so any
// behaviour may be handed in.
void Serve(const Ref<Behaviour>& behaviour, const ChipModel& model) {
    if (const auto sushi = As<Sushi>(behaviour)) sushi->sushi_ = Array<Sushi::Plate>::Of({{0, 1}, {7, 1}});
    const auto tables = As<Tables>(behaviour);
    // The goods must not be empty below: their length is a divisor and goods_[0] is read.
    if (!tables || model.goods_.IsNullOrEmpty()) return;
    for (int32_t seat = 0; seat < tables->goods_.Length(); seat++) {
        // The goods go round the seats: with three of them, seats 0 to 4 get goods 0, 1, 2, 0, 1.
        tables->Order(seat, std::array{model.goods_[seat % model.goods_.Length()]});
        tables->goodsIndex_[seat] = 0;
    }
    if (const auto cafe = As<Cafe>(tables)) cafe->cookGoods_ = model.goods_;
    if (const auto dining = As<Dining>(tables)) dining->cookDish_ = model.goods_[0];
    if (const auto restaurant = As<Restaurant>(tables)) {
        restaurant->serveDish_ = model.goods_[0];
        restaurant->serveTargetGroup_ = restaurant->serveTargetNode_ = restaurant->serveFrame_ = 0;
        // Has to follow the loop, which gave seat 0 an index of 0. This seat is the one being
        // served, and serveDish_ matches its order, since seat 0 took goods_[0].
        restaurant->goodsIndex_[0] = Tables::kNotServed;
    }
}

// The lists are assigned and not added to, so that a new round does not make them longer. The one
// passenger serves all exhibits; with several security checks its position is that of the last.
void PassThrough(const Ref<Behaviour>& behaviour, const Ref<Human>& passenger) {
    constexpr auto kSuitcase = static_cast<int32_t>(Human::Baggages::SuitCase);
    if (const auto entrance = As<Entrance>(behaviour)) entrance->opening_ = true;
    if (const auto gate = As<BoardingGate>(behaviour)) gate->doorOpening_ = gate->gateOpening_ = true;
    if (const auto counter = As<CheckInCounter>(behaviour)) counter->baggageList_ = {{passenger, kSuitcase}};
    if (const auto counter = As<ArrivalCounter>(behaviour)) counter->baggageList_ = {{kSuitcase}};
    if (const auto check = As<SecurityCheck>(behaviour)) {
        passenger->Position = check->Building().GetUsagePosition(0, 0);
        check->trayList_ = {{passenger}};
    }
    if (const auto belt = As<BeltConveyor>(behaviour)) {
        // The removal comes before the loop because KeepBusy returns here in each round, and the
        // loop adds a whole set of bags for the same passenger.
        belt->RemoveBaggage(*passenger);
        // One bag for every 10 frames of the way round: 0, 10, 20 and so on below AROUND_LENGTH.
        // The code counts on AddBaggage to append, as back() must be the bag just added.
        for (int32_t frame = 0; frame < BeltConveyor::AROUND_LENGTH; frame += 10) {
            belt->AddBaggage(passenger);
            belt->baggageList_.back().frame_ = frame;
            belt->baggageList_.back().wait_ = 0;
        }
    }
}

// Fills the places from 0 with one vehicle of each kind that has FLAG_PARK, up to CAR_MAX. If
// there are fewer kinds, the remaining places are left as they were.
void Park(Parking& parking, const Ref<Human>& driver) {
    int32_t place = 0;
    for (const data::VehicleData& vehicle : data::VehicleData::data()) {
        if (place == Parking::CAR_MAX || !vehicle.Check(data::VehicleData::FLAG_PARK)) continue;
        parking.drivers_[place] = driver;
        parking.vehicles_[place++] = vehicle.id_;
    }
}

}  // namespace

// The airport is kept by reference and must outlive the showroom. The ground is prepared in a
// batch of its own, which ends with its block before the first facility is built.
Showroom::Showroom(map::GameMap& airport)
    : airport_(airport), extra_(New<Human>(RefTo(&airport), Human::TYPE_WORKER, 0)) {
    {
        const map::GameMap::Batch batch(airport);
        for (const auto [x, y] : CellsOf({0, 0, 44, 40})) {
            // The forest goes before CheckLot is asked about the same cell; a cell that is still
            // no lot then becomes grass.
            if (airport.ModelAt(x, y) == ChipModel::ID_FOREST)
                airport.Destruct(airport.GetMapchip(x, y), false);
            if (!airport.CheckLot(x, y)) airport.BuildAtOnce(ChipModel::ID_GRASS, x, y);
        }
        for (const auto [x, y] : CellsOf(kHall))
            airport.BuildAtOnce(ChipModel::ID_FLOOR, x, y);
    }
    {
        const map::GameMap::Batch batch(airport);
        // The area is the hall less one cell on each side, which leaves a free strip of floor
        // along its edge.
        Arrange(FreeStanding(true), Grown(kHall, -1));
        Arrange(FreeStanding(false), kPark);
        for (const int32_t x : {24, 26, 28, 32})
            Exhibit(airport.BuildAtOnce(ChipModel::ID_SPOT, x, 30));
        Exhibit(airport.BuildAtOnce(ChipModel::ID_HANGAR, 36, 30));
    }
    // Row 40 is the first below the cleared ground, whose rows are 0 to 39.
    Exhibit(airport.BuildParking(ChipModel::Get(ChipModel::ID_PARKING), 0, {22, 40}));
    Exhibit(*airport.BuildPier());
    // These are not built here but taken from the airport, which must already have at least one of
    // each.
    for (const int32_t id :
         {ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT, ChipModel::ID_ENTRANCE})
        exhibits_.push_back(airport.GetModelList(id).at(0));
    for (const Ref<Building>& exhibit : exhibits_)
        exhibit->CompleteWorking();
}

// In rows, each on a square in which it can turn, with a way around it.
void Showroom::Arrange(const std::vector<const ChipModel*>& models, const Rect& area) {
    // x and y are the upper left cell of the next square, and rowHeight is the largest side in the
    // row so far. In the park, squares of 4 start at x 22, 27, 32 and 37; the next would start at
    // 42 and opens a new row 5 cells further down.
    int32_t x = area.X, y = area.Y, rowHeight = 0;
    for (const ChipModel* model : models) {
        const int32_t side = SideOf(model);
        if (x + side > area.Right()) {
            x = area.X;
            y += std::exchange(rowHeight, 0) + 1;
        }
        if (y + side > area.Bottom()) throw InvalidOperationException(u"no room is left for " + model->name_);
        // BuildAtOnce gets the lower right cell of the square: a side of 3 at 3, 3 gives 5, 5.
        Exhibit(airport_.BuildAtOnce(model->id_, x + side - 1, y + side - 1));
        rowHeight = std::max(rowHeight, side);
        x += side + 1;
    }
}

void Showroom::Turn() {
    const map::GameMap::Batch batch(airport_);
    for (const Ref<Building>& exhibit : exhibits_) {
        const auto& core = *exhibit->Core();
        // The sited ones keep their direction, since it belongs to their wall, street or shore.
        if (!core.CheckRotate() || std::ranges::count(kSited, exhibit->ModelId()) > 0) continue;
        int32_t dir = exhibit->GetRotation();
        // Goes on at least one step and skips directions without a frame. With frames 0, -1, 1, -1
        // for four directions, 0 leads to 2 and 2 back to 0.
        do {
            dir = (dir + 1) % Dir::END;
        } while (core.GetRotationFrame(dir) == -1);
        airport_.Replace(exhibit->xi_, exhibit->yi_, exhibit->xi_, exhibit->yi_, core.GetRotationFrame(dir));
    }
}

void Showroom::SetWork(Building::WorkingModes mode) {
    for (int64_t done = 0; const Ref<Building>& exhibit : exhibits_) {
        exhibit->SetIsWorkingAdvance(false);
        exhibit->StartWorking(mode, 100, false);
        // Spreads the progress over the total of 100 given above: 37, 74, 11, 48, 85 and so on. As
        // 37 and 100 share no factor, a value comes back only after 100 exhibits.
        exhibit->SetWorkingTime(done = (done + 37) % 100);
    }
    airport_.RefreshWorld();
}

void Showroom::Invite(const Ref<Building>& exhibit) {
    auto& world = *ui::AppData::GetInstance().world_;
    // Takes away every Human in the world, not only the customers of the last call.
    for (const Ref<Human>& agent : world.GetObjects<Human>())
        agent->Dispose();
    // Noted before the early return below, so KeepBusy also leaves an exhibit alone that takes no
    // customers.
    visited_ = exhibit;
    exhibit->ReplaceEnd();
    exhibit->ResetObjects();
    if (!exhibit->Model().Check(ChipModel::FLAG_VISIT) && exhibit->GetNodeGroupNum() == 0) return;

    // Only there is each node group a way in; elsewhere the first leads on to the others.
    const bool isAnyGroup = exhibit->ModelId() == ChipModel::ID_RESTAURANT;
    const auto& regulars = data::Character::residents_;
    // count runs on from group to group, so that a new group does not begin with the same regulars
    // again.
    for (int32_t group = 0, count = 0; group < (isAnyGroup ? exhibit->GetNodeGroupNum() : 1); group++) {
        // The capacity itself is included: a group with a capacity of 4 gets five customers.
        for (int32_t place = 0; place <= exhibit->GetUsageCapacity(group); place++) {
            const auto customer = New<Human>(RefTo(&airport_), Human::TYPE_CUSTOMER,
                                             regulars.at(count++ % regulars.size())->id_);
            customer->customerType_ = Human::CustomerTypes::Guest;
            customer->Position = airport_.GetCellCenter({exhibit->xi_ + 1, exhibit->yi_ + 1});
            // count has already gone up by one here, so the first customer has a suitcase, the
            // second a handbag, and so on in turn.
            customer->baggage_ = count % 2 == 0 ? Human::Baggages::HandBag : Human::Baggages::SuitCase;
            customer->stamina_ = 0;
            customer->SetMoney(10'000);
            world.Add(customer);
            // KeepBusy no longer loads this belt, so the customers' own bags have to be put on it.
            if (const auto belt = As<BeltConveyor>(exhibit->GetExtension<Behaviour>()))
                belt->AddBaggage(customer);
            customer->task_().AddQueue(exhibit, group, -1);
            customer->task_().AddStay(exhibit, group, -1, 0);
        }
    }
}

// Acts on frames 0, 80, 160 and so on, and does nothing in between. A caller that starts again
// from 0 gets a fresh staging at once.
void Showroom::KeepBusy(int32_t frame) {
    constexpr int32_t kMarshallerStates = 6, kMoodOfBus = 16;
    if (frame % kRound != 0) return;
    for (int32_t dir = 0; const Ref<Building>& exhibit : exhibits_) {
        if (exhibit == visited_) continue;
        const auto behaviour = exhibit->GetExtension<Behaviour>();
        Serve(behaviour, exhibit->Model());
        PassThrough(behaviour, extra_);
        if (const auto parking = As<Parking>(behaviour)) Park(*parking, extra_);
        if (const auto labo = As<Labo>(behaviour)) {
            labo->researchType_ = LaboTypes::Analyze;
            labo->researchObject_ = Array<int32_t>::Of({0, 500});
        }
        if (const auto spot = As<Spot>(behaviour)) {
            exhibit->mood_ = kMoodOfBus;
            // dir counts spots only. It goes up before the state is worked out, so in round 0 the
            // first spot has direction 0 and state 1, the second direction 1 and state 2; each
            // round moves them one state on, and after 5 comes 0.
            spot->marshallerDir_ = dir++;
            spot->ChangeMarshallerState(
                static_cast<Spot::MarshallerStates>((frame / kRound + dir) % kMarshallerStates));
        }
        // Asked first, as otherwise another tip would be added in each round.
        if (exhibit->ModelId() == ChipModel::ID_GIFT_SHOP && !exhibit->CheckTip())
            exhibit->AddTip(data::ItemData::Get(data::ItemData::ID_SEED_QUALITY));
    }
    airport_.RefreshWorld();
}

void Showroom::PlayEffects(const Point& around) const {
    using Add = void (*)(int32_t x, int32_t y, int32_t h);
    // Lambdas without captures turn into plain function pointers, so effects that need more values
    // can share one table with those that take just a place.
    constexpr Add kEffects[]{
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddSurplus(x, y, h, 1200, 0); },
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddSurplus(x, y, h, 4800, 1); },
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddLandingFee(x, y, h, 3000, 0); },
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddLandingFee(x, y, h, 9500, 1); },
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddCost(x, y, h, 760); },
        [](int32_t x, int32_t y, int32_t h) { MyEffect::AddPoint(x, y, h, 12, 0); },
        [](int32_t x, int32_t y, int32_t h) {
            MyEffect::AddCasket(x, y, h, data::ItemData::ID_SEED_QUALITY);
        },
        MyEffect::AddFirstClass,
        MyEffect::AddCheckIn,
        MyEffect::AddKirakira,
        MyEffect::AddDestruct,
        MyEffect::AddDebuff,
        MyEffect::AddSpark,
        MyEffect::AddFinish,
        MyEffect::AddSmoke,
        MyEffect::AddSmoke2,
    };
    for (int32_t i = 0; const Add add : kEffects) {
        // Sixteen effects make a grid of four by four about the point, with x offsets of -84, -28,
        // 28 and 84 and y offsets of -60, -16, 28 and 72. Effect 5 is in column 1 of row 1, at
        // -28, -16.
        add(around.X - 84 + i % 4 * 56, around.Y - 60 + i / 4 * 44, 0);
        i++;
    }
    MyEffect::AddFireworks(120);
}

}  // namespace tarnwick::demo
