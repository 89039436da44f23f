// A facility from the building site to its demolition, and its names.
#include <ranges>
#include <utility>

#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/human/Walkers.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/food/Sushi.h"
#include "game/map/building/food/Tables.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map {
namespace {

using data::Character;
using data::ChipModel;
using data::EventData;
using form::Macro;
using game::Human;
using ui::AppData;
using ui::Fukidashi;
using velto::framework::world::objects::BalloonStyle;

// Takes a facility through its life. Init sets the empty state, OnBuildEnd opens the finished
// building, OnReplaceEnd restores what depends on its place after a move, and OnDestructEnd hands
// back people, goods and parts before the building leaves the map. Changes made during a map
// update skip the refresh, the moods and the balloons here. Timed work is tied to a carpenter
// through the human's workshop_, which is set at the start and cleared on completion. The names at
// the end are put together from a given name, the model and the number.
constexpr int32_t kRoadCheckDelay = 50;  // steps
constexpr int32_t kDoorRange = 20, kBarrierRange = 10;
constexpr int32_t kFinishedFrames = 20, kFineViewFrames = 25;

// The events that are shown when the first facility of a model is finished.
constexpr std::array<std::array<int32_t, 2>, 3> kIntroductions{{
    {ChipModel::ID_LABO, EventData::ID_RESEARCH_OPEN},
    {ChipModel::ID_CONTROL_TOWER, EventData::ID_BUILDED_CONTROL_TOWER},
    {ChipModel::ID_PIER, EventData::ID_COMPLETE_PIER},
}};

bool IsGuestRoom(const Building& facility) {
    return facility.Model().type_ == ChipModel::TYPE_GUEST_ROOM;
}

// Two models get doors, measured from the corner of the first chip. The entrance has one unnamed
// door two steps long, the boarding gate an outer door and an inner barrier with half the range.
// In step.X - step.X / 2 the larger half is taken if the step is odd, so 5 gives 3.
void AddDoors(Building& facility) {
    const VfMapChip& first = *facility.Mapchips()[0][0];
    const Point corner(first.X(), first.Y()), step(GameMap::STEP_X, GameMap::STEP_Y);
    const auto add = [&](const Point& from, const Point& length, int32_t range, const String& name) {
        facility.Map().AddDoor(RefTo(&facility), from, from + length, static_cast<float>(range), name);
    };
    if (facility.ModelId() == ChipModel::ID_ENTRANCE) {
        add(corner + step / 2, step * 2, kDoorRange, nullptr);
    } else if (facility.ModelId() == ChipModel::ID_BOARDING_GATE) {
        add(corner + Point(step.X - step.X / 2, step.Y / 2), step, kDoorRange, u"door");
        add(facility.Mapchip().GetCenter(), step / 2, kBarrierRange, u"gate");
    }
}

// The garden must be in the index before the moods are worked out. Without a batch, they are worked out
// before the map's edit returns, so it would be too late to add the garden after the edit.
void EnterAsGarden(Building& facility) {
    // Before the map is set up nothing is entered here, and facilities that aren't gardens pass
    // through unchanged.
    if (facility.Map().IsSetuped() && facility.Check(ChipModel::FLAG_GARDEN))
        facility.map_().bspGardenMap_->Add(RefTo(&facility));
}

void UpdateSurroundings(GameMap& map) {
    map.UpdateAroundCombination();
    map.UpdateMood(true);
    map.UpdateAffinity(true);
}

void Celebrate(Building& facility) {
    const ChipModel& model = facility.Model();
    // Models with a balloon text of their own have already shown it in OnBuildEnd, and those with
    // goods announce themselves through PresentGoods, so neither gets a second balloon here.
    // Models without a build time get none either.
    if (model.fukidashi_.IsNullOrEmpty() && model.buildTime_ > 0 && !model.HasGoods()) {
        const bool fineView = facility.GetViewMood() > 0;
        facility.SetFukidashi(fineView ? Fukidashi::ZEKKEI : Fukidashi::KANRYOU,
                              fineView ? kFineViewFrames : kFinishedFrames, 0);
        AppData::PlaySe(R::Sound::PUFF);
    }
    for (const auto [modelId, event] : kIntroductions) {
        if (modelId == model.id_) AppData::TryExecEvent(event, model.name_);
    }
}

// Runs after the building and again after an upgrade. Without a build setting, goodsInfo_ ends as
// an empty table and adds nothing to the quality; otherwise the player is told that goods are
// ready.
void PresentGoods(Building& facility) {
    if (!facility.GetBuildSetting()) {
        facility.goodsInfo_ = Array<Array<int32_t>>(0);
        return;
    }
    Screens().TellGoodsReady(RefTo(&facility));
}

bool IsCarpenter(const Human& human) {
    return human.type_ == Human::TYPE_WORKER && human.Character().type_ == Character::TYPE_CARPENTER;
}

// Works both ways: a building as workshop calls the carpenter there, nullptr releases him. His
// task is dropped in either case, but his queue is cleared just in the normal state, so that
// another state can run to its end.
void SendToWork(Human& carpenter, const Ref<Building>& workshop) {
    carpenter.workshop_ = workshop;
    if (carpenter.state_ == Human::STATE_NORMAL) carpenter.ClearQueue();
    carpenter.task_().Clear();
}

}  // namespace

