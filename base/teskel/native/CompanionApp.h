// The part of VeltoPlugin that talks to the maker's companion app: its tables, its screens for chat and
// ranking, and the data that the online service keeps for its account. A desktop has no such app.
#pragma once

#include <optional>
#include <utility>
#include <variant>
#include <vector>

#include "base/Array.h"
#include "host/device/Intent.h"

namespace tarnwick::velto::teskel::native {

class CompanionApp {
public:
    static bool IsInstalledVeltoClub();
    static bool CloseVeltoClub();

    // ---- Its tables. A null column or condition means all; "?" in a condition is the next of its arguments.
    using Cell = std::variant<int32_t, String, Bytes, std::nullptr_t>;  // in the order of their codes
    using Row = std::vector<std::pair<String, Cell>>;                   // by the names of the columns

    static Bytes PackRecords(const Row& row);
    static void InsertSQL(const String& table, const Row& row);
    static void UpdateSQL(const String& table, const Row& row, const String& condition,
                          const std::vector<String>& arguments);
    static void DeleteSQL(const String& table, const String& condition, const std::vector<String>& arguments);
    static bool ExistsSQL(const String& table, const String& condition);
    static std::optional<std::vector<Row>> SelectSQL(const String& table, const String& column,
                                                     const String& condition);

    // ---- Its account; null without one. The data wait for the network, so they belong on a worker.
    static String GetAccount();
    static Bytes GetCloudData();  // null when there are none
    static void SetCloudData(const Bytes& data);

    // ---- Its screens: type 0 is the chat, 1 the ranking. Without the app the browser shows its guide.
    static void LaunchZuve(const String& data, int32_t type, int32_t number);
    static host::Intent CreateZuveIntent(const String& data, int32_t type, int32_t number);
};

}  // namespace tarnwick::velto::teskel::native
