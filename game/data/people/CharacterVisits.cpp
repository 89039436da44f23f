// A character as a customer: how hard it is to please, what it has to spend, the fans that come of it, and
// the log.
#include <algorithm>

#include "base/Number.h"
#include "base/teskel/graph/Graph.h"
#include "framework/component/WorldComponent.h"
#include "framework/util/VfUtil.h"
#include "game/Announcements.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::data {

using velto::framework::util::VfUtil;

namespace {

// Each of the mascots has a scene of its own instead of a prize.
constexpr std::pair<int32_t, int32_t> kOwnClearEvents[] = {
    {Character::ID_CUSTOMER_DOREVEVA, EventData::ID_SATISFACTION_DOREVEVA},
    {Character::ID_CUSTOMER_QUILLO, EventData::ID_SATISFACTION_QUILLO},
    {Character::ID_CUSTOMER_POMMOKUN, EventData::ID_SATISFACTION_POMMOKUN},
    {Character::ID_CUSTOMER_VELTOKEN, EventData::ID_SATISFACTION_VELTOKEN},
};

int32_t PickNewFans(const Character& chara) {
    const int32_t drawn = chara.Check(Character::FLAG_VFAMILY) ? 8 + VfUtil::Random(5)
                          : chara.Check(Character::FLAG_MAYOR) ? 10 + VfUtil::Random(5)
                                                               : 5 + VfUtil::Random(3);
    // Each fan item bought adds two fans to the draw; a negative count is taken as 0.
    const int32_t bought = std::max(ItemData::Get(ItemData::ID_FAN_UP).buyNum_, 0);
    // Keeps repeater_ from passing REPEATER_MAX: three below it, a draw of 6 brings 3.
    return std::min(drawn + 2 * bought, Character::REPEATER_MAX - chara.repeater_);
}

void GiveClearPrize(const Character& chara, bool skip) {
    // Without a prize of its own, or once that was acquired, the character gives a single
    // ID_SEED_MOOD.
    const bool own = chara.clearPrize_ != -1 && !chara.clearPrizeAcquired_;
    const int32_t item = own ? chara.clearPrize_ : ItemData::ID_SEED_MOOD;
    const int32_t count = own ? chara.clearPrizeNum_ : 1;
    if (skip) return ItemData::Get(item).AddStock(count);
    // Set before the event, since an event that is run without a character takes its speaker from
    // here. On this path nothing is put into stock here; item and count are passed to the event.
    S::SetTalkChara(chara.id_);
    ui::AppData::ExecEvent(EventData::ID_CLEAR_PRIZE, nullptr, Ints::Of({item, count}));
}

// Null for no visitor and for one who wasn't invited. Callers use the result both as the request
// and as the answer to whether there is an invitation.
const QuestData* InvitationOf(const game::Human* h) {
    return h && h->IsInvited() ? &QuestData::Get(h->inviteQuestId_) : nullptr;
}

// The more fans the airport has among either star's kind, the harder both are to please.
float StarGuestDifficulty() {
    const int32_t fans =
        Character::Get(Character::ID_ZENTRIK).repeater_ + Character::Get(Character::ID_GORREL).repeater_;
    // With 101 fans together the figure is 100 * 0.1 * 0.3 = 3, before the two knees, of which the
    // lower is applied first.
    return HalvedAbove(10.0f, HalvedAbove(5.0f, static_cast<float>(fans - 1) * 0.1f * 0.3f));
}

bool IsVisiting(const Character& chara) {
    using game::Human;
    return std::ranges::any_of(Game().world_->GetObjects<Human>(), [&](const Ref<Human>& agent) {
        // Somebody of this kind who is merely passing by doesn't count as a visit.
        return agent->type_ == Human::TYPE_CUSTOMER && agent->charaId_ == chara.id_ &&
               agent->customerType_ != Human::CustomerTypes::Passer;
    });
}

}  // namespace

void Character::Meet() {
    // Keeps a second meeting from announcing the customer again.
    if (IsFound(*this)) return;
    ChangeState(STATE_FINDED);
    Screens().TellNewCustomer(id_);
}

