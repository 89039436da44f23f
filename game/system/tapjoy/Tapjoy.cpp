/*
 * Counts the tickets in balance_ and writes each change through to the preferences. Init has to
 * run before the first AddBalance or SubBalance: these start from the count in memory, which is 0
 * until then, and Store would overwrite the saved one. The show methods all end in Fail.
 */
#include "game/system/tapjoy/Tapjoy.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::system::tapjoy {

using velto::teskel::io::PlayerPrefs;

Tapjoy& MyTapjoy::GetInstance() {
    static std::optional<MyTapjoy> own;
    // A Tapjoy that is already registered comes first; own is filled only when there is none, and
    // the constructor registers it.
    return Tapjoy::GetInstance() ? *Tapjoy::GetInstance() : own.emplace();
}

Tapjoy::Tapjoy(const String& key, const String& offerwallName, const String& movieName,
               const String& freeMovieName, bool log)
    : key_(key),
      offerwallName_(offerwallName),
      movieName_(movieName),
      freeMovieName_(freeMovieName),
      movieOnly_(offerwallName.IsNull() && !movieName.IsNull()),
      log_(log) {
    instance_ = this;
    const auto named = [](const String& name) { return name.IsNull() ? String(u"null") : name; };
    Print(u"Create(" + named(offerwallName) + u"," + named(movieName) + u")    movieOnly_:" +
          String::Of(movieOnly_));
}

Tapjoy::~Tapjoy() {
    // A newer object may have taken the place; then that one stays registered.
    if (instance_ == this) instance_ = nullptr;
}

void Tapjoy::Init() {
    if (std::exchange(initialize_, true)) return;
    Print(u"Init");
    balance_ = PlayerPrefs::GetInt(PREFS_KEY);
    Print(u"Init_balance:" + String::Of(balance_));
}

void Tapjoy::Quit() const {
    if (initialize_) Print(u"Quit");
}

bool Tapjoy::Fail() {
    offerState_ = OfferState::Failed;
    return false;
}

void Tapjoy::AddBalance(int32_t add) {
    Store(u"AddBalance", balance_ + add);
}

void Tapjoy::SubBalance(int32_t sub) {
    // With 3 tickets, taking 5 leaves 0.
    Store(u"SubBalance", std::max(balance_ - sub, 0));
}

void Tapjoy::Store(const String& operation, int32_t balance) {
    balance_ = balance;
    Print(operation + u":" + String::Of(balance));
    PlayerPrefs::SetInt(PREFS_KEY, balance);
    PlayerPrefs::Save();
}

void Tapjoy::Print(const String& text) const {
    if (log_) velto::teskel::util::Log::Info(u"[Tapjoy] " + text);
}

}  // namespace tarnwick::system::tapjoy
