/*
 * Shows a touch by drawing the touched thing once more, growing and fading. Draw derives a step
 * from the time since the touch and picks the drawing by the kind that was touched. Cells of the
 * map and of the chart share Swell, which puts them where the view shows them, while a build tab
 * works out its own rectangle. The pace follows the clock and not the number of frames.
 */
#include "game/surface/TouchEffect.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/chart/ChartMap.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/ChartChip.h"
#include "game/form/GameFormBase.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::surface {

using ui::AppData;
using velto::teskel::type::Point;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Matrix;
namespace pushed = velto::teskel::ui::pushed;

namespace {

// What `draw` shows grows around the middle and fades.
template <class Draw>
void Swell(Graphics& g, const TouchEffect::SurfaceBase& surface, const Point& middle, int32_t zoom,
           int32_t step, Draw draw) {
    // These fit the last step in Draw: the strength falls from 128 to 8 at step 8, while the size
    // grows from 1 to 1.4. A ninth step would make the strength negative.
    constexpr int32_t kFirstStrength = 128, kFadeOfStep = 15;
    const float scale = surface.scaleRatio_ / 100, grown = 1 + 0.05f * step, zoomed = zoom / 100.f;
    // The order matters. The content is scaled and moved to the surface, then grown around its
    // middle, whose position is given before the zoom, and only then zoomed from the surface's
    // corner. The last move makes up for the zoom around VIEW_Y: at zoom 50 it is half of VIEW_Y,
    // at 100 nothing.
    Matrix matrix = Matrix::Scale(scale, scale, 0, 0);
    matrix.PostTranslate(surface.x_, surface.y_)
        .PostScale(grown, grown, surface.x_ + ToInt(scale * middle.X), surface.y_ + ToInt(scale * middle.Y))
        .PostScale(zoomed, zoomed, surface.x_, surface.y_)
        .PostTranslate(0, scale * (1 - zoomed) * form::GameFormBase::VIEW_Y);

    // Matrix and filter are copied here, before they change, and put back even if draw throws. The
    // opacity is declared later and so ends first.
    const Finally restore([&g, matrix = g.GetMatrix(), filter = g.IsLinearFilter()] {
        g.SetMatrix(matrix);
        g.LinearFilter(filter);
    });
    g.SetMatrix(matrix);
    g.LinearFilter(true);
    const auto fading = pushed::Opacity(g, kFirstStrength - kFadeOfStep * step);
    draw();
}

}  // namespace

const TypeInfo& TouchEffect::Type() {
    static const TypeInfo type = TypeInfo::Class<TouchEffect>(u"surface.TouchEffect", &VfTouchEffect::Type());
    return type;
}

void TouchEffect::Draw(Graphics& g) {
    constexpr int64_t kStepMillis = 50, kLastStep = 8;
    // A touch 120 ms ago is at step 2. Step 8 ends after 450 ms, and from then on the game's own
    // effects draw nothing.
    const int64_t step = (java::lang::JSystem::CurrentTimeMillis() - time_) / kStepMillis;
    const auto draw = id_ == ID_BUILDTAB     ? &TouchEffect::DrawBuildTab
                      : id_ == ID_MAPCHIP    ? &TouchEffect::DrawMapChip
                      : id_ == ID_CHART_CHIP ? &TouchEffect::DrawChartChip
                                             : nullptr;
    if (draw && step <= kLastStep) (this->*draw)(g, static_cast<int32_t>(step));
    // A kind with a drawing of its own doesn't fall back to the framework's effect, even when its
    // time is over. People get neither.
    if (!draw && id_ != ID_HUMAN) VfTouchEffect::Draw(g);
}

void TouchEffect::DrawMapChip(Graphics& g, int32_t step) const {
    using map::GameMap;
    const auto& chosen = std::get<std::vector<int32_t>>(arg_);
    AppData& game = AppData::GetInstance();
    // The argument holds the two coordinates of the cell and then the model. The checked access to
    // the third entry also vouches for the first two.
    const data::ChipModel& model = data::ChipModel::Get(chosen.at(2));
    const Point cell = game.map_().GetCellPosition(chosen[0], chosen[1]);
    // Raised ground appears higher on the screen, so its height is taken off.
    const int32_t top = cell.Y - game.map_().GetMapchip(chosen[0], chosen[1]).GetFloorHeight();
    // The middle of the whole building, not of its cell. For a size of 1 by 1 both corrections are
    // 0. With width 2 and height 1 it moves half a STEP_X to the left and half a STEP_Y up.
    const Point middle(
        cell.X + GameMap::STEP_X + (model.sizeHeight_ - model.sizeWidth_) * GameMap::STEP_X / 2,
        top + GameMap::STEP_Y + (2 - model.sizeWidth_ - model.sizeHeight_) * GameMap::STEP_Y / 2);
    Swell(g, *surface_, middle, game.world_->Camera().Zoom(), step, [&] {
        ui::AppDraw::DrawChipModel(g, model, cell.X, top, false);
        R::Game::Select()->Draw(g, cell.X, top, 0, -1);
    });
}

void TouchEffect::DrawChartChip(Graphics& g, int32_t step) const {
    using chart::ChartMap;
    const auto& chosen = std::get<std::vector<int32_t>>(arg_);
    AppData& game = AppData::GetInstance();
    // Here the third entry is the chip and the fourth its frame. Reading the fourth with a check
    // covers the others.
    const int32_t frame = chosen.at(3);
    const Point cell = game.chart_().GetCellPosition(chosen[0], chosen[1]);
    const int32_t top = cell.Y - game.chart_().GetMapchip(chosen[0], chosen[1]).GetFloorHeight();
    Swell(g, *surface_, {cell.X + ChartMap::STEP_X, top + ChartMap::STEP_Y},
          game.worldChart_->Camera().Zoom(), step, [&] {
              data::ChartChip::Get(chosen[2]).GetSeb()->Draw(g, cell.X, top, frame, -1);
              R::Game::Select()->Draw(g, cell.X, top, 0, -1);
          });
}

// The chosen tab grows and fades.
void TouchEffect::DrawBuildTab(Graphics& g, int32_t step) const {
    constexpr int32_t kChosen = 1, kGrowthOfStep = 3, kFirstStrength = 180, kFadeOfStep = 20;
    const velto::teskel::ui::Sprite tab = R::Com::Grbar()->GetSprite(kChosen, 0);
    // The growth is added to the whole width and height, and half of it is taken off the position,
    // so the tab stays centred. At scale 1, step 8 adds 24 pixels, 12 on each side, and the
    // strength is down to 20.
    const float scale = surface_->scaleRatio_ / 100, grown = scale * (kGrowthOfStep * step);
    g.SetRenderMode(Graphics::OP_ADD, kFirstStrength - kFadeOfStep * step);
    const Finally restore([&] { g.SetRenderMode(); });
    g.DrawScaledImage(R::Com::Grbar()->GetImage(tab.TexId), scale * (x_ + tab.X) + surface_->x_ - grown / 2,
                      scale * (y_ + tab.Y) + surface_->y_ - grown / 2, scale * tab.W + grown,
                      scale * tab.H + grown, tab.U, tab.V, tab.W, tab.H);
}

}  // namespace tarnwick::surface
