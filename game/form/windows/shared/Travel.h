// What the windows about aircraft, flights and cities draw alike, and the few things that they ask alike.
#pragma once

#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/game/flights/Airplane.h"

namespace tarnwick::form::travel {

using data::AirlineData;
using data::AirplaneData;
using data::CityData;
using game::Airplane;

// The result when the player chooses "none", which empties what the choice was opened for. Backing out gives
// -1.
constexpr int32_t kNothingChosen = -99;

// ---- Texts

// In the blue of headings, fitted into a box that begins at x. The context's colour stays.
void DrawCaptionIn(Graphics& g, const String& text, float x, float y, float width, int32_t anchor = 0,
                   const SubForm::TextFormat* format = nullptr);
bool HasLongWords();  // French and German, for which some windows are wider
void DrawDigits(Graphics& g, int64_t value, float x, float y, int32_t anchor);
void DrawPlusDigits(Graphics& g, int64_t gain, float x, float y);

// ---- Aircraft, heading right

enum class Shadow { Without, With };
constexpr int32_t PropellerFrame(int32_t frame) {
    return frame / 2 % 2 + 1;
}
// A balloon is tall, so it is drawn this much lower to stay within its picture.
constexpr int32_t kBalloonDrop = 5;
inline bool IsBalloon(const AirplaneData& model) {
    return model.id_ == AirplaneData::ID_VELTOBALLOON;
}
void DrawAircraft(Graphics& g, const AirplaneData& model, int32_t color, int32_t x, int32_t y,
                  Shadow shadow = Shadow::With, int32_t propeller = 0);
void DrawAircraft(Graphics& g, const Airplane& plane, int32_t x, int32_t y, Shadow shadow = Shadow::With,
                  int32_t propeller = 0);
// Until the end of the block, the model is drawn small enough not to reach further up or to the sides than
// this.
[[nodiscard]] pushed::Pop ShrinkToFit(Graphics& g, const AirplaneData& model, float above, float aside);
// Balloons are tall: at the usual scale only the basket would be seen.
inline float MiniatureScale(const AirplaneData& model, float scale) {
    return model.Check(AirplaneData::FLAG_BALLOON) ? scale / 2 : scale;
}
void DrawMiniature(Graphics& g, const Airplane& plane, int32_t x, int32_t y, float scale, Shadow shadow);
// The sea under an aircraft that flies to the right. It moves to the left. The caller clips it to the view.
void DrawSea(Graphics& g, const velto::teskel::type::Rect& view, int32_t time);

inline bool Reaches(const Airplane& plane, const CityData& city) {
    return plane.GetDistance() >= city.distance_;
}

// ---- Cities

constexpr int32_t kRoomForCityNames = 16;  // by which a crowded table is wider than other windows

void DrawCityIcon(Graphics& g, const CityData& city, float x, float y, int32_t anchor = 0);
// Its icon and a text, together in the middle above the box.
void DrawCityHeading(Graphics& g, const WindowInfo& window, const CityData& city, const String& text,
                     int32_t ink);
int32_t FriendshipPercent(const CityData& city);  // at most 100
std::vector<int32_t> KnownDestinations();         // the ids of all that were found, but home
// On a page about his own city, a mayor is called only by his title.
String NameAtHome(const data::Character& resident);
// The first few of them, because a list about an airline has no room for more.
std::span<data::Character* const> MainResidents(const CityData& city);
// The people of a city whom the player has met. For the home city, those of the whole world.
std::vector<data::Character*> FoundResidents(const CityData& city);

// When the player first arranges flights to another country, he is told about the security check.
void AdviseSecurityCheck(const CityData* city);

}  // namespace tarnwick::form::travel
