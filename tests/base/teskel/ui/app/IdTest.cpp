/*
 * Checks the texts, keys, comparison and stored form of an id, which is a number with an optional
 * class and name.
 */
#include "base/teskel/ui/app/Id.h"

#include <gtest/gtest.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// Built at compile time, so other static objects can use it whatever the order of their start.
constinit const Id TYPE_WAIT{11, u"form.SubForm", u"TYPE_WAIT"};

TEST(IdTest, TextsAndKeys) {
    // The text drops the path before the class, while the key keeps it. Without a name the text is
    // "Unknown" even if the class is there, and the empty id has no key, not "-1".
    const struct {
        Id Subject;
        String Text, Key;
    } cases[] = {
        {Id::Empty, u"Unknown(-1)", u""},
        {TYPE_WAIT, u"SubForm.TYPE_WAIT(11)", u"form.SubForm.11"},
        {Id(4, u"S"), u"Unknown(4)", u"S.4"},
        {Id(4), u"Unknown(4)", u"4"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.Subject.ToString(), c.Text);
        EXPECT_EQ(c.Subject.Key(), c.Key);
    }
}

TEST(IdTest, OnlyTheNumberCounts) {
    EXPECT_EQ(TYPE_WAIT, Id(11, u"form.Other"));
    EXPECT_EQ(TYPE_WAIT, 11);
    EXPECT_NE(TYPE_WAIT, 12);
    EXPECT_TRUE(TYPE_WAIT.Equals(11));
    EXPECT_TRUE(TYPE_WAIT.Equals(Value::Box(Id(11))));
    EXPECT_FALSE(TYPE_WAIT.Equals(u"11"));
}

TEST(IdTest, ComesBackFromARecord) {
    java::io::ByteArrayOutputStream out;
    TYPE_WAIT.Serialize(out);
    java::io::ByteArrayInputStream in(out.ToByteArray());
    Id id;
    id.Deserialize(in);
    EXPECT_EQ(id, TYPE_WAIT);
    // Equality looks at the number alone, so the class and the name have to be compared through
    // the key and the text.
    EXPECT_EQ(id.Key(), TYPE_WAIT.Key());
    EXPECT_EQ(id.ToString(), TYPE_WAIT.ToString());
    EXPECT_EQ(in.Available(), 0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
