/*
 * Checks where MiddleOfName parts a name, by taking the bar out of each sample and putting it back
 * at the answer: 機|長 is passed as 機長 and must give 1.
 */
#include "base/teskel/util/text/Phrases.h"

#include <gtest/gtest.h>

#include "base/String.h"

namespace tarnwick::velto::teskel::util {
namespace {

TEST(NameTest, IsPartedBetweenItsWords) {
    const String names[] = {u"パフィンの|パット", u"カワウソの|オリー", u"タクシー|運転手",
                            u"バグパイプ|吹き",   u"ライフ|セーバー",   u"機|長"};
    for (const String& parted : names) {
        const String name = parted.Replace(u"|", u"");
        const auto middle = static_cast<int32_t>(MiddleOfName(name.View()));
        EXPECT_EQ((name.Substring(0, middle) + u"|" + name.Substring(middle)).ToUtf8(), parted.ToUtf8());
    }
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
