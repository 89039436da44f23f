/*
 * Prepares the game for pictures of the windows about aircraft: shop, livery, fleet list and the
 * details of one plane. AircraftScenes() returns a table whose rows pair a picture's name with a
 * function that opens the window, and optionally the keys to press afterwards. Windows that need
 * no preparation use Plain; the others have a function here that changes the loaded game or fills
 * the fields of the window that Open returns.
 */
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/GameMap.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using data::AirplaneData;

// The balloon and the weather are set before the shop opens, so the window already finds them when
// it is created.
void OfferBalloon() {
    S::SetTakeVeltoballoon(2);
    S::SetWeather(1);
    Open(SubForm::TYPE_PLANE_SHOP);
}

// Here the window comes first, because the item and the model are fields of the window itself. The
// model is the last one with the towing flag.
void OfferResearch() {
    SubForm& shop = Open(SubForm::TYPE_PLANE_SHOP);
    shop.item_ = data::ItemData::planeItems_.at(0);
    shop.planeData_ = AirplaneData::data().With(AirplaneData::FLAG_TOWING).back();
    shop.planeData_->saleNew_ = true;
}

void AskForPaint() {
    Open(SubForm::TYPE_AIRPLANE_COLOR_SELECT).planeData_ =
        AirplaneData::data().With(AirplaneData::FLAG_COLOR).back();
}

// Registers further planes with the model and owner of the first until the count reaches the
// maximum. A fleet that is already full skips the loop.
void FillHangars() {
    AppData& app = AppData::GetInstance();
    while (app.GetAirplanesNum() < app.GetAirplaneMax())
        app.RegistAirplane(*app.airplanes_.at(0)->data_, *app.airplanes_.at(0)->owner_);
    Open(SubForm::TYPE_PLANE_LIST);
}

// Ten times W, a wide letter, shows whether a long name still fits the window.
void ShowOurs(bool isSold) {
    const auto plane = AppData::GetInstance().airplanes_.back();
    plane->name_ = u"WWWWWWWWWW";
    plane->sold_ = isSold;
    Open(SubForm::TYPE_AIRPLANE_INFO).airplane_ = plane;
}

// Relies on the timetable holding an arrival of another's plane and on the map having a runway.
void ShowVisitor() {
    AppData& app = AppData::GetInstance();
    const auto flight = *std::ranges::find_if(app.arriveTimeTable_, &game::TimeTable::IsOtherPlane);
    Open(SubForm::TYPE_AIRPLANE_INFO).human_ = app.AppearPlane(flight, *app.map_().runways_.at(0));
}

}  // namespace

Scenes AircraftScenes() {
    return {
        {"aircraft-shop", Plain(SubForm::TYPE_PLANE_SHOP)},
        {"aircraft-shop-last", Plain(SubForm::TYPE_PLANE_SHOP), "Left"},
        {"aircraft-shop-balloon", OfferBalloon, "Left"},
        {"aircraft-shop-research", OfferResearch},
        {"aircraft-livery", AskForPaint, "Right"},
        {"aircraft-fleet", Plain(SubForm::TYPE_PLANE_LIST)},
        {"aircraft-fleet-name", Plain(SubForm::TYPE_PLANE_LIST), "Right Up"},
        {"aircraft-fleet-rename", Plain(SubForm::TYPE_PLANE_LIST), "Up Return"},
        {"aircraft-fleet-sale", Plain(SubForm::TYPE_PLANE_LIST), "Return"},
        {"aircraft-fleet-full", FillHangars, "Left"},
        {"aircraft-info", [] { ShowOurs(false); }},
        {"aircraft-info-sold", [] { ShowOurs(true); }},
        {"aircraft-info-visitor", ShowVisitor},
    };
}

}  // namespace tarnwick::demo::windows
