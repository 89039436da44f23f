/*
 * Runs each type of the form as a short sequence of steps, one per Update, and its talks with the
 * host as jobs of a ThreadController. StartRequest prepares the address and the body on the UI
 * thread, OnThreadExecute connects and reads the answer in the job, and OnThreadSuccess acts on
 * it. The code from the first job opens the list and, if EnableTodayBonus allows it, a waiting
 * form beneath. That form's job brings a Receipt, which Redeem passes to the InstallManager before
 * everything is saved.
 */
#include "game/system/form/InstallForm.h"

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/java/net/URLEncoder.h"
#include "base/java/util/JTimeZone.h"
#include "base/teskel/system/VeltoClub.h"
#include "base/teskel/ui/app/WebBox.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "framework/ui/VfSoftLabel.h"
#include "game/surface/GameView.h"
#include "game/system/VeltoService.h"
#include "game/system/VeltoText.h"
#include "game/system/form/LoginForm.h"
#include "game/system/install/InstallManager.h"

namespace tarnwick::system::form {

using install::BonusItem;
using install::InstallManager;
using install::MyInstall;
using velto::common::cfg::Config;
using velto::framework::form::ThreadController;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::system::VeltoBase;
using velto::teskel::ui::WebBox;

namespace {

// The code is URL-encoded, so that a character such as & in it can't begin another parameter.
String PageFor(const String& script, const String& code) {
    return Config::VELTO_ACOUNT_SERVER + script + u"?code=" + java::net::URLEncoder::Encode(code) +
           VeltoBase::MakeQuery(u"tmzone", java::util::JTimeZone::GetDefault()->GetID()) +
           VeltoBase::MakeQuery(u"_lh", velto::teskel::util::Language::GetLanguageCode());
}

// What the host says about a visit: "result|message|the bonus in Base64".
struct Receipt : Object {
    // For "1|OK|AAEC" the result is 1 with the message OK, and the bonus is made from the bytes 0,
    // 1, 2. This runs in the job, so the UI thread gets a finished object.
    explicit Receipt(const String& answer) {
        const Array<String> fields = velto::teskel::util::StringUtil::Split(answer, u"|");
        result = {java::lang::JInteger::ParseInt(fields[0]), fields[1]};
        bonus = New<BonusItem>(velto::teskel::util::Base64::Decode(fields[2]));
    }

    install::IbResult result;
    Ref<BonusItem> bonus;
};

void Redeem(const Receipt& receipt) {
    InstallManager& manager = MyInstall::GetInstance();
    // The result is noted even if the bonus is turned down below.
    manager.SetIbResult(receipt.result.response_, receipt.result.message_);
    if (!manager.EnableBonusItemData(receipt.bonus)) return;
    manager.SetIbBonus(receipt.bonus);
    manager.ExecuteApplyBonus(receipt.bonus);
}

// Both are registered at once, so that their numbers don't depend on which one is used first.
const std::array<InstallForm::Id, 2>& JobModes() {
    const auto regist = [] { return ThreadController::Regist(InstallForm::Type(), true, false, false); };
    // Braces evaluate from left to right, so index 0 has the number that was registered first.
    static const std::array modes{regist(), regist()};
    return modes;
}

}  // namespace

const TypeInfo& InstallForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<InstallForm>(u"system.form.InstallForm", &VfFormBase::Type());
    return type;
}

const InstallForm::Id& InstallForm::THMODE_INSTALL_BONUS() {
    return JobModes()[0];
}

const InstallForm::Id& InstallForm::THMODE_INSTALL_RECIEVE() {
    return JobModes()[1];
}

const InstallForm::Settings* InstallForm::GetSetting() const {
    static const Settings settings = Settings()
                                         .Type(TYPE_INSTALL_BONUS, VfSoftLabel::NONE, VfSoftLabel::MODORU)
                                         .Type(TYPE_NO_INSTALL, VfSoftLabel::NONE, VfSoftLabel::NONE)
                                         .Type(TYPE_BOOT_WAIT, VfSoftLabel::NONE, VfSoftLabel::NONE)
                                         .Type(TYPE_WEB_VIEW, VfSoftLabel::NONE, VfSoftLabel::MODORU);
    return &settings;
}

InstallForm::InstallForm(const Id& type) : MyFormBase(FORMID_INSTALL_BONUS, FormStyles::Dialog) {
    type_ = type;
}

InstallForm::~InstallForm() = default;

Ref<InstallForm> InstallForm::MakeInstallBootWait(const String& code) {
    const auto waiting = New<InstallForm>(TYPE_BOOT_WAIT);
    waiting->arg_ = code;
    return waiting;
}

Ref<InstallForm> InstallForm::CreateWeb(const String& url, const Bytes& /*postData*/) {
    // postData isn't used; the page is loaded by its address alone.
    const auto page = New<InstallForm>(TYPE_WEB_VIEW);
    page->url_ = url;
    return page;
}

// ---- The steps

bool InstallForm::Init() {
    Thread = New<ThreadController>(*this);
    // The flag is shared by all forms and may still be set from an earlier wait, which would end
    // this one at once.
    if (type_ == TYPE_BOOT_WAIT) close_ = false;
    return MyFormBase::Init();
}

