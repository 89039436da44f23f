/*
 * Checks records that have been loaded for values that each field may hold but that together would
 * stop or mislead the game. CheckRules first compares the bodies of the characters with the image
 * resources, then runs CheckTable for eleven tables. CheckTable walks the catalogue's entries of
 * one table, fetches the loaded record of the same id and gives it to the Check overload for its
 * type. The record supplies the values; the entry supplies the name and the place in the source
 * for a message. A Judge joins the two and puts what it finds in the shared Mistakes. The tables
 * must be loaded before, since rules also look up other records.
 */
#include "tools/content/tables/Rules.h"

#include <algorithm>

#include "framework/script/ScriptData.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/CustomFormula.h"

namespace tarnwick::content {

using namespace data;
using formula::CustomFormula;

namespace {

// Tells what is wrong with one record, at the line of a field if it has that field.
class Judge {
public:
    // Keeps references alone, so a Judge must not outlive the entry and the mistakes; here it
    // lives for the check of one record.
    Judge(const Entry& entry, Mistakes& mistakes) : entry_(entry), mistakes_(mistakes) {}

    // Returns after adding a mistake, so the rules that follow still run and one record can report
    // several.
    void Refuse(bool wrong, const std::string& field, const std::string& why) const {
        if (!wrong) return;
        // A field that the source leaves out has no block here, though the record holds its usual
        // value. The message then points to the first line of the record, and so it does for rules
        // that pass an empty field name.
        const auto found = entry_.fields.find(field);
        mistakes_.Add(found == entry_.fields.end() ? entry_.block.place : found->second.place,
                      entry_.name + ": " + why);
    }

    // For numbers with which a rule would never end, fill the memory or look for what doesn't exist.
    void Within(int64_t value, const std::string& field, int64_t least, int64_t most) const {
        // Both ends are allowed: with 1 to 99, 0 and 100 are refused. The parameters are wider
        // than the 32-bit fields, so no value is cut before it is compared.
        Refuse(value < least || value > most, field,
               field + " must be from " + std::to_string(least) + " to " + std::to_string(most) + ", not " +
                   std::to_string(value));
    }

