// The first step to a fair: which of those whose facility the airport has. The first page_ tells how often
// each was held, the second where.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/data/story/FairData.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/Rows.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::fair_facility {
namespace {

using data::ChipModel;
using data::FairData;

constexpr RowStyle kRows{.rows = SubForm::SHOW_FAIR_H, .top = 9, .step = 20, .takesTwoTaps = true};
constexpr int32_t kCountPage = 0, kPages = 2;

// Holds the ids of the offered fairs in row order. Prepare fills it once, and Update and Draw both
// read it by row, so a row means the same fair to both.
struct State {
    Ints fairs;  // the rows
};

void Prepare(SubForm&, State& state) {
    std::vector<int32_t> fairs;
    // A facility that stands nowhere in the airport leaves its fair out, so the list may be empty.
    // Update and Draw test the chosen id for null for that reason.
    for (const FairData& fair : FairData::data())
        if (ChipModel::Get(fair.facility_).PlacedNum() > 0) fairs.push_back(fair.id_);
    // The sort is stable, so two fairs with the same sort_ keep the order of the data table.
    std::ranges::stable_sort(fairs, {}, [](int32_t id) { return FairData::Get(id).sort_; });
    state.fairs = Array<int32_t>::Of(fairs);
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.fairs.Length(), kRows.rows);
    TurnWithArrows(w.page_, kPages);
    // If no row is chosen, a select press does nothing here and the soft key is still looked at.
    if (const int32_t* id = Chosen(w, state.fairs); Selects() && id) {
        const auto invitation = New<SubForm>(SubForm::TYPE_FAIR_CUSTOMER);
        // The next window gets a pointer to the data's record, and with quest_ it has what the
        // later steps need.
        invitation->fair_ = &FairData::Get(*id);
        invitation->quest_ = w.quest_;
        PushAndPassOn(w, invitation);
    } else if (Soft::MODORU) {
        w.Close();
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"フェアの選択", {.page = w.page_, .pages = kPages});
    g.DrawString(u"どのフェアを開催しますか？", kMiddle, window.Header.Y, kAround, kHeadingBlue);
    if (const int32_t* id = Chosen(w, state.fairs))
        DrawFootnote(g, window, FairData::Get(*id).explain_, kInk);
    const auto font = pushed::FontSize(g, SubForm::Jp() ? 12 : 10);
    DrawRows(w, g, window, kRows, state.fairs.Length(), [&](const Row& row) {
        const FairData& fair = FairData::Get(state.fairs[row.index]);
        const ChipModel& facility = ChipModel::Get(fair.facility_);
        // The texts are anchored at their middle, so y is the middle of the row and not its top.
        const int32_t y = row.y + kRows.height / 2, right = window.Area.Right();
        constexpr int32_t kAtRight = kFromRight | Graphics::ANCHOR_MIDDLE;
        ui::AppDraw::DrawIcon(g, window.Area.X, row.y - 1, facility);
        g.SetColor(row.ink);
        g.DrawText(fair.name_, window.Area.X + 20, y, 94, Graphics::ANCHOR_MIDDLE);
        if (w.page_ != kCountPage) {
            // The box begins 64 left of the edge and is 64 wide, so a right-aligned name ends at
            // the edge, where the other page has its count.
            g.DrawText(facility.name_, right - 64, y, 64, kAtRight);
        } else if (fair.count_ < 1) {
            // A count below 1 is not written as a number: a fair never held shows this word in
            // red.
            g.DrawString(u"初", right, y, kAtRight, Graphics::GetColorOfRGB(230, 0, 0));
        } else {
            g.DrawString(SubForm::LT(u"<0>回", fair.count_), right, y, kAtRight);
        }
    });
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::fairs>};

}  // namespace tarnwick::form::fair_facility
