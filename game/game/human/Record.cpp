// An agent in the save. Writer and reader have a function for each stretch of the record, in the same order.
// The record has grown over the years: what an old one lacks stays as a new agent has it.
#include "framework/component/WorldComponent.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "game/game/Saved.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::game {

using namespace saved;
using map::human::ActionRecord;
using Baggages = Human::Baggages;

namespace {

constexpr int32_t kVersion = 3;
constexpr int32_t kInt = sizeof(int32_t), kLong = sizeof(int64_t);

bool IsTowCar(const Human& agent) {
    return agent.type_ == Human::TYPE_VEHICLE && agent.charaId_ == data::VehicleData::ID_TOWING_CAR;
}

class Writer {
public:
    Writer(const Human& agent, OutputStream& stream) : h_(agent), out_(stream) {}

    void Write() {
        StreamUtil::WriteVersion(out_, kVersion);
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
    }

private:
    void Identity() {
        StreamUtil::WriteLong(out_, h_.planeId_);
        WriteData(out_, h_.airlineCompany_);
        WriteData(out_, h_.owner_);
        StreamUtil::WriteShort(out_, h_.charaId_);
        StreamUtil::WriteByte(out_, h_.type_);
        Floats({h_.vx_, h_.vy_});
        WriteInts(out_, {h_.frame_, h_.moveFrame_, h_.moveMotionFrame_, h_.moveMotionWait_, h_.flag_});
        FlightPlace::Of(h_.plan_).Write(out_);
    }

    void Arrival() {
        WriteInts(out_, {Number(h_.costume_), Number(h_.customerType_), Number(h_.posture_)});
        WriteBools(out_, {h_.reserved_, h_.reservedStay_, h_.forceGuest_});
        StreamUtil::WriteInt(out_, h_.stayWait_);
        StreamUtil::WriteEnum(out_, h_.baggage_);
        StreamUtil::WriteBoolean(out_, h_.putTravelBag_);
        StreamUtil::WriteInt(out_, h_.backpack_);
        for (const map::MapChip* chip : {h_.guestCheckGate_, h_.guestCheckChip_})
            if (Present(chip)) WriteInts(out_, {chip->Xi(), chip->Yi()});
        WriteBools(out_, {h_.guestChecked_, h_.guestCheckForce_, h_.passedGate_, h_.passingGate_});
    }

    void Day() {
        for (const auto* building : {&h_.home_, &h_.hangar_, &h_.workshop_, &h_.visit_, &h_.reservedRoom_})
            StreamUtil::WriteShort(out_, IndexOf(*building));
        StreamUtil::WriteShort(out_, h_.visitTime_);
        for (const int32_t value : {h_.state_, h_.lodgingDaysMax_, h_.lodgingDays_})
            StreamUtil::WriteByte(out_, value);
        Floats({h_.appetite_, h_.tension_});
        WriteLongs(out_, {h_.wakeupTime_, h_.bedTime_, h_.returnTime_});
        StreamUtil::WriteBoolean(out_, h_.entered_);
        StreamUtil::WriteLong(out_, h_.totalVisitTime_);
    }

    void Satisfaction() {
        StreamUtil::WriteShort(out_, h_.inviteQuestId_);
        StreamUtil::WriteBoolean(out_, h_.showInviteGague_);
        WriteInts(out_,
                  {h_.evalPoints_, h_.addEvalPoints_, h_.addSatisfactionValue_, h_.addSatisfactionFrame_});
        Payment(h_.addSatisfactionDelay_);
        WriteInts(out_, {IndexOf(h_.addSatisfactionBuild_), h_.addSatisfactionNow_, h_.addSatisfactionMax_,
                         h_.addSatisfactionFace_});
        WriteInts(out_, {h_.addRepeaterNow_, h_.addRepeaterUp_, h_.addRepeaterFrame_, h_.repeaterUpFrame_});
        Payment(h_.payChargeDelay_);
        if (h_.IsInvited()) StreamUtil::WriteInt(out_, h_.inviteSatisfaction_);
        WriteInts(out_, {Number(h_.temper_), h_.temperFrame_});
    }

    void Means() {
        StreamUtil::WriteFloat(out_, h_.stamina_);
        StreamUtil::WriteInt(out_, h_.staminaMax_);
        h_.interest_.Serialize(out_);
        WriteInts(out_, {h_.Money(), h_.MoneyMax()});
        h_.gadget_.Serialize(out_);
    }