bool InstallForm::Update() {
    constexpr int32_t kLastStep = 2;
    // Gives 0, 1, 2, 2, 2 and so on: steps 0 and 1 run once, step 2 in every later Update.
    const int32_t step = std::exchange(processStep_, std::min(processStep_ + 1, kLastStep));
    if (type_ == TYPE_INSTALL_BONUS) UpdateInstallBonus(step);
    if (type_ == TYPE_NO_INSTALL) UpdateNoInstall(step);
    if (type_ == TYPE_BOOT_WAIT) UpdateBootWait(step);
    if (type_ == TYPE_WEB_VIEW) UpdateWebView(step);
    if (VfSoftLabel::MODORU) Pop();
    return true;
}

bool InstallForm::Finish() {
    web_ = nullptr;
    return true;
}

void InstallForm::UpdateInstallBonus(int32_t step) {
    if (step == 0) VeltoService::GetInstance().SaveAll();
    if (step != 1) return;
    if (LoginForm::IsLogined()) return StartRequest(THMODE_INSTALL_BONUS());
    LoginForm::OpenLoginPage();
    Pop();
}

void InstallForm::UpdateNoInstall(int32_t step) {
    if (step == 1 && !velto::teskel::ui::Canvas::OpenBrowser(velto::teskel::system::VeltoClub::SITE_URL()))
        Push(VeltoText::LT(u"通信に失敗しました"));
    if (step == 2) Pop();
}

void InstallForm::UpdateBootWait(int32_t step) {
    // Looked at first, so that a close_ set before step 0 also spares the request.
    if (close_)
        Pop();
    else if (step == 0)
        StartRequest(THMODE_INSTALL_RECIEVE());
}

void InstallForm::UpdateWebView(int32_t step) {
    if (step == WEB_VIEW_STEP_SHOW) {
        const int32_t viewWidth = view_->GetGameWidth(), viewHeight = view_->GetGameHeight();
        // A view of 240 by 320 gives a box of 228 by 256 at (6, 32).
        const int32_t width = viewWidth * 95 / 100, height = viewHeight * 80 / 100;
        web_ = New<WebBox>(nullptr, velto::teskel::ui::WebBoxFlags::None);
        web_->LoadUrl(url_);
        web_->SetViewRect(view_, (viewWidth - width) / 2, (viewHeight - height) / 2, width, height);
    }
    if (step != WEB_VIEW_STEP_CLOSE) return;
    // Asked in every Update from step 2 on, so the form leaves once the box is disposed of or has
    // failed to load.
    if (!web_ || web_->IsDispose() || web_->LoadingState == WebBox::LoadingStates::Failure) Pop();
}

// ---- The requests. The job only talks and reads; the manager is left to the UI thread.

void InstallForm::StartRequest(const Id& mode) {
    // url_ and send_ are written before Start, because the job reads them on its own thread.
    url_ = mode == THMODE_INSTALL_BONUS()
               ? Config::VELTO_ACOUNT_SERVER + u"recv_app_data/oneTimePassword.php?tmtyp=1"
               : PageFor(u"recv_app_data/getBonus.php", arg_);
    send_ = MyInstall::GetInstance().WriteSendData(InstallManager::GetUserObjectId());
    Thread->Start(mode);
}

Value InstallForm::OnThreadExecute(const Id& mode, const ThreadArgs& /*args*/) {
    const Bytes answer = VeltoBase::Connect(url_, send_);
    // No answer becomes an empty Value, which OnThreadSuccess tells from a real one by IsNone.
    if (answer.IsNullOrEmpty()) return nullptr;
    const String text = java::lang::JString::New(answer);
    return mode == THMODE_INSTALL_BONUS() ? Value(text) : Value(New<Receipt>(text));
}

void InstallForm::OnThreadSuccess(const Id& mode, const ThreadArgs& /*args*/, const Value& result) {
    // Runs on every way out, and only after ShowList has pushed its forms, so this form goes last.
    const Finally close([this] { Pop(); });
    if (mode == THMODE_INSTALL_BONUS()) {
        if (!result.IsNone()) ShowList(result.ToString());
        return;
    }
    if (!result.IsNone()) Redeem(*result.AsObject<Receipt>());
    // Reached even when no receipt came.
    VeltoService::GetInstance().SaveAll();
}

// The form that is pushed first lies on top.
void InstallForm::ShowList(const String& code) {
    Push(CreateWeb(PageFor(u"installList.php", code)));
    // Both forms get the same code, so the wait asks about the very visit that the list was opened
    // for.
    if (MyInstall::GetInstance().EnableTodayBonus()) Push(MakeInstallBootWait(code));
}

// While a form waits for the bonus, the player has no key to leave it, so it must close by itself.
bool InstallForm::OnThreadFailure(const Id& /*mode*/, const ThreadArgs& /*args*/,
                                  const std::exception_ptr& /*error*/) {
    if (type_ == TYPE_BOOT_WAIT) Pop();
    return false;
}

}  // namespace tarnwick::system::form
