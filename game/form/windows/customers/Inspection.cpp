// The guard has stopped human_. The player lets him go, or has him searched: a thief is arrested, and anybody
// else is offended.
#include "game/data/Rules.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Answers.h"
#include "game/form/windows/shared/Lines.h"
#include "game/game/human/Walkers.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::inspection {
namespace {

using data::Character;
using game::Human;
using ui::AppDraw;

// The values are used as indexes into kActs, so the order there has to match.
enum Scene : int32_t { kChoosing, kSearching, kCaught, kInnocent };
constexpr int32_t kSearch = 0;  // select_
// An innocent man is cleared at frame 60. A thief is unmasked at 60 and arrested at 80.
constexpr int32_t kSearchFrames = 60, kUnmaskFrames = 20;

struct State {
    Scene scene = kChoosing;
    int32_t frame = 0;
};

// Letting him go closes the window with the scene still kChoosing, by which Finish knows that
// there was no search.
void Choose(SubForm& w, State& state) {
    TurnWithArrows(w.select_, 2);
    const bool selects = Selects();
    if (selects && w.select_ == kSearch) return Enter(state, kSearching);
    if (selects || Soft::MODORU) w.Close();
}

void Search(SubForm& w, State& state) {
    if (state.frame < kSearchFrames) return;
    if (!w.human_->thief_) {
        Enter(state, kInnocent);
        AppData::PlayJingle(R::Sound::FAILURE);
    } else if (state.frame == kSearchFrames) {
        // Reached in one frame only, since frame goes up by one; the sound would otherwise repeat.
        AppData::PlaySe(R::Sound::BOMB);
        // He changes into the thief in the same frame in which DrawSearch starts the smoke in
        // front of him.
        w.human_->charaId_ = Character::ID_THIEF;
    } else if (state.frame >= kSearchFrames + kUnmaskFrames) {
        Enter(state, kCaught);
        AppData::PlaySe(R::Sound::COIN);
        data::Award(AppData::TROPHY_THIEF);
    }
}

void Update(SubForm& w, State& state) {
    // He can be disposed of while the window is open, so this is tested before a scene makes use
    // of him.
    if (!w.human_ || w.human_->IsDisposed()) return w.Close();
    state.frame++;
    if (state.scene == kChoosing) return Choose(w, state);
    if (state.scene == kSearching) return Search(w, state);
    if (Selects()) w.Close();
}

void Finish(SubForm& w, State& state) {
    // The scene is tested first: without human_ the window closes while it is still kChoosing, and
    // human_ isn't looked at. A search that was begun is concluded even if the window ends before
    // its result.
    if (state.scene != kChoosing && !w.human_->IsDisposed()) game::walkers::ConcludeSearch(*w.human_);
}

// ---- The scene. All stand on `ground`.

constexpr int32_t kSuspectX = 110;

void DrawGuard(Graphics& g, int32_t x, int32_t ground, int32_t pose, int32_t frame) {
    AppDraw::DrawChara(g, x, ground, pose, frame, Character::Get(Character::ID_GUARDMAN));
}

void DrawSweat(const State& state, Graphics& g, int32_t x, int32_t y, int32_t set) {
    R::Body::seb()[set]->Draw(g, x, y, state.frame / 5 % 2, -1);
}

// Now and then he looks around.
void DrawWaiting(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    // A round of 100 frames: he stands until 29, looks around from 30 to 56, and is turned from 33
    // to 38 and from 45 to 50.
    const int32_t time = state.frame % 100;
    const bool looks = time >= 30 && time <= 56,
               isTurned = (time >= 33 && time <= 38) || (time >= 45 && time <= 50);
    AppDraw::DrawChara(g, kSuspectX, ground, looks ? R::Body::LOOK_R : R::Body::STAND_R,
                       looks ? isTurned : ui::BodySet::GetFrame(R::Body::STAND_R, state.frame),
                       *w.human_->GetCharacter());
}

void DrawSearch(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    constexpr int32_t kGuardX = 98;
    const Human& suspect = *w.human_;
    // The hand moves between pictures 1 and 2 until frame 40 and then rests on 1.
    DrawGuard(g, kGuardX, ground, R::Body::HAND_R, state.frame < 40 ? state.frame / 5 % 2 + 1 : 1);
    AppDraw::DrawChara(g, kSuspectX, ground, R::Body::STAND_R, 0, suspect);
    DrawSweat(state, g, kSuspectX, ground, R::Body::SWEAT_R);
    // Starts at 1 because the suspect has been drawn above. His first companion stands at 124 + 16
    // = 140, the next at 156.
    for (size_t member = 1; member < suspect.groupChara_.size(); member++) {
        const int32_t x = 124 + 16 * static_cast<int32_t>(member);
        AppDraw::DrawChara(g, x, ground + 5, R::Body::STAND_L,
                           ui::BodySet::GetFrame(R::Body::STAND_R, state.frame),
                           *suspect.groupChara_[member].chara_);
        DrawSweat(state, g, x, ground + 5, R::Body::SWEAT_L);
    }
    if (state.frame < 30) Say(g, kGuardX, ground, 26, u"ﾌｰﾑ…");
    // The surprise is for a thief, in the 20 frames between his unmasking and the arrest.
    if (!suspect.thief_ || state.frame < kSearchFrames) return;
    Say(g, kGuardX, ground, 26, u"!?");
    // Each picture stays for two frames: 60 and 61 show picture 0, 62 shows picture 1. Once they
    // are through, no smoke is drawn.
    const int32_t smoke = (state.frame - kSearchFrames) / 2;
    if (smoke < R::Effect::Smoke3()->Length()) R::Effect::Smoke3()->Draw(g, kSuspectX, ground, smoke, -1);
}

void DrawCaught(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    constexpr int32_t kGuardX = 121;
    AppDraw::DrawChara(g, kSuspectX, ground, R::Body::HAND_R, 0, *w.human_);
    DrawSweat(state, g, kSuspectX, ground, R::Body::SWEAT_R);
    DrawGuard(g, kGuardX, ground, R::Body::HAND_L, 0);
    Say(g, kGuardX, ground, 30, u"逮捕だ!!");
}

void DrawInnocent(const SubForm& w, const State& state, Graphics& g, int32_t ground) {
    constexpr int32_t kGuardX = 150;
    AppDraw::DrawChara(g, kSuspectX, ground, R::Body::STAND_R, 0, *w.human_->GetCharacter());
    DrawGuard(g, kGuardX, ground, R::Body::STAND_L, 0);
    DrawSweat(state, g, kGuardX, ground, R::Body::SWEAT_L);
    ui::Fukidashi::Show(g, kSuspectX, ground, 26, u"怒ってます", Balloon::COLOR_RED,
                        velto::framework::world::objects::BalloonStyle::Shake, state.frame);
}

// One entry per Scene, in the same order. Draw doesn't use the caption of the first, as it returns
// with the two commands before.
constexpr struct Act {
    void (*draw)(const SubForm& w, const State& state, Graphics& g, int32_t ground);
    std::u16string_view caption;
} kActs[] = {{DrawWaiting, u""},
             {DrawSearch, u"検査中…"},
             {DrawCaught, u"窃盗の証拠を発見しました!!"},
             {DrawInnocent, u"何も見つかりませんでした…"}};

void Draw(const SubForm& w, const State& state, Graphics& g) {
    // The same test as in Update, for everything below needs human_.
    if (!w.human_ || w.human_->IsDisposed()) return;
    const WindowInfo window = Window::Draw2(&g, u"取り調べ", {.wider = -10, .taller = -42});
    g.DrawString(w.human_->GetName(), kMiddle, window.Header.Y, kAround, kHeadingBlue);
    const auto hall = R::Event::Bg()->GetBRect(0);
    const int32_t x = window.Box.Center(), top = window.Box.Top + (window.Box.Height() - hall.Height) / 2;
    g.FillRect(x - hall.Width / 2 - 1, top - 1, hall.Width + 2, hall.Height + 2, Graphics::BLACK);
    R::Event::Bg()->DrawAnchor(g, x, top, 0, kAround | Graphics::ANCHOR_TOP);
    kActs[state.scene].draw(w, state, g, top + hall.Height - 8);

    if (state.scene == kChoosing) return DrawTwoCommands(w, window, 5, u"調べる", u"見逃す");
    DrawFootnote(g, window, String(kActs[state.scene].caption), kInk);
    // During the search a press does nothing, so no mark asks for one.
    if (state.scene != kSearching) DrawPushMark(g, window);
    TakeAnyTap();
}

void ChooseSoftKeys(const SubForm&, const State& state, SoftKeys keys) {
    // After the choice there is no way back: Update then listens only to Selects().
    if (state.scene != kChoosing) keys.right = Soft::NONE.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .finish = WithState<Finish>,
                                    .softKeys = WithState<ChooseSoftKeys>};

}  // namespace tarnwick::form::inspection