// Who lives nearby drops in at once, by day.
void Character::Discover() {
    constexpr int32_t kFirstHour = 9, kLastHour = 20;
    ShowPopularityOf([this] { ChangeState(STATE_FINDED); });
    const int32_t hour = ui::HotelTime::Calender().Hour();
    // Both hours are included. The last check avoids sending a second guest of a kind that is
    // already here.
    if (city_ == -1 && hour >= kFirstHour && hour <= kLastHour && !IsVisiting(*this))
        Game().AppearGuest(this);
}

// ---- Fans

int64_t Character::CountFans() {
    int64_t fans = 0;
    // Special guests and groups are left out, as are kinds not yet found.
    for (const Character& chara : data())
        if (chara.CheckNormalCustomer() && IsFound(chara)) fans += chara.repeater_;
    return fans;
}

int32_t Character::GetSatisfactionMax() const {
    constexpr int32_t kSlowStart = -30;
    if (repeater_ >= REPEATER_MAX) return -1;
    // The position is repeater_ - 1, so the first step, with one fan, needs satisfactionMax_ and
    // the far end of the curve is ten times that. The check above must come first: -1 is what
    // makes AddSatisfaction stop.
    return velto::teskel::graph::Graph::Easing(satisfactionMax_, satisfactionMax_ * 10, REPEATER_MAX - 1,
                                               repeater_ - 1, kSlowStart);
}

void Character::AddSatisfaction(int32_t value) {
    const int32_t needed = GetSatisfactionMax();
    if (needed == -1) return;
    satisfaction_ += value;
    if (satisfaction_ < needed) return;
    if (IsStarGuest()) {
        satisfaction_ = needed;  // only an invitation wins their fans
        return;
    }
    // What is left over counts towards the next step: 130 with 100 needed leaves 30. One call wins
    // fans once at most, even if the rest would be enough for the next step.
    satisfaction_ -= needed;
    repeater_ += PickNewFans(*this);
    // Comes after the change to repeater_, so that the new fans are included.
    Game().UpdatePopularity();
}

bool Character::CheckSatisfactEventExecuted(int32_t milestone) const {
    // No table means that no milestone has been reached yet.
    return eventCheckTable_ && std::ranges::count(*eventCheckTable_, milestone) > 0;
}

void Character::AddSatisfactEvent(int32_t milestone) {
    if (!eventCheckTable_) eventCheckTable_.emplace();
    // A milestone is stored once, however often it is reported.
    if (!CheckSatisfactEventExecuted(milestone)) eventCheckTable_->push_back(milestone);
}

void Character::DoClearPrizeEvent(bool skip) {
    if (clearPrizeEvent_) return;
    const auto own = std::ranges::find(kOwnClearEvents, id_, [](const auto& row) { return row.first; });
    if (own != std::end(kOwnClearEvents)) {
        ui::AppData::ExecEvent(own->second);
    } else {
        GiveClearPrize(*this, skip);
    }
    // Set last, because GiveClearPrize reads clearPrizeAcquired_ and would otherwise replace the
    // character's own prize with the substitute.
    clearPrizeAcquired_ = clearPrizeEvent_ = true;
}

// ---- As a visitor

float Character::GetDifficulty(const game::Human* h) const {
    if (IsStarGuest()) return StarGuestDifficulty();
    const QuestData* quest = InvitationOf(h);
    const float difficulty = GetDifficulty(quest);
    if (!quest || quest->type_ != QuestData::Types::Tour) return difficulty;
    // A tour may make its members easier or harder by a percentage: a difficulty of 5 with 120
    // becomes 6. Somebody who isn't in the member list keeps the plain value.
    const Ints member = RowOf(quest->Tour().members_, id_);
    return member.IsNull() ? difficulty
                           : difficulty * static_cast<float>(member[TourData::kDifficulty]) / 100;
}

