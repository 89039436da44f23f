// The build window: a grid of all that can be built, under a tab for each category. A choice closes every
// window and hands over to the play screen. It has a frame of its own, which grows in the first updates.
//
//     page_         the tab
//     select_       the cell, row by row; it may be an empty one
//     scrollValue_  the first row in sight
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Joystick.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "game/data/facilities/BuildCategoryData.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/form/GameForm.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/map/GameMap.h"
#include "game/surface/GamePad.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::catalogue {
namespace {

using data::BuildCategoryData;
using data::ChipArea;
using data::ChipModel;
using data::EventData;
using map::GameMap;
using map::Point;
using map::Rect;
using map::Size;
using ui::DataPack;
using ui::GUtil;
using ui::TouchGuide;
using velto::framework::surface::KeyModes;
using velto::teskel::surface::TouchOption;
using Entries = std::vector<Ref<DataPack>>;

// An entry holds a model, an area or one of these numbers. They are all below 0, because
// ReturnToLast relies on 0 standing for no command.
enum Command : int32_t { kDemolish = -1, kRearrange = -2, kExpand = -3 };
// Until loopCounter_ reaches this, the sheet is drawn in part and the cursor and the choice do not
// react.
constexpr int32_t kGrowFrames = 3;

struct State {
    // Looked up both by page_ and by a category's id, so the ids have to count up from 0 in the
    // order of BuildCategoryData::data().
    std::vector<Ref<ui::DataList>> tabs;  // of models, areas and commands
};

int32_t TabsOf(const State& state) {
    return static_cast<int32_t>(state.tabs.size());
}

const Entries& Shown(const SubForm& w, const State& state) {
    // A reference into the tab itself, not a copy. What is taken from it lasts only while the tabs
    // stay as they are.
    return map::At(state.tabs, w.page_)->List;
}

int32_t LinesOf(const SubForm& w, const State& state) {
    const int32_t columns = SubForm::GetBuildTable().Width;
    // Rounds up, so that a last line with few entries counts: 13 entries in 6 columns give (13 +
    // 5) / 6 = 3. An empty tab has 0 lines.
    return (static_cast<int32_t>(Shown(w, state).size()) + columns - 1) / columns;
}

// ---- Filling it

// The floor comes first, then what has never been built; areas come last.
int32_t RankOf(const ChipModel& model) {
    // With sort_ 40 a model ranks at 40 once built and at -960 before. The floor's 10,000
    // outweighs both, and Prepare adds as much to areas to put them at the other end.
    return model.sort_ - (model.builded_ ? 0 : 1000) - (model.id_ == ChipModel::ID_FLOOR ? 10'000 : 0);
}

bool IsOffered(const ChipModel& model) {
    // A pier is offered only until one has been placed.
    const bool hasPier = model.id_ == ChipModel::ID_PIER && model.PlacedNum() > 0;
    return model.buildCategory_ != -1 && model.IsBuildPossible() && !hasPier;
}

bool IsGuidedTo(const Ref<DataPack>& entry) {
    const auto guide = AppData::GetInstance().touchGuide_();
    if (const auto model = entry->Get<ChipModel>()) return guide->IsShow(TouchGuide::ID_BUILD, model->id_);
    const auto area = entry->Get<ChipArea>();
    // A command is neither model nor area, so the guide never points at one.
    return area && guide->IsShow(TouchGuide::ID_BUILD_AREA, area->id_);
}

void PutCursorOn(SubForm& w, int32_t tab, int32_t index) {
    const Size grid = SubForm::GetBuildTable();
    w.page_ = tab;
    w.select_ = index;
    // Scrolls just far enough to make the cursor's row the last in sight. In a grid of 5 by 3,
    // index 17 is in row 3 and gives 3 - 3 + 1 = 1, while index 7 would give -1 and stays at 0.
    w.scrollValue_ = std::max(index / grid.Width - grid.Height + 1, 0);
}

// Who builds a lot finds the window as he left it, though what he has built since stands elsewhere in it. The
// tutorial begins at the start, where its finger can show the way.
void ReturnToLast(SubForm& w, const State& state) {
    // Kept by the play screen, because this window and its entries are gone by the next visit.
    // Finish stores it.
    const Ref<DataPack>& last = w.apdat_->frmGame_->catalogueEntry_;
    if (!last) return;
    const auto isLast = [&](const Ref<DataPack>& entry) {
        // Prepare makes new entries each time, so what they hold is compared and not the entries
        // themselves.
        return entry->HoldsTheSame(*last) || *entry == last->Get<int32_t>();  // 0 is no command
    };
    for (int32_t tab = 0; tab < TabsOf(state); tab++) {
        const Entries& entries = state.tabs[tab]->List;
        // Looked for in each tab before the last entry, and it ends the search, so the guide wins
        // over a cursor that an earlier tab has already placed.
        if (std::ranges::any_of(entries, IsGuidedTo)) return PutCursorOn(w, 0, 0);
        const auto found = std::ranges::find_if(entries, isLast);
        // The loop goes on after a find, since a later tab may still hold what the guide points
        // at.
        if (found != entries.end()) PutCursorOn(w, tab, static_cast<int32_t>(found - entries.begin()));
    }
}

// The order matters: the tabs must exist before they are filled, the commands go in after sorting,
// and the cursor is placed last, when each entry has its final index.
void Prepare(SubForm& w, State& state) {
    const auto tab = [&](int32_t id) -> Entries& { return map::At(state.tabs, id)->List; };
    // Every category gets a tab, even one that stays empty, so that ids and tab numbers agree.
    for (const BuildCategoryData& category : BuildCategoryData::data())
        state.tabs.push_back(New<ui::DataList>(category.id_));
    for (ChipArea& area : ChipArea::data())
        if (area.state_ == ChipArea::STATE_FINDED)
            tab(BuildCategoryData::ID_AIRPORT).push_back(DataPack::Make(area)->SetSort(area.sort_ + 10'000));
    for (ChipModel& model : ChipModel::data())
        if (IsOffered(model))
            tab(model.buildCategory_)
                .push_back(DataPack::Make(model, model.GetStockNum())->SetSort(RankOf(model)));
    for (const Ref<ui::DataList>& list : state.tabs)
        list->Sort(true);

    // The commands have fixed places and no rank. From a, b, c the first insertion makes a,
    // demolish, b, c and the second a, demolish, b, rearrange, c. A shorter list takes them at its
    // end.
    Entries& first = tab(BuildCategoryData::ID_ENV);
    for (const auto& [place, command] : {std::pair<size_t, int32_t>{1, kDemolish}, {3, kRearrange}})
        first.insert(first.begin() + std::min(place, first.size()), DataPack::Make(command));
    ReturnToLast(w, state);
    // Finish takes the blur away again.
    w.apdat_->world_->SetBlur(true);
}

void Finish(SubForm& w, State& state) {
    // The cursor may be on an empty cell, for which the last entry of the tab is remembered: with
    // 7 entries, cell 9 gives entry 6. An empty tab leaves the older memory as it is.
    if (const Entries& entries = Shown(w, state); w.apdat_->frmGame_ && !entries.empty())
        w.apdat_->frmGame_->catalogueEntry_ = entries[std::min<size_t>(w.select_, entries.size() - 1)];
    if (w.apdat_->world_) w.apdat_->world_->SetBlur(false);
    // Each pointer is cleared before its image is disposed of, so no area is left holding a dead
    // image.
    for (ChipArea& area : ChipArea::data())
        if (const auto image = std::exchange(area.tmpImage_, nullptr)) image->Dispose();
}

// ---- The cursor

int32_t Wrapped(int32_t index, int32_t count) {
    // The remainder of a negative number is negative in C++, hence the second round: -1 in 6 gives
    // -1, then 5. The count must not be 0.
    return (index % count + count) % count;
}

// If both keys repeat at once, the one that leads back wins.
int32_t StepOf(int32_t backKey, int32_t onKey) {
    return Repeats(backKey) ? -1 : Repeats(onKey) ? 1 : 0;
}

// Leaves select_ alone. MoveCursor sets it afterwards, in a different way for each kind of key.
void TurnTab(SubForm& w, State& state, int32_t step) {
    w.page_ = Wrapped(w.page_ + step, TabsOf(state));
    w.scrollValue_ = 0;
}

// Over the side of the grid it goes on in the next tab. With the shoulder keys it keeps its place in sight.
void MoveCursor(SubForm& w, State& state) {
    const Size grid = SubForm::GetBuildTable();
    const int32_t down = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    const int32_t across = StepOf(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    // The shoulder keys are asked only while no direction is pressed, so one update never turns
    // two tabs.
    if (down == 0 && across == 0) {
        const int32_t tabs = StepOf(Canvas::KEY_ZL, Canvas::KEY_ZR);
        if (tabs == 0) return;
        // Counted from the first cell in sight, and taken before TurnTab resets the scrolling:
        // with 6 columns, cell 14 under scroll 1 is place 8.
        const int32_t place = w.select_ - w.scrollValue_ * grid.Width;
        TurnTab(w, state, tabs);
        // Shown is already the new tab here. A place beyond its end becomes its last entry, and an
        // empty tab gives -1, which is raised to 0.
        w.select_ = std::max(std::min(place, static_cast<int32_t>(Shown(w, state).size()) - 1), 0);
        return;
    }
    // Not wrapped yet: -1 or the grid's width tells below that the cursor has left the side.
    const int32_t column = Wrapped(w.select_, grid.Width) + across;
    // Wraps over at least the height of the grid, so the cursor also reaches empty cells. A tab
    // with a single line still has all visible rows to move through.
    int32_t row = Wrapped(w.select_ / grid.Width + down, std::max(LinesOf(w, state), grid.Height));
    if (column < 0 || column >= grid.Width) {
        TurnTab(w, state, across);
        // The next tab is entered in its top row. The column is wrapped below, so leaving on the
        // right comes in on the left.
        row = 0;
    }
    w.select_ = row * grid.Width + Wrapped(column, grid.Width);
    // Scrolls no more than needed to keep the row in sight. With 3 rows and scroll 0, row 4 allows
    // 2 to 4 and so gives 2; row 1 changes nothing.
    w.scrollValue_ = std::clamp(w.scrollValue_, row - grid.Height + 1, row);
}

// Expects page_ to be set already. The cursor keeps its column and goes to the top row, as cell 14
// of 6 columns becomes cell 2.
void OnPageTouched(SubForm& w) {
    w.scrollValue_ = 0;
    w.select_ %= SubForm::GetBuildTable().Width;
}

// The digits of the keypad.
void TakeTabKeys(SubForm& w, const State& state) {
    for (int32_t tab = 0; tab < TabsOf(state); tab++) {
        // Relies on the digit keys being neighbouring bits from KEY_1 upwards. The digit of the
        // tab already open is ignored, or it would throw the cursor back to the top.
        if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_1 << tab) || tab == w.page_) continue;
        w.page_ = tab;
        OnPageTouched(w);
    }
}

// ---- Choosing

constexpr char16_t kCantPay[] = u"建築費が足りません";

// Comes after the play screen has been put into its new mode, so that it is ready when it becomes
// the current form.
void HandOver(SubForm& w) {
    w.apdat_->frmGame_->buildEffectWait_ = 0;
    w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
}

// One lesson at a time. Two of them are told otherwise to a player with a controller.
void Teach(const GameForm& screen, const ChipModel& model) {
    // Both ids are the same where a lesson has no version of its own for the controller.
    struct Lesson {
        bool applies;
        int32_t event, withController;
    };
    // The order is the priority: the first lesson that applies and has not been told is shown, and
    // the others wait for a later choice. The first one reads the screen's state, so Teach has to
    // run after BuildMode.
    const Lesson lessons[] = {
        {screen.state_ == GameForm::STATE_BUILD, EventData::ID_BUILD_OPERATION_EXPL,
         EventData::ID_BUILD_OPERATION_EXPL_NT},
        {model.Check(ChipModel::FLAG_ROAD), EventData::ID_BUILDFLOOR_EXPLAIN,
         EventData::ID_BUILDFLOOR_EXPLAIN_NT},
        {model.CheckIndoorAndOutdoor(), EventData::ID_INDOOR_OUTDOOR_PLANT,
         EventData::ID_INDOOR_OUTDOOR_PLANT},
        {model.id_ == ChipModel::ID_LABO, EventData::ID_FIRST_BUILD_LABO, EventData::ID_FIRST_BUILD_LABO},
    };
    for (const Lesson& lesson : lessons) {
        if (!lesson.applies || AppData::CheckAlreadyEvent(lesson.event, lesson.withController)) continue;
        const int32_t event =
            SubForm::GetKeyMode() == KeyModes::Joystick ? lesson.withController : lesson.event;
        // The first lesson is about building in general and gets no name; the others are told
        // about this model.
        return AppData::ExecEvent(event, &lesson == lessons ? String() : model.name_);
    }
}

void ChooseModel(SubForm& w, GameForm& screen, ChipModel& model) {
    // Tested before the price, so a player who could not build another one anyway is not told
    // about money.
    if (model.Check(ChipModel::FLAG_UNIQUE) && model.GetStockNum() == 0)
        return Refuse(w, SubForm::LT(u"これ以上建てられません\n既存の<0>を撤去してください", model.name_));
    // A refusal returns before HandOver, which leaves the window open for another choice.
    if (RefuseUnlessPaid(model.GetBuildPrice(), kCantPay)) return;
    screen.BuildMode(&model, nullptr, -1);
    HandOver(w);
    Teach(screen, model);
}

void Choose(SubForm& w, const DataPack& entry) {
    GameForm& screen = *w.apdat_->frmGame_;
    // A model takes a path of its own, since its lesson follows the handover.
    if (const auto model = entry.Get<ChipModel>()) return ChooseModel(w, screen, *model);
    if (const auto area = entry.Get<ChipArea>()) {
        if (RefuseUnlessPaid(area->cost_, kCantPay)) return;
        screen.BuildMode(nullptr, area.Get(), -1);
    } else {
        // Only two commands are put in by Prepare, so what is not kDemolish here is kRearrange.
        entry == kDemolish ? screen.DestructMode() : screen.ReplaceMode(nullptr);
    }
    HandOver(w);
}

// Asked both by Update and by ChooseSoftKeys, so the info key is offered for the same entries for
// which it works. Areas always have info, commands never.
bool HasInfo(const DataPack& entry) {
    const auto model = entry.Get<ChipModel>();
    return model ? model->Check(ChipModel::FLAG_SELECT) || model->id_ == ChipModel::ID_APRON
                 : entry.Get<ChipArea>() != nullptr;
}

void OpenInfo(SubForm& w, const DataPack& entry) {
    // Null for an area, which then decides the type of the window. Commands must not get here;
    // HasInfo keeps them out.
    ChipModel* model = entry.Get<ChipModel>().Get();
    const auto window = New<SubForm>(model ? SubForm::TYPE_BUILD_INFO : SubForm::TYPE_RUNWAY_INFO);
    window->chipModel_ = model;
    window->chipArea_ = entry.Get<ChipArea>().Get();
    w.Push(window);
}

void Update(SubForm& w, State& state) {
    // While the window grows, only going back and the info key work.
    const bool hasGrown = w.loopCounter_ >= kGrowFrames;
    if (hasGrown) {
        MoveCursor(w, state);
        TakeTabKeys(w, state);
    }
    // Taken after the cursor has moved, so that a choice in the same update means the new cell. It
    // is null on an empty cell.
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
    // Both calls refer to the same list, which is why the two iterators belong together.
    return {Shown(w, state).begin(), Shown(w, state).end()};
}

void ChooseSoftKeys(const SubForm& w, const State& state, SoftKeys keys) {
    // With no tabs there is no list for Shown to refer to, so this is tested first.
    const Ref<DataPack>* entry = state.tabs.empty() ? nullptr : Chosen(w, Shown(w, state));
    if (entry && HasInfo(**entry)) keys.left = Soft::INFO.Id;
}

// ---- Drawing an entry

constexpr int32_t kRightBottom = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM;

// What is laid in blocks is shown as one.
void DrawBlock(Graphics& g, const ChipModel& model, const Point& middle) {
    // The distances are scaled as well as the pieces; otherwise the halved pieces would stand
    // apart.
    constexpr float kScale = 0.5f;
    const auto smaller = pushed::Scale(g, kScale);
    // Four pieces form a diamond, the upper ones drawn first. A taxiway alternates between frames
    // 0 and 1 from piece to piece, while other models show their own frame in all four.
    for (int32_t piece = 0; const Point& foot : {Point(0, 0), Point(-1, 1), Point(1, 1), Point(0, 2)})
        DrawModel(g, model, model.id_ == ChipModel::ID_TAXIWAY ? piece++ % 2 : model.frame_,
                  middle + Point(ToInt(foot.X * GameMap::STEP_X * kScale),
                                 ToInt(foot.Y * GameMap::STEP_Y * kScale)));
}

void DrawPicture(Graphics& g, const DataPack& entry, const Rect& cell) {
    const Point middle = cell.Center();
    // Commands are dealt with first, because below anything that is not a model is taken to be an
    // area.
    if (entry == kDemolish) return R::Game::Destruct2()->DrawAnchor(g, middle.X, middle.Y + 8, kCentred);
    if (entry == kRearrange) return R::Game::Change()->DrawAnchor(g, middle.X, middle.Y + 2, kCentred);
    if (entry == kExpand)
        return R::Game::Expand()->Draw(g, middle.X - GameMap::STEP_X, middle.Y + GameMap::STEP_Y / 2 - 13);
    const auto model = entry.Get<ChipModel>();
    if (!model) return DrawPreviewWithin(g, *entry.Get<ChipArea>(), cell);
    if (model->id_ == ChipModel::ID_SPOT) {
        R::Buildui::Spot()->DrawAnchor(g, middle.X, middle.Y, kCentred);
    } else if (model->Check(ChipModel::FLAG_LARGE_BUILD)) {
        DrawBlock(g, *model, middle);
    } else {
        DrawModelWithin(g, *model, model->frame_, map::Grown(cell, -2));
    }
    // Marks what is paid for with points, on top of whichever picture was drawn.
    if (model->chargeType_ == ChipModel::ChargeTypes::Point)
        R::Com::Point()->DrawAnchor(g, cell.X + 4, cell.Bottom() - 2, Graphics::ANCHOR_BOTTOM);
}

void DrawStock(Graphics& g, int32_t stock, const Rect& cell) {
    // A stock of 0, at which ChooseModel refuses, is drawn with other digits.
    GUtil::DrawNumImage(g, stock > 0 ? R::Com::Num20() : R::Com::Num19(), stock > 0 ? u"a " : u"c ", stock,
                        u"", cell.Right() - 3, cell.Y + 3, 0, Graphics::ANCHOR_RIGHT);
}

// With an arrow while it is in season.
void DrawMood(Graphics& g, const ChipModel& garden, const Rect& cell) {
    constexpr int32_t kLeaf = Graphics::GetColorOfRGB(190, 255, 145),
                      kBark = Graphics::GetColorOfRGB(50, 72, 33);
    const int32_t mood = garden.GetMood(true);
    if (mood < 1) return;
    const auto small = pushed::FontSize(g, 8);
    g.SetColor(kLeaf);
    g.DrawStringBold(ChipModel::GetMoodName(), cell.Right() - 21, cell.Bottom() - 3.5f, kBark, kRightBottom);
    GUtil::DrawNumMood(g, mood, cell.Right() - 3, cell.Bottom() - 2.5f, kRightBottom, 0.82f);
    // The season is counted in the first mood and left out of the second, so the arrow needs the
    // first to be higher.
    if (mood <= garden.GetMood(false)) return;
    const auto smaller = pushed::Scale(g, 0.8f);
    R::Game::UpDown()->DrawAnchor(g, cell.Right() - 7, cell.Bottom() - 14, 0,
                                  Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
}

// False for commands. DrawTab uses it too, to mark a tab in which something is new.
bool IsNew(const Ref<DataPack>& entry) {
    const auto model = entry->Get<ChipModel>();
    const auto area = entry->Get<ChipArea>();
    return (model && !model->builded_) || (area && !area->builded_);
}

void DrawLabels(Graphics& g, const Ref<DataPack>& entry, const Rect& cell) {
    const auto model = entry->Get<ChipModel>();
    if (model && model->Check(ChipModel::FLAG_UNIQUE)) DrawStock(g, model->GetStockNum(), cell);
    if (model && model->Check(ChipModel::FLAG_GARDEN)) DrawMood(g, *model, cell);
    // Far enough inside not to vanish below the tabs, which are drawn later.
    if (IsNew(entry)) AppData::DrawNew(g, cell.X + 2, cell.Y + 1, 0, 0.35f);
}

// ---- Drawing the window

// In the middle of the view, and as far as it has grown.
class Sheet {
public:
    Sheet(const SubForm& w, const State& state, Graphics& g) : w_(w), state_(state), g_(g) {
        // The 13 pixels are 4 to the left of the grid and 9 to its right, where the scroll bar
        // stands. Each box has a line of 1 pixel after it, so 6 boxes of 30 give 13 + 6 * 31 =
        // 199.
        const int32_t width = 13 + grid_.Width * (box_.Width + 1);
        // Of the 8 pixels, 5 are between tabs and grid, as in GridTop, and 3 below the grid.
        const int32_t height = 8 + tabHeight_ + grid_.Height * (box_.Height + 1);
        frame_ = {w.view_->GetGameWidth() / 2 - width / 2, w.view_->GetGameHeight() / 2 - height / 2, width,
                  height};
    }

    void Draw() {
        DrawFrame();
        for (const auto [column, row] : map::CellsOf({0, 0, grid_.Width, grid_.Height}))
            DrawCell(column, row);
        for (int32_t tab = 0; tab < TabsOf(state_); tab++)
            DrawTab(tab);
        if (HasGrown()) AddScrollBar();
        AddTabArrows();
        // Drawn last to lie on top. The cells and tabs have set guide_ on the way, and as cells
        // come first, an entry in sight wins over its tab.
        if (!guide_.IsEmpty()) w_.apdat_->touchGuide_()->DrawTouchGuide(g_, guide_.X, guide_.Y);
    }

private:
    // The numbers are positions in the Color image, so their order has to match it.
    enum Ink : int32_t { kOutline, kShine, kShade, kPaper };

    static int32_t ColorOf(Ink ink) { return R::Buildui::Color()->GetTextureColor(0, ink); }
    bool HasGrown() const { return w_.loopCounter_ >= kGrowFrames; }
    int32_t Grown(int32_t length) const {
        return velto::teskel::graph::Graph::Easing(0, length, kGrowFrames, w_.loopCounter_, 0);
    }
    int32_t GridTop() const { return frame_.Y + tabHeight_ + 5; }
    void Fill(const Rect& area) {
        g_.FillRect(area.X, area.Y, Grown(area.Width), Grown(area.Height), ColorOf(kPaper));
    }
    // Clips only until the window has grown. The caller has to hold the result for as long as it
    // draws.
    pushed::Pop WhileGrowing(const Rect& area) {
        return pushed::Clip(g_, area.X, area.Y, Grown(area.Width), Grown(area.Height), !HasGrown());
    }
    void GuideTo(const Point& point) {
        // The first point stays; later ones in the same paint are ignored.
        if (HasGrown() && guide_.IsEmpty()) guide_ = point;
    }

    void DrawFrame() {
        const int32_t width = Grown(frame_.Width), height = Grown(frame_.Height);
        g_.DrawRect2(frame_.X, frame_.Y, width, height, ColorOf(kOutline));
        // The lighter rectangle below is 1 pixel smaller and covers this one at the top and left,
        // which leaves the shade at the right and bottom.
        g_.DrawRect2(frame_.X + 1, frame_.Y + 1, width - 2, height - 2, ColorOf(kShade));
        g_.DrawRect2(frame_.X + 1, frame_.Y + 1, width - 3, height - 3, ColorOf(kShine));
    }

    void DrawCell(int32_t column, int32_t row) {
        // With 6 columns and scroll 2, column 3 of row 1 is entry (2 + 1) * 6 + 3 = 21. Past the
        // end there is no entry, but the empty cell is still drawn and takes touches.
        const int32_t index = (w_.scrollValue_ + row) * grid_.Width + column;
        const Ref<DataPack>* entry = EntryAt(Shown(w_, state_), index);
        const Rect cell(frame_.X + 4 + column * (box_.Width + 1), GridTop() + row * (box_.Height + 1),
                        box_.Width, box_.Height);
        // The paper also fills the lines between the cells. In the outer columns it reaches
        // further, up to the 2 pixels of border on each side.
        const int32_t left = column == 0 ? 2 : 1, right = column == grid_.Width - 1 ? 8 : 1;
        Fill({cell.X - left, cell.Y - 1, cell.Width + left + right,
              cell.Height + (row == grid_.Height - 1 ? 3 : 2)});
        DrawBox(cell, entry, index == w_.select_);
        if (entry && IsGuidedTo(*entry)) GuideTo(cell.Center());
        const auto option =
            TouchOption::Create(TouchOption::FLAG_MARKER | (entry ? 0 : TouchOption::FLAG_CANCEL_TOUCH));
        // A row's usual margins would reach over the cell to its left.
        GameView::AddTouch(&g_, GameView::ID_SLIST, cell.X, cell.Y, cell.Width, cell.Height,
                           SubForm::Tv(GameView::VALUE_SELECT, index),
                           option->Margin(column == 0 ? 10 : 0, 0, 0, 0));
    }

    void DrawBox(const Rect& cell, const Ref<DataPack>* entry, bool isChosen) {
        const auto growing = WhileGrowing(cell);
        R::Buildui::Box()->Draw(g_, cell.X, cell.Y, isChosen, -1);
        if (entry) {
            // The picture stays within the border of the box. The labels come after this block, so
            // once the window has grown they may reach over the edge.
            const auto inside =
                pushed::Clip(g_, cell.X + 1, cell.Y + 1, Grown(cell.Width) - 2, Grown(cell.Height) - 2);
            DrawPicture(g_, **entry, cell);
        }
        if (entry) DrawLabels(g_, *entry, cell);
        if (HasGrown() && isChosen) R::Com::FingerR()->Draw(g_, cell.X - 5, cell.Bottom() - 15);
    }

    void DrawTab(int32_t index) {
        const ui::DataList& list = *map::At(state_.tabs, index);
        // A frame of 199 with 5 tabs gives 190 / 5 = 38 for each. What the division leaves over is
        // filled with paper behind the last tab.
        const int32_t width = (frame_.Width - 9) / TabsOf(state_);
        const Rect tab(frame_.X + 3 + index * (width + 1), frame_.Y + 3, width, tabHeight_);
        Fill({tab.X - 1, tab.Y - 1, (index == TabsOf(state_) - 1 ? frame_.Right() - 3 - tab.X : width) + 2,
              tab.Height + 2});
        {
            const auto growing = WhileGrowing(tab);
            R::Buildui::Tab()->DrawHorizontalLayer(g_, tab.X, tab.Y, width, index == w_.page_, 0);
            g_.SetColor(Graphics::BLACK);
            g_.DrawText(BuildCategoryData::Get(list.Id).name_, tab.X + 3, tab.Center().Y, width - 6,
                        kCentred);
        }
        if (std::ranges::any_of(list.List, IsNew)) AppData::DrawNew(g_, tab.X + 3, tab.Y - 5, 0, 0.3f);
        if (std::ranges::any_of(list.List, IsGuidedTo)) GuideTo(tab.Center());
        GameView::AddTouch(&g_, GameView::ID_DLGSEL, tab.X - 1, tab.Y, width + 2, tab.Height,
                           SubForm::Tv(GameView::VALUE_PAGE, index),
                           TouchOption::Create()->Margin(0, 0, 30, 3)->Keys(0));
    }

    void AddScrollBar() {
        const Rect bar(frame_.Right() - 8, GridTop() + 1, 3, frame_.Bottom() - 6 - GridTop());
        const auto option = TouchOption::Create(
            Array<int32_t>::Of({LinesOf(w_, state_), grid_.Height, GameView::VALUE_SELECT}));
        // Its usual margin to the left would cover the ends of the last tab and of the last column.
        GameView::AddTouch(&g_, GameView::ID_VSCROLLBAR, bar.X, bar.Y, bar.Width, bar.Height,
                           GameView::VALUE_SCROLL, option->Margin(2, 40, 0, 0));
        GameView::AddTouch(&g_, GameView::ID_SCROLLBG, bar.X, bar.Y, bar.Width, bar.Height, 0,
                           TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
    }

    void AddTabArrows() {
        // With a controller the shoulder buttons are shown in place of the arrows.
        if (SubForm::GetKeyMode() == KeyModes::Joystick)
            return velto::teskel::ui::Joystick::ShowOnceButtonZLZR(
                g_, frame_.X, frame_.Y + 11, frame_.Width, w_.type_.ToString() + u"_" + w_.state_.ToString());
        // Goes 0, 1, 2, 3, each for 5 frames, and starts again after 20. The arrows move apart by
        // that many pixels.
        const int32_t drift = w_.loopCounter_ % 20 / 5;
        GameView::AddTouch(&g_, GameView::ID_ARROW, frame_.X - drift - 9, frame_.Y + 9, R::Com::Barw(),
                           map::Dir::LEFT, GameView::KEYID_LEFT,
                           TouchOption::Create()->Margin(50, -10, 20, 0));
        GameView::AddTouch(&g_, GameView::ID_ARROW, frame_.Right() + drift - 1, frame_.Y + 9, R::Com::Barw(),
                           map::Dir::RIGHT, GameView::KEYID_RIGHT,
                           TouchOption::Create()->Margin(-10, 50, 20, 0));
    }

    const SubForm& w_;
    const State& state_;
    Graphics& g_;
    const Size grid_ = SubForm::GetBuildTable();
    const Rect box_ = R::Buildui::Box()->GetBoundingRect();
    const int32_t tabHeight_ = R::Buildui::Tab()->GetBoundingRect().Height;
    Rect frame_;
    // A Sheet is made for each paint, so this starts out empty every time.
    Point guide_ = Point::Null;  // where the tutorial's finger points
};

String NameOf(const DataPack& entry) {
    if (entry == kDemolish) return SubForm::LT(u"撤去");
    if (entry == kRearrange) return SubForm::LT(u"配置換え");
    return entry == kExpand ? String(u"") : entry.Name();
}

// 0 for commands, for which the bottom bar leaves out the price.
int32_t PriceOf(const DataPack& entry) {
    if (const auto model = entry.Get<ChipModel>()) return model->GetBuildPrice();
    const auto area = entry.Get<ChipArea>();
    return area ? area->cost_ : 0;
}

void DrawBottomBar(const SubForm& w, const State& state, Graphics& g) {
    constexpr auto kStretched = velto::teskel::ui::Seb::WrapModes::Scale;
    Rect bar = R::Buildui::BuildBar()->GetBoundingRect();
    // Provides the left edge and the width; the height stays that of the image.
    GameView::GetBottomSize(bar.X, bar.Width);
    bar.Y = w.view_->GetGameHeight() - bar.Height;
    R::Buildui::BuildBar()->DrawRect(g, bar.X, bar.Y, bar.Width, bar.Height, 0, kStretched, kStretched);
    const Ref<DataPack>* entry = Chosen(w, Shown(w, state));
    if (!entry) return;
    g.SetColor(Graphics::WHITE);
    g.DrawText(NameOf(**entry), bar.X + 6, bar.Center().Y, 65, Graphics::ANCHOR_MIDDLE);

    // The price starts at 90/240 of the width, which is 120 in a bar 320 wide.
    const int32_t price = PriceOf(**entry), x = bar.X + bar.Width * 90 / 240;
    if (price <= 0) return;
    const auto small = pushed::FontSize(g, 10);
    g.DrawString(SubForm::YEN(price, true), x + 15, bar.Y + 9, Graphics::ANCHOR_DEFAULT,
                 AppData::CheckMoney(price) ? Graphics::BLACK : Graphics::RED);
    const auto coin = pushed::Scale(g, 0.34f);
    R::Com::Money()->Draw(g, x, bar.Y + 7);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const auto wholeView = pushed::NoOrigin(g);
    {
        const bool hasOwnArea = !w.pad_->IsOverlapStyle();
        if (hasOwnArea) w.BeginWindow(g);
        // Ends the area when the block is left, before the bottom bar is drawn. It is declared
        // ahead of inArea, so that one is undone first.
        const Finally end([&] {
            if (hasOwnArea) w.EndWindow();
        });
        const auto inArea = pushed::NoOrigin(g);
        Sheet(w, state, g).Draw();
    }
    DrawBottomBar(w, state, g);
}

}  // namespace

// A constexpr variable is visible only in its own file by default; extern lets others refer to it.
// WithState hands each function the window's State, which OnPageTouched does without.
extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>,
                                    .softKeys = WithState<ChooseSoftKeys>,
                                    .onPageTouched = OnPageTouched,
                                    .rows = WithState<Rows>};

}  // namespace tarnwick::form::catalogue
