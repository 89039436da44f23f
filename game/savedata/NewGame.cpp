// The first morning of an airport. The records begin as in the tables. This adds what the player has chosen,
// the two maps, and what is inherited from earlier games.
#include "base/java/lang/JSystem.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/world/Camera.h"
#include "game/S.h"
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/reports/DayReport.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/SaveManager.h"
#include "game/savedata/TakeData.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::savedata {

using namespace data;
using map::Building;
using map::GameMap;
using ui::AppData;

namespace {

void StoreChoices(const SaveManager::Arguments& choices) {
    // Checked before anything is stored, so a list that is too short leaves S untouched.
    if (choices.size() < SaveManager::kChoices)
        throw ArgumentException(u"a new game needs the player's choices");
    const auto text = [&](size_t index) {
        // A choice that was left open becomes a null String. City and airport pass it on, but the
        // airline code is turned into an empty text below.
        return choices[index].IsNone() ? String() : choices[index].As<String>();
    };
    S::SetStrCityName(text(SaveManager::kCityName));
    S::SetStrName(text(SaveManager::kAirportName));
    S::SetStrCode(text(SaveManager::kAirlineCode).IsNull() ? String(u"") : text(SaveManager::kAirlineCode));
    S::SetOwner(choices[SaveManager::kOwner].As<int32_t>());
}

void SignFirstAirline(AppData& app) {
    for (const AirlineData* airline : AirlineData::data().With(AirlineData::FLAG_INIT_SET)) {
        // If several airlines had the flag, the last one would keep slot 0, but the residents of
        // all their cities would be found.
        app.landingSlot_[0] = airline->id_;
        for (Character* resident : CityData::Get(airline->city_).residents_)
            if (resident->Check(Character::FLAG_CITY_FIND)) resident->ChangeState(Character::STATE_FINDED);
    }
    // Each slot gets its colour now, even while it has no airline. MAINCOLORS must have at least
    // LANDINGSLOT_MAX entries.
    std::copy_n(AirplaneData::MAINCOLORS.begin(), AppData::LANDINGSLOT_MAX, app.landingSlotColor_.begin());
}

// ---- The facilities that come with the airport

void NumberFacilities(const GameMap& map) {
    for (ChipModel& model : ChipModel::data()) {
        const GameMap::List placed = map.GetModelList(model.id_);
        // Numbers run on from the placed facilities to the stock, separately for each model. Two
        // placed and one in stock get 1, 2 and 3, and the model keeps 4 as the next.
        int32_t number = 1;
        for (const Ref<Building>& facility : placed)
            facility->number_ = number++;
        for (ChipModel::Stock& stock : model.Stocks())
            stock.Number = number++;
        model.SetNumber(number);
        // Pieces in stock alone don't make a model found or acquired; one must stand on the map.
        if (placed.empty()) continue;
        model.ChangeState(ChipModel::STATE_FINDED);
        model.acquired_ = true;
    }
}

// The first loop resets every model and the second counts what stands on the map, so they can't be
// merged. Models without FLAG_BUILDING count as built from the start, the others only if the map
// has one.
void CountAsBuilt(const GameMap& map) {
    for (ChipModel& model : ChipModel::data()) {
        model.builded_ = !model.Check(ChipModel::FLAG_BUILDING);
        model.initialBuildNum_ = 0;
    }
    for (const Ref<Building>& facility : map.GetBuildings()) {
        ChipModel& model = facility->Model();
        facility->initialBuild_ = model.builded_ = true;
        model.initialBuildNum_++;
        if (!model.HasGoods()) continue;
        // The sum starts again for each facility. Goods with the qualities 3, 4 and 5 give 12.
        model.bestGoodsQuality_ = 0;
        for (const Ints& goods : facility->goodsInfo_)
            model.bestGoodsQuality_ += goods[Building::GINFO_QUALITY];
    }
}

// ---- What the player knows

void MeetFirstCharacters() {
    for (Character* chara : Character::data().With(Character::FLAG_INIT_FIND)) {
        chara->ChangeState(Character::STATE_FINDED);
        chara->firstComing_ = true;
    }
}

// The earlier a subject is found, the less it costs. So subjects that bring goods are found first.
void FindFirstResearch() {
    // A copy, so that sorting doesn't change the order of researchItems_ itself. The partition is
    // stable: if only B and D of A, B, C, D bring goods, the order becomes B, D, A, C.
    std::vector<ItemData*> subjects = ItemData::researchItems_;
    std::ranges::stable_partition(subjects, [](const ItemData* subject) {
        return ArgumentOf(subject->execsScript_, formula::CustomFormula::GOODS) != -1;
    });
    for (ItemData* subject : subjects) {
        if (!subject->Check(ItemData::FLAG_INIT_FIND)) continue;
        subject->Find();
        // Cleared after Find, so the subject ends up unmarked whatever Find does with the flag.
        subject->new_ = false;
    }
}

// What is there from the start isn't marked as new, and the doors of the hall can't be built yet.
void TakeAsKnown() {
    // Drops the messages that the steps before may have caused. So this function has to run after
    // everything that finds or hands on records.
    velto::framework::component::VfPopupMessageComponent::Clear();
    for (ChipModel& model : ChipModel::data()) {
        model.new_ = false;
        const bool isPlain =
            model.buildCategory_ == BuildCategoryData::ID_AIRPORT || model.Check(ChipModel::FLAG_GARDEN);
        if (isPlain && IsFound(model)) model.builded_ = true;
    }
    for (Character& chara : Character::data())
        chara.new_ = false;
    // NumberFacilities has marked each model on the map as found, so the doors can be taken back
    // only after it.
    for (const int32_t id :
         {ChipModel::ID_ENTRANCE, ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT})
        ChipModel::Get(id).ChangeState(ChipModel::STATE_UNFINDED);
}

void LookAtTerminal(AppData& app) {
    const GameMap::List exits = app.map_().GetModelList(ChipModel::ID_BOARDING_EXIT);
    // The map must have at least one boarding exit. With its centre at 300, 200, the camera looks
    // at 280, 260.
    const auto door = map::At(exits, 0)->GetCenter();
    app.world_->Camera().SetCenter(door.X - 20, door.Y + 60);
}

void OpenBooks(AppData& app) {
    app.NextHotelLog();
    app.dayReports_.push_back(game::DayReport::OfToday());
    AppData::RaiseMoneyHighScore();
}

void PlanFlights(AppData& app) {
    for (int32_t index = 0; index < game::FlightSchedule::GetPlanMax(); index++)
        app.flightSchedule_->plans_.push_back(New<game::FlightSchedule::Plan>(index));
    app.MakeTimeTable();
    app.MakeReservers();
}

}  // namespace

