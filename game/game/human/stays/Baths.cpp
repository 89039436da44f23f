// Baths, and all else that is good for the body.
#include "game/data/items/PartsData.h"
#include "game/game/human/stays/Stay.h"

namespace tarnwick::game::stays {

namespace {

// Plays visits to baths, massage chairs, hairdressers, facials and the capsule as scripts of timed
// steps on a Stay. The visitor takes a pose, then waits, gestures and moving parts of the facility
// fill the time, with Pay and Judge set between them. Changes to the agent or to kept state sit
// behind s.Now(), which ties them to their moment in the script. The order of the calls is the
// timetable, so moving one shifts what follows.
constexpr int32_t kSoakFrames = 80;

// The figure moves to `shaken` and back, this many times.
void Knead(Stay& s, int32_t times, int32_t frames, const PointF& shaken) {
    // With the ball, five kneads take 5 * (1 + 1) = 10 frames; without it, three take 3 * (2 + 2)
    // = 12.
    for (int32_t i = 0; i < times; i++) {
        if (s.For(frames)) s.Paint().Pos += shaken;
        s.Wait(frames);
    }
}

}  // namespace

Outcome Bathe(Stay& s) {
    s.Pose(s.node == 2 ? Body::BATH_R : Body::BATH_D);
    s.Wait(kSoakFrames);
    return s.Done();
}

Outcome BatheFeet(Stay& s) {
    s.Pose(Body::SIT_L);
    s.Wait(kSoakFrames);
    return s.Done();
}

// The two massage chairs of a couple start together.
Outcome HaveMassage(Stay& s) {
    const bool hasBall = s.agent.buildParts_ && s.agent.buildParts_->id_ == data::PartsData::ID_KNEADING_BALL;
    const auto knead = [&](int32_t timesWithBall, int32_t timesWithout) {
        hasBall ? Knead(s, timesWithBall, 1, {0, 0, 2}) : Knead(s, timesWithout, 2, {-1, 0, 0});
    };
    s.PoseAsItFaces(Body::SIT_U, {0, 0, 3});
    s.Pay();
    s.Wait(10);
    // Asked after paying and a short rest, so a partner who has to wait does so already seated.
    if (s.Now() && s.agent.SyncGroup(s.task)) return Outcome::Held;
    knead(5, 3);
    s.Judge();
    knead(11, 5);
    s.Wait(10);
    return s.Done();
}

// Only the head can be seen above the cape.
Outcome HaveHairDone(Stay& s) {
    constexpr int32_t kStylist = 0, kCape = 1;
    s.HideBag();
    s.Pose(Body::HEAD, s.agent.dir_, {0, 0, 8});
    s.isMirrored = false;
    s.Reveal(kCape);
    s.Wait(10);
    s.Alternate(2, 4, kStylist, 3, 4);
    s.Alternate(2, 4, kStylist, 5, 6);
    s.Judge();
    s.Alternate(2, 4, kStylist, 3, 4);
    s.Sparkle(10);
    s.Pay();
    s.Wait(4);
    s.Show(20, kStylist, 2);
    s.Conceal(kCape);
    return s.Done();
}

Outcome HaveFacial(Stay& s) {
    constexpr int32_t kTherapist = 0, kGown = 1, kTowel = 2;
    s.HideBag();
    s.Pose(Body::SLEEP_D, 2, {0, 0, 3});
    s.Act(10, Body::SIT_D, 0);
    s.Reveal(kGown, 2 + s.agent.GetGender());
    s.Reveal(kTowel);
    s.Wait(10);
    s.Alternate(2, 4, kTherapist, 5, 6);
    s.Judge();
    s.Alternate(2, 4, kTherapist, 7, 8);
    s.Alternate(2, 4, kTherapist, 9, 10);
    s.Sparkle(5, -1);
    s.Pay();
    s.Wait(25);
    // Gown and towel aren't concealed one by one as the hairdresser's cape is; tidying is left to
    // this ending.
    return s.DoneAndTidied();
}

Outcome LieInCapsule(Stay& s) {
    constexpr int32_t kLid = 1, kGlow = 2;
    constexpr int32_t kIsInside = 1;  // in the pose's `Args`, whose first entry says that the bag is put away
    const int32_t outward = Human::Rotate(s.facility, Dir::RIGHT), side = outward == Dir::RIGHT ? 1 : -1;
    // Mirrored by `side`: the couch is at (-9, -6) when the way out is to the right, else at (9,
    // -6).
    const Point onStep(-2 * side, -1), onCouch(-9 * side, -6);
    const auto openLid = [&] {
        s.Start(kLid, {Cue::SetFrame(3), Cue::Wait(3), Cue::SetFrame(4), Cue::Wait(3), Cue::SetShow(false)});
    };
    const auto closeLid = [&] {
        s.Start(kLid, {Cue::Wait(4), Cue::SetShow(true), Cue::Wait(3), Cue::SetFrame(3), Cue::Wait(3),
                       Cue::SetFrame(2)});
    };
    Array<int32_t>& args = s.Paint().Args;
    // Made once and kept with the pose, because kIsInside must last from one run to the next.
    if (args.IsNull()) args = Array<int32_t>(2);

    s.Pose(Body::STAND_L);
    s.Wait(10);
    s.Act(10, Body::HAND_L, 1);
    s.Pay();
    openLid();
    s.Act(4, Body::HAND_L, 0);
    s.Wait(10);
    s.Act(4, Body::WALK_L, 1, onStep);
    if (s.Now()) args[kIsInside] = 1;
    closeLid();
    // The lid takes 4 + 3 + 3 = 10 frames to shut, so the glow starts behind a closed lid.
    s.Wait(14);
    for (int32_t breath = 0; breath < 6; breath++) {
        s.Reveal(kGlow);
        s.Wait(8);
        s.Conceal(kGlow);
        s.Wait(8);
    }
    openLid();
    s.Wait(10);
    closeLid();
    if (s.Now()) args[kIsInside] = 0;
    s.Act(4, Body::WALK_R, 1, onStep);
    if (s.Now()) s.agent.dir_ = outward;
    s.Act(4, Body::STAND_R, 1);
    // Comes last so that lying down overrides the standing and walking poses above for as long as
    // the flag is set.
    if (args[kIsInside] == 1) s.Pose(Body::SLEEP_D, 2, onCouch);
    return s.Done();
}

}  // namespace tarnwick::game::stays
