// Links this installation to an account at the maker's. The player logs in with his browser, on a page that
// is told the installation's key; when he is back, the account's id is fetched with that key. Whoever has the
// key or the id can speak for the account, so neither belongs in a log.
//
// UI thread only, but for what says otherwise. The game's LoginForm makes the same link with pages of its
// own.
#pragma once

#include <atomic>
#include <exception>
#include <functional>

#include "base/String.h"

namespace tarnwick::velto::teskel::system {

class VeltoAccount {
public:
    static constexpr char16_t PREF_KEY[] = u"KEY", PREF_USROBJID[] = u"USR_OBJ_ID";
    // Which of its keys the host enciphers a value with: 0 is for the product, 3 for the account, 4 for the
    // friend id.
    static constexpr char16_t ENC_KEY_0[] = u"0", ENC_KEY_1[] = u"1", ENC_KEY_2[] = u"2", ENC_KEY_3[] = u"3",
                              ENC_KEY_4[] = u"4";
    // Codes that the player is shown when the host doesn't encipher a value: 01 on the way to the login page,
    // 02 to the page of his account.
    static constexpr char16_t ENC_PID_ERR_01[] = u"E101", ENC_PID_ERR_02[] = u"E102";
    static constexpr char16_t ENC_USRID_ERR_01[] = u"E111";
    static constexpr char16_t ENC_FRIID_ERR_01[] = u"E121", ENC_FRIID_ERR_02[] = u"E122";

    static String Key();  // made at its first use
    static void RenewKey();
    static String UserObjectId();  // empty without a link. Any thread, as the next two
    static bool IsLogined() { return !UserObjectId().IsNullOrEmpty(); }
    static bool IsOpendLoginPage() { return opened_; }

    // Called on a worker, which waits until the player is back. Returns whether he is logged in then.
    static bool OpenLoginPage();
    static void Resume() { UpdateUserObjectId(); }  // the player comes back from the browser
    static void UpdateUserObjectId();

    // ---- Single calls of the host. `then` runs in a later frame.

    // The answer is empty after a failure.
    static void Encipher(const String& value, const String& selector,
                         std::function<void(const String& answer)> then);
    // Stores the id that belongs to the key. Without an answer the old one stays.
    static void FetchUserObjectId(const String& key, std::function<void()> then);
    static String LoginPage(const String& encipheredProduct);  // its address
    static String ServerError(const String& code);             // for the player

private:
    static void ShowLoginPage(const String& encipheredProduct);

    static inline std::atomic<bool> opened_ = false;  // once it is false, the worker reads error_
    static inline std::exception_ptr error_;
};

}  // namespace tarnwick::velto::teskel::system
