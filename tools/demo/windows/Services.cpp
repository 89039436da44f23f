// What the game has beside its service, and never opens by itself.
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/ReviewManager.h"
#include "game/system/form/LoginForm.h"
#include "game/system/form/TapjoyForm.h"
#include "game/system/tapjoy/Tapjoy.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

using system::form::LoginForm;
using system::form::TapjoyForm;
using system::tapjoy::MyTapjoy;
using velto::teskel::io::PlayerPrefs;
using velto::teskel::system::VeltoAccount;
using velto::teskel::ui::ReviewManager;

namespace {

struct ButtonScreen : LoginForm {
    void Draw(Graphics& g) override { DrawButton(g, 120, 60); }
};

}  // namespace

Scenes ServiceScenes() {
    const auto tickets = [] {
        MyTapjoy::GetInstance().SubBalance(INT32_MAX);
        MyTapjoy::GetInstance().AddBalance(12);
        TapjoyForm::AcquireBalance();
    };
    const auto login = [](const String& account) {
        return [=] {
            PlayerPrefs::SetString(VeltoAccount::PREF_USROBJID, account);
            AppData::Push(New<ButtonScreen>());
        };
    };
    const auto review = [] {
        ReviewManager::Reset();
        ReviewManager::Start(ReviewManager::kAtOnce);
    };
    return {
        {"screen-service-tickets", tickets, "", 60},        {"screen-service-login", login(u"")},
        {"screen-service-login-linked", login(u"ann")},     {"screen-service-review", review},
        {"screen-service-review-thanks", review, "Return"},
    };
}

}  // namespace tarnwick::demo::windows
