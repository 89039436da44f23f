/*
 * Carries out one request at a time and keeps its error for later questions. Connect repeats
 * _connect for as long as no answer comes and the player wants another try. _connect prepares the
 * address and the body, lets Exchange wait for the device's request, then has the answer checked
 * and split. A refusal by the service is read into error_ by Refuse; for other failures _connect
 * fills in a general code. error_ is guarded by lock_, because other threads may read it or
 * interrupt the request.
 */
#include "base/teskel/io/HttpObject.h"

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/JThread.h"
#include "base/java/lang/StringEx.h"
#include "base/java/util/JCalendar.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"
#include "host/device/Http.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using java::lang::JString;
using java::lang::JThread;
using util::Language;
using util::Log;
using util::StreamUtil;

namespace {

constexpr int32_t kMarkLength = 2;  // of "OK"
// The pace of both waits: for the request and for the dialog to close.
constexpr int32_t kPollMillis = 10;
constexpr int32_t kPauseBeforeAskingAgain = 500;

// The numbers tell how far a request came: 1 begun, 2 exchange entered, 3 request made, 4 still
// waiting, 5 waiting over, 6 payload ready. 4 appears once for each round of waiting.
void Trace(int32_t point) {
    Log::Info(u"[HttpObject._connect] " + String::Of(point));
}

// The time makes each address a new one, so that no cache on the way answers in the server's place.
String Stamped(const String& url) {
    java::util::JCalendar now;
    now.SetTimeInMillis(util::ClockTime::GetTime());
    return url + (url.Contains(u"?") ? u"&" : u"?") + u"_ts=" + now.GetString(u"[YYYY][MM][DD][HH][mm][ss]");
}

// With this mark the server sees that a body has arrived completely.
Bytes Marked(const Bytes& body) {
    constexpr int32_t kEndMark = 1234567890;
    java::io::ByteArrayOutputStream marked;
    StreamUtil::Write(marked, body);
    StreamUtil::WriteInt(marked, kEndMark);
    return marked.ToByteArray();
}

// Drops the two letters of the mark and the character behind them: "OK\n0,0" becomes "0,0". The
// minimum lets an answer of just "OK" end up empty instead of reaching past its end.
Bytes BehindMark(const Bytes& answer) {
    constexpr size_t kHead = 3;
    return Bytes::Of(answer.Span().subspan(std::min(answer.Span().size(), kHead)));
}

// Waits until the player has closed the dialog, because what comes after the error would cover it or end the
// game. The UI thread can't wait, since it draws the dialog.
void AwaitClosing(const Ref<ui::Dialog>& dialog) {
    using ui::UiThread;
    // Another dialog in its place, or none, counts as closed. The test itself runs on the UI
    // thread, which owns the dialogs.
    const auto isClosed = [&] { return ui::Dialog::Current() != dialog; };
    if (!UiThread::CheckUiThread())
        UiThread::Wait([&] { return UiThread::RunOnUiThread(isClosed); }, kPollMillis, 0);
}

}  // namespace

// ---- Requests

HttpObject::Parts HttpObject::Connect(const String& url, const Bytes& send, const RequestOptions& options) {
    for (bool asked = false;; asked = true) {
        try {
            return _connect(url, send, options);
        } catch (const Exception&) {
            // Asks only when the exchange itself failed or timed out. A refusal by the service, an
            // interruption or switched-off networking leaves unanswered_ false and goes straight
            // to the caller.
            if (!unanswered_ || !(IsRetryEnable || options.AskRetry)) throw;
            const bool again = AskRetry(
                u"ネットワーク接続に失敗しました。\n電波が無いか、通信が許可されていない可能性があります。",
                u"Failure to network connection. \nOr radio waves do not, there is a possibility that the "
                u"communication is not permitted.",
                asked);
            if (!again) throw;
        }
    }
}

