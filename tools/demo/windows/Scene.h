// The scenes of `demo windows`. Each begins on the same late morning of a rich model airport, loaded anew,
// and ends with a picture. A family of windows has a file here, with a scene for each of their pages and
// modes.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/form/SubForm.h"
#include "game/ui/AppData.h"

namespace tarnwick::demo::windows {

using form::SubForm;
using ui::AppData;

struct Scene {
    std::string name;
    std::function<void()> open;
    std::string keys;     // pressed then, between blanks; "+30" waits for 30 frames
    int32_t frames = 40;  // from the last key to the picture
};
using Scenes = std::vector<Scene>;

// Its fields can be set until the next frame.
inline SubForm& Open(const Ref<SubForm>& window) {
    AppData::Push(window);
    return *window;
}
inline SubForm& Open(const SubForm::Id& type) {
    return Open(New<SubForm>(type));
}

// For a window that needs to be told nothing.
inline std::function<void()> Plain(const SubForm::Id& type) {
    return [&type] { Open(type); };
}

void FindAllCustomers();  // with fans in all numbers
void FindAllCities();     // near and close friends

Scenes ScreenScenes();
Scenes SystemScenes();
Scenes ServiceScenes();
Scenes BuildingScenes();
Scenes FacilityScenes();
Scenes AirportScenes();
Scenes GoodsScenes();
Scenes NoticeScenes();
Scenes ItemScenes();
Scenes ShopScenes();
Scenes ResearchScenes();
Scenes AircraftScenes();
Scenes FlightScenes();
Scenes CityScenes();
Scenes RequestScenes();
Scenes CustomerScenes();
Scenes FairScenes();
Scenes ResultScenes();

}  // namespace tarnwick::demo::windows
