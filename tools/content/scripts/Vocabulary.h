// The words that scripts may use besides the names of records: the game's properties with what they take and
// give, the progress flags, and dates.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace tarnwick::content {

enum class ValueKind { None, Truth, Number, Text };

struct Parameter {
    std::vector<std::string> tables;  // whose records it names, each with its data::kIdsPerTable numbers
    bool text = false;                // as well as a number
    bool optional = false;
    bool repeated = false;
};

struct Property {
    int32_t id;
    std::string name;   // the game's
    std::string alias;  // its constant in small letters, for those who type no Japanese
    bool callable;
    ValueKind answer;  // None when it can't be read
    std::vector<Parameter> call, read;
};

const std::vector<Property>& Properties();
const Property* FindProperty(const std::string& word);  // null when there is none

std::optional<int32_t> FindFlag(const std::string& word);  // "FLAG_SHOP"
std::vector<std::string> KnownWords();                     // the flags, and the properties in Latin letters
// How many numbers follow that of a special action; none when the game has no such action.
std::optional<size_t> NumbersOfSpecialAction(int32_t action);
// What the property 時刻 says at this time.
int64_t DateValue(int32_t year, int32_t month, int32_t hour, int32_t minute);

}  // namespace tarnwick::content