    void Party() {
        StreamUtil::WriteByte(out_, static_cast<int32_t>(h_.groupChara_.size()));
        for (const Human::GroupHuman& member : h_.groupChara_) {
            WriteData(out_, member.chara_);
            StreamUtil::WritePointF(out_, member.pos_);
            StreamUtil::WriteInt(out_, member.dir_);
        }
        StreamUtil::WriteShort(out_, h_.groupBathInterest_);
        WriteList(out_, h_.groupChildren_, WriteAgent);
        WriteBools(out_, {h_.groupChildSatisfact_, h_.groupStayFinish_});
    }

    void Habits() {
        StreamUtil::WriteInt(out_, IndexOf(h_.stayPayFacility_));
        WriteBools(out_, {h_.stayPaySatisfaction_, h_.stayPayCharge_});
        Floats({h_.carSpeed_, h_.carSpeedMax_});
        WriteList(out_, h_.crew_, [](OutputStream& out, const Human::Crew& crew) {
            WriteInts(out, {crew.charaId, crew.count});
        });
        StreamUtil::WriteBoolean(out_, h_.longVisitGuest_);
        StreamUtil::WriteInt(out_, h_.greeting_);
        StreamUtil::WriteBoolean(out_, h_.thief_);
    }

    void Following() {
        if (Present(h_.track_ && !h_.track_->IsDisposed())) {
            WriteAgent(out_, h_.track_);
            StreamUtil::WriteEnum(out_, h_.trackPurpose_);
            StreamUtil::WriteInt(out_, h_.trackIndex_);
        }
        if (h_.trackers_.empty()) return StreamUtil::WriteInt(out_, -1);
        WriteList(out_, h_.trackers_, WriteAgent);
    }

    void Log() {
        WriteList(out_, h_.actionRecord_, [](OutputStream& out, const ActionRecord& use) {
            StreamUtil::WriteBoolean(out, true);
            use.Serialize(out);
        });
        if (h_.type_ != Human::TYPE_CUSTOMER) return;
        WriteList(out_, h_.voteLog_, [](OutputStream& out, const Human::VoteRecord& vote) {
            WriteData(out, vote.model_);
            WriteData(out, vote.bath_);
            StreamUtil::WriteInt(out, vote.points_);
        });
        WriteList(out_, h_.voteBuffer_, [&](OutputStream& out, const Human::VoteBuffer& vote) {
            WriteInts(out, {IndexOf(vote.facility_), vote.staff_ ? vote.staff_->id_ : -1, vote.points_});
            StreamUtil::WriteBoolean(out, vote.special_);
        });
        StreamUtil::WriteBoolean(out_, h_.ownPlanePassenger_);
    }

    void Motion() {
        StreamUtil::WritePointF(out_, h_.lastPosition_);
        WriteList(out_, h_.positionRecord_, [&](OutputStream& out, const Human::PositionRecord& step) {
            Floats({step.x_, step.y_});
            StreamUtil::WriteInt(out, step.dir_);
        });
        WriteInts(out_, {h_.lastCookAction_, h_.delaySleep_, h_.propSpeed_, h_.propCount_, h_.propFrame_});
        StreamUtil::WriteFloat(out_, h_.rapid_);
        StreamUtil::WriteBoolean(out_, h_.isDelivery_);
        WriteAgent(out_, h_.charter_);
        WriteAgent(out_, h_.fuelCar_);
        StreamUtil::WriteFixedFloat(out_, h_.fuel_);
    }

    void Load() {
        if (Present(!h_.carry_.empty()))
            WriteList(out_, h_.carry_,
                      [](OutputStream& out, Baggages bag) { WriteIntList(out, std::array{Number(bag)}); });
        if (Present(!h_.buildGoods_.empty())) WriteList(out_, h_.buildGoods_, WriteData);
        WriteData(out_, h_.buildParts_);
        StreamUtil::WriteBoolean(out_, h_.isCarry_);
        WriteInts(out_, {h_.benchCount_, h_.freeCount_, h_.lastStayModelId_, h_.beaconFrame_});
    }

    void Machine() {
        if (IsTowCar(h_)) WriteAgent(out_, h_.towingPlane_);
        if (h_.type_ != Human::TYPE_PLANE) return;
        StreamUtil::WriteInt(out_, h_.taxingOrder_);
        StreamUtil::WriteBoolean(out_, h_.landingCheck_);
        WriteInts(out_, {h_.reserveGoRunway_, h_.landingFeeBonus_});
    }

