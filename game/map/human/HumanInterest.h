// How much a customer wants to visit each facility model. In the morning it is as in the table of his
// character. Every use and every event changes it.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace tarnwick::data {
class ChipModel;
}
namespace tarnwick::game {
class Human;
namespace saved {
class Fields;
}
}  // namespace tarnwick::game

namespace tarnwick::map::human {

class InterestElement {
public:
    InterestElement() = default;
    InterestElement(int32_t id, int32_t value, bool remove) : id_(id), value_(value), remove_(remove) {}

    int32_t Id() const { return id_; }  // a facility model, or below 0 an event
    data::ChipModel* Model() const;     // null for an event
    int32_t Value() const { return remove_ ? 0 : value_; }
    void SetValue(int32_t value) { value_ = value; }
    bool Remove() const { return remove_; }  // the customer isn't interested in it on this visit
    void SetRemove(bool remove) { remove_ = remove; }
    int32_t UseCount() const { return useCount_; }
    void SetUseCount(int32_t count) { useCount_ = count; }

    void Describe(game::saved::Fields& fields);

private:
    int32_t id_ = 0;
    int32_t value_ = 0;
    bool remove_ = false;
    int32_t useCount_ = 0;
};

class HumanInterest {
public:
    HumanInterest() = default;
    explicit HumanInterest(const game::Human& agent);
    HumanInterest Copy() const;  // uses aren't copied, and what the customer ignores has the value 0

    void Sort();  // the strongest first
    void Reset();
    void NextDay();

    // If it isn't in the list, null or 0.
    InterestElement* Search(int32_t id);
    InterestElement* GetElement(const data::ChipModel& model);
    int32_t Item(int32_t id) const;
    int32_t Item(const data::ChipModel& model) const;
    void SetItem(int32_t id, int32_t value);
    void SetItem(const data::ChipModel& model, int32_t value);

    int32_t Count() const { return static_cast<int32_t>(values_.size()); }
    InterestElement& At(int32_t index);
    void SetAt(int32_t index, const InterestElement& element);
    auto begin() { return values_.begin(); }
    auto end() { return values_.end(); }

    // Reads into the interests that were made from the character, because the content may have changed since
    // the game was saved.
    void Describe(game::saved::Fields& fields);

private:
    void TakeSaved(const std::vector<InterestElement>& saved);
    std::optional<int32_t> BaseValue(int32_t modelId) const;
    void Renew(InterestElement& element) const;
    void SortAgain();

    int32_t charaId_ = -1;
    std::vector<InterestElement> values_;
    bool sorted_ = false;
};

}  // namespace tarnwick::map::human
