// What the compiler knows of a property: its id, its name, and how the arguments of a call and of a read are
// written.
#pragma once

#include <functional>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::framework::formula {

struct PropertyFormat {
    struct ArgumentsInfo {
        enum class Type {
            Integer,  // "i": a formula that begins with a number
            String,   // "s": the text as it is written
            Data,     // a record class, such as "Item": the name of one of its records
            User      // "?": what the engine's ReadPropertyArgument makes of it
        };

        Type type_ = Type::Integer;
        std::function<int32_t(const String& name)> method_;  // of Data: the record's id
        bool dot_ = false;                                   // "...": any number of these, also none
    };

    // The descriptions in a text such as "Talk,s..."; none for a null text.
    static std::vector<ArgumentsInfo> ParseArguments(const String& text);

    bool EqualsName(const String& name) const;  // in any letter case
    String ToString() const { return Name; }

    int32_t Id = 0;
    String Name;
    std::vector<ArgumentsInfo> CallArgs;
    std::vector<ArgumentsInfo> GetArgs;
};

}  // namespace tarnwick::velto::framework::formula
