/*
 * Draws the account button, follows a press on it and opens the page that fits the state of the
 * link. A press that ends on the button asks the host for the player's id, and the answer decides
 * between my page and the login. For either page the host first encrypts the keywords, one call
 * for each, and the address is built only in the callback of the last. The start of the press and
 * the flag of an opened page are static, so all screens that show the button share them.
 */
#include "game/system/form/LoginForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/java/net/URLEncoder.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/surface/TouchEvent.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/form/FormManager.h"
#include "game/form/SubForm.h"
#include "game/surface/GameView.h"

namespace tarnwick::system::form {

using java::net::URLEncoder;
using R::Library::Veltolib;
using surface::GameView;
using velto::common::cfg::Config;
using velto::teskel::system::VeltoAccount;
using velto::teskel::util::Log;
namespace pushed = velto::teskel::ui::pushed;

namespace {

constexpr int32_t kButtonId = 102, kButtonValue = 1;

// A value that is given to a page. The host encrypts it first.
struct Keyword {
    String value, selector;
    String errorCode;
};
using Answers = std::vector<String>;

Keyword Product(const String& errorCode) {
    return {String::Of(Config::PID), VeltoAccount::ENC_KEY_0, errorCode};
}

Keyword FriendId(const String& errorCode) {
    return {velto::teskel::system::VeltoBase::GetInstance().GetFriendId(), VeltoAccount::ENC_KEY_4,
            errorCode};
}

// They are encrypted one after the other. If one fails, a dialog opens and the rest is left out.
void EncipherAll(const std::vector<Keyword>& keywords, const std::function<void(const Answers&)>& then,
                 const Answers& answers = {}) {
    // The number of answers is also the index of the next keyword. So answers keep the order of
    // keywords, and the pages can rely on a[0], a[1] and a[2].
    if (answers.size() == keywords.size()) return then(answers);
    const Keyword next = keywords[answers.size()];
    // Captured by copy, since the answer may come after this call has returned.
    VeltoAccount::Encipher(next.value, next.selector, [=](const String& answer) {
        if (answer.IsNullOrEmpty()) {
            const String message = VeltoAccount::ServerError(next.errorCode);
            velto::framework::form::FormManager::GetInstance().Push(
                tarnwick::form::SubForm::MakeDialog(message));
            return;
        }
        Answers more = answers;
        more.push_back(answer);
        EncipherAll(keywords, then, more);
    });
}

bool IsSelection(int32_t type) {
    // Ignores the lower 16 bits of the type: if VALUE_SELECT were 0x30000, 0x30007 would count as
    // well.
    return (type & ~0xFFFF) == GameView::VALUE_SELECT;
}

}  // namespace

// ---- The pages

void LoginForm::OpenLoginPage() {
    EncipherAll(
        {Product(Account::ENC_PID_ERR_01), FriendId(Account::ENC_FRIID_ERR_01)},
        [](const Answers& a) { Show(Account::LoginPage(a[0]) + u"&keyword3=" + URLEncoder::Encode(a[1])); });
}

void LoginForm::OpenMyPage() {
    const Keyword account{GetUsrObjId(), Account::ENC_KEY_3, Account::ENC_USRID_ERR_01};
    EncipherAll({account, Product(Account::ENC_PID_ERR_02), FriendId(Account::ENC_FRIID_ERR_02)},
                [](const Answers& a) {
                    Show(Config::VELTO_ACOUNT_SERVER + u"mypage.php?keyword=" + URLEncoder::Encode(a[0]) +
                         u"&keyword1=" + URLEncoder::Encode(a[1]) + u"&keyword2=" + GetKey() + u"&keyword3=" +
                         URLEncoder::Encode(a[2]));
                });
}

void LoginForm::Show(const String& page) {
    // Both pages pass here, so the flag goes up for my page as well as for the login.
    flgLogin = true;
    velto::teskel::ui::Canvas::OpenBrowser(page);
}

void LoginForm::CheckOpenPage() {
    // IsLogined is asked in the callback, when the host has answered; before that it would tell
    // the old state.
    GetUsrObjIdFromSrv(GetKey(), [] { IsLogined() ? OpenMyPage() : OpenLoginPage(); });
}

void LoginForm::GetUsrObjIdFromSrv(const String& key, std::function<void()> then) {
    Account::FetchUserObjectId(key, [then = std::move(then)] {
        // Lowered before then runs, because then may open a page and raise it again.
        flgLogin = false;
        Log::Info(u"★" + String::Of(IsLogined()));
        if (then) then();
    });
}

// ---- The button

void LoginForm::DrawButton(Graphics& g, int32_t x, int32_t y) {
    constexpr float kSize = 0.5f, kSwell = 1.1f;
    const auto noOrigin = pushed::NoOrigin(g);
    const bool pressed = GameView::Instance().CheckTouch(kButtonId, kButtonValue);
    {
        const int32_t light = Graphics::GetColorOfRGB(255, 255, 255, 128);
        const auto lit = pushed::BlendMode(g, Graphics::BLEND_COLOR, light, pressed);
        // 0.5 at rest, 0.55 under a finger. Scale and tint end with this block.
        const auto sized = pushed::Scale(g, pressed ? kSize * kSwell : kSize);
        (IsLogined() ? Veltolib::Linked() : Veltolib::Unlinked())->Draw(g, x, y, 0, -1);
    }
    // The size comes from the linked picture in either state and is halved like the resting
    // button: 200 by 80 gives a touch area of 100 by 40. The area doesn't swell with a press.
    const velto::teskel::type::Rect frame = Veltolib::Linked()->GetBRect(0);
    GameView::AddTouch(&g, kButtonId, x + frame.X / 2, y + frame.Y / 2, frame.Width / 2, frame.Height / 2,
                       kButtonValue);
}

bool LoginForm::OnButtonTouch(const TouchEvent& e) {
    constexpr int64_t kResetMillis = 5000;
    if (!e.component || e.component->id != kButtonId || e.component->value != kButtonValue) return true;
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    if (e.type == TouchEvent::TYPE_DOWN) touchBegin_ = now;
    if (e.type == TouchEvent::TYPE_UP) CheckOpenPage();
    // Otherwise the next finger on the button would seem to have been there since then.
    if (e.type == TouchEvent::TYPE_LEAVE) touchBegin_ = 0;
    // The limit must be passed: a press begun at 1000 resets nothing at 6000, but does at 6001.
    if (e.type != TouchEvent::TYPE_ON || touchBegin_ == 0 || now - touchBegin_ <= kResetMillis) return false;

    // Cleared first, so that further TYPE_ON events of the same hold stop at the check above.
    touchBegin_ = 0;
    velto::teskel::io::PlayerPrefs::SetString(Account::PREF_USROBJID, u"");
    Log::Info(u"アカウント連携をリセットしました");
    OpenLoginPage();
    return true;
}

// ---- The form

int32_t LoginForm::GetTouchValue(int32_t type, int32_t index) {
    // All selection types share the one select_, whatever their lower bits.
    return IsSelection(type) ? select_ : MyFormBase::GetTouchValue(type, index);
}

void LoginForm::SetTouchValue(int32_t type, int32_t value) {
    if (!IsSelection(type)) return MyFormBase::SetTouchValue(type, value);
    select_ = value;
}

}  // namespace tarnwick::system::form
