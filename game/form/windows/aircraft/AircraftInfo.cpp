// One aircraft that the player has picked: airplane_ if it is ours, and its agent human_, of any airline.
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/form/windows/aircraft/AircraftPage.h"
#include "game/form/windows/aircraft/Dealings.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppDraw.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::form::aircraft_info {
namespace {

using namespace travel;
using game::Human;

// Null when it is not at the airport.
Ref<Human> AgentOf(const SubForm& w) {
    // The agent that the window was opened with comes first. Once that one is disposed of, the
    // agent is looked up through airplane_, so the page can find the same aircraft again under
    // another agent.
    return w.human_ && !w.human_->IsDisposed() ? w.human_ : w.apdat_->GetAirplaneObject(w.airplane_);
}

void Update(SubForm& w) {
    // This comes before the test of sold_, so it also runs for an aircraft that is sold while its
    // page is still open.
    if (w.airplane_) ui::flights::AwardTrophiesFor(*w.airplane_);
    // After a sale neither button can be selected or pressed. Following the aircraft and closing
    // the window still work.
    if (w.airplane_ && !w.airplane_->sold_) {
        w.ScrollControl(aircraft_page::kButtons, aircraft_page::kButtons);
        if (Selects()) {
            if (w.select_ == aircraft_page::kNameButton) return dealings::Rename(w, w.airplane_);
            return dealings::Purchase(w, w.airplane_);
        }
    }
    if (Soft::HOSOKU) return aircraft_page::Follow(w, AgentOf(w));
    if (Soft::MODORU) w.Close();
}

void DrawVisitor(Graphics& g, const WindowInfo& window, const Ref<Human>& agent) {
    if (const AirlineData* airline = agent->airlineCompany_) {
        ui::AppDraw::DrawIcon(g, window.Box.Left + 5, window.Header.Y + 1, *airline);
        DrawCaptionIn(g, airline->name_, window.Box.Left + 23, window.Header.Y, 110);
    }
    if (agent->plan_)
        g.DrawString(agent->plan_->GetFlightNo(), window.Box.Right - 5, window.Header.Y, kFromRight, kInk);
    aircraft_page::DrawPicture(g, window, *agent->GetPlaneData(), agent->GetColor());
    // Without a record there are no cities to fall back on, so a visitor without a plan gets
    // dashes on all three lines.
    aircraft_page::DrawFlight(g, window, {.plane = nullptr, .agent = agent});
    DrawFootnote(g, window, SubForm::LT(u"旅客機の情報です"));
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(
        &g, w.LT(u"飛行機の情報"), {.wider = aircraft_page::kWider, .taller = w.airplane_ ? -14 : -50});
    // With neither a record nor an agent, only the empty window is drawn.
    const Ref<Human> agent = AgentOf(w);
    if (w.airplane_) return aircraft_page::DrawOurs(w, g, window, {w.airplane_, agent});
    if (agent) DrawVisitor(g, window, agent);
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    const Ref<Human> agent = AgentOf(w);
    // The key stays on offer for an aircraft of ours that is away, and Follow then explains why
    // nothing happens. It goes once the camera already follows this very agent.
    const bool isFollowed = agent && w.apdat_->world_->Camera().FollowTarget().Get() == agent.Get();
    if ((w.airplane_ || agent) && !isFollowed) keys.left = Soft::HOSOKU.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = [](SubForm& w) { w.select_ = aircraft_page::kDealButton; },
                                    .update = Update,
                                    .draw = Draw,
                                    .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::aircraft_info
