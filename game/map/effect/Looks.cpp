/*
 * Turns the type of an effect into a row of plain functions: one that gives its life in frames and
 * one that draws it, together with the passes in which it is counted and shown. MyEffect fetches
 * the row through LookOf and calls these functions in its own passes. The functions keep nothing
 * themselves; they work from the effect's Frame, Position and Option, so the meaning of each
 * option must agree with the Add method that filled it. Small templates build the rows that differ
 * only in sprite set, speed or depth.
 */
#include "game/map/effect/Looks.h"

#include "base/teskel/graph/Graph.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/items/ItemData.h"
#include "game/game/Human.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::map::effect {
namespace {

using game::Human;
using ui::AppDraw;
using ui::GUtil;
using velto::teskel::graph::Graph;
using velto::teskel::ui::Matrix;
using velto::teskel::ui::Seb;
using Set = const Ref<Seb>& (*)();

// The effect must have been added with more than `index` options. Many types are added with none,
// so their rows must not use this.
int32_t Arg(const MyEffect& effect, int32_t index) {
    return static_cast<int32_t>(effect.Option[index]);
}

float FrameOf(const MyEffect& effect) {
    return static_cast<float>(effect.Frame);
}

// X and Y are made whole, while H keeps its fraction.
PointF WholePoint(const PointF& at) {
    return {static_cast<float>(ToInt(at.X)), static_cast<float>(ToInt(at.Y)), at.H};
}

// A fixed life in the form that Look::life asks for, so that a number can stand in the table.
template <int32_t kFrames>
int32_t Frames(const MyEffect&) {
    return kFrames;
}

// ---- A sprite set that plays once, each of its frames kEach times

template <Set kSet, int32_t kEach = 1>
int32_t LengthOf(const MyEffect&) {
    // The set is a function that is called only here and in the drawing, so the constexpr table
    // doesn't need the sprites themselves.
    return kSet()->Length() * kEach;
}

template <Set kSet, int32_t kEach, int32_t kNearer>
void DrawSet(Graphics& g, const MyEffect& effect) {
    // With 5 pictures of 2 frames each, frames 0 to 9 show pictures 0 to 4, and frame 10 would be
    // past the end. That is also the life which LengthOf gives.
    if (effect.Frame / kEach >= kSet()->Length()) return;
    g.SetDepth(effect.GetDepth() + kNearer);
    DrawAt(g, *kSet(), WholePoint(effect.Position), effect.Frame / kEach);
}

// kEach goes into both the life and the drawing, so the last picture gets its full time. With
// Pass::Update the frames go on whether or not the effect is drawn.
template <Set kSet, int32_t kEach = 1, int32_t kNearer = 0>
constexpr Look Plays(Pass counts) {
    return {counts, LengthOf<kSet, kEach>, Pass::Map, DrawSet<kSet, kEach, kNearer>};
}

// Uses the agent's present place and the height of its floor, not the effect's own position. When
// the agent is gone nothing is drawn, but the frames are counted in the update, so the effect
// still ends.
void DrawHeal(Graphics& g, const MyEffect& effect) {
    const auto human = As<Human>(effect.TrackObject);
    if (!human || human->IsDisposed()) return;
    g.SetDepth(human->GetDepth() + 1);
    DrawAt(g, *R::Effect::Heal(),
           {human->Position.X, human->Position.Y, static_cast<float>(human->GetFloorHeight())}, effect.Frame);
}

// ---- Figures and finds, which jump up and stay

float Risen(const MyEffect& effect) {
    // The height is taken off Y because the Over pass draws flat. The jump, from 2 to 10 units in
    // 4 frames, comes on top of it.
    return effect.Position.Y - effect.Position.H -
           static_cast<float>(Graph::Easing(2, 10, 4, effect.Frame, 80));
}

// Only for types added with a second option. AddCost gives a single one, which is why costs have a
// fixed life and their own drawing.
bool IsRecord(const MyEffect& effect) {
    return Arg(effect, 1) != 0;
}

int32_t LifeOfSum(const MyEffect& effect) {
    return IsRecord(effect) ? 60 : 20;
}

// It turns by 3 degrees a frame, so in the last of a record's 60 frames it stands at 177 degrees.
void DrawGlow(Graphics& g, const MyEffect& effect, float x, float y) {
    const auto turning =
        pushed::Transform(g, Matrix::Scale(0.5f, 0.5f, 0, 0).PreRotate(3 * FrameOf(effect), 0, 0));
    const auto shining = pushed::RenderMode(g, Graphics::OP_ADD, 64, 255);
    DrawAt(g, *R::Effect::EffectNew(), {x, y}, 0);
}

// The word for a record blinks at first.
void DrawSum(Graphics& g, const MyEffect& effect, const String& label) {
    constexpr int32_t kBlink = 10, kSteady = 50, kCommaFrame = 10;
    const float x = effect.Position.X, y = Risen(effect);
    const bool record = IsRecord(effect);
    // The glow comes first, so that the label and the figures lie over it.
    if (record) DrawGlow(g, effect, x + 3, y + 6);
    // A null label leaves the sum alone, as for plain money.
    if (!label.IsNull()) {
        const auto font = pushed::FontSize(g, record ? 10 : 8);
        g.SetColor(Graphics::WHITE);
        g.DrawStringBold(label, x, y - 2, record ? Graphics::GetColorOfRGB(60, 100, 200) : kBalloonBlue,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
    GUtil::DrawNumGold(g, Arg(effect, 0), x, y, Graphics::ANCHOR_CENTER);
    // The word shows in frames 0 to 9, 20 to 29 and 40 to 49 and is hidden in between. Frame 50
    // would fall into a hidden stretch (50 / 10 is odd), so kSteady keeps the word on until the
    // record ends at 60.
    if (!record || (effect.Frame < kSteady && effect.Frame / kBlink % 2 != 0)) return;
    // The sum is centred on x, so half its width leads to its right edge, where the word ends.
    // With a width of 40 that is x + 21.
    const float width = GUtil::GetNumWidth(g, R::Com::NumMoney(), u"", Arg(effect, 0), u"", 0, kCommaFrame);
    R::Com::Best()->DrawAnchor(g, x + width * 0.5f + 1, y - 7, 0, Graphics::ANCHOR_RIGHT);
}

void DrawMoney(Graphics& g, const MyEffect& effect) {
    DrawSum(g, effect, nullptr);
}

void DrawLandingFee(Graphics& g, const MyEffect& effect) {
    DrawSum(g, effect, form::Macro::LT(u"着陸料"));
}

void DrawCost(Graphics& g, const MyEffect& effect) {
    GUtil::DrawNumGold(g, Arg(effect, 0), effect.Position.X, Risen(effect), Graphics::ANCHOR_CENTER, 0,
                       R::Com::NumMoneyRed());
}

void DrawPoints(Graphics& g, const MyEffect& effect) {
    constexpr float kScale = 0.65f;
    GUtil::DrawNumPoint(g, Arg(effect, 0), effect.Position.X, Risen(effect), Graphics::ANCHOR_CENTER, true,
                        kScale, kScale);
}

void DrawCasket(Graphics& g, const MyEffect& effect) {
    AppDraw::DrawIcon(g, effect.Position.X - 7, Risen(effect), data::ItemData::Get(Arg(effect, 0)));
    // Frames 0 and 1 give -1, so the icon stands alone at first. Frames 2 and 3 show the first
    // picture of the spark, which stays at the starting place while the icon jumps.
    const int32_t spark = effect.Frame / 2 - 1;
    if (spark >= 0 && spark < R::Effect::Spark()->Length())
        DrawAt(g, *R::Effect::Spark(), effect.Position + PointF(0, 0, 4), spark);
}

void DrawTicket(Graphics& g, const MyEffect& effect) {
    // The ticket leaves at 37 and takes 3 frames to fade, which ends at the 40 frames of life in
    // its row. Change these numbers together.
    constexpr int32_t kFade = 3, kLeaving = 37;
    const int32_t frame = effect.Frame;
    // Drawn before the fade is set, so the glow keeps its own strength while the ticket comes and
    // goes.
    DrawGlow(g, effect, effect.Position.X, effect.Position.Y - effect.Position.H);
    const auto faded = Faded(g, frame < kLeaving ? Graph::Easing(0, 255, kFade, frame, 80)
                                                 : Graph::Easing(255, 0, kFade, frame - kLeaving, -80));
    // The ticket starts 5 units too low and slides up into place within 5 frames.
    const PointF settling(0, Graph::Easing(5.0f, 0.0f, 5.0f, FrameOf(effect), 80.0f));
    DrawAt(g, *R::Game::FirstclassTicket(), WholePoint(effect.Position) + settling, frame / 2);
}

// ---- Echoes: a pale copy of something grows and fades. With `growth`, it grows by the same amount at every
// zoom.

constexpr int32_t kEchoFrames = 10;

void Echo(Graphics& g, const MyEffect& effect, float growth, const PointF& pivot, float degrees,
          const auto& draw) {
    // Opacity falls from 128 in frame 0 to 8 in frame 8. In frame 9, the last of an echo's life,
    // it would be -7, so nothing is drawn.
    const int32_t opacity = 128 - 15 * effect.Frame;
    if (opacity <= 0) return;
    // Zoom is in percent. A growth of 1 doubles the copy at zoom 100, but makes it only 1.5 times
    // as large at zoom 200.
    const float scale = growth * 100 / static_cast<float>(effect.GetWorld().Camera().Zoom()) + 1;
    const auto faded = Faded(g, opacity);
    const auto swollen =
        pushed::Transform(g, Matrix::Scale(scale, scale, pivot.X, pivot.Y).PreRotate(degrees, 0, 0));
    draw();
}

void DrawAgentEcho(Graphics& g, const MyEffect& effect) {
    // Only the id was kept, so the agent is looked up anew for each drawing and may be gone by
    // then. The echo then shows nothing and still runs out.
    const auto human = effect.GetWorld().GetObject<Human>(effect.Option[0]);
    if (!human) return;
    const bool isPlane = human->type_ == Human::TYPE_PLANE;
    const PointF& at = human->Position;
    const int32_t x = ToInt(at.X), y = ToInt(at.Y - at.H - static_cast<float>(human->GetFloorHeight()));
    // A plane swells half as fast as a person: in frame 4 the growth is 1.1 for a plane and 2.2
    // for a person.
    Echo(g, effect, isPlane ? FrameOf(effect) * 0.15f + 0.5f : FrameOf(effect) * 0.3f + 1, {0, -4}, 0, [&] {
        if (!isPlane) return human->DrawChara(g, x, y);
        AppDraw::DrawPlane(g, static_cast<float>(x), static_cast<float>(y), 0, human->dir_, human->propFrame_,
                           *human->GetPlaneData(), human->GetColor(), AppDraw::PlaneBits::Plane, -1);
    });
}

// The copy grows around a point that lies `lift` above the middle of its cells.
void DrawModelEcho(Graphics& g, const MyEffect& effect, const VfMap::IChipModel& model, const Size& cells,
                   int32_t lift) {
    const VfMap& map = *effect.Map;
    // The building reaches from its anchor cell towards lower cell numbers, so these are its
    // outermost cells. For a single cell all four are the same.
    const Point left = map.GetCellPosition(1 - cells.Width, 0),
                right = map.GetCellPosition(0, 1 - cells.Height);
    const Point top = map.GetCellPosition(1 - cells.Width, 1 - cells.Height),
                bottom = map.GetCellPosition(0, 0);
    // The size of a cell is added because the far edge of the right and bottom cells counts, not
    // their corner. For one cell this gives the middle of that cell.
    const Point middle((map.SIZE_W() + right.X + left.X) / 2, (top.Y + bottom.Y + map.SIZE_H()) / 2 - lift);
    const Point at(effect.Position);
    // Dividing by the whole width lets small and large buildings gain the same number of units. At
    // zoom 100, a building 60 wide grows by 0.2 in frame 4, which is 12 units.
    Echo(g, effect, FrameOf(effect) * 3 / static_cast<float>(map.SIZE_W() + right.X - left.X), middle, 0,
         [&] { model.Draw(g, at.X, at.Y, at.H, Arg(effect, 1), map, 0, nullptr); });
}

// The options are the model and its frame, as AddEcho stores them. The size is asked for that
// frame, so both must come from the same building.
void DrawFacilityEcho(Graphics& g, const MyEffect& effect) {
    const auto& model = data::ChipModel::Get(Arg(effect, 0));
    DrawModelEcho(g, effect, model, model.GetSize(Arg(effect, 1)), 10);
}

void DrawCityEcho(Graphics& g, const MyEffect& effect) {
    const auto& model = data::ChartChip::Get(Arg(effect, 0));
    DrawModelEcho(g, effect, model, {model.sizeWidth_, model.sizeHeight_}, 0);
}

// The options are the sprite set, its picture and the angle in degrees, in the order of
// AddChartPlane.
void DrawChartPlaneEcho(Graphics& g, const MyEffect& effect) {
    const PointF at = WholePoint(effect.Position);
    Echo(g, effect, FrameOf(effect) * 0.3f + 1, {}, static_cast<float>(Arg(effect, 2)), [&] {
        DrawAt(g, *R::Chart::seb()[Arg(effect, 0)], {at.X, at.Y}, Arg(effect, 1));
    });
}

// Echoes are drawn in the Over pass but counted in the Map pass. They vanish when their world is
// no longer on the top form.
constexpr Look Echoes(void (*draw)(Graphics&, const MyEffect&)) {
    return {Pass::Map, Frames<kEchoFrames>, Pass::Over, draw, Bound::ToItsWorld};
}

// ---- Fireworks

constexpr int32_t kClimbFrames = 35;

// The trail gets thinner. At the top it is short and pale.
void DrawRocket(Graphics& g, int32_t frame, const PointF& at) {
    // Fading starts at frame 35 and lasts 5 frames, up to kBurstFrame, when the burst takes over.
    constexpr int32_t kFade = 5;
    const auto trail = R::Effect::FireworksRising()->Item(frame / 2 % 2, 0);
    const int32_t opacity = Graph::Easing(255, 0, kFade, frame - kClimbFrames, 0);
    const int32_t length = Graph::Easing(trail.H, 0, kFade, frame - kClimbFrames, 0);
    if (length <= 0) return;
    // The thinning runs earlier than the fading: full width at frame 30, half at 35, just when the
    // trail begins to pale and shorten.
    const float width =
        Graph::Easing(1.0f, 0.5f, float{kFade}, static_cast<float>(frame - kClimbFrames + kFade), 0.0f);
    const auto glowing = pushed::RenderMode(g, Graphics::OP_ADD, opacity, std::min(383 - opacity, 255));
    const auto thin = pushed::Transform(g, Matrix::Scale(width, 1, 0, 0));
    const PointF corner = at + PointF(Point(trail.X, trail.Y));
    // Only the first `length` rows of the picture are drawn, so the trail is cut off from below
    // instead of being squeezed.
    g.DrawImage(R::Effect::img()[trail.TexId], corner.X, corner.Y, trail.U, trail.V, trail.W, length);
}

void DrawFireworks(Graphics& g, const MyEffect& effect) {
    // The path is worked out anew from the height of the view. In a view 400 high, the rocket
    // climbs from 400 to 100 within 35 frames.
    const int32_t height = velto::framework::surface::VfGameView::GetInstance()->GetGameHeight();
    const PointF at(effect.Position.X,
                    static_cast<float>(Graph::Easing(height, height / 4, kClimbFrames, effect.Frame, 40)));
    if (effect.Frame < kBurstFrame) return DrawRocket(g, effect.Frame, at);
    // From frame 40 on, each picture of the burst lasts 2 frames. The life of 61 frames leaves
    // room for pictures 0 to 10.
    const int32_t burst = (effect.Frame - kBurstFrame) / 2;
    if (burst < R::Effect::Fireworks()->Length()) DrawAt(g, *R::Effect::Fireworks(), at, burst);
}

// In the order of the types.
// clang-format off
constexpr std::array kLooks{
    /* Default    */ Look{},
    /* Money      */ Look{Pass::Update, LifeOfSum, Pass::Over, DrawMoney, Bound::ToItsForm},
    /* Levelup    */ Look{},
    /* CheckIn    */ Plays<R::Game::CheckIn>(Pass::Update),
    /* Human      */ Echoes(DrawAgentEcho),
    /* Kirakira   */ Plays<R::Com::Kirakira>(Pass::Map),
    /* Destruct   */ Plays<R::Game::DestructRun>(Pass::Map),
    /* Smoke      */ Plays<R::Game::SowingSmoke, 2, 10>(Pass::Map),
    /* Point      */ Look{Pass::Update, Frames<30>, Pass::Over, DrawPoints, Bound::ToItsForm},
    /* Debuff     */ Plays<R::Effect::Debuff00, 3>(Pass::Map),
    /* Build      */ Echoes(DrawFacilityEcho),
    /* Heal       */ Look{Pass::Update, LengthOf<R::Effect::Heal>, Pass::Map, DrawHeal},
    /* Medal      */ Look{Pass::Update, Frames<20>, Pass::None, nullptr, Bound::ToItsForm},
    /* Finish     */ Plays<R::Effect::EffectFinish, 2, 1>(Pass::Update),
    /* ChartCity  */ Echoes(DrawCityEcho),
    /* ChartPlane */ Echoes(DrawChartPlaneEcho),
    /* Casket     */ Look{Pass::Update, Frames<20>, Pass::Over, DrawCasket},
    /* LandingFee */ Look{Pass::Update, LifeOfSum, Pass::Over, DrawLandingFee, Bound::ToItsForm},
    /* Cost       */ Look{Pass::Update, Frames<20>, Pass::Over, DrawCost, Bound::ToItsForm},
    /* Fireworks  */ Look{Pass::Screen, Frames<61>, Pass::Screen, DrawFireworks},
    /* Spark      */ Plays<R::Effect::Spark, 2>(Pass::Map),
    /* Smoke2     */ Plays<R::Effect::Smoke3, 2, 2>(Pass::Map),
    /* FirstClass */ Look{Pass::Update, Frames<40>, Pass::Over, DrawTicket},
};
// clang-format on
static_assert(kLooks.size() == static_cast<size_t>(MyEffect::Types::FirstClass) + 1);

}  // namespace

// The type is the index of its row. The assertion above compares only the number of rows, so a new
// type needs its row at the same place in the table as in the enum. An empty row is fine: its
// passes are None, which is never asked for, so its null functions aren't called.
const Look& LookOf(MyEffect::Types type) {
    return At(kLooks, static_cast<int32_t>(type));
}

}  // namespace tarnwick::map::effect
