/*
 * Draws a facility's model, at full size or fitted into a given room. DrawModelWithin works out
 * how much space the ground, the building and its visible parts need, derives a scale and the
 * position of the lowest corner, and leaves the drawing to DrawModel.
 */
#include "game/form/windows/shared/ModelPicture.h"

#include <algorithm>

#include "framework/map/data/ChipObject.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"

namespace tarnwick::form {

using data::ChipModel;
using map::GameMap;
using velto::teskel::type::Point;
using velto::teskel::type::Rect;

namespace {

// The upper edge of its picture. Its staff may stand out above its walls.
int32_t TopOf(const ChipModel& model, int32_t frame) {
    // Smaller y values are higher up, so the minimum finds the highest edge. Hidden parts are left
    // out, since they would make the picture smaller for nothing.
    int32_t top = model.GetSeb()->GetPixelRect(frame).Y;
    for (const auto& part : model.Core()->GetFrameSet(frame)->Objects)
        if (part->Show)
            top = std::min(top, model.Core()->GetObjectSeb(part->Seb)->GetPixelRect(part->Frame).Y);
    return top;
}

}  // namespace

void DrawModel(Graphics& g, const ChipModel& model, int32_t frame, const Point& foot) {
    model.Draw(g, foot.X, foot.Y, 0, frame, data::Game().map_(), kStanding,
               ChipModel::Find(model.sampleGround_));
}

void DrawModelWithin(Graphics& g, const ChipModel& model, int32_t frame, const Rect& room) {
    // TopOf and the drawing need this picture, so a model without one draws nothing.
    if (!model.GetSeb()) return;
    const int32_t cells = model.GetWidthNum() + model.GetHeightNum();
    const float width = cells * GameMap::STEP_X;
    // Flat models need only the height of their ground. For taller ones the height runs from the
    // top edge to SIZE_H, the lower end of the ground.
    const float height = std::max(cells * GameMap::STEP_Y, GameMap::SIZE_H - TopOf(model, frame));
    // The tighter side decides, and 1 prevents enlarging: a picture of 120 by 80 in a room of 60
    // by 60 gets min(0.5, 0.75, 1) = 0.5.
    const float scale = std::min({room.Width / width, room.Height / height, 1.0f});
    // The width above counts only the ground, so a picture that reaches out at the sides is cut
    // off here.
    const auto inside = pushed::Clip(g, room.X, room.Y, room.Width, room.Height);
    const auto smaller = pushed::Scale(g, scale, scale < 1);
    // Rounded, so that neither its top nor its ground is cut off.
    const int32_t foot = ToInt(room.Y + (room.Height + height * scale) / 2 + 0.5f);
    DrawModel(g, model, frame, {room.Center().X, foot});
}

}  // namespace tarnwick::form