bool HttpObject::AskRetry(const String& japanese, const String& english, bool askedBefore) {
    using ui::Dialog;
    // From the second question on there is a pause, so that a request failing at once doesn't
    // bring the dialog back without a break.
    if (askedBefore) JThread::Sleep(kPauseBeforeAskingAgain);
    Ref<Dialog> dialog;
    const bool again = ui::UiThread::RunOnUiThread([&] {
        // With GUI_DIALOG on, a plain error dialog without the two buttons is shown instead of the
        // question.
        const bool inJapanese = Language::Japanese(), canWait = !Config::GUI_DIALOG;
        dialog = New<Dialog>(canWait ? Dialog::DIALOG_YESNO : Dialog::DIALOG_ERROR,
                             inJapanese ? String(u"接続確認") : String(u"Connection"));
        dialog->SetText(inJapanese ? japanese : english);
        if (canWait) dialog->SetButtons((inJapanese ? String(u"再接続,中止") : u"Retry,Cancel").Split(u','));
        return dialog->Show() == Dialog::BUTTON_YES;
    });
    AwaitClosing(dialog);
    return again;
}

HttpObject::Parts HttpObject::_connect(const String& url, const Bytes& send, const RequestOptions& options) {
    Trace(1);
    // Reset on each attempt, or Connect would judge a later failure by an earlier one.
    unanswered_ = false;
    // This script no longer exists on the servers.
    if (url.Contains(u"get_score.php")) return {java::lang::StringEx::GetBytes(u"OK\n0,0")};
    {
        // A repeated request starts without the old error, and an interruption of the attempt
        // before doesn't stop it.
        const std::lock_guard lock(lock_);
        error_ = {};
        interrupted_ = false;
    }

    const String address = Http::GetHttpsUrl(Stamped(url));
    if (Config::TRACE_URL) Log::Info(u"[URL] " + Http::WithoutQuery(address));
    try {
        // A request without a body never gets the mark; otherwise it would turn from a GET into a
        // POST.
        const bool marked = !send.IsNull() && options.PostMark && Config::POST_MARK;
        const Bytes answer = Exchange(address, marked ? Marked(send) : send, options.TimeoutMillis);
        const Bytes payload = options.Check ? Checked(answer) : answer;
        Trace(6);
        return PartsOf(payload, options.Split);
    } catch (const std::exception&) {
        const std::lock_guard lock(lock_);
        error_.Url = address;
        // A code that Refuse read from the answer stays; where none was set, HTTP_NG takes the
        // place of 0, so that a failure never reads as HTTP_OK.
        if (error_.Code == Http::HTTP_OK) error_.Code = Http::HTTP_NG;
        throw;
    }
}

Bytes HttpObject::Exchange(const String& address, const Bytes& body, int64_t timeoutMillis) {
    Trace(2);
    if (!Config::INTERNET)
        throw Exception(u"インターネット通信は無効です！。Config.INTERNETを確認してください。");

    // The time runs from before the request is made, so making it counts too.
    const host::Deadline deadline(timeoutMillis);
    // Null decides for GET; a body that is empty but not null is still posted.
    const auto request = body.IsNull() ? host::HttpRequest::Get(address.ToUtf8())
                                       : host::HttpRequest::Post(address.ToUtf8(), body.Span());
    connecting_ = true;
    // Clears the flag on each way out, including the exceptions below.
    const Finally end([this] { connecting_ = false; });
    Trace(3);
    // Ends when the request is done, when Interrupt has set its flag, or when the time is up.
    while (!request->Await(kPollMillis) && !interrupted_ && deadline.Left() > 0) {
        Trace(4);
        JThread::Sleep(0);  // ends this thread when the player has quit
    }
    Trace(5);

    // Comes before the result is looked at, so an interrupted request fails even if its answer has
    // just arrived.
    if (interrupted_) throw java::lang::InterruptedException(u"interrupted");
    // Not done and not interrupted leaves only the deadline, hence "timeout". An empty text means
    // that an answer came.
    const std::string error = request->IsDone() ? request->Error() : "timeout";
    unanswered_ = !error.empty();
    if (unanswered_) throw IOException(String::FromUtf8(error));
    return Bytes::Of(request->Body());
}

// ---- Answers

Bytes HttpObject::PayloadOf(const Bytes& answer) {
    // Null means that the answer doesn't begin with "OK". The length is tested first, so the two
    // letters are there to be read.
    return answer.Length() >= kMarkLength && answer[0] == 'O' && answer[1] == 'K' ? BehindMark(answer)
                                                                                  : nullptr;
}

