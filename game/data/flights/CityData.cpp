#include "game/data/flights/CityData.h"

#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/util/VfUtil.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"

namespace tarnwick::data {

using velto::framework::util::VfUtil;
using velto::teskel::util::StreamUtil;

void CityData::OnLoadAll() {
    for (CityData& city : data())
        city.events_ =
            CityEvent::data().Where([&](const CityEvent& event) { return event.city_ == city.id_; });
}

void CityData::OnNewGame() {
    constexpr int32_t kMonths = 12;
    state_ = STATE_UNFINDED;
    friendshipReserve_ = friendshipBefore_ = friendship_;
    friendshipCorrect_ = 100;
    lastMapPlaneTime_ = Array<int64_t>(data().Length());
    const auto [least, most] = GetTourismRange();
    tourism_ = least + VfUtil::Random(most - least + 1);
    cycle_ = VfUtil::Random(kMonths);

    residents_.clear();
    for (const int32_t chara : charas_)
        if (chara != -1) residents_.push_back(&Character::Get(chara));
    mayorQuest_ = QuestData::data().FirstWhere([this](const QuestData& quest) {
        return quest.Check(QuestData::FLAG_MAYOR) && quest.CityId() == id_;
    });
    if (Check(FLAG_INIT_FIND)) {
        ChangeState(STATE_FINDED);
        new_ = false;
    }
}

void CityData::ChangeState(int32_t state) {
    if (state_ == STATE_UNFINDED && state == STATE_FINDED) new_ = true;
    state_ = state;
    if (id_ == ID_VELTO && state == STATE_FINDED && !residents_.empty())
        residents_.front()->ChangeState(Character::STATE_FINDED);
}

std::pair<int32_t, int32_t> CityData::GetTourismRange() const {
    return {std::max(tourismBase_ * 90 / 100 - 5, 1), tourismBase_ * 110 / 100 + 5};
}

void CityData::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteArray(stream, lastMapPlaneTime_);
}

void CityData::OnDeserialize(InputStream& stream) {
    lastMapPlaneTime_ = Array<int64_t>(data().Length());
    const int32_t count = StreamUtil::ReadInt(stream);
    for (int32_t city = 0; city < count; city++) {
        const int64_t time = StreamUtil::ReadLong(stream);
        if (city < lastMapPlaneTime_.Length()) lastMapPlaneTime_[city] = time;
    }
}

}  // namespace tarnwick::data
