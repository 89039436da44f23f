// For demonstrations that need a running game.
#pragma once

#include "framework/form/FormManager.h"
#include "game/data/story/EventData.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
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

}  // namespace tarnwick::demo
