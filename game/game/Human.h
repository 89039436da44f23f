// Whatever moves on the airport: customers, staff, road vehicles and aircraft are all this one agent. Each
// frame an idle one decides what to do and queues tasks for it (HumanTask); then it runs the first of them.
//
//     Human.cpp                 its kinds and states
//     human/Release.cpp         what it lets go of when it leaves
//     human/Record.cpp          its record in the save
//     human/Interests.cpp       what it wants to visit, and the log of what it did
//     human/Satisfaction.cpp    how it rates a facility
//     human/Wallet.cpp          what it pays
//
// The headings below name the other files. UI thread only.
#pragma once

#include <array>
#include <limits>

#include "base/teskel/type/FixedFloat.h"
#include "framework/map/objects/MapObject.h"
#include "game/map/human/ActionRecord.h"
#include "game/map/human/Gadget.h"
#include "game/map/human/HumanInterest.h"

namespace tarnwick {
struct EnumTable;
}

namespace tarnwick::data {
class AirlineData;
class AirplaneData;
class Character;
class ChipArea;
class ChipModel;
class GoodsData;
class InterestData;
class PartsData;
class VehicleData;
}  // namespace tarnwick::data

namespace tarnwick::map {
class Building;
class GameMap;
class MapChip;
namespace building {
struct Dish;
}
}  // namespace tarnwick::map

namespace tarnwick::game {

class Airplane;
class HumanTask;
class TimeTable;

class Human : public velto::framework::map::objects::MapObject {
    using Building = map::Building;
    using FixedFloat = velto::teskel::type::FixedFloat;
    using NearList = velto::framework::map::route::RouteMap::NearList;
    using RouteBuilding = velto::framework::map::route::RouteMap::RouteBuilding;
    using Seb = velto::teskel::ui::Seb;
    using VfBuilding = velto::framework::map::VfBuilding;
    using VfMap = velto::framework::map::VfMap;

public:
    // For the first three, charaId_ is a row of the characters' table, for the others of the vehicles' or the
    // aircraft's.
    static constexpr int32_t TYPE_WORKER = 0, TYPE_CUSTOMER = 1, TYPE_SPECIAL = 2, TYPE_VEHICLE = 3,
                             TYPE_PLANE = 4;

    static constexpr int32_t STATE_NORMAL = 0, STATE_HIDE = 1, STATE_WORKSHOP = 2, STATE_ROOM_GUID = 3,
                             STATE_VISIT = 4, STATE_HOME = 5, STATE_SLEEP = 6, STATE_REST = 7, STATE_RIDE = 8;

    static constexpr int32_t FLAG_CHECKOUT = 1 << 0;
    static constexpr int32_t FLAG_ALREADY_BATH = 1 << 1;
    static constexpr int32_t FLAG_RACK_MONEY = 1 << 2;  // has said that its money ran out
    static constexpr int32_t FLAG_EXIT = 1 << 3;        // on its way out
    static constexpr int32_t FLAG_ATM = 1 << 4;         // has drawn money today
    static constexpr int32_t FLAG_FIRE = 1 << 5;        // shown with an aura
    static constexpr int32_t FLAG_ENTRANCE = 1 << 6;
    static constexpr int32_t FLAG_NIGHTINTERST = 1 << 7;
    static constexpr int32_t FLAG_TOUR_GUIDE = 1 << 8;
    static constexpr int32_t FLAG_CHECK_IN = 1 << 9;
    static constexpr int32_t FLAG_FIRST_RESIDENT = 1 << 10;     // the first neighbour ever to drop in
    static constexpr int32_t FLAG_BOARDING_ANNOUNCE = 1 << 11;  // its flight was called
    static constexpr int32_t FLAG_SKIP_OK = 1 << 12;            // crosses the apron to its aircraft
    static constexpr int32_t FLAG_DRIVER = 1 << 13;             // has a car in a car park
    static constexpr int32_t FLAG_NEED_IMMIGRATION = 1 << 14;
    static constexpr int32_t FLAG_NEED_EMIGRATION = 1 << 15;
    static constexpr int32_t FLAG_NEED_SECURTYCHECK = 1 << 16;
    static constexpr int32_t FLAG_ARREST = 1 << 17;
    static constexpr int32_t FLAG_BORING = 1 << 18;  // strolls because there is nothing better to do
    static constexpr int32_t FLAG_BOARDING = 1 << 19;

