// The information on a facility: on the one that stands on mapchip_, or on chipModel_ before it is built.
// Info.cpp takes the keys, Portrait.cpp draws the first page, and Pages.cpp has the others.
#pragma once

#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form::facility_info {

enum : int32_t { BUILDINFOPAGE_DEFAULT, BUILDINFOPAGE_AFFINITY, BUILDINFOPAGE_RECORD, BUILDINFOPAGE_ITEM };
enum : int32_t { kCommandRow, kSlotRow };  // select_ on the first page

struct VisitRow {
    int32_t month;
    std::optional<map::VisitorRecord> visit;  // empty for the heading of a month
};

struct State {
    std::vector<int32_t> pages;  // the kind of each page
    bool isReached = true;       // whether people can get there from the entrance
    // The combinations on each; the first sheet is for the customers' tastes.
    std::vector<std::vector<int32_t>> sheets;
    std::vector<VisitRow> visits;
    Ints items;  // that were used on it
};

// What the places of equipEffect_ hold while a part that has just been fitted is shown off.
enum : int32_t { kFittedPart, kFittedLevel, kFittedFrame };
constexpr int32_t kFittedSparkle = 6;  // the frame at which the part begins to sparkle

inline bool HasPages(const SubForm& w) {
    return w.chipArea_ || w.chipModel_->Check(data::ChipModel::FLAG_VISIT);
}

inline bool IsBusy(const SubForm& w) {
    return w.building_ && w.building_->IsWorking();
}

void DrawPortrait(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window);

// scrollValue_ is the first row in sight, or the sheet of affinities.
void PreparePages(SubForm& w, State& state);
void ScrollPage(SubForm& w, State& state, int32_t page);
void DrawPage(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, int32_t page);

}  // namespace tarnwick::form::facility_info