// The values of -1 and kNoSign mean "none yet". lastVisitorMonth_ starts at 0 instead, because
// AddVisitorRecord uses it as an index right away, and goods_ is an empty array so that loops over
// it need no check for null.
void Building::Init(VfMap* map, int32_t xi, int32_t yi) {
    VfBuilding::Init(map, xi, yi);
    lastVisitorMonth_ = 0;
    lastVisitorId_ = -1;
    checkInOutFrame_ = kNoSign;
    showBuildEnd_ = -1;
    goods_ = Array<data::GoodsData*>(0);
    parts_ = nullptr;
}

// One that is only turned keeps its people and its book of visitors.
bool Building::SetModelId(int32_t id, int32_t frame) {
    // Compared before the base class takes over the new id, as afterwards the two could no longer
    // be told apart.
    const bool isOther = id != ModelId();
    if (!VfBuilding::SetModelId(id, frame)) return false;
    if (isOther) humans_.clear();
    if (isOther && Check(ChipModel::FLAG_VISIT)) OpenToVisitors();
    NeedsResetGoodsSetting();
    if (!Map().IsUpdating()) Map().RefreshWorld();
    return true;
}

// The two tables get one entry for each customer zone and combination in the present content. They
// must exist before a saved book is read, because loading copies into them and doesn't resize
// them.
void Building::OpenToVisitors() {
    ClearVisitorRecord();
    affinityBonus_ = Ints(data::CustomerZone::data().Length());
    combinations_ = Array<int8_t>(data::CombinationData::data().Length());
}

void Building::OnUpdate() {
    if (gotoWorkWait_ > 0) gotoWorkWait_--;
    if (checkInOutFrame_ == kNoSign || !IsGuestRoom(*this)) return;
    // The sign is chosen anew on each update, so it changes if the room fills or empties while it
    // is running. It plays once: with a length of 8, the counter climbs from 0 to 7 and the eighth
    // update sets it back to kNoSign.
    const auto& sign = humans_.empty() ? R::Game::Sale() : R::Game::CheckIn();
    if (++checkInOutFrame_ >= sign->Length()) checkInOutFrame_ = kNoSign;
}

// ---- Building, moving and demolishing

void Building::OnBuildEnd() {
    if (!Core()) return;
    ChipModel& model = Model();
    // Starts the sign that OnUpdate then moves on.
    if (IsGuestRoom(*this)) checkInOutFrame_ = 0;
    if (!Map().IsUpdating() && model.BuildPrice() > 0) showBuildEnd_ = 0;
    if (model.CheckOutVisit()) AppData::On(savedata::SaveData::FLAG_TOURIST);
    if (Check(ChipModel::FLAG_ROAD_CHECK)) S::SetRoadCheck(kRoadCheckDelay);
    // The lanes of the apron don't lead to a stand that is still being built.
    if (Check(ChipModel::FLAG_YELLOW_LINE)) map_().updateApron_ = true;
    for (VfMapChip* chip : Mapchips().Cells() | std::views::reverse)
        chip->BuildEnd(false);
    if (!model.fukidashi_.IsNullOrEmpty())
        SetFukidashi(model.fukidashi_, kFinishedFrames, 0, kBalloonBlue, BalloonStyle::Normal);
    AddDoors(*this);
    EnterAsGarden(*this);
    NeedsResetGoodsSetting();
    // In a map update the work ends here, without moods, balloons or events. Doors and the garden
    // index are already in place by now, so moods worked out later can count this garden.
    if (Map().IsUpdating()) return;

    UpdateSurroundings(map_());
    Celebrate(*this);
    model.buildFinished_ = true;
    if (model.HasGoods()) PresentGoods(*this);
}

// A building site gets no doors yet, since OnBuildEnd adds them when it is finished. Guests who
// had settled in a moved room go back to the normal state, because the room they settled in now
// stands elsewhere.
void Building::OnReplaceEnd() {
    if (!IsConstructing()) AddDoors(*this);  // the move has removed them
    EnterAsGarden(*this);
    if (!IsGuestRoom(*this)) return;
    for (const Ref<Human>& human : map_().GetObjects<Human>()) {
        if (game::walkers::IsSettled(*human) && human->home_.Get() == this)
            human->ChangeState(Human::STATE_NORMAL);
    }
}

// Tables and sushi belts keep state of their own that has to start afresh along with the objects.
// For any other behaviour both casts give null and nothing more happens.
void Building::ReplaceEnd() {
    ResetObjects();
    const auto behaviour = GetExtension<building::Behaviour>();
    if (const auto tables = As<building::Tables>(behaviour)) tables->Reset();
    if (const auto sushi = As<building::Sushi>(behaviour)) sushi->Reset();
}

