/*
 * Carries out what scripts call and answers what they read. Properties.def is expanded here three
 * times, for the two enumerations and for the constructor, which registers the properties with the
 * engine, so that one entry serves all of them. CallProperty and GetProperty each get an id with
 * its values, wrap the values in a Call and choose by the id. Short work is done on the spot, and
 * the rest goes to the functions declared in Call.h. An id without a case ends in FailCall or
 * FailGet.
 */
#include "game/formula/CustomFormula.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "framework/form/FormManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/Call.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::formula {

using namespace data;
using ui::AppData;
using velto::common::cfg::Config;
using velto::common::cfg::Platforms;
using velto::framework::formula::FormulaValue;
using velto::framework::formula::FormulaValues;
using velto::framework::script::ScriptEngine;

namespace {

// What scripts can call, and what they can read. These are enumerations, so that the compiler reports a
// missing `case`.
enum class Command : int32_t {
// The word in the canBeCalled column is pasted onto CALLED_, so an entry must spell out true or
// false. With false it expands to nothing, and the constant doesn't exist in this enumeration.
#define CALLED_true(constant, id) constant = id,
#define CALLED_false(constant, id)
#define PROPERTY(constant, id, name, callArgs, getArgs, canBeCalled, ...) CALLED_##canBeCalled(constant, id)
#include "game/formula/Properties.def"
#undef PROPERTY
};
// Works like Command, but by what a property gives: Truth and Number make a constant, None makes
// nothing.
enum class Question : int32_t {
#define READ_Truth(constant, id) constant = id,
#define READ_Number(constant, id) constant = id,
#define READ_None(constant, id)
#define PROPERTY(constant, id, name, callArgs, getArgs, canBeCalled, gives) READ_##gives(constant, id)
#include "game/formula/Properties.def"
#undef PROPERTY
};

// The sign decides the direction: -500 becomes SubMoney(500). The amount is read with ToLong,
// because call[0] would cut it down to 32 bits. Without a second value it is booked under
// REPORT_ETC.
void Pay(const Call& call) {
    const int64_t amount = call.values[0].ToLong();
    const int32_t category = call.Or(1, AppData::REPORT_ETC);
    amount >= 0 ? Game().AddMoney(amount, category) : Game().SubMoney(-amount, category);
}

// On other platforms, or when ReviewState is 1, the command quietly does nothing.
void RequestReview() {
    const bool hasStore =
        Config::Platform() == Platforms::Android || Config::Platform() == Platforms::iOS || Config::IsXbox();
    if (hasStore && S::System::ReviewState() != 1) AppData::ExecEvent(EventData::ID_REVIEW_REQUEST);
}

// In seconds, with year and month counted from 1, as scripts write their dates.
int32_t Now() {
    const auto now = ui::HotelTime::Calender();
    // Day 2 at 01:30 gives (2 * 1440 + 90) * 60 = 178200.
    return (now.DayNumber() * 24 * 60 + now.MinuteOfDay()) * 60;
}

// Gives 0 if there is no facility of this model.
int32_t BestQuality(int32_t modelId) {
    int32_t best = 0;
    for (const auto& facility : FacilitiesOf(modelId))
        best = std::max(best, facility->GetTotalQuality());
    return best;
}

// Facilities still under construction don't count here, whereas BestQuality makes no such check.
int64_t Finished(int32_t modelId) {
    return std::ranges::count_if(FacilitiesOf(modelId),
                                 [](const auto& facility) { return !facility->IsConstructing(); });
}

// Mayors are passed over. Each other resident must have been found and have at least `fans` in
// repeater_, so a single one not yet found makes the answer false. A city without residents gives
// true.
bool AllAreFans(const CityData& city, int32_t fans) {
    return std::ranges::all_of(city.residents_, [=](const Character* resident) {
        return resident->Check(Character::FLAG_MAYOR) || (IsFound(*resident) && resident->repeater_ >= fans);
    });
}

}  // namespace

CustomFormula::CustomFormula() {
    // The flag is static, so creating an engine also resets it for everyone who reads it.
    popup = true;
// Registers every property, whether or not it can be called. The switches below sort out the wrong
// uses.
#define PROPERTY(constant, id, name, callArgs, getArgs, ...) AddProperty(id, name, callArgs, getArgs);
#include "game/formula/Properties.def"
#undef PROPERTY
}

