// The drawing kit that screens, windows, balloons and agents share: labels, bars and gauges, the icon of
// every kind of record, people and aircraft. Its code lies in draw/, a file for each heading below. UI thread
// only.
#pragma once

#include <array>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/String.h"
#include "game/game/Human.h"

namespace tarnwick {

namespace velto::teskel::form {
class FormBase;
}
namespace velto::teskel::ui {
class Graphics;
class Image;
class Seb;
}  // namespace velto::teskel::ui
namespace velto::framework::ui {
class VfDataPack;
}
namespace data {
class AirlineData;
class AirplaneData;
class Character;
class ChipModel;
class GoodsData;
class ItemData;
class PartsData;
}  // namespace data
namespace game {
class Airplane;
class Parts;
}  // namespace game

namespace ui {

class AppDraw {
    using Costumes = game::Human::Costumes;
    using FormBase = velto::teskel::form::FormBase;
    using Graphics = velto::teskel::ui::Graphics;
    using Images = Array<Ref<velto::teskel::ui::Image>>;
    using Seb = velto::teskel::ui::Seb;

public:
    // ---- Labels

    static constexpr int32_t FILL_MARGIN_W = 4, FILL_MARGIN_H = 1;  // of an active label's highlight
    using Area = std::array<int32_t, 4>;                            // x, y, width, height

    // With `cursor`, a finger points at the label while `form` is on top. Returns the area in which it can be
    // touched.
    static Area DrawCommand(Graphics& g, const String& text, float x, float y, int32_t anchor, bool active,
                            int32_t margin, bool cursor, const FormBase& form, int32_t frame);
    // In a box of this width around x.
    static Area DrawCommand(Graphics& g, const String& text, float x, float y, float w, int32_t anchor,
                            bool active, bool cursor, const FormBase& form, int32_t frame);
    // Uses the digits of that set of R::Com, without a sign. Draws nothing for 0. Returns the left edge.
    static float DrawMoney(Graphics& g, float x, float y, int64_t value, int32_t anchor, int32_t seb,
                           bool yenMark);

    // What is drawn between these two calls was laid out for the whole width. It is squeezed into the gap
    // between the soft keys.
    static Graphics& BeginTempRender(Graphics& g);
    static Graphics& EndTempRender(Graphics& g, int32_t height);

    // ---- Bars and boxes, in plain colours

