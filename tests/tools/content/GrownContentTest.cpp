// A game is saved in the middle of an event. Then the content changes, and another process loads the save.
#include <gtest/gtest.h>

#include <cstdlib>

#include "base/teskel/io/RecordStore.h"
#include "framework/data/DataManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/CustomFormula.h"
#include "tests/Paths.h"
#include "tests/TemporaryFolder.h"
#include "tests/game/formula/ScriptSaves.h"
#include "tools/content/Source.h"
#include "tools/content/tables/Tables.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;
using namespace data;
using namespace velto::framework::formula;
using formula::CustomArgs;
using formula::CustomFormula;
using velto::framework::data::DataManager;
using velto::framework::script::ScriptEngine;

// Waits as the game does, and writes down talks and money in place of showing and paying.
class Listener : public FormulaBaseT<Listener, CustomArgs> {
public:
    // The listener is one shared instance, so this text grows from script to script and test to
    // test until a test empties it.
    std::string Heard;

    bool NamesSpeech(int32_t id) const override { return CustomFormula::instance().NamesSpeech(id); }

protected:
    // Delay and money are told by their ids, and whatever else arrives here is taken for a talk
    // whose number is in value[0]. A delay really pauses the script, which is what leaves it
    // waiting when the game is saved.
    void CallProperty(int32_t id, FormulaValues value, CustomArgs* args) override {
        if (id == CustomFormula::DELAY) ScriptEngine::Controller::Pause(value[0].ToInt());
        if (id == CustomFormula::MONEY) Heard += value[0].ToString().ToUtf8() + "G";
        if (id == CustomFormula::DELAY || id == CustomFormula::MONEY) return;
        // Speeches are chained by next_, and the walk ends at the first number that Find doesn't
        // know. The first text of a pair is taken, so "一 | One" followed by "二 | Two" is heard as
        // "一二".
        for (const TalkData* talk = TalkData::Find(value[0].ToInt()); talk;
             talk = TalkData::Find(talk->next_))
            Heard += talk->text_[0].ToUtf8();
        // The name in brackets shows which argument survived the save: the talk's second value if
        // it has one, such as 北口, or else the Replace of the script's arguments, such as Wren.
        Heard += "(" + (value.Length() > 1 ? value[1].ToString() : args->Replace).ToUtf8() + ")";
    }
};

constexpr int32_t kStory = 990, kNewFacility = 991, kErrandId = 992;
// Played with $0 = 7, this takes the first branch and stops at the delay. What is left to say
// after loading is the North Gate talk with its two speeches, then the farewell, which has no
// second value.
constexpr std::string_view kFirstContent = R"(
talk farewell
    nell: またね<0> | Bye <0>
event 990 story
    execsScript
        [talk]:
            nell: 前 | Before
        IF $0 == 7
            [delay] 1
            [talk] "北口" | "North Gate":
                nell: 一 | One
                speaker: 二 | Two
        ELSE
            [talk] farewell, "南口" | "South Gate"
        END IF
        [talk] farewell
)";
// The wait comes after the farewell, so carrying, 500 and thanks are still to come when the game
// is saved.
constexpr std::string_view kErrand = R"(
event 992 errand
    execsScript
        [talk] farewell
        [delay] 1
        [talk]:
            nell: 運んで | Carry this.
        [money] 500
        [talk]:
            nell: どうも | Thanks.
)";
// The farewell, the delay and the carrying are gone, the money differs and the thanks have new
// words. A script resumed by its position in this text would land in the wrong place.
constexpr std::string_view kChangedErrand = R"(
event 992 errand
    execsScript
        [money] 700
        [talk]:
            nell: どうも、どうも | Many thanks.
)";
// Read and compiled before all else, so that every talk and every text gets another number.
constexpr std::string_view kAdded = R"(
talk first_of_all
    nell: 新 | New
event 0 earlier
    execsScript
        [talk] "東口" | "East Gate":
            nell: 別 | Other
facility 991 kiosk
    like cafe
    flags init
)";

class GrownContentTest : public testing::Test {
protected:
    // The process that a test starts finds the folder of the one that started it.
    static constexpr const char* kFolder = "GROWN_CONTENT_FOLDER";

    // A death test may start the whole program again, and then this constructor runs in the child
    // as well. The 0 tells setenv to keep a value that is already there: the child has a folder_
    // of its own for its tables, but its data folder is the parent's, so that the parent can load
    // what the child saved.
    GrownContentTest() {
        ::setenv(kFolder, folder_.Path().c_str(), 0);
        host::Files::SetDataFolder(std::getenv(kFolder));
        velto::teskel::io::RecordStore::Setup();
        Types::Register({&CustomArgs::Type()});
        fs::create_directories(folder_.Path());
        fs::copy(SourcePath("content/tables"), folder_ / "tables", fs::copy_options::recursive);
    }
    // The variable has to go, since setenv doesn't overwrite it and the next test in this process
    // would get the folder of this one. The engines and the tables are shared by the whole process
    // too, so they are put back here.
    ~GrownContentTest() override {
        ::unsetenv(kFolder);
        ScriptEngine::instance().NewGame();
        ScriptEngine::SetFormulaEngine(Formula::instance());
        DataManager::Init({});
    }

