// The three property containers: one byte form, one way of merging, and where they differ.
#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/secure/XProperty.h"
#include "base/teskel/util/masked/SecureProperty.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

using java::io::EOFException;
using secure::XProperty;
using testing::ElementsAre;

// Each word goes through one WriteInt, so a test can spell stored data as the counts, lengths and
// values it consists of.
Bytes Words(std::initializer_list<int32_t> words) {
    java::io::ByteArrayOutputStream out;
    for (const int32_t word : words)
        StreamUtil::WriteInt(out, word);
    return out.ToByteArray();
}

// Compares contents, because == on two arrays asks whether they are the same array.
MATCHER_P(SameBytes, bytes, "") {
    return std::ranges::equal(arg.Span(), bytes.Span());
}

Array<int32_t> Ints(std::initializer_list<int32_t> values) {
    return Array<int32_t>::Of(values);
}

template <class Container>
class PropertyTest : public testing::Test {};
using Containers = testing::Types<Property, XProperty, SecureProperty>;
TYPED_TEST_SUITE(PropertyTest, Containers);

TYPED_TEST(PropertyTest, ByteForm) {
    // The first word is the number of blocks, and a block is a kind followed by its element count:
    // 5 announces 0 0, 1 0, 2 0, 3 0 and 4 0. Kind 0 holds nested containers, kind 1 ints and kind
    // 4 byte blocks.
    EXPECT_THAT(TypeParam().ToByteArray(), SameBytes(Words({5, 0, 0, 1, 0, 2, 0, 3, 0, 4, 0})));
    EXPECT_THAT(TypeParam(Ints({7})).ToByteArray(), SameBytes(Words({5, 0, 0, 1, 1, 7, 2, 0, 3, 0, 4, 0})));
    TypeParam blocks;
    blocks.bins = Array<Bytes>(1);
    // A missing byte block is stored as length -1, whereas a missing text makes ToByteArray throw.
    EXPECT_THAT(blocks.ToByteArray(), SameBytes(Words({5, 0, 0, 1, 0, 2, 0, 3, 0, 4, 1, -1})));
    blocks.strs = decltype(blocks.strs)(1);
    EXPECT_THROW(blocks.ToByteArray(), NullReferenceException) << "a missing text can't be written";
}

TYPED_TEST(PropertyTest, EverythingComesBack) {
    const auto child = New<TypeParam>(Ints({8}), Array<String>::Of({u""}));
    const TypeParam original(
        Ints({1, -1}), Array<int64_t>::Of({INT64_MIN}), Array<String>::Of({u"戻る", u"b"}),
        Array<Bytes>::Of({Bytes::Of({1, 2, 3}), Bytes(0)}), Array<Ref<TypeParam>>::Of({child, nullptr}));
    TypeParam loaded;
    loaded.Load(original.ToByteArray());
    EXPECT_THAT(loaded.ToByteArray(), SameBytes(original.ToByteArray()));
    const Ref<Property> plain = loaded.ToProperty();
    EXPECT_THAT(plain->ints.Span(), ElementsAre(1, -1));
    EXPECT_EQ(plain->lngs[0], INT64_MIN);
    EXPECT_THAT(plain->strs.Span(), ElementsAre(String(u"戻る"), String(u"b")));
    EXPECT_THAT(plain->bins[0].Span(), ElementsAre(1, 2, 3));
    EXPECT_EQ(plain->pros[0]->ints[0], 8);
    EXPECT_EQ(plain->pros[0]->strs[0], u"");
    // The null child was written like an empty container, so it loads as an object without
    // elements and not as null.
    EXPECT_EQ(plain->pros[1]->Size(Property::TYPE_INT), 0);
    EXPECT_EQ(loaded.Size(Property::TYPE_PRO), 2);
    EXPECT_EQ(loaded.Size(9), 0);

    // Disposing keeps the two slots; the first block goes from three bytes to none.
    loaded.DisposeBin();
    EXPECT_EQ(loaded.bins.Length(), 2);
    EXPECT_EQ(loaded.bins[0].Length(), 0);
}