    enum class CustomerTypes : int32_t { Passer, Guest, Departure, Transit, Immigrator, Stay };
    enum class Baggages : int32_t { None = -1, PlasticBag, SuitCase, HandBag, SuitCase2 };
    enum class Costumes : int32_t { Plain, Naked };
    enum class Postures : int32_t { Normal, Sit };
    enum class Temper : int32_t { Normal, Good, Bad };
    enum class TrackPurposes : int32_t { Etc, Group };

    static constexpr float PLANE_BASE_SPEED = 9.0f, HELI_BASE_SPEED = 4.46f, PLANE_ACCEL = 0.1f;  // a frame
    static constexpr int32_t PLANE_ALTITUDE = 50, HELI_ALTITUDE = 80;
    static constexpr int32_t THIEF_ESCAPE_TIME = 1000;  // steps
    static constexpr int32_t VOTE_RANGE = 20;
    static constexpr int32_t SATISFACTION_RANK_MAX = 5;
    // Where a bag is drawn, seen from its carrier: in the hand or as a suitcase, by the side that he faces,
    // by the step of his walk.
    static constexpr Point BAGGAGE_OFFSET[2][2][3] = {
        {{{4, -5}, {2, -5}, {5, -6}}, {{-4, -5}, {-5, -6}, {-2, -5}}},
        {{{3, 0}, {2, 0}, {4, 0}}, {{-3, 0}, {-4, 0}, {-2, 0}}}};

    // A member of a party that walks as part of this agent, and where it is.
    struct GroupHuman {
        GroupHuman(const Human& leader, data::Character& chara)
            : chara_(&chara), pos_(leader.Position), dir_(leader.dir_) {}

        data::Character* chara_;
        PointF pos_;
        int32_t dir_;
    };
    struct PositionRecord {
        float x_ = 0, y_ = 0;
        int32_t dir_ = 0;
    };
    struct Crew {
        int32_t charaId = 0;
        int32_t count = 1;
    };
    // A payment that is due after `wait` frames. It is dropped if another model stands on the cell by then.
    struct DelayedPayment {
        int32_t dropped = 0;
        int32_t wait = 0;
        int32_t modelId = -1;
        int32_t xi = 0, yi = 0;
    };
    // No rule uses votes, but those of a save are kept.
    struct VoteRecord {
        data::ChipModel* model_ = nullptr;
        data::ChipArea* bath_ = nullptr;
        int32_t points_ = 0;
    };
    struct VoteBuffer {
        bool IsEmpty() const { return !facility_; }

        Ref<map::Building> facility_;
        data::Character* staff_ = nullptr;
        int32_t points_ = 0;
        bool special_ = false;
    };

    // ---- Human.cpp

    explicit Human(const Ref<VfMap>& map);  // to be read from a save, or prepared by _init
    Human(const Ref<VfMap>& map, int32_t type, int32_t charaIndex);
    ~Human() override;
    void _init(int32_t type, int32_t charaIndex);

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    static void Register();  // at start-up, so that saves can make agents
    String ToString() const override;
    String GetName() const override;

    HumanTask& task_() const;
    map::GameMap& map_() const;
    // Each is null for the other kinds.
    data::Character* GetCharacter() const;
    data::VehicleData* GetVehicle() const;
    data::AirplaneData* GetPlaneData() const;
    Ref<Airplane> GetPlane() const;      // if it is one of the player's
    data::Character& Character() const;  // an error without one
    int32_t GetGender() const;
    int32_t GetColor() const;  // of an aircraft
    static Ref<velto::teskel::ui::ResourceManager> GetResource();
    static bool IsSuitCase(Baggages baggage) {
        return baggage == Baggages::SuitCase || baggage == Baggages::SuitCase2;
    }

    bool Check(int32_t flags) const { return (flag_ & flags) != 0; }  // any of them
    bool IsInvited() const { return inviteQuestId_ != -1; }
    // The member who has the money, the log and the points for the whole party.
    Human& Leader() { return groupParent_ ? *groupParent_ : *this; }
    const Human& Leader() const { return groupParent_ ? *groupParent_ : *this; }

