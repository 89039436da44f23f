/*
 * Shows a facility on the map, or just a model that could be built, on several pages, and starts
 * what can be done with it. Prepare settles model, building and the list of pages, on which
 * everything else relies. Update turns pages and moves the cursor before it looks at the choosing
 * key, so Decide acts on the new position; from there the item, parts and laboratory windows are
 * opened. Without a building_ the window only informs, and choosing closes it.
 */
#include "game/form/windows/facilities/info/Info.h"

#include <algorithm>

#include "game/S.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/goods/Goods.h"
#include "game/form/windows/shared/Answers.h"
#include "game/map/GameMap.h"
#include "game/panel/MainPanel.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::facility_info {
namespace {

using data::ChipModel;
using data::CombinationData;
using data::EventData;
using data::ItemData;
using map::Building;

// Pages can be left out of the list, so page_ is an index into it and must not be compared with
// the page constants.
int32_t Page(const SubForm& w, const State& state) {
    return state.pages[w.page_];
}

bool HasSlots(const ChipModel& model) {
    return model.HasGoods() || model.HasParts();
}

void Prepare(SubForm& w, State& state) {
    // A map chip overrides what the caller set; without one, chipModel_ must be set already. This
    // has to precede the pages, since the record page needs a building.
    if (w.mapchip_) {
        w.chipModel_ = w.mapchip_->Model();
        w.building_ = w.mapchip_->Building();
    }
    state.pages = {BUILDINFOPAGE_DEFAULT, BUILDINFOPAGE_AFFINITY, BUILDINFOPAGE_RECORD, BUILDINFOPAGE_ITEM};
    if (!w.building_) std::erase(state.pages, BUILDINFOPAGE_RECORD);
    PreparePages(w, state);

    // A mere model counts as reached. For a building that can't be reached, the cursor starts on
    // the slots if there are any, as the command row is closed to it.
    state.isReached = !w.building_ || w.building_->CanBeReached();
    if (!state.isReached) {
        if (HasSlots(*w.chipModel_)) w.select_ = kSlotRow;
        AppData::TryExecEvent(EventData::ID_UNLINK, w.chipModel_->name_);
    }
    if (w.building_ && w.chipModel_->chargeType_ == ChipModel::ChargeTypes::Point)
        AppData::TryExecEvent(EventData::ID_FIRST_POINT_FACILITY, w.building_->GetModelName());
}

// ---- What can be done from here

void ChooseItem(SubForm& w) {
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_ITEM);
    std::vector<int32_t> items;
    for (const ItemData* item : ItemData::InCategory(data::CategoryData::ID_ITEM))
        if (item->GetStock() > 0) items.push_back(item->id_);
    if (items.empty())  // the stock also has things that aren't used here, such as parts and fittings
        return Refuse(AppData::GetStock() > 0 ? String(u"施設に使えるアイテムがありません")
                                              : u"アイテムを持っていません");
    // Most promising first: promises of 3, 8 and 3 give the 8 and then both 3s in their former
    // order, because the sort is stable.
    std::ranges::stable_sort(items, {},
                             [&](int32_t id) { return -Promise(*w.chipModel_, ItemData::Get(id)); });

    const auto choice = New<SubForm>(SubForm::TYPE_USE_ITEM);
    choice->list1_ = Ints::Of(items);
    choice->building_ = w.building_;
    choice->chipModel_ = w.chipModel_;
    w.GiveWayTo(choice);
}

// The order of the checks decides: the slot row comes before the laboratory, so its slots can
// still be changed. If a visited facility can't be reached, the key does nothing.
void Decide(SubForm& w, State& state) {
    w.equipEffect_ = nullptr;
    if (Page(w, state) != BUILDINFOPAGE_DEFAULT) return;
    if (!w.building_ || IsBusy(w)) return w.Close();
    if (w.select_ == kSlotRow) return ChangeGoodsParts(w, w.building_);
    if (w.chipModel_->id_ == ChipModel::ID_LABO) return w.GiveWayTo(SubForm::TYPE_LABORATORY);
    if (!w.chipModel_->Check(ChipModel::FLAG_VISIT)) return w.Close();
    if (state.isReached) ChooseItem(w);
}

void Rename(const Ref<Building>& facility) {
    constexpr int32_t kLetters = 10;
    New<panel::MainPanel>(SubForm::LT(u"施設の名前変更"), facility->name_, kLetters)
        ->Show(Canvas::GetInstance(), [facility](const String& name) {
            if (name.IsNull() || name == facility->name_) return;
            facility->name_ = name;
            // A facility that equals or beats the best mood so far also becomes the record, under
            // its new name. With a best of 80, a mood of 80 is enough.
            if (facility->GetMood() < S::BestMood()) return;
            S::SetBestMood(facility->GetMood());
            S::SetStrBestMood(name);
        });
}

