#include <gmock/gmock.h>

#include "base/teskel/util/collections/FastLinkedList.h"
#include "base/teskel/util/collections/FastVector.h"

namespace tarnwick::velto::teskel::util {
namespace {

using Texts = std::vector<String>;

using testing::ElementsAre;

class Named : public Object {
public:
    explicit Named(int32_t name) : Name(name) {}
    bool Equals(const Object& other) const override { return static_cast<const Named&>(other).Name == Name; }
    int32_t Name;
};

std::vector<String> ElementsOf(const FastVector<String>& vector) {
    Array<String> elements(vector.Size());
    vector.CopyInto(elements);
    return {elements.begin(), elements.end()};
}

FastVector<String> Abc() {
    FastVector<String> vector;
    vector.Add(u"a");
    vector.Add(u"b");
    vector.Add(u"c");
    return vector;
}

TEST(FastVectorTest, GrowsByItsIncrement) {
    FastVector<String> vector;
    std::vector<int32_t> capacities;
    for (int i = 0; i < 5; i++) {
        capacities.push_back(vector.Capacity());
        vector.Add(u"x");
    }
    EXPECT_THAT(capacities, ElementsAre(0, 2, 2, 4, 4));
    EXPECT_TRUE(vector.ToString().EndsWith(u":size=6"));

    FastVector<String> fixed(1, 0);
    fixed.Add(u"x");
    EXPECT_THROW(fixed.Add(u"y"), IndexOutOfRangeException);
}

TEST(FastVectorTest, InsertsAndRemoves) {
    FastVector<String> vector = Abc();
    vector.InsertElementAt(u"x", 1);
    EXPECT_EQ(ElementsOf(vector), Texts({u"a", u"x", u"b", u"c"}));
    vector.RemoveElementAt(0);
    EXPECT_TRUE(vector.Remove(u"b"));
    EXPECT_FALSE(vector.Remove(u"b"));
    EXPECT_EQ(ElementsOf(vector), Texts({u"x", u"c"}));
    EXPECT_THROW(vector.RemoveElementAt(2), IndexOutOfRangeException);

    vector.RemoveAllElementsKeep();
    EXPECT_EQ(vector.Size(), 0);
    EXPECT_EQ(vector.Capacity(), 4);
    EXPECT_EQ(vector.ElementAt(0), u"x");  // what was left in the storage
    vector.Clear();
    EXPECT_EQ(vector.Capacity(), 0);
    EXPECT_THROW(vector.FirstElement(), NullReferenceException);
}

TEST(FastVectorTest, ChangesItsSize) {
    FastVector<String> vector = Abc();
    vector.SetSize(6);
    EXPECT_EQ(vector.Capacity(), 6);
    EXPECT_TRUE(vector.LastElement().IsNull());
    vector.SetSize(1);
    EXPECT_EQ(ElementsOf(vector), Texts({u"a"}));
    EXPECT_EQ(vector.Capacity(), 1);
    vector.RemoveAllElementsKeep();
    vector.TrimToSize();
    EXPECT_EQ(vector.Capacity(), 0);
}

TEST(FastVectorTest, SearchesByEqualityOrIdentity) {
    FastVector<Ref<Named>> vector;
    const auto one = New<Named>(1);
    vector.Add(one);
    vector.Add(New<Named>(2));
    vector.Add(New<Named>(1));
    EXPECT_EQ(vector.IndexOf(New<Named>(1)), 0);
    EXPECT_EQ(vector.LastIndexOf(New<Named>(1)), 2);
    EXPECT_EQ(vector.IndexOfFast(New<Named>(1)), -1);
    EXPECT_EQ(vector.LastIndexOfFast(one), 0);
    EXPECT_EQ(vector.IndexOfFast(one, 1), -1);
}

std::string Walk(const FastLinkedList<int>& list) {
    std::string forward, backward;
    for (const auto* node = list.First; node; node = node->Next)
        forward += static_cast<char>('0' + node->Value);
    for (const auto* node = list.Last; node; node = node->Previous)
        backward.insert(0, 1, static_cast<char>('0' + node->Value));
    EXPECT_EQ(forward, backward);
    EXPECT_EQ(list.Count(), static_cast<int32_t>(forward.size()));
    return forward;
}

TEST(FastLinkedListTest, LinksAndUnlinks) {
    FastLinkedList<int> list;
    EXPECT_EQ(Walk(list), "");
    list.RemoveFirst();
    auto* two = list.AddAfter(nullptr, 2);
    list.AddBefore(nullptr, 1);
    list.AddAfter(nullptr, 4);
    list.AddAfter(two, 3);
    list.AddBefore(two, 5);
    EXPECT_EQ(Walk(list), "15234");
    list.Remove(two);
    list.RemoveFirst();
    list.RemoveLast();
    EXPECT_EQ(Walk(list), "53");
    list.AddLast(5);
    EXPECT_EQ(list.Find(5), list.First);
    EXPECT_EQ(list.FindLast(5), list.Last);
    EXPECT_EQ(list.Find(9), nullptr);
}

TEST(FastLinkedListTest, RecyclesItsNodes) {
    FastLinkedList<int> list;
    auto* first = list.AddLast(1);
    auto* second = list.AddLast(2);
    list.Remove(first);
    EXPECT_EQ(list.AddLast(3), first);
    list.Clear();
    EXPECT_EQ(list.AddLast(4), first);
    EXPECT_EQ(list.AddLast(5), second);
    EXPECT_EQ(Walk(list), "45");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
