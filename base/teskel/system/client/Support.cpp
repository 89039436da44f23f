// Saves on their way to the support and back. These requests are plain and need no login: they must work when
// nothing else does.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/java/net/URLEncoder.h"
#include "base/java/util/JCalendar.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/ui/app/UIException.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/Progress.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;
using io::Http;
using java::lang::JString;
using java::net::URLEncoder;

namespace {

// Sends a save to the support, fetches one back and deletes the support's copy, calling `Http`
// directly with fields of its own instead of going through `MakeUrl`. `SpOut` sends what
// `MakeSendDataTask` cuts up: a text about the device and a possible error, then the save in
// pieces of at most 1 MiB, one request each. `SpIn` asks for the size first, makes room for the
// whole file and fetches it piece by piece.
constexpr int32_t kPiece = 1 << 20;
constexpr int32_t kLargestFile = 64 * kPiece;  // far beyond all saves together

void Report(util::Progress* progress, int64_t done, int64_t all) {
    // `progress` may be null, but `all` must not be 0. The product needs 64 bits: 64 MiB times 100
    // is 6,710,886,400, beyond an `int32_t`.
    if (progress) progress->Value = static_cast<int32_t>(done * 100 / all);
}

String Endpoint() {
    return VeltoBase::URL_SP() + u"&ver=" + String::Of(Config::APPLI_VERSION);
}

String FileOf(const String& code) {
    return (code.IsNullOrEmpty() ? u"save" : URLEncoder::Encode(code)) + u".bin";
}

// The time, and the player as he calls himself.
String LabelOf(String name) {
    if (name.IsNull()) name = u"";
    for (const char16_t unit : {u'\b', u'\r', u'\n', u'\t'})
        name = name.Replace(String::Of(unit), u"");
    name = name.Trim();
    // The space is encoded along with the name and sets it off from the time; without a name the
    // time stands alone.
    return java::util::JCalendar().GetString(u"([YYYY].[MM].[DD]_[HH].[mm].[ss])") +
           (name.IsNullOrEmpty() ? name : URLEncoder::Encode(u" " + name));
}

String DeviceName() {
    if (Config::TESKEL_EDITOR) return u"Editor";
    if (Config::APPLI_TYPE != Config::APPLITYPE_ANDROID) return u"iOS";
    return String::FromUtf8(ui::UiThread::RunOnUiThread([] { return host::Device::Current().Model(); }));
}

// "login,4" and a line feed.
String LastFailedRequest() {
    const String url = Http::WithoutQuery(Http::GetErrorUrl());
    if (url.IsNullOrEmpty()) return u"";
    const String file = url.Substring(url.LastIndexOf(u'/') + 1);
    // The name is cut at its last dot, and one without a dot stays whole.
    const String script(file.View().substr(0, file.View().rfind(u'.')));
    return script + u"," + String::Of(Http::GetErrorCode()) + u"\n";
}

String StatusOf(const std::exception_ptr& error) {
    // An `exception_ptr` shows its type just by being thrown again. It must not be null here.
    try {
        std::rethrow_exception(error);
    } catch (const io::ConnectionException& known) {
        return u"," + String::Of(known.GetStatus());
    } catch (const ui::UIException& known) {
        return u"," + String::Of(known.GetStatus());
    } catch (const std::exception&) {
        return u"";
    }
}

// None when the support has no such file.
std::optional<int32_t> AskSize(const String& url) {
    const String answer = JString::New(Http::Connect(url + u"&size=1", nullptr, false));
    if (answer.StartsWith(u"NG")) {
        const std::vector<String> lines = answer.Split(u'\n');
        // A refusal with "-200" in its second line means that there is no such file; other
        // refusals throw.
        if (lines.size() > 1 && lines[1].Trim() == u"-200") return std::nullopt;
        throw IOException(u"the support refuses the file");
    }
    const int32_t size = java::lang::JInteger::ParseInt(answer.Trim());
    // Checked before `SpIn` reserves memory of this size.
    if (size < 0 || size > kLargestFile) throw IOException(u"the file has an impossible size");
    return size;
}

// A piece of a save may well begin with "NG", so a refusal is known by its whole first line.
void Fetch(const String& url, int32_t position, std::span<uint8_t> piece) {
    constexpr std::string_view kRefusal = "NG\n";
    const auto length = static_cast<int32_t>(piece.size());
    const Bytes answer =
        Http::Connect(url + u"&pos=" + String::Of(position) + u"&len=" + String::Of(length), nullptr, false);
    // `in1` reaches the end just when the answer begins with the whole of "NG\n". An answer of the
    // wrong length or a refusal throws before a byte is copied.
    if (answer.Length() != length || std::ranges::mismatch(kRefusal, answer).in1 == kRefusal.end())
        throw IOException(u"the file breaks off");
    std::ranges::copy(answer, piece.begin());
}

}  // namespace

