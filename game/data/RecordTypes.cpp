// Makes each record class's TypeInfo, format and links from Records.def.
#include "framework/map/data/ChipRotation.h"
#include "framework/script/ScriptData.h"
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
#include "game/savedata/SaveData.h"

namespace tarnwick::data {

namespace {

using velto::framework::data::BaseData;
using velto::framework::data::DataLoad;

// Inherits the names of the save blocks, so that a RECORD line can give its slot as a bare word,
// whether it is one of those or NO_SLOT.
struct Slots : savedata::SaveData {
    static constexpr int32_t NO_SLOT = DataFormat::kNoBin;
};

// Filled by the statements that the macros below make from a class's .def lines, and constant once
// DescriptionOf holds it.
struct Description {
    Description(TypeInfo classType, String file, int32_t slot)
        : type(std::move(classType)), format(std::move(file), DataLoad::FieldOrder, slot, {}) {}

    // Appends, so several SAVED lines of one class add up in their order. The parser serves only
    // to split the names at the commas.
    void Save(std::string_view fields) {
        for (const auto& field : ParseEnumerators(fields))
            format.Fields.emplace_back(String::FromUtf8(field.first));
    }

    TypeInfo type;
    DataFormat format;
    std::vector<RecordClass::Link> links;
    // Kept as functions, so that describing a class doesn't yet build its enumerations. Register
    // calls them.
    std::vector<const TypeInfo& (*)()> enumerations;
};

template <class T>
Description Describe();

template <class T>
const Description& DescriptionOf() {
    // Built at the first call and kept to the end of the program, so the reference that Type()
    // returns stays valid. Describe<T> must not call T::Type() itself: it would enter this
    // initialisation again before it is done.
    static const Description description = Describe<T>();
    return description;
}

// Opens a function that END_RECORD closes, and the lines between become its statements. A class
// Name gets the type name "data.Name". The empty u"" before a narrow literal makes the joined
// literal UTF-16.
#define RECORD(Name, word, file, slot, ids) \
    template <>                             \
    Description Describe<Name>() {          \
        using Self = Name;                  \
        Description self(TypeInfo::Class<Self>(u"data." #Name, &BaseData::Type()), u"" file, Slots::slot);
#define NAMED
#define FLAGS(...)
#define CONSTANTS(...)
#define IDS(...)
#define ENUM(Name, ...) self.enumerations.push_back(TypeOf<Self::Name>);
// The result of Field is dropped, so what it adds has to end up in self.type itself. std::move
// moves nothing here; it only lets Field be called as on a temporary.
#define STATE(Kind, name, ...) std::move(self.type).Field<&Self::name>(u"" #name);
#define COLUMN STATE
#define LINK(Kind, name) self.links.push_back(RecordClass::LinkOf<Self, &Self::name>());
// Makes one string of all the arguments, commas included, which Save takes apart again.
#define SAVED(...) self.Save(#__VA_ARGS__);
#define END_RECORD \
    return self;   \
    }
#include "game/data/Records.def"
#include "game/data/Undefine.inc"

template <class T>
void Register() {
    Types::Register({&T::Type()});
    for (const auto enumeration : DescriptionOf<T>().enumerations)
        Types::Register({&enumeration()});
}

}  // namespace

#define NAMED
// For the passes below, all but RECORD expand to nothing, so each record leaves just the code of
// its RECORD line.
#define FLAGS(...)
#define CONSTANTS(...)
#define IDS(...)
#define ENUM(...)
#define COLUMN(...)
#define STATE(...)
#define LINK(...)
#define SAVED(...)
#define END_RECORD

// Type() gives the one shared TypeInfo, while the format and the links are copied for each caller.
#define RECORD(Name, ...)                          \
    const TypeInfo& Name::Type() {                 \
        return DescriptionOf<Name>().type;         \
    }                                              \
    DataFormat Name::GetFormat() const {           \
        return DescriptionOf<Name>().format;       \
    }                                              \
    std::vector<RecordClass::Link> Name::Links() { \
        return DescriptionOf<Name>().links;        \
    }
#include "game/data/Records.def"
#undef RECORD

void RegisterRecords() {
// The other macros are still empty from the pass above; only RECORD gets a new meaning.
#define RECORD(Name, ...) Register<Name>();
#include "game/data/Records.def"
#include "game/data/Undefine.inc"
}

}  // namespace tarnwick::data
