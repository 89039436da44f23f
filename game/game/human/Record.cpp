// The record of an agent in the save, part by part. It has grown over the years: for what an old record
// lacks, the agent keeps the values of a new one.
#include "framework/component/WorldComponent.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::game {

using namespace saved;
using map::human::ActionRecord;
using Baggages = Human::Baggages;

namespace {

// Sizes in bytes, for what is skipped and for what one entry of a list takes. An entry of
// voteBuffer_, for example, is given as 3 * 4 + 1 = 13: three numbers and a flag.
constexpr int32_t kInt = sizeof(int32_t), kLong = sizeof(int64_t);

// One pass serves both directions: each call of f_ either writes the field or fills it from the
// stream. The order of the calls is therefore the format itself. Swapping two of them, or adding
// one without a condition on the version, would shift everything after it in saves that exist
// already.
class AgentRecord {
public:
    AgentRecord(Human& agent, Fields& fields) : h_(agent), f_(fields) {}

    void Visit() {
        // A local, so that it lasts until Visit ends. Identity and Habits ask PartSince for the
        // fields that came with its steps 3 and 1.
        const auto part = f_.Part(3);
        // Must come first, because type_, charaId_ and isTug_ decide which fields Log and Machine
        // expect further on.
        Identity();
        Arrival();
        Day();
        Satisfaction();
        Means();
        Party();
        Habits();
        Following();
        Log();
        Motion();
        Load();
        Machine();
        // An agent that was leaving when the game was saved has already been removed by then.
        f_.WhenLoaded([agent = &h_, links = std::move(links_)] {
            if (agent->IsDisposed()) return;
            // Links run in the order in which they were recorded. They append to trackers_ and
            // groupChildren_, so both lists come back in their saved order.
            for (const Link& link : links)
                link(*agent);
        });
    }

private:
    using Link = std::function<void(Human&)>;  // set when the whole save has been read

    void Identity() {
        f_(h_.planeId_);
        f_.DataOrNone(h_.airlineCompany_);
        f_.DataOrNone(h_.owner_);
        f_.Short(h_.charaId_);
        f_.Byte(h_.type_);
        f_.Require(h_.type_ >= Human::TYPE_WORKER && h_.type_ <= Human::TYPE_PLANE, u"a kind of agent");
        isTug_ = h_.type_ == Human::TYPE_VEHICLE && h_.charaId_ == data::VehicleData::ID_TOWING_CAR;
        if (f_.AreRead()) h_.charaId_ = KnownId();
        f_(h_.vx_, h_.vy_, h_.frame_, h_.moveFrame_);
        if (f_.PartSince(3)) f_(h_.moveMotionFrame_, h_.moveMotionWait_);
        f_(h_.flag_);
        // The flight is described by its place and looked up once everything is loaded. The link
        // holds its own copy of that description, since this local is gone by then.
        FlightPlace flight = FlightPlace::Of(h_.plan_);
        flight.Describe(f_);
        WhenLoaded([flight](Human& h) { h.plan_ = flight.Find(); });
    }

    void Arrival() {
        f_.Within(h_.costume_, Human::Costumes::Plain, Human::Costumes::Naked);
        f_.Within(h_.customerType_, Human::CustomerTypes::Passer, Human::CustomerTypes::Stay);
        f_.Within(h_.posture_, Human::Postures::Normal, Human::Postures::Sit);
        f_(h_.reserved_, h_.reservedStay_, h_.forceGuest_, h_.stayWait_);
        f_(h_.baggage_, h_.putTravelBag_, h_.backpack_);
        Chip(h_.guestCheckGate_);
        Chip(h_.guestCheckChip_);
        f_(h_.guestChecked_, h_.guestCheckForce_, h_.passedGate_, h_.passingGate_);
    }

    void Day() {
        // These five indices are stored as shorts, while the other buildings go through the
        // overload that passes the index to f_ as it is.
        for (const auto field :
             {&Human::home_, &Human::hangar_, &Human::workshop_, &Human::visit_, &Human::reservedRoom_})
            Facility(field, [&](int32_t& index) { f_.Short(index); });
        f_.Short(h_.visitTime_);
        f_.Byte(h_.state_);
        if (f_.AreRead()) h_.state_ = std::clamp(h_.state_, Human::STATE_NORMAL, Human::STATE_RIDE);
        f_.Byte(h_.lodgingDaysMax_);
        f_.Byte(h_.lodgingDays_);
        f_(h_.appetite_);
        // Values that older saves still hold are passed over, so that the next field starts at the
        // right byte. A save of version 3 skips 4 bytes here and 16 after tension_; one of version
        // 2 skips another 16, so 36 in all.
        if (!f_.Since(4)) f_.Skip(sizeof(float));
        f_(h_.tension_);
        if (!f_.Since(4)) f_.Skip(2 * kLong);
        if (!f_.Since(3)) f_.Skip(2 * kLong);
        f_(h_.wakeupTime_, h_.bedTime_, h_.returnTime_, h_.entered_, h_.totalVisitTime_);
    }

