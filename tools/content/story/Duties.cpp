// The game begins many things and leaves it to a script to end them, or to pay what it has promised.
#include <algorithm>

#include "framework/script/ScriptData.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "tools/content/story/Review.h"

namespace tarnwick::content {

using namespace data;
using E = EventData;
using F = formula::CustomFormula;

namespace {

// A rule on one or more events: the execsScript_ of each must call property. An event may stand
// under several duties and must then meet them all. ID_NEWPLANE_DELIVER, for one, needs [special]
// 7 as well as a [sale].
struct Duty {
    std::vector<int32_t> events;
    int32_t property;
    const char* call;  // as one writes it
    // Ends the complaint that ReviewEvents begins, as in "without [special] 7 the shop stays
    // closed for ever", so it has to read on from there.
    const char* otherwise;
    // The first argument that the call must have. At -1 any call of the property will do. 0 can't
    // be the mark for that, since 0 is itself an action, the one of ID_FIRST_AIRPLANE.
    int32_t special = -1;
};

// The entries written in plain braces leave out the last field, and so ask only that the property
// is called, with whatever number.
std::vector<Duty> ListDuties() {
    const auto action = [](std::vector<int32_t> events, int32_t number, const char* otherwise) {
        return Duty{events, F::SPECIAL, "[special]", otherwise, number};
    };
    return {
        action({E::ID_FIRST_AIRPLANE}, 0, "the first flight is never asked in"),
        action({E::ID_ACHIVE_QUEST}, 5, "the request is completed again and again, unpaid"),
        action({E::ID_PLANE_DELIVER, E::ID_NEWPLANE_DELIVER}, 7, "the shop stays closed for ever"),
        action({E::ID_PLANE_IMPROVE}, 13, "a finished model gives the fleet nothing"),
        action({E::ID_RESEARCH_PLANE_FIN, E::ID_RESEARCH_PLANE_FIN_COLOR}, 16, "the aircraft never comes"),
        action({E::ID_SPECIALSHOP_APPEAR, E::ID_SPECIALSHOP_FLYER}, 18, "the pedlar has nothing new"),
        action({E::ID_FAIR_RESULT}, 20, "the fair never ends"),
        action({E::ID_ZENTRIK_APPEAR, E::ID_GORREL_APPEAR, E::ID_AIRSHIP_APPEAR}, 31, "nobody is asked"),
        action({E::ID_SPECIALSHOP_ENTER}, 32, "the pedlar never comes again"),
        action({E::ID_SPOT_UPGRADE, E::ID_SPOT_TRACTOR, E::ID_SPOT_BUS}, 33, "no further grade is told"),
        action({E::ID_RANKING_PUBLISH}, 40, "there is no inspection"),
        action({E::ID_SATISFACTION_DOREVEVA}, 41, "her balloon is lost"),
        {{E::ID_SECRET_MONEY1, E::ID_RANKING_PRIZE, E::ID_ARREST}, F::MONEY, "[money]", "nothing is paid"},
        {{E::ID_NEWPLANE_DELIVER}, F::SALE, "[sale]", "no second aircraft of a model can be bought"},
        {{E::ID_TOUR_NEW_CUSTOMER}, F::CUSTOMER, "[customer]", "who was met is lost"},
        {{E::ID_TOUR_NEW_QUEST, E::ID_TOUR_NEW_AIRLINE, E::ID_CALL_MAYOR, E::ID_REQUEST_INTERNATIONAL},
         F::QUEST,
         "[quest]",
         "the request is lost"},
        {{E::ID_TOUR_GOAL1, E::ID_TOUR_GOAL2, E::ID_ZENTRIK_BONUS, E::ID_GORREL_BONUS, E::ID_CLEAR_PRIZE,
          E::ID_GETSTART1_GIFT, E::ID_GETSTART2_GIFT, E::ID_GETSTART3_GIFT, E::ID_GETSTART4_GIFT,
          E::ID_GETSTART5_GIFT, E::ID_SATISFACTION_VELTOKEN, E::ID_SATISFACTION_POMMOKUN,
          E::ID_SATISFACTION_QUILLO},
         F::GIFT,
         "[gift]",
         "the prize is lost"},
    };
}

// Looks in all branches of the script, so a call under an IF counts, whether or not the game would
// ever come to it. A call without arguments is listed as 0: a bare [special] passes for [special]
// 0, but not for [special] 7.
bool Calls(const Script& script, int32_t property, int32_t first = -1) {
    const std::vector<int32_t> calls = FirstArguments(script, property);
    return first == -1 ? !calls.empty() : std::ranges::count(calls, first) > 0;
}

void ReviewEvents(Review& review) {
    // The names are bound by position, so they must stay in the order of the fields of Duty.
    for (const auto& [events, property, call, otherwise, special] : ListDuties()) {
        // Gives "[special] 7" for a duty with a number and plain "[money]" for one without.
        const std::string written = call + (special == -1 ? "" : " " + std::to_string(special));
        for (const int32_t id : events)
            review.Refuse(E::Get(id), !Calls(E::Get(id).execsScript_, property, special),
                          "without " + written + " " + otherwise);
    }
    // Here the test is turned round: these events are refused because they make the call, not
    // because they lack it.
    for (const int32_t id : {E::ID_GET_POINT, E::ID_GET_LANDTICKET, E::ID_LANDINGSLOT_FULL, E::ID_PHONE_GET})
        review.Refuse(E::Get(id), Calls(E::Get(id).execsScript_, F::DELAY),
                      "the game may cut it short, and what follows its [delay] is lost");
    // These two are records of another table, which ListDuties can't name, as its ids are looked
    // up in EventData.
    for (const int32_t id : {GameEventData::ID_ELECTRIC_TROUBLE, GameEventData::ID_TOILE_TROUBLE}) {
        const GameEventData& trouble = GameEventData::Get(id);
        review.Refuse(trouble, !Calls(trouble.execsScript_, F::MONEY), "without [money] the repair is free");
    }
}

// An aircraft that is delivered without a hangar waits at a stand, and keeps the shop closed.
void ReviewDeliveries(Review& review) {
    // Both scripts of an event are read: what it gives, and the facilities that its terms count.
    // An event without terms asks for nothing, so with an [airplane] it is refused.
    for (const E& event : E::data()) {
        const auto asked = FirstArguments(event.termsScript_, F::BUILDNUM);
        review.Refuse(
            event, Calls(event.execsScript_, F::AIRPLANE) && !std::ranges::count(asked, ChipModel::ID_HANGAR),
            "its [airplane] needs terms that ask for a hangar");
    }
    // A research subject is judged by the form of its script instead. One line that is no formula,
    // such as an IF, is enough to refuse a subject with an [airplane], even if the call itself
    // stands outside the branch.
    for (const ItemData* subject : ItemData::researchItems_) {
        const bool isPlain = std::ranges::all_of(subject->execsScript_->Lines(), [](const auto& line) {
            return line.type_ == velto::framework::script::ScriptType::Formula;
        });
        review.Refuse(*subject, !isPlain && Calls(subject->execsScript_, F::AIRPLANE),
                      "the shop waits for the aircraft even when an IF withholds it");
    }
}

void ReviewRequests(Review& review) {
    const QuestData& publicity = QuestData::Get(QuestData::ID_PUBLICITY);
    // Unlike the duties above, the call alone is not enough: a number of 0 or less is refused too.
    review.Refuse(publicity, ArgumentOf(publicity.completeScript_, F::PUBLICITY) < 1,
                  "without [publicity] and a number it is never offered again");
    // Either of the two is enough for the complaint, which is the same for both.
    const QuestData& fair = QuestData::Get(QuestData::ID_FAIR);
    review.Refuse(fair, HasLines(fair.termsScript_) || fair.Check(QuestData::FLAG_INIT_FIND),
                  "the fair gauge brings it; it can have no terms, nor the flag init_find");
}

}  // namespace

void ReviewDuties(Review& review) {
    ReviewEvents(review);
    ReviewDeliveries(review);
    ReviewRequests(review);
}

}  // namespace tarnwick::content
