/*
 * Draws the name and the figure of whoever speaks in a talk window. The speaker comes in a pack
 * that holds a character, a character's number or a tour, and both overrides sort these out, with
 * CharacterOf covering the first two. The window's mode_ can replace the single speaker by a pair
 * or put smoke before him. In the end each figure goes through the static DrawChara, which chooses
 * between a body sprite and a resident with a face.
 */
#include "game/form/engine/TalkFormEngine.h"

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/ui/VfDataPack.h"
#include "game/R.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/form/SubForm.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"

namespace tarnwick::form::engine {

using data::Character;
using data::TourData;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::IApplication;

namespace {

// A tag in the text gives only the number of the speaker.
const Character* CharacterOf(const TalkFormEngine::Pack& pack) {
    if (pack->DataType == &TypeOf<int32_t>()) return Character::Find(pack->Get<int32_t>());
    return pack->Get<Character>().Get();
}

bool HasFace(const Character& chara) {
    return chara.talk_ != -1;
}

// A small face is stored 500 places after the normal one: talk_ 12 has it at 512. If the list is
// too short or that place is empty, the normal face is used. Call it only for characters with a
// face, since -1 would lead to 499.
int32_t FaceOf(const Character& chara, bool mini) {
    constexpr int32_t kFirstMini = 500;
    const auto& faces = R::Resident::img();
    const int32_t small = chara.talk_ + kFirstMini;
    return mini && small < faces.Length() && faces[small] ? small : chara.talk_;
}

// Translates a pose of R::Body into one of R::Resident, so that callers need to name only the
// former. Other values are passed on unchanged.
int32_t ResidentPoseOf(int32_t seb) {
    if (seb == R::Body::TALK_R || seb == R::Body::STAND_R) return R::Resident::TALK_U;
    return seb == R::Body::TALK_L || seb == R::Body::STAND_D ? R::Resident::TALK : seb;
}

void DrawStanding(Graphics& g, int32_t x, int32_t y, const Character& chara) {
    TalkFormEngine::DrawChara(g, x, y, chara, R::Body::STAND_D, IApplication::TotalFrames(), false);
}

void DrawPair(Graphics& g, int32_t x, int32_t y, const Character& left, const Character& right) {
    // One speaker without a face is enough to make both small, so that the two match in size.
    const bool mini = !HasFace(left) || !HasFace(right);
    TalkFormEngine::DrawChara(g, x - 6, y, left, R::Body::TALK_R, IApplication::TotalFrames(), mini);
    TalkFormEngine::DrawChara(g, x + 16, y, right, R::Body::TALK_L, IApplication::TotalFrames(), mini);
}

void DrawTour(Graphics& g, int32_t x, int32_t y, const TourData& tour) {
    constexpr int32_t kApart = 13;
    // Centres the row on x: three members stand at x - 13, x and x + 13. With two, 13 / 2 is cut
    // to 6, and they stand at x - 6 and x + 7.
    const int32_t count = tour.members_.Length(), left = x - kApart * (count - 1) / 2;
    for (int32_t i = 0; i < count; i++)
        DrawStanding(g, left + kApart * i, y, Character::Get(tour.members_[i][TourData::kMember]));
}

}  // namespace

const TypeInfo& TalkFormEngine::Type() {
    static const TypeInfo type =
        TypeInfo::Class<TalkFormEngine>(u"form.engine.TalkFormEngine", &VfTalkFormEngine::Type());
    return type;
}

void TalkFormEngine::DrawName(Graphics& g, const Rect& area, const Pack& pack) {
    constexpr int32_t kRoomForMembers = 20;
    // The tour is tested first, and its name gets 20 units less so that it doesn't run into the
    // members.
    if (const auto tour = pack->Get<TourData>()) {
        VfTalkFormEngine::DrawName(g, {area.X, area.Y, area.Width - kRoomForMembers, area.Height},
                                   tour->GetGroupName());
    } else if (pack->DataType != &TypeOf<int32_t>()) {
        // A bare number would mean nothing to the base class, so only other packs go there. A
        // number without a character draws no name.
        VfTalkFormEngine::DrawName(g, area, pack);
    } else if (const Character* chara = CharacterOf(pack)) {
        VfTalkFormEngine::DrawName(g, area, chara->name_);
    }
}

void TalkFormEngine::DrawChara(Graphics& g, int32_t x, int32_t y, const Pack& pack) {
    constexpr int32_t kHiddenFrames = 6;
    const auto* window = dynamic_cast<const SubForm*>(Form);
    const int32_t mode = window ? window->mode_ : 0;
    // The pack is ignored in this mode; list1_ must hold two valid character ids.
    if (mode == kModePair)
        return DrawPair(g, x, y, Character::Get(window->list1_[0]), Character::Get(window->list1_[1]));
    if (mode == kModeSmoke) {
        // Each smoke image lasts two frames. The speaker is missing in frames 0 to 5, while images
        // 0 to 2 are shown, and from frame 6 he is drawn over the smoke.
        if (const auto& smoke = R::Effect::Smoke3(); Frame / 2 < smoke->Length())
            smoke->Draw(g, x, y, Frame / 2, -1);
        if (Frame < kHiddenFrames) return;
    }
    if (const Character* chara = CharacterOf(pack)) DrawStanding(g, x, y, *chara);
    if (const auto tour = pack->Get<TourData>()) DrawTour(g, x, y, *tour);
}

void TalkFormEngine::DrawChara(Graphics& g, int32_t x, int32_t y, const Character& chara, int32_t seb,
                               int32_t frame, bool mini) {
    constexpr int32_t kFramesEach = 12;
    if (!HasFace(chara))
        return ui::AppDraw::DrawChara(g, x, y, seb, ui::BodySet::GetFrame(seb, frame), chara);
    // Two images alternate every 12 frames: frames 0 to 11 give 0, 12 to 23 give 1, and 24 gives 0
    // again.
    ui::AppDraw::DrawResident(g, x, y, ResidentPoseOf(seb), frame / kFramesEach % 2, FaceOf(chara, mini));
}

}  // namespace tarnwick::form::engine
