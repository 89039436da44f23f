// Ways to pass the time until the flight.
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/util/VfUtil.h"
#include "game/game/human/stays/Stay.h"

namespace tarnwick::game::stays {

namespace {

// Plays the pastimes of waiting customers, each as a timeline of poses for the guest and frames
// for the objects around him. Objects that must move while the guest does something else get their
// pictures queued through Play, once, in a frame where s.Now() holds. From then on they run beside
// the timeline, so the waits in both have to be kept in step by hand.
struct Shot {
    int32_t after, frame;
};

void Play(ChipObject& object, std::initializer_list<Shot> shots) {
    // Each wait counts from the shot before, not from the start: {12, 17}, {4, 18} shows frame 18
    // after 16 frames.
    for (const auto& [after, frame] : shots) {
        object.AddTask(Cue::Wait(after));
        object.AddTask(Cue::SetFrame(frame));
    }
}

// The ball leaves the tee, and the display counts the yards.
void StrikeBall(ChipObject& display, ChipObject& ball) {
    display.Frame = 6;
    Play(display, {{2, 7}, {2, 4}, {2, 5}, {2, 8}, {2, 9}, {2, 10}});
    // The waits of the display add up to 12 + 24 + 16 = 52 frames, of which these four rounds make
    // 24.
    for (int32_t i = 0; i < 4; i++)
        Play(display, {{2, 11}, {2, 12}, {2, 13}});
    Play(display, {{2, 8}, {2, 9}, {2, 10}, {2, 4}, {4, 5}, {4, 2}});
    ball.Frame = 26;
    Play(ball, {{2, 27}, {2, 28}, {2, 29}});
}

// Shows eight scenes, never the same one twice in a row.
void RunFilm(ChipObject& screen) {
    using velto::framework::util::VfUtil;
    constexpr int32_t kFirstScene = 4, kScenes = 8, kSceneFrames = 20;
    const int32_t choice = R::Chip::Theaterroom()->GetMaxFrame() - kFirstScene;
    int32_t scene = VfUtil::Random(choice);
    screen.Frame = kFirstScene + scene;
    for (int32_t i = 1; i < kScenes; i++) {
        // The step lies between 1 and choice - 1, so it can't come back to the same scene. With
        // six scenes, scene 5 is followed by one of 0 to 4. There must be at least two to choose
        // from.
        scene = Mod(scene + 1 + VfUtil::Random(choice - 1), choice);
        Play(screen, {{kSceneFrames, kFirstScene + scene}});
    }
    screen.AddTask(Cue::Wait(kSceneFrames));
    screen.AddTask(Cue::SetShow(false));
}

}  // namespace

Outcome UseComputer(Stay& s) {
    s.HideBag();
    s.Pose(Body::SIT_U);
    s.Wait(20);
    s.Fiddle(6, Body::SIT_U);
    s.Wait(20);
    return s.Done();
}

Outcome Pray(Stay& s) {
    s.Pose(Body::STAND_U);
    s.Wait(10);
    s.Pay();
    s.Act(10, Body::HAND_U, 2);
    s.Wait(20);
    s.Fiddle(4, Body::HAND_U);
    s.Wait(10);
    return s.DoneAndTidied();
}

Outcome PlayGolf(Stay& s) {
    constexpr int32_t kDisplay = 0, kScreen = 1, kBall = 2;
    // In frames. The player watches the ball after his last step.
    constexpr int32_t kBallLands = 110, kEnd = 130;
    s.HideBag();
    s.Pose(Body::GOLF, 8);
    s.Reveal(kDisplay, 1);
    s.Act(10, Body::STAND_U, 0);
    s.Reveal(kBall);
    s.Pay();
    s.Act(10, Body::GOLF, 0);
    s.Set(kDisplay, 3);
    s.Reveal(kScreen);
    s.Act(2, Body::GOLF, 0);
    s.Act(4, Body::GOLF, 2);
    s.Act(4, Body::GOLF, 3);
    s.Act(20, Body::GOLF, 4);
    s.Set(kBall, 25);
    s.Set(kScreen, 16);
    if (s.Now()) Play(s.Object(kScreen), {{12, 17}, {4, 18}, {16, 19}, {4, 20}, {4, 21}, {4, 22}, {6, 21}});
    s.Act(2, Body::GOLF, 5);
    if (s.Now()) StrikeBall(s.Object(kDisplay), s.Object(kBall));
    s.Wait(6);
    if (s.task.Frame == kBallLands) s.JudgeOnce();
    // The timed steps above add up to only 58 frames, so the end is set by frame number instead.
    return s.task.Frame < kEnd ? Outcome::GoesOn : s.DoneAndTidied();
}

// Each seat has a stick of its own, with three frames: straight, and to either side.
Outcome FlySimulator(Stay& s) {
    constexpr int32_t kHorizon = 0;
    // Object 0 is the horizon, which the seats share. Node 1 has stick 2 with frame 4 for
    // straight, and 5 and 6 for the sides.
    const int32_t stick = s.node + 1, level = 3 * s.node + 1;
    const auto bank = [&](int32_t side, int32_t horizon, int32_t pose, int32_t poseAfter) {
        s.Set(stick, level + side);
        s.Reveal(kHorizon, horizon);
        s.Act(4, Body::SIT_L, pose);
        s.Set(stick, level);
        s.Conceal(kHorizon);
        s.Act(4, Body::SIT_L, poseAfter);
    };
    s.HideBag();
    s.Pose(Body::SIT_L);
    s.Wait(10);
    s.Pay();
    s.Act(10, Body::SIT_L, 1);
    // A bank takes 4 + 4 frames, so six rounds to both sides make 96.
    for (int32_t i = 0; i < 6; i++) {
        bank(1, 8, 2, 1);
        bank(2, 7, 1, 2);
    }
    s.Act(10, Body::SIT_L, 1);
    return s.DoneAndTidied();
}

Outcome WatchFilm(Stay& s) {
    constexpr int32_t kDarkness = 0, kCurtain = 1, kScreen = 2;
    s.HideBag();
    s.Pose(Body::SIT_L);
    s.Wait(20);
    s.Reveal(kDarkness);
    s.Set(kCurtain, 3);
    s.Reveal(kScreen);
    if (s.Now()) RunFilm(s.Object(kScreen));
    s.Pay();
    s.Judge(120);
    // Longer than the film, whose eight scenes of 20 frames make 160, so the screen is dark again
    // before the objects are reset.
    s.Wait(180);
    if (s.Now()) s.facility->ResetObjects();
    s.Wait(20);
    return s.Done();
}

Outcome WatchAircraft(Stay& s) {
    // No moment for paying is named here. PayWhatIsDue sees to it if the model gives a percentage
    // other than -1.
    s.Wait(80);
    return s.Done();
}

}  // namespace tarnwick::game::stays
