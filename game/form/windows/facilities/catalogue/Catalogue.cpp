/*
 * Sorts everything that can be built into one list per category, moves a cursor over those lists
 * and carries out the choice. Prepare fills the tabs and puts the cursor back where it was; Update
 * first moves the cursor and then looks up the entry under it, which it hands to the play screen
 * or shows in an information window. Finish stores the entry under the cursor in the play screen's
 * draft_, where the next Prepare finds it. The tabs must be complete, with the commands inserted,
 * before an index into them means anything.
 */
#include "game/form/windows/facilities/catalogue/Catalogue.h"

#include "base/teskel/ui/image/Image.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/form/play/build/Screen.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::catalogue {
namespace {

using data::BuildCategoryData;
using data::ChipArea;
using data::ChipModel;
using data::EventData;
using map::Size;
using ui::DataPack;
using ui::TouchGuide;
using velto::framework::surface::KeyModes;

// ---- Filling it

// The floor comes first, then what the player has never built, then the rest. Areas are added at the end.
int32_t RankOf(const ChipModel& model) {
    // With a sort_ of 40, a model built before ranks 40, a new one -960 and a new floor -10960.
    // New and old models stay apart only while their sort_ values differ by less than 1000.
    return model.sort_ - (model.builded_ ? 0 : 1000) - (model.id_ == ChipModel::ID_FLOOR ? 10'000 : 0);
}

// A model with category -1 has no tab and must be dropped here, because Prepare looks up a tab for
// each model that passes. A pier is offered only while none is placed.
bool IsOffered(const ChipModel& model) {
    const bool hasPier = model.id_ == ChipModel::ID_PIER && model.PlacedNum() > 0;
    return model.buildCategory_ != -1 && model.IsBuildPossible() && !hasPier;
}

void PutCursorOn(SubForm& w, int32_t tab, int32_t index) {
    const Size grid = SubForm::GetBuildTable();
    w.page_ = tab;
    w.select_ = index;
    // Scrolls just far enough for the cell to be in the last row. With 5 columns and 4 rows, index
    // 22 is in row 4, so the first row in sight is 1; rows 0 to 3 need no scrolling.
    w.scrollValue_ = std::max(index / grid.Width - grid.Height + 1, 0);
}

// A player who builds several things finds the window as he left it. What he has just built may have moved to
// another place in the list, so the entry is looked for.
void ReturnToLast(SubForm& w, const State& state) {
    const Ref<DataPack>& last = w.apdat_->frmGame_->draft_->catalogueEntry;
    if (!last) return;
    // Prepare makes new entries each time, so they are compared by what they hold and not by
    // identity. Commands are compared by their number.
    const auto isLast = [&](const Ref<DataPack>& entry) {
        return entry->HoldsTheSame(*last) || *entry == last->Get<int32_t>();  // 0 is no command
    };
    for (int32_t tab = 0; tab < TabsOf(state); tab++) {
        const Entries& entries = state.tabs[tab]->List;
        const auto found = std::ranges::find_if(entries, isLast);
        if (found != entries.end()) PutCursorOn(w, tab, static_cast<int32_t>(found - entries.begin()));
    }
}

// The tutorial's finger can point at another tab, but in this tab only at a cell that is in sight. So the
// list is scrolled to the cell that it means.
void ShowToFinger(SubForm& w, const State& state) {
    const Entries& entries = Shown(w, state);
    // If no entry is meant, guided equals the number of entries, and the check below leaves the
    // cursor alone.
    const auto guided = static_cast<int32_t>(std::ranges::find_if(entries, IsGuidedTo) - entries.begin());
    const Size grid = SubForm::GetBuildTable();
    const int32_t row = guided / grid.Width - w.scrollValue_;
    if (guided < std::ssize(entries) && (row < 0 || row >= grid.Height)) PutCursorOn(w, w.page_, guided);
}

// The order matters: the tabs must exist before entries are put into them, and the commands go in
// after sorting, so that they keep their fixed places. The cursor is set last, since the
// insertions shift the indices.
void Prepare(SubForm& w, State& state) {
    const auto tab = [&](int32_t id) -> Entries& { return map::At(state.tabs, id)->List; };
    for (const BuildCategoryData& category : BuildCategoryData::data())
        state.tabs.push_back(New<ui::DataList>(category.id_));
    for (ChipArea& area : ChipArea::data())
        if (IsFound(area))
            tab(BuildCategoryData::ID_AIRPORT).push_back(DataPack::Make(area)->SetSort(area.sort_ + 10'000));
    for (ChipModel& model : ChipModel::data())
        if (IsOffered(model))
            tab(model.buildCategory_)
                .push_back(DataPack::Make(model, model.GetStockNum())->SetSort(RankOf(model)));
    for (const Ref<ui::DataList>& list : state.tabs)
        list->Sort();

    Entries& first = tab(BuildCategoryData::ID_ENV);
    // The second place counts the first command: A B C becomes A, demolish, B, rearrange, C. A
    // shorter list takes them at its end.
    for (const auto& [place, command] : {std::pair<size_t, int32_t>{1, kDemolish}, {3, kRearrange}})
        first.insert(first.begin() + std::min(place, first.size()), DataPack::Make(command));
    ReturnToLast(w, state);
    ShowToFinger(w, state);
    w.apdat_->world_->SetBlur(true);
}

// The cursor may stand on an empty cell behind the last entry; then the last entry is remembered.
// An empty tab leaves the earlier memory as it is.
void Finish(SubForm& w, State& state) {
    if (const Entries& entries = Shown(w, state); w.apdat_->frmGame_ && !entries.empty())
        w.apdat_->frmGame_->draft_->catalogueEntry = entries[std::min<size_t>(w.select_, entries.size() - 1)];
    if (w.apdat_->world_) w.apdat_->world_->SetBlur(false);
    for (ChipArea& area : ChipArea::data())
        if (const auto image = std::exchange(area.tmpImage_, nullptr)) image->Dispose();
}

// ---- The cursor

int32_t Wrapped(int32_t index, int32_t count) {
    // The remainder of a negative number is negative in C++, so count is added before the second
    // division: -1 of 5 gives 4. The count must be above zero.
    return (index % count + count) % count;
}

// Leaves select_ as it was, so the caller has to set it to suit the new tab.
void TurnTab(SubForm& w, State& state, int32_t step) {
    w.page_ = Wrapped(w.page_ + step, TabsOf(state));
    w.scrollValue_ = 0;
}

// In the new tab the cursor stands on the same place of the screen.
void TurnTabInPlace(SubForm& w, State& state, int32_t step) {
    // With 5 columns and one row scrolled away, cell 22 is at place 17. A new tab with 9 entries
    // puts the cursor on 8, an empty one on 0.
    const int32_t place = w.select_ - w.scrollValue_ * SubForm::GetBuildTable().Width;
    TurnTab(w, state, step);
    w.select_ = std::max(std::min(place, static_cast<int32_t>(Shown(w, state).size()) - 1), 0);
}

// At the left or right edge of the grid, the cursor goes on in the next tab. False if no arrow key was
// pressed.
bool MoveCursor(SubForm& w, State& state) {
    const Size grid = SubForm::GetBuildTable();
    const int32_t down = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    const int32_t across = StepOf(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    if (down == 0 && across == 0) return false;
    const int32_t column = Wrapped(w.select_, grid.Width) + across;
    // Rows wrap over at least the height of the grid, so the cursor can also walk through the
    // empty cells of a short list.
    int32_t row = Wrapped(w.select_ / grid.Width + down, std::max(LinesOf(w, state), grid.Height));
    if (column < 0 || column >= grid.Width) {
        TurnTab(w, state, across);
        row = 0;
    }
    // Leaving on the right gives column 0 of the next tab, leaving on the left the last column of
    // the one before, both in the top row.
    w.select_ = row * grid.Width + Wrapped(column, grid.Width);
    // Scrolls only if the row is out of sight. In a grid of 4 rows, row 6 allows first rows from 3
    // to 6.
    w.scrollValue_ = std::clamp(w.scrollValue_, row - grid.Height + 1, row);
    return true;
}

void OnPageTouched(SubForm& w) {
    w.scrollValue_ = 0;
    w.select_ %= SubForm::GetBuildTable().Width;
}

// The digits of the keypad.
void TakeTabKeys(SubForm& w, const State& state) {
    for (int32_t tab = 0; tab < TabsOf(state); tab++) {
        // The shift relies on the digit keys being consecutive bits, with 1 for the first tab.
        if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_1 << tab) || tab == w.page_) continue;
        w.page_ = tab;
        w.select_ = w.scrollValue_ = 0;
    }
}

// ---- Choosing

constexpr char16_t kCantPay[] = u"建築費が足りません";

void HandOver(SubForm& w) {
    w.apdat_->frmGame_->buildEffectWait_ = 0;
    w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
}

// Starts at most one lesson. For two of them there is another text for players with a controller.
void Teach(GameForm& screen, const ChipModel& model) {
    struct Lesson {
        bool applies;
        int32_t event, withController;
    };
    const Lesson lessons[] = {
        {screen.state_ == GameForm::STATE_BUILD, EventData::ID_BUILD_OPERATION_EXPL,
         EventData::ID_BUILD_OPERATION_EXPL_NT},
        {model.Check(ChipModel::FLAG_ROAD), EventData::ID_BUILDFLOOR_EXPLAIN,
         EventData::ID_BUILDFLOOR_EXPLAIN_NT},
        {model.CheckIndoorAndOutdoor(), EventData::ID_INDOOR_OUTDOOR_PLANT,
         EventData::ID_INDOOR_OUTDOOR_PLANT},
        {model.id_ == ChipModel::ID_LABO, EventData::ID_FIRST_BUILD_LABO, EventData::ID_FIRST_BUILD_LABO},
    };
    // The first lesson that applies and hasn't been held wins, so the order of the table is a
    // priority. The first one gets no model name and is recognised by its address, so it must stay
    // first and the loop must go by reference.
    for (const Lesson& lesson : lessons) {
        if (!lesson.applies || AppData::CheckAlreadyEvent(lesson.event, lesson.withController)) continue;
        const int32_t event =
            SubForm::GetKeyMode() == KeyModes::Joystick ? lesson.withController : lesson.event;
        return AppData::ExecEvent(event, &lesson == lessons ? String() : model.name_);
    }
}

// Nothing changes until both refusals are passed. Teach reads the screen's state_, so it comes
// after BuildMode.
void ChooseModel(SubForm& w, GameForm& screen, ChipModel& model) {
    if (model.Check(ChipModel::FLAG_UNIQUE) && model.GetStockNum() == 0)
        return Refuse(w, SubForm::LT(u"これ以上建てられません\n既存の<0>を撤去してください", model.name_));
    if (RefuseUnlessPaid(model.GetBuildPrice(), kCantPay)) return;
    screen.BuildMode(&model, nullptr, -1);
    HandOver(w);
    Teach(screen, model);
}

void Choose(SubForm& w, const DataPack& entry) {
    GameForm& screen = *w.apdat_->frmGame_;
    if (const auto model = entry.Get<ChipModel>()) return ChooseModel(w, screen, *model);
    if (const auto area = entry.Get<ChipArea>()) {
        if (RefuseUnlessPaid(area->cost_, kCantPay)) return;
        screen.BuildMode(nullptr, area.Get(), -1);
    } else {
        // Whatever is neither a model, an area nor kDemolish counts as rearranging. Commands cost
        // nothing and need no check of the money.
        entry == kDemolish ? screen.DestructMode() : screen.ReplaceMode(nullptr);
    }
    HandOver(w);
}

bool HasInfo(const DataPack& entry) {
    const auto model = entry.Get<ChipModel>();
    return model ? model->Check(ChipModel::FLAG_SELECT) || model->id_ == ChipModel::ID_APRON
                 : entry.Get<ChipArea>() != nullptr;
}

// Call it only if HasInfo is true. One of the two fields is null, and runway_ isn't set, so an
// area is shown as not yet built.
void OpenInfo(SubForm& w, const DataPack& entry) {
    ChipModel* model = entry.Get<ChipModel>().Get();
    const auto window = New<SubForm>(model ? SubForm::TYPE_BUILD_INFO : SubForm::TYPE_RUNWAY_INFO);
    window->chipModel_ = model;
    window->chipArea_ = entry.Get<ChipArea>().Get();
    w.Push(window);
}

void Update(SubForm& w, State& state) {
    // While the window grows, the cursor and choosing are blocked, but going back and the
    // information key already work.
    const bool hasGrown = w.loopCounter_ >= kGrowFrames;
    if (hasGrown) {
        const int32_t tabs = StepOf(Canvas::KEY_ZL, Canvas::KEY_ZR);
        if (!MoveCursor(w, state) && tabs != 0) TurnTabInPlace(w, state, tabs);
        if (tabs != 0) return;  // the same key may also be one that chooses, as Z is on a keyboard
        TakeTabKeys(w, state);
    }
    // Looked up after the cursor has moved, so that a choice in the same update takes the new
    // cell. On an empty cell it is null and nothing can be chosen.
    const Ref<DataPack>* entry = Chosen(w, Shown(w, state));
    if (hasGrown && entry && Selects()) {
        Choose(w, **entry);
    } else if (Soft::MODORU) {
        w.Close();
    } else if (Soft::INFO && entry && HasInfo(**entry)) {
        OpenInfo(w, **entry);
    }
}

std::vector<Value> Rows(const SubForm& w, const State& state) {
    return {Shown(w, state).begin(), Shown(w, state).end()};
}

void ChooseSoftKeys(const SubForm& w, const State& state, SoftKeys keys) {
    // Shown needs a tab to look into, so a state without tabs leaves the keys unchanged.
    const Ref<DataPack>* entry = state.tabs.empty() ? nullptr : Chosen(w, Shown(w, state));
    if (entry && HasInfo(**entry)) keys.left = Soft::INFO.Id;
}

}  // namespace

// The two commands hold neither a model nor an area, so the answer for them is false.
bool IsGuidedTo(const Ref<DataPack>& entry) {
    const auto guide = AppData::GetInstance().touchGuide_();
    if (const auto model = entry->Get<ChipModel>()) return guide->IsShow(TouchGuide::ID_BUILD, model->id_);
    const auto area = entry->Get<ChipArea>();
    return area && guide->IsShow(TouchGuide::ID_BUILD_AREA, area->id_);
}

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>,
                                    .softKeys = WithState<ChooseSoftKeys>,
                                    .onPageTouched = OnPageTouched,
                                    .rows = WithState<Rows>};

}  // namespace tarnwick::form::catalogue