    template <class Enum>
    static int32_t Number(Enum value) {
        return static_cast<int32_t>(value);
    }
    int32_t IndexOf(const Ref<map::Building>& building) const { return h_.Map->IndexOf(building.Get()); }
    bool Present(bool present) { return StreamUtil::WriteBoolean(out_, present), present; }

    void Floats(std::initializer_list<float> values) {
        for (const float value : values)
            StreamUtil::WriteFloat(out_, value);
    }

    void Payment(const std::optional<Human::DelayedPayment>& due) {
        if (!due) return StreamUtil::WriteInt(out_, -1);
        WriteIntList(out_, std::array{due->dropped, due->wait, due->modelId, due->xi, due->yi});
    }

    const Human& h_;
    OutputStream& out_;
};

class Reader {
public:
    Reader(Human& agent, InputStream& stream) : h_(agent), in_(stream) {}

    void Read() {
        const auto version = StreamUtil::ReadVersion(in_);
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
        // One who had left as the game was saved is gone from the world again by then.
        StreamUtil::AddFinalDeserialize([agent = RefTo(&h_), links = std::move(links_)] {
            if (agent->IsDisposed()) return;
            for (const Link& link : links)
                link(*agent);
        });
    }

private:
    using Link = std::function<void(Human&)>;  // made when the whole save has been read

    void Identity() {
        h_.planeId_ = StreamUtil::ReadLong(in_);
        h_.airlineCompany_ = ReadDataOrNone<data::AirlineData>(in_);
        h_.owner_ = ReadDataOrNone<data::Character>(in_);
        h_.charaId_ = StreamUtil::ReadShort(in_);
        h_.type_ =
            InRange(StreamUtil::ReadByte(in_), Human::TYPE_WORKER, Human::TYPE_PLANE, u"a kind of agent");
        Require(h_.GetCharacter() || h_.GetVehicle() || h_.GetPlaneData(), u"an agent without a record");
        Floats({&h_.vx_, &h_.vy_});
        ReadInts(in_, {&h_.frame_, &h_.moveFrame_});
        if (in_.Version() > 2) ReadInts(in_, {&h_.moveMotionFrame_, &h_.moveMotionWait_});
        h_.flag_ = StreamUtil::ReadInt(in_);
        links_.push_back([place = FlightPlace::Read(in_)](Human& h) { h.plan_ = place.Find(); });
    }

    void Arrival() {
        h_.costume_ = ReadNumbered(in_, Human::Costumes::Plain, Human::Costumes::Naked);
        h_.customerType_ = ReadNumbered(in_, Human::CustomerTypes::Passer, Human::CustomerTypes::Stay);
        h_.posture_ = ReadNumbered(in_, Human::Postures::Normal, Human::Postures::Sit);
        ReadBools(in_, {&h_.reserved_, &h_.reservedStay_, &h_.forceGuest_});
        h_.stayWait_ = StreamUtil::ReadInt(in_);
        h_.baggage_ = ReadEnum<Baggages>(in_);
        h_.putTravelBag_ = StreamUtil::ReadBoolean(in_);
        h_.backpack_ = StreamUtil::ReadInt(in_);
        h_.guestCheckGate_ = Chip();
        h_.guestCheckChip_ = Chip();
        ReadBools(in_, {&h_.guestChecked_, &h_.guestCheckForce_, &h_.passedGate_, &h_.passingGate_});
    }

    void Day() {
        for (const auto field :
             {&Human::home_, &Human::hangar_, &Human::workshop_, &Human::visit_, &Human::reservedRoom_})
            LinkBuilding(field, StreamUtil::ReadShort(in_));
        h_.visitTime_ = StreamUtil::ReadShort(in_);
        h_.state_ = InRange(StreamUtil::ReadByte(in_), Human::STATE_NORMAL, Human::STATE_RIDE,
                            u"a state of an agent");
        h_.lodgingDaysMax_ = StreamUtil::ReadByte(in_);
        h_.lodgingDays_ = StreamUtil::ReadByte(in_);
        h_.appetite_ = ReadFinite(in_);
        if (!NewerThan(3)) in_.ReadFully<sizeof(float)>();
        h_.tension_ = ReadFinite(in_);
        if (!NewerThan(3)) in_.ReadFully<2 * kLong>();
        if (!NewerThan(2)) in_.ReadFully<2 * kLong>();
        ReadLongs(in_, {&h_.wakeupTime_, &h_.bedTime_, &h_.returnTime_});
        h_.entered_ = StreamUtil::ReadBoolean(in_);
        h_.totalVisitTime_ = StreamUtil::ReadLong(in_);
    }

