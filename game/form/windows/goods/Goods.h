// Changing what a facility sells or is fitted with, and how the windows of goods show an article.
#pragma once

#include "game/data/items/GoodsData.h"
#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form {

// Opens the goods' slots or the choice of parts over the window. If the change of goods takes time, the
// window closes with the result 1.
void ChangeGoodsParts(SubForm& w, const Ref<map::Building>& facility);
int32_t GetGoodsSwapCost(const Array<int32_t>& goodsIds, const map::Building& facility);

namespace goods {

constexpr int32_t kNone = -1;       // in a slot; in the list of choices, the row that empties it
constexpr int32_t kHeading = 1000;  // plus a category: its row in that list
constexpr int32_t kRemoved = -99;   // the list's answer for an empty slot
constexpr int32_t kUsualFit = 100;  // percent

// Draws the icon with the mark that shows how well it suits the model.
void DrawRatedIcon(Graphics& g, float x, float y, const data::GoodsData& goods, const data::ChipModel& model);
// Draws popularity and fit, each ending at its x. Until the model has sold the goods, there are question
// marks.
void DrawWorth(Graphics& g, const data::GoodsData& goods, const data::ChipModel& model, int32_t qualityX,
               int32_t fitX, int32_t y);
// Draws the level's digit, and behind it how much is missing for the next level.
void DrawLevel(Graphics& g, const data::GoodsData& goods, int32_t x, int32_t y, int32_t gaugeWidth);

}  // namespace goods
}  // namespace tarnwick::form
