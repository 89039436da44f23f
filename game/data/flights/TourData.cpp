/*
 * Keeps what a tour likes and how content its members are. OnNewGame turns the sparse pairs of the
 * content into full tables by id, so that both affinity getters are plain lookups. satisfaction_
 * and satisfactionMax_ have one entry for each row of members_, in the same order. Please raises
 * the first towards the second, and the save carries both, along with the airplane and the city.
 */
#include "game/data/flights/TourData.h"

#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/util/VfUtil.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Fields.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using velto::teskel::util::StreamUtil;

namespace {

// Makes a table by id from pairs of an id and a value.
Ints Spread(const Ints2& pairs, int32_t length, int32_t usual) {
    // Ids in the pairs must be below the length, and of two pairs with the same id the later one
    // counts. With length 4, usual 100 and the pair (2, 150) the table is 100, 100, 150, 100.
    const Ints table(length);
    std::ranges::fill(table, usual);
    for (const Ints& pair : pairs)
        table[pair[0]] = pair[1];
    return table;
}

// The content may have another number of members than when the game was saved.
Ints ReadForMembers(java::io::InputStream& stream, int32_t count, int32_t members) {
    const Ints values(members);
    for (int32_t i = 0; i < count; i++) {
        // Surplus values are read as well and then dropped, because the next field begins only
        // after them. If five were saved and there are three members now, the last two go.
        const int32_t value = StreamUtil::ReadInt(stream);
        if (i < members) values[i] = value;
    }
    return values;
}

}  // namespace

void TourData::OnLoadAll() {
    for (TourData& tour : data()) {
        tour.quest_ = QuestData::data().FirstWhere([&](const QuestData& quest) {
            return quest.type_ == QuestData::Types::Tour &&
                   quest.TargetId(QuestData::kTourTarget) == tour.id_;
        });
    }
}

void TourData::OnNewGame() {
    affinityTable_ = Spread(buildAffinity_, ChipModel::data().Length(), 0);
    spotAffinityTable_ = Spread(spotAffinity_, CityData::data().Length(), 100);
    satisfaction_ = Ints(members_.Length());
    satisfactionMax_ = Ints(members_.Length());
}

int32_t TourData::GetAffinity(const ChipModel& model) const {
    return affinityTable_[model.id_];
}

int32_t TourData::GetAffinityBonus(const CityData& city) const {
    return spotAffinityTable_[city.id_];
}

int32_t TourData::Search(const Character& chara) const {
    for (int32_t i = 0; i < members_.Length(); i++)
        if (members_[i][kMember] == chara.id_) return i;
    return -1;
}

String TourData::GetGroupName() const {
    return form::Macro::LT(u"<0>一行", name_);
}

void TourData::Please(int32_t points) {
    constexpr int32_t kWeight = 100;
    std::vector<int32_t> weights(satisfaction_.Length());
    for (; points > 0; points--) {
        // The weights are made anew for each point, since the point before may have filled a
        // member. With satisfaction 3 and 5 and maxima of 5, the weights are 100 and 0, and two
        // points later both are 0.
        for (int32_t i = 0; i < std::ssize(weights); i++)
            weights[i] = satisfaction_[i] < satisfactionMax_[i] ? kWeight : 0;
        const int32_t member = velto::framework::util::VfUtil::RandomChoice(weights);
        if (member == -1) return;
        satisfaction_[member]++;
    }
}

// ---- The save

void TourData::OnSerialize(OutputStream& stream) {
    // The airplane is saved as its place in the game's list and the city as its id, with -1 for
    // none. OnDeserialize must read in this same order.
    StreamUtil::WriteInt(stream, airplane_ ? game::saved::IndexIn(Game().airplanes_, airplane_) : -1);
    StreamUtil::WriteInt(stream, city_ ? city_->id_ : -1);
    StreamUtil::WriteArray(stream, satisfaction_);
    StreamUtil::WriteArray(stream, satisfactionMax_);
}

void TourData::OnDeserialize(InputStream& stream) {
    constexpr int32_t kCountsSince = 7, kMaximaSince = 8, kMembersBefore = 3;
    const int32_t version = S::SavedataVersion();
    airplane_ = nullptr;
    if (const int32_t place = StreamUtil::ReadInt(stream); place != -1) {
        // Only the place is known here. The pointer is looked up in a final step, because the list
        // of airplanes may not be filled yet.
        StreamUtil::AddFinalDeserialize([self = RefTo(this), place] {
            self->airplane_ = game::saved::EntryOf(Game().airplanes_, place);
        });
    }
    const int32_t city = StreamUtil::ReadInt(stream);
    city_ = city == -1 ? nullptr : &CityData::Get(city);
    // Saves before version 7 hold three values without a count in front. Those before version 8
    // hold no maxima, so nothing may be read for them below.
    const int32_t count = version >= kCountsSince ? StreamUtil::ReadInt(stream) : kMembersBefore;
    satisfaction_ = ReadForMembers(stream, count, members_.Length());
    const int32_t maxima = version >= kMaximaSince ? StreamUtil::ReadInt(stream) : 0;
    satisfactionMax_ = ReadForMembers(stream, maxima, members_.Length());
}

}  // namespace tarnwick::data
