/*
 * Carries an airport between its save record and the running game, through hooks that the save
 * framework calls. Loading reads the blocks, starts the session and then repairs what no longer
 * fits the present content. Saving stamps the version, packs the blocks and writes the string
 * table after the others. The system record is kept up alongside with the inheritance, the current
 * position and a summary of the saved slot. The hooks share their state through S, S::System and
 * AppData.
 */
#include "game/savedata/SaveManager.h"

#include <algorithm>

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "framework/component/WorldComponent.h"
#include "framework/savedata/LaterVersionException.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/game/flights/Reserver.h"
#include "game/game/flights/TimeTable.h"
#include "game/savedata/SaveInfo.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"
#include "game/ui/appdata/Standing.h"

namespace tarnwick::savedata {

using namespace data;
using ui::AppData;
using velto::teskel::util::Language;

namespace {

Bytes ToBlock(const velto::teskel::util::ISerializable& content) {
    java::io::ByteArrayOutputStream stream;
    content.Serialize(stream);
    return stream.ToByteArray();
}

// ---- Repairs. The content may have grown since the game was saved. The player gets what he would have got
// from it

void OfferEarnedModels() {
    // The script's argument holds a table and an id in one number. From kIdsPerTable on, the
    // remainder is the facility's id, so kIdsPerTable + 7 means model 7. A model that already has
    // sales is left alone, so loading the same game again adds nothing.
    for (const QuestData& quest : QuestData::data()) {
        if (quest.state_ != QuestData::STATE_COMPLETED) continue;
        const int32_t ware = ArgumentOf(quest.completeScript_, formula::CustomFormula::SALE);
        if (ware < kIdsPerTable) continue;  // an item
        if (ChipModel& model = ChipModel::Get(ware % kIdsPerTable); !model.sales_) model.AddSale(0, true);
    }
}

// Finds the research items whose city has reached full friendship. Items in any other state than
// STATE_UNFINDED are passed over, so a second load changes nothing more.
void FindEarnedResearch() {
    for (const CityEvent& event : CityEvent::data()) {
        // Events without a city or an item carry -1, and an id from kIdsPerTable on doesn't belong
        // to the item table. Neither may reach the lookups below.
        if (event.city_ == -1 || event.itemId_ == -1 || event.itemId_ >= kIdsPerTable) continue;
        const CityData& city = CityData::Get(event.city_);
        ItemData& item = ItemData::Get(event.itemId_);
        if (city.friendship_ >= city.friendshipMax_ && item.category_ == CategoryData::ID_RESEARCH &&
            item.state_ == ItemData::STATE_UNFINDED)
            item.Find();
    }
}

// Removes what is no longer in the content.
void ForgetLostStory() {
    // Here -1 stands for none. An id left as it was would later be looked up in a table that has
    // no such entry.
    if (QuestData::Class().HasLost(S::ChallengeQuest())) S::SetChallengeQuest(-1);
    if (GameEventData::Class().HasLost(S::GameEventId())) S::SetGameEventId(-1);
    if (GameEventData::Class().HasLost(S::GameEventLast())) S::SetGameEventLast(-1);
    if (Character::Class().HasLost(S::TalkChara())) S::SetTalkChara(-1);
    for (GameEventData& event : GameEventData::data()) {
        if (ChipModel::Class().HasLost(event.facilityId_)) event.facilityId_ = -1;
        if (CityData::Class().HasLost(event.cityId_)) event.cityId_ = -1;
    }
}

// Agents and flights keep an aircraft of their own, the one as an id and the other as a pointer
// into the table, so a new plane_ in the airline doesn't reach them by itself. Airlines are
// compared by address, which needs both sides to point at the table's own entry.
void RenewMascotAircraft(AppData& app) {
    const AirlineData& airline = AirlineData::Get(AirlineData::ID_VELTO);
    for (const Ref<game::Human>& agent : app.world_->GetObjects<game::Human>())
        if (agent->type_ == game::Human::TYPE_PLANE && agent->airlineCompany_ == &airline)
            agent->charaId_ = airline.plane_;
    for (const auto* list : {&app.depatureTimeTable_, &app.arriveTimeTable_})
        for (const Ref<game::TimeTable>& flight : *list)
            if (flight->airlineCompany_ == &airline) flight->data_ = &AirplaneData::Get(airline.plane_);
}

void ForgetCarsThatNeverCame(AppData& app) {
    // Counted in calendar days, not in hours: on day 120 a guest due on day 118 is removed and one
    // due on day 119 stays. Parties without a vehicle, with -1, are kept however late they are.
    const int32_t today = AppData::GetGameCalendar().DayNumber();
    std::erase_if(app.reservers_, [&](const Ref<game::Reserver>& party) {
        return party->guest_ && party->vehicleId_ != -1 &&
               today - main::GameCalender(party->time_).DayNumber() >= 2;
    });
}

}  // namespace

const TypeInfo& SaveManager::Type() {
    static const TypeInfo type =
        TypeInfo::Class<SaveManager>(u"savedata.SaveManager", &VfSaveManager::Type());
    return type;
}

// The cast gives null both before there is a manager and when the manager is of another class, so
// one test covers both cases.
SaveManager& SaveManager::GetInstance() {
    auto* instance = dynamic_cast<SaveManager*>(VfSaveManager::GetInstance());
    if (!instance) ThrowNullReference();
    return *instance;
}

// ---- The system record

// Reads the inheritance only as a test. If it is damaged, loading the system record must fail now, because
// now its backup can still be used. The boot screen reads it again, when the tables are there.
void SaveManager::OnLoadSystem() {
    TakeData::Stored();
}

// Without a map, or when no game is being played, the inheritance stored earlier stays as it is.
// Update must come before ToBlock, or the block would lack the latest progress.
void SaveManager::OnSaveSystem() {
    AppData& app = AppData::GetInstance();
    const bool hasAirport = app.world_ && app.world_->GetMap();
    if (!hasAirport || !velto::teskel::system::VeltoBase::GetInstance().IsGamePlaying()) return;
    app.take_->Update();
    S::System::SetBinTake(ToBlock(*app.take_));
}

// ---- Beginning to play

void SaveManager::OnLeaveGame() {
    AppData::GetInstance().ReleaseGame();
}

// A newer game may have saved more than this one knows. It would be misread now, and lost with the next save.
void SaveManager::OnInitGame() {
    // The same version and older ones pass: with kVersion at 20, a record of version 21 is
    // refused.
    if (S::SavedataVersion() > kVersion)
        throw velto::framework::savedata::LaterVersionException(
            Language::LT(u"新しいバージョンのゲームで\nセーブされた空港です。"));
}

// What is worked out from the record's values, both for a new airport and for a loaded one.
void SaveManager::BeginSession() const {
    // The slots of the automatic saves follow those of the player's, so slots 1 and 3 both give
    // position 1.
    S::System::SetCurrentSave(Slot() % kPositions);
    CityData::Get(CityData::ID_MY).name_ = S::strCityName();
    AirlineData::My().name_ = S::strName();
    // An airport without a code leaves the airline's code from the table in place.
    if (!S::strCode().IsNullOrEmpty()) AirlineData::My().code_ = S::strCode();
    CityData::ResetDistRatio();
    velto::teskel::ui::Canvas::SetLinearFilterEnable(S::Quality() == 1);
    S::SetWakeupNow(1);
    // Made once from the clock and then kept, since 0 means that there is none yet. ProgressOf
    // reports it together with the game time.
    if (S::DataId() == 0) S::SetDataId(java::lang::JSystem::CurrentTimeMillis());
}

void SaveManager::ForgetQuestionsForPlaces() {
    for (const int32_t question : {EventData::ID_INVITE_SPOT_SELECT, EventData::ID_TOUR_SPOT_SELECT})
        AppData::KillEvent(question);
}

void SaveManager::OnLoadGame() {
    // Checked before the blocks are read. A time of 0 passes, the limit itself doesn't.
    constexpr int64_t kEndOfTime = AppData::GetGameTime(1'000'000, 1, 0);
    game::saved::Require(S::Gametime() >= 0 && S::Gametime() < kEndOfTime, u"a day that no game reaches");
    AppData& app = AppData::GetInstance();
    S::SetPopularity(std::min(S::Popularity(), ui::kMostPopularity));
    // The blocks come first, because the repairs below look at and change what they fill.
    ReadBlocks();
    BeginSession();
    ForgetLostStory();
    ForgetQuestionsForPlaces();
    OfferEarnedModels();
    RenewMascotAircraft(app);
    FindEarnedResearch();
    ForgetCarsThatNeverCame(app);
    // Comes last, so that random numbers drawn during the load can't shift the sequence with which
    // play goes on.
    velto::framework::util::VfUtil::SetRandomSeed(S::RandomSeed());
}

// ---- Saving

void SaveManager::OnPrePack() {
    SlotManager::OnPrePack();
    // Emptied before packing, so that the table gathers only the texts which the blocks of this
    // save put into it.
    AppData::GetInstance().strTable_.clear();
}

// A failure is noted in the system record with the number of the block, and that record is saved
// at once, because the exception goes on to the caller and ends the packing.
Bytes SaveManager::OnPack(int32_t binId) {
    try {
        return WriteBlock(binId);
    } catch (const std::exception& error) {
        S::System::SetStrError(u"OnPack:" + String::Of(binId) + u"\nException:" +
                               String::FromUtf8(error.what()));
        SaveSystem();
        throw;
    }
}

// The array is const but its entries can be replaced, so the string table's block takes the place
// of whatever stood there.
void SaveManager::OnPostPack(const Array<Bytes>& blocks) {
    constexpr int32_t kResultSeen = 1, kCounted = 2;
    // Last, because the other blocks may have added to it.
    blocks[SaveData::SAVEB_STRTBLE] = WriteBlock(SaveData::SAVEB_STRTBLE);
    // Counts a cleared airport once: the first save after the result turns 1 into 2, and later
    // saves find 2 and return here.
    if (S::IsClear() != kResultSeen) return;
    S::SetIsClear(kCounted);
    S::System::SetClearCount(S::System::ClearCount() + 1);
}

void SaveManager::OnPostSaveGame() {
    // Both lines change the system record only in memory.
    SaveInfo::Remember(Slot());
    S::System::SetNight(ui::HotelTime::IsNight());
}

String SaveManager::Describe(const velto::teskel::util::Property& slots) const {
    // Built from the slots passed in and not from S, so it can describe a record other than the
    // one being played.
    const SaveInfo info(Slot(), slots);
    return info.name_ + u"  " + info.DateText();
}

}  // namespace tarnwick::savedata
