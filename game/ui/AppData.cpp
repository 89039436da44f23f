/*
 * Manages the life of the game's state. Init runs at start-up and hands the first screens to the
 * framework. BeginGame then makes the objects of one game, and ReleaseGame lets them go, in an
 * order that respects who still points at whom. The saves themselves belong to S, which is asked
 * anew on each call.
 */
#include "game/ui/AppData.h"

#include "base/teskel/ui/app/IApplication.h"
#include "framework/VeltoEngine.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/component/WorldComponent.h"
#include "game/Announcements.h"
#include "game/S.h"
#include "game/game/Store.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::ui {

const TypeInfo& AppData::Type() {
    static const TypeInfo type = TypeInfo::Class<AppData>(u"ui.AppData", &VfAppData::Type());
    return type;
}

AppData& AppData::GetInstance() {
    auto* instance = static_cast<AppData*>(VfAppData::GetInstance());
    if (!instance) ThrowNullReference();
    return *instance;
}

AppData::AppData() = default;

AppData::~AppData() {
    ReleaseGame();
}

void AppData::Init() {
    using velto::teskel::ui::IApplication;
    platform_ = IApplication::GetProperty(u"microedition.platform");
    // The configuration is set up before the engine starts and the first screens are made.
    velto::common::cfg::Config::Init(IApplication::GetProperty(u"MIDlet-Jar-URL"));
    alphaRectPossible_ = true;
    velto::framework::VeltoEngine::GetInstance().Start(Screens().MakeFrontScreens(*this));
}

Ref<savedata::SystemData> AppData::sysSave_() {
    return S::System::Current();
}

Ref<savedata::SaveData> AppData::save_() {
    return S::Current();
}

void AppData::BeginGame() {
    world_ = WorldComponent::Make(u"world");
    worldChart_ = WorldComponent::Make(u"chart");
    popup_ = velto::framework::VeltoEngine::Types::PopupMessageComponent.Create();
    SetTouchGuide(New<TouchGuide>());
    bulletinBoard_ = New<game::BulletinBoard>();
    flightSchedule_ = New<game::FlightSchedule>();
    landingSlot_ = Ints(LANDINGSLOT_MAX);
    // A new array holds zeros, but a slot without an airline is marked by -1.
    std::ranges::fill(landingSlot_, -1);
    landingSlotColor_ = Ints(LANDINGSLOT_MAX);
    // The screens come last, so the worlds and the other objects exist when they are made.
    Screens().MakeGameScreens(*this);
}

// The destructor calls this too, so it must also work when no game has begun.
void AppData::ReleaseGame() {
    WorldComponent::RemoveKeepComponents();  // the two worlds, unless the title has ended them
    const auto clear = [](auto&... members) { ((members = {}), ...); };
    // In a damaged save each flight may point to the next one in a ring, which would keep them all alive.
    for (const List<game::TimeTable>* flights : {&depatureTimeTable_, &arriveTimeTable_})
        for (const Ref<game::TimeTable>& flight : *flights)
            flight->departure_ = nullptr;
    clear(depatureTimeTable_, arriveTimeTable_, flightSchedule_, landingSlot_, landingSlotColor_);
    clear(airplanes_, mapPlanes_, tours_, reservers_, visitors_, lastBoomCustomer_, fair_);
    clear(recordReports_, dayReports_, lodgingLog_, hotelLog_, analyzeItems_, upgradeParts_, specialSales_);
    clear(strTable_, requestAutoSave_, popup_, bulletinBoard_, frmBathBuild_, rippleMap_);
    clear(_map_, _chart_, world_, worldChart_);
    clear(frmGame_, frmChart_);  // last, because functions in the worlds still point at them
    // The store is a single object outside this class, so its contents would otherwise pass into
    // the next game.
    game::Store::GetInstance().Init();
}

}  // namespace tarnwick::ui
