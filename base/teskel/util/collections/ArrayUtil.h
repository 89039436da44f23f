// Operations on arrays and lists: new arrays from old ones, searches, sorts in place, questions about
// numbers. Screens show lists in the order that these sorts give them, down to elements that compare equal,
// so no sort of the standard library can take their place.
//
// A list is an Array, a std::vector, a java::util::Vector or a FastVector. To searches and sorts a null array
// is an empty list.
#pragma once

#include <functional>

#include "base/java/util/JRandom.h"
#include "base/java/util/JTool.h"
#include "base/java/util/Vector.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/util/collections/FastVector.h"
#include "host/Seed.h"

namespace tarnwick::velto::teskel::util {

namespace detail {

// The elements of any list in one piece.
template <class T>
std::span<T> Items(const Array<T>& list) {
    return list.IsNull() ? std::span<T>() : list.Span();
}
template <class T>
std::span<T> Items(std::vector<T>& list) {
    return list;
}
template <class T>
std::span<const T> Items(const std::vector<T>& list) {
    return list;
}
template <class T>
std::span<T> Items(java::util::VList<T>& list) {
    return list.Changed();
}
template <class T>
std::span<const T> Items(const java::util::VList<T>& list) {
    return list.List();
}
template <class T>
std::span<T> Items(const FastVector<T>& list) {
    if (list.IsEmpty()) return {};
    return {&list.FirstElement(), static_cast<size_t>(list.Size())};
}

template <class List>
bool IsNull(const List& list) {
    if constexpr (requires { list.IsNull(); }) return list.IsNull();
    return false;
}

template <class List>
using ElementOf = std::remove_cv_t<typename decltype(Items(std::declval<List&>()))::element_type>;

}  // namespace detail

class ArrayUtil {
    template <class List>
    using ElementOf = detail::ElementOf<List>;

public:
    // Below 0 when x comes before y, 0 when they are equal; only the sign counts.
    template <class T>
    using CompareMethod = std::function<int64_t(const T& x, const T& y)>;
    // Exchanges two elements in place of the sort, for callers that keep something else in step.
    using ChangeMethod = std::function<void(int32_t index1, int32_t index2)>;
    // Whether a cell of a grid is empty.
    using CheckTrimMethod = std::function<bool(int32_t xi, int32_t yi)>;

    // ---- New arrays from old ones. Null gives null, except in Expand.

    template <class T>
    static Array<T> Copy(const Array<T>& array) {
        return array.Clone();
    }
    // Cuts the end off, or adds empty elements.
    template <class T>
    static Array<T> Expand(const Array<T>& array, int32_t length);
    template <class T>
    static Array<T> Insert(const Array<T>& array, int32_t index, std::type_identity_t<T> item);
    template <class T>
    static Array<T> Add(const Array<T>& array, std::type_identity_t<T> item) {
        return array.IsNull() ? array : Insert(array, array.Length(), std::move(item));
    }
    template <class T>
    static Array<T> Remove(const Array<T>& array, int32_t index);
    // Nested arrays of the given lengths.
    template <class T>
    static T MakeArray(std::span<const int32_t> counts) {
        return java::util::JTool::MakeArray<T>(counts);
    }

    // ---- All elements

    template <class T>
    static void Init(const Array<T>& array, const std::type_identity_t<T>& value) {
        std::fill(array.begin(), array.end(), value);
    }
    template <class List>
    static void Init(List& list, const ElementOf<List>& value) {
        std::ranges::fill(detail::Items(list), value);
    }
    // The same array, or equal elements in the same places.
    template <class T>
    static bool Equals(const Array<T>& a, const Array<T>& b) {
        if (a == b) return true;
        if (a.IsNull() || b.IsNull()) return false;
        return std::ranges::equal(a.Span(), b.Span(), [](const T& x, const T& y) { return Equal(x, y); });
    }

    // ---- Searches from the front: the first index that matches, or -1. A length of -1 reaches to the end.

    template <class List>
    static int32_t Search(const List& list, const ElementOf<const List>& key, int32_t index = 0,
                          int32_t length = -1) {
        return Search(list, key, index, length, &CompareNaturally<ElementOf<const List>>);
    }
    // `test` gets an element and the key; it compares them, or says whether they match. Null compares as
    // above.
    template <class List, class Key, class Test>
    requires(!std::is_arithmetic_v<Test>) static int32_t Search(const List& list, const Key& key, Test test) {
        return Search(list, key, 0, -1, std::move(test));
    }
    template <class List, class Key, class Test>
    static int32_t Search(const List& list, const Key& key, int32_t index, int32_t length, Test test);

