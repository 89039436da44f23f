// Who is at the airport.
#include "framework/component/WorldComponent.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/events/Visitor.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui {

using data::Character;
using data::EventData;
using game::Human;

namespace {

using World = velto::framework::component::WorldComponent;

// The test gets the agent itself and not the reference that holds it. The callers in this file
// dereference world_ without asking, so a world must exist.
int32_t CountAgents(World& world, const auto& test) {
    return static_cast<int32_t>(std::ranges::count_if(world.GetObjects<Human>(),
                                                      [&](const Ref<Human>& human) { return test(*human); }));
}

// Somebody who is already on his way out no longer counts as a guest.
bool IsGuest(const Human& human) {
    return human.customerType_ == Human::CustomerTypes::Guest && !human.Check(Human::FLAG_EXIT);
}

// Tells only whether this kind of customer can take a room. Whether he has one is shown by home_,
// which the callers check themselves.
bool MayLodge(const Human& human) {
    return human.type_ == Human::TYPE_CUSTOMER && (human.customerType_ == Human::CustomerTypes::Stay ||
                                                   human.customerType_ == Human::CustomerTypes::Departure);
}

}  // namespace

// ---- People of the story

void AppData::AddVisitor(int32_t eventId) {
    AddVisitor(EventData::Get(eventId).GetCharacter(), eventId);
}

void AppData::AddVisitor(int32_t charaId, int32_t eventId) {
    game::Visitor& visitor = *visitors_.emplace_back(New<game::Visitor>());
    visitor.charaId_ = charaId;
    visitor.eventId_ = eventId;
    // Marked as soon as the visitor is put on the list, not when he appears.
    EventData::Get(eventId).executed_ = true;
}

// ---- Who

// If a character has several agents, the last one represents him.
void AppData::SetCharaHumans() {
    // Everybody is reset first, so a character whose agent is gone doesn't keep the old one.
    // Without a world all of them stay at null.
    for (Character& chara : Character::data())
        chara.human_ = nullptr;
    if (!world_) return;
    for (const Ref<Human>& human : world_->GetObjects<Human>())
        if (Character* chara = human->GetCharacter()) chara->human_ = human;
}

// Two agents belong together if their leader is the same object. The agent that was asked about is
// left out of the result.
std::vector<Ref<Human>> AppData::GetGroupHumans(const Human& human) {
    List<Human> others;
    for (const Ref<Human>& other : world_->GetObjects<Human>())
        if (other.Get() != &human && &other->Leader() == &human.Leader()) others.push_back(other);
    return others;
}

// Takes the first agent of the character, whereas SetCharaHumans settles on the last one.
Ref<Human> AppData::SearchHuman(const Character& chara) {
    return FirstOf(world_->GetObjects<Human>(),
                   [&](const Human& human) { return human.GetCharacter() == &chara; });
}

Ref<Human> AppData::GetWorkshopHuman2(const map::Building& building) {
    return FirstOf(world_->GetObjects<Human>(), [&](const Human& human) {
        return human.type_ == Human::TYPE_WORKER && human.workshop_.Get() == &building;
    });
}

// ---- How many

int32_t AppData::GetGuests() {
    return CountAgents(*world_, IsGuest);
}

// Stricter than GetGuests, which accepts agents of any type as long as their customer type is
// Guest.
int32_t AppData::GetGuestNum() {
    return CountAgents(
        *world_, [](const Human& human) { return human.type_ == Human::TYPE_CUSTOMER && IsGuest(human); });
}

int32_t AppData::GetStayNum() {
    return CountAgents(*world_, [](const Human& human) { return MayLodge(human) && human.home_; });
}

// A party needs one room, even while it has split up.
void AppData::GetRoomInfo(int32_t& needs, int32_t& total) {
    // Only agents without a group parent count, so a party of three makes one. Whoever has a room
    // counts even while leaving. Whoever has none counts only until he leaves or checks out.
    needs = CountAgents(*world_, [](const Human& human) {
        return MayLodge(human) && !human.groupParent_ &&
               (human.home_ || !human.Check(Human::FLAG_EXIT | Human::FLAG_CHECKOUT));
    });
    // Rooms that are being worked on are not available and so don't add to the total.
    total = static_cast<int32_t>(
        std::ranges::count_if(map_().GetTypeMapChips(data::ChipModel::TYPE_GUEST_ROOM),
                              [](const Ref<map::Building>& room) { return !room->IsWorking(); }));
}

}  // namespace tarnwick::ui
