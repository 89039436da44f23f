/*
 * Brings requests into chosen states and opens the board, a single request, or the window for a
 * gift or prize. Request is the common source: it picks a quest from the table, or has
 * MakeBuildRequest add one, and marks it found. The openers then start it, make it the challenge
 * quest or change its condition. Quest states are shared, so the order of these steps matters.
 */
#include "game/GameCalender.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using Types = QuestData::Types;

// Requests of the tables stay until they are done. This one is only offered for some time.
QuestData& MakeBuildRequest() {
    // This reference is still read after AddRandomQuest, so adding a quest must leave existing
    // records in place.
    const QuestData& campaign = QuestData::Get(QuestData::ID_QUALITY_CAMPAIGN);
    QuestData& quest = QuestData::AddRandomQuest();
    quest.type_ = Types::Build;
    quest.name_ = campaign.name_;
    quest.explain_ = QuestData::Get(QuestData::ID_FAIR).explain_;
    quest.conditionText_ = quest.rewardText_ = u"";
    quest.SetConditionTarget(&ChipModel::Get(ChipModel::ID_CAFE));
    quest.SetConditionValue(3);
    quest.SetRewardItem(*ui::DataPack::Make(ItemData::Get(ItemData::ID_POINT), 300));
    quest.postPeriod_ = 5 * main::GameCalender::TIME_HOUR;
    // The state changes last, when the quest already has its condition, reward and period.
    quest.ChangeState(QuestData::STATE_FINDED);
    return quest;
}

// The last of that type, found.
QuestData& Request(Types type) {
    // Each call for this type adds another quest, so a caller that needs the same one again must
    // keep the reference.
    if (type == Types::Build) return MakeBuildRequest();
    // Stays the result if no quest of the type turns up. The fair is passed over below and has its
    // own opener.
    QuestData* last = &QuestData::Get(QuestData::ID_PUBLICITY);
    for (QuestData& quest : QuestData::data())
        if (quest.type_ == type && quest.id_ != QuestData::ID_FAIR) last = &quest;
    last->ChangeState(QuestData::STATE_FINDED);
    return *last;
}

void OpenFullBoard() {
    // Has to run before the two requests are started, or it would set them back to found.
    for (QuestData& quest : QuestData::data())
        quest.ChangeState(QuestData::STATE_FINDED);
    Request(Types::Invest).Start();
    QuestData& attempted = Request(Types::Build);
    attempted.Start();
    S::SetChallengeQuest(attempted.id_);
    Open(SubForm::TYPE_QUEST_LIST);
}

void OpenEmptyBoard() {
    // Writes the field directly, so nothing that ChangeState may do besides takes place.
    for (QuestData& quest : QuestData::data())
        quest.state_ = QuestData::STATE_UNFINDED;
    Open(SubForm::TYPE_QUEST_LIST);
}

std::function<void()> One(Types type) {
    return [type] { Open(SubForm::TYPE_QUEST).quest_ = &Request(type); };
}

void OpenFulfilled() {
    OpenEmptyBoard();
    // The board is already open when this request is added. Its condition value drops from 3 to 1.
    Request(Types::Build).SetConditionValue(1);
}

void OpenWhileBusyAndPoor() {
    // The build request takes the challenge place first, so the tour opened below is a different
    // quest from the one under way.
    S::SetChallengeQuest(Request(Types::Build).id_);
    S::SetMoney(0);
    One(Types::Tour)();
}

void OpenFair() {
    QuestData& fair = QuestData::Get(QuestData::ID_FAIR);
    fair.ChangeState(QuestData::STATE_FINDED);
    Open(SubForm::TYPE_QUEST).quest_ = &fair;
}

template <class Record>
std::function<void()> Prize(const SubForm::Id& type, int32_t id, int32_t count, int32_t giver) {
    // The Id is held by reference while the other arguments are copied.
    return [=, &type] {
        SubForm& window = Open(type);
        window.data_ = ui::DataPack::Make(Record::Get(id), count);
        window.chara_ = Character::Find(giver);
        window.quest_ = &Request(Types::Build);
    };
}

}  // namespace

Scenes RequestScenes() {
    // These must be references: Prize keeps a reference to what it is given, and local copies
    // would be gone once this function returns.
    const auto &gift = SubForm::TYPE_GIFT, &reward = SubForm::TYPE_QUEST_ACHIEVE;
    return {
        {"request-board", OpenFullBoard, "Down Down"},
        {"request-board-end", OpenFullBoard, "Up"},
        {"request-board-empty", OpenEmptyBoard},
        {"request-running", OpenFullBoard, "Return"},
        {"request-running-too", OpenFullBoard, "Down Return"},
        {"request-build", One(Types::Build)},
        {"request-board-fulfilled", OpenFulfilled},
        {"request-fulfilled", OpenFulfilled, "Return"},
        {"request-busy", OpenWhileBusyAndPoor},
        {"request-fair", OpenFair},
        {"request-quality", One(Types::Quality)},
        {"request-invite", One(Types::Invite)},
        {"request-tour", One(Types::Tour)},
        {"request-invest", One(Types::Invest)},
        {"request-invest-question", One(Types::Invest), "Return"},
        {"request-gift-items", Prize<ItemData>(gift, ItemData::ID_SEED_QUALITY, 3, Character::ID_EMPLOYEE)},
        {"request-gift-facility", Prize<ChipModel>(gift, ChipModel::ID_CAFE, 1, Character::ID_POMMO)},
        {"request-gift-part", Prize<PartsData>(gift, PartsData::ID_CASHLESS, 1, -1)},
        {"request-prize-money", Prize<ItemData>(reward, ItemData::ID_MONEY, 1'250'000, Character::ID_TAVISA)},
        {"request-prize-points", Prize<ItemData>(reward, ItemData::ID_POINT, 300, -1)},
        {"request-prize-facility", Prize<ChipModel>(reward, ChipModel::ID_CAFE, 1, Character::ID_TAVISA)},
    };
}

}  // namespace tarnwick::demo::windows
