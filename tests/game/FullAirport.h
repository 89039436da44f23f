// Turns a new game into one that has been played for years, with something in every block of its save. For
// tests and benchmarks.
#pragma once

#include "framework/map/CellArea.h"
#include "game/S.h"
#include "game/component/PopupMessage.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/events/Fair.h"
#include "game/game/events/Visitor.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/flights/Reserver.h"
#include "game/game/reports/DayReport.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick {

// Fills the current game in four steps that build on each other: Build places the facilities,
// OpenRoutes puts planes into the hangars and makes the timetables, FillLists adds entries to
// further lists, and Populate sends customers, who need both facilities and departures. A game
// must have been started before, since the map is taken from AppData on construction. An instance
// lives for one Grow() only; loading a game replaces the maps, and its reference would still mean
// the former one.
class FullAirport {
    using ChipModel = data::ChipModel;
    using Human = game::Human;
    using Ints = Array<int32_t>;

public:
    static constexpr map::Rect kHall{2, 2, 18, 34}, kPark{22, 2, 20, 18};

    // With each kind of facility at least once, and as many as there is room for if `isPacked`.
    static void Grow(int32_t customers, bool isPacked) {
        FullAirport airport;
        airport.Build(isPacked);
        airport.OpenRoutes();
        airport.FillLists();
        airport.Populate(customers);
    }

private:
    void Build(bool isPacked) {
        using velto::framework::map::CellsOf;
        {
            // The scope ends this batch before the furnishing opens its own. Grass goes first,
            // onto cells for which CheckLot() is false; the hall's floor is laid after it.
            const map::GameMap::Batch batch(map_);
            for (const auto [x, y] : CellsOf({0, 0, 44, 40}))
                if (!map_.CheckLot(x, y)) map_.BuildAtOnce(ChipModel::ID_GRASS, x, y);
            for (const auto [x, y] : CellsOf(kHall))
                map_.BuildAtOnce(ChipModel::ID_FLOOR, x, y);
        }
        {
            const map::GameMap::Batch batch(map_);
            Furnish(kHall, isPacked, [](const ChipModel& model) { return model.CheckInVisit(); });
            Furnish(kPark, isPacked, [](const ChipModel& model) {
                return model.Check(ChipModel::FLAG_GARDEN) && !model.Check(ChipModel::FLAG_INDOOR);
            });
            for (const int32_t x : {24, 26, 28, 32})
                map_.BuildAtOnce(ChipModel::ID_SPOT, x, 30);
            // OpenRoutes gives each vacant hangar a plane and then uses the plan's first one, so
            // at least one hangar has to be vacant.
            for (const int32_t x : {34, 36})
                map_.BuildAtOnce(ChipModel::ID_HANGAR, x, 30);
            map_.BuildAtOnce(ChipModel::ID_LABO, 24, 38);
        }
        map_.BuildParking(ChipModel::Get(ChipModel::ID_PARKING), 0, {22, 40});
        map_.BuildPier();
    }

    // In rows with a gangway between them.
    void Furnish(const map::Rect& area, bool isPacked, bool (*belongs)(const ChipModel&)) {
        auto models = ChipModel::data().Where(
            [&](const ChipModel& model) { return model.Check(ChipModel::FLAG_BUILDING) && belongs(model); });
        // Tallest first, so that neighbours in a row have similar heights and little room is
        // wasted.
        std::ranges::stable_sort(models, std::greater(), &ChipModel::sizeHeight_);
        int32_t x = area.X + 1, y = area.Y + 1, rowHeight = 0;
        // When packed, the models are taken round and round until the return below ends it. At
        // least one has to match, since i is taken modulo their number.
        for (size_t i = 0; isPacked || i < models.size(); i++) {
            const ChipModel& model = *models[i % models.size()];
            // In the hall, rows begin at x = 3 and leave column 19 free. After a row of height 2
            // at y = 3 the next starts at 3 + 2 + 1 = 6, with row 5 as the gangway. The exchange
            // resets the height for the new row.
            if (x + model.sizeWidth_ >= area.Right()) x = area.X + 1, y += std::exchange(rowHeight, 0) + 1;
            if (y + model.sizeHeight_ >= area.Bottom()) return;
            // The cell passed is the lower right one: a 2 by 2 model with its corner at (3, 3) is
            // built at (4, 4).
            map_.BuildAtOnce(model.id_, x + model.sizeWidth_ - 1, y + model.sizeHeight_ - 1);
            // The maximum matters once the models start over, when a tall one may join a row begun
            // by low ones.
            rowHeight = std::max(rowHeight, model.sizeHeight_);
            x += model.sizeWidth_;
        }
    }

