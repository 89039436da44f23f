// The combinations in list1_, or all that the player has found, one on each page. If several facilities can
// take the first place, they are shown there in turn, beginning with number value1_.
#include <algorithm>

#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/CombinationData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/map/GameMap.h"

namespace tarnwick::form::dictionary {
namespace {

using data::ChipModel;
using data::CombinationData;
using velto::teskel::type::Rect;

constexpr int32_t kTurn = SubForm::DICTIONARY_SPEED, kShown = 20;  // frames; then "or" until the next turn
constexpr int32_t kRunway = -1;                                    // in place of a model

struct State {
    Ints combinations;  // one on each page
    // Counts through the turns of the shown combination's facilities: frame / kTurn is the number
    // of the one in the first place, frame % kTurn how far its turn has run.
    int32_t frame = 0;
};

// Null if the page has no entry. The result isn't const because Draw marks the combination as read
// through it.
CombinationData* Shown(const SubForm& w, const State& state) {
    const int32_t* id = EntryAt(state.combinations, w.page_);
    return id ? &CombinationData::Get(*id) : nullptr;
}

void Prepare(SubForm& w, State& state) {
    // Whole turns, so that the division in DrawParties gives value1_ back and its turn starts from
    // the beginning.
    state.frame = w.value1_ * kTurn;
    state.combinations = w.list1_;
    if (!state.combinations.IsNull()) return;
    std::vector<int32_t> found;
    for (const CombinationData& combination : CombinationData::data())
        if (IsFound(combination)) found.push_back(combination.id_);
    // Puts the new ones in front and leaves the order within both groups as it was. This is
    // settled once, so pages don't move when Draw marks a combination as read.
    std::ranges::stable_partition(found, [](int32_t id) { return CombinationData::Get(id).new_; });
    state.combinations = data::Ints::Of(found);
}

void Update(SubForm& w, State& state) {
    const int32_t before = w.page_;
    TurnWithArrows(w.page_, state.combinations.Length());
    // The next combination may have fewer facilities. A frame of 2 * kTurn left from one with
    // three would pick number 2 in a list of one, and the wrap below passes over such short lists.
    if (w.page_ != before) state.frame = 0;
    // With three facilities the frame runs from 0 to 3 * kTurn - 1, so the number stays between 0
    // and 2. With a single one it stands still.
    if (const CombinationData* shown = Shown(w, state); shown && shown->facilities_.Length() > 1)
        state.frame = (state.frame + 1) % (shown->facilities_.Length() * kTurn);
    if (Soft::MODORU) w.Close();
}

// The clip lasts until the function returns, so a picture larger than its column can't run into
// the next one. The runway has no ChipModel and is drawn from the preview of area 0, or not at all
// if that has none.
void DrawParty(Graphics& g, int32_t modelId, const Rect& column) {
    constexpr int32_t kPreviewPercent = 67;
    const auto inside = pushed::Clip(g, column.X, column.Y, column.Width, column.Height);
    if (modelId != kRunway) {
        const ChipModel& model = ChipModel::Get(modelId);
        return DrawModelWithin(g, model, std::max(model.frame_, 0), column);
    }
    if (const auto& preview = data::ChipArea::Get(0).preview_)
        DrawPreview(g, preview, column.Center(), kPreviewPercent);
}

void DrawParties(const State& state, Graphics& g, const WindowInfo& window,
                 const CombinationData& combination) {
    // One column more than there are partners: with two partners the area is divided in three,
    // column 0 for the facilities that take turns, 1 and 2 for the partners, who stay in sight
    // throughout.
    const int32_t partners = combination.aroundFacility_.Length();
    const auto columnOf = [&](int32_t i) {
        const auto column = velto::framework::util::VfUtil::GetDivisionArea(
            window.Area.X, window.Area.Right(), 10, i, partners + 1);
        return Rect(column.Left, window.Box.Top + 7, column.Right - column.Left, 60);
    };
    if (state.frame % kTurn < kShown) {
        DrawParty(g, combination.facilities_[state.frame / kTurn], columnOf(0));
    } else {
        DrawCaption(g, u"または", columnOf(0).Center().X, columnOf(0).Center().Y, kAround);
    }
    for (int32_t i = 0; i < partners; i++)
        DrawParty(g, combination.aroundFacility_[i], columnOf(i + 1));
}

void DrawEffect(Graphics& g, const WindowInfo& window, const CombinationData& combination) {
    const auto small = pushed::FontSize(g, kRowFont);
    DrawExplanation(
        g, u"<co=3c64c8>" + combination.GetEffectRange() + u"</co> " + SubForm::LT(combination.explain_),
        window.Box.Left + 4, window.Box.Bottom - 29, window.Box.Width() - 8, 26);
}

bool CanBuildOneOf(const data::Ints& modelIds) {
    return std::ranges::any_of(modelIds,
                               [](int32_t id) { return id != kRunway && IsFound(ChipModel::Get(id)); });
}

void DrawStatus(const SubForm& w, Graphics& g, const WindowInfo& window, const CombinationData& combination) {
    if (!CanBuildOneOf(combination.facilities_) || !CanBuildOneOf(combination.aroundFacility_))
        return DrawFootnote(g, window, u"まだ作れません", kLossRed);
    const int32_t members = w.apdat_->map_().combinations_.at(combination.id_);
    // In a mutual combination both sides count as members, so two of them make one. Halving rounds
    // up: 4 members give 2, 3 also give 2, and a single one still counts as 1.
    const int32_t count = combination.Check(CombinationData::FLAG_MUTUAL) ? (members + 1) / 2 : members;
    DrawFootnote(g, window,
                 count < 1 ? String(u"空港内に存在していません")
                           : SubForm::LT(u"空港内に <0>個存在しています", count));
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, SubForm::LT(u"相性辞典 "),
                      {.taller = -32, .page = w.page_, .pages = state.combinations.Length()});
    CombinationData* combination = Shown(w, state);
    if (!combination) return DrawFootnote(g, window, u"まだ見つかっていません");
    const String parties = SubForm::LT(combination->GetFacilityName()) + SubForm::LT(u" と ") +
                           SubForm::LT(CombinationData::GetFacilityName(combination->aroundFacility_));
    DrawFitted(g, parties, kMiddle, window.Header.Y, window.Box.Width(), kAround, kInk);
    DrawParties(state, g, window, *combination);
    DrawEffect(g, window, *combination);
    DrawStatus(w, g, window, *combination);
    if (!combination->new_) return;
    // Drawing is what marks a combination as read, so one whose page isn't turned to isn't marked.
    combination->SetRead(true);
    DrawNewBadge(g, window.Box.Left + 2, window.Box.Top - 1);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = WithState<Update>, .draw = WithState<Draw>};

}  // namespace tarnwick::form::dictionary
