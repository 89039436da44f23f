// Opens every sheet of the kit in both languages. Any error that a sheet survives fails the run.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class KitDemoTest : public ToolTest {
protected:
    KitDemoTest() : ToolTest("demo") {}

    // What it tells of these deeds, which begin after the boot.
    std::string Play(const std::string& language, const std::vector<std::string>& deeds) const {
        std::string script;
        int32_t frame = 65;
        for (const std::string& deed : deeds)
            script += std::to_string(frame += 4) + " " + deed + "\n";
        Write("script", script);
        const Result told =
            Shell("TARNWICK_DATA=data TARNWICK_LANGUAGE=" + language + " " + program_ +
                  " kit --headless --script script --frames " + std::to_string(frame + 8) + " 2>errors");
        EXPECT_EQ(told.Status, 0) << Read("errors");
        return told.Output;
    }
};

TEST_F(KitDemoTest, EverySheetIsPlayedToItsEnd) {
    // In the order of the index: the keys that lead through a sheet, and what it tells on the way.
    const std::pair<std::vector<std::string>, std::string> sheets[] = {
        {{"Right", "Up", "Return", "Escape"}, "Window\nrow 4\n"},
        {{"Up", "Return", "Up", "Return", "Up", "Return", "Escape"}, "Menus\nstyle 1\nstyle 2\nstyle 3\n"},
        {{"Right", "Return"}, "Question\nanswer 1\n"},
        {{"Escape"}, "Long message\nanswer -1\n"},
        {{"Left", "Return"}, "News\n"},
        {std::vector<std::string>(6, "Return"), "Events\n"},
        {std::vector<std::string>(3, "Escape"), "Talk\n"},
        {{"Return", "Return"}, "Gift\n"},
        {{"Up", "Right", "Left", "Escape"}, "Main menu\n"},
        {{"Right", "Escape"}, "Manual\n"},
        {{"Return"}, "Name entry\nname Tarnwick\n"},
        {{"Return", "Left", "Left", "Escape"}, "Popups and toasts\n"},
        {{"Up", "Escape"}, "Buttons and strips\n"},
        {std::vector<std::string>(9, "Right"), "Balloons, gauges, icons\n"},
    };
    std::vector<std::string> deeds;
    std::string told;
    for (const auto& [keys, tells] : sheets) {
        deeds.push_back("key Return");
        for (const std::string& key : keys)
            deeds.push_back("key " + key);
        deeds.push_back("key Down");
        told += tells;
    }
    for (const char* language : {"ja", "en"})
        EXPECT_EQ(Play(language, deeds), told);
}

TEST_F(KitDemoTest, TheMouseChoosesAndAnswers) {
    EXPECT_EQ(Play("en", {"tap 240 322", "tap 240 650", "tap 304 444"}), "Question\nanswer 1\n");
}

}  // namespace
}  // namespace tarnwick::demo
