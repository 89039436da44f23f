#include "game/game/reports/HotelRecord.h"

#include "game/game/Saved.h"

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

void HotelRecord::Serialize(OutputStream& stream) const {
    WriteInts(stream, {Year, Month, Week});
    for (const Row& row : sheet_)
        WriteLongs(stream, {row.income, row.expense});
    WriteLongs(stream, {Sales, Upkeep});
    WriteInts(stream, {Guest, Stay});
}

void HotelRecord::Deserialize(InputStream& stream) {
    ReadInts(stream, {&Year, &Month, &Week});
    for (Row& row : sheet_)
        ReadLongs(stream, {&row.income, &row.expense});
    ReadLongs(stream, {&Sales, &Upkeep});
    ReadInts(stream, {&Guest, &Stay});
}

}  // namespace tarnwick::game
