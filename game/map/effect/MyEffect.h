// The short animations of the airport and the route chart: sums that rise over a customer, smoke, sparks, the
// swelling image of what was just touched or built, fireworks. One class serves them all: a row for each type
// in Looks.cpp tells how long it lives and how it is drawn.
#pragma once

#include "framework/effect/Effect.h"
#include "game/map/Words.h"

namespace tarnwick {

namespace velto::teskel::form {
class FormBase;
}
namespace chart {
class Building;
}

namespace map::effect {

class MyEffect : public velto::framework::effect::Effect {
    using Human = game::Human;

public:
    enum class Types : int32_t {
        Default,
        Money,
        Levelup,
        CheckIn,
        Human,
        Kirakira,
        Destruct,
        Smoke,
        Point,
        Debuff,
        Build,
        Heal,
        Medal,
        Finish,
        ChartCity,
        ChartPlane,
        Casket,
        LandingFee,
        Cost,
        Fireworks,
        Spark,
        Smoke2,
        FirstClass
    };

    using Effect::Effect;
    // With `track`, it moves with that agent. `Add` puts it into the map's world, or into the airport's if
    // there is no map.
    static Ref<MyEffect> Make(const Ref<VfMap>& map, Types type, const PointF& pos, Human* track,
                              const Array<int64_t>& option);
    static Ref<MyEffect> Add(const Ref<VfMap>& map, Types type, const PointF& pos, Human* chara,
                             const Array<int64_t>& option);
    static Ref<MyEffect> Add(Types type, const PointF& pos, Human* chara, const Array<int64_t>& option);

    // ---- Figures. With `best` odd it is a record, which glows and stays longer.

    static void AddSurplus(int32_t x, int32_t y, int32_t value, int32_t best) {
        AddSurplus(x, y, 0, value, best);
    }
    static void AddSurplus(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best);
    static void AddLandingFee(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best);
    static void AddPoint(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best);
    static void AddCost(int32_t x, int32_t y, int32_t h, int32_t value);
    static void AddMedal(int32_t x, int32_t y, int32_t h, int32_t value);

    // ---- At a point

    static void AddCheckIn(int32_t x, int32_t y, int32_t h) { AddAt(Types::CheckIn, x, y, h); }
    static void AddKirakira(int32_t x, int32_t y, int32_t h) { AddAt(Types::Kirakira, x, y, h); }
    static void AddDestruct(int32_t x, int32_t y, int32_t h) { AddAt(Types::Destruct, x, y, h); }
    static void AddDebuff(int32_t x, int32_t y, int32_t h) { AddAt(Types::Debuff, x, y, h); }
    static void AddSpark(int32_t x, int32_t y, int32_t h) { AddAt(Types::Spark, x, y, h); }
    static void AddFinish(int32_t x, int32_t y, int32_t h) { AddAt(Types::Finish, x, y, h); }
    static void AddFirstClass(int32_t x, int32_t y, int32_t h) { AddAt(Types::FirstClass, x, y, h); }
    static void AddSmoke(int32_t x, int32_t y, int32_t h);
    static void AddSmoke2(int32_t x, int32_t y, int32_t h) { AddAt(Types::Smoke2, x, y, h); }
    static void AddCasket(int32_t x, int32_t y, int32_t h, int32_t itemId);
    static void AddFireworks(int32_t x) { AddAt(Types::Fireworks, x, 0, 0); }  // x of the view

    // ---- At something

    static void AddLevelUp(int32_t, int32_t, Human& chara);
    static void AddHeal(Human& human);
    static void AddHuman(const Human& human);
    static void AddBuild(const Building& building);
    static void AddChartCity(const chart::Building& city);
    static void AddChartPlane(int32_t planseSeb, int32_t planeFrame, const PointF& pos, float angle);

    Types Type = Types::Default;
    // The form in which it was added. Sums disappear when another form opens over it. The pointer is only
    // compared.
    const velto::teskel::form::FormBase* form_ = nullptr;

protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;
    void OnDraw(Graphics& g) override;
    void OnDraw2D(Graphics& g) override;

private:
    int32_t lastPainted_ = 0;  // frame of the application

    static Ref<MyEffect> AddAt(Types type, int32_t x, int32_t y, int32_t h,
                               const Array<int64_t>& option = nullptr);
};

}  // namespace map::effect
}  // namespace tarnwick
