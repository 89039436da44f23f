// A new airport: the player names city, airport and airline (textAry_), and says who runs it (select2_). Then
// a job sets the game up in the slot value3_, and the picture fades into the play screen.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/form/FormManager.h"
#include "framework/form/ThreadController.h"
#include "game/form/Announcer.h"
#include "game/form/GameForm.h"
#include "game/form/windows/WindowKind.h"
#include "game/panel/MainPanel.h"
#include "game/savedata/SaveManager.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::new_game {
namespace {

using velto::teskel::surface::TouchOption;

// The window starts in kEditing, goes to kStarting when the player confirms and to kStarted when
// the job succeeds. A failed job puts it back to kEditing.
enum Scene { kEditing, kStarting, kStarted };

// The index here is also the row number and the index into textAry_, so the order must not change
// on its own. `letters` is the limit handed to the panel.
constexpr struct Name {
    std::u16string_view caption, prompt;
    int32_t letters;
} kNames[] = {{u"拠点都市", u"都市の名前", 10},
              {u"空港の名前", u"空港の名前", 14},
              {u"航空コード", u"航空コード(3文字)", 3}};
// Rows 0 to 2 are the names. kOwnerRow therefore also serves as the number of names, and a fourth
// name would have to move it.
constexpr int32_t kOwnerRow = 3, kStartRow = 4, kRows = 5;

struct State {
    Scene scene = kEditing;
    // framesSinceStart stays 0 until kStarted, which keeps the black of the fade clear while the
    // job runs.
    int32_t frame = 0, framesSinceStart = 0;
};

// Opens a panel that starts with the present name. A null answer leaves that name as it was.
void AskName(SubForm& w, int32_t row) {
    const Name& name = kNames[row];
    New<panel::MainPanel>(SubForm::LT(String(name.prompt)), w.textAry_[row], name.letters)
        ->Show(w.canvas_(), [names = w.textAry_, row](const String& text) {
            if (!text.IsNull()) names[row] = text;
        });
}

// The scene changes before the job starts, so that it can't overwrite the scene which
// OnThreadSuccess or OnThreadFailure sets. AppData::NewGame gets the values in this order: the
// three names, then the owner.
void Start(SubForm& w, State& state) {
    Enter(state, kStarting);
    w.Thread->Start(SubForm::THMODE_NEWGAME(), {w.textAry_[0], w.textAry_[1], w.textAry_[2], w.select2_});
}

void Edit(SubForm& w, State& state) {
    w.ScrollControl(kRows, kRows);
    // The owner is 0 or 1, so left and right both just swap them.
    if (w.select_ == kOwnerRow && (Repeats(Canvas::KEY_LEFT) || Repeats(Canvas::KEY_RIGHT)))
        w.select2_ = 1 - w.select2_;

    // A press on the owner row matches neither branch below and does nothing, because the arrow
    // keys or a tap choose the owner.
    if (!Selects()) {
        if (Soft::MODORU) w.Close();
    } else if (w.select_ < kOwnerRow) {
        AskName(w, w.select_);
    } else if (w.select_ == kStartRow) {
        // The answer comes later and uses both references, so the window and its state must still
        // exist then.
        w.Ask(u"ゲームを開始します", SubForm::kYes, [&w, &state] { Start(w, state); });
    }
}

void Update(SubForm& w, State& state) {
    constexpr int32_t kFadeFrames = 20;
    state.frame++;
    if (state.scene == kEditing) Edit(w, state);
    // The counter rises only in kStarted, and `==` holds for a single frame, so the form is
    // changed once and not again on each later frame.
    if (state.scene == kStarted && ++state.framesSinceStart == kFadeFrames)
        w.formMan_->ChangeCurrentForm(w.apdat_->frmGame_);
}

void DrawNames(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window) {
    for (int32_t row = 0; row < kOwnerRow; row++) {
        const int32_t y = window.Area.Y + 6 + 24 * row;
        // Outside kEditing no row is marked, as the names have already gone to the job.
        const bool chosen = state.scene == kEditing && w.select_ == row;
        {
            // The half scale ends with this block, so the texts below keep their normal size.
            const auto fine = pushed::Scale(g, 0.5f);
            R::Newgame::Bar()->DrawAnchor(g, kMiddle, y - 5, 0, kAround);
        }
        g.SetColor(kHeadingBlue);
        g.DrawText(String(kNames[row].caption), window.Area.X + 15, y, 60, kAround);
        g.SetColor(kInk);
        window.DrawSelectBox(w.textAry_[row], window.Area.Right() - 100, y, 90, chosen, chosen,
                             w.Tv(GameView::VALUE_SELECT, row));
    }
}

// Owner 0 stands at x = 85 and owner 1 at x = 155. Both are drawn and can be tapped, but the
// frame, arrows and balloon belong to the chosen one.
void DrawOwner(const SubForm& w, const State& state, Graphics& g, const WindowInfo& window, int32_t owner) {
    const auto frame = R::Newgame::Frame()->GetBRect();  // twice as fine as it is shown
    const int32_t x = 85 + 70 * owner, ground = window.Box.Bottom - 18,
                  top = window.Box.Bottom - frame.Height / 2 - 10;
    // Switches between two steps every ten frames: 0 to 9 give 0, 10 to 19 give 1, and 20 gives 0
    // again.
    const int32_t step = velto::teskel::ui::IApplication::TotalFrames() / 10 % 2;
    (owner == 0 ? R::Com::OwnerM() : R::Com::OwnerF())->Draw(g, x, ground, step, -1);
    // One tap carries two values, the owner and the owner row, so that the selection moves to this
    // row as well. A picture 80 wide is shown 40 wide, and the area then runs from x - 20 to x +
    // 20.
    if (state.scene == kEditing)
        GameView::AddTouch(
            &g, GameView::ID_DLGSEL, x - frame.Width / 4, top, frame.Width / 2, frame.Height / 2,
            w.Tv(GameView::VALUE_SELECT2, owner),
            TouchOption::Create()->Margin(0, 0, 0, 0)->ExtendValues(w.Tv(GameView::VALUE_SELECT, kOwnerRow)));
    if (owner != w.select2_) return;
    {
        const auto fine = pushed::Scale(g, 0.5f);
        R::Newgame::Frame()->DrawAnchor(g, x, top, 0, kAround);
        // This leaves the whole function and not just the block, so the balloon, too, shows only
        // while the owner row is selected.
        if (w.select_ != kOwnerRow) return;
        // Half the shown width plus a gap of 5. The last term adds 0 or 1 in turn, which makes the
        // arrows twitch.
        const int32_t aside = frame.Width / 4 + 5 + state.frame / 10 % 2;
        R::Newgame::Arrow()->DrawAnchor(g, x - aside, top + frame.Height / 4, 0, kCentred);
        R::Newgame::Arrow()->DrawAnchor(g, x + aside, top + frame.Height / 4, 1, kCentred);
    }
    ui::Fukidashi::Show(g, x, ground, 27, u"私が社長です", velto::teskel::ui::Balloon::Blue,
                        velto::framework::world::objects::BalloonStyle::Normal, state.frame);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"新しい空港", {.wider = 9, .header = -1});
    R::Newgame::Bg()->DrawAnchor(g, window.Box.Center(), window.Box.Top + 4, 0, kAround);
    DrawNames(w, state, g, window);
    DrawOwner(w, state, g, window, 0);
    DrawOwner(w, state, g, window, 1);

