// For demonstrations that need a running game.
#pragma once

#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "framework/world/Camera.h"
#include "game/data/story/EventData.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "host/files/Files.h"

namespace tarnwick::demo {

// The game itself, with this form in place of its title.
template <class Form>
std::shared_ptr<host::Application> InPlaceOfTitle() {
    class Game : public main::Main {
        void OnUpdate() override {
            auto& forms = velto::framework::form::FormManager::GetInstance();
            if (As<form::TitleForm>(forms.GetTopForm())) forms.ChangeCurrentForm(New<Form>());
            Main::OnUpdate();
        }
    };
    host::Files::SetDataFolder(host::Files::DataFolder() + "/demo");  // away from the player's saves
    const auto game = std::make_shared<Game>();
    return {game, &game->Callbacks()};
}

inline void StartGame() {
    ui::AppData::NewGame(0, {String(u"Tarn"), String(u"Tarnwick"), String(u""), 0});
}

// Starts a game in which nobody explains anything.
inline void StartQuietGame() {
    StartGame();
    for (data::EventData& event : data::EventData::data()) {
        event.executed_ = true;
        event.execsScript_ = nullptr;
    }
}

// The view's size is rounded down, so the world must be a little larger.
inline void FillView(velto::framework::component::WorldComponent& world) {
    surface::GameView& view = *surface::GameView::GetInstance();
    world.SetPosition(0, 0, static_cast<float>(view.GetGameWidth() + 1),
                      static_cast<float>(view.GetGameHeight() + 1));
}

// The arrows, and 1 and 3 for the zoom.
inline void MoveByKeys(velto::framework::world::Camera& camera) {
    using velto::teskel::ui::Canvas;
    constexpr int32_t kZoomStep = 10;
    if (Canvas::GetInstance().CheckKeyRepeat(Canvas::KEY_1)) camera.SetZoom(camera.Zoom() - kZoomStep);
    if (Canvas::GetInstance().CheckKeyRepeat(Canvas::KEY_3)) camera.SetZoom(camera.Zoom() + kZoomStep);
    camera.MoveCursor(camera.Viewport(), true);
}

}  // namespace tarnwick::demo
