/*
 * One thread translates and converts a table without pause while the test thread switches the
 * language pack to French, to a refused pack and back to English. Any answer the loader gets must
 * belong wholly to English or wholly to French.
 */
#include <atomic>
#include <thread>

#include "tests/base/teskel/util/text/SmallGame.h"

namespace tarnwick::velto::teskel::util {
namespace {

using LanguageThreadTest = SmallGame;

TEST_F(LanguageThreadTest, ALoaderSeesOneLanguageOrTheOtherAndNeverARefusedOne) {
    Start(JLocale::US);
    std::atomic<bool> done = false;
    std::thread loader([&] {
        while (!done) {
            const String text = Language::LT(u"搭乗口\tはい");
            EXPECT_TRUE(text == u"Gate\tYes" || text == u"Porte\tOui") << text.ToUtf8();
            Language::ConvertLanguagePack(u"airlines.txt", BytesOf(kEnglishAirlines));
        }
    });
    for (int round = 0; round < 5; round++) {
        EXPECT_TRUE(Language::SetLanguagePack(u"fr.csv", nullptr, false));
        EXPECT_FALSE(Load("#3,Tor\n#1,Air\t9"));
        Language::RemoveExpiredTranslateCache();
        EXPECT_TRUE(Language::SetLanguagePack(u"*English", nullptr, false));
    }
    // The flag must be set before the join, as the loader leaves its loop only once it reads true.
    done = true;
    loader.join();
    EXPECT_EQ(Language::LT(u"搭乗口\tはい"), u"Gate\tYes");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
