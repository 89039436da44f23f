// How a request to the service is addressed and sent. The server checks every character of that form.
#include "base/common/cfg/Config.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/java/net/URLDecoder.h"
#include "base/java/net/URLEncoder.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/codec/MD5.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;
using java::lang::StringEx;
using java::net::URLDecoder;
using util::Base64;
using util::Encrypter;
using util::MD5;

namespace {

// Builds the address of a request to the service, sends it, and packs or unpacks bodies. An
// attended `Connect` logs in first if need be, lets `MakeUrl` complete and encipher the fields,
// and passes the address to `HttpConnect`, which picks a batch, the thread's own connection or
// plain `Http`. `Compress` and `Expand` mirror each other, as do `Encode` and `Decode`, so a
// change on one side needs its match on the other. Log levels, connections and the time limit are
// reached under `lock_`.
constexpr int32_t kUsualLogLevel = 222;  // a digit each for the body, the answer and the query
constexpr std::array<uint8_t, 3> kZipTag = {'Z', 'I', 'P'};

// Keeps the first `length` bytes of the parsed setting, which has to hold at least that many.
Bytes KeyOf(const String& setting, int32_t length) {
    if (setting.IsNullOrEmpty()) throw InvalidOperationException(u"the settings lack a key of the service");
    return Bytes::Of(Encrypter::ParseKey(setting).Span(0, length));
}

Bytes QueryKey() {
    return KeyOf(Config::QUERY_KEY, 3);
}

Bytes DebugKey() {
    return KeyOf(Config::DEBUG_TEXT_KEY, 4);
}

// What lies before the character and what behind it; without it all lies before, and null behind.
std::pair<String, String> CutAt(const String& text, char16_t unit) {
    const int32_t at = text.IndexOf(unit);
    // A text that ends with the character gives an empty second half, not null, and `MakeUrl`
    // tells the two apart.
    if (at < 0) return {text, nullptr};
    return {text.Substring(0, at), text.Substring(at + 1)};
}

// "friend/search.php&id=1" gives "search".
String StemOf(const String& cgi) {
    const int32_t end = cgi.IndexOf(cgi.Contains(u".php") ? u".php" : u".cgi");
    if (end < 0) return nullptr;
    const String path = cgi.Substring(0, end);
    return path.Substring(path.LastIndexOf(u'/') + 1);
}

// The script, and behind "?" its fields together with those that every request has.
String WithFixedFields(const String& cgi, int32_t appliVersion, const String& userId, const String& package) {
    const auto [script, given] = CutAt(cgi, cgi.Contains(u"?") ? u'?' : u'&');
    // The leading "&" lets the search for "&pid=" below find a field that stands first, too.
    String query = given.IsNullOrEmpty() ? String(u"") : u"&" + given;
    const std::pair<String, String> fixed[] = {{u"&pid=", String::Of(Config::PID)},
                                               {u"&ver=", String::Of(appliVersion)},
                                               {u"&userid=", userId},
                                               {u"&pkg=", package}};
    // A field the caller has given wins over the fixed one, and an empty value, such as a missing
    // user id, adds none.
    for (const auto& [key, value] : fixed)
        if (!query.Contains(key)) query = query + VeltoBase::MakeQuery(key, value);
    // `given` may itself begin with "&", which makes "&&". There is at least the `pid` field, so
    // there is a first "&" to drop: "x.php&id=1" with PID 25 begins "x.php?id=1&pid=25".
    return script + u"?" + query.Replace(u"&&", u"&").Substring(1);
}

// Such as "/gm25/cgi/".
bool NamesProductFolder(std::u16string_view cgi) {
    constexpr std::u16string_view kHead = u"/gm";
    // Goes on after a false match: in "/gmx/gm25/cgi/" the first "/gm" has no digits behind it,
    // the second fits.
    for (size_t at = cgi.find(kHead); at != cgi.npos; at = cgi.find(kHead, at + 1)) {
        const size_t digits = at + kHead.size(), end = cgi.find_first_not_of(u"0123456789", digits);
        if (end != cgi.npos && end > digits && cgi.substr(end).starts_with(u"/cgi/")) return true;
    }
    return false;
}

String ProductFolder() {
    const bool phone =
        Config::APPLI_TYPE == Config::APPLITYPE_ANDROID || Config::APPLI_TYPE == Config::APPLITYPE_IPHONE;
    return (phone ? String(u"android") : String()) + u"/gm" + String::Of(Config::PID) + u"/cgi/";
}

String Enciphered(const String& query) {
    // `Encrypter::Encode` changes the bytes in place. The digest in `_2` is taken from the Base64
    // text before that is URL-encoded, and the result starts with an "&" that `MakeUrl` cuts off.
    const Bytes bytes = StringEx::GetBytes(query);
    Encrypter::Encode(bytes, QueryKey());
    const String text = Base64::Encode(bytes);
    return u"&_1=" + java::net::URLEncoder::Encode(text) + u"&_2=" + MD5::GetValue(StringEx::GetBytes(text));
}

// The fields that a field of an address stands for.
std::vector<String> Deciphered(const String& field) {
    if (!field.StartsWith(u"_1=")) return {field};
    const Bytes bytes = Base64::Decode(URLDecoder::Decode(CutAt(field, u'=').second));
    Encrypter::Decode(bytes, QueryKey());
    return java::lang::JString::New(bytes).Split(u'&');
}

}  // namespace

