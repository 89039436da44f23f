// The list of all behaviours.
#include "game/map/building/food/Bar.h"
#include "game/map/building/food/Cafe.h"
#include "game/map/building/food/Dining.h"
#include "game/map/building/food/Restaurant.h"
#include "game/map/building/food/Sushi.h"
#include "game/map/building/grounds/Forest.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/building/services/Bath.h"
#include "game/map/building/services/Labo.h"
#include "game/map/building/services/Police.h"
#include "game/map/building/terminal/ArrivalCounter.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "game/map/building/terminal/BoardingGate.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/map/building/terminal/Coinlocker.h"
#include "game/map/building/terminal/Entrance.h"
#include "game/map/building/terminal/SecurityCheck.h"

namespace tarnwick::map::building {
namespace {

// Each class gets its own static TypeInfo, because the template is instantiated once for each T.
// The pointer therefore stays valid until the program ends, as a registry needs. The name counts
// only in the first call for a class; later calls return the same object, whatever name they pass.
template <class T>
const TypeInfo* TypeNamed(const String& name) {
    // The registered name is the prefix and the given name, so Bar becomes "map.building.Bar".
    // Behaviour is given as the base type of them all.
    static const TypeInfo type = TypeInfo::Class<T>(u"map.building." + name, &Behaviour::Type());
    return &type;
}

}  // namespace

// This must run before the tables are loaded. A new behaviour needs its header above and a line
// here; the name is a plain string, so the compiler doesn't notice when it differs from the class.
void RegisterBehaviours() {
    Types::Register({
        TypeNamed<BoardingGate>(u"BoardingGate"),
        TypeNamed<CheckInCounter>(u"CheckInCounter"),
        TypeNamed<ArrivalCounter>(u"ArrivalCounter"),
        TypeNamed<Spot>(u"Spot"),
        TypeNamed<Forest>(u"Forest"),
        TypeNamed<Entrance>(u"Entrance"),
        TypeNamed<Restaurant>(u"Restaurant"),
        TypeNamed<Cafe>(u"Cafe"),
        TypeNamed<BoardingExit>(u"BoardingExit"),
        TypeNamed<Sushi>(u"Sushi"),
        TypeNamed<Police>(u"Police"),
        TypeNamed<Bar>(u"Bar"),
        TypeNamed<Parking>(u"Parking"),
        TypeNamed<Coinlocker>(u"Coinlocker"),
        TypeNamed<Dining>(u"Dining"),
        TypeNamed<Labo>(u"Labo"),
        TypeNamed<Bath>(u"Bath"),
        TypeNamed<SecurityCheck>(u"SecurityCheck"),
        TypeNamed<BeltConveyor>(u"BeltConveyor"),
        TypeNamed<FootBath>(u"FootBath"),
    });
}

}  // namespace tarnwick::map::building
