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

bool IsAttraction(const data::ChipModel& model);  // whether the player can build it and people visit it
Facilities Attractions();                         // in the order in which they were placed
// The most popular one, or the first of several; null if there is none on the map.
Ref<map::Building> MostPopular(const data::ChipModel& model);
int32_t Scenery(const map::Building& facility);  // while it is being built, what it will be at first

void GoTo(const map::Building& facility);  // moves the cursor of the play screen there

// Whether the player knows what the item does to the model.
bool KnowsEffect(const data::ChipModel& model, const data::ItemData& item);
// By this number lists are sorted, the highest first: items that the player hasn't tried on the model, then
// those that suit it best.
int32_t Promise(const data::ChipModel& model, const data::ItemData& item);

void DropDemolished(Facilities& list);

// ---- Drawing. The figures stand in the line of small text at y, and end at `right`.

void DrawPreview(Graphics& g, const Ref<velto::teskel::ui::Image>& image,
                 const velto::teskel::type::Point& centre, int32_t percent);  // of a runway
// A long area may reach a little out of the box. If it has no picture, nothing is drawn.
void DrawPreviewWithin(Graphics& g, const data::ChipArea& area, const velto::teskel::type::Rect& box);
// A mark from × to ◎ around x, or a sign that the player hasn't tried it yet.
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
