/*
 * Creates effects, hands them to the world of a map and carries them through the passes of a
 * frame. The Add methods pack what the drawing will need into Option, and the callbacks then let
 * the row from LookOf decide what happens in which pass. Drawing comes before counting, and the
 * count that reaches the effect's life disposes of it. lastPainted_ links drawing and updating: it
 * tells OnUpdate when an effect that is counted by drawing has been left undrawn.
 */
#include "game/map/effect/MyEffect.h"

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "game/R.h"
#include "game/chart/ChartMap.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/effect/Looks.h"
#include "game/ui/AppData.h"

namespace tarnwick::map::effect {
namespace {

using ui::AppData;
using velto::teskel::form::FormManagerBase;
using velto::teskel::ui::IApplication;
using Longs = Array<int64_t>;

// The model and frame are copied into the options, so the echo doesn't need the building later. It
// goes into the building's own map, which may be the airport or the chart.
void AddEcho(MyEffect::Types type, const VfBuilding& building) {
    const VfMapChip& anchor = building.Mapchip();
    MyEffect::Add(RefTo(&building.Map()), type, Point(anchor.X(), anchor.Y(), anchor.GetGroundHeight()),
                  nullptr, Longs::Of({building.ModelId(), building.Frame()}));
}

void CountFrame(MyEffect& effect, Pass pass) {
    const Look& look = LookOf(effect.Type);
    // The pass is compared first, so a frame is counted only in the effect's own pass, and the
    // null `life` of an empty row isn't called. With a life of 20, the twentieth count ends the
    // effect.
    if (look.counts == pass && ++effect.Frame >= look.life(effect)) effect.Dispose();
}

void DrawPass(Graphics& g, MyEffect& effect, Pass pass) {
    const Look& look = LookOf(effect.Type);
    // Drawn before it is counted, so that frame 0 is seen.
    if (look.shows == pass) look.draw(g, effect);
    CountFrame(effect, pass);
}

}  // namespace

Ref<MyEffect> MyEffect::Make(const Ref<VfMap>& map, Types type, const PointF& pos, Human* track,
                             const Longs& option) {
    const auto effect = New<MyEffect>(map);
    effect->Type = type;
    // A new effect counts as just drawn. Otherwise OnUpdate could count frames before its first
    // drawing.
    effect->lastPainted_ = IApplication::TotalFrames();
    effect->Position = pos;
    effect->Option = option;
    // The distance to the agent at this moment is kept while it moves.
    if (track) effect->SetTracking(RefTo(track), pos - track->Position);
    // The row for Levelup is empty, so neither its pictures nor its end come from the table.
    if (type == Types::Levelup) effect->Seb = R::Com::Levelup();
    return effect;
}

Ref<MyEffect> MyEffect::Add(const Ref<VfMap>& map, Types type, const PointF& pos, Human* chara,
                            const Longs& option) {
    const auto effect = Make(map, type, pos, chara, option);
    // Set only here. An effect that comes from Make alone has no form, and OnDraw doesn't end it
    // when another form opens.
    effect->form_ = FormManagerBase::Current().Get();
    return map->GetWorld().Add(effect);
}

Ref<MyEffect> MyEffect::Add(Types type, const PointF& pos, Human* chara, const Longs& option) {
    return Add(RefTo(&AppData::GetInstance().map_()), type, pos, chara, option);
}

Ref<MyEffect> MyEffect::AddAt(Types type, int32_t x, int32_t y, int32_t h, const Longs& option) {
    return Add(type, Point(x, y, h), nullptr, option);
}

void MyEffect::AddSurplus(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best) {
    // Only the lowest bit counts: 3 is a record, 2 is not.
    AddAt(Types::Money, x, y, h, Longs::Of({value, best & 1}));
}

void MyEffect::AddLandingFee(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best) {
    AddAt(Types::LandingFee, x, y, h, Longs::Of({value, best & 1}));
}

void MyEffect::AddPoint(int32_t x, int32_t y, int32_t h, int32_t value, int32_t best) {
    AddAt(Types::Point, x, y, h, Longs::Of({value, best & 1}));
}

void MyEffect::AddCost(int32_t x, int32_t y, int32_t h, int32_t value) {
    AddAt(Types::Cost, x, y, h, Longs::Of({value}));
}

void MyEffect::AddMedal(int32_t x, int32_t y, int32_t h, int32_t value) {
    AddAt(Types::Medal, x, y, h, Longs::Of({value}));
}

void MyEffect::AddSmoke(int32_t x, int32_t y, int32_t h) {
    // The row for Smoke gives each picture 2 frames, so this start must change along with it.
    AddAt(Types::Smoke, x, y, h)->Frame = 2;  // without its first picture
}

void MyEffect::AddCasket(int32_t x, int32_t y, int32_t h, int32_t itemId) {
    AddAt(Types::Casket, x, y, h, Longs::Of({itemId}));
}

// The two numbers are ignored; the place is that of the agent, which it then follows.
void MyEffect::AddLevelUp(int32_t, int32_t, Human& chara) {
    Add(Types::Levelup, chara.Position, &chara, nullptr);
}

void MyEffect::AddHeal(Human& human) {
    // The agent must be tracked, because the drawing finds it through TrackObject.
    Add(Types::Heal, human.Position, &human, nullptr);
}

// Only the id is passed on. The echo looks the agent up in the airport's world, so the agent has
// to be there to be seen.
void MyEffect::AddHuman(const Human& human) {
    Add(Types::Human, human.Position + PointF(0, 0, static_cast<float>(human.GetFloorHeight())), nullptr,
        Longs::Of({human.Id()}));
}

void MyEffect::AddBuild(const Building& building) {
    AddEcho(Types::Build, building);
}

void MyEffect::AddChartCity(const chart::Building& city) {
    AddEcho(Types::ChartCity, city);
}

void MyEffect::AddChartPlane(int32_t planseSeb, int32_t planeFrame, const PointF& pos, float angle) {
    // Goes into the chart's map instead of the airport's. The options hold whole numbers, so the
    // angle loses its fraction.
    Add(RefTo(&AppData::GetInstance().chart_()), Types::ChartPlane, pos, nullptr,
        Longs::Of({planseSeb, planeFrame, ToInt(angle)}));
}

// ---- Its passes

void MyEffect::OnUpdate() {
    CountFrame(*this, Pass::Update);
    // Some effects count their frames when they are drawn. While nothing is drawn, they are counted here,
    // because they would never end.
    const int32_t before = IApplication::TotalFrames() - 1;
    // An effect last drawn in frame 100 is left alone in 101. In 102, if 101 brought no drawing,
    // one frame is counted.
    if (lastPainted_ >= before) return;
    // Noting the previous frame as drawn keeps a second update in the same frame from counting
    // again.
    lastPainted_ = before;
    for (const Pass pass : {Pass::Map, Pass::Screen})
        CountFrame(*this, pass);
}

void MyEffect::OnDynamicRender(Graphics& g) {
    // Noted for all types, even those that show nothing in this pass.
    lastPainted_ = IApplication::TotalFrames();
    DrawPass(g, *this, Pass::Map);
}

void MyEffect::OnDraw(Graphics& g) {
    const Bound bound = LookOf(Type).bound;
    const auto* top = FormManagerBase::Top().Get();
    // Ended before drawing, so a sum is never drawn over the newly opened form. An echo is checked
    // only after drawing and so appears one last time.
    if (bound == Bound::ToItsForm && form_ && form_ != top) return Dispose();
    DrawPass(g, *this, Pass::Over);
    if (bound == Bound::ToItsWorld && GetWorld().Form() != top) Dispose();
}

void MyEffect::OnDraw2D(Graphics& g) {
    DrawPass(g, *this, Pass::Screen);
    // DrawPass has just counted the frame, so the bomb sounds once, right before the first picture
    // of the burst is drawn.
    if (Type == Types::Fireworks && Frame == kBurstFrame) AppData::PlaySe(R::Sound::BOMB);
}

}  // namespace tarnwick::map::effect
