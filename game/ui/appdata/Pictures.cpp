// The pictures that depend on how the game stands, and a badge that many windows draw.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "game/R.h"
#include "game/S.h"
#include "game/resource/Atlases.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using resource::Resource;

void AppData::LoadSeasonResource() {
    // Noted before the early return, so that the season is known even where no picture is loaded.
    const int32_t season = Resource::loadedChipResourceSeason_ = GetSeason();
    if (!R::SeasonChip::Resource()) return;  // a program that draws nothing
    resource::LoadSeasonAtlas(season);
    // The number is part of the picture's name: season 2 loads img2, as grade 2 does for R::Chip2
    // below.
    R::SeasonChip::Load(u"img" + String::Of(season));
}

void AppData::LoadGradeResource() {
    const int32_t grade = Resource::loadedChipResourceGrade_ = GetAirportGrade();
    resource::LoadGradeAtlas(grade);
    R::Chip2::Load(u"img" + String::Of(grade));
}

const Ref<AppData::Seb>& AppData::GetOwner() {
    return S::Owner() != 0 ? R::Com::OwnerF() : R::Com::OwnerM();
}

// The guard needs a name. As a temporary it would restore the scale before the badge is drawn.
void AppData::DrawNew(Graphics& g, float x, float y, int32_t anchor, float scale) {
    const auto scaled = velto::teskel::ui::pushed::Scale(g, scale);
    R::Com::New()->DrawAnchor(g, x, y, 0, anchor);
}

// Moves the sprite's bounds to where it is drawn. The result is left, top, width and height, not
// the right and bottom edges.
std::array<int32_t, 4> AppData::GetBRectSeb(Seb& seb, int32_t x, int32_t y, int32_t) {
    const auto bounds = seb.GetBoundingRect();
    return {x + bounds.X, y + bounds.Y, bounds.Width, bounds.Height};
}

}  // namespace tarnwick::ui