void Building::OnDestructEnd() {
    if (IsGuestRoom(*this)) {
        // Guests outlive their room. The list is emptied first so that the loop below, which
        // removes the people of a facility from the game, doesn't reach them.
        humans_.clear();
        // A reservation is held from both ends, so the guest's side has to be cleared as well.
        if (const auto guest = std::exchange(reserver_, nullptr)) guest->reservedRoom_ = nullptr;
        // Catches people whose reservation points here although reserver_ doesn't point back at
        // them.
        for (const Ref<Human>& human : map_().GetObjects<Human>()) {
            if (human->reservedRoom_.Get() == this) human->reservedRoom_ = nullptr;
        }
    }
    // The list is taken out before the loop, so a change to humans_ during a removal can't disturb
    // the iteration.
    for (const Ref<Human>& human : std::exchange(humans_, {}))
        AppData::GetInstance().RemoveHuman(*human);

    for (data::GoodsData*& goods : goods_) {
        // Each filled slot gives back one piece, provided the goods are of the kind kept in stock.
        // The slot is then emptied, so nothing can be returned twice.
        if (goods && goods->Check(data::GoodsData::FLAG_STOCK)) goods->stock_++;
        goods = nullptr;
    }
    if (const auto parts = std::exchange(parts_, nullptr)) game::Store::GetInstance().Add(*parts);
    // Bags that are on their way behind the counter still go along with their flight.
    if (const auto counter = As<building::CheckInCounter>(GetExtension<building::Behaviour>()))
        while (!counter->baggageList_.empty())
            counter->Update();

    // A garden left in the index could still be found when moods are worked out, after its
    // building has gone.
    if (bspKey_) map_().bspGardenMap_->Remove(RefTo(this));
    // Comes last, as the steps above still reach the map through this building.
    Map().RemoveBuilding(*this);
}

// ---- Timed work, to which a carpenter comes

void Building::OnStartWorking(int32_t) {
    if (!Map().IsLoaded()) return;
    for (const Ref<Human>& human : map_().GetObjects<Human>()) {
        // Takes the first carpenter without a workshop and ends the search, so one call sends one
        // at most. If every carpenter is busy, nobody is sent.
        if (IsCarpenter(*human) && !human->workshop_) return SendToWork(*human, RefTo(this));
    }
}

void Building::OnCompleteWorking(int32_t mode) {
    // -1 marks the cache as unset, so GetTotalQuality works the value out again with the result of
    // this work.
    totalQualityCache_ = -1;
    if (mode == static_cast<int32_t>(WorkingModes::Upgrade)) {
        if (Model().HasGoods()) {
            PresentGoods(*this);
        } else {
            data::Tell(Character::ID_TAVISA,
                       Macro::LT(u"<co=60,100,200><0></co>の設定変更が完了", GetModelName()));
        }
    }
    if (!Map().IsLoaded()) return;
    for (const Ref<Human>& human : map_().GetObjects<Human>()) {
        // Every carpenter assigned to this building is released, not just the first one found.
        if (human->workshop_.Get() == this && IsCarpenter(*human)) SendToWork(*human, nullptr);
    }
}

// ---- What it is

GameMap& Building::map_() const {
    // The cast isn't checked at run time, so a Building may only be placed on a GameMap.
    return static_cast<GameMap&>(Map());
}

// Looked up by id on each call, so it follows SetModelId. The model is shared by its facilities:
// what is written to it, such as buildFinished_ or the month's profit, holds for them all.
ChipModel& Building::Model() const {
    return ChipModel::Get(ModelId());
}

int32_t Building::GetUpkeep() {
    return Model().GetUpkeep();
}

int32_t Building::GetDestructCost() {
    return Model().RemovalCost();
}

// Six hours of game time for production facilities, 0 for the others.
int64_t Building::GetProductTime() const {
    return Model().type_ == ChipModel::TYPE_PRODUCTS ? 6 * main::GameCalender::TIME_HOUR : 0;
}

int32_t Building::GetPartsId() const {
    return parts_ ? parts_->partsId_ : -1;
}

// Gives the first worker found whose building is this one, or null if there is none.
Ref<Human> Building::GetStaff() const {
    for (const Ref<Human>& human : map_().GetObjects<Human>()) {
        if (human->type_ == Human::TYPE_WORKER && human->GetBuilding().Get() == this) return human;
    }
    return nullptr;
}

// A given name wins, and a garden without one has an empty name. The model's own format is used in
// Japanese alone; elsewhere, or without a format, number 3 becomes "#3".
String Building::GetName() const {
    if (!name_.IsNullOrEmpty()) return name_;
    if (Check(ChipModel::FLAG_GARDEN)) return u"";
    const String& format = Model().namingFormat_;
    if (velto::teskel::util::Language::Japanese() && !format.IsNullOrEmpty())
        return velto::teskel::util::StringUtil::Replace(format, String::Of(number_));
    return Macro::LT(u"#<0>", number_);
}

// A given name replaces the model's name altogether. Gardens are handled apart because their empty
// GetName would leave a space at the end.
String Building::GetModelName() const {
    if (!name_.IsNullOrEmpty()) return name_;
    return Check(ChipModel::FLAG_GARDEN) ? Model().name_ : Model().name_ + u" " + GetName();
}

}  // namespace tarnwick::map
