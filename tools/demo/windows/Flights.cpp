/*
 * Prepares flight plans, landing slots and the timetable, then opens the windows that show them.
 * Changes go straight into AppData before Open is called, so a window starts with the prepared
 * state. FlightScenes builds the shared openers once and copies them into several scenes with
 * different keys.
 */
#include "game/game/flights/Airplane.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

// Opens the window with all cities known, and with figures of each aircraft's last flight.
std::function<void()> Established(const SubForm::Id& type) {
    // The capture refers to the caller's Id, so that Id must outlive the returned function; a
    // temporary would dangle.
    return [&type] {
        FindAllCities();
        for (const Ref<game::Airplane>& plane : AppData::GetInstance().airplanes_) {
            // The chained assignment makes the crew number equal to its maximum, as on a full
            // flight.
            plane->lastCruiseCrewNum_ = plane->lastCruiseCrewMax_ = plane->GetCapacity();
            plane->lastCruiseProfit_ = 12'345;
        }
        Open(type);
    };
}

void BeginPlanning() {
    const auto& plans = AppData::GetInstance().flightSchedule_->plans_;
    // Needs at least two plans. Both lose their planes, but just the second loses its destination
    // too.
    plans.at(0)->planes_.clear();
    plans.at(1)->planes_.clear();
    plans.at(1)->toCity_ = -1;
    Open(SubForm::TYPE_PLAN_SELECT);
}

void FreeFirstSlot() {
    // Index 0 alone is overwritten; the other slots keep their holders.
    AppData::GetInstance().landingSlot_[0] = -1;
    Open(SubForm::TYPE_SLOT);
}

void ClearBoard() {
    AppData::GetInstance().depatureTimeTable_.clear();
    Open(SubForm::TYPE_TIMETABLE);
}

}  // namespace

Scenes FlightScenes() {
    // Nothing is changed or opened here: the body of Established runs when a scene calls it.
    const auto plans = Established(SubForm::TYPE_PLAN_SELECT);
    const auto board = Plain(SubForm::TYPE_TIMETABLE), slots = Plain(SubForm::TYPE_SLOT);
    return {
        {"flights-plans", plans},
        {"flights-plans-empty", BeginPlanning},
        {"flights-editor", plans, "Return +5"},
        {"flights-editor-empty", BeginPlanning, "Return +5 Up"},
        {"flights-route", plans, "Return +5 Up Return"},
        {"flights-route-fares", plans, "Return +5 Up Return +5 Right Up"},
        {"flights-choice", plans, "Return +5 Return"},
        {"flights-choice-figures", BeginPlanning, "Return +5 Return +5 Right"},
        {"flights-choice-tour", Established(SubForm::TYPE_TOUR_PLANE_SELECT)},
        {"flights-board", board},
        {"flights-board-arrivals", board, "Right"},
        {"flights-board-gates", [] { Open(SubForm::TYPE_TIMETABLE).tab_ = 1; }, "Down"},
        {"flights-board-empty", ClearBoard},
        {"flights-slots", slots},
        {"flights-slots-free", FreeFirstSlot},
        {"flights-airline", slots, "Return"},
        {"flights-airline-other", slots, "Return +5 Left"},
    };
}

}  // namespace tarnwick::demo::windows
