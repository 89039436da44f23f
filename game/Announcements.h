// What the rules tell the player, and the little that they ask about what he sees. The screens carry it out,
// in game/form/Announcer.cpp, which has the same functions in the same order.
//
//     Screens().TellTourResult(plane);
//
// A program of rules alone has no screens: then nothing is shown, nobody answers, and the player looks at
// nothing. Plain sentences need none of this. They are told by data::Tell, and wait in a queue that saves
// keep.
#pragma once

#include <functional>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/String.h"
#include "game/ui/appdata/Forward.h"

namespace tarnwick {

namespace velto::framework::form {
class VfFormBase;
}
namespace data {
class ChipArea;
class EventMessageData;
class GameEventData;
class GoodsData;
class TalkData;
class TourData;
}  // namespace data
namespace ui {
class AppData;
}

class Announcements {
public:
    using Answer = std::function<void(bool yes)>;

    virtual ~Announcements() = default;

    // ---- Customers
    virtual void TellNewCustomer(int32_t /*charaId*/) {}
    virtual void TellFirstVisit(game::Human& /*customer*/) {}
    virtual void TellGuestArrived(game::Human& /*invited*/) {}
    virtual void TellPassengers(game::Human& /*plane*/, const Array<int32_t>& /*charaIds*/) {}
    virtual void TellMoreFans(data::Character& /*customer*/, int32_t /*fans*/, int32_t /*money*/) {}

    // ---- Aircraft and airlines
    virtual void AskToLand(const Ref<game::Human>& /*plane*/, data::AirlineData* /*airline*/, Answer) {}
    virtual void TellNewAirline(data::AirlineData&) {}
    virtual void TellDelivery(const Ref<game::Airplane>&) {}
    virtual void TellImprovement(data::AirplaneData&, int32_t /*improvement*/) {}
    virtual void LetChoosePaint(data::AirplaneData&) {}

    // ---- Tours: of residents whom our aircraft fly to a city, and of guests who have requested one
    virtual void TellTourResult(const Ref<game::Airplane>&) {}
    virtual void TellRequestedTourLeft(data::QuestData&, const Ref<game::Airplane>&) {}
    virtual void TellRequestedTourResult(data::QuestData&, game::Human& /*member*/) {}

    // ---- Facilities and goods
    virtual void TellNewFacility(data::ChipModel&, int32_t /*count*/) {}
    virtual void TellNewFacility(data::ChipArea&) {}
    virtual void TellGoodsReady(const Ref<map::Building>&) {}
    virtual void TellNewGoods(data::GoodsData&) {}
    virtual void TellBetterGoods(const data::GoodsData&) {}
    virtual void AskForSecurityCheck() {}  // shown until there is one
    virtual void TellOnSale(data::ItemData&) {}
    virtual void OpenSpecialShop() {}

    // ---- Parts and the laboratories
    virtual void TellNewParts(const Ref<game::Parts>&) {}
    virtual void TellAnalyzed(data::ItemData&) {}
    virtual void TellUpgraded(const Ref<game::Parts>&) {}

    // ---- Requests, presents and fairs. Who gives may be null.
    virtual void TellNewRequest(data::QuestData&) {}
    virtual void TellReward(data::QuestData&, data::Character* /*giver*/) {}
    virtual void TellGift(const Ref<ui::DataPack>&, data::Character* /*giver*/, data::TourData* /*giver*/) {}
    virtual void TellFairResult() {}

    // ---- The story. The parts of `texts` fill "<0>", "<1>" …
    virtual void Talk(const data::TalkData&, const String& /*texts*/, const Array<int32_t>& /*mode*/) {}
    virtual void TellEvent(const data::EventMessageData&, const String& /*texts*/) {}
    virtual void TellNewspaper(int32_t /*newsId*/, const String& /*texts*/) {}
    virtual void TellWorldNews(data::GameEventData&) {}
    virtual void TellDayReport() {}
    virtual void TellRanking() {}
    virtual void TellFinalScore() {}
    virtual void ShowEnding() {}
    virtual void AskForReview(Answer) {}

    // ---- The play screen
    virtual bool IsPlayScreenActive() { return false; }  // it may have a window over it
    virtual bool IsPlayScreenOnTop() { return false; }
    // No window is open, and the player isn't building or doing anything else there.
    virtual bool IsPlayScreenIdle() { return false; }
    virtual Ref<game::Human> FocusedAgent() { return nullptr; }  // under the cursor
    virtual void Focus(const Ref<game::Human>&) {}
    // Whether the player has chosen this aircraft, and the camera follows it.
    virtual bool IsFollowed(const game::Human& /*plane*/) { return false; }
    virtual void LetGo(const game::Human&) {}  // called when it leaves the airport
    virtual void IgnoreTouches(int32_t /*frames*/) {}
    virtual void ShowMorePopular(int32_t /*points*/) {}
    virtual void ShowTour(int32_t /*index*/) {}
    virtual void LetExtendLand(int32_t /*lines*/) {}
    virtual void CloseMenus() {}

    // ---- The screens themselves
    // Makes the screens that come before a game. Returns the first to be shown.
    virtual Ref<velto::framework::form::VfFormBase> MakeFrontScreens(ui::AppData&) { return nullptr; }
    virtual void MakeGameScreens(ui::AppData&) {}
};

Announcements& Screens();
void SetScreens(Announcements* screens);  // called at start-up, and with null when the screens end

}  // namespace tarnwick
