/*
 * Draws agents into a small offscreen image and judges them by the number of pixels they cover, or
 * asks the drawing code where the members of a party stand and which pose is taken. An agent is
 * placed in the world, given a direction, state or position, and then drawn alone, so others on
 * the same cell do not disturb the count. Party slots and baggage carry over from frame to frame,
 * which is why some tests depend on the order and number of their steps.
 */
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/image/Image.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/data/flights/VehicleData.h"
#include "game/game/human/draw/Figure.h"
#include "tests/game/GameFixture.h"
#include "tests/game/game/human/WalkersFixture.h"

namespace tarnwick::game::walkers {
namespace {

using R::Body;
using velto::teskel::ui::Image;
using Slots = std::pair<int32_t, int32_t>;

class Figures : public WalkersAt<GameFixture> {
protected:
    static constexpr int32_t kSide = 96;

    Figures() { SilenceEvents(); }

    // How many pixels the agent covers when it is drawn alone.
    static int32_t Draw(Human& agent) {
        app().world_->Camera().SetCenter(agent.Position);
        const Ref<Image> image = Image::CreateImage(kSide, kSide);
        velto::teskel::graphics::Offscreen::Render(image, [&](map::Graphics& g, auto&) {
            // Moves the agent to the middle of the image, at 48, 48, wherever it stands in the
            // world.
            g.SetOrigin(kSide / 2 - agent.Position.X, kSide / 2 - agent.Position.Y);
            agent.DynamicRender(g);
            return true;
        });
        int32_t covered = 0;
        // The corner pixel serves as the background, so the figure must not reach it. One that did
        // would turn the count round.
        for (int32_t i = 0; i < kSide * kSide; i++)
            covered += image->GetARGBPixel(i % kSide, i / kSide) != image->GetARGBPixel(0, 0);
        return covered;
    }
    static Ref<Human> Add(int32_t type, int32_t id) {
        const auto agent = New<Human>(RefTo(&airport()), type, id);
        agent->Position = airport().GetCellCenter(kMiddle);
        return app().world_->Add(agent);
    }
};

TEST_F(Figures, EverybodyAndEveryVehicleCanBeSeenFromAllSides) {
    // All agents are made before the first is drawn and share one cell, which does no harm because
    // each is rendered by itself.
    std::vector<Ref<Human>> agents;
    for (const data::Character* customer : data::Character::customers_)
        agents.push_back(Add(Human::TYPE_CUSTOMER, customer->id_));
    for (const int32_t id : {data::Character::ID_PORTER, data::Character::ID_GUARDMAN})
        agents.push_back(Add(Human::TYPE_WORKER, id));
    for (const data::VehicleData& vehicle : data::VehicleData::data())
        agents.push_back(Add(Human::TYPE_VEHICLE, vehicle.id_));
    for (const Ref<Human>& agent : agents) {
        for (agent->dir_ = 0; agent->dir_ < Dir::END; agent->dir_++)
            EXPECT_GT(Draw(*agent), 80) << agent->ToString().ToUtf8() << " facing " << agent->dir_;
        // The loop leaves dir_ at END, which is no direction, so it is put back before the next
        // drawing. Who rides is inside something else and must not cover a single pixel.
        agent->dir_ = 0;
        agent->state_ = Human::STATE_RIDE;
        EXPECT_EQ(Draw(*agent), 0);
    }
}

TEST_F(Figures, APartyDodgesAWallAtOnceAndSpreadsOutLater) {
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Guest);
    // Stands for one frame: it moves the party and lets NoteFigure update the slots, which also
    // depend on where the party was in the frame before.
    const auto slotsAt = [&](const PointF& at) {
        party->Position = at;
        draw::NoteFigure(*party);
        return Slots(party->groupOffset_->at(0), party->groupOffset_->at(1));
    };
    party->dir_ = Dir::UP;
    const PointF middle = party->Position, byTheWall = airport().GetCellCenter(35, 36) + Point(10, 5);
    EXPECT_EQ(slotsAt(middle), Slots(-2, 2));
    EXPECT_EQ(slotsAt(byTheWall), Slots(-3, 1));
    // Adding 0 or 1 in turn keeps the party moving, so it counts as walking. The narrow slots must
    // last for these 19 frames, and the twentieth away from the wall brings the wide ones back.
    for (int32_t frame = 1; frame < 20; frame++)
        EXPECT_EQ(slotsAt(middle + Point(frame % 2, 0)), Slots(-3, 1));
    EXPECT_EQ(slotsAt(middle), Slots(-2, 2));

