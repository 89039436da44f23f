// Two parts of a kind and level make one of the next level: which to make, of which two, and the finished
// one.
#include "game/data/items/PartsData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/research/Research.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form {

using namespace research;
using game::Parts;
using game::Store;
using ui::AppDraw;
using ui::DataList;
using ui::DataPack;
using Ints = Array<int32_t>;

namespace {

constexpr int32_t kMaterials = 2;

// Callers pass the middle of the picture as x and y. The shift of 16 to the left and up sets the
// doubled icon around that point.
void DrawLarge(Graphics& g, const Parts& parts, int32_t x, int32_t y) {
    const auto large = pushed::Scale(g, 2);
    AppDraw::DrawIcon(g, x - 16, y - 16, parts);
}

}  // namespace

namespace upgrade_choice {
namespace {

struct State {
    std::vector<Ref<DataPack>> targets;  // one on each page, with the number of its materials as argument
};

// A target of level 3 gives the same part at level 2. Gather looks for this value and the recipe
// shows it, so both follow from the target alone.
Parts MaterialOf(const Parts& target) {
    return {*target.Data(), target.level_ - 1};
}

void Prepare(SubForm& w, State& state) {
    state.targets = w.apdat_->GetUpgradePartsList(0);
}

// Lists the matching parts, those in the store first and then those fitted to facilities. The
// order matters, because the next window remembers its choices as row numbers in this list.
Ref<DataList> Gather(SubForm& w, const Parts& material) {
    const auto found = New<DataList>(0);
    for (const Ref<Parts>& parts : Store::GetInstance().GetParts())
        if (parts->Equals(material)) found->List.push_back(DataPack::Make(parts));
    // A fitted part carries the cell of its facility as arguments, while one from the store has
    // none. HolderOf tells the two apart by this alone, so a pack from the store must stay without
    // arguments.
    for (const Ref<map::Building>& facility : w.apdat_->map_().GetBuildings())
        if (facility->parts_ && facility->parts_->Equals(material))
            found->List.push_back(
                DataPack::Make(facility->parts_, 1, Ints::Of({facility->xi_, facility->yi_})));
    return found;
}

// Gathers the materials afresh instead of relying on the number stored with the page. The target
// and the list travel in parts_ and dataList_, which must both be set before the next window is
// pushed.
void Choose(SubForm& w, const Ref<Parts>& target) {
    const Ref<DataList> materials = Gather(w, MaterialOf(*target));
    if (materials->Count() < kMaterials) return Refuse(u"素材が足りません");
    const auto next = New<SubForm>(SubForm::TYPE_UPGRADE_PARTS_MATERIAL);
    next->parts_ = target;
    next->dataList_ = materials;
    PushAndPassOn(w, next);
}

// With no targets EntryAt finds no page, so Selects is not even asked and only the way back
// remains.
void Update(SubForm& w, State& state) {
    TurnWithArrows(w.page_, std::ssize(state.targets));
    if (const auto* page = EntryAt(state.targets, w.page_); page && Selects())
        return Choose(w, (*page)->Get<Parts>());
    if (Soft::MODORU) w.Close();
}

// The text is measured first because the icon stands to its left, and the width changes with the
// name of the material.
void DrawRecipe(Graphics& g, const WindowInfo& window, const Parts& material, bool isEnough) {
    const int32_t y = window.Area.Bottom() - 6, right = window.Area.Right();
    const String text = SubForm::LT(u"<0> x 2個", material.GetName());
    DrawRule(g, window, y - 5, 5);
    DrawCaption(g, u"素材", window.Area.X, y);
    AppDraw::DrawIcon(g, right - g.StringWidth(text) - 20, y - 3, material);
    g.DrawString(text, right, y, kFromRight, isEnough ? kInk : kTooDear);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, u"作成する施設用品の選択",
                      {.taller = 6, .page = w.page_, .pages = static_cast<int32_t>(state.targets.size())});
    const auto* page = EntryAt(state.targets, w.page_);
    if (!page) return;
    const Parts& target = *(*page)->Get<Parts>();
    // The count only decides the colours here. A target with one material is greyed out but can
    // still be selected, and Choose then answers with the reason.
    const bool isEnough = (*page)->Argi[0] >= kMaterials;
    const int32_t height = R::Event::Box2()->GetBRect(0).Height, middle = window.Box.Top + 11 + height / 2;
    DrawCaption(g, target.GetName(), kMiddle, window.Header.Y, kAround);
    R::Event::Box2()->DrawAnchor(g, window.Box.Center(), middle, 0, kCentred);
    DrawLarge(g, target, window.Box.Center(), middle);
    g.SetColor(isEnough ? kInk : kGreyedOut);
    window.DrawCommand(SubForm::LT(u"素材を選ぶ"), kMiddle, window.Footer.Y, GameView::VALUE_DUMMY);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawExplanation(g, target.GetExplain(), window.Area.X, window.Box.Top + height + 20, window.Area.Width,
                    40);
    DrawRecipe(g, window, MaterialOf(target), isEnough);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace upgrade_choice

// Which two of the parts in dataList_ become parts_. If a part is fitted to a facility, its pack has that
// facility's cell as arguments. The result is 1 when the work has begun.
namespace upgrade_materials {
namespace {

using velto::teskel::surface::TouchOption;

enum Focus : int32_t { kOnList, kOnStart };

// Rows count from 0, so -1 can't be mistaken for one. SlotOf can therefore search for a row and
// for a free slot in the same way.
constexpr int32_t kEmpty = -1;
constexpr RowStyle kRows{.rows = SubForm::SHOW_MATERIAL_H, .top = 9};

struct State {
    std::array<int32_t, kMaterials> chosen{kEmpty, kEmpty};  // rows
};

// The slot that holds the row, or for kEmpty a free one; null when there is none.
auto* SlotOf(auto& state, int32_t row) {
    const auto slot = std::ranges::find(state.chosen, row);
    return slot == state.chosen.end() ? nullptr : &*slot;
}

// Null means that the part lies in the store. Begin and DrawRow both rely on that to tell where a
// material comes from.
Ref<map::Building> HolderOf(const SubForm& w, const DataPack& material) {
    if (material.Argi.IsNullOrEmpty()) return nullptr;
    return w.apdat_->map_().GetBuildingFromLocation(material.Argi[0], material.Argi[1]);
}

// Selecting a chosen row again frees its slot, so no row can fill both slots. From {3, 5}, row 3
// gives {-1, 5}, and row 8 after that gives {8, 5}.
void Toggle(State& state, int32_t row) {
    int32_t *taken = SlotOf(state, row), *free = SlotOf(state, kEmpty);
    AppData::PlaySe(taken ? R::Sound::OFF : R::Sound::PING);
    // With both slots full a new row replaces the one in the last slot: {3, 5} and row 7 become
    // {3, 7}.
    int32_t& slot = taken ? *taken : free ? *free : state.chosen.back();
    slot = taken ? kEmpty : row;
}

// Empties one slot at each call, the last filled one first. With {4, -1} the loop passes over the
// free slot and clears the 4; with both free the window closes.
void TakeBack(SubForm& w, State& state) {
    for (int32_t slot = kMaterials - 1; slot >= 0; slot--)
        if (std::exchange(state.chosen[slot], kEmpty) != kEmpty) return;
    w.Close();
}

// Both slots must be filled, since each is used as an index into dataList_ without a check. Decide
// sees to that before it asks.
void Begin(SubForm& w, State& state) {
    AppData::SubPoint(w.parts_->GetUpgradeCost());
    for (const int32_t row : state.chosen) {
        const DataPack& material = *(*w.dataList_)[row];
        // A fitted part is taken off its facility, which is left with none. A part from the store
        // is subtracted there instead, so each material is used up in just one place.
        if (const auto facility = HolderOf(w, material)) {
            facility->parts_ = nullptr;
        } else {
            Store::GetInstance().Sub(*material.Get<Parts>());
        }
    }
    // The same id and level go to the list of upgrades and to the laboratory, so the two entries
    // describe one job.
    const auto job = Ints::Of({w.parts_->partsId_, w.parts_->level_, 0});
    w.apdat_->upgradeParts_.push_back(job);
    w.apdat_->SetLaboResearch(map::building::LaboTypes::Parts, job);
    TellBegun(u"『<co=60,100,200><0></co>』の作成を開始しました", w.parts_->GetName());
    w.Close(1);
}

// The slots are checked before the points, so with both lacking the player hears about the
// materials first. Nothing is taken from the stock until the question is answered with yes.
void Decide(SubForm& w, State& state) {
    const int32_t cost = w.parts_->GetUpgradeCost();
    if (SlotOf(state, kEmpty)) return Refuse(u"素材を二つ選んでください");
    if (RefuseUnlessPaidInPoints(cost)) return;
    // The answer comes later and works on w and state by reference, so this window and its state
    // must still exist when Begin runs.
    w.Ask(SubForm::LT(u"素材を二つ消費して、\n<0>を作ります", w.parts_->GetName()), SubForm::kYes,
          [&w, &state] { Begin(w, state); });
}

// Selecting means toggling a row while the focus is on the list, and starting while it is on the
// button. The keys further down work with either focus.
void Update(SubForm& w, State& state) {
    Canvas& keys = Canvas::GetInstance();
    if (w.focus_ == kOnList) {
        w.ScrollControl(w.dataList_->Count(), kRows.rows);
        if (Chosen(w, w.dataList_->List) && Selects()) return Toggle(state, w.select_);
    } else if (Selects()) {
        return Decide(w, state);
    } else if (Repeats(Canvas::KEY_UP)) {
        w.focus_ = kOnList;
    }
    // These keys reach Decide even with a slot free, so the check for materials has to stay there
    // and can't be left to the soft key or the button.
    if (Soft::KETTEI || keys.CheckKeyPulse(Canvas::KEY_X)) return Decide(w, state);
    // B undoes the choices one at a time, whereas the soft key below leaves at once whatever is
    // chosen.
    if (keys.CheckKeyPulse(Canvas::KEY_B)) return TakeBack(w, state);
    if (Soft::MODORU) w.Close();
}

// The left soft key is set to the deciding one only when no slot is free.
void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    if (!SlotOf(state, kEmpty)) keys.left = Soft::KETTEI.Id;
}

void DrawSlots(const SubForm& w, const State& state, Graphics& g, int32_t left, int32_t y) {
    for (int32_t slot = 0; slot < kMaterials; slot++) {
        // A free slot holds -1, for which EntryAt gives no entry, so the empty background is drawn
        // and no icon.
        const auto* material = EntryAt(w.dataList_->List, state.chosen[slot]);
        R::Com::IconBg()->Draw(g, left + 18 * slot, y, material ? 1 : 0, -1);
        if (material) AppDraw::DrawIcon(g, left + 18 * slot + 1, y + 1, *(*material)->Get<Parts>(), 14);
    }
}

void DrawRow(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, Row row) {
    const DataPack& material = *(*w.dataList_)[row.index];
    const auto& area = window.Area;
    const bool isTaken = SlotOf(state, row.index);
    // While the button has the focus, the row loses its mark as the selected one and its ink, so
    // that only one place looks active.
    if (w.focus_ != kOnList) row = {row.index, row.y, false, kInk};
    // The green goes down before the rest of the row, which would otherwise be covered by it. It
    // reaches one pixel beyond the area on both sides.
    if (isTaken)
        g.FillRect(area.X - 1, row.y, area.Width + 2, kRows.height, Graphics::GetColorOfRGB(200, 255, 200));
    BeginRow(g, window, kRows, row, TouchOption::Create()->ExtendValues(GameView::VALUE_FOCUS | kOnList));
    AppDraw::DrawIcon(g, area.X, row.y - 1, material);
    DrawFitted(g, material.Name(), area.X + 20, row.y + 2, 82, kFromLeft, row.ink);
    if (const auto facility = HolderOf(w, material))
        DrawFitted(g, facility->GetModelName(), area.Right(), row.y + 2, 76, kFromRight, row.ink);
    if (isTaken) R::Com::Check()->Draw(g, area.X - 8, row.y + 2, 0, -1);
    DrawFinger(w, g, window, kRows, row);
}

void DrawCostAndStart(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kButtonX = 2;
    const int32_t y = window.Footer.Y;
    const bool isChosen = w.focus_ == kOnStart;
    DrawPointMark(g, window.Box.Left, y - 1, kFromLeft);
    DrawCaption(g, u"消費ﾎﾟｲﾝﾄ", window.Box.Left + 20, y);
    ui::GUtil::DrawNumPointCost(g, w.parts_->GetUpgradeCost(), kMiddle, y + 1, kFromRight, false);
    // Grey is only a hint, as the button still takes the touch and Decide names what is missing.
    g.SetColor(SlotOf(state, kEmpty) ? kGreyedOut : Graphics::BLACK);
    window.DrawCommand(SubForm::LT(u"スタート"), (kMiddle + window.Box.Right) / 2, y, 10, isChosen, isChosen,
                       GameView::VALUE_FOCUS | kOnStart,
                       TouchOption::Create()->Button(kButtonX, 0, 0, 0, 67));
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"素材の選択", {.taller = -10});
    SubForm::DrawScroll(g, window, w.dataList_->Count(), kRows.rows, 0, GameView::VALUE_SELECT);
    DrawCostAndStart(w, state, g, window);
    DrawSlots(w, state, g, window.Box.Left, window.Header.Y - 2);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawCaption(g, u"装備中の施設", window.Area.Right(), window.Header.Y, kFromRight);
    for (const Row& row : RowsInSight(w, window, kRows, w.dataList_->Count()))
        DrawRow(w, state, g, window, row);
}

}  // namespace

// There is no prepare step, because upgrade_choice has filled parts_ and dataList_ before it
// pushes this window.
extern constexpr WindowKind kWindow{
    .update = WithState<Update>, .draw = WithState<Draw>, .softKeys = WithState<ChooseSoftKeys>};

}  // namespace upgrade_materials

// The window that shows the finished part, parts_.
namespace upgrade_result {
namespace {

using namespace notice;

void Prepare(SubForm& w) {
    w.SetEvent(SubForm::EVENT_PARTS, SubForm::LT(u"<0>が\n完成しました!!", w.parts_->GetName()));
}

// The new part enters the store here and nowhere else in this window, so the finish step must run
// once for each finished part.
void Receive(SubForm& w) {
    Store::GetInstance().Add(*w.parts_);
}

void Draw(const SubForm& w, Graphics& g) {
    const auto centre = DrawBox(w, g).Center();
    DrawLarge(g, *w.parts_, centre.X, centre.Y);
    R::Com::Get()->DrawAnchor(g, centre.X, Stage(w).Y + 2, 0, kAround);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Receive};

}  // namespace upgrade_result
}  // namespace tarnwick::form