// The order matters. BeginGame empties the AppData, so the airline, the maps and the plans come
// after it. The facilities can be numbered and counted only when the map is loaded. TakeAsKnown
// follows HandOn, so that inherited things aren't marked as new either.
void SaveManager::OnNewGame(const Arguments& choices) {
    AppData& app = AppData::GetInstance();
    StoreChoices(choices);
    S::SetGametime(AppData::GetGameTime(1, 4, ui::HotelTime::OPEN_HOUR));
    S::SetClearLaps(S::System::ClearCount());
    BeginSession();

    app.BeginGame();
    SignFirstAirline(app);
    app.world_->Add(New<GameMap>())->Load(u"map", u"map00.mab");
    app.LoadChart();
    NumberFacilities(app.map_());
    CountAsBuilt(app.map_());
    MeetFirstCharacters();
    FindFirstResearch();
    app.take_->HandOn();
    TakeAsKnown();

    LookAtTerminal(app);
    PlanFlights(app);
    OpenBooks(app);
    S::SetRandomSeed(java::lang::JSystem::CurrentTimeMillis());
    // Seeded from the value stored in S, not from a second look at the clock, so the generator and
    // the record have the same seed.
    velto::framework::util::VfUtil::SetRandomSeed(S::RandomSeed());
}

}  // namespace tarnwick::savedata
