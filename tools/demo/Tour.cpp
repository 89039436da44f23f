// Tours to several cities at once, each a few steps ahead of the one above, under the ticker.
#include "base/teskel/ui/draw/Graphics.h"
#include "framework/ui/VfSoftLabel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/form/GameFormBase.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/tours/Tourism.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/InGame.h"

namespace tarnwick::demo {
namespace {

using game::Tourism;
using velto::framework::ui::VfSoftLabel;

class TourForm : public form::MyFormBase {
public:
    TourForm() : MyFormBase(FormStyles::Action) {}

    // The game has to be started first, since the tours are made from its cities, planes and
    // airline. The player's own city gets no tour.
    bool Init() override {
        MyFormBase::Init();
        StartQuietGame();
        for (data::CityData& city : data::CityData::data())
            if (city.id_ != data::CityData::ID_MY) Start(city);
        // Needed only for the way it writes out its number; it is never entered in the game's
        // timetable here.
        game::TimeTable flight;
        flight.flightNo_ = u"TW101";
        announcement_ = u"<co=60,100,200>" + flight.GetFlightNo() +
                        u"</co> to Saltby is now boarding at the gate by the window.";
        return true;
    }

    bool Update() override {
        if (VfSoftLabel::SYURYOU) formMan_->ShowTerminationDialog();
        // Set again in each frame and before the board's update, so that the ticker does not run
        // out of text.
        apdat_->bulletinBoard_->SetMessage(announcement_);
        apdat_->bulletinBoard_->Update();
        apdat_->UpdateTour();
        return true;
    }

    void Draw(Graphics& g) override {
        const int32_t width = view_->GetGameWidth();
        g.FillRect(0, 0, width, view_->GetGameHeight(), Graphics::TEAL);
        apdat_->bulletinBoard_->Draw(g);
        // Strips of equal height from y 40 downwards, with 2 between them.
        for (int32_t y = 40; const Ref<Tourism>& tour : apdat_->tours_) {
            tour->Draw(g, 0, y, width, form::GameFormBase::TOURVIEW_HEIGHT);
            y += form::GameFormBase::TOURVIEW_HEIGHT + 2;
        }
    }

private:
    void OnUpdateSoftLabel(int32_t&, int32_t& right) override { right = VfSoftLabel::SYURYOU.Id; }

    // On the way to the goal, so that stories come up; every other group has asked for its tour.
    void Start(data::CityData& city) {
        constexpr int32_t kStepsApart = 23;
        // Multiplied before it is divided, so that whole numbers do not lose the share: a maximum
        // of 200 gives 70, while 35 / 100 alone would be 0.
        city.friendship_ = city.friendshipReserve_ = city.friendshipMax_ * 35 / 100;
        const Ref<game::Airplane> plane =
            apdat_->RegistAirplane(data::AirplaneData::Get(0), data::AirlineData::My());
        // MakeTour is given nothing but the plane, so the city and crew must be entered before it
        // is called.
        plane->city_ = city.id_;
        plane->crews_ = {61, 62, 63, 64};
        const Ref<Tourism> tour = apdat_->MakeTour(plane);
        // Done before the steps below, so that these tours already run through them with the wish
        // and the satisfaction set.
        if (city.id_ % 2 == 0) {
            tour->tourSatisfactionMax_ = 30;
            for (const Ref<Tourism::TourEvent>& event : tour->events_)
                event->satisfaction_ = 2;
        }
        // The lead grows with the id: city 1 gets no steps, city 2 gets 23 and city 3 gets 46. As
        // Update moves the tours on together afterwards, they stay apart.
        for (int32_t step = 0; step < kStepsApart * (city.id_ - 1); step++)
            tour->Update();
    }

    String announcement_;
};

}  // namespace

std::shared_ptr<host::Application> MakeTourDemo() {
    return InPlaceOfTitle<TourForm>();
}

}  // namespace tarnwick::demo
