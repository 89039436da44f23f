// The game's button for the link to an account at the maker's, and the pages that it opens in the browser.
// A screen that shows the button draws it and hands its touches on. The form itself shows nothing.
//
// Each of the pages takes a few calls of the host, and opens some frames later, or a dialog does in its
// place. UI thread only, but for GetUsrObjId and IsLogined.
#pragma once

#include "base/teskel/system/VeltoAccount.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::system::form {

class LoginForm : public tarnwick::form::MyFormBase {
    using Account = velto::teskel::system::VeltoAccount;

public:
    static constexpr int32_t FORMID_LOGIN = 911;

    // ---- The link
    static String GetUsrObjId() { return Account::UserObjectId(); }
    static bool IsLogined() { return Account::IsLogined(); }
    static String GetKey() { return Account::Key(); }
    static void SetKey() { Account::RenewKey(); }
    static void GetUsrObjIdFromSrv(const String& key, std::function<void()> then = {});

    // ---- The pages
    static void OpenLoginPage();
    static void OpenMyPage();
    static void CheckOpenPage();  // asks the host which of the two is due
    // Whether the login page was opened, and the id hasn't been fetched since.
    static bool isOpenLoginPage() { return flgLogin; }

    // ---- The button. If the player holds it long enough, the link is removed.
    static void DrawButton(Graphics& g, int32_t x, int32_t y);
    static bool OnButtonTouch(const TouchEvent& e);  // false if the event is used up

    LoginForm() : MyFormBase(FORMID_LOGIN, FormStyles::Dialog) { touchBegin_ = 0; }

    String ToString() const override { return u"LoginForm"; }
    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;

protected:
    bool OnTouchEvent(const TouchEvent& e) override { return OnButtonTouch(e); }

private:
    static void Show(const String& page);

    static inline int64_t touchBegin_ = 0;  // 0 while the button is not held
    static inline bool flgLogin = false;

    int32_t select_ = 0;
};

}  // namespace tarnwick::system::form