// The difficulty grows with each ordinary customer that is found. With the 64th it is 10.
float Character::GetDifficulty(const QuestData* quest) const {
    // A fixed difficulty wins over the request, and the request over the find number. With findNo_
    // at 32 an ordinary customer has 5, a resident 4.
    if (difficulty_ != -1) return static_cast<float>(difficulty_);
    if (quest) return quest->GetDifficulty();
    const float difficulty = static_cast<float>(findNo_) * 10 / 64;
    return Check(FLAG_RESIDENT) ? difficulty * 0.8f : difficulty;
}

float Character::GetClaimLevel(const game::Human* h) const {
    const float difficulty = GetDifficulty(h);
    const auto ratio = static_cast<float>(claimRatio_);
    // The fans count only without an invitation. For difficulty 5, a ratio of 100 and 20 fans, an
    // invited visitor has 10.1 and another one 5.1 + 1 = 6.1.
    if (InvitationOf(h)) return (2 * difficulty + 0.1f) * ratio / 100;
    return (difficulty + 0.1f) * ratio / 100 + static_cast<float>(repeater_) / 20;
}

int32_t Character::GetClaimStars(const game::Human* h) const {
    // The 0.01 lifts a level that float arithmetic left just below a whole number. The 1 gives
    // even the lowest level a star.
    return ToInt(GetClaimLevel(h) + 0.01f) + 1;
}

const String& Character::GetClaimText(const game::Human* h) const {
    const int32_t hardest = std::ssize(CLAIM_TEXT) - 1;
    // Two stars share a text: 7 / 2 = 3 is the middle one, and from 12 stars on it stays with the
    // last.
    return CLAIM_TEXT[static_cast<size_t>(std::clamp(GetClaimStars(h) / 2, 0, hardest))];
}

int32_t Character::GetBaseWallet(const game::Human* h) const {
    const float difficulty = GetDifficulty(h);
    // At difficulty 3 this is 44,000, or 56,000 with an invitation, before walletRatio_ is applied
    // as a percentage.
    const int32_t usual =
        ToInt(InvitationOf(h) ? difficulty * 12'000 + 20'000 : difficulty * 10'000 + 14'000);
    int32_t wallet = walletRatio_ * usual / 100;
    // The knees run from low to high, each working on the result of the one before, so a large
    // wallet is flattened several times.
    for (const int32_t knee : {16'000, 20'000, 24'000, 28'000})
        wallet = HalvedAbove(knee, wallet);
    // Multiplied after the knees, which therefore don't flatten the extra money of these two. The
    // result is then cut to whole hundreds.
    if (id_ == ID_GORREL) wallet *= 2;
    if (id_ == ID_ZENTRIK) wallet *= 5;
    return wallet / 100 * 100;
}

int32_t Character::GetMoney(const game::Human* h) const {
    // The character's own adjustment is left out for invited visitors.
    return GetBaseWallet(h) + (InvitationOf(h) ? 0 : moneyRevise_);
}

// ---- The log of its visits, in the save

namespace {

// Serves both writing and reading, so the order of the calls is the layout of the save. The sizes
// given to the lists must match what their lambdas handle: three int32_t for a day, one short for
// a milestone, which therefore has to fit into 16 bits.
void VisitLogs(game::saved::Fields& fields, Character& chara) {
    const auto part = fields.Part(1);
    fields.ListOrNone(chara.customerLog_, 3 * sizeof(int32_t),
                      [&](Character::DayLog& day) { fields(day.month_, day.stay_, day.satisfaction_); });
    fields.Agent(chara.dispSatisfaction_);
    // Must come before the return below. A save without this part would otherwise leave the table
    // of the game played before.
    if (fields.AreRead()) chara.eventCheckTable_.reset();
    if (!fields.PartSince(1)) return;
    fields.ListOrNone(chara.eventCheckTable_, sizeof(int16_t),
                      [&](int32_t& milestone) { fields.Short(milestone); });
}

}  // namespace

void Character::OnSerialize(OutputStream& stream) {
    game::saved::Fields fields(stream);
    VisitLogs(fields, *this);
}

void Character::OnDeserialize(InputStream& stream) {
    game::saved::Fields fields(stream, RefTo(this));
    VisitLogs(fields, *this);
}

}  // namespace tarnwick::data