    void OpenRoutes() {
        for (data::CityData& city : data::CityData::data()) {
            city.ChangeState(city.STATE_FINDED);
            city.friendship_ = city.friendshipMax_ / 2;
        }
        for (data::Character* customer : data::Character::customers_)
            customer->ChangeState(customer->STATE_FINDED);
        app_.landingSlot_[1] = data::AirlineData::companies_.at(1)->id_;
        game::FlightSchedule::Plan& plan = *app_.flightSchedule_->plans_[0];
        plan.toCity_ = data::CityData::ID_NEIGHBOUR;
        for (const Ref<map::Building>& hangar : app_.GetVacantHangars()) {
            plan.planes_.push_back(app_.RegistAirplane(data::AirplaneData::Get(0), data::AirlineData::My()));
            plan.planes_.back()->hangar_ = hangar;
        }
        // Setting the clock runs no rules, so their work is called by hand: timetables for months
        // 5 and 6 here, then popularity, reservers and a plane on the map at 7 o'clock.
        for (const int32_t month : {5, 6}) {
            S::SetGametime(app_.GetGameTime(1, month, 0));
            app_.MakeTimeTable();
        }
        S::SetGametime(app_.GetGameTime(1, 6, 7));
        app_.UpdatePopularity();
        app_.MakeReservers();
        app_.AddMapPlane(*app_.arriveTimeTable_.at(0));

        const Ref<game::Airplane> abroad = plan.planes_.at(0);
        abroad->city_ = plan.toCity_;
        abroad->crews_ = {data::Character::initCustomers_.at(0)->id_};
        app_.MakeTour(abroad);
    }

    void FillLists() {
        data::PartsData& kind = data::PartsData::Get(data::PartsData::ID_CASHLESS);
        const auto parts = New<game::Parts>(kind, 2);
        game::Store::GetInstance().Add(*parts);
        app_.specialSales_.push_back(ui::DataPack::Make(parts, 1, Ints::Of({50'000})));
        app_.analyzeItems_.push_back(Ints::Of({data::ItemData::ID_SEED_QUALITY, 30}));
        app_.upgradeParts_.push_back(Ints::Of({kind.id_, 2, 40}));
        // Uses the entry pushed just above, so it has to come after it.
        app_.SetLaboResearch(map::building::LaboTypes::Parts, app_.upgradeParts_.back());

        app_.fair_ = New<game::Fair>();
        app_.fair_->fairId_ = 0;
        app_.visitors_.push_back(New<game::Visitor>());
        app_.bulletinBoard_->SetMessage(u"Boarding");
        app_.touchGuide_()->Add(0, Ints::Of({1}));
        app_.AddMoney(1200, app_.REPORT_TICKET);
        app_.AddLodgingLog(0, app_.LOGTYPE_CHECKIN, 0);
        app_.ExecEvent(data::EventData::ID_NEWGAME, nullptr, nullptr, 100);
        app_.popup_->Add(data::EventData::Get(data::EventData::ID_FIRST_AIRPLANE).execsScript_);
    }

    void Populate(int32_t customers) {
        const auto facilities = map_.GetBuildings(ChipModel::FLAG_VISIT);
        for (int32_t i = 0; i < customers; i++) {
            const Ref<map::Building> facility = ui::Any(facilities);
            const auto human =
                New<Human>(RefTo(&map_), Human::TYPE_CUSTOMER, ui::Any(data::Character::initCustomers_)->id_);
            // This gives eight cells: customer 4 stands at (31, 34), and customer 8 shares (27,
            // 34) with customer 0.
            human->Position = map_.GetCellCenter(27 + i % 8, 34 + i % 4);
            human->plan_ = ui::Any(app_.depatureTimeTable_);
            human->visit_ = facility;
            app_.world_->Add(human);
            // Needs plan_, set above. The booking then points to the human, as the human points to
            // the plan.
            ui::flights::Book(*human->plan_, human->Character()).human_ = human;
            human->task_().AddStroll(28, 35, 10);
            human->task_().AddPayCharge(facility, 5);
            human->task_().AddReturnExit();
            // The same visit is noted on both sides, with the same numbers.
            human->AddActionRecord(*facility, 100, 3);
            facility->AddVisitorRecord(*human, 100, 3);
        }
        app_.BuyAirplane(0);
    }

    // Has to stay before map_, which is initialised from it.
    ui::AppData& app_ = ui::AppData::GetInstance();
    map::GameMap& map_ = app_.map_();
};

}  // namespace tarnwick
