// The way of a translator: the pack that the game writes for him, filled in, chosen and played.
#include "base/teskel/form/LanguageSelectForm.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/language/Assets.h"
#include "game/data/flights/CityData.h"
#include "game/form/GameForm.h"
#include "game/trial/LongerTexts.h"
#include "tests/game/GameFixture.h"

namespace tarnwick {
namespace {

using form::SubForm;
using velto::teskel::util::Language;

class TranslatedGameTest : public GameFixture {
protected:
    ~TranslatedGameTest() override { End(); }  // the next game chooses its language anew

    static Bytes BytesOf(const String& text) { return velto::teskel::util::language::EncodeUtf8(text); }
};

TEST_F(TranslatedGameTest, TakesItsOwnTemplate) {
    // Both templates have to be accepted unchanged; if one is refused, the message of the game
    // tells why.
    for (const bool japanese : {false, true}) {
        const auto pack = Language::MakeLangPackTemplate(japanese, Config::APPLI_VERSION);
        EXPECT_TRUE(Language::SetLanguagePack(u"mine", BytesOf(pack.OrgData), false)) << Message().ToUtf8();
    }
}

TEST_F(TranslatedGameTest, CanBePlayedInALanguageThatIsAThirdLonger) {
    constexpr int32_t kLanguageButton = 102, kRow = 2, kThird = 0x20002;
    // The longer pack is loaded first so that it stands in the list of languages. Japanese is
    // chosen after it, so the switch has to come from the player's tap.
    ASSERT_TRUE(Language::SetLanguagePack(u"longer", trial::LongerTexts(), true)) << Message().ToUtf8();
    ASSERT_TRUE(Language::SetLanguagePack(Language::VELTO_JAPANESE, nullptr, true));
    Play("key Return");  // to the menu
    Until([] { return trial::FindControl(kLanguageButton).has_value(); });
    Tap(kLanguageButton);
    ASSERT_TRUE(IsOnTop<velto::teskel::form::LanguageSelectForm>());
    Tap(kRow, kThird);
    EXPECT_EQ(Language::GetLanguageCode(), u"xx");
    EXPECT_LT(velto::teskel::ui::Font().GetFontScale(), 90) << "captions are smaller, so that they fit";

    // The new language must survive a restart, not just hold in the running game.
    Boot();  // as the game asks for
    // The longer texts are stretched English: Continue has 8 letters and becomes 10, with each n
    // doubled.
    EXPECT_EQ(Language::LT(u"続きから"), u"Conntinnue");
    NewGame();
    // Each form is laid out and drawn for ten frames with the longer texts, and must still be the
    // one on show.
    for (const auto* type : {&SubForm::TYPE_CONFIG, &SubForm::TYPE_MANUAL, &SubForm::TYPE_HOTEL_INFO}) {
        forms().Push(New<SubForm>(*type));
        Frames(10);
        EXPECT_TRUE(Shows(*type));
    }
}

TEST_F(TranslatedGameTest, CallsATownThatWasFoundedInJapaneseByItsEnglishName) {
    ASSERT_TRUE(Language::SetLanguagePack(Language::VELTO_ENGLISH, nullptr, false));
    // The name is stored as it was typed in Japanese, and the placeholder has to give the English
    // one without a new game.
    data::CityData::Get(data::CityData::ID_MY).name_ = u"ターンウィック";
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(2);
    EXPECT_EQ(velto::teskel::ui::TextLayout::Replace(u"<city>"), u"Tarnwick");
}

}  // namespace
}  // namespace tarnwick
