// What comes from outside the game, and what it has beside its service but never opens by itself.
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/form/optional/AccountDeleteForm.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/ReviewManager.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "game/system/VeltoService.h"
#include "game/system/form/LoginForm.h"
#include "game/system/form/TapjoyForm.h"
#include "game/system/install/InstallManager.h"
#include "game/system/tapjoy/Tapjoy.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {

using system::VeltoService;
using system::form::LoginForm;
using system::form::TapjoyForm;
using system::tapjoy::MyTapjoy;
using velto::framework::system::Gift;
using velto::teskel::form::AccountDeleteForm;
using velto::teskel::io::PlayerPrefs;
using velto::teskel::system::VeltoAccount;
using velto::teskel::ui::ReviewManager;

namespace {

// Replaces the form's whole drawing with its button alone, at a fixed place, while the rest of the
// form's behaviour is inherited.
struct ButtonScreen : LoginForm {
    void Draw(Graphics& g) override { DrawButton(g, 120, 60); }
};

// Builds the bonus from raw bytes, as BonusItem takes them, so the seven numbers have to stay in
// this order. Here the amount is 300.
void ApplyInstallBonus() {
    java::io::ByteArrayOutputStream info;
    for (const int32_t number : {1, 300, 0, 0, -1, 1, 0})  // its second number is the amount
        velto::teskel::util::StreamUtil::WriteInt(info, number);
    const auto bonus = New<system::install::BonusItem>(info.ToByteArray());
    system::install::MyInstall::GetInstance().ExecuteApplyBonus(bonus);
}

}  // namespace

Scenes ServiceScenes() {
    // The outer lambda runs while the list is built and only keeps the creator; the gift is added
    // when the scene opens.
    const auto gift = [](Gift::Creators creator) {
        return [=] { VeltoService::AddGift(creator, u"gold_500"); };
    };
    const auto tickets = [] {
        // The old balance is taken off before the twelve are added, and AcquireBalance comes last
        // so that it meets the new balance.
        MyTapjoy::GetInstance().SubBalance(INT32_MAX);
        MyTapjoy::GetInstance().AddBalance(12);
        TapjoyForm::AcquireBalance();
    };
    // The account is copied into the closure, as the argument doesn't live until the scene opens.
    // It is stored before the form is made, so the form can already find it there.
    const auto login = [](const String& account) {
        return [=] {
            PlayerPrefs::SetString(VeltoAccount::PREF_USROBJID, account);
            AppData::Push(New<ButtonScreen>());
        };
    };
    // The reset comes first, so that what was remembered of an earlier review doesn't decide
    // whether this one starts.
    const auto review = [] {
        ReviewManager::Reset();
        ReviewManager::Start(ReviewManager::kAtOnce);
    };
    const auto deletion = [] { AppData::Push(New<AccountDeleteForm>()); };
    return {
        {"screen-service-gift", gift(Gift::Creators::Compensation), "", 60},
        {"screen-service-gift-pushed", gift(Gift::Creators::Push), "", 60},
        {"screen-service-bonus", ApplyInstallBonus},
        {"screen-service-deletion", deletion},
        {"screen-service-tickets", tickets, "", 60},
        {"screen-service-login", login(u"")},
        {"screen-service-login-linked", login(u"ann")},
        {"screen-service-review", review},
        {"screen-service-review-thanks", review, "Return"},
    };
}

}  // namespace tarnwick::demo::windows