TYPED_TEST(PropertyTest, CopiesAndMergesMissingBlocks) {
    TypeParam nested;
    nested.bins = Array<Bytes>(1);
    // New copies nested, and Load below merges into a child whose block is already missing, so
    // both paths must cope with absent bytes.
    TypeParam list(Array<Ref<TypeParam>>::Of({New<TypeParam>(nested)}));
    const Bytes data = list.ToByteArray();
    list.Load(data);
    EXPECT_THAT(list.ToByteArray(), SameBytes(data));
}

TYPED_TEST(PropertyTest, LoadsOverDefaults) {
    const auto merged = [](std::initializer_list<int32_t> stored) {
        TypeParam slots(Ints({10, 11, 12, 13, 14}), Array<String>::Of({u"default"}));
        slots.Load(TypeParam(Ints(stored)).ToByteArray());
        // The stored container has a count of 0 for texts, which leaves the default in place.
        EXPECT_EQ(slots.ToProperty()->strs[0], u"default");
        return slots.ToProperty()->ints;
    };
    // Elements are merged by position. Three stored values replace 10, 11 and 12 and keep 13 and
    // 14; of seven, the last two are dropped because there are five slots.
    EXPECT_THAT(merged({1, 2, 3}).Span(), ElementsAre(1, 2, 3, 13, 14));
    EXPECT_THAT(merged({1, 2, 3, 4, 5, 6, 7}).Span(), ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(merged({}).Span(), ElementsAre(10, 11, 12, 13, 14));

    TypeParam slots(Ints({1}));
    slots.Load(Words({0}));
    // After the 3 come the blocks 9 77, 1 1 5 and 1 1 6. Reading 77 elements for kind 9 would run
    // past the end of the data.
    slots.Load(Words({3, 9, 77, 1, 1, 5, 1, 1, 6}));  // an unknown kind has no elements; the later list wins
    EXPECT_EQ(slots.ToProperty()->ints[0], 6);
    EXPECT_EQ(slots.lngs, nullptr);
}

TYPED_TEST(PropertyTest, CopiesShareNoContainers) {
    TypeParam original(Array<Bytes>::Of({Bytes::Of({1})}),
                       Array<Ref<TypeParam>>::Of({New<TypeParam>(Array<Bytes>::Of({Bytes::Of({2})}))}));
    const TypeParam copy = original;
    original.bins[0][0] = 9;
    original.pros[0]->bins[0][0] = 9;
    EXPECT_EQ(copy.bins[0][0], 1);
    EXPECT_EQ(copy.pros[0]->bins[0][0], 2);
}

TYPED_TEST(PropertyTest, OneKindAlone) {
    TypeParam slots(Ints({1, 2}));
    // The argument is the very field being set, so its values must survive the assignment.
    slots.SetData(slots.ints);  // its own list
    java::io::ByteArrayOutputStream os;
    slots.Write(os, PropertyBase::TYPE_INT);
    java::io::ByteArrayInputStream stream(os.View());
    TypeParam loaded;
    loaded.Read(stream, PropertyBase::TYPE_INT, 2);
    EXPECT_THAT(loaded.ToProperty()->ints.Span(), ElementsAre(1, 2));
}

TYPED_TEST(PropertyTest, DamagedData) {
    // The sizes promise far more than follows, for ints, containers, the bytes of one block and
    // the number of blocks. Each must end in EOFException.
    const struct {
        std::initializer_list<int32_t> words;
    } cut[] = {{{1, 1, INT32_MAX, 5}}, {{1, 0, INT32_MAX}}, {{1, 4, 1, INT32_MAX, 0}}, {{INT32_MAX, 9, 9}}};
    for (const auto& c : cut)
        EXPECT_THROW(TypeParam().Load(Words(c.words)), EOFException);
    // A count of -1 overflows, while a length of -1 for a text or a nested container counts as a
    // missing element.
    EXPECT_THROW(TypeParam().Load(Words({1, 1, -1})), OverflowException);
    EXPECT_THROW(TypeParam().Load(Words({1, 3, 1, -1})), NullReferenceException);
    EXPECT_THROW(TypeParam().Load(Words({1, 0, 1, -1})), NullReferenceException);

    // Starts with an empty container and wraps it 100 times as the single child of another. Each
    // layer is well formed, so it is the depth that Load refuses.
    Bytes nested = Words({0});
    for (int32_t depth = 0; depth < 100; depth++) {
        java::io::ByteArrayOutputStream out;
        out.Write(Words({1, 0, 1}));
        StreamUtil::WriteBlock(out, nested);
        nested = out.ToByteArray();
    }
    EXPECT_THROW(TypeParam().Load(nested), FormatException);
}

// ---- Where they differ

TEST(PropertyKindsTest, SurplusContainers) {
    // The two null children are stored as two empty containers, one more than the targets below
    // have room for. Surplus ints are dropped by all three kinds, but surplus containers are not.
    const Bytes two = Property(Array<Ref<Property>>(2)).ToByteArray();
    Property plain(Array<Ref<Property>>(1));
    plain.Load(two);
    EXPECT_EQ(plain.pros.Length(), 1);
    XProperty masked(Array<Ref<XProperty>>(1));
    EXPECT_THROW(masked.Load(two), IndexOutOfRangeException);
    masked.Load_iOS_OLD(two);
    EXPECT_EQ(masked.pros.Length(), 1);
    SecureProperty older(Array<Ref<SecureProperty>>(1));
    EXPECT_THROW(older.Load(two), IndexOutOfRangeException);
}

TEST(PropertyKindsTest, OldDataMayEndEarly) {
    // Announces five blocks but ends after 0 0 and 1 1 7. Load_iOS_OLD keeps the 7 it has read,
    // where Load insists on the rest.
    const Bytes twoOfFive = Words({5, 0, 0, 1, 1, 7});
    XProperty slots;
    slots.Load_iOS_OLD(twoOfFive);
    EXPECT_EQ(slots.ints[0], 7);
    EXPECT_THROW(slots.Load(twoOfFive), EOFException);
}

TEST(PropertyKindsTest, OlderHoldersAreSetInPlace) {
    const auto holders = SecureInt::Array(2);
    // Both containers keep the given holders without copying them, so what a loads is also seen
    // through b.
    SecureProperty a(holders);
    SecureProperty b(holders);
    a.Load(Property(Ints({1, 2})).ToByteArray());
    EXPECT_EQ(a.ints[1], holders[1]);
    EXPECT_EQ(b.ints[1]->Get(), 2);
    // Load sets values through the existing holder and makes no new one, so an empty slot throws.
    a.ints[0] = nullptr;
    EXPECT_THROW(a.Load(Property(Ints({1})).ToByteArray()), NullReferenceException);
}

TEST(PropertyKindsTest, PlainAndMaskedConvert) {
    XProperty masked(Ints({3}));
    masked.pros = Array<Ref<XProperty>>(1);
    masked.bins = Array<Bytes>::Of({Bytes::Of({1})});
    const Ref<Property> plain = masked.Get();
    // Get hands over the same byte array, so a change through one side shows in the other.
    // Constructing back from plain copies the bytes and turns the null child into a container.
    EXPECT_EQ(plain->bins[0], masked.bins[0]);
    EXPECT_FALSE(plain->pros[0]);
    const XProperty back(*plain);
    EXPECT_EQ(back.ints[0], 3);
    EXPECT_TRUE(back.pros[0]);
    EXPECT_NE(back.bins[0], masked.bins[0]);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
