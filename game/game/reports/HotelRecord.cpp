/*
 * Books amounts into the ledger of a period by kind and lists its fields for the save, where the
 * order of the calls is the format.
 */
#include "game/game/reports/HotelRecord.h"

#include "game/game/Fields.h"

namespace tarnwick::game {

using namespace saved;

void HotelRecord::Add(Types type, int64_t value, bool isSales) {
    sheet_.at(static_cast<size_t>(type)).income += std::abs(value);
    if (isSales) Sales += std::abs(value);
}

void HotelRecord::Sub(Types type, int64_t value, bool isUpkeep) {
    sheet_.at(static_cast<size_t>(type)).expense += std::abs(value);
    if (isUpkeep) Upkeep += std::abs(value);
}

void HotelRecord::Describe(Fields& fields) {
    fields(Year, Month, Week);
    // The rows are written without their kind, so the order of Types must stay.
    for (Row& row : sheet_)
        fields(row.income, row.expense);
    fields(Sales, Upkeep, Guest, Stay);
}

}  // namespace tarnwick::game
