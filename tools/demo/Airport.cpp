// The model airport at work, from one morning on. The mouse drags the map and the wheel zooms; so do the
// arrow keys.
//
//     1, 3   zoom out and in             2   an hour passes at once     0   rain, snow, sunshine
//     4      follows the next aircraft   6   follows the next customer  5   lets go
#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/WorldComponent.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/world/Camera.h"
#include "game/component/PopupMessage.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"
#include "game/surface/GameView.h"
#include "game/trial/ModelAirport.h"
#include "game/trial/UnattendedForm.h"
#include "game/ui/HotelTime.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/FormsDemo.h"
#include "tools/demo/InGame.h"

namespace tarnwick::demo {
namespace {

using game::Human;
using ui::AppData;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::ui::Canvas;

class AirportForm : public trial::UnattendedForm {
public:
    bool Init() override {
        constexpr int32_t kFarthest = 20;
        UnattendedForm::Init();
        StartQuietGame();
        trial::ModelAirport::Found();
        AddComponent(apdat_->world_);
        AddComponent(apdat_->popup_);
        camera().SetZoomMin(kFarthest);
        return true;
    }

    bool Update() override {
        FillView(*apdat_->world_);
        if (VfSoftLabel::SYURYOU) {
            formMan_->ShowTerminationDialog();
            return true;
        }
        if (frame_++ == 1) LookAtTerminal();  // once the camera knows its view
        MoveByKeys(camera());
        ChangeScene();
        for (; skipped_ > 0 && IsActive(); skipped_--) {
            UnattendedForm::Update();
            apdat_->popup_->Clear();
        }
        return UnattendedForm::Update();
    }

    void Draw(Graphics& g) override {
        UpdateSpotPopup();
        apdat_->world_->Draw(g);
        apdat_->DrawWeather(g, 0, 0, view_->GetGameWidth() + 1, view_->GetGameHeight() + 1,
                            AppData::GetWeather(), frame_);
        AppData::DrawTopBar(g);
        apdat_->popup_->Draw(g);
    }

private:
    velto::framework::world::Camera& camera() const { return apdat_->world_->Camera(); }

    void OnUpdateSoftLabel(int32_t&, int32_t& right) override { right = VfSoftLabel::SYURYOU.Id; }

    void LookAtTerminal() {
        const map::PointF terminal = apdat_->map_().GetCellCenter(29, 33);
        camera().SetCenter(terminal.X, terminal.Y);
    }

    void ChangeScene() {
        constexpr int32_t kWeathers = 3;
        Canvas& keys = canvas_();
        if (keys.CheckKeyPulse(Canvas::KEY_2))
            skipped_ += main::GameCalender::TIME_HOUR / AppData::FRAME_TIME;
        if (keys.CheckKeyPulse(Canvas::KEY_0))
            apdat_->ChangeWeather(static_cast<AppData::Weathers>(
                (static_cast<int32_t>(AppData::GetWeather()) + 1) % kWeathers));
        if (keys.CheckKeyPulse(Canvas::KEY_4)) Follow(NextAgent(Human::TYPE_PLANE));
        if (keys.CheckKeyPulse(Canvas::KEY_6)) Follow(NextAgent(Human::TYPE_CUSTOMER));
        if (keys.CheckKeyPulse(Canvas::KEY_5)) Follow(nullptr);
    }

    // In the order in which they came, without those who only pass by.
    Ref<Human> NextAgent(int32_t type) const {
        Ref<Human> first;
        for (const Ref<Human>& agent : apdat_->world_->GetObjects<Human>()) {
            if (agent->type_ != type ||
                (type == Human::TYPE_CUSTOMER && agent->customerType_ == Human::CustomerTypes::Passer))
                continue;
            if (agent->Id() > followed_) return agent;
            if (!first) first = agent;
        }
        return first;
    }

    void Follow(const Ref<Human>& agent) {
        followed_ = agent ? agent->Id() : -1;
        camera().SetFollowTarget(agent, 1.0f, 6, false);
    }

    int32_t frame_ = 0;
    int64_t skipped_ = 60;  // steps that are yet to pass unseen: at first, the empty night
    int64_t followed_ = -1;
};

}  // namespace

std::shared_ptr<host::Application> MakeAirportDemo() {
    return InPlaceOfTitle<AirportForm>();
}

}  // namespace tarnwick::demo
