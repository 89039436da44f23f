// People and events of the story that come on fixed dates.
#include "base/teskel/ui/app/IApplication.h"
#include "game/Announcements.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/game/flights/Reserver.h"
#include "game/game/human/Walkers.h"
#include "game/ui/DataPack.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::story {
namespace {

// An agent with no chip under him counts as outdoors.
bool IsIndoors(const Human& agent) {
    const map::MapChip* chip = game::walkers::ChipUnder(agent);
    return chip && chip->Check(ChipModel::FLAG_INDOOR);
}

// Takes a month and an hour but no year, so it can hold again in later years, unlike step.Reaches,
// which is for a single moment.
bool ReachesYearly(const TimeStep& step, int32_t month, int32_t hour) {
    return AppData::CheckTimeMonth(step.before.GetTimeInMillis(), month, hour, 0);
}

}  // namespace

// The first client comes one morning of the first year, and begins to talk when he is inside.
void BringFirstClient(AppData& app, const TimeStep& step) {
    constexpr int64_t kComing = AppData::GetGameTime(1, 7, 7);
    constexpr int32_t kLookEvery = 20;
    // True in the one step that passes the moment, so the client is sent once. After that,
    // isAwaited looks for him every 20 frames, until the event is on record.
    const bool comes = step.Reaches(kComing);
    const bool isAwaited = step.now.GetTimeInMillis() >= kComing &&
                           velto::teskel::ui::IApplication::TotalFrames() % kLookEvery == 0 &&
                           !app.CheckAlreadyEvent(EventData::ID_QUEST_APPEAR);
    // The lookup is skipped on the many steps with nothing to do. The null client that results
    // also covers a missing event or character, and ends the method below.
    const EventData* event = comes || isAwaited ? EventData::Find(EventData::ID_QUEST_APPEAR) : nullptr;
    Character* client = event ? Character::Find(event->GetCharacter()) : nullptr;
    if (!client) return;

    if (comes) app.AppearGuest(client);
    const auto isInside = [&](const Ref<Human>& agent) {
        return agent->GetCharacter() == client && IsIndoors(*agent);
    };
    if (isAwaited && std::ranges::any_of(Agents(app), isInside)) app.AddVisitor(event->id_);
}

void BringNeighbour(AppData& app) {
    // The flag is set even if no resident fits and nobody comes.
    app.On(SaveData::FLAG_RESIDENT);
    const auto neighbour = std::ranges::find_if(Character::residents_, [](const Character* one) {
        return IsFound(*one) && one->age_ == Character::AGE_MIDDLE &&
               one->gender_ == Character::GENDER_FEMALE;
    });
    if (neighbour != Character::residents_.end()) app.AppearGuest(*neighbour);
}

void HoldRanking(const TimeStep& step) {
    // The greeting comes one calendar month before the result, both at 12. Only the result depends
    // on the examination flag.
    if (ReachesYearly(step, AppData::EXAM_MONTH - 1, 12))
        AppData::TryExecEvent(EventData::ID_RANKING_GREETING);
    if (ReachesYearly(step, AppData::EXAM_MONTH, 12) && AppData::Check(SaveData::FLAG_EXAMINATION))
        AppData::ExecEvent(EventData::ID_RANKING_PUBLISH);
}

// The thief comes as an ordinary customer from the neighbourhood.
void BookThief(AppData& app) {
    constexpr int32_t kFirstYear = 3, kOneDayIn = 8, kDaysOfPeace = 4, kHour = 12;
    // Each call uses up one day of peace. After a theft is booked the wait is 4, so the next four
    // calls only count down to 0, and the fifth may draw again.
    if (S::ThiefWait() >= 1) return S::SetThiefWait(S::ThiefWait() - 1);
    const GameCalender now = HotelTime::Calender();
    if (now.Year() < kFirstYear || VfUtil::Random(kOneDayIn) != 0) return;

    // This is a copy, because the filter below erases from it and the list of residents must stay
    // whole.
    std::vector<Character*> suspects = Character::residents_;
    std::erase_if(suspects, [](const Character* one) {
        return !IsFound(*one) || !one->Check(Character::FLAG_THIEF) || one->repeater_ < 2;
    });
    if (suspects.empty()) return;
    // The booking is for 12 o'clock on the current day. The thief mark is put on the reservation,
    // not on the character, so his other visits stay ordinary.
    app.AddReserver(Any(suspects)->id_, now.At(kHour), true, -1)->thief_ = true;
    // Reached only after a booking. If the draw fails or there is no suspect, the wait stays at 0
    // and the next call draws again.
    S::SetThiefWait(kDaysOfPeace);
}

// The pedlar introduces himself once. Before each of his sales, a flyer comes.
void ExpectPedlar(const TimeStep& step) {
    using data::ItemData;
    // Read once at the top. If the introduction below sets the flag, the flyer and the sale take
    // notice from the next step on.
    const bool isKnown = AppData::Check(SaveData::FLAG_POMMOSHOP);
    const GameCalender sale(S::SpecialsaleTime());
    if (isKnown && step.Reaches(sale.At(10) - 2 * GameCalender::TIME_MONTH)) {
        // No new flyer comes while the player still has one in stock.
        if (const ItemData& flyer = ItemData::Get(ItemData::ID_FLYER); flyer.stock_ == 0)
            AppData::ExecEvent(EventData::ID_SPECIALSHOP_FLYER,
                               Character::Get(Character::ID_POMMO).name_ + u"\t" + flyer.name_);
    }
    if (ReachesYearly(step, 2, 1)) AppData::TryExecEvent(EventData::ID_SPECIALSHOP_APPEAR);
    if (isKnown && step.Reaches(sale.At(15))) AppData::ExecEvent(EventData::ID_SPECIALSHOP_ENTER);
}

// When the player has two parts of a kind for the first time, he is told that they can be upgraded.
void SuggestUpgrade(AppData& app) {
    if (app.CheckAlreadyEvent(EventData::ID_PARTS_UPGRADE_QUEST) || !app.Check(SaveData::FLAG_QUEST)) return;
    const auto upgrades = app.GetUpgradePartsList(1);
    if (upgrades.empty()) return;
    // Only the first upgrade in the list is named, even if several are possible. The check for an
    // empty list above must stay, since front() needs an element.
    app.ExecEvent(EventData::ID_PARTS_UPGRADE_QUEST, upgrades.front()->Get<game::Parts>()->Data()->name_);
}

// The final score comes, and then the game goes on.
void End(const TimeStep& step) {
    // The ending mark keeps the score from coming twice, and it is set before the event starts.
    if (!step.Reaches(AppData::GetGameTime(AppData::ENDING_YEAR, 3, 13)) || S::Ending() != 0) return;
    S::SetEnding(1);
    S::System::SetOpenHighspeed(1);
    // Must come after the high speed is opened, or the saved system data would lack it.
    AppData::SaveSystem();
    AppData::ExecEvent(EventData::ID_ED_START, S::strName() + u"\t" + String::Of(AppData::ENDING_YEAR));
    Screens().TellFinalScore();
}

}  // namespace tarnwick::ui::clock::story
