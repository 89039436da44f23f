// As long as this object lives, the program has a data folder of its own, away from the player's saves.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "host/files/Files.h"

namespace tarnwick::trial {

class ScratchData {
public:
    ScratchData() : folder_(std::filesystem::temp_directory_path() / "tarnwick-XXXXXX") {
        if (!mkdtemp(folder_.data())) throw std::runtime_error("There is no room for " + folder_);
        host::Files::SetDataFolder(folder_);
    }
    ~ScratchData() {
        std::error_code ignored;
        std::filesystem::remove_all(folder_, ignored);
    }
    ScratchData(const ScratchData&) = delete;
    ScratchData& operator=(const ScratchData&) = delete;

private:
    std::string folder_;
};

}  // namespace tarnwick::trial
