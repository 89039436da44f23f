/*
 * Turns the rows of a record class's .def file into its description, and registers the classes
 * with their enumerations. The constructor walks the rows once, and each row may add a field to
 * the TypeInfo, a link, and names to the format. Format() and Links() then hand out copies of what
 * was gathered. RegisterRecords reads Records.def with macros of its own, of which only those for
 * records and enumerations produce code.
 */
#include "game/data/RecordType.h"

#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/people/InterestData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/EventMessageData.h"
#include "game/data/story/FairData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/ManualData.h"
#include "game/data/story/NewsData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/data/story/TalkData.h"

namespace tarnwick::data {

RecordType::RecordType(TypeInfo classType, String file, int32_t slot, std::span<const Row> rows)
    : type(std::move(classType)),
      format(std::move(file), velto::framework::data::DataLoad::FieldOrder, slot, {}) {
    // The format starts without fields and gets them in the order of the rows.
    for (const Row& row : rows) {
        if (row.type) type.Fields.push_back({String(row.field), row.type, row.address});
        if (row.link.Clear) links.push_back(row.link);
        if (row.saved.empty()) continue;
        // Only the names count here: the parser splits the list at its commas, and its numbers are
        // dropped.
        for (const auto& [name, number] : ParseEnumerators(row.saved))
            format.Fields.emplace_back(String::FromUtf8(name));
    }
}

RecordType::RecordType(RecordType&&) noexcept = default;
RecordType::~RecordType() = default;
DataFormat RecordType::Format() const {
    return format;
}
std::vector<RecordClass::Link> RecordType::Links() const {
    return links;
}

void RegisterRecords() {
// The brace stays open until END_RECORD, so that Self still means this class in the ENUM lines
// between.
#define RECORD(Name, ...)  \
    {                      \
        using Self = Name; \
        Types::Register({&Self::Type()});
#define NAMED
#define FLAGS(...)
#define CONSTANTS(...)
#define IDS(...)
#define ENUM(Name, ...) Types::Register({&TypeOf<Self::Name>()});
#define COLUMN(...)
#define STATE(...)
#define LINK(...)
#define SAVED(...)
#define END_RECORD }
#include "game/data/Records.def"
#include "game/data/Undefine.inc"
}

}  // namespace tarnwick::data

namespace tarnwick {

// RecordType.h declares these as extern, so its users link against the code made here. An array
// type added there needs a line here too.
template const TypeInfo& TypeOf<data::Ints>();
template const TypeInfo& TypeOf<data::Ints2>();
template const TypeInfo& TypeOf<data::Ints3>();
template const TypeInfo& TypeOf<data::Bools>();
template const TypeInfo& TypeOf<data::Texts>();

}  // namespace tarnwick
