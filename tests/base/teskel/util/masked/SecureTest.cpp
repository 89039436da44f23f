// The masked holders that are shared by reference.
#include <gtest/gtest.h>

#include <cstring>

#include "base/TypeInfo.h"
#include "base/teskel/util/masked/SecureByteArray.h"
#include "base/teskel/util/masked/SecureNumber.h"
#include "base/teskel/util/masked/SecureString.h"

namespace tarnwick::velto::teskel::util {
namespace {

TEST(SecureNumberTest, BehavesAsItsNumber) {
    const Ref<SecureInt> zero = New<SecureInt>();
    EXPECT_EQ(*zero, 0);
    EXPECT_EQ(zero->ToString(), u"0");
    EXPECT_TRUE(Equal(zero, New<SecureInt>(0)));
    // Equality needs the same type as well as the same value, so an int 0 and a long 0 differ.
    // Equal is called for Object because the two holder types have no closer type in this call.
    EXPECT_FALSE(Equal<Object>(zero, New<SecureLong>(0)));
    EXPECT_EQ(SecureInt(5).GetHashCode(), 5);
    // The hashes agree with folding the halves of the 64-bit value by xor: 5 ^ 0 = 5, while both
    // halves of -1 are all ones and cancel to 0.
    EXPECT_EQ(SecureInt(-1).GetHashCode(), 0);
    EXPECT_EQ(SecureChar(u'A').ToString(), u"65");

    Ref<SecureShort> counter = New<SecureShort>(32767);
    const Ref<SecureShort> shared = counter;
    // Incrementing the reference puts a new holder into counter and leaves the shared one alone.
    // The value wraps within 16 bits, from 32767 to -32768.
    ++counter;
    EXPECT_EQ(*counter, -32768);
    EXPECT_EQ(*shared, 32767);
}

TEST(SecureNumberTest, CopiesBetweenArrays) {
    const auto values = [](const Array<Ref<SecureInt>>& holders) {
        std::vector<int32_t> plain;
        for (const auto& holder : holders)
            plain.push_back(*holder);
        return plain;
    };
    const auto source = SecureInt::Array(4);
    for (int32_t i = 0; i < 4; i++)
        source[i]->Set(i + 1);
    const Array<Ref<SecureInt>> target(5);
    SecureInt::Arraycopy(source, 0, target, 1, 2);
    EXPECT_EQ(values(target), (std::vector<int32_t>{0, 1, 2, 0, 0}));
    // Within one array the copy runs forward cell by cell, so each cell reads what was just
    // written and the 1 spreads to the end. A copy that allowed for overlap would give 1, 1, 2, 3.
    SecureInt::Arraycopy(source, 0, source, 1, 3);
    EXPECT_EQ(values(source), (std::vector<int32_t>{1, 1, 1, 1}));
    // Index 3 is the last one in source, so two cells from there run past the end.
    EXPECT_THROW(SecureInt::Arraycopy(source, 3, target, 0, 2), IndexOutOfRangeException);
    const auto rows = SecureInt::Array(2, 3);
    EXPECT_EQ(rows.Length(), 2);
    EXPECT_NE(rows[0][0], rows[1][2]);
}

TEST(SecureByteArrayTest, ReadsGiveOneArray) {
    const Bytes plain = Bytes::Of({1, 2, 3});
    SecureByteArray holder(plain);
    const Bytes read = holder.Get();
    EXPECT_NE(read, plain);
    // Get hands out one array again and again and refills it from the masked data. Writing to it
    // can't change the holder, but the next Get overwrites whatever the caller had put there.
    read[0] = 99;
    EXPECT_EQ(holder[0], 1);
    EXPECT_EQ(holder.Get(), read);
    EXPECT_EQ(read[0], 1);

    holder.Set(Bytes(5));
    EXPECT_EQ(holder.Get().Length(), 5);
    SecureByteArray::Arraycopy(SecureByteArray(plain), 1, holder, 3, 2);
    // Cells 1 and 2 of plain, the values 2 and 3, land in cells 3 and 4.
    EXPECT_EQ(holder[4], 3);
    EXPECT_EQ(SecureByteArray::ValueOf(nullptr), nullptr);
    EXPECT_THROW(SecureByteArray{Bytes()}, NullReferenceException);
    EXPECT_EQ(holder.ToString(), u"SecureByteArray(5)");
}

TEST(SecureStringTest, BehavesAsItsText) {
    const Ref<SecureString> text = New<SecureString>(String(u"abc"));
    EXPECT_TRUE(Equal(text, SecureString::ValueOf(Bytes::Of({'a', 'b', 'c'}))));
    // The value agrees with the xor of the characters, 97 ^ 98 ^ 99 = 96.
    EXPECT_EQ(text->GetHashCode(), 96);
    EXPECT_TRUE(text->Equals(String(u"abc")));
    EXPECT_EQ(text->CharAt(1), u'b');
    // The second argument is the end, not a length, so 1 to 3 gives two characters.
    EXPECT_EQ(text->SubstringJ(1, 3)->Get(), u"bc");
    EXPECT_TRUE(text->RegionMatches(true, 1, u"xBC", 1, 2));
    // A region past the end of the text is an error, not just a mismatch.
    EXPECT_THROW(text->RegionMatches(false, 2, u"c", 0, 2), ArgumentOutOfRangeException);
    EXPECT_EQ((text + u"d")->Get(), u"abcd");
    EXPECT_EQ((u"d" + Ref<SecureString>())->Get(), u"d");
    EXPECT_EQ((text + text)->Length(), 6);
    EXPECT_EQ(SecureString().Get(), u"");

    EXPECT_EQ(SecureString::ValueOf(String()), nullptr);
    // A null String gives no holder, whereas an empty Value gives a holder of the word null.
    EXPECT_EQ(SecureString::ValueOf(Value())->Get(), u"null");
    EXPECT_TRUE(SecureString::ToString(Ref<SecureString>()).IsNull());
    EXPECT_THROW(SecureString{String()}, NullReferenceException);

    const auto source = SecureString::Array(2);
    source[1] = nullptr;
    const auto target = SecureString::Array(2);
    SecureString::Arraycopy(source, 0, target, 0, 2);
    EXPECT_EQ(target[1], nullptr);
    // Null cells are copied as null, and the others don't end up sharing a holder with the source.
    EXPECT_NE(target[0], source[0]);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