String VeltoBase::URL_SP() {
    return Config::SUPPORT_HOST + u"/" + Config::SUPPORT_PATH +
           (IsDevelopment() ? String(u"/save_debug.php") : u"/save.php") + u"?pid=" + String::Of(Config::PID);
}

// ---- There

void VeltoBase::SpOut(util::Progress* progress, const Bytes& data, const String& name,
                      const String& infomation, const std::exception_ptr& error) {
    Report(progress, 0, 1);
    // The label is made once, so that all pieces of one save carry the same time and name.
    const String package = ui::ApplicationDevice::GetPackageName(), label = LabelOf(name);
    const String url = Endpoint() + (error ? String(u"&err=1") : u"") + u"&pkg=" + package;
    const std::vector<SpTask> tasks = MakeSendDataTask(
        data, u"pkg=" + package + (infomation.IsNull() ? infomation : u"\n" + infomation), error);
    int64_t sent = 0;
    for (const SpTask& task : tasks) {
        Http::Connect(
            url + u"&file=" + task.File + u"&index=" + String::Of(task.Position) + u"&name=" + label,
            task.Data, true);
        // A save of 3 MiB makes four tasks with the text, so this goes 25, 50, 75, 100. An
        // exception ends the loop, with the earlier pieces already sent.
        Report(progress, ++sent, std::ssize(tasks));
    }
}

std::vector<VeltoBase::SpTask> VeltoBase::MakeSendDataTask(const Bytes& data, const String& infomation,
                                                           const std::exception_ptr& error) {
    String text = u"dev=" + Config::GetPlatform() + u"[" + DeviceName() + u"]\nver=" +
                  String::Of(Config::APPLI_VERSION) + u"\n";
    if (GetInstance().CheckUserId()) text = text + u"userid=" + GetInstance().GetUserId() + u"\n";
    text = text + u"locale=" + java::util::JLocale::GetDefault().ToString() + u"\n" + infomation;
    // Lets the error start on a line of its own.
    if (!text.EndsWith(u"\n")) text = text + u"\n";
    if (error) text = text + u"error=" + LastFailedRequest() + DescribeError(error) + StatusOf(error);

    std::vector<SpTask> tasks{{u"info", java::lang::StringEx::GetBytes(text), 0}};
    // 2.5 MiB give three pieces at positions 0, 1 and 2, the last of 524,288 bytes. The position
    // counts pieces, while `SpIn` asks by byte. An empty save leaves just the text.
    for (int32_t at = 0; at < data.Length(); at += kPiece)
        tasks.push_back(
            {u"save", Bytes::Of(data.Span(at, std::min(kPiece, data.Length() - at))), at / kPiece});
    return tasks;
}

// ---- And back

Bytes VeltoBase::SpIn(util::Progress* progress, const String& code) {
    Report(progress, 0, 1);
    const String url = Endpoint() + u"&load=" + FileOf(code);
    const std::optional<int32_t> size = AskSize(url);
    // A missing file gives an empty array, not null, the same as a file of size 0.
    if (!size) return Bytes(0);

    const Bytes data(*size);
    for (int32_t at = 0; at < *size; at += kPiece) {
        const int32_t length = std::min(kPiece, *size - at);
        Fetch(url, at, data.Span(at, length));
        Report(progress, at + length, *size);
    }
    return data;
}

void VeltoBase::SpDelete(const String& code) {
    // Without a code `FileOf` would name "save.bin", so that file is left alone.
    if (Config::DEBUG || code.IsNullOrEmpty()) return;
    try {
        Http::Connect(Endpoint() + u"&delete=" + FileOf(code), nullptr, true);
    } catch (const Exception& error) {
        // A failed deletion is logged and the caller isn't told.
        util::Log::Info(u"the support's copy", error);
    }
}

}  // namespace tarnwick::velto::teskel::system
