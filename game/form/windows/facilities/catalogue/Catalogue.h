// The build window: a grid of all that can be built, under a tab for each category. A choice closes every
// window and hands over to the play screen. It has a frame of its own, which grows in the first updates.
//
//     page_         the tab
//     select_       the cell, row by row; it may be an empty one
//     scrollValue_  the first row in sight
//
// Catalogue.cpp fills it and takes the keys, Sheet.cpp draws it.
#pragma once

#include <vector>

#include "game/form/windows/shared/Facilities.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form::catalogue {

using Entries = std::vector<Ref<ui::DataPack>>;

enum Command : int32_t { kDemolish = -1, kRearrange = -2 };
constexpr int32_t kGrowFrames = 3;

struct State {
    std::vector<Ref<ui::DataList>> tabs;  // of models, areas and commands
};

inline int32_t TabsOf(const State& state) {
    return static_cast<int32_t>(state.tabs.size());
}

inline const Entries& Shown(const SubForm& w, const State& state) {
    return map::At(state.tabs, w.page_)->List;
}

inline int32_t LinesOf(const SubForm& w, const State& state) {
    const int32_t columns = SubForm::GetBuildTable().Width;
    return (static_cast<int32_t>(Shown(w, state).size()) + columns - 1) / columns;
}

bool IsGuidedTo(const Ref<ui::DataPack>& entry);  // by the tutorial
void Draw(const SubForm& w, const State& state, Graphics& g);

}  // namespace tarnwick::form::catalogue
