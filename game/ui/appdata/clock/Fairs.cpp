// The day of a fair: the queue in front of the door in the morning, and what is said at its end.
#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/game/HumanTask.h"
#include "game/game/events/Fair.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::fairs {
namespace {

using data::QuestData;
using game::Fair;
using map::Dir;
using map::Point;

// Lines visitors up before a fair opens and starts the event with its result once it is over.
// OpenOrClose looks at each time step; when six o'clock of the first day is reached, FormQueue
// finds the door, PickQueue draws up a list of character ids, and Enqueue makes a waiting visitor
// of each. A customer's share of the queue depends on affinity: 20 percent becomes 10 or 30, and
// 15 becomes 7 or 22, rounded down.
int32_t PercentOfQueue(const Fair& fair, const Character& chara) {
    const int32_t usual = chara.Check(Character::FLAG_RESIDENT) ? 20 : 15;
    const int32_t affinity = fair.GetCharaAffinity(chara.id_);
    return affinity < 0 ? usual / 2 : affinity > 0 ? usual * 150 / 100 : usual;
}

// The people whom the fair is meant for, and neighbours to make up the number.
std::vector<int32_t> PickQueue(const Fair& fair) {
    const int32_t length = fair.GetQueueNum();
    std::vector<int32_t> queue;
    // Each customer gets at least one place: 15 percent of a queue of 5 rounds down to 0 and is
    // raised to 1. With many customers the list can therefore grow longer than length.
    for (const int32_t id : fair.customers_)
        for (int32_t n = std::max(length * PercentOfQueue(fair, Character::Get(id)) / 100, 1); n > 0; n--)
            queue.push_back(id);

    Lottery<int32_t> neighbours;
    for (const Character* resident : Character::residents_)
        if (TravelsFreely(*resident)) neighbours.Add(resident->id_);
    for (const int32_t id : neighbours.PickMany(length - CountOf(queue), 100))
        queue.push_back(id);
    // Without this, people with the same id would stand together and the neighbours would all be
    // last.
    velto::teskel::util::ArrayUtil::Shuffle(queue);
    return queue;
}

void ShowImpatience(Human& visitor) {
    constexpr std::array kWords{Fukidashi::ZAWAZAWA, Fukidashi::WAKUWAKU, Fukidashi::MADAKANA};
    constexpr int32_t kLength = 30, kLatest = 60;
    const int32_t words = kWords[static_cast<size_t>(VfUtil::Random(3))];
    visitor.SetFukidashi(words, kLength, VfUtil::Random(kLatest));
}

// The people in the queue come in one after the other, a minute apart.
void Enqueue(AppData& app, int32_t charaId, int32_t place, const Point& head) {
    constexpr Point kGap{12, 6};
    map::GameMap& map = app.map_();
    const auto visitor = New<Human>(RefTo(&map), Human::TYPE_CUSTOMER, charaId);
    visitor->Position = head - kGap * place;
    // A long queue can reach past the map's edge. Whoever would stand outside is put into the
    // first cell of the same row, so several may share it.
    if (const map::Location cell = visitor->GetLocation(); cell.Xi < 0)
        visitor->Position = map.GetCellCenter(0, cell.Yi);
    visitor->dir_ = place == 0 ? Dir::UP : Dir::RIGHT;
    visitor->forceGuest_ = visitor->longVisitGuest_ = true;

    const int64_t opening = QuestData::Get(QuestData::ID_FAIR).endInvestTime_;
    visitor->task_().AddOpenWait(opening + place * GameCalender::TIME_MINUTE);
    if (place == 0) {
        visitor->greeting_ = 1;
    } else if (VfUtil::Random(3) == 0) {
        visitor->greeting_ = VfUtil::Random(40) + 1;
    }
    app.world_->Add(visitor);
    if (VfUtil::Random(3) == 0) ShowImpatience(*visitor);
}

void FormQueue(AppData& app, const Fair& fair) {
    const auto entrances = app.map_().GetModelList(ChipModel::ID_ENTRANCE);
    if (entrances.empty()) return;
    const Building& door = *entrances.front();
    // Only the first entrance gets a queue. Place 0 stands here, and place 3 is 36 further left
    // and 18 higher.
    const Point head = app.map_().GetCellCenter(door.LeftTop().Xi, door.yi_ + 1) + Point(-4, 2);
    for (int32_t place = 0; const int32_t charaId : PickQueue(fair))
        Enqueue(app, charaId, place++, head);
}

}  // namespace

// A fair can only close after it has opened, even if that was late.
void OpenOrClose(AppData& app, const TimeStep& step) {
    // A Ref of its own keeps the fair alive for the last line, whatever the event does to
    // app.fair_.
    const Ref<Fair> fair = app.fair_;
    if (!fair) return;
    const bool hasOpened = QuestData::Get(QuestData::ID_FAIR).state_ != QuestData::STATE_CHALLENGE;
    // The exchange must stay the last condition: it sets closeEvent_ only when the fair has opened
    // and its end has come, and so lets the event run once.
    if (hasOpened && step.now.GetTimeInMillis() >= fair->GetEndTime() &&
        !std::exchange(fair->closeEvent_, true))
        app.ExecEvent(EventData::ID_FAIR_RESULT, data::FairData::Get(fair->fairId_).name_);
    if (!fair->start_ && step.Reaches(GameCalender(fair->beginTime_).At(6))) FormQueue(app, *fair);
}

}  // namespace tarnwick::ui::clock::fairs
