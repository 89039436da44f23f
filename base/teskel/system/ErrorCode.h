// Why the online service refuses a request: the numbers that Http::GetErrorCode tells.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::system {

// The values are the service's own, so a constant changed here would match a different refusal.
// Related reasons share a hundred, and the numbering has gaps: 8, for one, has no name in this
// list.
struct ErrorCode {
    static constexpr int32_t ERROR_NG = 1;
    static constexpr int32_t ERROR_MAINTENANCE = 2;
    static constexpr int32_t ERROR_CHECK_SUM = 3;
    static constexpr int32_t ERROR_VERSIONUP = 4;
    static constexpr int32_t ERROR_PARAM_MISSING = 5;
    static constexpr int32_t ERROR_PARAM_NG = 6;
    static constexpr int32_t ERROR_USER_AGENT = 7;
    static constexpr int32_t ERROR_WRITE_FILE = 9;
    static constexpr int32_t ERROR_READ_FILE = 10;
    static constexpr int32_t ERROR_MAKE_DIR = 11;

    static constexpr int32_t ERROR_DB_CONNECT = 100;
    static constexpr int32_t ERROR_DB_TRANSACTION = 101;
    static constexpr int32_t ERROR_DB_COMMIT = 102;
    static constexpr int32_t ERROR_DB_ROLLBACK = 103;
    static constexpr int32_t ERROR_DB_QUERY = 104;

    // The names run from 200 to 206 and go on at 210. A test for a range would thus also take in
    // 207 to 209, which stand for nothing here.
    static constexpr int32_t ERROR_FRIEND_FULL = 200;
    static constexpr int32_t ERROR_FRIEND_APPLY_FULL = 201;
    static constexpr int32_t ERROR_FRIEND_ALREADY_APPLY = 202;
    static constexpr int32_t ERROR_FRIEND_ALREADY_FRIEND = 203;
    static constexpr int32_t ERROR_FRIEND_SEARCH_NOT_FOUND = 204;
    static constexpr int32_t ERROR_FRIEND_FAILE_APPROBE = 205;
    static constexpr int32_t ERROR_FRIEND_CONNECTION = 206;
    static constexpr int32_t ERROR_GIFT_NOT_FOUND = 210;
};

}  // namespace tarnwick::velto::teskel::system