    void Satisfaction() {
        h_.inviteQuestId_ = QuestIdOrNone(StreamUtil::ReadShort(in_));
        h_.showInviteGague_ = StreamUtil::ReadBoolean(in_);
        ReadInts(in_,
                 {&h_.evalPoints_, &h_.addEvalPoints_, &h_.addSatisfactionValue_, &h_.addSatisfactionFrame_});
        h_.addSatisfactionDelay_ = Payment();
        LinkBuilding(&Human::addSatisfactionBuild_, StreamUtil::ReadInt(in_));
        ReadInts(in_, {&h_.addSatisfactionNow_, &h_.addSatisfactionMax_, &h_.addSatisfactionFace_});
        ReadInts(in_, {&h_.addRepeaterNow_, &h_.addRepeaterUp_, &h_.addRepeaterFrame_, &h_.repeaterUpFrame_});
        h_.payChargeDelay_ = Payment();
        if (h_.IsInvited()) h_.inviteSatisfaction_ = StreamUtil::ReadInt(in_);
        h_.temper_ = ReadNumbered(in_, Human::Temper::Normal, Human::Temper::Bad);
        h_.temperFrame_ = StreamUtil::ReadInt(in_);
    }

    void Means() {
        h_.stamina_ = ReadFinite(in_);
        h_.staminaMax_ = StreamUtil::ReadInt(in_);
        h_.interest_ = map::human::HumanInterest(h_);
        h_.interest_.Deserialize(in_);
        ReadInts(in_, {&h_.money_, &h_.moneyMax_});
        h_.gadget_.Deserialize(in_);
        if (h_.gadget_.buildSet_ != -1) DataOf<data::GoodsData>(h_.gadget_.buildSet_);
    }

    void Party() {
        h_.groupChara_ = ReadEntries(in_, StreamUtil::ReadByte(in_), 5 * kInt, [&](InputStream& in) {
            Human::GroupHuman member(h_, *ReadData<data::Character>(in));
            member.pos_ = StreamUtil::ReadPointF(in);
            member.dir_ = ReadDir(in);
            return member;
        });
        h_.groupBathInterest_ = StreamUtil::ReadShort(in_);
        for (const int64_t id : ReadList(in_, kLong, StreamUtil::ReadLong))
            links_.push_back([id](Human& h) { Adopt(h, Find(h, id)); });
        ReadBools(in_, {&h_.groupChildSatisfact_, &h_.groupStayFinish_});
    }

    void Habits() {
        if (in_.Version() > 0) {
            LinkBuilding(&Human::stayPayFacility_, StreamUtil::ReadInt(in_));
            ReadBools(in_, {&h_.stayPaySatisfaction_, &h_.stayPayCharge_});
        }
        Floats({&h_.carSpeed_, &h_.carSpeedMax_});
        h_.crew_ = ReadListOrNone(in_, 2 * kInt, [](InputStream& in) {
            return Human::Crew{ReadId<data::Character>(in), StreamUtil::ReadInt(in)};
        });
        h_.longVisitGuest_ = StreamUtil::ReadBoolean(in_);
        h_.greeting_ = StreamUtil::ReadInt(in_);
        h_.thief_ = StreamUtil::ReadBoolean(in_);
    }

    void Following() {
        if (Present()) {
            LinkAgent(&Human::track_);
            h_.trackPurpose_ = ReadEnum<Human::TrackPurposes>(in_);
            h_.trackIndex_ = ReadNumbered(in_, 0, int32_t{INT16_MAX});
        }
        for (const int64_t id : ReadListOrNone(in_, kLong, StreamUtil::ReadLong)) {
            links_.push_back([id](Human& h) {
                if (const Ref<Human> follower = Find(h, id)) h.trackers_.push_back(follower);
            });
        }
    }

    void Log() {
        for (int32_t left = ReadCountOrNone(in_, 1); left > 0; left--)
            if (Present()) h_.actionRecord_.emplace_back().Deserialize(in_);
        if (h_.type_ != Human::TYPE_CUSTOMER) return;
        h_.voteLog_ = ReadList(in_, 3 * kInt, [](InputStream& in) {
            return Human::VoteRecord{ReadDataOrNone<data::ChipModel>(in), ReadDataOrNone<data::ChipArea>(in),
                                     StreamUtil::ReadInt(in)};
        });
        size_t place = 0;
        h_.voteBuffer_ = ReadList(in_, 3 * kInt + 1, [&](InputStream& in) {
            links_.push_back([at = place++, index = StreamUtil::ReadInt(in)](Human& h) {
                h.voteBuffer_.at(at).facility_ = h.map_().GetBuilding(index);
            });
            return Human::VoteBuffer{nullptr, ReadDataOrNone<data::Character>(in), StreamUtil::ReadInt(in),
                                     StreamUtil::ReadBoolean(in)};
        });
        h_.ownPlanePassenger_ = StreamUtil::ReadBoolean(in_);
    }

