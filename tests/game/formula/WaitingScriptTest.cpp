// Scripts that wait, in the game's own save.
#include <cstdlib>

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "game/formula/CustomArgs.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/script/ScriptFixture.h"
#include "tests/game/formula/ScriptSaves.h"

namespace tarnwick::formula {
namespace {

using namespace velto::framework::script;
using velto::teskel::io::RecordStore;
using velto::teskel::ui::TextTable;

// Checks that a script paused in the middle survives a save and goes on after loading, even in
// another process. PlayAndSave starts a script that pauses at its first command and writes it
// through ScriptSaves; the test then loads, changes what the commands do and lets
// ScriptEngine::Update finish the script. Engine, text table and record store are shared by the
// whole process, so the constructor sets them up afresh and the destructor clears the texts.
class WaitingScriptTest : public testing::Test, public ScriptFixture {
protected:
    // The process that a test starts finds the folder of the one that started it.
    static constexpr const char* kFolder = "WAITING_SCRIPT_FOLDER";

    // The last argument 0 of setenv keeps a value that is already there, so a started process
    // stays with the folder it inherits and not its own folder_.
    WaitingScriptTest() {
        ::setenv(kFolder, folder_.Path().c_str(), 0);
        host::Files::SetDataFolder(std::getenv(kFolder));
        // In both processes, whether or not an earlier test has started the game.
        velto::teskel::util::Encrypter::LoadKey();
        RecordStore::Setup();
        Types::Register({&CustomArgs::Type()});
        saves.NewSystem();
    }
    // If the variable stayed, the next test's setenv would leave it alone and use this test's
    // folder.
    ~WaitingScriptTest() override {
        ::unsetenv(kFolder);
        LoadTexts("");
    }

    static void LoadTexts(std::string_view table) {
        velto::teskel::util::JarWriter writer;
        writer.Add(u"strtbl.txt", table);
        velto::teskel::util::JarInflater archive(writer.ToByteArray());
        TextTable::Load(archive);
    }

    void PlayAndSave() {
        LoadTexts("0\t\tWelcome\n");
        saves.NewGame(0);
        const Ref<ScriptData> script = ScriptEngine::Parse(u"[do]1\n[say]text,!\nIF $1==8\n[do]0\nEND IF");
        // Makes the first part of what is said a reference to text 0, "Welcome", in place of the
        // literal.
        script->Codes[1].formula_->Contents[0].Arguments->front().Contents[0] =
            velto::framework::formula::ContentsText(0);
        const Ref<CustomArgs> args = New<CustomArgs>(u"Wren\t12", 3);
        args->LastCharacter = 9;
        game.Action = ScriptEngine::Controller::Pause;
        // Arguments count from zero: $1 is 8, so the IF holds, provided that the values are saved
        // too.
        engine.Execute(script, args, Array<int32_t>::Of({7, 8}));
        saves.SaveGame();
    }

    const TemporaryFolder folder_;
    ScriptSaves saves;
};

TEST_F(WaitingScriptTest, GoesOnInAnotherProcessWhoseContentHasGrown) {
    ASSERT_EXIT((PlayAndSave(), std::_Exit(0)), testing::ExitedWithCode(0), "");

    // "Welcome" has moved from 0 to 1. The script must follow the text and not its old number.
    LoadTexts("0\t\tA newer text\n1\t\tWelcome\n");
    saves.LoadGame(0);
    game.Action = [&](int32_t) {
        const Ref<CustomArgs> args = Cast<CustomArgs>(ScriptEngine::Current::Args());
        game.Said +=
            args->Replace.ToUtf8() + std::to_string(args->Character) + std::to_string(args->LastCharacter);
    };
    ScriptEngine::Update();
    EXPECT_EQ(game.Said, "");
    ScriptEngine::Update();
    // After the greeting come the parts of the arguments: "Wren\t12", character 3 and last
    // character 9.
    EXPECT_EQ(game.Said, "Welcome!Wren\t1239");
}

TEST_F(WaitingScriptTest, SavingAgainAddsNothingAndANewGameForgetsIt) {
    PlayAndSave();
    // A script that was written twice would make the record longer.
    const int32_t size = RecordStore::ReadRecord(0, 1).Length();
    saves.SaveGame();
    EXPECT_EQ(RecordStore::ReadRecord(0, 1).Length(), size);
    saves.NewGame(1);
    EXPECT_EQ(ScriptEngine::GetDelayScripts(), 0);
}

}  // namespace
}  // namespace tarnwick::formula
