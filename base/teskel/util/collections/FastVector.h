// A growable list for code that runs every frame: emptied with RemoveAllElementsKeep() it is refilled without
// allocating, and its indexes are tested against the storage only, not against the number of elements. What
// was removed may live on in the storage until its place is taken. Lists without such needs are std::vectors.
#pragma once

#include <algorithm>
#include <utility>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::util {

template <class T>
class FastVector {
public:
    // Each time the storage is full it grows by `capacityIncrement`.
    explicit FastVector(int32_t initialCapacity = 0, int32_t capacityIncrement = 2)
        : increment_(capacityIncrement) {
        if (initialCapacity > 0) data_ = Array<T>(initialCapacity);
    }
    // A list can only be moved: a copy would share the storage, but have a count of its own.
    FastVector(FastVector&& other) noexcept { *this = std::move(other); }
    FastVector& operator=(FastVector&& other) noexcept {
        increment_ = other.increment_;
        count_ = std::exchange(other.count_, 0);
        data_ = std::exchange(other.data_, nullptr);
        return *this;
    }

    int32_t Size() const { return count_; }
    int32_t Capacity() const { return data_.IsNull() ? 0 : data_.Length(); }
    bool IsEmpty() const { return count_ == 0; }

    T& ElementAt(int32_t index) const { return data_[index]; }
    void SetElementAt(T obj, int32_t index) { data_[index] = std::move(obj); }
    T& FirstElement() const { return data_[0]; }
    T& LastElement() const { return data_[count_ - 1]; }

    void AddElement(T obj) { InsertElementAt(std::move(obj), count_); }
    void Add(T obj) { AddElement(std::move(obj)); }
    void InsertElementAt(T obj, int32_t index) {
        if (index < 0 || index > count_) ThrowIndexOutOfRange(index, count_ + 1);
        if (count_ == Capacity()) Grow();
        data_[count_] = std::move(obj);
        std::rotate(data_.begin() + index, data_.begin() + count_, data_.begin() + count_ + 1);
        count_++;
    }

    bool RemoveElement(const T& obj) { return RemoveFound(IndexOf(obj)); }
    // Not for lists of numbers, where Remove(3) could mean the element or the index.
    bool Remove(const T& obj) requires(!std::is_arithmetic_v<T>) { return RemoveElement(obj); }
    void Remove(int32_t index) requires(!std::is_arithmetic_v<T>) { RemoveElementAt(index); }
    bool RemoveElementFast(const T& obj) { return RemoveFound(IndexOfFast(obj)); }
    void RemoveElementAt(int32_t index) {
        if (data_.IsNull()) ThrowNullReference();
        if (index < 0 || index >= count_) ThrowIndexOutOfRange(index, count_);
        data_[index] = T();
        std::rotate(data_.begin() + index, data_.begin() + index + 1, data_.begin() + count_);
        count_--;
    }
    void RemoveAllElements() {
        data_ = nullptr;
        count_ = 0;
    }
    void RemoveAll() { RemoveAllElements(); }
    void Clear() { RemoveAllElements(); }
    void RemoveAllElementsKeep() { count_ = 0; }

    // By the elements' own equality; -1 when there is none.
    bool Contains(const T& elem) const { return IndexOf(elem) >= 0; }
    int32_t IndexOf(const T& elem, int32_t index = 0) const { return Search(index, count_, 1, Same(elem)); }
    int32_t LastIndexOf(const T& elem) const { return LastIndexOf(elem, count_ - 1); }
    int32_t LastIndexOf(const T& elem, int32_t index) const { return Search(index, -1, -1, Same(elem)); }
    // By identity.
    bool ContainsFast(const T& elem) const { return IndexOfFast(elem) >= 0; }
    int32_t IndexOfFast(const T& elem, int32_t index = 0) const {
        return Search(index, count_, 1, Identical(elem));
    }
    int32_t LastIndexOfFast(const T& elem) const { return LastIndexOfFast(elem, count_ - 1); }
    int32_t LastIndexOfFast(const T& elem, int32_t index) const {
        return Search(index, -1, -1, Identical(elem));
    }

    void CopyInto(const Array<T>& anArray) const {
        for (int32_t i = 0; i < count_; i++)
            anArray[i] = data_[i];
    }
    void EnsureCapacity(int32_t /*minCapacity*/) {}  // it grows by its increment alone
    // Below the present size the storage shrinks with it; new elements are empty or what was left in place.
    void SetSize(int32_t newSize) {
        if (newSize > Capacity() || newSize < count_) Resize(newSize);
        count_ = newSize;
    }
    void TrimToSize() {
        if (count_ != Capacity()) Resize(count_);
    }

    String ToString() const { return u"velto.teskel.util.FastVector:size=" + String::Of(Capacity()); }

private:
    static auto Same(const T& elem) {
        return [&](const T& other) { return Equal(elem, other); };
    }
    static auto Identical(const T& elem) {
        return [&](const T& other) { return elem == other; };
    }
    template <class Test>
    int32_t Search(int32_t from, int32_t end, int32_t step, Test test) const {
        for (int32_t i = from; step > 0 ? i < end : i > end; i += step)
            if (test(data_[i])) return i;
        return -1;
    }
    bool RemoveFound(int32_t index) {
        if (index >= 0) RemoveElementAt(index);
        return index >= 0;
    }
    void Grow() {
        if (increment_ <= 0) ThrowIndexOutOfRange(count_, Capacity());
        Resize(Capacity() + increment_);
    }
    void Resize(int32_t capacity) {
        Array<T> data = capacity == 0 ? Array<T>() : Array<T>(capacity);
        for (int32_t i = 0; i < std::min(count_, capacity); i++)
            data[i] = std::move(data_[i]);
        data_ = std::move(data);
    }

    int32_t increment_;
    int32_t count_ = 0;
    Array<T> data_;  // null without capacity
};

}  // namespace tarnwick::velto::teskel::util
