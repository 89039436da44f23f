/*
 * Checks how money, points, units and plain numbers are written in several languages, by going
 * through a table of calls and expected texts. The language is static state, so it is set before
 * each call and put back after the test.
 */
#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/Language.h"
#include "game/Macro.h"
#include "game/form/MyFormBase.h"
#include "tests/base/teskel/util/text/EmptyPack.h"

namespace tarnwick::form {
namespace {

using velto::common::cfg::Config;
using velto::teskel::util::Language;
using Form = MyFormBase;

class WordingTest : public testing::Test {
protected:
    ~WordingTest() override {
        Config::LANGUAGE = -1;
        Language::InitStaticFields();
    }
    // A code of two letters is a built-in language, Japanese for "ja" and otherwise English. A
    // longer one such as "fr-FR" is an empty language pack on top of English, which brings the
    // rules for numbers without any texts.
    static void Speak(const String& code) {
        Language::InitStaticFields();
        Config::LANGUAGE = code == u"ja" ? Language::JAPANESE : Language::ENGLISH;
        if (code.Length() > 2) velto::teskel::util::SpeakEmptyPack(code);
    }
};

TEST_F(WordingTest, SumsAndNumbersFollowTheLanguage) {
    // The calls are stored as functions, since the language has to be set before they run. Some
    // numbers: 2500000 counts in units of 10'000, which makes 25'000'000'000 or 250億; 12万 is
    // 120'000 and so 120k in English. INT64_MIN has no positive counterpart, so its sign can't
    // simply be turned.
    const struct {
        String language;
        String (*write)();
        String expected;
    } cases[] = {
        {u"en", [] { return Form::YEN(1234567); }, u"1,234,567G"},
        {u"fr-FR", [] { return Form::YEN(1234567); }, u"1 234 567 G"},
        {u"de-DE", [] { return Form::YEN(-123456); }, u"-123.456 G"},
        {u"de-DE", [] { return Macro::YEN(-123456); }, u"-123,456G"},
        {u"en", [] { return Form::YEN(1000, false); }, u"1000G"},
        {u"ja", [] { return Form::YEN(1200, u"\\"); }, u"\\1,200"},
        {u"en", [] { return Form::YEN(u"\\", 1200); }, u"1,200"},
        {u"ja", [] { return Form::YEN(2500000, Form::LT(u"億")); }, u"250億"},
        {u"en", [] { return Form::Comma(INT64_MIN); }, u"-9,223,372,036,854,775,808"},
        {u"en", [] { return Form::Comma(999); }, u"999"},
        {u"en", [] { return Form::POINT(12000, true); }, u"12,000P"},
        {u"zh-CN", [] { return Form::POINT(12000, true); }, u"12,000"},
        {u"ja", [] { return Form::UNI(u"万", 12, true, u','); }, u"12万"},
        {u"en", [] { return Form::UNI(u"万", 12, true, u','); }, u"120k"},
        {u"en", [] { return Form::UNI(u"P", 12345, u'.'); }, u"12.345"},
        {u"ja", [] { return Form::FIXED(1234.5, 2); }, u"1,234.50"},
        {u"ja", [] { return Form::FIXED(-0.0625, 3); }, u"-0.062"},
        {u"en", [] { return Form::FIXED(1234567); }, u"1 234 567"},
        {u"ja", [] { return Form::LT(u"<0>:", 7) + Form::Format(5, 2, u'0'); }, u"7:05"},
    };
    for (const auto& [language, write, expected] : cases) {
        Speak(language);
        EXPECT_EQ(write(), expected);
    }
}

}  // namespace
}  // namespace tarnwick::form