    Human& TopLeader() { return groupParent_ ? groupParent_->TopLeader() : *this; }
    const Human& TopLeader() const { return groupParent_ ? groupParent_->TopLeader() : *this; }

    void ChangeState(int32_t state);
    bool Visible() const;
    void RecordPosition();
    void ClearQueue() override;

    // ---- human/Interests.cpp

    void ResetRemoveInterst();  // chooses anew which facilities it isn't interested in
    void InterestChange(const data::InterestData& change);
    void ChangeInteresting(int32_t eventId);
    void ChangeInteresting(const data::ChipModel& used);
    // -1 means that there was no money, or no satisfaction.
    void AddActionRecord(const Building& building, int32_t money, int32_t satisfaction);
    bool ExistActionRecord(const data::ChipModel& model) const;
    int32_t GetOutdoorVisitCount() const;

    // ---- human/Satisfaction.cpp. With balloon -1, one is chosen that suits the facility.

    void PaySatisfaction(Building& facility, int32_t delay = 0, bool special = false, int32_t balloon = -1);
    int32_t GetSatisfaction(Building& facility);
    int32_t GetSatisfaction(const Building& facility, int32_t quality, int32_t qualityBonus,
                            int32_t affinityBonus, int32_t affinityRank) const;
    bool SpecialSatisfaction(Building& facility, bool force, int32_t balloon);
    void AddSatisfaction(int32_t value, const Ref<Building>& facility);
    // The points that this satisfaction earns from a customer who expects `claim`.
    static int32_t CountSatisfaction(int32_t satisfaction, int32_t claim);

    float GetClaimLevel() const;
    static int32_t GetClaimValue(float level);
    int32_t GetClaimStars() const;
    int32_t GetEvalMax() const;
    int32_t GetInviteSatisfactionMax() const { return GetEvalMax(); }
    int32_t CalcInviteSatisfaction() const;
    int32_t CustomerSatisfactionFilter(int32_t satisfaction) const;
    int32_t GetEstimationRatio() const;
    int32_t GetEstimationRank() const;
    void PayEstimation();

    // ---- human/Wallet.cpp

    int32_t Money() const { return Leader().money_; }
    void SetMoney(int32_t money) { Leader().money_ = money; }
    int32_t MoneyMax() const { return Leader().moneyMax_; }
    void SetMoneyMax(int32_t money) { Leader().moneyMax_ = money; }

    void PayCharge(Building& facility, int32_t delay);
    void PayCharge(int32_t charge, Building& facility);
    // `chargeType` is one of ChipModel::ChargeTypes.
    int32_t GetCharge(const Building& facility, int32_t chargeType, int32_t charge, int32_t chargeBonus,
                      int32_t affinityBonus) const;
    // Changes the airport's accounts, and lets the sum rise over the agent.
    void AddMoney(int32_t money, bool best, bool landingFee, int32_t category);
    void SubMoney(int32_t money, int32_t category);
    void AddPoint(int32_t points, bool best);
    int32_t MoneyUp();
    int32_t GetTip() const;

    // ---- human/Control.cpp and human/Update.cpp: its frame

    void OnControl2();
    void OnUpdate2();
    bool CheckBalloonShake() const;

    // ---- human/Speed.cpp

    float GetMoveSpeed() const override;
    bool Move(float x, float y, float step) override;
    float GetSpeedCorrect();  // in a crowd; no speed goes by it
    static int32_t GetHumanDirect(float vx, float vy);

    // ---- human/Arrival.cpp: a customer comes in

    void CheckGuest();  // for somebody on the pavement: decides whether he comes in, and as what
    void CheckIn();
    void DoEnter();

    // ---- human/SatisfactionBar.cpp

    void UpdateSatisfactionBar();
    void RepeaterUpEvent(int32_t up);

    // ---- human/Destination.cpp: where to go next

    struct BuildStay {
        Ref<map::Building> Building;
        int32_t StayAction = 0;
        RouteBuilding Route = {};
    };
    struct ChoiceData {
        BuildStay build_;
        int32_t points_ = 0;
        int32_t groupId_ = -1;  // of the nodes to queue at
        int32_t interst_ = 0;
    };

    bool Action();    // returns whether it has found something to do
    bool DoAction();  // the same from a bench

