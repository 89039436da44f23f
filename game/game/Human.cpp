/*
 * Sets up an agent of any kind, answers what it is and moves it between its states. The kind
 * decides which table the row number refers to, so most answers about name, colour or gender begin
 * by testing it. ChangeState carries out what goes with a change of state, and Visible later reads
 * that state together with the current task. The trail of positions and the map's list of vehicles
 * are kept up to date here too.
 */
#include "game/game/Human.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/VeltoEngine.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/game/flights/Airplane.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using data::ChipModel;
using velto::teskel::type::Dir;

namespace {

constexpr size_t kTrailLength = 31;

// A city that can't be found counts as known, so the result is false.
bool IsFromUnknownCity(const data::Character& chara) {
    const data::CityData* city = data::CityData::Find(chara.city_);
    return city && city->state_ == data::CityData::STATE_UNFINDED;
}

// Without a building there is nothing to hide behind, so the agent is shown.
bool ShowsWhoIsInside(const Ref<map::Building>& building) {
    return !building || building->Check(ChipModel::FLAG_EXPOSURE);
}

}  // namespace

Human::Human(const Ref<VfMap>& map)
    : MapObject(map, QueueOf<HumanTask>,
                Flags::Draw | Flags::Update | Flags::Control | Flags::DynamicRender | Flags::Serialize) {}

Human::Human(const Ref<VfMap>& map, int32_t type, int32_t charaIndex) : Human(map) {
    _init(type, charaIndex);
}

Human::~Human() = default;

// Kind and row come first, because GetCharacter below depends on both. Vehicles and aircraft have
// no character and skip the money and party steps.
void Human::_init(int32_t type, int32_t charaIndex) {
    type_ = type;
    charaId_ = charaIndex;
    lodgingDays_ = lodgingDaysMax_ = lodgingEffectFrame_ = 0;
    inviteQuestId_ = -1;
    dir_ = Dir::DOWN;
    gadget_.Reset();
    crew_.clear();
    groupChara_.clear();
    groupChildren_.clear();
    groupParent_ = nullptr;
    interest_ = map::human::HumanInterest(*this);

    if (const data::Character* chara = GetCharacter()) {
        constexpr int32_t kBothGenders = 3;
        money_ = moneyMax_ = chara->GetMoney(this);
        if (chara->CheckGroupCustomer()) ResetGroup();
        // One bit for each gender: gender 0 gives 1, gender 1 gives 2, and a party gets both, 3.
        groupBathInterest_ = chara->CheckGroupCustomer() ? kBothGenders : 1 << chara->gender_;
        ResetRemoveInterst();
    }
    ChangeState(STATE_NORMAL);
    if (type_ == TYPE_CUSTOMER && IsFromUnknownCity(Character()))
        velto::teskel::util::Log::Info(u"出現:" + Character().name_);
}

const TypeInfo& Human::Type() {
    static const TypeInfo type = TypeInfo::Class<Human>(u"game.Human", &MapObject::Type());
    return type;
}

// The registered constructor takes the map alone, so an agent made through it has not been through
// _init.
void Human::Register() {
    Types::Register({&Type()});
    velto::framework::VeltoEngine::Types::AddConstructor<Human, Ref<VfMap>>();
}

// ---- What it is

HumanTask& Human::task_() const {
    // The unchecked cast relies on the constructor, which gives MapObject a queue of HumanTask.
    return static_cast<HumanTask&>(*MapObject::task_);
}

map::GameMap& Human::map_() const {
    auto* airport = dynamic_cast<map::GameMap*>(Map.Get());
    if (!airport) throw InvalidCastException(u"an agent outside the airport");
    return *airport;
}

// A vehicle's or aircraft's row number must not be looked up among the characters, where it would
// mean somebody else.
data::Character* Human::GetCharacter() const {
    return type_ == TYPE_VEHICLE || type_ == TYPE_PLANE ? nullptr : data::Character::Find(charaId_);
}

data::Character& Human::Character() const {
    data::Character* chara = GetCharacter();
    if (!chara) ThrowNullReference();
    return *chara;
}

data::VehicleData* Human::GetVehicle() const {
    return type_ == TYPE_VEHICLE ? &data::VehicleData::Get(charaId_) : nullptr;
}

data::AirplaneData* Human::GetPlaneData() const {
    return type_ == TYPE_PLANE ? &data::AirplaneData::Get(charaId_) : nullptr;
}

