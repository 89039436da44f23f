// Notices with an aircraft in the box: airplane_ has been delivered; the model planeData_ has been improved
// in the way that arg1_ says; airline_ may fly here, or has signed.
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/IApplication.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Travel.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::form {

using namespace notice;
using data::AirlineData;
using data::AirplaneData;
using ui::AppDraw;
using velto::teskel::type::Dir;

namespace {

// The aircraft is small enough for its wings to fit into the box. A balloon is tall, so it is drawn lower.
void DrawInBox(const SubForm& w, Graphics& g, const AirplaneData& model, int32_t color, float height = 0,
               int32_t propeller = 0) {
    const Rect box = DrawBox(w, g);
    const auto inside = ClipTo(g, box);
    const bool isBalloon = model.Check(AirplaneData::FLAG_BALLOON);
    // A positive height lifts the aircraft, since y grows downwards.
    float x = box.Center().X, y = box.Center().Y + (isBalloon ? 18 : 12) - height;
    // The limits are the room between y and the top of the box, less one, and the room on one side
    // of the centre. In a box 40 high, an aircraft that is not a balloon stands 32 below the top
    // at height 0, which leaves 31.
    const auto smaller = travel::ShrinkToFit(g, model, y - box.Y - 1, box.Width / 2);
    const auto together = pushed::LocalCoordinates(g, x, y);
    // Propeller 0 asks for the whole drawing; another value selects a propeller frame and draws
    // with the Plane bits instead.
    AppDraw::DrawPlane(g, x, y, 0, Dir::RIGHT, propeller, model, color,
                       propeller == 0 ? AppDraw::PlaneBits::All : AppDraw::PlaneBits::Plane, -1);
}

}  // namespace

namespace new_aircraft {
namespace {

// Only announces the name. Receive is left to the finish step, Acquire.
void Prepare(SubForm& w) {
    Announce(w, u"飛行機の取得", u"新しい旅客機\n<co=3c64c8><0></co>を<br>手に入れました!!",
             w.airplane_->GetName());
}

void Acquire(SubForm& w) {
    ui::flights::Receive(*w.airplane_);
}

void Draw(const SubForm& w, Graphics& g) {
    const game::Airplane& plane = *w.airplane_;
    // A color_ of -1 means that the aircraft has no colour of its own; it then takes its owner's,
    // so owner_ must be set in that case.
    DrawInBox(w, g, *plane.data_, plane.color_ == -1 ? plane.owner_->GetColor(-1) : plane.color_);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Acquire};

}  // namespace new_aircraft

namespace aircraft_improved {
namespace {

void Prepare(SubForm& w) {
    const AirplaneData& model = *w.planeData_;
    // Ends with a tab so that the number appended below becomes <1>, while the name stays <0>.
    const String name = model.model_ + u" " + SubForm::LT(model.name_) + u"\t";
    if (w.arg1_ == static_cast<int32_t>(AirplaneData::ImproveTypes::Capacity)) {
        // The gain of the last step alone: the present capacity less that of the level before. At
        // improveCapacity_ 3 the comparison is with level 2, so the level must have been raised
        // before this window is prepared. The lower bound keeps level 0 from asking for level -1.
        const int32_t seats =
            model.GetCapacity() - model.GetCapacity(std::max(model.improveCapacity_ - 1, 0));
        return Announce(w, u"改良完了", u"<co=60,100,200><0></co>の\n座席が増えました!!",
                        name + String::Of(seats));
    }
    // Reached for whatever arg1_ holds other than Capacity; the difference is taken in the same
    // way, from improveQuality_.
    const int32_t service = model.GetService() - model.GetService(std::max(model.improveQuality_ - 1, 0));
    Announce(w, u"改良完了", u"<co=60,100,200><0></co>の快適性が\n<co=60,100,200>+<1></co> アップしました!!",
             name + String::Of(service));
}

void Reward(SubForm& w) {
    // Called after either kind of improvement, with no test here of whether the model is perfect.
    w.planeData_->RewardPerfection();
}

void Draw(const SubForm& w, Graphics& g) {
    DrawInBox(w, g, *w.planeData_, AirlineData::My().GetColor(-1));
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Reward};

}  // namespace aircraft_improved

namespace new_airline {
namespace {

void Prepare(SubForm& w) {
    // The tab fixes the numbering, not the place in the sentence: the airline is <0> and its home
    // city, with icon, is <1>, although the sentence names the city first.
    Announce(w, u"新しい航空会社", u"<1>から\n<co=3c64c8><0></co>さんが<br>乗り入れ可能になりました!!",
             w.airline_->name_ + u"\t<pic=city," + String::Of(w.airline_->Home().icon_) + u">" +
                 SubForm::LT(w.airline_->Home().name_));
    if (SubForm::Jp()) PageOf(w).PushOffset = {3, 7};  // clear of the long last line
}

void Greet(SubForm& w) {
    w.airline_->Greet();
}

void Draw(const SubForm& w, Graphics& g) {
    DrawInBox(w, g, AirplaneData::Get(w.airline_->plane_), w.airline_->GetColor(-1));
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Greet};

}  // namespace new_airline

namespace contract_signed {
namespace {

// This notice has no finish step; it only reports the contract.
void Prepare(SubForm& w) {
    Announce(w, u"契約完了", u"<co=3c64c8><0></co>と<br>契約を結びました!!", w.airline_->name_);
}

void Draw(const SubForm& w, Graphics& g) {
    const int32_t frame = velto::teskel::ui::IApplication::TotalFrames();
    // The aircraft hovers by half a unit, changing every ten frames, while the propeller
    // alternates between 1 and 2 on each frame. Frame 14 gives height 0.5 and propeller 1; frame
    // 25 gives 0 and 2. The propeller is never 0, which would select the other drawing in
    // DrawInBox.
    DrawInBox(w, g, AirplaneData::Get(w.airline_->plane_), w.airline_->GetColor(-1), 0.5f * (frame / 10 % 2),
              1 + frame % 2);
    ui::Fukidashi::Show(g, kMiddle, Stage(w).Center().Y, 16, ui::Fukidashi::YOROSIKU, w.loopCounter_);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = CloseOnceRead, .draw = Draw};

}  // namespace contract_signed
}  // namespace tarnwick::form
