// Runs real programs on real files, in a folder of the test's own.
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "tests/Paths.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick {

class ToolTest : public testing::Test {
protected:
    struct Result {
        int Status;
        std::string Output;  // and errors
    };

    // The folder has to exist before the first command, since Shell enters it and runs nothing if
    // that fails.
    explicit ToolTest(const std::string& program) : program_(program) {
        std::filesystem::create_directories(folder_.Path());
    }

    // The arguments as one would type them.
    Result Run(const std::string& arguments) const { return Shell(program_ + " " + arguments); }
    // The brackets make the redirection cover the whole command, even when it consists of several.
    // Without them only the errors of the last one would reach Output.
    Result Shell(const std::string& command) const {
        const std::string call = "cd '" + folder_.Path() + "' && (" + command + ") 2>&1";
        FILE* program = popen(call.c_str(), "r");
        Result result{};
        char block[4096];
        // Blocks are appended by their count and not as C strings, so zero bytes in the output are
        // kept.
        for (size_t count; (count = fread(block, 1, sizeof block, program)) > 0;)
            result.Output.append(block, count);
        // pclose waits for the end of the program, so it comes after the pipe is read dry.
        // WEXITSTATUS then takes the exit code out of the wait status.
        result.Status = WEXITSTATUS(pclose(program));
        return result;
    }

    void Write(const std::string& name, const std::string& content) const {
        // The temporary stream closes at the end of the statement, so a program started next finds
        // the complete file.
        std::ofstream(folder_ / name, std::ios::binary) << content;
    }
    std::string Read(const std::string& name) const {
        std::ifstream file(folder_ / name, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    }
    bool Exists(const std::string& name) const { return std::filesystem::exists(folder_ / name); }

    const std::string program_;
    const TemporaryFolder folder_;
};

}  // namespace tarnwick