    void Satisfaction() {
        f_.Short(h_.inviteQuestId_);
        f_(h_.showInviteGague_, h_.evalPoints_, h_.addEvalPoints_);
        f_(h_.addSatisfactionValue_, h_.addSatisfactionFrame_);
        Payment(h_.addSatisfactionDelay_);
        Facility(&Human::addSatisfactionBuild_);
        f_(h_.addSatisfactionNow_, h_.addSatisfactionMax_, h_.addSatisfactionFace_);
        f_(h_.addRepeaterNow_, h_.addRepeaterUp_, h_.addRepeaterFrame_, h_.repeaterUpFrame_);
        Payment(h_.payChargeDelay_);
        if (h_.IsInvited()) f_(h_.inviteSatisfaction_);
        // Comes after IsInvited, which must judge by the id as it was saved. If an unknown quest
        // were cleared first, inviteSatisfaction_ would stay unread and all later fields would be
        // read from the wrong place.
        if (f_.AreRead()) h_.inviteQuestId_ = QuestIdOrNone(h_.inviteQuestId_);
        f_.Within(h_.temper_, Human::Temper::Normal, Human::Temper::Bad);
        f_(h_.temperFrame_);
    }

    void Means() {
        f_(h_.stamina_, h_.staminaMax_);
        // Built anew from the agent, whose type and id are known by now, so that the values that
        // are then read have the right base.
        if (f_.AreRead()) h_.interest_ = map::human::HumanInterest(h_);
        f_(h_.interest_);
        int32_t money = h_.Money(), most = h_.MoneyMax();  // that of its party
        f_(money, most);
        h_.SetMoney(money);
        h_.SetMoneyMax(most);
        f_(h_.gadget_);
        // -1 means no set and is not looked up. Any other number is replaced by the id of the
        // entry that the lookup gives.
        if (f_.AreRead() && h_.gadget_.buildSet_ != -1)
            h_.gadget_.buildSet_ = static_cast<int8_t>(DataOf<data::GoodsData>(h_.gadget_.buildSet_)->id_);
    }

    void Party() {
        auto members = static_cast<int32_t>(h_.groupChara_.size());
        f_.Byte(members);
        for (int32_t i = 0; i < members; i++) {
            // When reading, entry i doesn't exist yet. The character is read first, the entry is
            // made from it, and at(i) below then finds the new entry.
            data::Character* chara = f_.AreRead() ? nullptr : h_.groupChara_.at(i).chara_;
            f_.Data(chara);
            if (f_.AreRead()) h_.groupChara_.emplace_back(h_, *chara);
            Human::GroupHuman& member = h_.groupChara_.at(i);
            f_(member.pos_);
            f_.Direction(member.dir_);
        }
        f_.Short(h_.groupBathInterest_);
        std::vector<int64_t> halves = IdsOf(h_.groupChildren_);
        f_(halves);
        // Only ids are kept here, because the other members may come later in the save. Adopt
        // joins them when all agents exist.
        for (const int64_t id : halves)
            WhenLoaded([id](Human& h) { Adopt(h, Find(h, id)); });
        f_(h_.groupChildSatisfact_, h_.groupStayFinish_);
    }

    void Habits() {
        if (f_.PartSince(1)) {
            Facility(&Human::stayPayFacility_);
            f_(h_.stayPaySatisfaction_, h_.stayPayCharge_);
        }
        f_(h_.carSpeed_, h_.carSpeedMax_);
        f_.List(h_.crew_, 2 * kInt, [&](Human::Crew& crew) {
            f_.Id<data::Character>(crew.charaId);
            f_(crew.count);
        });
        f_(h_.longVisitGuest_, h_.greeting_, h_.thief_);
    }

