/*
 * Draws aircraft, the sea, city icons, captions and digits for other windows, and answers small
 * questions about cities and their residents. The functions keep no state of their own: they work
 * on the Graphics and the records they are given, and the lists of cities and people come from the
 * game's data. Both forms of DrawAircraft end in AppDraw::DrawPlane, and DrawMiniature goes
 * through the second of them. A change of scale lasts as long as its pushed::Pop, so the caller of
 * ShrinkToFit has to hold the result while it draws.
 */
#include "game/form/windows/shared/Travel.h"

#include "base/teskel/type/Dir.h"
#include "base/teskel/util/text/Language.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/map/GameMap.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::travel {

using data::Character;
using ui::AppDraw;
using velto::teskel::type::Dir;

namespace {

int32_t PartsOf(Shadow shadow) {
    return shadow == Shadow::With ? AppDraw::PlaneBits::All : AppDraw::PlaneBits::Plane;
}

}  // namespace

// ---- Texts

void DrawCaptionIn(Graphics& g, const String& text, float x, float y, float width, int32_t anchor,
                   const SubForm::TextFormat* format) {
    const int32_t ink = g.GetColor();
    g.SetColor(kHeadingBlue);
    g.DrawText(format, text, x, y, width, anchor);
    g.SetColor(ink);
}

bool HasLongWords() {
    using velto::teskel::util::Language;
    const auto language = Language::GetLanguage();
    return language == Language::Languages::French || language == Language::Languages::German;
}

void DrawDigits(Graphics& g, int64_t value, float x, float y, int32_t anchor) {
    ui::GUtil::DrawNumImage(g, R::Com::Num18(), value, x, y, 0, anchor);
}

void DrawPlusDigits(Graphics& g, int64_t gain, float x, float y) {
    ui::GUtil::DrawNumImage(g, R::Com::Num18(), u"b", gain, u"", x, y, 0, 0);
}

// ---- Aircraft

void DrawAircraft(Graphics& g, const AirplaneData& model, int32_t color, int32_t x, int32_t y, Shadow shadow,
                  int32_t propeller) {
    AppDraw::DrawPlane(g, x, y, 0, Dir::RIGHT, propeller, model, color, PartsOf(shadow), -1);
}

void DrawAircraft(Graphics& g, const Airplane& plane, int32_t x, int32_t y, Shadow shadow,
                  int32_t propeller) {
    AppDraw::DrawPlane(g, x, y, 0, Dir::RIGHT, propeller, plane, PartsOf(shadow));
}

// The extent is measured from the point where the model is drawn, so -Y is its reach upwards. With
// a reach of 40 up and 16 to each side, room of 30 above and 20 aside gives min(0.75, 1.25) =
// 0.75. The lower bound of 1 prevents a division by zero. A model that already fits gets a scale
// of 1 or more and isn't enlarged.
pushed::Pop ShrinkToFit(Graphics& g, const AirplaneData& model, float above, float aside) {
    constexpr int32_t kHeadingRight = 5;
    const auto extent = R::Airplane::seb()[model.image_]->GetPixelRect(kHeadingRight);
    const float scale =
        std::min(above / std::max(-extent.Y, 1), aside / std::max({-extent.X, extent.Right(), 1}));
    return pushed::Scale(g, scale, scale < 1);
}

void DrawMiniature(Graphics& g, const Airplane& plane, int32_t x, int32_t y, float scale, Shadow shadow) {
    const auto small = pushed::Scale(g, MiniatureScale(*plane.data_, scale));
    DrawAircraft(g, plane, x, y + (IsBalloon(*plane.data_) ? kBalloonDrop : 0), shadow);
}

// The tiles form a staggered lattice, odd rows shifted by stepX. With a stepY of 10, times 0 to 4
// give drifts of 0, 3, 6, 9 and 2. The jump back is a whole step of the lattice when stepX is
// twice stepY. The loops run past the view because the drift moves the tiles up and to the left.
void DrawSea(Graphics& g, const velto::teskel::type::Rect& view, int32_t time) {
    const int32_t stepX = map::GameMap::STEP_X, stepY = map::GameMap::STEP_Y, drift = 3 * time % stepY;
    for (int32_t row = -2; row * stepY < view.Height + stepY; row++)
        for (int32_t x = row % 2 == 0 ? -2 * stepX : -stepX; x < view.Width + stepX; x += 2 * stepX)
            R::Chip::Sea()->Draw(g, view.X + x - 2 * drift, view.Y + row * stepY - drift, 0, -1);
}

// ---- Cities

void DrawCityIcon(Graphics& g, const CityData& city, float x, float y, int32_t anchor) {
    R::Com::CityIcon()->DrawAnchor(g, x, y, city.icon_, anchor);
}

void DrawCityHeading(Graphics& g, const WindowInfo& window, const CityData& city, const String& text,
                     int32_t ink) {
    // The text is measured in the current font, so that must be set before the call. An icon 16
    // wide and a text of 60 begin at kMiddle - 39.
    const int32_t icon = R::Com::CityIcon()->GetBRect(0).Width + 2;
    const int32_t x = kMiddle - (icon + g.StringWidth(text)) / 2;
    DrawCityIcon(g, city, x, window.Header.Y);
    g.DrawString(text, x + icon, window.Header.Y, Graphics::ANCHOR_DEFAULT, ink);
}

int32_t FriendshipPercent(const CityData& city) {
    return std::min(Percent(city.friendship_, city.friendshipMax_), 100);
}

std::vector<int32_t> KnownDestinations() {
    std::vector<int32_t> ids;
    for (const CityData& city : CityData::data())
        if (city.id_ != CityData::ID_MY && IsFound(city)) ids.push_back(city.id_);
    return ids;
}

String NameAtHome(const Character& resident) {
    if (!resident.Check(Character::FLAG_MAYOR)) return SubForm::LT(resident.name_);
    // In Japanese the title stands after the name of the place, and a town's mayor has another title than a
    // city's.
    const CityData* home = CityData::Find(resident.city_);
    // A resident "みなと町長" of the town "みなと" becomes "町長". Without a home, or if the name begins
    // otherwise, the general title below is used.
    if (home && resident.name_.StartsWith(home->name_)) return resident.name_.Substring(home->name_.Length());
    return SubForm::LT(u"市長");
}

std::span<Character* const> MainResidents(const CityData& city) {
    constexpr size_t kRoom = 5;
    // The span points into the city's own list, so it must not outlive a change to that list.
    return {city.residents_.data(), std::min(city.residents_.size(), kRoom)};
}

std::vector<Character*> FoundResidents(const CityData& city) {
    // This is a copy, so the erasing below leaves the lists of the game as they are.
    std::vector<Character*> found = city.id_ == CityData::ID_MY ? Character::residents_ : city.residents_;
    std::erase_if(found, [](const Character* resident) { return !IsFound(*resident); });
    return found;
}

void AdviseSecurityCheck(const CityData* city) {
    if (city && !city->Check(CityData::FLAG_NATIONAL))
        AppData::TryExecEvent(data::EventData::ID_SECURITY_CHECK_GUIDE, city->name_);
}

}  // namespace tarnwick::form::travel
