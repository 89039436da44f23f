// How the good player gets about: through the menu, down lists, across the map. Chores are written as if all
// went well. Where the game does something else, which it may at any time, his hands throw Thwarted.
#pragma once

#include <functional>

#include "tools/autoplay/Player.h"
#include "tools/autoplay/good/Words.h"

namespace tarnwick::autoplay::good {

struct Thwarted {};

constexpr char kSelect[] = "Return", kBack[] = "Backspace", kLeftSoftKey[] = "LeftShift";

Ref<SubForm> TopWindow();  // null over a screen

// The place in a list of the first that passes the test.
int32_t RowWhere(const auto& list, const auto& test) {
    const auto found = std::ranges::find_if(list, test);
    if (found == list.end()) throw Thwarted();
    return static_cast<int32_t>(found - list.begin());
}

inline std::vector<int32_t> IdsIn(const SubForm& list) {
    std::vector<int32_t> ids;
    for (const Value& row : list.Rows())
        ids.push_back(row.As<int32_t>());
    return ids;
}

inline int32_t RowOf(const SubForm& list, int32_t id) {
    return RowWhere(IdsIn(list), [&](int32_t other) { return other == id; });
}

inline int32_t RowOf(const SubForm& list, const Object& thing) {
    return RowWhere(list.Rows(), [&](const Value& row) {
        const auto pack = row.AsObject<DataPack>();
        return pack && pack->Data && pack->Data->Equals(thing);
    });
}

class Hands {
    using Id = SubForm::Id;

public:
    explicit Hands(Session& game) : game_(game) {}

    void Press(const char* key) { game_.Press(key); }
    void Tap(int32_t id, int32_t value);

    // ---- Windows. He reads whatever talks and notices come before the one that he waits for.

    void OpenMenu();
    Ref<SubForm> Open(const Id& entry, const Id& type);  // of the main menu
    Ref<SubForm> Await(const Id& type);
    void AwaitScreen(const Id& state);
    void PressThrough(const SubForm& window);  // the select key, for as long as it is on top
    void Agree();                              // to the question that comes

    void Steer(const int32_t& cursor, int32_t to, const char* key = "Down");
    void Choose(const SubForm& list, int32_t row);
    void ChoosePage(const SubForm& window, int32_t page);
    void ChooseEntry(const SubForm& window, const Id& entry);  // of its menu

    // ---- The map

    void Aim(const Location& cell);
    // Moves the cursor towards a point of the world, which may move too, until `isThere`.
    void Chase(const std::function<map::Point()>& target, const std::function<bool()>& isThere);

private:
    void AwaitThat(const std::function<bool()>& holds);

    Session& game_;
};

}  // namespace tarnwick::autoplay::good