    static void DrawHumanBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t seb, int32_t value,
                             int32_t max, int32_t color);
    static void DrawPlainBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                             int32_t max, int32_t borderColor, int32_t backColor, int32_t fillColor) {
        DrawPlainBar(g, x, y, w, h, value, 0, max, borderColor, backColor, fillColor, 0);
    }
    static void DrawPlainBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                             int32_t value2, int32_t max, int32_t borderColor, int32_t backColor,
                             int32_t fillColor, int32_t fillColor2);
    static void Draw3DBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t darkColor,
                          int32_t lightColor, int32_t fillColor);
    static void DrawMeter(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t max, int32_t scaleNum,
                          bool reverse, int32_t anchor, int32_t height = 12);

    // `value` is the first row in sight, `maximum` the last of all, `largeChange` how many are in sight.
    static void DrawVerticalScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                   int32_t maximum, int32_t largeChange);
    static void DrawVerticalScroll2(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                    int32_t maximum, int32_t largeChange);
    static void DrawHorizontallScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                      int32_t maximum, int32_t largeChange);

    // The face in the first colour, the rim in the second.
    static void DrawFillArcRect(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t r,
                                int32_t r0, int32_t g0, int32_t b0, int32_t r1, int32_t g1, int32_t b1);
    using BoxColors = std::array<std::array<int32_t, 3>, 4>;  // outline, face, light and shade, as RGB
    static void Draw3DBox(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                          const BoxColors& colors);

    // ---- Gauges. A ratio is in percent.

    static void DrawBuildTime(Graphics& g, int32_t x, int32_t y, int64_t time, int64_t max, int32_t frame,
                              int32_t width);  // flat, and centred above the point
    static void DrawBuildGauge(Graphics& g, int32_t x, int32_t y, int64_t time, int64_t max, int32_t frame,
                               int32_t width);
    static void DrawTime(Graphics& g, int32_t x, int32_t y, int32_t width, int64_t time, int64_t max,
                         int32_t anchor);  // with the time that is left
    static void DrawGauge(Graphics& g, float x, float y, int32_t width, float ratio, int32_t color);
    static void DrawFriendshipGauge(Graphics& g, float x, float y, int32_t width, float ratio);
    static void DrawFairGauge(Graphics& g, float x, float y, int32_t width, float ratio);
    static void DrawStaminaGauge(Graphics& g, int32_t x, int32_t y, float value, int32_t max, int32_t anchor);
    // The first `count` of `max` fields are lit. With `active`, the next one is marked.
    static void DrawTuneGauge(Graphics& g, int32_t left, int32_t right, int32_t y, int32_t count, int32_t max,
                              bool active);

    // ---- Sprites, drawn in ways that their sets don't offer

    // Draws only a part of each layer, in thousandths of its width and height. Returns the right edge.
    static int32_t DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images,
                           int32_t frame, int32_t w1000, int32_t h1000, int32_t maxWidth = -1,
                           int32_t maxHeight = -1);
    // Draws another part of the image: the one that lies `ucnt` times the layer's width to the right, or
    // `vcnt` times its height below.
    static void DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images,
                        int32_t frame, int32_t ucnt);
    static void DrawSebV(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images,
                         int32_t frame, int32_t vcnt);
    static void DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb,
                        const Ref<velto::teskel::ui::Image>& image, int32_t frame);
    // With -1, a value stays as it is in the layer.
    static void DrawSebScale(Graphics& g, int32_t x, int32_t y, const Seb& seb, int32_t frame, int32_t width,
                             int32_t height) {
        DrawSebScale(g, x, y, width, height, seb, frame, -1, -1, -1, -1);
    }
    static void DrawSebScale(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, const Seb& seb,
                             int32_t frame, int32_t sx, int32_t sy, int32_t swidth, int32_t sheight);
    // Mirrors the places of the layers, but not their pictures.
    static void DrawSebReverse(Graphics& g, int32_t x, int32_t y, const Seb& seb, int32_t frame,
                               const Images& images);

    // ---- Icons, of about 16 pixels from their upper left corner

    static void DrawIcon(Graphics& g, float x, float y, int32_t icon);
    static void DrawIcon(Graphics& g, float x, float y, const velto::framework::ui::VfDataPack& pack);
    static void DrawIcon(Graphics& g, float x, float y, const data::ItemData& item);
    static void DrawIcon(Graphics& g, float x, float y, const data::AirlineData& airline);
    static void DrawIcon(Graphics& g, float x, float y, const data::ChipModel& model);
    // Colour -1 means the colour that the player has chosen.
    static void DrawIcon(Graphics& g, float x, float y, const data::AirplaneData& model, int32_t color,
                         int32_t size);
    // The goods as `model` serves them; with null, as the first model does that has them. `affinity` is a
    // frame of R::Com::Compati, or -1 for none.
    static void DrawIcon(Graphics& g, float x, float y, const data::GoodsData& goods,
                         const data::ChipModel* model, int32_t affinity);
    static void DrawIcon(Graphics& g, float x, float y, const data::PartsData& parts);
    static void DrawIcon(Graphics& g, float x, float y, const data::PartsData& parts, int32_t level,
                         int32_t size = 16);
    static void DrawIcon(Graphics& g, float x, float y, const game::Parts& parts, int32_t size = 16);
    static void DrawCompatiIcon(Graphics& g, float x, float y, int32_t frame, int32_t anchor);
    static void DrawGadget(Graphics& g, float x, float y, int32_t frame, int32_t gadgetId,
                           const data::GoodsData& goods, int32_t anchor);
    // As it stands in the world.
    static void DrawItem(Graphics& g, float x, float y, float h, const data::ItemData& item);

    // Draws the model in full size, with its origin at the point. By night it looks as by day.
    static void DrawChipModel(Graphics& g, const data::ChipModel& model, int32_t x, int32_t y,
                              bool nightEnable);
    static void DrawChipModel(Graphics& g, const data::ChipModel& model, int32_t x, int32_t y,
                              bool nightEnable, int32_t frame) {
        DrawChipModel(g, model, x, y, 0, nightEnable, frame);
    }
    static void DrawChipModel(Graphics& g, const data::ChipModel& model, int32_t x, int32_t y, int32_t h,
                              bool nightEnable, int32_t frame);
    static void RenderChipModel(Graphics& g, const data::ChipModel& model, int32_t x, int32_t y,
                                int32_t frame) {
        RenderChipModel(g, model, x, y, 0, frame);
    }
    static void RenderChipModel(Graphics& g, const data::ChipModel& model, int32_t x, int32_t y, int32_t h,
                                int32_t frame);

    // ---- People, standing on the point. `sebId` is a pose of R::Body.

    static void DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame,
                          const game::Human& human);
    static void DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame,
                          const game::Human& human, Costumes costume);
    // With null and -1, nothing is held and there is no backpack.
    static void DrawChara(Graphics& g, float x, float y, int32_t sebId, int32_t frame,
                          const data::Character& chara, Costumes costume = Costumes::Plain,
                          const map::human::Gadget* gadget = nullptr, int32_t backpack = -1);
    // For characters who have a face of their own for talks. `seb` is a pose of R::Resident.
    static void DrawResident(Graphics& g, int32_t x, int32_t y, int32_t seb, int32_t frame, int32_t id);
    static void DrawResident(Graphics& g, int32_t x, int32_t y, int32_t seb, int32_t frame,
                             const data::Character& chara);

    // ---- Aircraft, h above the point

    struct PlaneBits {
        static constexpr int32_t Shadow = 1, Plane = 2, All = Shadow | Plane, Lamp = 4;
    };
    static void DrawPlane(Graphics& g, float x, float y, float h, const game::Human& plane);
    static void DrawPlane(Graphics& g, float x, float y, float h, int32_t dir, int32_t propFrame,
                          const game::Airplane& airplane, int32_t bits);
    // With -1 for `beaconFrame`, no light blinks.
    static void DrawPlane(Graphics& g, float x, float y, float h, int32_t dir, int32_t propFrame,
                          const data::AirplaneData& model, int32_t color, int32_t bits, int32_t beaconFrame);
};

}  // namespace ui
}  // namespace tarnwick
