/*
 * Works out what a part is called, what it does and what it costs, from its kind's record and its
 * level. The values that all kinds share per level stand in one table, read through LevelOf, which
 * throws for a level outside it. A part itself stores just the kind's id and the level, so effects
 * and prices are computed anew at each call. Loading checks the level at once and the kind at the
 * end.
 */
#include "game/game/Parts.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "framework/util/VfUtil.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/data/items/PartsData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::game {

using data::PartsData;
using form::Wording;
using velto::framework::util::VfUtil;
using velto::teskel::util::StreamUtil;

namespace {

struct Level {
    std::u16string_view mark;
    int32_t pricePercent;
    int32_t upgradeCost, upgradeTime;  // research points and steps that the upgrade to the next level takes
};
constexpr std::array<Level, Parts::kLevels> kLevelTable{{
    {u"", 100, 10, 200},
    {u"Ⅱ", 250, 60, 600},
    {u"Ⅲ", 500, 180, 1800},
}};

// Levels count from 1 and the table from 0, so level 3 is entry 2. Deserialize calls this for the
// exception alone.
const Level& LevelOf(int32_t level) {
    if (level < 1 || level > Parts::kLevels) throw FormatException(u"a part of level " + String::Of(level));
    return kLevelTable[static_cast<size_t>(level - 1)];
}

// The price rises with the airport's age, and at some point only half as fast.
int32_t UsualPrice() {
    // Age is counted in days from this date, so the count is 0 on the date itself.
    constexpr int32_t kFirstDay = main::GameCalender(1, 4, 0).DayNumber(), kSlowsAt = 300'000;
    const int32_t days = ui::HotelTime::Calender().DayNumber() - kFirstDay;
    return data::HalvedAbove(kSlowsAt, VfUtil::GetLevelValue(50'000, 2'500, 0, days));
}

}  // namespace

const TypeInfo& Parts::Type() {
    static const TypeInfo type = TypeInfo::Class<Parts>(u"game.Parts");
    return type;
}

Parts::Parts(const PartsData& data, int32_t level) : partsId_(data.id_), level_(level) {}

PartsData* Parts::Data() const {
    return partsId_ == -1 ? nullptr : &PartsData::Get(partsId_);
}

// Unlike Data, this doesn't look for the id -1, so the methods that use it need a part that has a
// kind.
const PartsData& Parts::Kind() const {
    return PartsData::Get(partsId_);
}

String Parts::GetName() const {
    return GetName(Kind(), level_);
}

// Level 1 and levels outside the table get the bare name, so LevelOf can't throw here.
String Parts::GetName(const PartsData& data, int32_t level) {
    if (level < 2 || level > kLevels) return data.name_;
    const String mark = Wording::LT(String(LevelOf(level).mark));
    return velto::teskel::util::Language::IsWakachiStyle() ? data.name_ + u" " + mark : data.name_ + mark;
}

String Parts::GetExplain() const {
    return Wording::LT(Kind().explain_, GetArguments());
}

// The order is fixed, but a group whose first value is 0 is left out whole, so later values move
// forward. Quality 10, no charge, no inspiration and mood 5 give 10, 2 and 5. A zero in second
// place stays: quality 4 gives 4 and 0.
String Parts::GetArguments() const {
    String all = u"";
    const auto add = [&](std::initializer_list<int32_t> values) {
        if (*values.begin() == 0) return;
        for (const int32_t value : values)
            all = all.IsNullOrEmpty() ? String::Of(value) : all + u"\t" + String::Of(value);
    };
    add({GetQualityUp(), GetQualityAdd()});
    add({GetChargeUp()});
    add({GetInspirationUp(), GetInspirationAdd()});
    add({GetMoodUp()});
    return all;
}

// The end value is a percentage of the base, rounded down for positive numbers: base 5 with a
// raiseMax_ of 150 gives 7. Level 1 is step 0 of levelMax_ - 1.
int32_t Parts::AtLevel(int32_t base) const {
    const PartsData& kind = Kind();
    return velto::teskel::graph::Graph::Easing(base, base * kind.raiseMax_ / 100, kind.levelMax_ - 1,
                                               level_ - 1, 0);
}

int32_t Parts::GetQualityUp() const {
    return AtLevel(Kind().qualityUp_);
}

int32_t Parts::GetChargeUp() const {
    return AtLevel(Kind().chargeUp_);
}

int32_t Parts::GetInspirationUp() const {
    return AtLevel(Kind().inspiUp_);
}

int32_t Parts::GetMoodUp() const {
    return AtLevel(Kind().moodUp_);
}

// The sum is done in 64 bits: a usual price of 1,000,000 at ratio 500 makes 5,000,000, and times
// the 500 percent of level 3 that is 2.5 billion, too much for 32 bits before the division.
int32_t Parts::GetSpecialSalePrice() const {
    const int64_t price = int64_t{UsualPrice()} * Kind().priceRatio_ / 100;
    return static_cast<int32_t>(VfUtil::GetRoundValue(price * LevelOf(level_).pricePercent / 100));
}

int32_t Parts::GetUpgradeCost() const {
    return LevelOf(level_).upgradeCost;
}

// The kind plays no part: the time depends on the level alone.
int32_t Parts::GetUpgradeTime(const PartsData&, int32_t level) {
    return LevelOf(level).upgradeTime;
}

// Two parts are equal if kind and level match, the same two fields from which GetHashCode is made.
bool Parts::Equals(const Object& other) const {
    const auto* parts = dynamic_cast<const Parts*>(&other);
    return parts && parts->partsId_ == partsId_ && parts->level_ == level_;
}

void Parts::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteInt(stream, partsId_);
    StreamUtil::WriteInt(stream, level_);
}

void Parts::Deserialize(java::io::InputStream& stream) {
    partsId_ = StreamUtil::ReadInt(stream);
    level_ = StreamUtil::ReadInt(stream);
    // A kind or a level that doesn't exist must fail the load of a damaged save. The kind is checked at the
    // end of the load, because some parts are read before it is known which records the content has lost.
    LevelOf(level_);
    if (partsId_ == -1 || PartsData::Find(partsId_)) return;
    // The captured reference keeps the part alive until the load ends. The id is then taken from
    // the record that was found.
    StreamUtil::AddFinalDeserialize(
        [self = RefTo(this)] { self->partsId_ = PartsData::Get(self->partsId_).id_; });
}

}  // namespace tarnwick::game