// ---- Addresses

String VeltoBase::MakeQuery(const String& key, const String& value) {
    // No value means no field at all, not an empty one. As keys, "id", "&id" and "id=" lead to the
    // same "&id=".
    if (value.IsNullOrEmpty()) return u"";
    const String head = key.StartsWith(u"&") ? key : u"&" + key;
    return (head.EndsWith(u"=") ? head : head + u"=") +
           java::net::URLEncoder::Encode(value.Replace(u"\b", u""));
}

String VeltoBase::MakeUrl(const String& cgi, const Bytes& send) {
    const Identity account = Account();
    return MakeUrl(this, account.appliVersion_, account.userId_, account.host_, cgi, send);
}

String VeltoBase::MakeUrl(VeltoBase* service, int32_t appliVersion, const String& userId, const String& host,
                          const String& cgi, const Bytes& send) {
    const bool absolute = cgi.StartsWith(u"http://") || cgi.StartsWith(u"https://");
    const int32_t name = absolute ? cgi.LastIndexOf(u'/') + 1 : 0;
    const String package = ui::ApplicationDevice::GetPackageName();
    const String script = WithFixedFields(cgi.Substring(name), appliVersion, userId, package);

    String url = cgi.Substring(0, name) + script;
    if (!absolute) url = host + (NamesProductFolder(script.View()) ? String() : ProductFolder()) + script;
    // Has to come before the query is enciphered, so that the hook gets the plain fields. With no
    // service there is no hook, and the usual log level stands.
    if (!absolute && service) url = service->Proc_changeUrl(url, script);

    int32_t logLevel = kUsualLogLevel;
    if (service) {
        const std::lock_guard lock(service->lock_);
        const auto set = service->cgiLogLevel_.find(StemOf(script));
        if (set != service->cgiLogLevel_.end()) logLevel = set->second;
    }

    const auto [path, query] = CutAt(url, u'?');
    String fields = query.IsNull() ? String() : Enciphered(query);
    if (!send.IsNull()) fields = fields + u"&_3=" + MD5::GetValue(send);
    // These fields stay outside the cipher. Each part begins with "&", so one cut at the front is
    // enough, whether or not there is a query or a body.
    fields = fields + u"&hl=" + (util::Language::Japanese() ? u"ja" : u"en") + u"&log=" +
             String::Of(logLevel) + u"&pkg=" + package;
    return path + u"?" + fields.Substring(1);
}

// Turns an address from `MakeUrl` back into readable fields. The query's digest, the language and
// the log level are dropped, and so is a repeated field, such as `pkg`, which travels both inside
// and outside the cipher. The body's digest `_3` stays.
String VeltoBase::DecodeUrl(const String& url) {
    const auto [path, query] = CutAt(url, u'?');
    if (query.IsNull()) return URLDecoder::Decode(url);
    std::vector<String> taken;
    for (const String& sent : query.Split(u'&')) {
        for (const String& encoded : Deciphered(sent)) {
            const String field = URLDecoder::Decode(encoded), key = CutAt(field, u'=').first;
            if (key != u"_2" && key != u"hl" && key != u"log" && std::ranges::count(taken, field) == 0)
                taken.push_back(field);
        }
    }
    return URLDecoder::Decode(path) + u"?" + util::StringUtil::Join(u"&", Array<String>::Of(taken));
}

// `cgi` has to be the stem that `StemOf` finds, "search" and not "friend/search.php", or `MakeUrl`
// misses the entry. Levels 1, 0 and 3 are stored as 103, so each has to be a single digit.
void VeltoBase::SetLogLevel(const String& cgi, int32_t send, int32_t recv, int32_t query) {
    const auto digit = [](int32_t level, int32_t usual) { return level == -1 ? usual : level; };
    const std::lock_guard lock(lock_);
    cgiLogLevel_[cgi] = 100 * digit(send, 2) + 10 * digit(recv, 2) + digit(query, 3);
}

// ---- Sending

VeltoBase::Parts VeltoBase::Connect(const String& cgi, const Bytes& send, bool split, bool autoLogin) {
    VeltoBase& service = GetInstance();
    const bool attended = autoLogin && !OfflineMode();
    Parts answer;
    if (!cgi.IsNull()) {
        // The login comes before `MakeUrl`, which writes the user id into the query.
        if (attended && !service.login_) service.ConnectLogin(false, false);
        answer = service.HttpConnect(service.MakeUrl(cgi, send), send, {.Check = true, .Split = split});
    }
    if (attended) service.Connected(cgi, send, split);
    return answer;
}