Ref<Airplane> Human::GetPlane() const {
    return ui::AppData::GetInstance().GetAirplane(planeId_);
}

// For a party the first member decides.
int32_t Human::GetGender() const {
    return (groupChara_.empty() ? Character() : *groupChara_.front().chara_).gender_;
}

String Human::GetName() const {
    if (type_ == TYPE_VEHICLE) return u"";
    if (type_ != TYPE_PLANE) return TopLeader().Character().name_;
    const Ref<Airplane> plane = GetPlane();
    return plane ? plane->GetName() : GetPlaneData()->name_;
}

// The aircraft's own colour wins unless it is -1, then the delivery colour, then the airline's. An
// agent with none of these throws.
int32_t Human::GetColor() const {
    if (const Ref<Airplane> plane = GetPlane(); plane && plane->color_ != -1) return plane->color_;
    if (isDelivery_) return S::DeliveryPlaneColor();
    if (!airlineCompany_) ThrowNullReference();
    return airlineCompany_->GetColor(inviteQuestId_);
}

Ref<velto::teskel::ui::ResourceManager> Human::GetResource() {
    return R::Body::Resource();
}

String Human::ToString() const {
    return MapObject::ToString() + u" state=" + String::Of(state_) + u" errLine=" + String::Of(errLine_);
}

// ---- Its states

void Human::ChangeState(int32_t state) {
    const bool settles = state == STATE_HOME || state == STATE_REST || state == STATE_SLEEP;
    // Has to run before state_ is overwritten. Entering the same state again keeps these counters,
    // while the effects below still apply.
    if (state != state_) frame_ = moveFrame_ = moveMotionFrame_ = moveMotionWait_ = 0;
    if (state == STATE_HOME) posture_ = Postures::Sit;
    if (state == STATE_NORMAL) posture_ = Postures::Normal;
    // Suitcases survive settling down; a hand bag or plastic bag is gone afterwards.
    if (settles && !IsSuitCase(baggage_)) baggage_ = Baggages::None;
    if (settles) costume_ = Costumes::Plain;
    if (settles || state == STATE_VISIT) visitTime_ = 0;
    // States other than these two leave the gauge as it was, and a worker's is never touched.
    if (type_ != TYPE_WORKER && (state == STATE_NORMAL || state == STATE_SLEEP))
        showInviteGague_ = state == STATE_NORMAL;
    state_ = state;
}

void Human::ClearQueue() {
    MapObject::ClearQueue();
    ChangeState(STATE_NORMAL);
    stayWait_ = 0;
}

bool Human::Visible() const {
    if (state_ == STATE_RIDE || state_ == STATE_HIDE) return false;
    if (state_ == STATE_WORKSHOP) return ShowsWhoIsInside(workshop_);
    if (state_ == STATE_HOME) return ShowsWhoIsInside(home_);
    if (state_ == STATE_VISIT) return ShowsWhoIsInside(visit_);
    // Other sleepers go on to the task checks below.
    if (state_ == STATE_SLEEP && type_ == TYPE_WORKER) return false;

    const auto& task = task_().FirstId();
    const bool inToilet =
        task == HumanTask::ID_STAY && targetBuild_ && targetBuild_->ModelId() == ChipModel::ID_TOILET;
    return task != HumanTask::ID_CONSTRUCTION && !inToilet;
}

// Turning on the spot adds nothing, since only the position is compared. With 31 entries the
// oldest is cut first, leaving 30, so the new one at the front makes 31 again.
void Human::RecordPosition() {
    if (Position.X == lastPosition_.X && Position.Y == lastPosition_.Y && Position.H == lastPosition_.H)
        return;
    if (positionRecord_.size() >= kTrailLength) positionRecord_.resize(kTrailLength - 1);
    positionRecord_.insert(positionRecord_.begin(), {Position.X, Position.Y, dir_});
    lastPosition_ = Position;
}

void Human::OnWorldAdded() {
    if (type_ == TYPE_VEHICLE) map_().vehicles_.push_back(RefTo(this));
}

// Mirrors OnWorldAdded, by the same test of the kind; changing type_ in between would leave a
// stale entry in the list.
void Human::OnWorldRemoved() {
    if (type_ == TYPE_VEHICLE) std::erase(map_().vehicles_, RefTo(this));
}

}  // namespace tarnwick::game

namespace tarnwick {

template Array<Ref<game::Human>> velto::framework::component::WorldComponent::GetObjects();

}  // namespace tarnwick