    slotsAt(byTheWall);
    // The first call is still a move away from the wall. The second finds the party on the same
    // spot, and then it spreads out without the wait.
    slotsAt(middle);
    EXPECT_EQ(slotsAt(middle), Slots(-2, 2)) << "it stands still";
}

// A wall would hide the feet of whoever stood there.
TEST_F(Figures, NobodyInAPartyStandsOnAWall) {
    constexpr int32_t kChoir = 73;
    const Ref<Human> party = Enter(kChoir, CustomerTypes::Guest);
    const Location corner(35, 36);
    // The offset leads along RIGHT, towards the neighbouring cell on which no member may be
    // placed, whichever way the party faces.
    party->Position = airport().GetCellCenter(corner) + Point(13, 6);
    for (party->dir_ = 0; party->dir_ < Dir::END; party->dir_++)
        for (const draw::Place& place : draw::PlacesOf(*party, party->Position))
            EXPECT_NE(airport().GetCellLocation(draw::OnThisSide(*party, place.ground)),
                      corner + Dir::GetCellOffset(Dir::RIGHT))
                << "facing " << party->dir_;
}

TEST_F(Figures, ASleeperOnABenchHasItsCaseBesideIt) {
    const Ref<map::Building> bench = Place(ChipModel::ID_BENCH, 30, 36);
    const Ref<Human> sleeper = Enter(kBaker, CustomerTypes::Departure);
    // Read while the sleeper still stands, as the seat lowers the balloon by 4 and the floor
    // height of the seat is added.
    const float balloonHeight = sleeper->GetFukidashiPosition().H;
    sleeper->SetStay(*bench, 0, 0);
    sleeper->task_().AddStay(bench, 0, 0, 0);
    Step();
    const int32_t withoutCase = Draw(*sleeper);
    EXPECT_EQ(sleeper->GetFukidashiPosition().H,
              balloonHeight - 4 + static_cast<float>(sleeper->GetFloorHeight()));
    // The case is put down by the update and not by the drawing, so a frame has to run before the
    // pixels are compared.
    sleeper->baggage_ = Human::Baggages::SuitCase;
    Step();
    EXPECT_TRUE(sleeper->putTravelBag_);
    EXPECT_GT(Draw(*sleeper), withoutCase);

    SetTime(1, 6, 23);
    sleeper->state_ = Human::STATE_SLEEP;
    // The sleeping poses follow one another in the order of the directions, starting with UP.
    EXPECT_EQ(draw::Figure(*sleeper).pose.seb, Body::SLEEP_SIT_U + sleeper->dir_);
}

// Nor between a door and the bus that stands before it.
TEST_F(Figures, UmbrellasOpenOnlyOutdoors) {
    // The same doorstep is tried twice: at its middle the umbrella stays shut, and 7 steps further
    // DOWN it is open. At the window the same 7 steps change nothing.
    constexpr Location kWindow{32, 38}, kDoorstep{32, 39}, kLawn{22, 36};
    const struct {
        Location place;
        int32_t onward;
        bool isOpen;
    } kWalkers[] = {{kMiddle, 0, false},
                    {kWindow, 7, false},
                    {kDoorstep, 0, false},
                    {kDoorstep, 7, true},
                    {kLawn, 7, true}};
    for (const auto& [place, onward, isOpen] : kWalkers) {
        const Ref<Human> walker = Enter(kBaker, CustomerTypes::Passer, place);
        walker->dir_ = Dir::DOWN;
        walker->Position += draw::Step(Dir::DOWN) * onward;
        // Drawn dry and wet in the same pose, so a different number of pixels can come from the
        // umbrella alone.
        S::SetWeather(0);
        const int32_t dry = Draw(*walker);
        S::SetWeather(1);
        EXPECT_EQ(Draw(*walker) != dry, isOpen) << place.Yi << " " << onward;
    }
}

}  // namespace
}  // namespace tarnwick::game::walkers
