// A new game with every facility on its airport. The mouse drags the map and the wheel zooms; so do the arrow
// keys.
//
//     1, 3   zoom out and in                  2   noon, night, rain, snow     0   the next season
//     4, 6   the last and the next facility   5   turns all of them           7   building sites, upgrades
//     8      effects                          9   as while something is placed
//     Return  customers come to the facility that was shown last
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/ui/VfSoftLabel.h"
#include "framework/world/Camera.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/form/MyFormBase.h"
#include "game/map/GameMap.h"
#include "game/map/effect/MyEffect.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/FormsDemo.h"
#include "tools/demo/InGame.h"
#include "tools/demo/Showroom.h"

namespace tarnwick::demo {
namespace {

using ui::AppData;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::ui::Canvas;
using Work = map::Building::WorkingModes;

struct Sky {
    int32_t hour;
    AppData::Weathers weather;
};
// Key 2 steps through these in order; the first is what the demo opens with.
constexpr std::array kSkies{Sky{12, AppData::Weathers::Sunny}, Sky{22, AppData::Weathers::Sunny},
                            Sky{12, AppData::Weathers::Rain}, Sky{12, AppData::Weathers::Snow}};
constexpr std::array kMonths{4, 7, 10, 1};
// work_ starts at None, so the presses of key 7 give Build, Upgrade, None and then Build again.
constexpr std::array kWorks{Work::None, Work::Build, Work::Upgrade};

// Owns the showroom and turns keys into calls on it. Frames are counted in played_, which drives
// both the staging and the weather.
class ShowroomForm : public form::MyFormBase {
public:
    ShowroomForm() : MyFormBase(FormStyles::Action) {}

    bool Init() override {
        constexpr int32_t kFarthest = 20;
        MyFormBase::Init();
        StartQuietGame();
        // Comes after StartQuietGame, because the showroom builds on the map of the new game and
        // keeps a reference to it.
        showroom_.emplace(apdat_->map_());
        AddComponent(apdat_->world_);
        FillView(*apdat_->world_);
        camera().SetZoomMin(kFarthest);
        ShowSeason();
        return true;
    }

    bool Update() override {
        FillView(*apdat_->world_);
        if (VfSoftLabel::SYURYOU) formMan_->ShowTerminationDialog();
        MoveCamera();
        ChangeScene();
        // Runs after the keys and before the world moves on: when key 5 sets played_ to 0, the
        // turned exhibits are staged again in the same frame.
        showroom_->KeepBusy(played_++);
        apdat_->world_->Update();
        return true;
    }

    // The world paints nothing beyond the map's edge.
    void Draw(Graphics& g) override {
        const int32_t width = view_->GetGameWidth() + 1, height = view_->GetGameHeight() + 1;
        g.FillRect(0, 0, static_cast<float>(width), static_cast<float>(height), Graphics::BLACK);
        apdat_->world_->Draw(g);
        // Drawn last, so that the weather lies over the world.
        apdat_->DrawWeather(g, 0, 0, width, height, AppData::GetWeather(), played_);
    }

private:
    velto::framework::world::Camera& camera() const { return apdat_->world_->Camera(); }
    bool Pressed(int32_t key) { return canvas_().CheckKeyPulse(key); }

    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override {
        left = VfSoftLabel::KIRIKAE.Id;
        right = VfSoftLabel::SYURYOU.Id;
    }

    void MoveCamera() {
        if (Pressed(Canvas::KEY_4)) Visit(-1);
        if (Pressed(Canvas::KEY_6)) Visit(1);
        MoveByKeys(camera());
    }

    // Goes round at both ends. From -1, before anything was shown, a step of 1 leads to 0 and a
    // step of -1 to the last; with 20 exhibits, 19 is followed by 0.
    void Visit(int32_t step) {
        const auto count = static_cast<int32_t>(showroom_->Exhibits().size());
        visited_ = visited_ + step < 0 ? count - 1 : (visited_ + step) % count;
        const map::Building& exhibit = *map::At(showroom_->Exhibits(), visited_);
        const map::PointF centre = exhibit.GetCenter();
        camera().SetCenter(centre.X, centre.Y);
        map::effect::MyEffect::AddBuild(exhibit);
        // The list counts from 0, but the number shown from 1.
        Tell(String::Of(visited_ + 1) + u" " + exhibit.Model().name_);
    }

    void ChangeScene() {
        // Moves an index on and wraps it. In the lines below the comma makes sure that this is
        // done before the new value is used.
        const auto next = [](size_t& index, const auto& list) { index = (index + 1) % list.size(); };
        if (Pressed(Canvas::KEY_2) || VfSoftLabel::KIRIKAE) next(sky_, kSkies), ShowSky();
        if (Pressed(Canvas::KEY_0)) next(month_, kMonths), ShowSeason();
        if (Pressed(Canvas::KEY_5)) showroom_->Turn(), played_ = 0;
        if (Pressed(Canvas::KEY_7)) next(work_, kWorks), showroom_->SetWork(kWorks[work_]);
        if (Pressed(Canvas::KEY_8)) showroom_->PlayEffects(map::Point(camera().Center()));
        // Until keys 4 or 6 have shown an exhibit, visited_ is -1 and there is nowhere to invite
        // anyone to.
        if (Pressed(Canvas::KEY_SELECT) && visited_ != -1)
            showroom_->Invite(map::At(showroom_->Exhibits(), visited_));
        if (Pressed(Canvas::KEY_9)) {
            apdat_->map_().placing_ = !apdat_->map_().placing_;
            apdat_->world_->Refresh();
        }
    }

    // Sets time and weather together from both indices, so a change of season keeps the hour and
    // weather, and a change of sky keeps the month.
    void ShowSky() {
        S::SetGametime(AppData::GetGameTime(1, kMonths[month_], kSkies[sky_].hour));
        S::SetWeather(static_cast<int32_t>(kSkies[sky_].weather));
        apdat_->ShowWeather();
    }

    // The time is set first, as LoadSeasonResource is not told the month.
    void ShowSeason() {
        ShowSky();
        AppData::LoadSeasonResource();
    }

    // Empty until Init, because a Showroom cannot be made without a map.
    std::optional<Showroom> showroom_;
    size_t sky_ = 0, month_ = 0, work_ = 0;
    // An index into Exhibits(), or -1 while none has been shown.
    int32_t visited_ = -1;
    int32_t played_ = 0;
};

}  // namespace

std::shared_ptr<host::Application> MakeShowroomDemo() {
    return InPlaceOfTitle<ShowroomForm>();
}

}  // namespace tarnwick::demo
