// Slips with the shared words that once compiled and gave wrong results without a warning.
#include <gtest/gtest.h>

#include "base/Value.h"
#include "base/teskel/util/collections/FastVector.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::util {
namespace {

using teskel::util::FastVector;

// Asks whether the call compiles without making it, so a rejected type becomes a value that can be
// asserted.
template <class T>
concept ComparesWithInt = requires(T limit) {
    VfUtil::Min(-1, limit);
};

// Converted to size_t, -1 would be the largest value and Min would return the limit.
static_assert(ComparesWithInt<int64_t> && ComparesWithInt<uint8_t> && !ComparesWithInt<size_t>);
// Pointers convert to bool implicitly.
static_assert(!std::is_constructible_v<Value, Object*> && !std::is_constructible_v<Value, const char16_t*>);
static_assert(!std::is_constructible_v<Value, const char (&)[4]>);
static_assert(!std::is_copy_constructible_v<FastVector<int32_t>>);

TEST(WrongUseTest, RemovingZeroRemovesTheFirstElementAndNoNull) {
    FastVector<Ref<Object>> list;
    list.Add(New<Object>());
    list.Add(nullptr);
    // A literal 0 can also mean a null pointer. Taken as an index, it must leave the null behind.
    list.Remove(0);
    ASSERT_EQ(list.Size(), 1);
    EXPECT_FALSE(list.FirstElement());
}

}  // namespace
}  // namespace tarnwick::velto::framework::util