    void Following() {
        if (Present(h_.track_ && !h_.track_->IsDisposed())) {
            Agent(&Human::track_);
            f_(h_.trackPurpose_);
            // The limit also keeps GetTrackPoint within its numbers: it computes 10 * (index + 1),
            // at most 327680.
            f_.Within(h_.trackIndex_, 0, INT16_MAX);
        }
        std::vector<int64_t> followers = IdsOf(h_.trackers_);
        // An empty list is written as -1, not as 0. With three followers, 3 is written and then
        // three ids of eight bytes each.
        int32_t count = followers.empty() ? -1 : static_cast<int32_t>(followers.size());
        f_(count);
        f_.Entries(followers, count, kLong, [&](int64_t& id) { f_(id); });
        for (const int64_t id : followers) {
            // Both sides of the relation are saved, so trackers_ is filled directly. SetTrack
            // would add the follower a second time and number it anew.
            WhenLoaded([id](Human& h) {
                if (const Ref<Human> follower = Find(h, id)) h.trackers_.push_back(follower);
            });
        }
    }

    void Log() {
        f_.List(h_.actionRecord_, 1, [&](ActionRecord& use) {
            // Each entry starts with a flag that is written as true. If false is read, the entry
            // stays without a name and is erased below.
            if (Present(true)) f_(use);
        });
        if (f_.AreRead()) std::erase_if(h_.actionRecord_, [](const auto& use) { return use.Name.IsNull(); });
        if (h_.type_ != Human::TYPE_CUSTOMER) return;
        f_.List(h_.voteLog_, 3 * kInt, [&](Human::VoteRecord& vote) {
            f_.DataOrNone(vote.model_);
            f_.DataOrNone(vote.bath_);
            f_(vote.points_);
        });
        f_.List(h_.voteBuffer_, 3 * kInt + 1, [&](Human::VoteBuffer& vote) {
            int32_t facility = IndexOf(vote.facility_);
            f_(facility);
            // This link refers to the entry itself and not to the agent's field, so voteBuffer_
            // must not grow or be replaced before the links have run.
            WhenLoaded([&vote, facility](Human& h) { vote.facility_ = h.map_().GetBuilding(facility); });
            f_.DataOrNone(vote.staff_);
            f_(vote.points_, vote.special_);
        });
        f_(h_.ownPlanePassenger_);
    }

    void Motion() {
        f_(h_.lastPosition_);
        // The trail on which followers walk. Without it GetTrackPoint would have no point to give
        // them until the leader had moved again.
        f_.List(h_.positionRecord_, 3 * kInt, [&](Human::PositionRecord& step) {
            f_(step.x_, step.y_);
            f_.Direction(step.dir_);
        });
        f_(h_.lastCookAction_, h_.delaySleep_, h_.propSpeed_, h_.propCount_, h_.propFrame_);
        f_(h_.rapid_, h_.isDelivery_);
        Agent(&Human::charter_);
        Agent(&Human::fuelCar_);
        f_(h_.fuel_);
    }

    void Load() {
        // Each bag is a list of one number.
        if (Present(!h_.carry_.empty()))
            f_.List(h_.carry_, 2 * kInt, [&](Baggages& bag) {
                int32_t numbers = 1;
                f_(numbers);
                f_.Require(numbers == 1, u"a bag");
                f_.Within(bag, Baggages::None, Baggages::SuitCase2);
            });
        if (Present(!h_.buildGoods_.empty()))
            f_.List(h_.buildGoods_, kInt, [&](data::GoodsData*& goods) { f_.DataOrNone(goods); });
        if (f_.AreRead()) std::erase(h_.buildGoods_, nullptr);
        f_.DataOrNone(h_.buildParts_);
        f_(h_.isCarry_, h_.benchCount_, h_.freeCount_);
        f_.IdOrNone<data::ChipModel>(h_.lastStayModelId_);
        f_(h_.beaconFrame_);
    }

    void Machine() {
        if (isTug_) Agent(&Human::towingPlane_);
        if (h_.type_ != Human::TYPE_PLANE) return;
        // CheckTaxingBlock gives way to aircraft with a lower or equal order, so the order has to
        // survive loading for the right of way to stay the same.
        f_(h_.taxingOrder_, h_.landingCheck_, h_.reserveGoRunway_);
        if (f_.Since(6)) f_(h_.landingFeeBonus_);
    }

    // ---- What they are made of

    int32_t KnownId() const {
        if (h_.type_ == Human::TYPE_VEHICLE) return DataOf<data::VehicleData>(h_.charaId_)->id_;
        if (h_.type_ == Human::TYPE_PLANE) return DataOf<data::AirplaneData>(h_.charaId_)->id_;
        return DataOf<data::Character>(h_.charaId_)->id_;
    }