void OpenDictionary(SubForm& w) {
    const int32_t modelId = w.chipModel_->id_;
    std::vector<int32_t> found;
    for (const CombinationData& combination : CombinationData::data()) {
        // The model gains if it is among facilities_; being in aroundFacility_ counts only for
        // mutual combinations.
        const bool gains = data::Holds(combination.facilities_, modelId) ||
                           (combination.Check(CombinationData::FLAG_MUTUAL) &&
                            data::Holds(combination.aroundFacility_, modelId));
        if (gains && combination.state_ != CombinationData::STATE_UNFINDED) found.push_back(combination.id_);
    }
    if (found.empty()) return Refuse(w, SubForm::LT(u"この施設の組み合わせは\n一つも見つかっていません"));
    const auto dictionary = New<SubForm>(SubForm::TYPE_DICTIONARY);
    dictionary->list1_ = Ints::Of(found);
    // The model's position in the first combination found. One that matched through
    // aroundFacility_ may have none and starts at 0.
    dictionary->value1_ =
        std::max(AppData::SearchInteger(CombinationData::Get(found[0]).facilities_, modelId), 0);
    w.Push(dictionary);
}

// ---- Keys

void TurnPage(SubForm& w, State& state) {
    const int32_t count = std::ssize(state.pages), before = w.page_;
    // Adding count keeps a step back from page 0 positive: (0 - 1 + 4) % 4 is 3. The arrows are
    // asked only if this changed nothing, so one update can't turn twice.
    w.page_ = (w.page_ + Window::PageChange() + count) % count;
    if (w.page_ == before) TurnWithArrows(w.page_, count);
    if (w.page_ == before) return;
    w.select_ = w.scrollValue_ = 0;
    w.equipEffect_ = nullptr;
}

void MoveCursor(SubForm& w, State& state) {
    if (Page(w, state) != BUILDINFOPAGE_DEFAULT) return ScrollPage(w, state, Page(w, state));
    if (!HasSlots(*w.chipModel_) || !w.building_ || IsBusy(w)) return;
    if (Repeats(Canvas::KEY_UP)) w.select_ = kSlotRow;
    if (Repeats(Canvas::KEY_DOWN) && state.isReached) w.select_ = kCommandRow;
}

// The counter lives in the effect's own array. At frame 21 the array is dropped, and Update stops
// calling.
void ShowOffPart(SubForm& w) {
    constexpr int32_t kFrames = 20;
    const int32_t frame = ++w.equipEffect_[kFittedFrame];
    if (frame == kFittedSparkle) AppData::PlaySe(R::Sound::COUNT);
    if (frame > kFrames) w.equipEffect_ = nullptr;
}

void Update(SubForm& w, State& state) {
    // Comes first because the rest reads the building, which may have been removed while the
    // window was open.
    if (w.building_ && w.building_->IsDisposed()) return w.Close();
    if (HasPages(w)) {
        TurnPage(w, state);
        MoveCursor(w, state);
    }
    if (!w.equipEffect_.IsNull()) ShowOffPart(w);
    if (Selects()) return Decide(w, state);
    if (Soft::KAIMEI) return Rename(w.building_);
    if (Soft::DICTIONARY) return OpenDictionary(w);
    if (Soft::MODORU) w.Close();
}

// Rename dereferences building_ unchecked, so its key is offered only with a building.
void ChooseSoftKeys(const SubForm& w, const State& state, SoftKeys keys) {
    if (!w.chipModel_->Check(ChipModel::FLAG_VISIT)) return;
    if (Page(w, state) == BUILDINFOPAGE_DEFAULT && w.building_) keys.left = Soft::KAIMEI.Id;
    if (Page(w, state) == BUILDINFOPAGE_AFFINITY) keys.left = Soft::DICTIONARY.Id;
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, SubForm::LT(u"施設情報"),
                      {.wider = SubForm::Jp() ? 0 : 12,
                       .taller = -26,
                       .flags = Window::Flags::InvalidPageToKey,
                       .page = w.page_,
                       .pages = HasPages(w) ? static_cast<int32_t>(state.pages.size()) : 0});
    if (Page(w, state) == BUILDINFOPAGE_DEFAULT) return DrawPortrait(w, state, g, window);
    DrawPage(w, state, g, window, Page(w, state));
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::facility_info
