// News of the world: it is chosen by chance at midnight, and the television tells it in the morning.
#include "game/Announcements.h"
#include "game/data/story/GameEventData.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::news {
namespace {

using data::GameEventData;

// In percent. After three days without news, and again after 24, the chance is higher.
int32_t ChanceOfNews() {
    if (!HotelTime::Calender().CheckTime(2, 7, 0)) return 0;
    const int32_t quietDays = S::GameEventEmptyMonth();
    return quietDays >= 24 ? 50 : quietDays >= 3 ? 10 : 0;
}

// Bad news never comes twice in a row.
bool IsTimeForBadNews() {
    constexpr int32_t kPercent = 30;
    return S::GameEventLast() != -1 && GameEventData::Get(S::GameEventLast()).IsGood() &&
           S::GameEventBadWait() <= 0 && VfUtil::Random(100) < kPercent;
}

}  // namespace

void Broadcast() {
    if (S::GameEventId() == -1) return;
    Screens().TellWorldNews(GameEventData::Get(S::GameEventId()));
    S::SetGameEventId(-1);
}

void Age() {
    for (GameEventData& event : GameEventData::data()) {
        if (event.wait_ > 0) event.wait_--;
        if (!event.execute_) continue;
        if (++event.executeMonth_ >= event.month_) event.execute_ = false;
        S::SetGameEventEmptyMonth(0);
    }
    if (S::GameEventBadWait() > 0) S::SetGameEventBadWait(S::GameEventBadWait() - 1);
    S::SetGameEventEmptyMonth(S::GameEventEmptyMonth() + 1);
}

void PickNext() {
    if (S::GameEventId() != -1 || VfUtil::Random(100) >= ChanceOfNews()) return;
    const auto possible = GameEventData::data().Where(std::mem_fn(&GameEventData::CheckOccurCondition));
    const bool isGood = !IsTimeForBadNews() || std::ranges::all_of(possible, &GameEventData::IsGood);
    Lottery<GameEventData*> events;
    for (GameEventData* event : possible)
        if (event->IsGood() == isGood) events.Add(event, event->ratio_);

    const auto lot = events.Pick();
    if (!lot) return;
    lot->prize->Choice();
    S::SetGameEventId(lot->prize->id_);
    S::SetGameEventLast(lot->prize->id_);
    S::SetGameEventEmptyMonth(0);
}

}  // namespace tarnwick::ui::clock::news
