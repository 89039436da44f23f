// Aircraft: the body in its paint, the parts that all paints share, the shadow on the ground, and the lights.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "game/R.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/game/flights/Airplane.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;
using data::AirplaneData;
using velto::teskel::graph::Graph;
using PlaneBits = AppDraw::PlaneBits;

namespace {

// The frames of one direction lie side by side, so direction 2 with propeller frame 3 is frame 2 *
// 5 + 3 = 13.
constexpr int32_t kFramesOfDirection = 5;
// Special values in place of an image's number: the mark for the beacon, and the first of the images that all
// models share.
constexpr int32_t kBeaconMark = -10, kSharedParts = 100;
// The beacon is lit in one frame of twenty: 10, 30, 50 and so on. A beaconFrame of -1 leaves the
// remainder -1, so it never lights.
constexpr int32_t kBlinkEvery = 20, kBlinkAt = 10;
constexpr float kWheelsIn = 20, kShadowGone = 90;  // heights

// The values of a single drawing. The point x, y lies on the ground: the shadow is drawn there,
// and the body h higher. The model is held by reference, so it has to outlive the object.
struct Flying {
    const AirplaneData& model;
    int32_t color, bits;
    float x, y, h;

    // Numbers below 100 mean the model's image in the chosen colour. Higher ones index the shared
    // images directly, without subtracting 100. Negative marks would also end up with the model's
    // image, so Draw skips them first.
    Ref<Image> ImageOf(const Sprite& layer) const {
        return layer.TexId < kSharedParts ? model.GetImage(color) : R::Airplane::img()[layer.TexId];
    }

    // The shadow is drawn without the light of the night, which would make it even darker.
    void DrawShadow(Graphics& g, const Sprite& layer) const {
        // The shadow is strongest, at 150, on the ground and has faded to 0 at height 90. In
        // additive mode the source ratio scales it as a percentage, so a ratio of 50 turns 150
        // into 75.
        int32_t strength = ToInt(Graph::Easing(150.f, 0.f, kShadowGone, h, 0.f));
        if (g.GetRenderModeOperator() == Graphics::OP_ADD)
            strength = g.GetRenderModeSrcRatio() * strength / 100;
        if (strength == 0) return;
        // The last argument is the condition: only the light blend is switched off, and another
        // blend mode, such as the additive one above, stays in force.
        const auto unlit =
            pushed::BlendMode(g, Graphics::BLEND_NONE, 0, g.GetBlendMode() == Graphics::BLEND_LIGHT);
        const auto faint = pushed::Opacity(g, strength, strength < 255);
        DrawLayer(g, ImageOf(layer), x, y, layer);
    }

    // Draws one layer of the body and, when the lamps are on, the lamp image of the same colour
    // over it at the same place. The lamp image is drawn without blending. Shared parts have no
    // lamp image of their own, and a model may have none either.
    void DrawPart(Graphics& g, const Sprite& layer) const {
        DrawLayer(g, ImageOf(layer), x, y - h, layer);
        if (!(bits & PlaneBits::Lamp) || layer.TexId >= kSharedParts || !model.GetLampImage(color)) return;
        const auto unlit = pushed::BlendMode(g, Graphics::BLEND_NONE, 0);
        DrawLayer(g, model.GetLampImage(color), x, y - h, layer);
    }

    void Draw(Graphics& g, int32_t frame, int32_t beaconFrame) const {
        const std::vector<Sprite> layers = R::Airplane::seb()[model.image_]->GetSprites(frame);
        const data::Ints &shadows = model.parts_[AirplaneData::PARTS_SHADOW],
                         &wheels = model.parts_[AirplaneData::PARTS_TIRE];
        // The lists of parts hold positions in the list of layers, not image numbers. The value -1
        // matches no layer, so a model without a shadow needs no further test.
        const int32_t shadow = shadows.Length() > 0 ? shadows[0] : -1;
        const int32_t retracted = h > kWheelsIn && wheels.Length() > 0 ? wheels.Length() : -1;
        // The layer with the beacon mark is never drawn as an image. It only tells where the light
        // sits in this frame.
        const auto beacon = std::ranges::find(layers, kBeaconMark, &Sprite::TexId);
        const bool blinks =
            bits & PlaneBits::Lamp && beacon != layers.end() && beaconFrame % kBlinkEvery == kBlinkAt;
        const auto shine = [&](Seb& light, float atX, float atY) {
            const auto unlit = pushed::BlendMode(g, Graphics::BLEND_NONE, 0);
            light.Draw(g, atX, atY, 0, -1);
        };

        MarkedDepth depth(g);
        for (int32_t i = 0; i < std::ssize(layers); i++) {
            const Sprite& layer = layers[i];
            // The shadow layer depends on its own bit and all other layers on the Plane bit, so a
            // caller can have the body without the shadow.
            if (!(bits & (i == shadow ? PlaneBits::Shadow : PlaneBits::Plane))) continue;
            if (layer.TexId == Sprite::TEXID_HIDERECT) depth.Follow(x, y, layer);
            if (layer.TexId < 0 || i == retracted) continue;
            i == shadow ? DrawShadow(g, layer) : DrawPart(g, layer);
            // The reflection appears only when the plane is on the ground. It comes right after
            // the shadow, so layers that follow are drawn over it.
            if (i == shadow && blinks && h < 1) shine(*R::Lamp::Reflection(), x, y);
        }
        // The beacon comes after the loop so that no layer covers it, and it rises with the body
        // by h.
        if (blinks) shine(*R::Lamp::Beacon(), x + beacon->X, y + beacon->Y - h);
    }
};

}  // namespace

void AppDraw::DrawPlane(Graphics& g, float x, float y, float h, const game::Human& plane) {
    AppData& game = AppData::GetInstance();
    const auto cell = game.map_()._getCellLocation(x, y);
    // Outside the map there is only the body. The shadow and the lamps need a cell of the map
    // beneath the plane.
    int32_t bits = PlaneBits::Plane;
    if (game.map_().CheckDataRange(cell.Xi, cell.Yi))
        bits = PlaneBits::All | (game.CheckLighting() ? PlaneBits::Lamp : 0);
    DrawPlane(g, x, y, h, plane.dir_, plane.propFrame_, *plane.GetPlaneData(), plane.GetColor(), bits,
              plane.beaconFrame_);
}

// An airplane without a colour of its own, marked by -1, takes that of its owner, who must then
// exist. The beacon stays dark here, whatever the bits say.
void AppDraw::DrawPlane(Graphics& g, float x, float y, float h, int32_t dir, int32_t propFrame,
                        const game::Airplane& airplane, int32_t bits) {
    const int32_t color = airplane.color_ != -1 ? airplane.color_ : airplane.owner_->GetColor(-1);
    DrawPlane(g, x, y, h, dir, propFrame, *airplane.data_, color, bits, -1);
}

void AppDraw::DrawPlane(Graphics& g, float x, float y, float h, int32_t dir, int32_t propFrame,
                        const AirplaneData& model, int32_t color, int32_t bits, int32_t beaconFrame) try {
    Flying{model, color, bits, x, y, h}.Draw(g, dir * kFramesOfDirection + propFrame, beaconFrame);
} catch (const std::exception&) {
    // The name tells which model's data failed. The exception goes on to the caller, so the log
    // doesn't hide the failure.
    velto::teskel::util::Log::Info(u"DrawPlane:" + model.name_);
    throw;
}

}  // namespace tarnwick::ui
