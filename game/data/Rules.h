// What the rules of several record classes share: how they speak to the player, what they ask of the running
// airport, and how the shops make their prices.
#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "game/data/Records.h"

namespace tarnwick {

namespace map {
class Building;
}
namespace ui {
class AppData;
}

namespace data {

class ChipModel;

ui::AppData& Game();
std::vector<Ref<map::Building>> FacilitiesOf(int32_t modelId);  // also those under construction

// Shows a popup with that character's face, after `delay` updates.
void Tell(int32_t speaker, const String& text, int32_t delay = 0);
// Popups of the secretary. The first replaces an earlier one with the same key; the second stays until
// StopTelling.
void ReplaceMessage(const String& key, const String& text);
void KeepTelling(const String& key, const String& text);
void StopTelling(const String& key);
String MoneyText(int64_t value);
// Counts down one step until a popup is shown, and returns true when it is time. While other popups are
// waiting, it takes longer.
bool CountDownToNotice(int32_t& wait);
bool TermsHold(const Script& terms);  // true without any
void Award(int32_t trophy);           // unless the player has it
// Makes the change, and shows the popularity that it has brought.
void ShowPopularityOf(const std::function<void()>& change);

// The part of the value above the knee counts only half. With this, values that grow during the game grow
// more slowly in the end.
template <class Number>
constexpr Number HalvedAbove(Number knee, Number value) {
    return value > knee ? knee + (value - knee) / 2 : value;
}

// ---- The laboratories

// Tells the player that a work is finished, if he is looking at the airport. Returns for how many frames its
// script should wait, so that the popup can be read.
int32_t TellFinished(int32_t speaker, const String& text);
enum class LaboWork { Research, Improvement };
void BeginLaboWork(LaboWork work, int32_t recordId);  // in the first laboratory that has no work
void EndLaboWork(LaboWork work, int32_t recordId);

// ---- The shops, for items and facility models

void AddToStock(ChipModel& model, int32_t count);  // new ones, each with the next number
void Unlock(ChipModel& model);                     // lets the player build it; of a unique model he gets one
void HandOver(ChipModel& model);                   // lets the player build it, or gives him one more
void TellNewInShop(const String& name);
// Whether buying it helps the player: he may build the model afterwards, or gets one for his stock.
bool IsWorthBuying(const ChipModel& model);
int32_t OnOffer(const ChipModel& model);  // how many are for sale
int32_t InThisWeather(int32_t price);     // a tenth less in rain and snow

// Returns whether it is on sale for the first time.
template <class Ware>
bool Offer(Ware& ware, int32_t num) {
    constexpr int32_t kSoldOut = 1000;
    ware.saleNum_ = std::max(num, 0);
    ware.outOfStock_ = num > 0 ? 0 : kSoldOut;
    return !std::exchange(ware.sales_, true);
}

int32_t RisenPrice(int32_t first, int32_t add, int32_t mul, int32_t purchases);
template <class Ware>
int32_t RisenPrice(const Ware& ware) {
    return RisenPrice(ware.salePriceInit_, ware.salePriceAdd_, ware.salePriceMul_, ware.raiseUp_);
}

}  // namespace data
}  // namespace tarnwick