    // ---- Sorts in place. Without a comparison, numbers and texts ascend.

    // For short lists. Equal elements keep their order; n elements always take n(n - 1)/2 comparisons.
    template <class List>
    static void Sort(List&& list, const CompareMethod<ElementOf<List>>& compare = nullptr,
                     const ChangeMethod& change = nullptr) {
        Sort(list, 0, -1, compare, change);
    }
    template <class List>
    static void Sort(List&& list, int32_t index, int32_t length,
                     const CompareMethod<ElementOf<List>>& compare = nullptr,
                     const ChangeMethod& change = nullptr);

    // For long lists. Equal elements may change places, always in the same way. The comparison keeps its own
    // type, since worlds are sorted in every frame.
    template <class List, class Compare = std::nullptr_t>
    requires(!std::is_integral_v<Compare>) static void QuickSort(List&& list,
                                                                 const Compare& compare = nullptr,
                                                                 const ChangeMethod& change = nullptr) {
        QuickSort(list, 0, -1, compare, change);
    }
    template <class List, class Compare = std::nullptr_t>
    static void QuickSort(List&& list, int32_t index, int32_t length, const Compare& compare = nullptr,
                          const ChangeMethod& change = nullptr);

    // ---- Exchanges

    // Does not touch the game's own random numbers.
    template <class List>
    static void Shuffle(List&& list);
    template <class List>
    static void Change(List&& list, int32_t index1, int32_t index2) {
        const auto items = detail::Items(list);
        std::swap(At(items, index1), At(items, index2));
    }
    template <class T>
    static void Change(FastVector<T>& list, int32_t index1, int32_t index2) {
        std::swap(list.ElementAt(index1), list.ElementAt(index2));  // as far as the storage reaches
    }

    // ---- Questions about numbers. Without any, GetHigh is the smallest int, GetLow the largest int.

    static int32_t GetHigh(std::span<const int32_t> array);
    static int32_t GetLow(std::span<const int32_t> array);
    static int32_t GetHighIndex(std::span<const int32_t> array);  // the first; -1 without any
    static int32_t GetLowIndex(std::span<const int32_t> array);
    static Array<int32_t> GetHighIndices(std::span<const int32_t> array);
    static Array<int32_t> GetLowIndices(std::span<const int32_t> array);

    // The smallest area that holds all cells which aren't empty; (-1, -1, 1, 1) when there are none.
    static type::Rect GetTrimArea(int32_t width, int32_t height, const CheckTrimMethod& isEmpty);

private:
    template <class T>
    static T& At(std::span<T> items, int32_t index) {
        if (index < 0 || static_cast<size_t>(index) >= items.size())
            ThrowIndexOutOfRange(index, static_cast<int64_t>(items.size()));
        return items[static_cast<size_t>(index)];
    }
    template <class T>
    static int32_t RestLength(std::span<T> items, int32_t index, int32_t length) {
        return length == -1 ? static_cast<int32_t>(items.size()) - index : length;
    }

    template <class T>
    static int64_t CompareNaturally(const T& x, const T& y) {
        if constexpr (requires { x.CompareTo(y); }) {
            return x.CompareTo(y);
        } else if constexpr (requires { x->CompareTo(*y); }) {
            return x->CompareTo(*y);
        } else if constexpr (requires { x < y; }) {
            return x < y ? -1 : y < x ? 1 : 0;
        } else {
            throw ArgumentException(u"比較メソッドを指定してください。");
        }
    }

    // One sort at work.
    template <class T, class Comparison>
    struct Sorting {
        std::span<T> Items;
        const Comparison& CompareWith;
        const ChangeMethod& ChangeWith;

