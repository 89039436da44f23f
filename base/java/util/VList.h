// A growing list whose every access is checked. A loop over it ends with an error when the list is changed
// meanwhile: walk by index, or collect the changes first.
#pragma once

#include <iterator>
#include <vector>

#include "base/Ref.h"

namespace tarnwick::java::util {

template <class T>
class VList {
public:
    VList() = default;
    explicit VList(int32_t initialCapacity, int32_t /*capacityIncrement*/ = 0) {
        if (initialCapacity < 0) throw ArgumentException(u"capacity " + String::Of(initialCapacity));
        list_.reserve(static_cast<size_t>(initialCapacity));
    }
    explicit VList(std::vector<T> list) : list_(std::move(list)) {}

    int32_t Size() const { return static_cast<int32_t>(list_.size()); }
    bool IsEmpty() const { return list_.empty(); }

    // Returns a copy, because the caller may do something that removes the element from the list.
    T ElementAt(int32_t index) const { return list_[Checked(index, Size())]; }
    T Get(int32_t index) const { return ElementAt(index); }
    T FirstElement() const { return ElementAt(0); }
    T LastElement() const { return ElementAt(Size() - 1); }

    void AddElement(T element) { Changed().push_back(std::move(element)); }
    void InsertElementAt(T element, int32_t index) {
        const auto at = static_cast<std::ptrdiff_t>(Checked(index, Size() + 1));
        Changed().insert(list_.begin() + at, std::move(element));
    }
    void SetElementAt(T element, int32_t index) {
        const size_t at = Checked(index, Size());
        Changed()[at] = std::move(element);
    }
    void Set(T element, int32_t index) { SetElementAt(std::move(element), index); }

    void RemoveElementAt(int32_t index) {
        const auto at = static_cast<std::ptrdiff_t>(Checked(index, Size()));
        Changed().erase(list_.begin() + at);
    }
    void Remove(int32_t index) { RemoveElementAt(index); }
    // The first equal element; false when there is none.
    bool RemoveElement(const T& element) {
        for (int32_t i = 0; i < Size(); i++) {
            if (!Equal(list_[static_cast<size_t>(i)], element)) continue;
            RemoveElementAt(i);
            return true;
        }
        return false;
    }
    void RemoveAllElements() { Changed().clear(); }

    // The elements themselves, for the algorithms of the standard library: to look at them, and to change
    // them.
    const std::vector<T>& List() const { return list_; }
    std::vector<T>& Changed() {
        changes_++;
        return list_;
    }

    class Iterator {
    public:
        Iterator(const VList& list, int32_t index) : list_(&list), index_(index), changes_(list.changes_) {}
        T operator*() const { return list_->ElementAt(index_); }
        Iterator& operator++() {
            if (changes_ != list_->changes_)
                throw InvalidOperationException(u"the list was changed inside a loop over it");
            index_++;
            return *this;
        }
        bool operator!=(std::default_sentinel_t) const { return index_ < list_->Size(); }

    private:
        const VList* list_;
        int32_t index_;
        int32_t changes_;
    };
    Iterator begin() const { return Iterator(*this, 0); }
    std::default_sentinel_t end() const { return {}; }

protected:
    static size_t Checked(int32_t index, int32_t end) {
        if (index < 0 || index >= end)
            throw ArgumentOutOfRangeException(u"position " + String::Of(index) +
                                              u" in a list, allowed below " + String::Of(end));
        return static_cast<size_t>(index);
    }

    std::vector<T> list_;

private:
    int32_t changes_ = 0;
};

}  // namespace tarnwick::java::util
