// The place for the files of one test: a folder that is there as soon as something was written into it, and
// goes with the test.
//
//     const TemporaryFolder folder_;
//     host::Files::Write(folder_ / "rs/0000", data);
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>
#include <system_error>

namespace tarnwick {

class TemporaryFolder {
public:
    TemporaryFolder() { Remove(); }  // what a run left that was killed
    ~TemporaryFolder() { Remove(); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& Path() const { return path_; }
    operator const std::string&() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

    // Only empties the folder, because a program may have locked it.
    void Clear() const {
        std::error_code ignored;
        for (const auto& entry : std::filesystem::directory_iterator(path_, ignored))
            std::filesystem::remove_all(entry, ignored);
    }

private:
    static std::string NextPath() {
        static int count = 0;
        return testing::TempDir() + "tarnwick-" + std::to_string(::getpid()) + "-" + std::to_string(count++);
    }
    void Remove() const {
        std::error_code ignored;
        std::filesystem::remove_all(path_, ignored);
    }

    const std::string path_ = NextPath();
};

}  // namespace tarnwick
