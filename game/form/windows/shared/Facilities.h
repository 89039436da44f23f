// Facilities as windows list and show them: which ones count, their pictures, and their figures.
#pragma once

#include "game/data/facilities/ChipModel.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/form/windows/shared/Rows.h"
#include "game/map/Building.h"

namespace tarnwick::form {

using Facilities = std::vector<Ref<map::Building>>;

constexpr int32_t kRuleBrown = Graphics::GetColorOfRGB(206, 187, 153);
constexpr int32_t kLossRed = Graphics::GetColorOfRGB(200, 0, 0);

bool IsAttraction(const data::ChipModel& model);  // the player builds it, and people visit it
Facilities Attractions();                         // in the order in which they were placed
// The first of the most popular ones; null when none stands.
Ref<map::Building> MostPopular(const data::ChipModel& model);
int32_t Scenery(const map::Building& facility);  // while it is being built, what it will be at first

void GoTo(const map::Building& facility);  // the play screen's cursor does

// The player knows what the item does to the model.
bool KnowsEffect(const data::ChipModel& model, const data::ItemData& item);
// Lists begin with the highest: what is still to be tried, then the best match of the two.
int32_t Promise(const data::ChipModel& model, const data::ItemData& item);

void DropDemolished(Facilities& list);

// Up and down move a list without a cursor, as far as it goes.
void ScrollWithArrows(SubForm& w, int32_t count, int32_t rows);

// ---- Drawing. The figures stand in the line of small text at y, and end at `right`.

void DrawPreview(Graphics& g, const Ref<velto::teskel::ui::Image>& image,
                 const velto::teskel::type::Point& centre, int32_t percent);  // of a runway
// A long one may reach a little out of the box. Without a picture of the area nothing is drawn.
void DrawPreviewWithin(Graphics& g, const data::ChipArea& area, const velto::teskel::type::Rect& box);
// A mark from × to ◎ around x, or that it is still to be tried.
void DrawItemEffect(Graphics& g, const data::ChipModel& model, const data::ItemData& item, int32_t x,
                    int32_t y);
void DrawQuality(Graphics& g, int32_t quality, int32_t right, float y);
void DrawQualityAround(Graphics& g, int32_t quality, int32_t middle, float y);
void DrawMood(Graphics& g, int32_t mood, int32_t right, float y);  // dashes for none
void DrawProfit(Graphics& g, const String& text, int64_t profit, int32_t right, int32_t y, int32_t width);
// The heading of a column that counts facilities. The menu's "Build" is the same word in Japanese; with "_"
// at its end it has a translation of its own.
inline String CountCaption() {
    return SubForm::Jp() ? String(u"建築") : String(u"建築_");
}
// The name in the header, and what it costs a day if it costs anything.
void DrawNameAndUpkeep(Graphics& g, const WindowInfo& window, const String& name, int32_t upkeep);
// A command in the middle of the footer, which a tap carries out with this touch value.
velto::teskel::type::Rect DrawFooterCommand(const SubForm& w, Graphics& g, const WindowInfo& window,
                                            const String& text, bool isChosen = true, int32_t value = 0);

// Frames of R::Com::IconBg.
enum SlotLook : int32_t { kEmptySlot, kGoodsSlot, kPartsSlot };
void DrawSlot(Graphics& g, float x, float y, SlotLook look);

}  // namespace tarnwick::form
