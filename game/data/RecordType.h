// What describes a record class: its TypeInfo, its form in tables and saves, and its links. They follow from
// the class's fields, by RecordType.inc, in the Types.cpp of its folder.
#pragma once

#include "game/data/Records.h"
#include "game/savedata/SaveData.h"

namespace tarnwick::data {

using velto::framework::data::BaseData;

// Where a save keeps the records: the names of its blocks, and one for tables that it leaves out.
struct RecordSlots : savedata::SaveData {
    static constexpr int32_t NO_SLOT = DataFormat::kNoBin;
};

struct RecordType {
    // One line of the class's .def file.
    struct Row {
        std::u16string_view field;
        const TypeInfo& (*type)() = nullptr;
        void* (*address)(Object& record) = nullptr;
        RecordClass::Link link{};
        std::string_view saved;
    };

    RecordType(TypeInfo classType, String file, int32_t slot, std::span<const Row> rows);
    RecordType(RecordType&&) noexcept;
    ~RecordType();

    // Copies are made here and not in RecordType.inc, which would compile them for each class.
    DataFormat Format() const;
    std::vector<RecordClass::Link> Links() const;

    TypeInfo type;
    DataFormat format;
    std::vector<RecordClass::Link> links;
};

template <class T>
RecordType Describe();

template <class T>
const RecordType& RecordTypeOf() {
    static const RecordType type = Describe<T>();
    return type;
}

}  // namespace tarnwick::data

namespace tarnwick {

// Compiled once, in RecordType.cpp, for all folders.
extern template const TypeInfo& TypeOf<data::Ints>();
extern template const TypeInfo& TypeOf<data::Ints2>();
extern template const TypeInfo& TypeOf<data::Ints3>();
extern template const TypeInfo& TypeOf<data::Bools>();
extern template const TypeInfo& TypeOf<data::Texts>();

}  // namespace tarnwick
