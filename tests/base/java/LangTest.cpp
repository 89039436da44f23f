// Texts, threads and the machine around the game.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "base/java/lang/JMath.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/java/lang/StringEx.h"
#include "base/java/native/JavaPlugin.h"
#include "base/java/util/JLocale.h"
#include "base/java/util/JTimeZone.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/device/Device.h"

namespace tarnwick::java {
namespace {

using lang::JMath;
using lang::JString;
using lang::JSystem;
using lang::JThread;
using lang::StringEx;
using native::JavaPlugin;

TEST(JStringTest, ReadsBytesInTheirEncoding) {
    // A byte order mark is dropped, and in UTF-16 it also sets the byte order, which is otherwise
    // little-endian. Shift_JIS follows the Windows table: 5C stays a backslash, 87 40, ED 40 and
    // FA 40 have characters, and 81 60 is the full-width tilde. There 80 and the pair 81 7F become
    // one NUL each, while ASCII and JIS put U+FFFD. In JIS the escape sequences switch the
    // character set; a pair from an unsupported set gives one U+FFFD, and the next escape sets
    // things right again.
    const struct {
        Bytes bytes;
        String encoding;
        String text;
    } cases[] = {
        {Bytes::Of({0xEF, 0xBB, 0xBF, 0x41}), u"UTF-8", u"A"},
        {Bytes::Of({0xEF, 0xBB, 0xBF}), u"UTF-8", u""},
        {Bytes(0), u"UTF-8", u""},
        {Bytes::Of({0x82, 0xA0, 0x5C, 0xA1, 0x87, 0x40}), u"shift_jis", u"あ\\｡①"},
        {Bytes::Of({0xED, 0x40, 0xFA, 0x40, 0x81, 0x60}), u"Shift_JIS", u"纊ⅰ～"},
        {Bytes::Of({0x80, 0x81, 0x7F}), u"Shift_JIS", String(std::u16string(2, u'\0'))},
        {Bytes::Of({0x42, 0x30, 0x41, 0x00}), u"UTF-16", u"あA"},
        {Bytes::Of({0xFE, 0xFF, 0x30, 0x42}), u"UTF-16", u"あ"},
        {Bytes::Of({0x41, 0xC3}), u"ASCII", u"A\uFFFD"},
        {Bytes::Of({0x1B, '$', 'B', 0x24, 0x22, 0x30, 0x21, 0x1B, '(', 'I', 0x31, 0x1B, '(', 'B', 'a'}),
         u"JIS", u"あ亜ｱa"},
        {Bytes::Of({0x1B, '$', '(', 'D', 0x30, 0x21, 0x1B, '$', 'B', 0x30, 0x21}), u"JIS", u"\uFFFD亜"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(JString::New(c.bytes, c.encoding), c.text) << c.text.ToUtf8();
    // A first byte with nothing after it throws, unlike a pair that has no character.
    EXPECT_THROW(JString::New(Bytes::Of({0x41, 0x82}), u"Shift_JIS"), ArgumentOutOfRangeException);
    EXPECT_THROW(JString::New(Bytes(1), u"KLINGON"), ArgumentException);
    // Start 2 and count 2 would need four bytes.
    EXPECT_THROW(JString::New(Bytes(3), 2, 2), ArgumentOutOfRangeException);
    // Bytes() is null, whereas Bytes(0) in the table is merely empty.
    EXPECT_THROW(JString::New(Bytes()), NullReferenceException);
}

TEST(JStringTest, WritesWhatItReads) {
    // The half-width letters and the last character survive Shift_JIS only if writing knows the
    // same extensions as reading.
    const String text = u"空港 Tokyo ﾊﾈﾀﾞ 髙";
    for (const String& encoding : {String(u"UTF-8"), String(u"Shift_JIS"), String(u"UTF-16")})
        EXPECT_EQ(JString::New(StringEx::GetBytes(text, encoding), encoding), text) << encoding.ToUtf8();
    EXPECT_EQ(JString::New(StringEx::GetBytes(u"aé", u"ASCII")), u"a?");
    EXPECT_TRUE(StringEx::GetBytes(nullptr).IsNull());
}

TEST(JStringTest, ValuesAsText) {
    // Capitalised, where Java itself would write true.
    EXPECT_EQ(JString::ValueOf(true), u"True");
    EXPECT_EQ(JString::ValueOf(u'搭'), u"搭");
    EXPECT_EQ(JString::ValueOf(-7), u"-7");
    // A null object gives the word, not a null string.
    EXPECT_EQ(JString::ValueOf(Ref<Object>()), u"null");
    // The last number is a count, not an end: an end of 2 would give just b.
    EXPECT_EQ(JString::ValueOf(Array<char16_t>::Of({u'a', u'b', u'c'}), 1, 2), u"bc");
}

TEST(StringExTest, PositionsAndComparisons) {
    // The second position is an end and is left out, as in Java.
    EXPECT_EQ(StringEx::SubstringJ(u"abcdef", 2, 4), u"cd");
    EXPECT_THROW(StringEx::SubstringJ(u"abcdef", 4, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(StringEx::CharAt(u"abc", 3), ArgumentOutOfRangeException);
    EXPECT_TRUE(StringEx::StartsWith(u"abc", u"bc", 1));
    EXPECT_FALSE(StringEx::StartsWith(u"abc", u"bcd", 1));
    // An empty prefix fits even beyond the end of the text.
    EXPECT_TRUE(StringEx::StartsWith(u"abc", u"", 9));
    // Searches backwards from position 2, so the b at 3 is not seen.
    EXPECT_EQ(StringEx::LastIndexOf(u"abab", u'b', 2), 1);
    EXPECT_TRUE(StringEx::EqualsIgnoreCase(nullptr, nullptr));
    EXPECT_FALSE(StringEx::EqualsIgnoreCase(u"a", nullptr));
    EXPECT_TRUE(StringEx::EqualsIgnoreCase(u"ABC", u"abc"));
    EXPECT_FALSE(StringEx::EqualsIgnoreCase(u"ABC", u"abcd"));
}

TEST(JMathTest, EdgesOfTheRange) {
    // Its positive counterpart, 2147483648, does not fit into 32 bits.
    EXPECT_EQ(JMath::Abs(INT32_MIN), INT32_MIN);
    // With crossed limits the lower one wins: 5 is below 10, so the answer is 10.
    EXPECT_EQ(JMath::Clamp(5, 10, 0), 10);
    EXPECT_EQ(JMath::Max(int64_t{1} << 40, 3), int64_t{1} << 40);
    EXPECT_EQ(JMath::Min(2, 1.5f), 1.5f);
}

TEST(JSystemTest, CopiesOverlappingRanges) {
    const auto right = Array<int32_t>::Of({1, 2, 3, 4, 5});
    // Copied one by one from the front, this would spread the first 1 over the whole array. The
    // copy back to the left has the same trouble from the other end.
    JSystem::Arraycopy(right, 0, right, 1, 4);
    EXPECT_THAT(right.Span(), testing::ElementsAre(1, 1, 2, 3, 4));
    JSystem::Arraycopy(right, 1, right, 0, 4);
    EXPECT_THAT(right.Span(), testing::ElementsAre(1, 2, 3, 4, 4));
    EXPECT_THROW(JSystem::Arraycopy(right, 2, right, 0, 4), ArgumentException);
    EXPECT_THROW(JSystem::Arraycopy(right, 0, right, 0, -1), ArgumentException);
    // A null array is refused even when nothing is to be copied.
    EXPECT_THROW(JSystem::Arraycopy(right, 0, Array<int32_t>(), 0, 0), ArgumentException);
}

TEST(JSystemTest, KnowsTheDevice) {
    EXPECT_EQ(JSystem::GetProperty(u"Platform"), JSystem::GetProperty(u"microedition.platform"));
    EXPECT_FALSE(JSystem::GetProperty(u"Platform").IsNull());
    // Names are case-sensitive, and an unknown one gives null.
    EXPECT_TRUE(JSystem::GetProperty(u"platform").IsNull());
}

TEST(JavaPluginTest, OffsetsOfZones) {
    // Standard time all year: New York is -5 hours and Dublin 0. Offsets need not be whole hours,
    // as Kathmandu's 5:45 is 20,700,000. The sign in Etc names is reversed, so GMT-14 lies east.
    // Unknown, cut-off and empty names give 0.
    const struct {
        String zone;
        int32_t millis;
    } cases[] = {{u"Asia/Tokyo", 32'400'000},
                 {u"UTC", 0},
                 {u"America/New_York", -18'000'000},
                 {u"Asia/Kathmandu", 20'700'000},
                 {u"Europe/Dublin", 0},
                 {u"Australia/Sydney", 36'000'000},
                 {u"America/Caracas", -16'200'000},
                 {u"Mideast/Riyadh88", 11'220'000},
                 {u"Etc/GMT-14", 50'400'000},
                 {u"Asia/Nowhere", 0},
                 {u"America/New", 0},
                 {u"", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(JavaPlugin::GetUtcOffset(c.zone), c.millis) << c.zone.ToUtf8();
}

TEST(JavaPluginTest, WorkersLearnThePlaceWithoutWaiting) {
    struct Abroad : host::Device {
        std::string Language() override { return "en"; }
        std::string Country() override { return "GB"; }
        std::string TimeZone() override { return "Europe/London"; }
    } abroad;
    host::Device::Install(&abroad);
    velto::teskel::ui::IApplication::SetUiThread();
    // Reads the device on this thread and keeps the answers, so that workers need not ask it.
    JavaPlugin::Init();
    String zone;
    JThread worker([&] { zone = util::JTimeZone::GetDefault()->GetID(); });
    worker.Start();
    worker.Join();  // would wait for ever if the worker asked this thread
    EXPECT_EQ(zone, u"Europe/London");
    EXPECT_EQ(util::JLocale::GetDefault().ToString(), u"en-GB");

    // The device is a local of this test and must be taken out before it goes. The second Init
    // then replaces the zone that was kept.
    host::Device::Install(nullptr);
    JavaPlugin::Init();
    EXPECT_EQ(JavaPlugin::GetDefaultTimeZone(), String::FromUtf8(host::Device::Current().TimeZone()));
    EXPECT_EQ(util::JLocale::GetDefault().ToString(), u"en-GB");  // chosen once
}

}  // namespace
}  // namespace tarnwick::java
