// Where the records of a class come from and where their changes go: the table in the data archive, the way
// its cells reach the fields, and the fields that travel in a block of the game's save.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick {

class TypeInfo;

namespace velto::framework::data {

enum class DataLoad {
    None,        // the record's OnLoad reads the row itself
    FieldOrder,  // the system columns, then a cell for each field in the order of declaration
    FieldName    // the header names the field of each column
};

// What becomes of the end of a row.
enum class DataTypes {
    Auto = -1,  // by the name of the class
    Data,       // cells behind the last field are ignored
    Talk,       // the last field's cell is one text, and so is each cell behind it
    Manual,     // the last field's cell is a list of texts, and each cell behind it one more
    Event       // there are as many texts as types
};

struct SerializeField {
    explicit SerializeField(String fieldName) : FieldName(std::move(fieldName)) {}

    String FieldName;
    const TypeInfo* FieldType = nullptr;  // only known of fields that were read from a save
};

struct DataFormat {
    static constexpr int32_t kNoBin = -1;

    DataFormat(String file, DataLoad loadMode, int32_t binId, std::vector<SerializeField> fields)
        : DataFormat(std::move(file), loadMode, DataTypes::Auto, binId, std::move(fields)) {}
    DataFormat(String file, DataLoad loadMode, DataTypes dataType, int32_t binId,
               std::vector<SerializeField> fields)
        : File(std::move(file)),
          LoadMode(loadMode),
          DataType(dataType),
          BinId(binId),
          Fields(std::move(fields)) {}

    String File;  // empty: the class has no table
    DataLoad LoadMode;
    DataTypes DataType;
    int32_t BinId;  // the binary slot of the game's save
    std::vector<SerializeField> Fields;
};

}  // namespace velto::framework::data
}  // namespace tarnwick
