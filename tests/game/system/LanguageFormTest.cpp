// The game's own form for the choice of the language.
#include "game/system/form/LanguageForm.h"

#include <chrono>
#include <thread>

#include "base/teskel/form/LanguageSelectForm.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::system::form {
namespace {

using tarnwick::form::SubForm;
using velto::framework::system::form::LanguageChoice;
using velto::teskel::form::LanguageSelectForm;
using velto::teskel::util::Language;

class GameLanguageFormTest : public GameFixture {
protected:
    ~GameLanguageFormTest() override { End(); }  // the next game chooses its language anew

    // Answers as the language panel would.
    void Answer(int32_t answer, const String& text) {
        forms().Push(New<LanguageForm>());
        Frames(3);
        const auto list = As<LanguageSelectForm>(forms().GetTopForm());
        ASSERT_TRUE(list);
        list->GetResults()[0] = String::Of(answer);
        list->GetResults()[1] = text;
        list->Pop();
        Frames(5);
    }
};

TEST_F(GameLanguageFormTest, SwitchesAndLeaves) {
    Answer(1, nullptr);
    EXPECT_TRUE(Language::English());
    EXPECT_FALSE(IsOnTop<LanguageForm>());  // but the message that the game must end may be
}

TEST_F(GameLanguageFormTest, OpensAgainBehindAWindowThatTellsWhyADownloadFailed) {
    Answer(LanguageChoice::kDownload, u"file:///etc/passwd");
    for (int32_t i = 0; i < 1000 && !Shows(SubForm::TYPE_DIALOG); i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));  // a worker tries it
        Frames();
    }
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Keys({"Return"});
    Until(IsOnTop<LanguageSelectForm>);
}

}  // namespace
}  // namespace tarnwick::system::form