    // The argument only counts when writing. When reading, it is overwritten by the saved flag,
    // and that is what the caller gets.
    bool Present(bool present) {
        f_(present);
        return present;
    }

    void Chip(map::MapChip*& chip) {
        if (!Present(chip != nullptr)) return;
        int32_t xi = chip ? chip->Xi() : 0, yi = chip ? chip->Yi() : 0;
        f_(xi, yi);
        // Resolved at once and not by a link, so the map must already have its chips when an agent
        // is read.
        if (f_.AreRead()) chip = &h_.map_().GetMapchip(xi, yi);
    }

    // A null array stands for no payment. The five numbers must keep the same order in both lines,
    // since they are matched by position alone.
    void Payment(std::optional<Human::DelayedPayment>& due) {
        Array<int32_t> numbers;
        if (due) numbers = Array<int32_t>::Of({due->dropped, due->wait, due->modelId, due->xi, due->yi});
        f_(numbers);
        if (!numbers.IsNull()) due = {numbers[0], numbers[1], numbers[2], numbers[3], numbers[4]};
    }

    void WhenLoaded(Link link) {
        if (f_.AreRead()) links_.push_back(std::move(link));
    }

    int32_t IndexOf(const Ref<map::Building>& building) const { return h_.Map->IndexOf(building.Get()); }
    // -1 stands for no building and records no link, so the field keeps its value. `visit` decides
    // how wide the index is in the record.
    void Facility(Ref<map::Building> Human::*field, const auto& visit) {
        int32_t index = IndexOf(h_.*field);
        visit(index);
        if (index != -1) WhenLoaded([=](Human& h) { h.*field = h.map_().GetBuilding(index); });
    }
    void Facility(Ref<map::Building> Human::*field) {
        Facility(field, [&](int32_t& index) { f_(index); });
    }

    // An agent that has been disposed of is written like none at all.
    static int64_t IdOf(const Ref<Human>& agent) { return agent && !agent->IsDisposed() ? agent->Id() : -1; }
    static std::vector<int64_t> IdsOf(const std::vector<Ref<Human>>& agents) {
        std::vector<int64_t> ids(agents.size());
        std::ranges::transform(agents, ids.begin(), IdOf);
        return ids;
    }
    static Ref<Human> Find(const Human& beside, int64_t id) { return beside.GetWorld().GetObject<Human>(id); }
    void Agent(Ref<Human> Human::*field) {
        int64_t id = IdOf(h_.*field);
        f_(id);
        if (id != -1) WhenLoaded([=](Human& h) { h.*field = Find(h, id); });
    }

    // If the other half of the party is missing from the save, the party is made whole again. Otherwise it
    // would wait for ever.
    static void Adopt(Human& leader, const Ref<Human>& member) {
        if (!member) return leader.ResetGroup();
        // A member may have only one leader, and the chain of leaders must not close. If A leads
        // B, B can't adopt A, because A is the top leader of B.
        Require(!member->groupParent_ && member.Get() != &leader.TopLeader(), u"a party that leads itself");
        member->groupParent_ = RefTo(&leader);
        leader.groupChildren_.push_back(member);
    }

    Human& h_;
    Fields& f_;
    std::vector<Link> links_;
    bool isTug_ = false;  // as it is in the record, since charaId_ may have been replaced
};

}  // namespace

// The parameter has no name, as its type only selects the overload. The table is made on the first
// call and shared after that.
const EnumTable& EnumOf(Baggages) {
    static const EnumTable table{
        u"game.Human.Baggages",
        {{u"None", -1}, {u"PlasticBag", 0}, {u"SuitCase", 1}, {u"HandBag", 2}, {u"SuitCase2", 3}}};
    return table;
}

const EnumTable& EnumOf(Human::TrackPurposes) {
    static const EnumTable table{u"game.Human.TrackPurposes", {{u"Etc", 0}, {u"Group", 1}}};
    return table;
}

// Fields are handed over as changeable, but writing doesn't change them.
void Human::OnSerialize(OutputStream& stream) const {
    Fields fields(stream);
    AgentRecord(const_cast<Human&>(*this), fields).Visit();
}

// Expects a new agent: groupChara_ and trackers_ are appended to and not cleared first, so entries
// from before would remain and mix with those that are read.
void Human::OnDeserialize(InputStream& stream) {
    Fields fields(stream, RefTo(this));
    AgentRecord(*this, fields).Visit();
}

}  // namespace tarnwick::game
