#include "base/teskel/util/collections/EnumArray.h"

#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::teskel::util {
namespace {

using testing::ElementsAre;

enum class Exam { None = -1, Service = 0, Safety = 1, Comfort = 3 };
const EnumTable& EnumOf(Exam) {
    static const EnumTable table{u"test.Exam",
                                 {{u"None", -1}, {u"Service", 0}, {u"Safety", 1}, {u"Comfort", 3}}};
    return table;
}

Array<int32_t> MakeInts(std::initializer_list<int32_t> values) {
    return Array<int32_t>::Of(values);
}

TEST(EnumArrayTest, HasASlotForEachValue) {
    EnumInts<Exam> scores(MakeInts({5, 6, 7, 8, 9}));
    EXPECT_EQ(scores.Length(), 4);
    EXPECT_EQ(scores[Exam::Comfort], 8);
    EXPECT_THROW(scores[Exam::None], IndexOutOfRangeException);
    EXPECT_THROW(scores[4], IndexOutOfRangeException);

    EnumInts<Exam> copy = scores;
    copy[Exam::Safety] = 0;
    EXPECT_EQ(scores[1], 6);
    copy.Clear();
    EXPECT_THAT(copy.ToArray().Span(), ElementsAre(0, 0, 0, 0));

    const auto own = MakeInts({1, 2, 3, 4, 5});
    auto adopted = EnumInts<Exam>::Adopt(own);
    own[4] = 50;
    EXPECT_EQ(adopted[4], 50);
    EXPECT_THROW(adopted.Clone(), IndexOutOfRangeException);
}

TEST(EnumArrayTest, StoredTablesMayBeShorterOrLonger) {
    java::io::ByteArrayOutputStream out;
    EnumInts<Exam>(MakeInts({10, 20, 30, 40})).Serialize(out);
    EXPECT_THAT(out.View(), ElementsAre(0, 0, 0, 4, 0, 0, 0, 10, 0, 0, 0, 20, 0, 0, 0, 30, 0, 0, 0, 40));

    EnumInts<Exam> scores(MakeInts({1, 2, 3, 4}));
    java::io::ByteArrayInputStream shorter(Bytes::Of({0, 0, 0, 2, 0, 0, 0, 8, 0, 0, 0, 9}));
    scores.Deserialize(shorter);
    EXPECT_THAT(scores.ToArray().Span(), ElementsAre(8, 9, 3, 4));
    out.Reset();
    EnumInts<Exam>::Adopt(MakeInts({1, 1, 1, 1, 1})).Serialize(out);
    java::io::ByteArrayInputStream longer(out.ToByteArray());
    scores.Deserialize(longer);
    EXPECT_THAT(scores.ToArray().Span(), ElementsAre(1, 1, 1, 1));
    EXPECT_EQ(longer.Available(), 0);

    out.Reset();
    EnumStrs<Exam> names;
    names[Exam::Safety] = u"安全";
    names.Serialize(out);
    java::io::ByteArrayInputStream in(out.ToByteArray());
    EnumStrs<Exam> read;
    read.Init(u"?");
    read.Deserialize(in);
    EXPECT_EQ(read[1], u"安全");
    EXPECT_EQ(read[0], nullptr);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
