// What scripts give to the player, or make available to him.
#include <algorithm>

#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/formula/Call.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/DataPack.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::formula {

using namespace data;
using form::Macro;
using ui::AppData;
using ui::DataPack;

namespace {

// The giver is the character that the script names, else the last speaker, else the one whom the run is
// about, else the secretary.
int32_t GiverOf(const Call& call) {
    // Both fields use -1 for nobody, and a call without a run gives -1 as well. Only when neither
    // field names a character does the choice fall to the secretary.
    int32_t usual = call.args ? call.args->LastCharacter : -1;
    if (usual == -1 && call.args) usual = call.args->Character;
    return call.Or(2, usual == -1 ? Character::ID_TAVISA : usual);
}

// The first argument packs two things: divided by kIdsPerTable it gives the table, and the
// remainder is the id in it. So kIdsPerTable + 5 is record 5 of ChipModel. A number from a table
// beyond 2 gives null.
Ref<DataPack> GiftOf(const Call& call) {
    const int32_t id = call[0] % data::kIdsPerTable;
    switch (call[0] / data::kIdsPerTable) {
        case 0:
            return DataPack::Make(ItemData::Get(id), call.Count());
        case 1:
            return DataPack::Make(ChipModel::Get(id), call.Count());
        case 2:
            return DataPack::Make(PartsData::Get(id), call.Count());
        default:
            return nullptr;
    }
}

void PutOnSale(ItemData& item, int32_t count, bool announce) {
    // Research is never put on sale. It is found instead, once, and the early return means that
    // `count` and `announce` have no effect on it.
    if (item.category_ == CategoryData::ID_RESEARCH) {
        if (item.state_ == ItemData::STATE_UNFINDED) item.Find();
        return;
    }
    item.AddSale(count, true);
    if (announce) Screens().TellOnSale(item);
}

void PutOnSale(AirplaneData& model) {
    model.sale_ = model.saleNew_ = true;
    Tell(Character::ID_PUMPKIN,
         Macro::LT(u"『<co=60,100,200><0></co>』取り扱い開始!!", model.GetModelAndName()));
}

}  // namespace

// If a window is shown, the window makes the model available.
void GrantFacility(const Call& call) {
    // Numbers from kIdsPerTable upwards mean an area and not a model: kIdsPerTable + 3 is area 3.
    if (call[0] >= data::kIdsPerTable)
        return Screens().TellNewFacility(ChipArea::Get(call[0] - data::kIdsPerTable));
    ChipModel& model = ChipModel::Get(call[0]);
    if (CustomFormula::popup) return Screens().TellNewFacility(model, call.Count());
    // Only a model that is still unfound changes its state, so a repeated grant can't put one back
    // that has got further.
    if (model.state_ == ChipModel::STATE_UNFINDED) model.ChangeState(ChipModel::STATE_FINDED);
}

void GrantItem(const Call& call) {
    if (call[0] >= data::kIdsPerTable) return HandOver(ChipModel::Get(call[0] % data::kIdsPerTable));
    ItemData& item = ItemData::Get(call[0]);
    // An item of this category stands for a facility. The id of the model is the BUILD argument in
    // the item's script, and the stock goes to that model while the item's own stock stays as it
    // is. The message below still uses the item's name.
    if (item.category_ == CategoryData::ID_BUILD) {
        AddToStock(ChipModel::Get(ArgumentOf(item.execsScript_, CustomFormula::BUILD)), call.Count());
    } else {
        item.AddStock(call.Count());
    }
    // The third argument counts as 1 if it is missing, so a script has to pass another number to
    // keep the grant quiet. The tab in the text separates the values for <0> and <1>.
    if (CustomFormula::popup && call.Or(2, 1) == 1)
        Tell(Character::ID_TAVISA,
             Macro::LT(u"『<co=000080><0></co>』を<1>個入手", item.name_ + u"\t" + String::Of(call.Count())));
}