    // Tables are read by Start, so a file counts only if it is added before that. Adding the same
    // name again replaces the file.
    void Add(const std::string& file, std::string_view source) const {
        host::Files::Write(folder_ / "tables/" + file, host::Bytes(source.begin(), source.end()));
    }
    // Loads the tables as they are in the folder now and puts the listener in the place of the
    // game's own formulas. It must come before a game is begun or loaded.
    void Start() {
        LoadTables(folder_ / "tables", ReadResources(Source(fs::path(SourcePath("content/resources.txt")))));
        ScriptEngine::SetFormulaEngine(Listener::instance());
        saves_.NewSystem();
    }

    // Meant for a child process: it changes the shared format of ChipModel and doesn't restore it,
    // so the process that loads must be another one.
    void PlayAndSave(int32_t event) {
        Start();
        // The facilities of that time had one field less.
        std::erase_if(const_cast<DataFormat&>(ChipModel::Class().Format()).Fields,
                      [](const auto& field) { return field.FieldName == u"number_"; });
        saves_.NewGame(0);
        // Both fields get 12, but number_ is out of the format by now and isn't saved. After
        // loading, gotoCount_ is 12 and number_ is 1.
        ChipModel::Get(ChipModel::ID_CAFE).number_ = ChipModel::Get(ChipModel::ID_CAFE).gotoCount_ = 12;
        // Wren is the name heard where a talk brings none, and the 7 is the $0 that the story
        // compares.
        ScriptEngine::instance().Execute(EventData::Get(event).execsScript_, New<CustomArgs>(u"Wren", -1),
                                         Ints::Of({7}));
        saves_.SaveGame();
    }

    const TemporaryFolder folder_;
    formula::ScriptSaves saves_;
};

TEST_F(GrownContentTest, AWaitingScriptStillSaysTheRightThings) {
    Add("story.txt", kFirstContent);
    // Status 0 is reached only if PlayAndSave returns. _Exit runs no destructors, so the child
    // ends without tearing the fixture down.
    ASSERT_EXIT((PlayAndSave(kStory), std::_Exit(0)), testing::ExitedWithCode(0), "");

    Add("0.txt", kAdded);
    Start();
    saves_.LoadGame(0);
    EXPECT_EQ(ChipModel::Get(ChipModel::ID_CAFE).gotoCount_, 12);
    EXPECT_EQ(ChipModel::Get(ChipModel::ID_CAFE).number_, 1);
    // The save was written before this facility existed, so its state must come from the new
    // content.
    EXPECT_EQ(ChipModel::Get(kNewFacility).state_, ChipModel::STATE_FINDED);
    EXPECT_TRUE(ScriptEngine::CheckRunning(EventData::Get(kStory).execsScript_));

    // A reference, so that what the updates add later can be seen through it. "前" was said in the
    // child and must not turn up here.
    std::string& heard = Listener::instance().Heard = "";
    // The first update only uses up the delay of 1, and the second one runs the script on to its
    // end.
    ScriptEngine::Update();
    EXPECT_EQ(heard, "");
    ScriptEngine::Update();
    // The <0> stays as it is, because the listener writes texts down without filling them in.
    EXPECT_EQ(heard, "一二(北口)またね<0>(Wren)");
}

// It neither leaves out what has moved to its front nor says what has another number now.
TEST_F(GrownContentTest, AScriptThatHasChangedWhileItWaitedGoesOnAsItWas) {
    Add("story.txt", kFirstContent);
    Add("errand.txt", kErrand);
    ASSERT_EXIT((PlayAndSave(kErrandId), std::_Exit(0)), testing::ExitedWithCode(0), "");

    Add("0.txt", kAdded);
    Add("errand.txt", kChangedErrand);
    Start();
    std::string& heard = Listener::instance().Heard = "";
    const auto& script = EventData::Get(kErrandId).execsScript_;
    // The second round loads a save that was written under the changed content, so the old script
    // has to survive being saved again while it still waits.
    for (int32_t load = 0; load < 2; load++) {
        saves_.LoadGame(0);
        EXPECT_TRUE(ScriptEngine::CheckRunning(script));
        saves_.SaveGame();
    }
    // One visit for the delay, one for the rest of the script, and one more to show that nothing
    // is said twice.
    for (int32_t visit = 0; visit < 3; visit++)
        ScriptEngine::Update();
    // The script keeps its own 500 instead of the new 700. The carrying talk no longer exists and
    // is passed over in silence, while the thanks are said in their new words.
    EXPECT_EQ(heard, "500Gどうも、どうも(Wren)");

    // The visits have finished the script, so it is loaded once more to have one waiting. Kill
    // gets the script of the present content and must still find the one that was saved from the
    // older text.
    saves_.LoadGame(0);
    ScriptEngine::Kill(script);
    EXPECT_EQ(ScriptEngine::GetDelayScripts(), 0);
}

}  // namespace
}  // namespace tarnwick::content
