// How to play. The engine turns the pages; over the last one floats the company's balloon.
#include "base/teskel/type/Dir.h"
#include "framework/form/engine/VfManualFormEngine.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/story/ManualData.h"
#include "game/form/windows/WindowKind.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::manual {
namespace {

using data::AirplaneData;
using data::ManualData;
using ui::AppDraw;
using velto::framework::form::engine::VfManualFormEngine;

// Hands the pages of the how-to-play text to an engine, which does the paging, so the window needs
// no update function of its own. Draw only adds the balloon on the last page.
void Prepare(SubForm& w) {
    w.SetEngine(New<VfManualFormEngine>(ManualData::Get(ManualData::ID_HOW_TO_PLAY).texts_));
}

void Draw(const SubForm& w, Graphics& g) {
    const auto book = w.GetEngine<VfManualFormEngine>();
    // Stands before the test for the last page because it is needed on the earlier ones too.
    TakeAnyTap();
    if (!book->IsLastPage()) return;
    const AirplaneData& balloon = AirplaneData::Get(AirplaneData::ID_VELTOBALLOON);
    // Alternates between frames 2 and 3 every ten counts of draw_: 0 to 9 give 2, 10 to 19 give 3,
    // and 20 gives 2 again.
    const int32_t propeller = 2 + w.draw_ / 10 % 2;
    float x = kMiddle, ground = book->WndInfo.Box.Bottom - 55;
    const auto betweenTheLines = pushed::Scale(g, 0.6f);
    const auto together = pushed::LocalCoordinates(g, x, ground);
    AppDraw::DrawPlane(g, x, ground, 0, velto::teskel::type::Dir::RIGHT, propeller, balloon,
                       balloon.GetColor(), AppDraw::PlaneBits::Plane, -1);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .draw = Draw};

}  // namespace tarnwick::form::manual
