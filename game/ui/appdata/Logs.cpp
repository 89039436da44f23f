// The guest book, and the ledgers of the last days.
#include <algorithm>

#include "game/game/reports/HotelRecord.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

// The newest day stands at the top, and a mark closes each day. Today's entries are added at their end, above
// the newest mark.
void AppData::AddLodgingLog(int32_t charaId, int32_t type, int32_t arg) {
    const auto isMark = [](const auto& entry) { return entry[LOG_TYPE] == LOGTYPE_MONTH; };
    const auto place =
        type == LOGTYPE_MONTH ? lodgingLog_.begin() : std::ranges::find_if(lodgingLog_, isMark);
    lodgingLog_.insert(place, {GetGameCalendar().MinuteOfDay(), charaId, type, arg});
    if (lodgingLog_.size() >= LOGMAX) lodgingLog_.pop_back();
}

void AppData::NextHotelLog() {
    constexpr int32_t kClosingHour = 21;  // from this hour on, the ledger of the next day is kept
    constexpr size_t kLedgers = 12;
    main::GameCalender day = GetGameCalendar();
    if (day.Hour() >= kClosingHour) day.SetMonth(day.Month() + 1);
    if (!hotelLog_.empty() && hotelLog_.back()->Year == day.Year() && hotelLog_.back()->Month == day.Month())
        return;
    hotelLog_.push_back(New<game::HotelRecord>(day.Year(), day.Month(), 1));
    if (hotelLog_.size() > kLedgers) hotelLog_.erase(hotelLog_.begin());
}

}  // namespace tarnwick::ui
