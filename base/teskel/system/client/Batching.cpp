// A start asks much the same every time. What one run asked is kept in the preferences, and the next sends it
// all in one request; when it then comes to ask, the answers are already there. Addresses name the player,
// so the log gets only the names of scripts.
#include <algorithm>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Pattern.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::system {

using io::Http;
using io::PlayerPrefs;
using ui::UiThread;
using util::Log;
using util::StreamUtil;

namespace {

constexpr char16_t kPrefCommands[] = u"BATCH_CONNECTION";

const String kUsualPatterns[] = {
    uR"(login\.php\?userid=[0-9]+)",
    uR"(counter\.php\?values=boot\+1&)",
    uR"(appli\.php\?mode=update)",
    uR"(regist_friend\.php)",
    uR"(friend_get\.php)",
    uR"(arena_log\.php\?mode=list)",
    uR"(gamedata\.php\?mode=get)",
    u"1\t"
    uR"(lineup\.php\?mode=list)",
    uR"(friend_random\.php)",
};

struct ConnectCommand {
    bool Equals(const String& url, const Bytes& send) const {
        return url_ == url && send_.IsNull() == send.IsNull() &&
               (send.IsNull() || std::ranges::equal(send_, send));
    }

    String url_, decodeUrl_;
    Bytes send_;
    Bytes result_;  // the batch's answer, until it is used
};
using Commands = std::vector<ConnectCommand>;

struct UsualRequest {
    explicit UsualRequest(const std::vector<String>& parts)
        : expression(u"\\b" + parts.back() + u"\\b"),
          kept(parts.size() > 1 && java::lang::JInteger::ParseInt(parts.front()) == 1) {}
    bool Matches(const ConnectCommand& command) const { return expression.IsIn(command.decodeUrl_); }

    util::Pattern expression;
    bool kept;
};

// What is known between StartConnectBatching and EndConnectBatching.
struct Batching {
    Bytes TakeAnswer(const String& url, const Bytes& send);
    void Record(const ConnectCommand& command);
    void CarryOver();

    std::vector<UsualRequest> patterns;
    Commands last, now;
    String log;
};

std::mutex batchingLock;
std::optional<Batching> batching;

Bytes Batching::TakeAnswer(const String& url, const Bytes& send) {
    for (ConnectCommand& command : last)
        if (!command.result_.IsNull() && command.Equals(url, send))
            return std::exchange(command.result_, nullptr);
    return nullptr;
}

void Batching::Record(const ConnectCommand& command) {
    if (std::ranges::any_of(now,
                            [&](const auto& known) { return known.Equals(command.url_, command.send_); }))
        return;
    const bool usual =
        std::ranges::any_of(patterns, [&](const UsualRequest& one) { return one.Matches(command); });
    if (usual) now.push_back(command);
    log = log + (usual ? u"\n○\t" : u"\n×\t") + Http::WithoutQuery(command.url_);
}

void Batching::CarryOver() {
    for (const UsualRequest& pattern : patterns) {
        const auto matches = std::bind_front(&UsualRequest::Matches, &pattern);
        if (pattern.kept && std::ranges::none_of(now, matches))
            std::ranges::copy_if(last, std::back_inserter(now), matches);
    }
}

// The server gets them without their plain addresses.
Bytes Written(const Commands& commands, bool stored) {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int32_t>(commands.size()));
    for (const ConnectCommand& command : commands) {
        StreamUtil::WriteString(stream, command.url_);
        if (stored) StreamUtil::WriteString(stream, command.decodeUrl_);
        StreamUtil::WriteBlock(stream, command.send_);
    }
    return stream.ToByteArray();
}

Commands StoredCommands() {
    constexpr int32_t kLeastBytes = 12;
    const String text = UiThread::RunOnUiThread([] { return PlayerPrefs::GetString(kPrefCommands); });
    if (text.IsNullOrEmpty()) return {};
    try {
        java::io::ByteArrayInputStream stream(util::Base64::Decode(text));
        Commands commands;
        for (int32_t left = StreamUtil::ReadCount(stream, kLeastBytes); left > 0; left--)
            commands.push_back({StreamUtil::ReadString(stream), StreamUtil::ReadString(stream),
                                StreamUtil::ReadBlock(stream)});
        return commands;
    } catch (const Exception& error) {
        Log::Info(u"the stored batch", error);
        return {};
    }
}

void HandOut(const VeltoBase::Parts& answers, Commands& commands, int64_t millis) {
    if (answers.size() > commands.size()) throw FormatException(u"the batch has more answers than requests");
    String log = u"通信バッチの実行結果(" + String::Of(millis) + u"ms)";
    for (size_t i = 0; i < answers.size(); i++) {
        commands[i].result_ = answers[i];
        log = log + u"\n#" + String::Of(uint64_t{i + 1}) + u" " + Http::WithoutQuery(commands[i].url_) +
              u"\n\t[" + String::Of(answers[i].Length()) + u" bytes]";
    }
    Log::Info(log);
}

}  // namespace

void VeltoBase::StartConnectBatching(const std::vector<String>& extCgiList) {
    if (OfflineMode()) return;
    Batching begun{.last = StoredCommands()};
    for (const std::span<const String> lines :
         {std::span<const String>(kUsualPatterns), std::span(extCgiList)})
        for (const String& line : lines)
            begun.patterns.emplace_back(line.Split(u'\t'));
    if (!begun.last.empty()) {
        const int64_t begin = host::Clock::UtcMillis();
        const Parts answers = CgiBatch(Written(begun.last, false));
        HandOut(answers, begun.last, host::Clock::UtcMillis() - begin);
    }
    const std::lock_guard lock(batchingLock);
    batching = std::move(begun);
}

VeltoBase::Parts VeltoBase::CgiBatch(const Bytes& post) {
    return OfflineMode() ? Parts() : Connect(u"batch.php", post, true, false);
}

std::optional<VeltoBase::Parts> VeltoBase::RegistConnectBatching(const String& url, const Bytes& send,
                                                                 bool check, bool split) {
    const std::lock_guard lock(batchingLock);
    if (!batching || OfflineMode() || url.IsNull() || !url.Contains(u".php")) return std::nullopt;
    batching->Record({url, DecodeUrl(url), send.Clone()});
    Bytes answer = batching->TakeAnswer(url, send);
    if (check && !answer.IsNull()) answer = io::HttpObject::PayloadOf(answer);
    if (answer.IsNull()) return std::nullopt;
    return io::HttpObject::PartsOf(answer, split);
}

Bytes VeltoBase::RegistConnectBatching(const String& url, const Bytes& send, bool check) {
    const std::optional<Parts> answer = RegistConnectBatching(url, send, check, false);
    return answer ? answer->front() : nullptr;
}

void VeltoBase::EndConnectBatching() {
    std::unique_lock lock(batchingLock);
    std::optional<Batching> ended = std::exchange(batching, std::nullopt);
    lock.unlock();
    if (!ended) return;
    ended->CarryOver();
    UiThread::RunOnUiThread([text = util::Base64::Encode(Written(ended->now, true))] {
        PlayerPrefs::SetString(kPrefCommands, text);
        PlayerPrefs::Save();
    });
    if (!ended->log.IsNull()) Log::Info(u"バッチ記録\t接続先" + ended->log);
}

}  // namespace tarnwick::velto::teskel::system