    // ---- human/Choice.cpp: which of several facilities

    Ref<Building> ChoiceBuild(const NearList& counters);
    static NearList GetRouteBuildings(int32_t xi, int32_t yi, const std::vector<Ref<Building>>& buildings);
    NearList GetRouteBuildings(int32_t xi, int32_t yi, const data::ChipModel& model) const;
    using MapObject::GetPassableBuildings;
    std::vector<BuildStay> GetPassableBuildings(const std::vector<BuildStay>& stays, int32_t seekMax) const;
    std::vector<BuildStay> GetChoiceBuildPassableList(const std::vector<BuildStay>& stays) const;
    std::optional<ChoiceData> ChoiceBuildPassableList(const std::vector<BuildStay>& reachable);
    std::optional<ChoiceData> ChoiceBuild(const std::vector<BuildStay>& stays);
    int32_t GetInviteSpotBonus(const Building& facility) const;
    int32_t GetRequiredSeats(const VfBuilding& building, int32_t nodeGroup) const override;

    // ---- human/Groups.cpp: a party is one agent. It splits into two where its members use a facility one by
    // one

    bool CheckDisbandGroup() const;
    Ref<Human> GetDisbandGroupHuman() const;
    Ref<Human> DisbandGroup(bool byGender);
    bool GatherGroupAction();
    void GatherGroup(Human& other);
    void ResetGroup();  // all members walk together again

    // ---- human/Gates.cpp

    static void UpdateGate(const Ref<TimeTable>& plan);
    void UpdateGate() { UpdateGate(plan_); }
    bool CheckBoardingGateTime() const;
    bool GotoBoardingGate();  // false while there is none
    void RideOnAirplane();

    // ---- human/Strolls.cpp

    void Stroll();
    map::MapChip* GetWanderChip() const;

    // ---- human/Rest.cpp: benches and the night

    bool GotoAtm();
    bool GotoBench();
    bool CheckNeedNapRoom() const;
    bool GotoNapRoom();
    bool CheckSleepTime(int64_t time) const;
    bool CheckSleepTime() const;
    bool CheckZzz() const;  // sound asleep
    void ResetActionTime(bool wakeup = false);
    void WakeUp();

    // ---- human/Leaving.cpp

    void SetReturnTime(const Ref<TimeTable>& plan);
    void ReturnHome();
    void ReturnExit(bool clearTasks = true);
    void ReturnExitTask();

    // ---- human/Routes.cpp and human/Movement.cpp: the ways of aircraft, vehicles and followers

    void ActionPlane();
    bool GoHangar(int32_t wait);
    bool GoApronSpot(bool depature = false);
    bool GoRunWay();
    void ResetTaxingOrder(int32_t offset);
    bool CheckTaxingBlock(const PointF& to, bool useRapid, float scale) const;
    void SetPropellerSpeed(int32_t speed);
    // Where each vehicle stands that serves an aircraft.
    Point GetTowingPoint() const;
    Point GetFuelPoint() const;
    Point GetBaggagePoint() const;
    Point GetBusPoint() const;
    void GetOffAirplane();
    void RideOnBus();
    bool CarMove(const PointF& to, bool stop, bool enforce);  // true when it is there
    // Whether a vehicle is in the lane between `pos` and `to`, and how far ahead the nearest one is.
    static bool CheckHitCar(const Human* myCar, const PointF& pos, const PointF& to, float& dist);
    void SetTrack(const Ref<Human>& target, TrackPurposes purpose);
    PointF GetTrackPoint() const;  // empty until its leader has moved

    // ---- human/stays/: what it does inside a facility

    bool DoStay(TaskController& controller, Task& task, bool& finish);
    void doStay(TaskController& controller, Task& task, bool& finish, bool& rotate);
    static void Rotate(const Ref<Building>& building, Task::PaintInfo& paint);
    static int32_t Rotate(const Ref<Building>& building, int32_t dir);
    bool SyncGroup(Task& task);
    void DoStamina(const Building& facility);
    data::GoodsData* GetBuildSetting() const { return buildGoods_.empty() ? nullptr : buildGoods_.front(); }
    // Steps of a timeline: number `index` of `count` dishes, in the pose `seb`.
    void Eat(Task& task, int32_t seb, map::building::Dish& dish, int32_t index, int32_t count);
    void Drink(Task& task, int32_t seb, map::building::Dish* dish, int32_t index, int32_t count);
    bool CheckOtherStayCanceld() const;
    void Pick(Task& task, int32_t seb);
    void Put(Task& task, int32_t seb);

