// How rules pick from lists. Most have candidates with weights, and pick one after the other. After a pick a
// rule usually makes the winner less likely to come again:
//
//     while (const auto lot = residents.Pick()) {
//         Board(*lot->prize);
//         lot->weight /= 2;
//     }
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "framework/util/VfUtil.h"

namespace tarnwick::ui {

template <class T>
class Lottery {
public:
    static constexpr int32_t kUsual = 100;

    struct Lot {
        T prize;
        int32_t& weight;

        // Leaves the prize this percentage of its weight, but never 0, which would exclude it.
        void Fade(int32_t percent) const { weight = std::max(weight * percent / 100, 1); }
    };

    void Add(T prize, int32_t weight = kUsual) {
        prizes_.push_back(std::move(prize));
        weights_.push_back(weight);
    }

    // None if no prize has any weight left.
    std::optional<Lot> Pick() {
        const int32_t index = velto::framework::util::VfUtil::RandomChoice(weights_);
        if (index < 0) return std::nullopt;
        return Lot{prizes_[static_cast<size_t>(index)], weights_[static_cast<size_t>(index)]};
    }
    // Picks `count` prizes, fewer if no weight is left. Each time, the winner keeps this percentage of its
    // weight.
    std::vector<T> PickMany(int32_t count, int32_t percent) {
        std::vector<T> picked;
        for (; count > 0; count--) {
            const auto lot = Pick();
            if (!lot) break;
            picked.push_back(lot->prize);
            lot->Fade(percent);
        }
        return picked;
    }

private:
    std::vector<T> prizes_;
    std::vector<int32_t> weights_;
};

template <class T>
int32_t CountOf(const std::vector<T>& list) {
    return static_cast<int32_t>(list.size());
}

// Null if none fits.
template <class List, class Test>
auto FirstOf(const List& list, Test test) {
    const auto found = std::ranges::find_if(list, [&](const auto& entry) { return test(*entry); });
    return found == list.end() ? nullptr : *found;
}

// All have the same chance. Throws if the list is empty.
template <class T>
size_t AnyPlace(const std::vector<T>& list) {
    if (list.empty()) ThrowIndexOutOfRange(0, 0);
    return static_cast<size_t>(velto::framework::util::VfUtil::Random(CountOf(list)));
}
template <class T>
T Any(const std::vector<T>& list) {
    return list[AnyPlace(list)];
}
template <class T>
T TakeAny(std::vector<T>& list) {
    const auto place = list.begin() + static_cast<ptrdiff_t>(AnyPlace(list));
    T taken = std::move(*place);
    list.erase(place);
    return taken;
}

}  // namespace tarnwick::ui
