// The models of a map folder as the sources of maps and plans know them: by name, with what their table and
// their sprite sets say.
#pragma once

#include <functional>
#include <map>

#include "framework/map/data/ChipRotation.h"
#include "framework/map/data/MapWriter.h"
#include "tools/content/Source.h"

namespace tarnwick::content {

namespace chips = velto::framework::map;

struct Model {
    std::string name;
    int32_t id = 0;
    chips::Size size{1, 1};
    int32_t set = -1;  // its sprite set
    int32_t frame = 0;
    Ref<chips::data::ChipRotation> rotation;
    bool building = false;

    chips::Size SizeIn(int32_t shownFrame) const;
};

class Models {
public:
    std::map<std::string, Model> byName;
    std::map<std::string, int32_t> sets;             // their numbers by "archive/name"
    std::function<int32_t(int32_t set)> frameCount;  // 0 for one that doesn't exist

    const Model& Find(const std::string& name, const Source& source) const;
    void CheckFrame(int32_t set, int32_t frame, const Source& source) const;
};

// The place of the word among the choices; any other word is an error.
int32_t Choose(const std::string& word, std::initializer_list<std::string_view> choices,
               const Source& source);
int32_t ReadDirection(Source& source);
int32_t ReadNumber(Source& source, int32_t least, int32_t most = 9999);

// The rows below the line, all of one length.
chips::Grid<char> ReadLetters(Source& source);
// `head` is the line above the rows.
[[noreturn]] void FailInRow(Source& source, Source::Place head, size_t row, const std::string& why);

}  // namespace tarnwick::content