    // The game works out the arguments of some calls without running the script, and before there is a game.
    void ReadsAhead(const Script& script, const std::string& field,
                    std::initializer_list<int32_t> properties) const {
        // The result is dropped; what counts is whether working out the arguments throws. Unlike
        // Refuse, a failure here leaves the whole Check, and the Try in CheckTable takes it up.
        // The rules below it may therefore read the same calls without a catch of their own.
        try {
            for (const int32_t property : properties)
                script->GetProperties(property);
        } catch (const Exception&) {
            const Block& block = entry_.fields.at(field);
            block.place.Fail(entry_.name + ": the game reads its " + field +
                             " ahead, so the calls that name records can take only plain numbers");
        }
    }

private:
    const Entry& entry_;
    Mistakes& mistakes_;
};

// Smaller numbers in the list are not designs in this sense, so a facility may hold them and still
// count as having none.
bool HasDesigns(const ChipModel& model) {
    return std::ranges::any_of(model.designs_,
                               [](int32_t design) { return design >= ChipModel::kFirstDesign; });
}

void Check(const ChipModel& model, const Judge& judge) {
    judge.Within(model.frame_, "frame", 0, 999);
    judge.Within(model.mood_, "mood", -1000, 1000);
    judge.Within(model.moodRange_, "moodRange", -1, 99);
    judge.Within(model.popularity_, "popularity", 0, 100'000);
    judge.Within(model.goodsSlotNumInit_, "goodsSlotNumInit", 0, 9);
    judge.Within(model.firstHaveNum_, "firstHaveNum", 0, 127);  // more than a save can count
    judge.Within(model.moveCostOK_, "moveCostOK", 1, 1600);
    judge.Within(model.moveCostNG_, "moveCostNG", 1, 30'000);
    // Equal values pass: a charge of 300 with a chargeMax of 300 is accepted, one of 299 is not.
    judge.Refuse(model.chargeMax_ < model.charge_, "chargeMax", "chargeMax is less than the charge");
    judge.Refuse(model.type_ == ChipModel::TYPE_BENCH && model.data_.Length() == 0, "type",
                 "a bench needs data: the percentage of rest that it gives");
    if (model.Check(ChipModel::FLAG_SHADING)) {
        // One cell by one gives 1 and passes; two by one gives 2 and is refused.
        judge.Refuse(model.sizeWidth_ * model.sizeHeight_ > 1, "flags",
                     "with shading only the ground of one cell would be drawn");
        judge.Refuse(model.Check(ChipModel::FLAG_INDOOR), "flags",
                     "with shading it would be dark indoors at night");
    }
    // A design is written as kFirstDesign plus the id of another facility, so kFirstDesign + 12
    // means record 12. The comparison must come before Get, as a smaller number would give a
    // negative id. The rule keeps the chain to one step, and also refuses a facility that names
    // itself.
    for (const int32_t design : model.designs_) {
        judge.Refuse(
            design >= ChipModel::kFirstDesign && HasDesigns(ChipModel::Get(design - ChipModel::kFirstDesign)),
            "designs", "a design can have no designs of its own");
    }
}

void Check(const VehicleData& vehicle, const Judge& judge) {
    judge.Within(vehicle.animation_, "animation", 1, 99);
}

void Check(const AirlineData& airline, const Judge& judge) {
    judge.Within(airline.seatNum_, "seatNum", 2, 999);
}

void Check(const TourData& tour, const Judge& judge) {
    judge.Refuse(tour.level_ < 0, "level", "level can't be less than 0");
}

void Check(const Character& chara, const Judge& judge) {
    // A first body or a talk face is enough, and -1 stands for none. Later bodies are not looked
    // at, so a record that leaves the first one out needs the face.
    judge.Refuse(chara.bodies_[0] == -1 && chara.talk_ == -1, "",
                 "nothing to draw; give it bodies or a face to talk with");
    // What follows concerns customers; other characters are done here.
    if (!chara.CheckNormalCustomer()) return;
    judge.Refuse(chara.type_ != Character::TYPE_CUSTOMER, "type",
                 "with the flag customer, the type must be customer");
    judge.Refuse(chara.customerZone_ == -1, "", "a customer needs a customerZone");
    judge.Refuse(chara.satisfactionMax_ == -1, "", "without a satisfactionMax a customer never wins fans");
    // With the ending in the name, the game would show it twice: たびさん would become たびさんさん.
    judge.Refuse(chara.name_.EndsWith(u"さん"), "name", "the game calls every customer さん by itself");
}

void Check(const CityData& city, const Judge& judge) {
    judge.Refuse(city.id_ == CityData::ID_VELTO && city.charas_.Length() == 0, "charas",
                 "the first of this city's charas is found with it, so it needs one");
    // Two pass, a third is refused.
    judge.Refuse(city.goalItems_.Length() > 2, "goalItems", "only two goalItems can be handed over");
}

// In the calls that take records of several tables, the second is the facilities.
constexpr int32_t kFirstFacility = kIdsPerTable, kBehindFacilities = 2 * kIdsPerTable;

// True if at least one [talk] leads to a known talk whose speaker has an id above ID_TAVISA. A
// script without such a call gives null properties, which count as no speaker.
bool HasOwnSpeaker(const Script& script) {
    const Ints2 talks = script->GetProperties(CustomFormula::TALK);
    return !talks.IsNull() && std::ranges::any_of(talks, [](const Ints& call) {
        const TalkData* talk = TalkData::Find(call[1]);
        return talk && talk->chara_ > Character::ID_TAVISA;
    });
}

// The game looks into these scripts before it runs them.
void Check(const EventData& event, const Judge& judge) {
    const Script& script = event.execsScript_;
    const std::string field = "execsScript";
    if (event.id_ == EventData::ID_QUEST_APPEAR) {
        // Must come before HasOwnSpeaker, which reads the same arguments and would let the
        // exception out without a place in the source. The branches below keep this order too.
        judge.ReadsAhead(script, field, {CustomFormula::TALK});
        judge.Refuse(!HasOwnSpeaker(script), field, "the game sends whoever begins its talk; name a visitor");
    } else if (event.id_ == EventData::ID_FIRST_EXIT) {
        judge.ReadsAhead(script, field, {CustomFormula::GIFT});
        const int32_t gift = ArgumentOf(script, CustomFormula::GIFT);
        // Ids of the second table run from kIdsPerTable to just below twice that: if it were 1000,
        // 1000 to 1999 would pass. The -1 for a script without [gift] lies below the range, so it
        // is refused as well.
        judge.Refuse(gift < kFirstFacility || gift >= kBehindFacilities, field,
                     "its first [gift] must name a facility, which is the <0> of its talk");
    } else if (event.id_ == EventData::ID_APPEAR_NAP_ROOM) {
        judge.ReadsAhead(script, field, {CustomFormula::QUEST});
        judge.Refuse(ArgumentOf(script, CustomFormula::QUEST) == -1, field,
                     "it must name with [quest] the request that the sleeper makes");
    }
}

void Check(const CityEvent& event, const Judge& judge) {
    judge.ReadsAhead(event.script_, "script", {CustomFormula::TALK});
}

void Check(const ItemData& item, const Judge& judge) {
    // Covers the calls that ArgumentOf reads further down, so it has to stay in front of them.
    judge.ReadsAhead(item.execsScript_, "execsScript",
                     {CustomFormula::BUILD, CustomFormula::ITEM, CustomFormula::GIFT, CustomFormula::GOODS,
                      CustomFormula::AIRPLANE, CustomFormula::LANDEXPAND});
    const bool material = item.category_ == CategoryData::ID_ITEM;
    // An effect belongs to an item by having the same id. Materials and seeds must have one; other
    // items may go without.
    judge.Refuse((material || item.Check(ItemData::FLAG_SEED)) && !ItemEffectData::Find(item.id_), "",
                 "without an effect of its name it would add a mood of 100");
    judge.Refuse(item.Check(ItemData::FLAG_INFINITY) && item.saleInfinity_, "saleInfinity",
                 "its effect never fades, so its supply must end");
    // Materials, boxes and the items with ids up to ID_POINT. They may exist with a firstStock of
    // 0.
    const bool announced =
        material || item.category_ == CategoryData::ID_BOX || item.id_ <= ItemData::ID_POINT;
    judge.Refuse(item.firstStock_ > 0 && announced, "firstStock",
                 "this can't be handed out before the airport exists; let the first event give it");
    judge.Refuse(
        item.category_ == CategoryData::ID_BUILD && ArgumentOf(item.execsScript_, CustomFormula::BUILD) == -1,
        "execsScript", "its execsScript must name a facility with [build]");
    // Less than 1 covers both a call that gives no land and the -1 for no call.
    judge.Refuse(
        item.id_ == ItemData::ID_LAND_EXPAND && ArgumentOf(item.execsScript_, CustomFormula::LANDEXPAND) < 1,
        "execsScript", "it must tell with [landexpand] how many strips of land it gives");
}

// TargetId gives -1 if the condition names no target of the kind asked for; the argument chooses
// the kind.
void CheckTarget(const QuestData& quest, const Judge& judge) {
    using enum QuestData::Types;
    judge.Refuse(quest.type_ == Build && quest.TargetId(0) == -1, "conditionTarget",
                 "its conditionTarget must be a facility");
    judge.Refuse(quest.type_ == Invite && quest.TargetId(QuestData::kCharacterTarget) == -1,
                 "conditionTarget", "its conditionTarget must be a character");
    judge.Refuse(quest.type_ == Tour && quest.TargetId(QuestData::kTourTarget) == -1, "conditionTarget",
                 "its conditionTarget must be a tour");
    judge.Refuse((quest.type_ == Build || quest.type_ == Quality) && quest.conditionValue_ < 1,
                 "conditionValue", "it needs a conditionValue to reach");
}

void Check(const QuestData& quest, const Judge& judge) {
    using enum QuestData::Types;
    CheckTarget(quest, judge);
    judge.ReadsAhead(quest.completeScript_, "completeScript",
                     {CustomFormula::BUILD, CustomFormula::SALE, CustomFormula::AIRLINE});
    judge.ReadsAhead(quest.inviteSucceed_, "inviteSucceed", {CustomFormula::BUILD, CustomFormula::CITY});
    const bool hasGuests = quest.type_ == Invite || quest.type_ == Tour;
    // An inviteSucceed counts for Invite and Tour alone. So a Quality request needs its rewardItem
    // even if it has such a script.
    const bool scripted = hasGuests && HasLines(quest.inviteSucceed_);
    judge.Refuse(!hasGuests && quest.firstClient_ == -1, "", "it needs a firstClient to speak for it");
    judge.Refuse((hasGuests || quest.type_ == Quality) && !scripted && quest.rewardItem_ == -1, "",
                 "it ends in the prize window, so it needs a rewardItem");
    // Such a script is the whole reward: a rewardItem or a completeScript beside it is refused
    // rather than passed over in silence.
    judge.Refuse(
        scripted && (quest.rewardItem_ != -1 || HasLines(quest.completeScript_)), "inviteSucceed",
        "inviteSucceed takes the place of the rewardItem and the completeScript; let it give everything");
    // Find refuses both a script that opens no city and an id that no city has.
    judge.Refuse(quest.Check(QuestData::FLAG_MAYOR) && !CityData::Find(quest.CityId()), "inviteSucceed",
                 "a mayor's inviteSucceed must open a city with [city]");
    // There is no lower bound, since a script without [sale] is fine and its -1 passes.
    judge.Refuse(ArgumentOf(quest.completeScript_, CustomFormula::SALE) >= kBehindFacilities,
                 "completeScript",
                 "every load repeats its first [sale] and would take an aircraft for a facility");
    const auto isInvest = [](const QuestData& other) { return other.type_ == Invest; };
    // With three investments the cost is divided by 2; with a single one it would be divided by 0.
    // An investment that states its own cost may stand alone. The count takes in the whole table,
    // so all requests must be loaded by now.
    judge.Refuse(isInvest(quest) && quest.cost_ == -1 && QuestData::data().Where(isInvest).size() == 1, "",
                 "the cost of an investment is divided by the number of the others, and there are none");
}

void Check(const RankupData& rankup, const Judge& judge) {
    judge.ReadsAhead(rankup.script_, "script", {CustomFormula::TALK});
    for (const Ints& term : rankup.terms_) {
        // The first number tells the kind of term, and the kind sets the length: a facility term
        // has three numbers with it, the others two.
        const bool ofFacilities = term[0] == RankupData::TERMID_FACILITY;
        judge.Refuse(
            term.Length() != (ofFacilities ? 3 : 2), "terms",
            ofFacilities ? "write: facility QUALITY COUNT" : "only the term facility has two numbers");
    }
}

// The record class finds its own table by its name. Each record has its own Try, so one that
// ReadsAhead gives up on doesn't keep the next from being checked.
template <class T>
void CheckTable(const Catalogue& catalogue, Mistakes& mistakes) {
    for (const auto& record : catalogue.Records(*FindTable(T::Class().Name().ToUtf8())))
        mistakes.Try([&] { Check(T::Get(record.first), Judge(*record.second, mistakes)); });
}

void CheckBodies(const Catalogue& catalogue, const std::vector<Resource>& resources, Mistakes& mistakes) {
    const auto exists = [&](int32_t body) {
        // Images of bodies are numbered from kFirstBody, so body 5 needs an image with the id
        // kFirstBody + 5 in the archive "body".
        return std::ranges::any_of(resources, [&](const Resource& resource) {
            return resource.archive == "body" && resource.kind == "image" && resource.id == kFirstBody + body;
        });
    };
    for (const auto& [id, entry] : catalogue.Records(*FindTable("Character")))
        for (const int32_t body : Character::Get(id).bodies_)
            Judge(*entry, mistakes)
                .Refuse(body != -1 && !exists(body), "bodies", "there is no body " + std::to_string(body));
}

}  // namespace

// Adds to the mistakes without raising them; that is left to the caller, which must do so before
// it relies on the records.
void CheckRules(const Catalogue& catalogue, const std::vector<Resource>& resources, Mistakes& mistakes) {
    CheckBodies(catalogue, resources, mistakes);
    // A new Check overload does nothing until its record class is listed here.
    for (const auto check :
         {CheckTable<ChipModel>, CheckTable<Character>, CheckTable<CityData>, CheckTable<CityEvent>,
          CheckTable<EventData>, CheckTable<ItemData>, CheckTable<QuestData>, CheckTable<RankupData>,
          CheckTable<VehicleData>, CheckTable<AirlineData>, CheckTable<TourData>})
        check(catalogue, mistakes);
}

}  // namespace tarnwick::content