    // ---- human/draw/

    // How the ground changes a figure. -1 leaves the pose or the frame as it is.
    struct FloorInfo {
        int32_t seb = -1;
        int32_t height = 0;
        int32_t frame = -1;
    };

    void DrawInfo(Graphics& g) const;
    void DrawChara(Graphics& g, int32_t x, int32_t y) const;  // in its pose
    std::optional<FloorInfo> GetFloorInfo() const;
    int32_t GetHeadHeight() const;
    PointF GetFukidashiPosition() const override;
    static Ref<Seb> GetBaggageSeb(Baggages baggage);  // null for none
    void GetBaggageSeb(Ref<Seb>& seb, int32_t& frame) const;

    // ---- What every agent has

    int32_t type_ = TYPE_WORKER;
    int32_t charaId_ = 0;
    int32_t state_ = STATE_NORMAL;
    int32_t flag_ = 0;
    int32_t frame_ = 0;           // in this state
    Ref<TimeTable> plan_;         // the flight that it makes, takes or serves
    int32_t inviteQuestId_ = -1;  // of an invited guest, and of what carries one
    Ref<Building> home_;          // a lodger's room, an aircraft's stand or hangar
    int32_t delaySleep_ = 0;      // from 1 on, the agent fades; at 30 it is gone
    int32_t errLine_ = -1;        // for error reports: 0 in its control, 1000 in its update
    PointF lastPosition_;
    std::vector<PositionRecord> positionRecord_;  // newest first: the trail of those who follow it
    Ref<Human> track_;                            // whom it follows
    int32_t trackIndex_ = 0;                      // its place among the trackers_ of that agent
    TrackPurposes trackPurpose_ = TrackPurposes::Etc;
    int32_t trackVit_ = 0;
    std::vector<Ref<Human>> trackers_;

    // ---- How a person looks

    Costumes costume_ = Costumes::Plain;
    Postures posture_ = Postures::Normal;
    Temper temper_ = Temper::Normal;
    int32_t temperFrame_ = 0;
    Baggages baggage_ = Baggages::None;
    bool putTravelBag_ = false;
    int32_t backpack_ = -1;
    map::human::Gadget gadget_;  // in its hand
    bool isCarry_ = false;       // with both hands, as on a tray
    int32_t moveFrame_ = 0, moveMotionFrame_ = 0, moveMotionWait_ = 0;
    int32_t lodgingEffectFrame_ = 0;
    // Worked out once in a frame, when it is first needed.
    float speedCorrect_ = std::numeric_limits<float>::quiet_NaN();

    // ---- A customer's visit. Times are game time, -1 until they are set.

    CustomerTypes customerType_ = CustomerTypes::Passer;
    bool reserved_ = false, reservedStay_ = false;  // has booked a seat; a room
    bool forceGuest_ = false;                       // comes in without having booked either
    bool longVisitGuest_ = false;
    bool ownPlanePassenger_ = false;
    bool thief_ = false;
    Ref<Human> charter_;                      // the aircraft or bus from which it got off
    map::MapChip* guestCheckChip_ = nullptr;  // the place on the pavement where it decides whether to come in
    bool guestChecked_ = false, guestCheckForce_ = false;
    bool passingGate_ = false, passedGate_ = false;
    bool entered_ = false;
    int32_t greeting_ = 0;  // frames until it says hello after coming in; 0 for no greeting
    Ref<Building> visit_, reservedRoom_, workshop_;
    int32_t visitTime_ = 0;  // frames at home or at rest
    int64_t totalVisitTime_ = 0;
    int32_t freeCount_ = 0;  // how often in a row it has found nothing to do and stayed on its bench
    int32_t lodgingDays_ = 0, lodgingDaysMax_ = 0;
    int64_t bedTime_ = -1, wakeupTime_ = -1, returnTime_ = -1;
    int32_t money_ = 0, moneyMax_ = 0;
    float stamina_ = 100;
    int32_t staminaMax_ = 100;
    float appetite_ = 100;
    map::human::HumanInterest interest_;
    std::vector<map::human::ActionRecord> actionRecord_;

