/*
 * Sets up a booking for a quest's guest and describes bookings for the save record, where the
 * flight is stored as an index into the departures.
 */
#include "game/game/flights/Reserver.h"

#include "game/data/flights/VehicleData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Fields.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using namespace saved;
using ui::AppData;

Reserver::Reserver(const data::QuestData& quest) : Reserver(quest.Guest().id_) {
    questId_ = quest.id_;
}

void Reserver::Describe(Fields& fields) {
    fields(charas_);
    if (fields.AreRead() && !charas_.IsNull())
        for (int32_t& chara : charas_)
            chara = DataOf<data::Character>(chara)->id_;
    fields(wait_, time_, skipTime_);
    fields.QuestOrNone(questId_);
    fields(event_, boom_, enter_, exit_, gate_, apeearGate_);
    // The flight is looked up only after loading, when the timetable is there. The lambda copies
    // place, so it must come after the index is read.
    FlightPlace place{kDepartures, IndexIn(AppData::GetInstance().depatureTimeTable_, plan_)};
    fields(place.index);
    fields.WhenLoaded([this, place] { plan_ = place.Find(); });
    fields(guest_, stay_, thief_);
    fields.IdOrNone<data::VehicleData>(vehicleId_);
}

}  // namespace tarnwick::game