void GrantParts(const Call& call) {
    PartsData& kind = PartsData::Get(call[0]);
    const auto parts = New<game::Parts>(kind, 1);
    game::Store::GetInstance().Add(*parts);
    // This must be asked before the state changes, or the kind would already count as found and
    // its window would never appear. The part itself is added to the store each time.
    if (!IsFound(kind)) Screens().TellNewParts(parts);
    kind.ChangeState(PartsData::STATE_FINDED);
}

void GrantAircraft(const Call& call) {
    AirplaneData& model = AirplaneData::Get(call[0]);
    model.ChangeState(AirplaneData::STATE_FINDED);
    // The state is set before the event starts, so whatever the event does already meets the model
    // as found.
    AppData::ExecEvent(model.Check(AirplaneData::FLAG_COLOR) ? EventData::ID_RESEARCH_PLANE_FIN_COLOR
                                                             : EventData::ID_RESEARCH_PLANE_FIN,
                       model.GetModelAndName(), Ints::Of({model.id_}));
}

void GrantCity(const Call& call) {
    CityData& city = CityData::Get(call[0]);
    city.ChangeState(CityData::STATE_FINDED);
    if (call.Or(1, 1) != 0) AppData::ExecEvent(EventData::ID_NEW_CITY, city.name_);
    // Checked after the state has changed, so that the city granted just now counts towards the
    // trophy.
    if (AppData::CheckAllOpendCity()) Award(AppData::TROPHY_WORLD);
}

void GrantAirline(const Call& call) {
    AirlineData& airline = AirlineData::Get(call[0]);
    airline.ChangeState(AirlineData::STATE_FINDED);
    // The result is a view of the game's own slots, so writing through `free` fills the real one.
    // -1 marks a free slot: with 4, -1, -1 the airline 7 gives 4, 7, -1. If none is free, the
    // airline is found all the same but gets no slot.
    const auto slots = Game().OpenSlots();
    if (const auto free = std::ranges::find(slots, -1); free != slots.end()) {
        *free = airline.id_;
        airline.new_ = false;
    } else {
        AppData::TryExecEvent(EventData::ID_LANDINGSLOT_FULL, airline.name_);
    }
    Screens().TellNewAirline(airline);
}

void PutOnSale(const Call& call) {
    // Table 2 means aircraft here, but parts in GiftOf, so numbers can't be carried over from one
    // command to the other. Other tables do nothing, and only items heed the third argument.
    const int32_t table = call[0] / data::kIdsPerTable, id = call[0] % data::kIdsPerTable;
    if (table == 0) PutOnSale(ItemData::Get(id), call.Count(), call.Or(2, 0) == 1);
    if (table == 1) ChipModel::Get(id).AddSale(call.Count(), true);
    if (table == 2) PutOnSale(AirplaneData::Get(id));
}

void GiveGift(const Call& call) {
    int32_t giver = GiverOf(call);
    TourData* tour = nullptr;
    // From kFirstSpeaker upwards the number means a tour: the remainder is its id, and its first
    // member hands over the gift. A giver of -1 is passed on as null.
    if (giver >= TourData::kFirstSpeaker) {
        tour = &TourData::Get(giver % TourData::kFirstSpeaker);
        giver = tour->members_[0][TourData::kMember];
    }
    Screens().TellGift(GiftOf(call), giver == -1 ? nullptr : &Character::Get(giver), tour);
}

// The effect can be seen at once: a flight arrives with the first two customers.
void Advertise(const Call& call) {
    constexpr int64_t kFlightIn = 30 * AppData::FRAME_TIME + 7'200'000;
    S::SetPublictyValue(call[0]);
    S::SetPublictyDays(0);
    if (const auto flight = Game().AddFlightPlan(nullptr, ui::HotelTime::Time() + kFlightIn))
        for (const int32_t place : {0, 1})
            flight->AddCrewPassenger(Character::initCustomers_.at(place)->id_);
    AppData::TryExecEvent(EventData::ID_FIND_EMPLOYEE);
}

}  // namespace tarnwick::formula
