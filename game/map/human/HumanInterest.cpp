/*
 * Builds a list of interests from a character's table and keeps its values, its order and its
 * saved form in step. BaseValue looks up the table again, so Reset and NextDay can go back to the
 * morning's figures without storing them. Both do nothing while charaId_ is -1, and both end with
 * a forced sort. SetItem and SetAt only clear sorted_, which leaves the sorting to the next call
 * of Sort.
 */
#include "game/map/human/HumanInterest.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"

namespace tarnwick::map::human {

using namespace game::saved;

namespace {
constexpr int32_t kEventValue = 100;  // with which every event begins the day
}

data::ChipModel* InterestElement::Model() const {
    return data::ChipModel::Find(id_);
}

void InterestElement::Describe(Fields& fields) {
    fields(id_, value_, remove_, useCount_);
}

HumanInterest::HumanInterest(const game::Human& agent) {
    if (const data::Character* chara = agent.GetCharacter()) {
        charaId_ = chara->id_;
        if (!chara->interests_.IsNull())
            for (const data::Ints& row : chara->interests_)
                values_.emplace_back(row[0], row[1], row[1] < 1);
    }
    Sort();
}

// An ignored element hands over 0 as its value, so clearing the remove mark on the copy doesn't
// bring the former value back.
HumanInterest HumanInterest::Copy() const {
    HumanInterest copy = *this;
    for (InterestElement& element : copy)
        element = {element.Id(), element.Value(), element.Remove()};
    return copy;
}

void HumanInterest::Sort() {
    if (!sorted_) SortAgain();
}

// The sort is stable, so equal values keep their present order. Ignored elements take part with 0,
// whatever value they hold inside.
void HumanInterest::SortAgain() {
    std::ranges::stable_sort(values_, std::greater(), &InterestElement::Value);
    sorted_ = true;
}

std::optional<int32_t> HumanInterest::BaseValue(int32_t modelId) const {
    const data::Ints row = data::RowOf(data::Character::Get(charaId_).interests_, modelId);
    return row.IsNull() ? std::nullopt : std::optional(row[1]);
}

// A model without a row in the character's table loses its uses but keeps its value.
void HumanInterest::Renew(InterestElement& element) const {
    element.SetUseCount(0);
    if (const auto base = element.Id() < 0 ? kEventValue : BaseValue(element.Id())) element.SetValue(*base);
}

void HumanInterest::Reset() {
    if (charaId_ == -1) return;
    for (InterestElement& element : values_)
        Renew(element);
    SortAgain();
}

void HumanInterest::NextDay() {
    if (charaId_ == -1) return;
    for (InterestElement& element : values_) {
        // An element without a model gets the event value again, but its use count stays.
        const data::ChipModel* model = element.Model();
        if (!model) {
            element.SetValue(kEventValue);
        } else if (model->visitNextDay_ == 100) {
            Renew(element);
        } else if (model->visitNextDay_ > 0) {
            // Half of the table's value is taken, not half of yesterday's, so it doesn't shrink
            // day by day: 70 becomes 35 and is 35 again the next day. One use is forgotten each
            // time, down to 0. With visitNextDay_ at 0 or below, the element stays as it was.
            element.SetUseCount(std::max(element.UseCount() - 1, 0));
            element.SetValue(BaseValue(element.Id()).value_or(element.Value()) / 2);
        }
    }
    SortAgain();
}

InterestElement* HumanInterest::Search(int32_t id) {
    const auto found = std::ranges::find(values_, id, &InterestElement::Id);
    return found == values_.end() ? nullptr : &*found;
}

InterestElement* HumanInterest::GetElement(const data::ChipModel& model) {
    return Search(model.id_);
}

int32_t HumanInterest::Item(int32_t id) const {
    const auto found = std::ranges::find(values_, id, &InterestElement::Id);
    return found == values_.end() ? 0 : found->Value();
}

int32_t HumanInterest::Item(const data::ChipModel& model) const {
    return Item(model.id_);
}

// Sets each element with this id, while Search stops at the first.
void HumanInterest::SetItem(int32_t id, int32_t value) {
    for (InterestElement& element : values_)
        if (element.Id() == id) element.SetValue(value);
    sorted_ = false;
}

void HumanInterest::SetItem(const data::ChipModel& model, int32_t value) {
    SetItem(model.id_, value);
}

InterestElement& HumanInterest::At(int32_t index) {
    if (index < 0 || index >= Count()) ThrowIndexOutOfRange(index, Count());
    return values_[index];
}

void HumanInterest::SetAt(int32_t index, const InterestElement& element) {
    At(index) = element;
    sorted_ = false;
}

void HumanInterest::Describe(Fields& fields) {
    // Id, value and use count take 4 bytes each and the remove mark takes 1, which makes 13.
    constexpr int32_t kElementBytes = 3 * sizeof(int32_t) + 1;
    fields.IdOrNone<data::Character>(charaId_);
    fields(sorted_);
    // Reading fills this copy, so values_ still has the character's own list when TakeSaved merges
    // the two.
    std::vector<InterestElement> saved = values_;
    fields.List(saved, kElementBytes, [&](InterestElement& element) { fields(element); });
    if (fields.AreRead()) TakeSaved(saved);
}

// First come those of the save in their order, then those that it doesn't have.
void HumanInterest::TakeSaved(const std::vector<InterestElement>& saved) {
    auto next = values_.begin();
    for (const InterestElement& element : saved) {
        // The search starts at next, so elements already placed aren't found a second time. With
        // own A, B, C and saved C, X, A, first C moves to the front, X is skipped, and A follows:
        // C, A, B.
        const auto own = std::ranges::find(next, values_.end(), element.Id(), &InterestElement::Id);
        if (own == values_.end()) continue;
        *own = element;
        std::rotate(next, own, own + 1);
        ++next;
    }
    // Dropping saved elements doesn't disturb their order, but own ones left over at the end may
    // be stronger than those before them. Then the list counts as unsorted.
    sorted_ = sorted_ && next == values_.end();
}

}  // namespace tarnwick::map::human
