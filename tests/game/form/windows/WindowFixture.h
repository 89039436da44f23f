// The rich model airport with its story silent, for playing through a family of windows. Keys and clicks
// leave time for one window to close and the next to open.
#pragma once

#include "game/trial/ModelAirport.h"
#include "tests/game/GameFixture.h"

namespace tarnwick {

class WindowFixture : public GameFixture {
protected:
    WindowFixture() {
        SilenceEvents();
        trial::ModelAirport::Found();
        trial::ModelAirport::Enrich();
    }

    Ref<form::SubForm> Open(const form::SubForm::Id& type,
                            const std::function<void(form::SubForm&)>& tell = nullptr) {
        const auto window = New<form::SubForm>(type);
        if (tell) tell(*window);
        ui::AppData::Push(window);
        Frames(5);
        return window;
    }
    void Press(std::initializer_list<const char*> keys) {
        for (const char* key : keys) {
            Keys({key});
            Frames(4);
        }
    }
    void Click(int32_t id, int32_t value) {
        Tap(id, value);
        Frames(4);
    }
};

}  // namespace tarnwick
