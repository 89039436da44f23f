#include "game/form/windows/shared/ModelPicture.h"

#include "game/data/facilities/ChipModel.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {

using velto::teskel::type::Rect;

void DrawModelWithin(Graphics& g, const data::ChipModel& model, int32_t frame, const Rect& room) {
    const auto sprites = model.GetSeb();
    const Rect seen = sprites ? sprites->GetPixelRect(frame) : Rect();
    if (seen.Width < 1 || seen.Height < 1) return;
    const float scale = std::min({1.0f * room.Width / seen.Width, 1.0f * room.Height / seen.Height, 1.0f});
    int32_t x = room.Center().X, y = room.Center().Y;
    const auto smaller = pushed::Scale(g, scale, scale < 1);
    const auto together = pushed::LocalCoordinates(g, x, y);
    ui::AppDraw::DrawChipModel(g, model, x - seen.Center().X, y - seen.Center().Y, false, frame);
}

}  // namespace tarnwick::form
