#include "base/teskel/system/VeltoAccount.h"

#include <algorithm>
#include <random>

#include "base/Finally.h"
#include "base/java/lang/JThread.h"
#include "base/java/net/URLEncoder.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;
using io::PlayerPrefs;
using ui::IApplication;

namespace {

// The host answers bare texts, without a mark or a digest. So all that tells its answer from rubbish is that
// ids and keys are short and in ASCII.
bool IsToken(const String& answer) {
    constexpr int32_t kLongest = 1024;
    const auto plain = [](char16_t unit) {
        return (unit >= u' ' && unit <= u'~') || unit == u'\r' || unit == u'\n';
    };
    return answer.Length() <= kLongest && std::ranges::all_of(answer.View(), plain);
}

void Ask(const String& script, const std::vector<String>& keywords, std::function<void(const String&)> then) {
    IApplication* app = IApplication::GetCurrentApp();
    if (!app) ThrowNullReference();
    app->DoProcOnSrv(Config::NUMB_SERVER + script, keywords, [then = std::move(then)](const String& answer) {
        then(IsToken(answer) ? answer : String(u""));
    });
}

}  // namespace

// ---- What is stored

String VeltoAccount::Key() {
    if (PlayerPrefs::GetString(PREF_KEY).IsNullOrEmpty()) RenewKey();
    return PlayerPrefs::GetString(PREF_KEY);
}

// A secret, so it doesn't come from a seed that can be set.
void VeltoAccount::RenewKey() {
    constexpr std::u16string_view kDigits = u"0123456789abcdef";
    constexpr size_t kLength = 12;
    std::random_device chance;
    std::u16string key;
    while (key.size() < kLength)
        key += kDigits[chance() % kDigits.size()];
    PlayerPrefs::SetString(PREF_KEY, String(key));
}

String VeltoAccount::UserObjectId() {
    return IApplication::RunOnUiThread([] { return PlayerPrefs::GetString(PREF_USROBJID); });
}

// ---- The login

bool VeltoAccount::OpenLoginPage() {
    constexpr int32_t kPollMillis = 100;
    if (IApplication::CheckUiThread()) throw Exception(u"UIスレッドからは開けません");
    const Finally close([] { opened_ = false; });  // also when the program ends meanwhile
    error_ = nullptr;
    opened_ = true;
    IApplication::RunOnUiThread([] { Encipher(String::Of(Config::PID), ENC_KEY_0, ShowLoginPage); });
    while (opened_)
        java::lang::JThread::Sleep(kPollMillis);
    if (error_) std::rethrow_exception(std::exchange(error_, nullptr));
    return IsLogined();
}

// If the browser didn't open, nobody will come back from it, so it isn't waited for.
void VeltoAccount::ShowLoginPage(const String& encipheredProduct) {
    if (!opened_) return;
    if (encipheredProduct.IsNullOrEmpty())
        error_ = std::make_exception_ptr(Exception(ServerError(ENC_PID_ERR_01)));
    else if (ui::Canvas::OpenBrowser(LoginPage(encipheredProduct)))
        return;
    opened_ = false;
}

void VeltoAccount::UpdateUserObjectId() {
    FetchUserObjectId(Key(), [] { opened_ = false; });
}

// ---- The host

void VeltoAccount::Encipher(const String& value, const String& selector,
                            std::function<void(const String& answer)> then) {
    Ask(u"getEncKeyOpenSSL.php", {value, selector}, std::move(then));
}

void VeltoAccount::FetchUserObjectId(const String& key, std::function<void()> then) {
    Ask(u"getUsrObjId.php", {key}, [then = std::move(then)](const String& id) {
        if (!id.IsNullOrEmpty()) PlayerPrefs::SetString(PREF_USROBJID, id);
        then();  // first, so that a full disk leaves nobody waiting
        if (!id.IsNullOrEmpty()) PlayerPrefs::Save();
    });
}

String VeltoAccount::LoginPage(const String& encipheredProduct) {
    return Config::NUMB_SERVER + u"html/login.html?keyword1=" +
           java::net::URLEncoder::Encode(encipheredProduct) + u"&keyword2=" + Key();
}

String VeltoAccount::ServerError(const String& code) {
    return util::StringUtil::Replace(util::Language::LT(u"サーバーエラーが発生しました。") + u"\n(<0>)",
                                     code);
}

}  // namespace tarnwick::velto::teskel::system
