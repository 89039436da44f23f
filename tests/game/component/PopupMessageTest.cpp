// What waits to be shown, in the game's own save.
#include "game/component/PopupMessage.h"

#include "framework/script/ScriptEngine.h"
#include "game/data/people/Character.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::component {
namespace {

using PopupMessageTest = GameFixture;

TEST_F(PopupMessageTest, ScriptsAndGuidesStayWithTheirAirport) {
    data::Character& speaker = data::Character::Get(0);
    const auto script = velto::framework::script::ScriptEngine::Parse(u"RETURN 1");
    // Only this message is expected back after the load: it has a speaker, a script and a key, the
    // next one just its text.
    app().popup_->Add(u"waits", ui::DataPack::Make(speaker), script, nullptr, u"key");
    app().popup_->Add(u"passes");
    app().touchGuide_()->Add(ui::TouchGuide::ID_BUILD, Array<int32_t>::Of({5}));
    ui::AppData::SaveGame();

    // Another slot, so that the save in kSlot is still there to load.
    NewGame(kSlot + 1);
    EXPECT_FALSE(PopupMessage::Get(u"key"));
    EXPECT_FALSE(app().touchGuide_()->IsExist(ui::TouchGuide::ID_BUILD));

    ui::AppData::LoadGame(kSlot);
    ASSERT_EQ(PopupMessage::Count(), 1);
    // The speaker must be the very record of the table, not a copy.
    EXPECT_EQ(PopupMessage::Get(u"key")->Chara->Get<data::Character>().Get(), &speaker);
    EXPECT_TRUE(app().touchGuide_()->IsShow(ui::TouchGuide::ID_BUILD, 5));
    // The fixture's destructor plays on to the title, where nothing should be waiting any more.
    PopupMessage::ClearAll();
}

}  // namespace
}  // namespace tarnwick::component
