// The list of the forms, surfaces and sounds: a VList with searches, whose first and last element are null
// while it is empty. A vector is one shared thing: it is handed on by reference, and only equal to itself.
#pragma once

#include "base/Array.h"
#include "base/java/util/VList.h"

namespace tarnwick::java::util {

template <class T = Ref<Object>>
class Vector : public VList<T> {
public:
    Vector() = default;
    explicit Vector(int32_t initialCapacity, int32_t capacityIncrement = 0)
        : VList<T>(initialCapacity, capacityIncrement) {}
    Vector(const Vector&) = delete;
    Vector& operator=(const Vector&) = delete;

    using VList<T>::Size;
    using VList<T>::List;
    using VList<T>::Remove;

    T FirstElement() const { return Size() == 0 ? T() : this->ElementAt(0); }
    T LastElement() const { return Size() == 0 ? T() : this->ElementAt(Size() - 1); }

    void Add(T element) { this->AddElement(std::move(element)); }
    void Add(int32_t index, T element) { this->InsertElementAt(std::move(element), index); }
    bool Remove(const T& element) { return this->RemoveElement(element); }
    void Clear() { this->RemoveAllElements(); }

    // -1 when no element from `start` on, or none down from `start`, is equal.
    int32_t IndexOf(const T& element, int32_t start = 0) const {
        for (auto i = static_cast<int32_t>(this->Checked(start, Size() + 1)); i < Size(); i++)
            if (Equal(List()[static_cast<size_t>(i)], element)) return i;
        return -1;
    }
    int32_t LastIndexOf(const T& element) const { return LastIndexOf(element, Size() - 1); }
    int32_t LastIndexOf(const T& element, int32_t start) const {
        if (Size() == 0) return -1;
        for (auto i = static_cast<int32_t>(this->Checked(start, Size())); i >= 0; i--)
            if (Equal(List()[static_cast<size_t>(i)], element)) return i;
        return -1;
    }
    bool Contains(const T& element) const { return IndexOf(element) >= 0; }

    int32_t Capacity() const { return static_cast<int32_t>(List().capacity()); }
    void EnsureCapacity(int32_t minCapacity) {
        if (minCapacity > Capacity()) this->list_.reserve(static_cast<size_t>(minCapacity));
    }
    void TrimToSize() { this->list_.shrink_to_fit(); }

    // New entries at the end are empty.
    void SetSize(int32_t newSize) {
        if (newSize < 0) throw ArgumentException(u"size " + String::Of(newSize));
        this->Changed().resize(static_cast<size_t>(newSize));
    }

    // As many elements as both have room for.
    void CopyInto(const Array<T>& array) const {
        if (array.IsNull()) return;
        std::copy_n(List().begin(), std::min(array.Length(), Size()), array.begin());
    }
    Array<T> ToArray() const { return Array<T>::Of(List()); }

    friend bool operator==(const Vector& a, const Vector& b) { return &a == &b; }
};

}  // namespace tarnwick::java::util
