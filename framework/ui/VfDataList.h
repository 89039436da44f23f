// A list of packs of the game's class P, with a number of its maker's choice: a tab of a window, a set of
// prizes.
#pragma once

#include <algorithm>
#include <vector>

#include "framework/ui/VfDataPack.h"

namespace tarnwick::velto::framework::ui {

template <class P>
class VfDataList : public Object {
public:
    explicit VfDataList(int32_t id, const Array<Ref<P>>& packs = nullptr);

    int32_t Count() const { return static_cast<int32_t>(List.size()); }
    int32_t Length() const { return Count(); }
    Ref<P>& operator[](int32_t index) { return List[Checked(index)]; }
    const Ref<P>& operator[](int32_t index) const { return List[Checked(index)]; }

    // Adds the counts of what is here already, and clones of the rest.
    void Merge(const Ref<VfDataList>& other);

    // By the packs' keys. Those with the same key keep their order.
    void Sort(bool ascend = true);

    int32_t Id;
    std::vector<Ref<P>> List;

private:
    size_t Checked(int32_t index) const {
        if (index < 0 || index >= Count()) ThrowIndexOutOfRange(index, Count());
        return static_cast<size_t>(index);
    }
};

template <class P>
VfDataList<P>::VfDataList(int32_t id, const Array<Ref<P>>& packs) : Id(id) {
    if (!packs.IsNull()) List.assign(packs.begin(), packs.end());
}

template <class P>
void VfDataList<P>::Merge(const Ref<VfDataList>& other) {
    for (int32_t i = 0, count = other ? other->Count() : 0; i < count; i++) {
        const Ref<P> pack = (*other)[i];
        const auto same =
            std::ranges::find_if(List, [&](const Ref<P>& own) { return own->HoldsTheSame(*pack); });
        if (same == List.end()) {
            List.push_back(pack->Clone());
        } else {
            (*same)->SetNum((*same)->Num() + pack->Num());
        }
    }
}

template <class P>
void VfDataList<P>::Sort(bool ascend) {
    std::ranges::stable_sort(List, [=](const Ref<P>& a, const Ref<P>& b) {
        return ascend ? a->Sort < b->Sort : a->Sort > b->Sort;
    });
}

}  // namespace tarnwick::velto::framework::ui
