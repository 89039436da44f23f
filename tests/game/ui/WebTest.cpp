/*
 * Builds the server addresses from fixed settings and compares them as whole texts, so the order
 * of the parameters counts too. No connection is made.
 */
#include "game/ui/Web.h"

#include <gtest/gtest.h>

#include "base/Finally.h"
#include "base/Value.h"
#include "base/common/cfg/Config.h"

namespace tarnwick::ui {
namespace {

using velto::common::cfg::Config;

TEST(WebTest, AddressesSayWhatTheyKnow) {
    // Config is shared by the whole process. The old settings are copied here and put back on
    // leaving the test, even after a failure.
    const Finally restore([before = Config::All()] { Config::Create(&before); });
    Config::APPLI_VERSION = 154;
    Config::URL_REGIST = u"regist?&pid=7";
    Config::URL_REGIST_SCORE = u"regist_score?&pid=7";
    Config::URL_GET_SCORE = u"get_score?&pid=7";
    Config::URL_RANKING = u"ranking?&pid=7";
    const struct {
        String address, expected;
    } cases[] = {
        {Web::CgiRegistURL(u"1", u"2"), u"regist?&pid=7&ver=154&cm=1&r=2"},
        {Web::CgiRegistURL(nullptr, u""), u"regist?&pid=7&ver=154&r="},
        {Web::CgiRegistScoreURL(u"1", u"2", u"3"), u"regist_score?&pid=7&ver=154&m=1&s=2&r=3"},
        {Web::CgiGetScoreURL(u"1"), u"get_score?&pid=7&ver=154&m=1"},
        {Web::CgiRankingURL(u"1", nullptr, u"3"), u"ranking?&pid=7&ver=154&m=1&p=3"},
    };
    // A null argument drops its parameter altogether, while an empty one stays as "r=".
    for (const auto& c : cases)
        EXPECT_EQ(c.address, c.expected);

    Config::REGIST_ENABLE = false;  // nobody is asked
    const Bytes answer = Web::CgiRegist(u"1", u"2");
    // With registration switched off the answer is made up locally: a 1 and, on the next line, the
    // version set above.
    EXPECT_EQ(std::string(answer.begin(), answer.end()), "1\n154");
}

}  // namespace
}  // namespace tarnwick::ui
