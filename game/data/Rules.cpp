/*
 * Carries out the rules that record classes share, mostly on the one running AppData that Game()
 * returns. Messages go to its popup component, and those with a key can be found again, to be
 * changed or removed. Work in the laboratories is matched by its kind and its record. The shop
 * functions change a model's state and stock, and work out prices from plain numbers.
 */
#include "game/data/Rules.h"

#include "base/teskel/util/social/Trophy.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/script/ScriptEngine.h"
#include "framework/util/VfUtil.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::data {

using map::building::Labo;
using Popups = velto::framework::component::VfPopupMessageComponent;
using velto::framework::util::VfUtil;

namespace {

Ref<ui::DataPack> Secretary() {
    return ui::DataPack::Make(Character::Get(Character::ID_TAVISA));
}

}  // namespace

ui::AppData& Game() {
    return ui::AppData::GetInstance();
}

std::vector<Ref<map::Building>> FacilitiesOf(int32_t modelId) {
    return Game().map_().GetModelList(modelId);
}

void Tell(int32_t speaker, const String& text, int32_t delay) {
    Game().popup_->Add(text, ui::DataPack::Make(Character::Get(speaker)), nullptr, nullptr, nullptr, delay);
}

void ReplaceMessage(const String& key, const String& text) {
    StopTelling(key);
    Game().popup_->Add(text, Secretary(), nullptr, nullptr, key);
}

// A popup that is already up only gets the new text, so repeated calls with one key don't pile up.
void KeepTelling(const String& key, const String& text) {
    if (const auto told = Popups::Get(key)) {
        told->Text = text;
    } else {
        Game().popup_->AddFixedMessage(text, Secretary(), nullptr, nullptr, key);
    }
}

void StopTelling(const String& key) {
    Popups::Remove(key);
}

String MoneyText(int64_t value) {
    return form::Wording::YEN(value);
}

// With wait at 1, the call returns true if no popup is there; otherwise wait goes back to 20 and
// the count starts over. After true, the caller must stop or set wait anew: the next call takes it
// to -1, which gives false, or 20 again if a popup is up.
bool CountDownToNotice(int32_t& wait) {
    constexpr int32_t kLater = 20;
    if (--wait > 0) return false;
    if (Popups::Count() > 0) wait = kLater;
    return wait == 0;
}

bool TermsHold(const Script& terms) {
    return velto::framework::script::ScriptEngine::instance().Execute(terms).ToBoolean();
}

void Award(int32_t trophy) {
    using velto::teskel::util::Trophy;
    if (Trophy::shouldUnlock(trophy)) Trophy::Unlock(trophy);
}

void ShowPopularityOf(const std::function<void()>& change) {
    // Brings the figure up to date first, so that earlier changes don't count as the effect of
    // this one.
    Game().UpdatePopularity();
    const int32_t before = ui::AppData::GetPopularity();
    change();
    Game().UpdatePopularity();
    Screens().ShowMorePopular(ui::AppData::GetPopularity() - before);
}

// ---- The laboratories

namespace {

Labo::Types TypeOfWork(LaboWork work) {
    return work == LaboWork::Research ? Labo::Types::Item : Labo::Types::Improve;
}

}  // namespace

int32_t TellFinished(int32_t speaker, const String& text) {
    constexpr int32_t kReadingFrames = 40;
    if (!Screens().IsPlayScreenOnTop()) return 0;
    Tell(speaker, text);
    return kReadingFrames;
}

void BeginLaboWork(LaboWork work, int32_t recordId) {
    Game().SetLaboResearch(TypeOfWork(work), recordId);
}

// Clears every laboratory that has this work, not just the first. Kind and record must both match,
// so other work goes on.
void EndLaboWork(LaboWork work, int32_t recordId) {
    for (const Ref<map::Building>& building : FacilitiesOf(ChipModel::ID_LABO)) {
        const auto labo = building->GetExtension<Labo>();
        if (labo->researchType_ == TypeOfWork(work) && labo->researchObject_ == Labo::Subject(recordId))
            labo->ClearResearch();
    }
}

// ---- The shops

void AddToStock(ChipModel& model, int32_t count) {
    // The counter holds the next free number: at 3, a count of 2 adds numbers 3 and 4 and leaves
    // 5.
    for (; count > 0; count--) {
        model.PushStock(model.Number(), 0, u"");
        model.SetNumber(model.Number() + 1);
    }
}

// A unique model gets one piece at each call, even if it was found before.
void Unlock(ChipModel& model) {
    if (!IsFound(model)) model.ChangeState(ChipModel::STATE_FINDED);
    if (model.Check(ChipModel::FLAG_UNIQUE)) AddToStock(model, 1);
}

// The first time, the model only becomes found and nothing goes into the stock; from then on each
// call adds one piece.
void HandOver(ChipModel& model) {
    if (IsFound(model)) {
        AddToStock(model, 1);
    } else {
        Screens().TellNewFacility(model, 1);
        model.ChangeState(ChipModel::STATE_FINDED);
    }
    model.acquired_ = true;
}

bool IsWorthBuying(const ChipModel& model) {
    return model.state_ == ChipModel::STATE_UNFINDED || model.IsStock();
}

int32_t OnOffer(const ChipModel& model) {
    return model.arrivalCategory_ != -1 && IsWorthBuying(model) ? model.saleNum_ : 0;
}

void TellNewInShop(const String& name) {
    Tell(Character::ID_PUMPKIN, form::Macro::LT(u"『<co=60,100,200><0></co>』が新発売!!", name));
}

// Multiplies in 64 bits, as a price above some 23 million times 90 would overflow 32. A price of
// 1000 comes to 900 before rounding.
int32_t InThisWeather(int32_t price) {
    return S::Weather() == 0 ? price : static_cast<int32_t>(VfUtil::GetRoundValue(int64_t{price} * 90 / 100));
}

// The price is first + add * n + mul * n * n for n purchases: 100, 20 and 5 give 205 after three.
// It is capped before it is narrowed to 32 bits, and the last digit of the rounded price becomes
// 0.
int32_t RisenPrice(int32_t first, int32_t add, int32_t mul, int32_t purchases) {
    const int64_t price = first + purchases * (add + int64_t{purchases} * mul);
    return VfUtil::GetRoundValue(static_cast<int32_t>(std::min<int64_t>(price, INT32_MAX))) / 10 * 10;
}

}  // namespace tarnwick::data
