// A running tour in the save.
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/game/tours/Tourism.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using namespace saved;
using ui::AppData;

namespace {

constexpr int32_t kFirstWithSatisfaction = 9;  // of the save's versions
constexpr int32_t kMostSteps = 1'000'000;      // in one state; more could make the counter overflow
// Members get their satisfaction one point at a time, so a larger number would take too long.
constexpr int32_t kMostSatisfaction = 100'000;

// The optional is saved as a null array or as the pair of amount and frame. gain is only written
// while reading, and null leaves it as it was.
void DescribeGain(Fields& fields, std::optional<Tourism::Gain>& gain) {
    Array<int32_t> numbers = gain ? Array<int32_t>::Of({gain->amount, gain->frame}) : nullptr;
    fields(numbers);
    fields.Require(numbers.IsNull() || numbers.Length() == 2, u"the gain of a tour");
    if (fields.AreRead() && !numbers.IsNull()) gain = {numbers[0], numbers[1]};
}

}  // namespace

void Tourism::TourEvent::Describe(Fields& fields) {
    fields.Within(type_, TYPE_POINTS, TYPE_GOAL_EVENT);
    fields.Within(state_, STATE_UNFINDED, STATE_CLOSE);
    fields(pos_);
    // type_ has to come first, because it decides whether value_ is the id of a story or a plain
    // number.
    type_ == TYPE_EVENT ? fields.Id<data::CityEvent>(value_) : fields(value_);
    fields(frame_, show_);
    if (fields.Since(kFirstWithSatisfaction)) fields(satisfaction_);
    fields(data_);
}

void Tourism::Effect::Describe(Fields& fields) {
    fields(type_, chara_, begin_, pivot_, end_, frame_, length_, points_, pos_);
}

void Tourism::Describe(Fields& fields) {
    fields.Id<data::CityData>(city_);
    fields.List(charas_, 2 * sizeof(int32_t), [&](int32_t& member) {
        auto row = Array<int32_t>::Of({member});  // the other numbers of the row are no longer used
        fields(row);
        fields.Require(!row.IsNullOrEmpty(), u"a member of a tour");
        if (fields.AreRead()) member = DataOf<data::Character>(row[0])->id_;
    });
    fields.Within(frame_, 0, kMostSteps);
    fields(pos_);
    // The bus rolls on past the end of the course while the tour closes, so a position beyond
    // GetTotalDistance() is still valid.
    fields.Require(pos_ >= 0 && pos_ < 2 * GetTotalDistance(), u"a tour off its course");
    fields.Within(state_, STATE_START, STATE_EVENT);
    fields(points_, pointUp_);
    // The plane is saved by its place in the list. It's looked up after loading, since the list
    // may not be complete while this tour is read.
    int32_t plane = IndexIn(AppData::GetInstance().airplanes_, plane_);
    fields(plane);
    fields.WhenLoaded([this, plane] { plane_ = EntryOf(AppData::GetInstance().airplanes_, plane); });
    fields(dispose_, events_, effects_, pickItems_);
    // An index into events_, so that list must be handled before it.
    int32_t event = IndexIn(events_, event_);
    fields(event);
    if (fields.AreRead()) event_ = EntryOf(events_, event);
    // Drive follows event_ without a check in STATE_EVENT.
    fields.Require(event_ || state_ != STATE_EVENT, u"a tour that stops for nothing");
    fields.IdOrNone<data::Character>(eventBusChara_);
    // Older saves end here, and the satisfaction keeps its initial values.
    if (!fields.Since(kFirstWithSatisfaction)) return;
    fields(tourSatisfaction_, tourSatisfactionMax_);
    fields.Within(tourSatisfactionUp_, -kMostSatisfaction, kMostSatisfaction);
    DescribeGain(fields, tourSatisfactionEffect_);
}

}  // namespace tarnwick::game
