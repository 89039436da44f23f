// What the player owns, by tabs. While something is being used, a little scene lies over the list.
#pragma once

#include "game/form/windows/shared/Lines.h"

namespace tarnwick::form::inventory {

enum Scene { kList, kOpening, kCalling };

struct State {
    std::vector<Ref<ui::DataList>> tabs;  // the first has all rows, the others the same packs by kind
    int32_t lastPage = 0;                 // the tab in the last update
    Scene scene = kList;
    int32_t frame = 0;

    // The item that is being opened, what was found in each box of it, and a remark on each find. The player
    // gets the finds only when he takes them.
    data::ItemData* item = nullptr;
    std::vector<Ref<ui::DataPack>> finds;
    std::vector<String> remarks;
    Ref<ui::DataPack> rarest;
    bool canTake = false;

    data::CityData* city = nullptr;  // whose mayor is called
};

// Updates the numbers in the rows. A row stays even if the player has used the last one.
void Recount(State& state);
void List(State& state, data::ItemData& item);  // adds a row, unless there is one
void List(State& state, const game::Parts& parts);

// ---- Boxes, and the item that improves facilities (Unpacking.cpp)
void BeginOpening(State& state, data::ItemData& item);
void UpdateOpening(SubForm& w, State& state);
void EndOpening(SubForm& w, State& state);
void DrawOpening(const State& state, Graphics& g, const WindowInfo& window);

// ---- The telephone (PhoneCall.cpp)
void BeginCall(SubForm& w, State& state, data::ItemData& phone);
void UpdateCall(SubForm& w, State& state);
void EndCall(const State& state);
void DrawCall(const State& state, Graphics& g, const WindowInfo& window);

}  // namespace tarnwick::form::inventory
