// The page about one aircraft, which the fleet list and the aircraft's information both show: its picture,
// where it flies, its figures, and the buttons that rename and sell it. select_ is one of the buttons.
#pragma once

#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form::aircraft_page {

constexpr int32_t kNameButton = 0, kDealButton = 1, kButtons = 2;
constexpr int32_t kWider = 10;  // than the usual window, since names of cities are long

// Either may be missing: other airlines' aircraft have no record, and ours no agent while they are away.
struct Subject {
    Ref<game::Airplane> plane;
    Ref<game::Human> agent;
};

velto::teskel::type::Point PicturePlace(const WindowInfo& window);
void DrawPicture(Graphics& g, const WindowInfo& window, const data::AirplaneData& model, int32_t color);
void DrawFlight(Graphics& g, const WindowInfo& window, const Subject& subject);
void DrawFigures(Graphics& g, const WindowInfo& window, const game::Airplane* plane);  // null: only captions
void DrawOurs(const SubForm& w, Graphics& g, const WindowInfo& window, const Subject& subject);  // all of it

// Closes all windows and has the camera follow the agent. If that is null, the player is told that the
// aircraft isn't at the airport.
void Follow(SubForm& w, const Ref<game::Human>& agent);

}  // namespace tarnwick::form::aircraft_page