Bytes VeltoBase::Connect(const String& cgi, const Bytes& send) {
    const Parts answer = Connect(cgi, send, false, true);
    return answer.empty() ? nullptr : answer.front();
}

// Sends without the client: no login, no hook, and no `userid` field, because `MakeQuery` leaves
// out a null value.
Bytes VeltoBase::SConnect(const String& host, const String& cgi, const Bytes& send) {
    constexpr int32_t kAnyVersion = 100;
    if (cgi.IsNull()) return nullptr;
    const String address = io::Http::GetHttpsUrl(host.StartsWith(u"http") ? host : u"http://" + host);
    return io::Http::Connect(MakeUrl(nullptr, kAnyVersion, nullptr, address, cgi, send), send, true);
}

VeltoBase::Parts VeltoBase::HttpConnect(const String& url, const Bytes& send, io::RequestOptions options) {
    if (auto batched = RegistConnectBatching(url, send, options.Check, options.Split)) return *batched;
    {
        const std::lock_guard lock(lock_);
        // The limit is shared by several requests: if 4 of 10 seconds are gone, this one gets 6.
        // An own connection isn't given it.
        if (patience_) options.TimeoutMillis = patience_->Left();
    }
    ConnectObject* own = OwnConnection();
    return own ? own->Connect(url, send, options.Check, options.Split)
               : io::Http::Connect(url, send, options);
}

Bytes VeltoBase::HttpConnect(const String& url, const Bytes& send, bool check) {
    return HttpConnect(url, send, {.Check = check}).front();
}

std::unique_ptr<VeltoBase::ConnectObject> VeltoBase::ReadyConnection() {
    return std::make_unique<ConnectObject>(*this);
}

// Null means that the current thread has no connection of its own. The pointer is used after the
// lock is released, so the connection must not be disposed of meanwhile.
VeltoBase::ConnectObject* VeltoBase::OwnConnection() const {
    const std::lock_guard lock(lock_);
    const auto own =
        std::ranges::find(connects_, java::lang::JThread::CurrentThread(), &ConnectObject::thread_);
    return own == connects_.end() ? nullptr : *own;
}

// The list holds plain pointers and owns nothing, so `Dispose` has to take the entry out before
// the object goes.
VeltoBase::ConnectObject::ConnectObject(VeltoBase& service) : HttpObject(false), base_(service) {
    const std::lock_guard lock(base_.lock_);
    base_.connects_.push_back(this);
}

void VeltoBase::ConnectObject::Dispose() {
    const std::lock_guard lock(base_.lock_);
    std::erase(base_.connects_, this);
}

// ---- Bodies

Bytes VeltoBase::Compress(const Bytes& data, bool verify) {
    if (data.IsNullOrEmpty()) return data;
    try {
        const Bytes packed = util::Compressor::Compress(data);
        if (packed.Length() >= data.Length()) return data;
        if (verify && !std::ranges::equal(util::Compressor::Expand(packed), data)) return data;
        const Bytes tagged(static_cast<int32_t>(kZipTag.size()) + packed.Length());
        std::ranges::copy(packed, std::ranges::copy(kZipTag, tagged.begin()).out);
        return tagged;
    } catch (const Exception&) {
        return data;
    }
}

Bytes VeltoBase::Expand(const Bytes& data) {
    constexpr size_t kTag = kZipTag.size();
    // Data without the tag passes unchanged, which is how bodies that `Compress` left alone come
    // through. A failure to unpack tagged data isn't caught here.
    if (data.IsNull() || data.Span().size() <= kTag || !std::ranges::equal(data.Span().first(kTag), kZipTag))
        return data;
    return util::Compressor::Expand(Bytes::Of(data.Span().subspan(kTag)));
}

String VeltoBase::Encode(const String& src) {
    if (!Config::DEBUG) return u"";
    // Base64 first, then the cipher, then the bytes as numbers with commas between. `Decode` takes
    // such numbers and undoes the steps in reverse.
    const Bytes bytes = StringEx::GetBytes(Base64::Encode(src));
    Encrypter::Encode(bytes, DebugKey());
    return util::StringUtil::Join(u",", bytes);
}

String VeltoBase::Decode(const Array<int32_t>& src) {
    const Bytes bytes(src.Length());
    std::ranges::transform(src, bytes.begin(), [](int32_t value) { return static_cast<uint8_t>(value); });
    Encrypter::Decode(bytes, DebugKey());
    return java::lang::JString::New(Base64::Decode(bytes));
}

}  // namespace tarnwick::velto::teskel::system