        int64_t Compare(const T& x, const T& y) const {
            if constexpr (std::is_same_v<Comparison, std::nullptr_t>) {
                return CompareNaturally(x, y);
            } else if constexpr (std::is_same_v<Comparison, CompareMethod<T>>) {
                return CompareWith ? CompareWith(x, y) : CompareNaturally(x, y);
            } else {
                return CompareWith(x, y);
            }
        }
        void Exchange(int32_t a, int32_t b) const {
            if (ChangeWith) return ChangeWith(a, b);
            std::swap(Items[static_cast<size_t>(a)], Items[static_cast<size_t>(b)]);
        }
        const T& operator[](int32_t index) const { return At(Items, index); }
    };
};

template <class T>
Array<T> ArrayUtil::Expand(const Array<T>& array, int32_t length) {
    Array<T> result(length);
    std::copy_n(array.begin(), std::min(array.Length(), length), result.begin());
    return result;
}

template <class T>
Array<T> ArrayUtil::Insert(const Array<T>& array, int32_t index, std::type_identity_t<T> item) {
    if (array.IsNull()) return nullptr;
    Array<T> result = Expand(array, array.Length() + 1);
    result[index] = std::move(item);
    std::copy(array.begin() + index, array.end(), result.begin() + index + 1);
    return result;
}

template <class T>
Array<T> ArrayUtil::Remove(const Array<T>& array, int32_t index) {
    if (array.IsNull()) return nullptr;
    if (index < 0 || index >= array.Length()) ThrowIndexOutOfRange(index, array.Length());
    Array<T> result = Expand(array, array.Length() - 1);
    std::copy(array.begin() + index + 1, array.end(), result.begin() + index);
    return result;
}

template <class List, class Key, class Test>
int32_t ArrayUtil::Search(const List& list, const Key& key, int32_t index, int32_t length, Test test) {
    if constexpr (std::is_null_pointer_v<Test>) {
        return Search(list, key, index, length);
    } else {
        if constexpr (std::is_same_v<Test, CompareMethod<ElementOf<const List>>>) {
            if (!test) return Search(list, key, index, length);
        }
        const auto items = detail::Items(list);
        if (items.empty()) return -1;
        const int32_t end = index + RestLength(items, index, length);
        for (int32_t i = index; i < end; i++) {
            const auto result = test(At(items, i), key);
            if (std::is_same_v<decltype(result), const bool> ? result != 0 : result == 0) return i;
        }
        return -1;
    }
}

template <class List>
void ArrayUtil::Sort(List&& list, int32_t index, int32_t length,
                     const CompareMethod<ElementOf<List>>& compare, const ChangeMethod& change) {
    if (detail::IsNull(list)) return;
    const Sorting<ElementOf<List>, CompareMethod<ElementOf<List>>> items{detail::Items(list), compare,
                                                                         change};
    const int32_t last = index + RestLength(items.Items, index, length) - 1;
    for (int32_t place = index; place < last; place++) {
        for (int32_t i = last; i > place; i--) {
            if (items.Compare(items[i - 1], items[i]) > 0) items.Exchange(i - 1, i);
        }
    }
}

template <class List, class Compare>
void ArrayUtil::QuickSort(List&& list, int32_t index, int32_t length, const Compare& compare,
                          const ChangeMethod& change) {
    if (detail::IsNull(list)) return;
    using T = ElementOf<List>;
    const Sorting<T, Compare> items{detail::Items(list), compare, change};
    struct Part {
        int32_t left, right;
    };
    std::vector<Part> parts = {{index, index + RestLength(items.Items, index, length) - 1}};
    while (!parts.empty()) {
        const auto [left, right] = parts.back();
        parts.pop_back();

        // The pivot is the greater of the first two elements that differ, so neither side of it is empty.
        int32_t other = left + 1;
        int64_t order = 0;
        while (other <= right && (order = items.Compare(items[left], items[other])) == 0)
            other++;
        if (order == 0) continue;
        const T pivot = order < 0 ? items[other] : items[left];

        int32_t l = left;
        int32_t r = right;
        while (l <= r) {
            while (l <= right && items.Compare(items[l], pivot) < 0)
                l++;
            while (r >= left && items.Compare(items[r], pivot) >= 0)
                r--;
            if (l > r) break;
            items.Exchange(l++, r--);
        }
        // One side can only be empty if the comparison contradicts itself. Without this check the sort would
        // never end.
        if (l == left || l > right) continue;
        parts.push_back({l, right});
        parts.push_back({left, l - 1});
    }
}

template <class List>
void ArrayUtil::Shuffle(List&& list) {
    java::util::JRandom::Subtractive random(host::Seed::Next());
    const auto items = detail::Items(list);
    const auto count = static_cast<int32_t>(items.size());
    for (int32_t i = 0; i < count; i++)
        Change(list, i, random.Next() % count);
}

}  // namespace tarnwick::velto::teskel::util
