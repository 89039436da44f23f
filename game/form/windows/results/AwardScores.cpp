// How the airport would be judged today, field by field. Choosing one (select_) tells how to do better.
#include "game/data/story/EventData.h"
#include "game/form/windows/results/Stage.h"
#include "game/form/windows/shared/Lines.h"
#include "game/savedata/SaveData.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form::award_scores {
namespace {

using velto::teskel::surface::TouchOption;

// Filled once by Prepare and only read by Draw, so the figures stay as they were when the window
// opened.
struct State {
    std::array<int32_t, AppData::EXAM_NUM> scores{};
};

void Prepare(SubForm& w, State& state) {
    // Draw needs the stage pictures from its first frame, since PlateOf measures one of them to
    // lay out the rows.
    stage::Load();
    state.scores = w.apdat_->GetExamPoints().points;
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_AWARD);
}

void Update(SubForm& w) {
    w.ScrollControl(AppData::EXAM_NUM, AppData::EXAM_NUM);
    if (Selects()) {
        // The row number is added to the first event's number, so the hints must lie one after
        // another in the order of the fields: row 2 runs ID_AWARDEXPL_MEAL + 2.
        AppData::ExecEvent(data::EventData::ID_AWARDEXPL_MEAL + w.select_);
    } else if (Soft::MODORU) {
        w.Close();
    }
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"空港評価", {.wider = 10, .taller = 26, .header = -1});
    for (int32_t field = 0; field < AppData::EXAM_NUM; field++) {
        const auto plate = stage::PlateOf(window, field);
        // The last argument is the earlier score, which DrawField shows as a darker stretch inside
        // the bar when the present one is higher.
        stage::DrawField(g, window, field, state.scores[field], AppData::save_()->latestSectionScore_[field]);
        if (field == w.select_) R::Com::FingerR()->Draw(g, plate.X - 2, plate.Y + plate.Height / 2);
        GameView::AddTouch(&g, GameView::ID_DLGSEL, plate.X, plate.Y, plate.Width, plate.Height,
                           GameView::VALUE_SELECT | field,
                           TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT));
    }
    DrawFootnote(g, window, u"項目を選択してヒントが見れます");
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = WithState<Prepare>, .update = Update, .draw = WithState<Draw>, .finish = stage::Release};

}  // namespace tarnwick::form::award_scores