HttpObject::Parts HttpObject::PartsOf(const Bytes& payload, bool split) {
    // Without splitting there is exactly one part, which the short form of Http::Connect relies on
    // when it takes the front one.
    if (!split) return {payload};
    Parts parts;
    java::io::ByteArrayInputStream stream(payload);
    // Each part is preceded by its length. An empty payload gives no parts at all.
    while (stream.Available() > 0)
        parts.push_back(StreamUtil::Read(stream, StreamUtil::ReadCount(stream, 1)));
    return parts;
}

Bytes HttpObject::Checked(const Bytes& answer) {
    if (answer.Length() < kMarkLength)
        throw IOException(u"response " + String::Of(answer.Length()) + u" bytes");
    const Bytes payload = PayloadOf(answer);
    // Refuse always throws, so a null payload never gets to the return.
    if (payload.IsNull()) Refuse(answer);
    return payload;
}

// Behind the first three bytes the first line is a number and the second a message, in which "|"
// stands for a line break: "5\nFull|Later" gives code 5 and a text of two lines. With a number
// alone Text stays null and GetErrorText falls back to its general advice.
void HttpObject::Refuse(const Bytes& answer) {
    constexpr int32_t kMostShown = 1000;  // bytes; a dialog would lay out a flood of them for minutes
    Error error{.Body = JString::New(answer)};
    // The cut to 1000 bytes comes before the head is dropped, so at most 997 are shown. Body keeps
    // the whole answer.
    const String text =
        JString::New(BehindMark(Bytes::Of(answer.Span(0, std::min(answer.Length(), kMostShown)))));
    const Array<String> lines = util::StringUtil::Split(text, u"\n");
    try {
        if (lines.Length() > 0) error.Code = java::lang::JInteger::ParseInt(lines[0]);
        if (lines.Length() > 1) error.Text = lines[1].Replace(u"|", u"\n");
    } catch (const Exception&) {
        // This is probably a page of another server. Its tags must not be taken for our own mark-up.
        error.Code = Http::HTTP_NG;
        error.Text = text.Replace(u"<", u"(").Replace(u">", u")").Replace(u"\n", u" ");
    }
    // Such a page may contain the address. So only the service's own words are logged.
    Log::Info(u"Http\t\t[error]" + String::Of(error.Code) + u":" +
              (error.Code == Http::HTTP_NG ? String() : error.Text));
    {
        const std::lock_guard lock(lock_);
        error_ = error;
    }
    // Outside the block above, because GetErrorText takes lock_ again.
    throw util::VeltoException(u"http error", GetErrorText());
}

// Only leaves word: the thread in Exchange notices the flag at its next round of waiting and
// throws there.
void HttpObject::Interrupt() {
    const std::lock_guard lock(lock_);
    interrupted_ = true;
    error_.Url = nullptr;
    error_.Code = Http::HTTP_NG;
}

// ---- The last error

HttpObject::Error HttpObject::Failure() const {
    // Hands out a copy, so callers can read it after the lock is gone.
    const std::lock_guard lock(lock_);
    return error_;
}

String HttpObject::GetErrorText() const {
    if (const String text = Failure().Text; !text.IsNull()) return text;
    if (Language::Japanese()) return Language::LT(u"通信を許可し電波状況<br>を確認して下さい");
    return u"Make sure to allow connection to network and<br>check your signal quality.";
}

int32_t HttpObject::PopErrorCode() {
    const std::lock_guard lock(lock_);
    // Takes the code alone; text and address stay until they are popped themselves.
    return std::exchange(error_.Code, Http::HTTP_OK);
}

String HttpObject::PopErrorText() {
    // Read before locking, since GetErrorText locks by itself. Once popped, the next question gets
    // the general advice.
    const String text = GetErrorText();
    const std::lock_guard lock(lock_);
    error_.Text = nullptr;
    return text;
}

String HttpObject::PopErrorUrl() {
    const std::lock_guard lock(lock_);
    return std::exchange(error_.Url, nullptr);
}

}  // namespace tarnwick::velto::teskel::io