    // ---- Its stay in a facility

    int32_t stayWait_ = 0;
    int32_t lastStayModelId_ = -1;
    std::vector<data::GoodsData*> buildGoods_;  // that it has chosen
    data::PartsData* buildParts_ = nullptr;     // the part that the facility had when it came in
    Ref<Building> stayPayFacility_;             // this and the next two prevent that a stay is paid for twice
    bool stayPaySatisfaction_ = false, stayPayCharge_ = false;
    std::optional<DelayedPayment> addSatisfactionDelay_, payChargeDelay_;

    // ---- Its satisfaction, and the bar that shows it rise

    int32_t evalPoints_ = 0, addEvalPoints_ = 0;  // of this visit, and the last that were added
    int32_t inviteSatisfaction_ = 0;
    bool showInviteGague_ = true;
    int32_t addSatisfactionFrame_ = 0;  // 0 while no bar runs
    int32_t addSatisfactionValue_ = 0;  // still to be shown
    int32_t addSatisfactionNow_ = 0, addSatisfactionMax_ = 0, addSatisfactionFace_ = 0;
    Ref<Building> addSatisfactionBuild_;
    int32_t addRepeaterNow_ = 0, addRepeaterUp_ = 0, addRepeaterFrame_ = 0, repeaterUpFrame_ = 0;

    // ---- Its party

    std::vector<GroupHuman> groupChara_;  // the first is its own figure; empty for somebody who came alone
    Ref<Human> groupParent_;              // the party from which it has split off
    std::vector<Ref<Human>> groupChildren_;
    int32_t groupBathInterest_ = 0;     // a bit for each gender
    bool groupChildSatisfact_ = false;  // rates the facility by itself
    bool groupStayFinish_ = false;
    // When two walk side by side: the places on the left and right, and for how long there has been room for
    // better ones.
    std::optional<std::array<int32_t, 3>> groupOffset_;
    PointF groupOffsetLast_;

    // ---- An aircraft

    int64_t planeId_ = -1;  // of the player's Airplane
    data::AirlineData* airlineCompany_ = nullptr;
    data::Character* owner_ = nullptr;
    Ref<Building> hangar_;
    std::vector<Crew> crew_;   // aboard, also of a bus, a car or a ship
    bool isDelivery_ = false;  // just bought
    float rapid_ = 0;          // its speed, or a tow car's
    int32_t propSpeed_ = 0, propCount_ = 0, propFrame_ = 0;
    int32_t beaconFrame_ = -1;  // off
    int32_t balloonFrame_ = 0;
    int32_t taxingOrder_ = 0;      // the lower has the right of way
    bool landingCheck_ = false;    // it still holds the runway on which it landed
    int32_t landingFeeBonus_ = 0;  // percent
    int32_t reserveGoRunway_ = 0;  // counts how long it has found no way to a runway
    FixedFloat fuel_;              // percent
    Ref<Human> fuelCar_;

    // ---- A vehicle

    float carSpeed_ = 0;
    float carSpeedMax_ = 0;  // 0 is that of its kind
    Ref<Human> towingPlane_;
    std::vector<Baggages> carry_;  // also a porter's; None once handed over

    // ---- Kept for the save alone

    float vx_ = 0, vy_ = 0, tension_ = 0;
    int32_t benchCount_ = 0, lastCookAction_ = -1;
    map::MapChip* guestCheckGate_ = nullptr;
    std::vector<VoteRecord> voteLog_;
    std::vector<VoteBuffer> voteBuffer_;

protected:
    void OnControl() override;
    void OnUpdate() override;
    bool DoTask(TaskController& controller, Task& task, bool& finish) override;  // human/tasks/
    void OnDynamicRender(Graphics& g) override;
    void OnDraw(Graphics& g) override;
    void OnWorldAdded() override;
    void OnDispose() override;
    void OnWorldRemoved() override;
    // Afterwards it has no flight, no buildings and no companions.
    void ReleaseLinks() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

private:
    bool disposing_ = false;
};

const EnumTable& EnumOf(Human::Baggages);
const EnumTable& EnumOf(Human::TrackPurposes);

}  // namespace tarnwick::game
