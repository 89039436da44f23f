// The slots of both record classes by name, and their values as texts.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "framework/savedata/SaveDataBase.h"

namespace tarnwick::savetool {

struct Slot {
    enum class Kind { Int, Long, Text, Block };

    Kind Type;
    int32_t Index;
    std::string_view Name;  // "SAVEI_RANK"

    using Record = velto::framework::savedata::SaveDataBase;
    std::string Read(const Record& record) const;
    // An error for what the slot can't hold.
    void Write(const Record& record, const std::string& value) const;
};

std::span<const Slot> SystemSlots();
std::span<const Slot> GameSlots();

}  // namespace tarnwick::savetool
