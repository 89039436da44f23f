// The real game on its real content, without a window, on the first morning of a new airport. The title stays
// on the screen.
//
//     TEST_F(GameFixture, ACafeCanBeChosen) {
//         Place(ChipModel::ID_CAFE, 30, 35);
//         Keys({"Return"});
//         EXPECT_TRUE(Shows(form::SubForm::TYPE_BUILD_INFO));
//     }
//
// The game is started once for all tests of a program, which play one after the other as in one sitting. A
// test that calls Boot() has a start of its own. What needs no screen is a test of rules, and is faster
// still: see RulesFixture.h.
#pragma once

#include "framework/component/VfMenuComponent.h"
#include "framework/script/ScriptEngine.h"
#include "game/form/SubForm.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/trial/Controls.h"
#include "tests/game/AirportFixture.h"

namespace tarnwick {

class GameFixture : public AirportFixture<main::Main> {
protected:
    GameFixture() {
        // A menu begins where the last one ended.
        velto::framework::component::VfMenuComponent::ForgetSelection();
        if (TakeOver()) {
            ShowTitle();  // anew, with the settings of a first start
        } else {
            Boot();
            Share();
        }
        NewGame();
        // The clock has gone back: what keeps off hasty keys for a moment would do so for seconds.
        velto::teskel::ui::Canvas::GetInstance().SetInputGuard(0);
    }

    // A player who wants another airport goes this way, too.
    ~GameFixture() override {
        if (IsShared()) ShowTitle();
    }

    // Ends the game if it runs, and starts it anew up to the title.
    void Boot() {
        Start();
        Until(IsOnTop<form::TitleForm>);
    }

    void Keys(std::initializer_list<const char*> keys) {
        for (const char* key : keys)
            Play(std::string("key ") + key);
    }
    // A click on a touch area of the last paint, which must be there and in reach.
    void Tap(int32_t id, std::optional<int32_t> value = std::nullopt) {
        const auto control = trial::FindControl(id, value);
        ASSERT_TRUE(control) << "no control " << id << " with the value " << value.value_or(-1);
        Play(control->TapLine());
    }
    static bool Shows(const form::SubForm::Id& type) { return form::SubForm::Is(forms().GetTopForm(), type); }

private:
    // Closes all other forms. A player would first have to read what the story tells.
    void ShowTitle() {
        velto::framework::script::ScriptEngine::instance().NewGame();
        forms().ChangeCurrentForm(app().frmTitle_);
        Until([] { return forms().GetFormsNum() == 1 && forms().GetTopForm()->IsAlive(); });
    }
};

}  // namespace tarnwick
