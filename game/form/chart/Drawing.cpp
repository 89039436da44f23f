// The chart's world has only land, sea and cities. Aircraft and name plates are drawn over it on the screen,
// so that they stay sharp at every zoom.
#include <ranges>

#include "base/teskel/ui/input/Canvas.h"
#include "game/chart/ChartCursor.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/form/ChartForm.h"
#include "game/form/chart/Planes.h"
#include "game/form/overlays/Kit.h"
#include "game/game/events/BulletinBoard.h"
#include "game/surface/GamePad.h"

namespace tarnwick::form {
namespace {

using namespace overlays;
using data::CityData;
using game::Airplane;
using velto::teskel::type::PointF;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Seb;

// Draws around a city, in the chart's units from its middle.
struct Plates {
    Graphics& g;
    PointF middle;  // on the screen
    float zoom;

    // The offset is multiplied here and the picture is sized by the pushed scale: at zoom 2, an x
    // of -31 lies 62 pixels left of the middle.
    void Sprite(Seb& seb, int32_t frame, float x, float y, int32_t anchor) const {
        const auto zoomed = pushed::Scale(g, zoom);
        seb.DrawAnchor(g, middle.X + x * zoom, middle.Y + y * zoom, frame, anchor);
    }
    // Place and width follow the zoom here, but the size of the letters has to be set before, as
    // DrawCityInfo does.
    void Text(const String& text, int32_t color, float x, float y, float width, int32_t anchor) const {
        g.SetColor(color);
        g.DrawText(text, middle.X + x * zoom, middle.Y + y * zoom, width * zoom, anchor);
    }
};

void DrawAirport(const Plates& at) {
    at.Sprite(*R::Chart::AirportFrame(), 0, 0, -4, kCentred);
    at.Sprite(*R::Chart::AirportName(), 0, 0, 11, kAround);
    at.Text(S::strName(), Graphics::WHITE, -30, 16, 60, kAround);
}

// Above the city stands a tag for each of our regular routes that goes there.
void DrawRoutes(const Plates& at, const CityData& city, const game::FlightSchedule& schedule) {
    constexpr int32_t kPitch = 17;
    int32_t raised = 0;
    // Goes backwards so that the first plan ends up on top: of three, the last has its tag at -34,
    // the next at -51 and the first at -68. The frame is drawn once, below the tags, and not at
    // all for a city without routes.
    for (const auto& plan : schedule.plans_ | std::views::reverse) {
        if (plan->toCity_ != city.id_) continue;
        if (raised == 0) at.Sprite(*R::Chart::PlanFrame(), 0, 0, 0, kCentred);
        at.Sprite(*R::Chart::PlanName(), 0, 0, -34 - raised, kAround);
        at.Text(plan->GetName(), Graphics::WHITE, -7, -28 - raised, 36, kFromLeft);
        raised += kPitch;
    }
}

void DrawCity(const Plates& at, const CityData& city, const AppData& game, int32_t frame) {
    DrawRoutes(at, city, *game.flightSchedule_);
    at.Sprite(*R::Chart::CityName(), 0, 0, 11, kAround);
    at.Sprite(*R::Com::CityIcon(), city.icon_, -31, 12, kFromLeft);
    at.Text(city.name_, Graphics::GetColorOfRGB(0, 255, 247), -15, 14, 45, kFromLeft);

    // A city without an airline, or with one that isn't in landingSlot_, ends here. The index
    // found there is the frame of SlotNum, while Slot blinks: frames 0 to 9 give 0, 10 to 19 give
    // 1, 20 gives 0 again.
    const data::AirlineData* airline = city.GetAirline();
    const int32_t slot = airline ? AppData::SearchInteger(game.landingSlot_, airline->id_) : -1;
    if (slot == -1) return;
    at.Sprite(*R::Chart::Slot(), frame / 10 % 2, 0, 28, kAround);
    at.Sprite(*R::Chart::SlotNum(), slot, 5, 29, kFromLeft);
}

// Takes the three kinds that ListPlanes gives, as what is left at the end is cast to our Airplane.
// Without a flight home, its name stands in for the number.
String FlightName(const AppData& game, const Ref<Object>& plane) {
    if (const auto other = As<game::MapPlane>(plane)) return other->GetFlightNo();
    if (const auto arrival = As<game::TimeTable>(plane)) return arrival->GetFlightNo();
    const auto own = Cast<Airplane>(plane);
    const String number = route_chart::HomeFlightNo(game, own);
    return number.IsNull() ? own->GetName() : number;
}

// False if it isn't on the chart.
bool FindOnScreen(const ChartForm& screen, const Ref<Object>& plane, PointF& at, float& angle) {
    if (!screen.GetPlanePosition(plane, at, angle)) return false;
    at = screen.world_->GetScreenPosition(at.X, at.Y);
    return true;
}

void DrawCursor(const ChartForm& screen, Graphics& g) {
    const bool byKeys = screen.pad_->IsKeyMode();
    const bool byMouse = Canvas::GetCurrentInputDevice() == Canvas::InputDevices::Mouse;
    // Hidden when neither keys nor mouse are in use, when the wait has run out, and while the
    // camera follows an aircraft.
    if (!(byKeys || byMouse) || screen.cursorHideWait_ == 0 || screen.followTarget_) return;
    const auto zoomed = pushed::Scale(g, screen.world_->Camera().Scale());
    PointF at;
    float angle;
    // An aircraft in focus gets the finger with keys and mouse alike; the plain cursor is drawn
    // for keys alone.
    if (screen.focusPlane_ && FindOnScreen(screen, screen.focusPlane_->obj_, at, angle)) {
        R::Com::FingerD()->Draw(g, at.X, at.Y - 1);
    } else if (byKeys) {
        at = screen.world_->GetScreenPosition(screen.world_->Cursor().X, screen.world_->Cursor().Y);
        R::Com::Cursor()->Draw(g, at.X, at.Y, 0, -1);
    }
}

}  // namespace

void ChartForm::Draw(Graphics& g) {
    VfFormBase::Draw(g);
    UpdateSpotPopup();
    _draw(g);
    if (IsActive()) apdat_->bulletinBoard_->Draw(g);
    DrawNextPlane(g);
    DrawChallengeQuest(g);
    DrawVisitor(g);
}

// The order decides what covers what: city plates lie over the aircraft, the followed one's
// balloon over the plates, the cursor over both, and the bars over these.
void ChartForm::_draw(Graphics& g) {
    PlaceWorld();
    TakeMap();
    DrawComponents(g, 0);
    DrawPlane(g);
    DrawCityInfo(g);
    DrawPlane2(g);
    DrawCursor(*this, g);
    DrawComponents(g, 1, 9);
    DrawTopBar(g);
    DrawTourView(g);
    DrawMapInfoBar(g);
}

bool ChartForm::OnDynamicRender(Graphics& g) {
    if (!focusChip_) return true;
    const Point middle = focusChip_->GetCenter();
    // This draws inside the world, so the position stays in the chart's units. The depth is one
    // above the top layer of the building's cell, which keeps the finger over it.
    g.SetDepth(focusChip_->Mapchip().GetDepth(velto::framework::map::DepthLayer::Top) + 1);
    constexpr int32_t kBelowTags = 5;
    R::Com::FingerD()->Draw(g, middle.X, middle.Y + kBelowTags + Blink(10) - 1);
    return true;
}

// Our aircraft are drawn last, above all others, and only they aren't transparent.
void ChartForm::DrawPlane(Graphics& g) {
    const auto zoomed = pushed::Scale(g, world_->Camera().Scale());
    const std::vector<Ref<Object>> planes = route_chart::ListPlanes(*apdat_);
    for (const Ref<Object>& plane : planes | std::views::reverse) {
        PointF at;
        float angle;
        if (!FindOnScreen(*this, plane, at, angle)) continue;
        const bool foreign = !As<Airplane>(plane);
        // The last argument switches these two on for foreign aircraft only. They end with each
        // turn of the loop, so the next aircraft starts without them.
        const auto faint = pushed::RenderMode(g, Graphics::OP_ADD, 128, 128, foreign);
        const auto small = pushed::Scale(g, 0.67f, foreign);
        const auto turned = pushed::Transform(g, velto::teskel::ui::Matrix::Rotate(angle, 0, 0));
        R::Chart::Transport()->Draw(g, at.X, at.Y, 0, -1);
    }
}

void ChartForm::DrawCityInfo(Graphics& g) {
    constexpr int32_t kSmallestFont = 3;  // those below it name presets
    const float zoom = world_->Camera().Scale();
    // The plates share one zoom, so the size is set once. At zoom 2 it is 18; at 0.25, 9 * 0.25 =
    // 2.25 would become 2 and is raised to 3.
    const auto font = pushed::FontSize(g, std::max(ToInt(9 * zoom), kSmallestFont));
    for (const Ref<chart::Building>& building : map_->GetBuildings()) {
        const data::ChartChip& model = *building->Model();
        const Point middle = building->GetCenter();
        const Plates plates{g, world_->GetScreenPosition(middle.X, middle.Y), zoom};
        // The airport is known by its model. For the rest, -1 is ruled out before the table is
        // asked, and a city that isn't found yet shows no plates.
        if (model.id_ == data::ChartChip::ID_AIRPORT) {
            DrawAirport(plates);
        } else if (model.city_ != -1 && IsFound(CityData::Get(model.city_))) {
            DrawCity(plates, CityData::Get(model.city_), *apdat_, frame_);
        }
    }
}

// A followed aircraft gets a balloon, one that is merely under the cursor doesn't. The 6 is in
// screen pixels and doesn't grow with the zoom.
void ChartForm::DrawPlane2(Graphics& g) {
    PointF at;
    float angle;
    if (followTarget_ && FindOnScreen(*this, followTarget_->obj_, at, angle))
        Balloon(FlightName(*apdat_, followTarget_->obj_), Balloon::COLOR_BLUE).Draw(g, at.X, at.Y - 6);
}

}  // namespace tarnwick::form
