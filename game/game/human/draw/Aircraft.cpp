// An aircraft, with a balloon when it is being delivered or has invited guests aboard.
#include "base/teskel/m3d4/util3d/FastMath.h"
#include "base/teskel/ui/text/Balloon.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/draw/Drawing.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::game::draw {

using data::Character;
using data::QuestData;
using ui::AppDraw;
using velto::teskel::graphics::RectangleF;
using velto::teskel::ui::Balloon;

namespace {

constexpr float kAboveCabin = 20, kAboveEnvelope = 45;

// The angle grows by 6 degrees a frame, so one swing takes 60 frames. Cutting off the fraction
// keeps the picture on whole steps between -2 and 2. DrawAircraft adds this to the height of the
// picture alone; position and balloons don't sway.
float Sway(const Human& aircraft) {
    if (!aircraft.CheckBalloonShake()) return 0;
    const auto degrees = static_cast<float>(6 * aircraft.balloonFrame_ % 360);
    return std::trunc(2.5f * velto::teskel::m3d4::util3d::FastMath::Sin(degrees));
}

void DrawDeliveryNote(Graphics& g, const Human& aircraft) {
    // The note hangs three steps ahead of the aircraft's position, in the direction in which it
    // faces.
    const PointF at = aircraft.Position + Step(aircraft.dir_) * 3.f;
    const float above =
        aircraft.charaId_ == data::AirplaneData::ID_VELTOBALLOON ? kAboveEnvelope : kAboveCabin;
    Balloon(form::Macro::LT(u"輸送中"), Balloon::COLOR_BLUE).Draw(g, at.X, at.Y - at.H - above);
}

std::vector<const Character*> GuestsOf(const QuestData& quest) {
    // An invitation has a single guest. Every other type is taken for a tour, whose members are
    // looked up one by one, in their order.
    if (quest.type_ == QuestData::Types::Invite) return {&quest.Guest()};
    std::vector<const Character*> guests;
    for (const data::Ints& member : quest.Tour().members_)
        guests.push_back(&Character::Get(member[data::TourData::kMember]));
    return guests;
}

void DrawGuestsAboard(Graphics& g, const Human& aircraft) {
    constexpr float kApart = 10, kBelowTop = 12;
    const QuestData& quest = QuestData::Get(aircraft.inviteQuestId_);
    // The balloon calls this later with the room it has, so the list of guests is moved into the
    // function instead of being referred to.
    const auto drawFaces = [guests = GuestsOf(quest)](Graphics& g, float, const RectangleF& room,
                                                      const RectangleF&) {
        // The row is centred: the first face is moved left by half of the distance between first
        // and last. Three guests stand at -10, 0 and 10 from the middle, two at -5 and 5.
        float x = room.left + room.Width() / 2 - kApart * static_cast<float>(guests.size() - 1) / 2;
        for (const Character* guest : guests) {
            AppDraw::DrawChara(g, x, room.top + kBelowTop, R::Body::BUSTUP, 0, *guest);
            x += kApart;
        }
    };
    Balloon balloon(u"", Balloon::COLOR_BLUE);
    // The text is empty, so the room for the faces must be reserved here: 12 for a single guest,
    // 50 for a tour.
    balloon.SetSpace(quest.type_ == QuestData::Types::Invite ? 12 : 50, 0, 0, 0, drawFaces);
    balloon.Draw(g, aircraft.Position.X, aircraft.Position.Y - aircraft.Position.H - kAboveCabin);
}

}  // namespace

// The inner block ends the light and the fading before the guests' balloon is drawn, so this
// balloon keeps its full colour at night and while the aircraft fades. The delivery note is drawn
// inside the block and changes with the aircraft.
void DrawAircraft(Graphics& g, const Human& aircraft) {
    {
        const auto light = InItsLight(g, aircraft);
        const auto fade = Fading(g, aircraft);
        const PointF& at = aircraft.Position;
        SetDepth(g, aircraft, at);
        AppDraw::DrawPlane(g, at.X, at.Y, at.H + Sway(aircraft), aircraft);
        if (aircraft.isDelivery_) DrawDeliveryNote(g, aircraft);
    }
    if (aircraft.IsInvited() && !aircraft.crew_.empty()) DrawGuestsAboard(g, aircraft);
}

}  // namespace tarnwick::game::draw