    g.SetColor(Graphics::BLACK);
    if (state.scene == kEditing) {
        const bool chosen = w.select_ == kStartRow;
        window.DrawCommand(u"開始する", kMiddle, window.Footer.Y, 10, true, chosen,
                           w.Tv(GameView::VALUE_SELECT, kStartRow));
        // What follows is for the scenes after editing, where the waiting text takes the place of
        // the button.
        return;
    }
    const String waiting = SubForm::LT(u"ゲームの開始中");
    // Shows none to three dots, one more every five counts: 0 to 4 give none, 15 to 19 give three.
    // The text is centred without its dots, so it doesn't shift as they come and go.
    g.DrawString(waiting + String(u"...").Substring(0, w.draw_ / 5 % 4), kMiddle - g.StringWidth(waiting) / 2,
                 window.Footer.Y);
    // Without the window's origin the rectangle starts at the corner of the view and covers all of
    // it.
    const auto wholeView = pushed::NoOrigin(g);
    // The black is full after 15 frames, before Update changes the form at frame 20, so the change
    // itself isn't seen.
    g.SetColor(0, 0, 0, velto::teskel::graph::Graph::Easing(0, 255, 15, state.framesSinceStart, 0));
    g.FillRect(0, 0, w.view_->GetGameWidth() + 1, w.view_->GetGameHeight() + 1);
}

void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    if (state.scene != kEditing) keys.left = keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = [](SubForm&) { R::Newgame::Load(); },
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = [](SubForm&) { R::Newgame::Dispose(); },
                                    .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::new_game

namespace tarnwick::form {

// ---- The job

const SubForm::Id& SubForm::THMODE_NEWGAME() {
    // Registered once, at the first call. The handlers below compare with this same id to tell
    // whether a job is theirs.
    static const Id mode = velto::framework::form::ThreadController::Regist(Type(), false, false, false);
    return mode;
}

// There is no result to hand over: success is told by the scene alone, and a failure arrives as an
// exception in OnThreadFailure.
Value SubForm::OnThreadExecute(const Id& mode, const ThreadArgs& args) {
    if (mode == THMODE_NEWGAME()) AppData::NewGame(value3_, args);
    return nullptr;
}

void SubForm::OnThreadSuccess(const Id& mode, const ThreadArgs&, const Value&) {
    // The mode is checked first, because only the window that started this job owns a
    // new_game::State.
    if (mode == THMODE_NEWGAME()) Own<new_game::State>().scene = new_game::kStarted;
}

// Returns false for the jobs of other windows, and true once the failure has been shown here.
bool SubForm::OnThreadFailure(const Id& mode, const ThreadArgs&, const std::exception_ptr& error) {
    if (mode != THMODE_NEWGAME()) return false;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        velto::teskel::util::Log::Survived(u"a new game", e);
        ShowUnasked(
            MakeDialog(LT(u"ゲームの開始に失敗しました") + u"\n" + savedata::SaveManager::ReasonOf(e)));
    }
    // The names and the owner are still in the window, so the player can try again without typing
    // them anew.
    Own<new_game::State>().scene = new_game::kEditing;
    return true;
}

}  // namespace tarnwick::form
