// What drawing the airport moves on: effects, ripples and the balloons of runways. And the light of a car
// park.
#include "base/teskel/ui/sprite/Seb.h"
#include "game/R.h"
#include "game/chart/ChartMap.h"
#include "game/data/items/ItemData.h"
#include "game/form/MyFormBase.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/GameFixture.h"
#include "tests/game/map/facility/FacilityFixture.h"

namespace tarnwick::map {
namespace {

using effect::MyEffect;
using velto::framework::component::WorldComponent;

// Runs a world inside a form, so that whatever moves only when frames pass can be counted in
// frames. Screen hands its updates and drawing to the world it holds, and the fixture shows the
// airport's world before each test begins. The tests then start effects or balloons and count
// frames until they are gone. Only the world on the current screen advances, so the chart has to
// be shown before its effects are timed. The last test reads light and fading straight from the
// airport.
class Screen : public form::MyFormBase {
public:
    explicit Screen(Ref<WorldComponent> world) : MyFormBase(FormStyles::Action), world_(std::move(world)) {}

    bool Init() override {
        AddComponent(world_);
        world_->SetPosition(0, 0, 240, 320);
        return MyFormBase::Init();
    }
    // The base's Update is not called, so nothing but the world moves in a frame.
    bool Update() override {
        world_->Update();
        return true;
    }
    void Draw(Graphics& g) override { world_->Draw(g); }

private:
    const Ref<WorldComponent> world_;
};

class AirportDrawingTest : public FacilitiesAt<GameFixture> {
protected:
    AirportDrawingTest() { Show(app().world_); }

    void Show(const Ref<WorldComponent>& world) {
        forms().ChangeCurrentForm(New<Screen>(world));
        Frames(3);
    }
    static Ref<MyEffect> Newest(const WorldComponent& world) {
        // Takes the last object of the world, so it must be called before anything else is added.
        return Cast<MyEffect>(world.Objects().back());
    }
};

TEST_F(AirportDrawingTest, EachEffectLivesAsLongAsItsType) {
    std::vector<std::pair<Ref<MyEffect>, int32_t>> lives;
    // Called right after each effect is made, while that effect is still the newest. No frame
    // passes in between, so all lives are counted from the same start.
    const auto lasts = [&](int32_t frames) { lives.emplace_back(Newest(*app().world_), frames); };
    const auto human = Customer();
    MyEffect::AddSurplus(0, 0, 100, 2), lasts(20);
    MyEffect::AddSurplus(0, 0, 100, 1), lasts(60);
    MyEffect::AddLandingFee(0, 0, 0, 100, 1), lasts(60);
    MyEffect::AddCost(0, 0, 0, 100), lasts(20);
    MyEffect::AddPoint(0, 0, 0, 5, 1), lasts(30);
    MyEffect::AddMedal(0, 0, 0, 5), lasts(20);
    MyEffect::AddCasket(0, 0, 0, data::ItemData::ID_SEED_QUALITY), lasts(20);
    MyEffect::AddFirstClass(0, 0, 0), lasts(40);
    MyEffect::AddFireworks(100), lasts(61);
    MyEffect::AddBuild(*InHall(ChipModel::ID_BENCH)), lasts(10);
    MyEffect::AddHeal(*human), lasts(R::Effect::Heal()->Length());
    MyEffect::AddHuman(*human), lasts(10);
    MyEffect::AddCheckIn(0, 0, 0), lasts(R::Game::CheckIn()->Length());
    MyEffect::AddKirakira(0, 0, 0), lasts(R::Com::Kirakira()->Length());
    MyEffect::AddDestruct(0, 0, 0), lasts(R::Game::DestructRun()->Length());
    MyEffect::AddDebuff(0, 0, 0), lasts(3 * R::Effect::Debuff00()->Length());
    MyEffect::AddFinish(0, 0, 0), lasts(2 * R::Effect::EffectFinish()->Length());
    MyEffect::AddSpark(0, 0, 0), lasts(2 * R::Effect::Spark()->Length());
    MyEffect::AddSmoke(0, 0, 0), lasts(2 * R::Game::SowingSmoke()->Length() - 2);
    MyEffect::AddSmoke2(0, 0, 0), lasts(2 * R::Effect::Smoke3()->Length());
    // The effects made for this human must live out their time without him.
    human->Dispose();

    // One run checks all the effects in every frame: a life of 20 means still there after 19
    // frames and gone after 20. The loop ends at 61, the life of the fireworks.
    for (int32_t frame = 1; frame <= 61; frame++) {
        Frames();
        for (const auto& [effect, life] : lives)
            ASSERT_EQ(effect->IsDisposed(), frame >= life)
                << static_cast<int>(effect->Type) << " in " << frame;
    }

    Show(app().worldChart_);
    MyEffect::AddChartCity(*app().chart_().GetBuildings().at(0));
    MyEffect::AddChartPlane(0, 0, {50, 50}, 30);
    // Counts until both are gone, so 10 is the life of whichever lasts longer.
    EXPECT_EQ(Until([] { return app().worldChart_->GetObjects<MyEffect>().Length() == 0; }), 10);
}

TEST_F(AirportDrawingTest, FiguresAndEchoesGoUnderAWindow) {
    MyEffect::AddSurplus(0, 0, 100, 1);
    MyEffect::AddBuild(*InHall(ChipModel::ID_BENCH));
    MyEffect::AddFirstClass(0, 0, 0);
    // The window ends the surplus and the build effect long before their time: they would last 60
    // and 10 frames, and only 3 pass here.
    Cast<Screen>(forms().GetTopForm())->Push(String(u"?"));
    Frames(3);
    ASSERT_EQ(airport().GetObjects<MyEffect>().Length(), 1);
    EXPECT_EQ(airport().GetObject<MyEffect>()->Type, MyEffect::Types::FirstClass);
}

TEST_F(AirportDrawingTest, ARunwaysBalloonCountsTheFramesThatAreDrawn) {
    RunWay& runway = *airport().runways_.at(0);
    runway.SetFukidashi(ui::Fukidashi::MOOD_UP);
    // An id of -1 means that no balloon is left.
    EXPECT_EQ(Until([&] { return runway.fukidashiId_ == -1; }), 25);
}

TEST_F(AirportDrawingTest, ACarParkHasLampsAndTheMapFadesAtItsEdges) {
    airport().BuildParking(ChipModel::Get(ChipModel::ID_PARKING), 0, {22, 40});
    SetTime(1, 4, 23);
    std::vector<int32_t> greys;
    // The nine cells from 20, 38 to 22, 40, the last being where the car park was built. The
    // lowest byte of the colour is enough for a grey.
    for (const auto [x, y] : CellsOf({20, 38, 3, 3}))
        greys.push_back(airport().GetMapchip(x, y).GetLightingColor(0) & 0xFF);
    EXPECT_THAT(greys, ElementsAre(96, 64, 96, 96, 64, 96, 64, 64, 64));

    const auto alphaAt = [](int32_t xi, int32_t yi) {
        const PointF centre = airport().GetCellCenter(xi, yi);
        return airport().GetFadeAlpha(centre.X, centre.Y);
    };
    EXPECT_EQ(alphaAt(30, 30), 255);
    // About half of 255 at the border cells; anything from 112 to 142 passes.
    EXPECT_NEAR(alphaAt(0, 30), 127, 15);
    EXPECT_NEAR(alphaAt(30, airport().Height() - 1), 127, 15);
}

}  // namespace
}  // namespace tarnwick::map