    void Motion() {
        h_.lastPosition_ = StreamUtil::ReadPointF(in_);
        h_.positionRecord_ = ReadList(in_, 3 * kInt, [](InputStream& in) {
            return Human::PositionRecord{ReadFinite(in), ReadFinite(in), ReadDir(in)};
        });
        ReadInts(in_, {&h_.lastCookAction_, &h_.delaySleep_, &h_.propSpeed_, &h_.propCount_, &h_.propFrame_});
        h_.rapid_ = ReadFinite(in_);
        h_.isDelivery_ = StreamUtil::ReadBoolean(in_);
        LinkAgent(&Human::charter_);
        LinkAgent(&Human::fuelCar_);
        h_.fuel_ = StreamUtil::ReadFixedFloat(in_);
    }

    void Load() {
        if (Present()) h_.carry_ = ReadList(in_, 2 * kInt, Bag);
        if (Present()) h_.buildGoods_ = ReadList(in_, kInt, ReadDataOrNone<data::GoodsData>);
        std::erase(h_.buildGoods_, nullptr);
        h_.buildParts_ = ReadDataOrNone<data::PartsData>(in_);
        h_.isCarry_ = StreamUtil::ReadBoolean(in_);
        ReadInts(in_, {&h_.benchCount_, &h_.freeCount_});
        h_.lastStayModelId_ = ReadIdOrNone<data::ChipModel>(in_);
        h_.beaconFrame_ = StreamUtil::ReadInt(in_);
    }

    void Machine() {
        if (IsTowCar(h_)) LinkAgent(&Human::towingPlane_);
        if (h_.type_ != Human::TYPE_PLANE) return;
        h_.taxingOrder_ = StreamUtil::ReadInt(in_);
        h_.landingCheck_ = StreamUtil::ReadBoolean(in_);
        h_.reserveGoRunway_ = StreamUtil::ReadInt(in_);
        if (NewerThan(5)) h_.landingFeeBonus_ = StreamUtil::ReadInt(in_);
    }

    bool Present() { return StreamUtil::ReadBoolean(in_); }

    void Floats(std::initializer_list<float*> fields) {
        for (float* field : fields)
            *field = ReadFinite(in_);
    }

    map::MapChip* Chip() {
        if (!Present()) return nullptr;
        int32_t xi, yi;
        ReadInts(in_, {&xi, &yi});
        return &h_.map_().GetMapchip(xi, yi);
    }

    std::optional<Human::DelayedPayment> Payment() {
        const Array<int32_t> due = ReadIntArray(in_);
        if (due.IsNull()) return std::nullopt;
        return Human::DelayedPayment{due[0], due[1], due[2], due[3], due[4]};
    }

    static Baggages Bag(InputStream& in) {
        Require(StreamUtil::ReadInt(in) == 1, u"a bag");
        return ReadNumbered(in, Baggages::None, Baggages::SuitCase2);
    }

    void LinkBuilding(Ref<map::Building> Human::*field, int32_t index) {
        if (index != -1) links_.push_back([=](Human& h) { h.*field = h.map_().GetBuilding(index); });
    }

    void LinkAgent(Ref<Human> Human::*field) {
        const int64_t id = StreamUtil::ReadLong(in_);
        if (id != -1) links_.push_back([=](Human& h) { h.*field = Find(h, id); });
    }

    static Ref<Human> Find(const Human& beside, int64_t id) { return beside.GetWorld().GetObject<Human>(id); }

    // Without the half that had split off, the party would wait for it for ever.
    static void Adopt(Human& leader, const Ref<Human>& member) {
        if (!member) return leader.ResetGroup();
        Require(!member->groupParent_ && member.Get() != &leader.TopLeader(), u"a party that leads itself");
        member->groupParent_ = RefTo(&leader);
        leader.groupChildren_.push_back(member);
    }

    Human& h_;
    InputStream& in_;
    std::vector<Link> links_;
};

}  // namespace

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

void Human::OnSerialize(OutputStream& stream) const {
    Writer(*this, stream).Write();
}

void Human::OnDeserialize(InputStream& stream) {
    Reader(*this, stream).Read();
}

}  // namespace tarnwick::game
