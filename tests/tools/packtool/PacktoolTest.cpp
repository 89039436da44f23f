// The real program on real files.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace tarnwick {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

class PacktoolTest : public testing::Test {
protected:
    PacktoolTest() { fs::create_directories(folder_ / "in/sub"); }
    ~PacktoolTest() override { fs::remove_all(folder_); }

    std::string Run(const std::string& arguments) const {
        const std::string call =
            "cd '" + folder_.string() + "' && " TARNWICK_PROGRAMS "/packtool " + arguments + " 2>&1; echo $?";
        FILE* program = popen(call.c_str(), "r");
        std::string output;
        char block[4096];
        for (size_t count; (count = fread(block, 1, sizeof block, program)) > 0;)
            output.append(block, count);
        pclose(program);
        return output;
    }
    void Write(const std::string& name, const std::string& content) const {
        std::ofstream(folder_ / name, std::ios::binary) << content;
    }
    std::string Read(const std::string& name) const {
        std::ifstream file(folder_ / name, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    }

    const fs::path folder_ = fs::temp_directory_path() / ("packtool-" + std::to_string(getpid()));
};

TEST_F(PacktoolTest, PacksAndUnpacksFolders) {
    Write("in/Img.inf", "0\ta.png");
    Write("in/sub/empty", "");
    for (const std::string command : {"make", "seal"}) {
        EXPECT_EQ(Run(command + " in pack.dat"), "0\n");
        EXPECT_EQ(Run("list pack.dat"), "         7  Img.inf\n         0  sub/empty\n0\n");
        EXPECT_EQ(Run("extract pack.dat " + command), "0\n");
        EXPECT_EQ(Read(command + "/Img.inf"), "0\ta.png");
        EXPECT_TRUE(fs::exists(folder_ / command / "sub/empty"));
        EXPECT_EQ(Read("pack.dat").find("Img.inf") == std::string::npos, command == "seal");
    }
}

TEST_F(PacktoolTest, RefusesWhatIsNoPackAndFilesOutsideTheFolder) {
    EXPECT_THAT(Run("list"), HasSubstr("packtool make FOLDER PACK"));
    EXPECT_THAT(Run("list missing"), HasSubstr("there is no file missing\n1\n"));
    Write("text", "This is no pack, whatever key it is read with.");
    EXPECT_TRUE(Run("list text").ends_with("\n1\n"));

    Write("in/xx_secret", "");
    Run("make in pack.dat");
    std::string pack = Read("pack.dat");
    pack.replace(pack.find("xx_secret"), 3, "../");
    Write("pack.dat", pack);
    EXPECT_THAT(Run("extract pack.dat out"), HasSubstr("leads out of the folder: ../secret\n1\n"));
    EXPECT_FALSE(fs::exists(folder_ / "secret"));
}

}  // namespace
}  // namespace tarnwick
