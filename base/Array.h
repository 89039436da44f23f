// An array of fixed length that may be null and is shared by reference: copying an Array copies the handle,
// Clone() copies the elements. For data that is handed around, stored, or may be absent; a list that one
// object owns is a std::vector.
//
//     Array<int32_t> prices(12);                      twelve zeros
//     auto steps = Array<int32_t>::Of({1, 2, 5});
//     Array<Array<uint8_t>> rows(height);             rows of their own length, null at first
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

#include "base/Exception.h"

namespace tarnwick {

template <class T>
class Array {
public:
    using Element = T;

    Array() = default;  // null
    Array(std::nullptr_t) {}
    explicit Array(int32_t length) : length_(length) {
        if (length < 0) ThrowArrayLength(length);
        elements_ = std::make_shared<T[]>(static_cast<size_t>(length));
    }

    Array(const Array&) = default;
    Array(Array&& other) noexcept { Swap(other); }
    Array& operator=(Array other) noexcept {
        Swap(other);
        return *this;
    }

    static Array Of(std::initializer_list<T> elements) { return Copy(elements.begin(), elements.size()); }
    static Array Of(std::span<const T> elements) { return Copy(elements.data(), elements.size()); }
    template <class Allocator>
    static Array Of(const std::vector<T, Allocator>& elements) {
        return Copy(elements.data(), elements.size());
    }

    bool IsNull() const { return elements_ == nullptr; }
    bool IsNullOrEmpty() const { return length_ == 0; }
    int32_t Length() const {
        if (IsNull()) ThrowNullReference();
        return length_;
    }

    // The handle is const, the elements are not: they belong to everyone who holds the array.
    T& operator[](int64_t index) const {
        if (static_cast<uint64_t>(index) >= static_cast<uint64_t>(length_)) Fail(index);
        return elements_[static_cast<size_t>(index)];
    }

    T* begin() const {
        if (IsNull()) ThrowNullReference();
        return elements_.get();
    }
    T* end() const { return begin() + length_; }
    std::span<T> Span() const { return {elements_.get(), static_cast<size_t>(Length())}; }
    std::span<T> Span(int32_t start, int32_t length) const {
        if (start < 0 || length < 0 || length > Length() - start) ThrowPartOutOfRange(start, length, length_);
        return Span().subspan(static_cast<size_t>(start), static_cast<size_t>(length));
    }

    Array Clone() const { return IsNull() ? Array() : Copy(begin(), static_cast<size_t>(length_)); }

    // The same array, not the same elements.
    friend bool operator==(const Array& a, const Array& b) { return a.elements_ == b.elements_; }

private:
    static Array Copy(const T* from, size_t count) {
        if (count > INT32_MAX) ThrowArrayLength(static_cast<int64_t>(count));
        Array copy;
        copy.length_ = static_cast<int32_t>(count);
        copy.elements_ = std::make_shared_for_overwrite<T[]>(count);
        std::copy(from, from + count, copy.elements_.get());
        return copy;
    }
    void Swap(Array& other) noexcept {
        elements_.swap(other.elements_);
        std::swap(length_, other.length_);
    }
    [[noreturn]] void Fail(int64_t index) const {
        if (IsNull()) ThrowNullReference();
        ThrowIndexOutOfRange(index, length_);
    }

    std::shared_ptr<T[]> elements_;
    int32_t length_ = 0;
};

using Bytes = Array<uint8_t>;

}  // namespace tarnwick
