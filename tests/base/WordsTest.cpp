// The shared words: what must hold for every text, array, reference and type of the game.
#include <gtest/gtest.h>

#include <cmath>

#include "base/Number.h"
#include "base/TypeInfo.h"

namespace tarnwick {
namespace {

// Null and empty are two values, and null sorts first. Joining treats null as empty text, so even
// two nulls give an empty text and not null, while asking null for its length throws.
TEST(StringTest, NullIsNotEmpty) {
    const String null;
    const String empty = u"";
    EXPECT_NE(null, empty);
    EXPECT_LT(null, empty);
    EXPECT_EQ(null, nullptr);
    EXPECT_THROW(null.Length(), NullReferenceException);
    EXPECT_EQ(empty.Length(), 0);
    EXPECT_EQ(null + null, u"");
    EXPECT_EQ(null + u"a", u"a");
}

TEST(StringTest, MovedFromTextIsNull) {
    String text(std::u16string(u"gate"));
    const String taken = std::move(text);
    EXPECT_EQ(taken, u"gate");
    EXPECT_TRUE(text.IsNull());  // NOLINT: that is the promise
}

// Each case is decoded and encoded again. Damaged bytes don't come back as they were, hence the
// third column: every U+FFFD put in for them is written as EF BF BD.
TEST(StringTest, Utf8) {
    const struct {
        std::string bytes;
        String text;
        std::string back;
    } cases[] = {
        {"abc", u"abc", "abc"},
        {"\xE6\x88\xBB\xE3\x82\x8B", u"戻る", "\xE6\x88\xBB\xE3\x82\x8B"},
        {"\xF0\x9F\x9B\xAB", u"\U0001F6EB", "\xF0\x9F\x9B\xAB"},
        {"a\x80z", u"a\uFFFDz", "a\xEF\xBF\xBDz"},
        {"\xE3\x82", u"\uFFFD", "\xEF\xBF\xBD"},                                          // cut short
        {"\xC0\xAF", u"\uFFFD\uFFFD", "\xEF\xBF\xBD\xEF\xBF\xBD"},                        // overlong
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD", "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD"},  // a lone surrogate
    };
    for (const auto& c : cases) {
        EXPECT_EQ(String::FromUtf8(c.bytes), c.text);
        EXPECT_EQ(c.text.ToUtf8(), c.back);
    }
    // Half of a surrogate pair can't stand in a literal as an escape, so the text is built from
    // the bare unit. It has no UTF-8 form and becomes one U+FFFD.
    EXPECT_EQ(String(std::u16string(1, char16_t{0xD83D})).ToUtf8(), "\xEF\xBF\xBD");
}

TEST(StringTest, CutsSearchesAndJoins) {
    const String text = u"runway 09/27";
    EXPECT_EQ(text.Substring(7, 2), u"09");
    // The text has 12 units, and 5 + 8 = 13 reaches past its end. That throws; the part isn't
    // shortened to what is there.
    EXPECT_THROW(text.Substring(5, 8), ArgumentOutOfRangeException);
    EXPECT_EQ(text.IndexOf(u'/'), 9);
    // "way" begins at 3, so a search from 4 misses it although its last letters lie behind the
    // start.
    EXPECT_EQ(text.IndexOf(u"way", 4), -1);
    EXPECT_EQ(text.Replace(u"0", u"zero"), u"runway zero9/27");
    EXPECT_EQ(String(u" \u3000a b\t").Trim(), u"a b");
    // Separators at the ends count too: an empty part, "a" and another empty part.
    EXPECT_EQ(String(u",a,").Split(u',').size(), 3u);
    EXPECT_EQ(String(u"Ünit Ａ Жук").ToLower(), u"ünit ａ жук");
    EXPECT_EQ(String(u"ｅžя").ToUpper(), u"ＥŽЯ");
    EXPECT_EQ(String(u"ƯỚC ΆΩΎ ҐӘ Ÿ").ToLower(), u"ước άωύ ґә ÿ");
    // The ß stays, as its capital form would take two letters; the mapping here goes letter by
    // letter.
    EXPECT_EQ(String(u"ước άωύ ґә ÿß").ToUpper(), u"ƯỚC ΆΩΎ ҐӘ Ÿß");
}

TEST(StringTest, EditsFillsAndSearchesParts) {
    const String text = u"abcabc";
    // The third argument is a count of units and not an end: 0 and 2 cover only units 0 and 1, and
    // the first c is at 2.
    EXPECT_EQ(text.IndexOf(u'c', 0, 2), -1);
    // A match must lie wholly within the range. Units 1 to 3 just hold the "ca" at 2 and 3.
    EXPECT_EQ(text.IndexOf(u"ca", 1, 3), 2);
    // Backward searches start at the given index and go down, so from 2 the nearest a is at 0.
    EXPECT_EQ(text.LastIndexOf(u'a', 2), 0);
    EXPECT_EQ(text.LastIndexOf(u"ab", 3), 0);  // the second one ends behind it
    // Counts run backward as well: from 5, two units are 5 and 4, and the last a is at 3.
    EXPECT_EQ(text.LastIndexOf(u'a', 5, 2), -1);
    EXPECT_THROW(text.LastIndexOf(u'a', 6), ArgumentOutOfRangeException);
    // The order of the letters sought doesn't matter, only their place in the text: b at 1 comes
    // before c at 2.
    EXPECT_EQ(text.IndexOfAny(u"xcb"), 1);
    EXPECT_EQ(text.LastIndexOfAny(u"xab"), 4);
    EXPECT_EQ(text.IndexOfAny(u"ab", 2), 3);
    EXPECT_EQ(text.IndexOfAny(u"ab", 2, 1), -1);
    EXPECT_EQ(text.LastIndexOfAny(u"ab", 3), 3);
    EXPECT_EQ(text.LastIndexOfAny(u"ab", 2, 1), -1);

    using enum StringComparison;
    EXPECT_EQ(text.IndexOf(u"CA", Ordinal), -1);
    EXPECT_EQ(text.IndexOf(u"CA", OrdinalIgnoreCase), 2);
    EXPECT_EQ(text.IndexOf(u"AB", 1, OrdinalIgnoreCase), 3);
    // Units 1 to 3 end with the a at 3, so its "ab" doesn't fit. Without the count, the line above
    // finds it.
    EXPECT_EQ(text.IndexOf(u"AB", 1, 3, OrdinalIgnoreCase), -1);
    EXPECT_EQ(text.LastIndexOf(u"AB", OrdinalIgnoreCase), 3);
    EXPECT_EQ(text.LastIndexOf(u"AB", 3, OrdinalIgnoreCase), 0);
    EXPECT_EQ(text.LastIndexOf(u"AB", 5, 2, OrdinalIgnoreCase), -1);
    EXPECT_TRUE(text.StartsWith(u"AbC", OrdinalIgnoreCase));
    EXPECT_FALSE(text.EndsWith(u"AbC", Ordinal));
    EXPECT_TRUE(text.EndsWith(u"AbC", OrdinalIgnoreCase));
    EXPECT_TRUE(text.Equals(u"ABCABC", OrdinalIgnoreCase));
    EXPECT_FALSE(text.Equals(nullptr, OrdinalIgnoreCase));

    // An index equal to the length is allowed here and appends, whereas LastIndexOf() above
    // refuses it as a start.
    EXPECT_EQ(text.Insert(6, u"d"), u"abcabcd");
    // The second number is a count: units 1 to 4 go, which leaves the first a and the last c.
    EXPECT_EQ(text.Remove(1, 4), u"ac");
    EXPECT_EQ(text.Remove(4), u"abca");
    EXPECT_THROW(text.Remove(4, 3), ArgumentOutOfRangeException);
    EXPECT_EQ(String(u" a ").TrimStart(), u"a ");
    EXPECT_EQ(String(u" a ").TrimEnd(), u" a");
    EXPECT_EQ(String(u"  ").TrimEnd(), u"");
    EXPECT_EQ(String(u"--a-").Trim(u"-"), u"a");
    // The number is the width of the whole result, so two zeros are added. A text that is already
    // wider, as in the next line, stays as it is.
    EXPECT_EQ(String(u"７").PadLeft(3, u'0'), u"00７");
    EXPECT_EQ(text.PadRight(4), text);
    EXPECT_THROW(text.PadRight(INT32_MIN), ArgumentOutOfRangeException);  // and asks for no gigabytes

    // The limit counts parts, and the last one keeps the rest with its separators. A limit of 0
    // therefore leaves no parts at all.
    EXPECT_EQ(String(u"a,b,c").Split(u',', 2), (std::vector<String>{u"a", u"b,c"}));
    EXPECT_TRUE(text.Split(u',', 0).empty());
    EXPECT_EQ(String(u"a,b;;c").SplitAny(u",;"), (std::vector<String>{u"a", u"b", u"", u"c"}));
    // Without separators, null or empty, white space cuts. The blank and the tab after "a" are two
    // cuts with an empty part between them.
    for (const String& none : {String(), String(u"")})
        EXPECT_EQ(String(u" a \tb").SplitAny(none), (std::vector<String>{u"", u"a", u"", u"b"}));

    using enum StringSplitOptions;
    const String list = u"--a-->b----c--";
    const std::vector<String> ends{u"-->", u"--", u""};
    // At each place the separators are tried in their order, so "-->" has to come before "--", or
    // the second part would leave ">b" behind. The empty separator never cuts. The four dashes are
    // two cuts and give the empty part in the middle.
    EXPECT_EQ(list.Split(ends), (std::vector<String>{u"", u"a", u"b", u"", u"c", u""}));
    EXPECT_EQ(list.Split(ends, INT32_MAX, RemoveEmptyEntries), (std::vector<String>{u"a", u"b", u"c"}));
    // Empty parts that are dropped don't use up the limit: a and b are the first two, the empty
    // part before c is skipped, and the third keeps its trailing dashes.
    EXPECT_EQ(list.Split(ends, 3, RemoveEmptyEntries), (std::vector<String>{u"a", u"b", u"c--"}));
    // With a limit of 1 nothing is cut, so the dashes at both ends stay even though empty parts
    // are to be dropped.
    EXPECT_EQ(list.Split(ends, 1, RemoveEmptyEntries), std::vector<String>{list});
    EXPECT_TRUE(String(u",,").Split(u',', INT32_MAX, RemoveEmptyEntries).empty());
    const Array<char16_t> units = text.ToCharArray();
    text.CopyTo(1, units, 4, 2);
    EXPECT_EQ(String(std::u16string(units.begin(), units.end())), u"abcabc");
    // Three units from index 4 would need seven places in an array of six.
    EXPECT_THROW(text.CopyTo(0, units, 4, 3), ArgumentOutOfRangeException);
}

TEST(StringTest, Numbers) {
    EXPECT_EQ(String::Of(int64_t{INT64_MIN}), u"-9223372036854775808");
    EXPECT_EQ(String::Of(3.0f), u"3");
    // A float is written with the digits that a float needs. Widened to a double first, it would
    // show the error of its binary form, as -0.10000000149.
    EXPECT_EQ(String::Of(-0.1f), u"-0.1");
    EXPECT_EQ(String::Of(0.1), u"0.1");
    EXPECT_EQ(String::Of(true), u"True");
}

// Fractions are cut off toward zero and finite values beyond the range stop at its nearer limit.
// NaN gives 0. Positive infinity is the odd one: it gives the lowest number, although 3e9 gives
// the highest.
TEST(NumberTest, TruncatesWithDefinedLimits) {
    EXPECT_EQ(ToInt(-2.9), -2);
    EXPECT_EQ(ToInt(NAN), 0);
    EXPECT_EQ(ToInt(3e9), INT32_MAX);
    EXPECT_EQ(ToInt(INFINITY), INT32_MIN);
    EXPECT_EQ(ToLong(9.3e18), INT64_MAX);
    EXPECT_EQ(ToLong(-INFINITY), INT64_MIN);
    // The true quotient, 2147483648, is one more than an int32_t holds, and the plain C++
    // operators leave both cases undefined. Here the quotient wraps to INT32_MIN and the remainder
    // is 0.
    EXPECT_EQ(Div(INT32_MIN, -1), INT32_MIN);
    EXPECT_EQ(Mod(INT32_MIN, -1), 0);
    EXPECT_THROW(Div(1, 0), DivideByZeroException);
}

// Copying an array copies the reference, so a write through one is seen through the other.
// Equality asks whether both are the same array: a clone with equal content differs. An array made
// without a length is null, and so is one that was moved from.
TEST(ArrayTest, IsSharedAndChecked) {
    Array<int32_t> a(3);
    const Array<int32_t> same = a;
    a[1] = 7;
    EXPECT_EQ(same[1], 7);
    EXPECT_EQ(a, same);
    EXPECT_NE(a, a.Clone());
    EXPECT_THROW(a[3], IndexOutOfRangeException);
    EXPECT_THROW(a[-1], IndexOutOfRangeException);
    EXPECT_THROW(Array<int32_t>()[0], NullReferenceException);
    EXPECT_THROW(Array<int32_t>(-1), OverflowException);
    const Array<int32_t> taken = std::move(a);
    EXPECT_THROW(a[1], NullReferenceException);  // NOLINT: that is the promise
}

// The gap between 1 and 4 is needed below, where 2 must be a value without a name.
enum class Side { Land = 1, Air = 4 };
const EnumTable& EnumOf(Side) {
    static const EnumTable table{u"test.Side", {{u"Land", 1}, {u"Air", 4}}};
    return table;
}

class Belt : public Object {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Belt>(u"test.Belt").Field<&Belt::length>(u"length");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    int16_t length = 5;
};

class Carousel : public Belt {
public:
    static const TypeInfo& Type() {
        // Naming the base type here is what lets a search in Carousel find the length field of
        // Belt, and what makes Is() true for it.
        static const TypeInfo type = TypeInfo::Class<Carousel>(u"test.Carousel", &Belt::Type())
                                         .Field<&Carousel::side>(u"side")
                                         .Field<&Carousel::next>(u"next")
                                         .Field<&Carousel::bags>(u"bags");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    Side side = Side::Land;
    Ref<Belt> next;
    Array<String> bags;
};

TEST(RefTest, NullAndForeignObjectsAreErrors) {
    Ref<Belt> belt;
    EXPECT_THROW(belt->length++, NullReferenceException);
    // Objects are counted for the whole program, so only the difference matters: one more while
    // belt holds the carousel, and none once it is let go, with the temporaries of the lines
    // between gone as well.
    const int64_t before = Object::Living();
    belt = New<Carousel>();
    EXPECT_EQ(Object::Living(), before + 1);
    EXPECT_TRUE(As<Carousel>(belt));
    EXPECT_THROW(Cast<Carousel>(New<Belt>()), InvalidCastException);
    EXPECT_EQ(RefTo(belt.Get()), belt);
    belt = nullptr;
    EXPECT_EQ(Object::Living(), before);
}

TEST(TypeInfoTest, ReachesFieldsByName) {
    // Types are found by name only among those registered, so this comes before the first Find().
    Types::Register({&Belt::Type(), &Carousel::Type()});
    const TypeInfo* type = Types::Find(u"test.Carousel");
    ASSERT_TRUE(type);
    EXPECT_EQ(Types::Find(u"test.Nothing"), nullptr);
    EXPECT_TRUE(type->Is(Belt::Type()));
    EXPECT_FALSE(Belt::Type().Is(*type));
    EXPECT_EQ(type->SimpleName(), u"Carousel");

    const Ref<Object> object = type->Create();
    // Gives the type of a field and its address within this one object. The type does the reading
    // and writing, as the address alone doesn't tell what lies there.
    const auto field = [&](const String& name) {
        const FieldInfo* info = type->FindField(name);
        return std::pair(&info->Type(), info->Address(*object));
    };
    const auto [lengthType, length] = field(u"length");
    // A number of another width is accepted if it fits, and is read back as the field's own
    // int16_t. 70000 is beyond 32767 and throws, which leaves the -7000 in place.
    lengthType->Set(length, Value(int64_t{-7000}));
    EXPECT_EQ(lengthType->Get(length), Value(int16_t{-7000}));
    EXPECT_THROW(lengthType->Set(length, Value(70000)), InvalidCastException);
    EXPECT_EQ(Cast<Belt>(object)->length, -7000);

    const auto [sideType, side] = field(u"side");
    sideType->Set(side, sideType->Names->Parse(u"Air"));
    EXPECT_EQ(Cast<Carousel>(object)->side, Side::Air);
    // A value without a name is written as its number. Parsing takes numbers too, with blanks
    // around them and even if no name belongs to them; any other word throws.
    EXPECT_EQ(sideType->Names->NameOf(2), u"2");
    EXPECT_EQ(sideType->Names->Parse(u" -3 "), -3);
    EXPECT_THROW(sideType->Names->Parse(u"Sea"), ArgumentException);

    const auto [nextType, next] = field(u"next");
    nextType->Set(next, New<Belt>());
    EXPECT_THROW(nextType->Set(next, New<Object>()), InvalidCastException);
    EXPECT_EQ(nextType->FullName, u"test.Belt");

    const auto [bagsType, bags] = field(u"bags");
    EXPECT_EQ(bagsType->FullName, u"System.String[]");
    // A length of -1 means that the array is null, which 0 couldn't tell from an empty one.
    // Renew() then puts an array of two in the field, so that At() has an element to give.
    EXPECT_EQ(bagsType->Elements->Length(bags), -1);
    bagsType->Elements->Renew(bags, 2);
    bagsType->Element->Set(bagsType->Elements->At(bags, 1), Value(u"blue"));
    EXPECT_EQ(Cast<Carousel>(object)->bags[1], u"blue");
}

TEST(ValueTest, KeepsTypeAndContent) {
    // The type is part of a value, so an int32_t and an int64_t of 1 differ. A null text, however,
    // equals the value that holds nothing.
    EXPECT_NE(Value(1), Value(int64_t{1}));
    EXPECT_EQ(Value(String()), Value());
    EXPECT_EQ(Value(u"a"), Value(String(std::u16string(u"a"))));
    EXPECT_THROW(Value(1).As<String>(), InvalidCastException);
    EXPECT_EQ(Value(2.5).ToLong(), 2);
    EXPECT_EQ(Value().ToString(), u"null");
    const auto numbers = Array<int32_t>::Of({1, 2});
    // What comes out is the same array and not a copy, since arrays are equal only then.
    EXPECT_EQ(Value::Box(numbers).As<Array<int32_t>>(), numbers);
    EXPECT_FALSE(Value::Box(numbers).Is<Array<int64_t>>());
    // An array would become `true`, and a letter its number.
    static_assert(!std::is_constructible_v<Value, int32_t[3]> && !std::is_constructible_v<Value, char16_t>);
}

TEST(ExceptionTest, TellsWhatCausedIt) {
    try {
        try {
            throw FormatException(u"no number: 12a");
        } catch (...) {
            // The cause has to be taken inside the handler, as std::current_exception() gives null
            // outside one. ToString() adds it as an indented line, while what() has the outer
            // message alone.
            throw InvalidOperationException(u"bad table", std::current_exception());
        }
    } catch (const Exception& e) {
        EXPECT_EQ(e.ToString(),
                  u"InvalidOperationException: bad table\n  caused by FormatException: no number: 12a");
        EXPECT_STREQ(e.what(), "bad table");
    }
}

}  // namespace
}  // namespace tarnwick
