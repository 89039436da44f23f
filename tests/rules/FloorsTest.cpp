// The floors on which the code stands. The linker finds a call that goes upwards; this also finds a constant
// or an inline function that only the header has.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

#include "tests/Paths.h"

namespace tarnwick {
namespace {

// From the lowest. What is in none of these folders, such as a tool, lies above all of them.
int FloorOf(std::string_view file) {
    constexpr std::string_view kFloors[] = {"host/", "base/", "framework/", "game/"};
    constexpr std::string_view kScreens[] = {"game/component/", "game/form/",   "game/main/", "game/panel/",
                                             "game/surface/",   "game/system/", "game/trial/"};
    constexpr int kScreen = std::size(kFloors), kAbove = kScreen + 1;
    const auto holdsFile = [&](std::string_view folder) { return file.starts_with(folder); };
    if (std::ranges::any_of(kScreens, holdsFile)) return kScreen;
    const auto* floor = std::ranges::find_if(kFloors, holdsFile);
    return floor == std::end(kFloors) ? kAbove : static_cast<int>(floor - kFloors);
}

TEST(FloorsTest, AFileIncludesNothingOfAHigherFloor) {
    constexpr std::string_view kInclude = "#include \"";
    const std::filesystem::path tree = SourcePath("");
    int includes = 0;
    for (const char* floor : {"host", "base", "framework", "game"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(tree / floor)) {
            if (!entry.is_regular_file()) continue;
            const std::string file = entry.path().lexically_relative(tree);
            std::ifstream text(entry.path());
            for (std::string line; std::getline(text, line);) {
                if (!line.starts_with(kInclude)) continue;
                const std::string included = line.substr(kInclude.size(), line.rfind('"') - kInclude.size());
                EXPECT_LE(FloorOf(included), FloorOf(file)) << file << " includes " << included;
                includes++;
            }
        }
    }
    EXPECT_GT(includes, 1000);
}

}  // namespace
}  // namespace tarnwick