// `using enum` makes the case labels mean the constants of Command, which hide the class's own
// integers of the same names. Each case must return, or it would run on to the next one or to
// FailCall.
void CustomFormula::CallProperty(int32_t id, FormulaValues values, CustomArgs* args) {
    using enum Command;
    const Call call{values, args};
    switch (static_cast<Command>(id)) {
        case MONEY:
            return Pay(call);
        case EVENT:
            // The event takes over the text and the numbers of the running script.
            return AppData::ExecEvent(call[0], call.Text(), Ints(ScriptEngine::Current::Argi()));
        case BUILD:
            return GrantFacility(call);
        case SPECIAL:
            return DoSpecial(call);
        case TALK:
            return Talk(call);
        case NEWS:
            return ShowNews(call);
        case EVTMSG:
            return ShowEventMessage(call);
        case DELAY:
            ScriptEngine::Controller::Pause(call[0]);
            return;
        case ITEM:
            return GrantItem(call);
        case RESEARCH_ITEM:
            return ItemData::Get(call[0]).Find();
        case WAIT:
            return velto::framework::form::FormManager::GetInstance().SetWait(call[0]);
        case FLAG_ON:
            return AppData::On(call[0]);
        case FLAG_OFF:
            return AppData::Off(call[0]);
        case SALE:
            return PutOnSale(call);
        case GIFT:
            return GiveGift(call);
        case TALK_MODE:
            return SetTalkMode(call);
        case CUSTOMER:
            return Screens().TellNewCustomer(call[0]);
        case GOODS:
            return Screens().TellNewGoods(GoodsData::Get(call[0]));
        case PARTS:
            return GrantParts(call);
        case AIRPLANE:
            return GrantAircraft(call);
        case LANDEXPAND:
            // Without a value, a script extends the land by 1.
            return Screens().LetExtendLand(call.Or(0, 1));
        case CITY:
            return GrantCity(call);
        case QUEST:
            return Screens().TellNewRequest(QuestData::Get(call[0]));
        case PUBLICITY:
            return Advertise(call);
        case AIRLINE:
            return GrantAirline(call);
        case LANDTICKET_SALES:
            // Adds to the count, so a script gives the difference and not the new total.
            return S::SetLandexpandSales(S::LandexpandSales() + call[0]);
        case REVIEW:
            return RequestReview();
    }
    FailCall(id);
}

// A name can mean something else here than in CallProperty: MONEY pays there and gives the balance
// here, and EVENT starts an event there and asks here whether it has already happened.
FormulaValue CustomFormula::GetProperty(int32_t id, FormulaValues values, CustomArgs* args) {
    using enum Question;
    const Call call{values, args};
    switch (static_cast<Question>(id)) {
        case NG:
            return false;
        case MONEY:
            return S::Money();
        case EVENT:
            return AppData::CheckAlreadyEvent(call[0]);
        case DATE:
            return Now();
        case BUILD:
            return IsFound(ChipModel::Get(call[0]));
        case FIND_CHARACTER:
            return IsFound(Character::Get(call[0]));
        case SPECIAL:
            return 0;
        case ITEM:
            // One value asks whether the item has been found. With a second value, whatever it is,
            // the answer is the stock. The explicit FormulaValue keeps the first answer a truth
            // value, since mixing bool and int in `?:` would turn it into a number.
            return values.Length() < 2 ? FormulaValue(IsFound(ItemData::Get(call[0])))
                                       : ItemData::Get(call[0]).GetStock();
        case BUILDPOPULARITY:
            return BestQuality(call[0]);
        case BUILDNUM:
            return Finished(call[0]);
        case POPULARITY:
            return Character::Get(call[0]).repeater_;
        case CITY_POPULARITY:
            // Takes two values: the city, and the number of repeats that each resident must reach.
            return AllAreFans(CityData::Get(call[0]), call[1]);
        case QUEST:
            return QuestData::Get(call[0]).state_ == QuestData::STATE_COMPLETED;
        case AIRPORT_POPULARITY:
            return AppData::GetPopularity();
        case POINT:
            return S::Point();
        case IMPROVE:
            return AirplaneData::Get(call[0]).GetImproveRatio();
        case AIRPLANES:
            return Game().GetAirplanesNum();
        case SHIP_COUNT:
            return S::ShipCount();
        case RANK:
            return S::Rank();
    }
    FailGet(id);
}

}  // namespace tarnwick::formula
