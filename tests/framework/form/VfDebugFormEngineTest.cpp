/*
 * Works the rows of a debug engine with keys and touches. The page's draw callback adds the rows
 * anew in each paint, and the rows write their changes into the fixture's fields, where the tests
 * read them. Setting otherPage swaps the whole set of rows in the next paint.
 */
#include "framework/form/engine/VfDebugFormEngine.h"

#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::form::engine {
namespace {

class VfDebugFormEngineTest : public ScreenFixture {
protected:
    VfDebugFormEngineTest() {
        const auto page = New<PlayedForm>(FormStyles::FullDialog);
        page->SetEngine(engine);
        page->onDraw = [this](Graphics&) { otherPage ? engine->AddButton(u"alone", nullptr) : AddRows(); };
        forms().Push(page);
        Frames(12);
    }
    void AddRows() {
        // Labels stand at both ends, so moving the selection has to skip them in the middle of a
        // wrap as well.
        engine->AddLabel({u"head"});
        engine->AddIndex(u"choice", u"", 3, [this](int32_t index) { chosen = index; });
        // The range is 0 to 10 in steps of 7, so the second step up ends at 10 and not at 14.
        engine->AddValue(
            u"number", u"", 0, 10, 7, [this] { return number; }, [this](int64_t value) { number = value; });
        engine->AddButton(u"button", [this] { clicks++; });
        engine->AddLabel({u"foot"});
    }
    void Press(const std::string& key) {
        Play("key " + key);
        Frames(2);
    }

    const Ref<VfDebugFormEngine> engine = New<VfDebugFormEngine>();
    bool otherPage = false;
    int32_t chosen = -1, clicks = 0;
    int64_t number = 0;
};

TEST_F(VfDebugFormEngineTest, KeysPassTheLabelsAndChangeTheRows) {
    Press("Down");
    EXPECT_EQ(engine->Current(), u"choice");
    // Left from index 0 of 3 wraps to 2, and Right wraps back to 0.
    Press("Left");
    EXPECT_EQ(chosen, 2);
    Press("Right");
    EXPECT_EQ(engine->GetIndex(u"choice"), 0);
    // Down reaches the number, two Rights take it from 0 over 7 to 10, Down and Return click the
    // button, and the last Down passes foot and head to arrive at the choice again.
    for (const char* key : {"Down", "Right", "Right", "Down", "Return", "Down"})
        Press(key);
    EXPECT_EQ(number, 10);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(engine->Current(), u"choice");
}

TEST_F(VfDebugFormEngineTest, ATouchedRowIsSelectedAndItsPageRemembersThat) {
    // Labels count as rows here: head is 0, choice 1 and number 2.
    Tap(AreaOf(view(), View::ID_ARROWPRESS_R, View::VALUE_SELECT | 2));
    EXPECT_EQ(number, 7);
    for (const bool other : {true, false}) {
        otherPage = other;
        Frames(2);
        EXPECT_EQ(engine->Current(), other ? String(u"alone") : u"number");
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::form::engine
