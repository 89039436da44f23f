// The other side of the online service, on a port of this machine. It refuses a request whose digests or end
// mark are wrong, deciphers the query, and notes what it was asked. It knows the login, the time, batches and
// the support's files; every other script answers "OK" until a test teaches it better:
//
//     server.SetAnswer("version", Ok("160"));
//     server.Serve("friend_get", [](const Request& r) { return Ok(Block(r.Field("friendid"))); });
//     server.Web().SetTrouble(host::WebServer::Trouble::CutOff);
#pragma once

#include <mutex>

#include "base/common/cfg/Config.h"
#include "base/java/net/URLDecoder.h"
#include "base/teskel/system/ErrorCode.h"
#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/codec/MD5.h"
#include "tests/host/WebServer.h"

namespace tarnwick::velto::teskel::system {

// A request enters through Receive on the server's thread, goes on to Run, which checks and notes
// it, and ends in the script of its name. Scripts, files and noted requests are shared with the
// test's thread and are touched only under lock_. Some scripts are bound to this object, so it has
// to stay where it is.
class ServiceServer {
public:
    struct Request {
        std::string script;                         // "login"
        std::string query;                          // deciphered and decoded
        std::map<std::string, std::string> fields;  // those of the query, and the plain ones
        std::string body;                           // without the end mark
        std::string whole;

        std::string Field(const std::string& name) const {
            return fields.contains(name) ? fields.at(name) : "";
        }
    };
    using Script = std::function<std::string(const Request&)>;  // runs on the server's thread

    // After the status come, line by line, the version 160, the time in milliseconds, the user's
    // id 424242 and the friend id 777. The last line holds the arguments, which the client reads
    // as 3, 31 and 0.
    static constexpr char kLogin[] = "OK\n160\n1700000000000\n424242\n777\n5\n-\n3,0x1F,abc";

    // ---- The makings of answers
    static std::string Ok(const std::string& payload = "") { return "OK\n" + payload; }
    static std::string Refusal(int32_t code) { return "NG\n" + std::to_string(code); }
    // Highest byte first, as RunBatch reads it back: Int(258) is the bytes 0, 0, 1, 2.
    static std::string Int(int32_t n) { return {char(n >> 24), char(n >> 16), char(n >> 8), char(n)}; }
    static std::string Block(const std::string& bytes) { return Int(int32_t(bytes.size())) + bytes; }
    static std::string Text(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
    static Bytes BytesOf(const std::string& text) {
        return Bytes::Of(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
    }

    ServiceServer() {
        SetAnswer("login", kLogin);
        SetAnswer("time", Ok("1700000000000"));
        Serve("batch", std::bind_front(&ServiceServer::RunBatch, this));
        Serve("save", std::bind_front(&ServiceServer::KeepFiles, this));
        Serve("getEncKeyOpenSSL", [](const Request& r) { return "+" + r.Field("keyword1"); });
        SetAnswer("getUsrObjId", "");
    }

    String Root() const { return String::FromUtf8(web_.Root()); }
    host::WebServer& Web() { return web_; }

    void Serve(const std::string& name, Script script) {
        const std::lock_guard lock(lock_);
        scripts_[name] = std::move(script);
    }
    void SetAnswer(const std::string& name, const std::string& answer) {
        Serve(name, [answer](const Request&) { return answer; });
    }
    std::vector<Request> TakeRequests() {
        const std::lock_guard lock(lock_);
        return std::exchange(requests_, {});
    }
    std::vector<std::string> TakeScripts() {
        std::vector<std::string> scripts;
        for (const Request& request : TakeRequests())
            scripts.push_back(request.script);
        return scripts;
    }

    // The support's files: "info" and "save" are the last that came, "CODE.bin" is what a player may fetch.
    std::string File(const std::string& name) {
        const std::lock_guard lock(lock_);
        return files_.contains(name) ? files_[name] : "";
    }
    void SetFile(const std::string& name, const std::string& content) {
        const std::lock_guard lock(lock_);
        files_[name] = content;
    }

    // The player has logged in with his browser. The account host enciphers by putting a "+" in front.
    void KeepAccount(const std::string& key, const std::string& id) {
        Serve("getUsrObjId", [=](const Request& r) { return r.Field("keyword1") == key ? id : ""; });
    }

    // Not guarded by lock_, so set it before the first request can come. It may block: Receive
    // calls it without holding the lock and before the request is noted.
    std::function<void()> beforeAnswer;  // on the server's thread

private:
    static std::string Decoded(const std::string& text) {
        return java::net::URLDecoder::Decode(String::FromUtf8(text)).ToUtf8();
    }
    static std::string Digest(const std::string& text) { return util::MD5::GetValue(BytesOf(text)).ToUtf8(); }

    // Only the first = splits a part, so a=b=c gives a the value b=c. Names stay as they are,
    // values are decoded, a part without = is skipped, and a repeated name keeps its last value.
    static void AddFields(Request& request, const std::string& query) {
        for (const String& part : String::FromUtf8(query).Split(u'&')) {
            const std::string field = part.ToUtf8();
            const size_t sign = field.find('=');
            if (sign != field.npos) request.fields[field.substr(0, sign)] = Decoded(field.substr(sign + 1));
        }
    }

    // False when a digest is wrong.
    static bool Decipher(Request& request, bool posted) {
        if (!request.fields.contains("_1")) return true;
        const Bytes query = util::Base64::Decode(String::FromUtf8(request.Field("_1")));
        const Bytes key = util::Encrypter::ParseKey(common::cfg::Config::QUERY_KEY);
        // Deciphers in place: Text(query) below already reads the plain text. Only the first three
        // bytes of the parsed key take part.
        util::Encrypter::Decode(query, Bytes::Of(key.Span(0, 3)));
        request.query = Decoded(Text(query));
        // The fields are taken from the text before decoding, so that an escaped & inside a value
        // doesn't split it.
        AddFields(request, Text(query));
        // _2 covers the Base64 text, not the plain query. _3 covers the body without its end mark
        // and must be empty or absent when nothing was posted; an empty posted body still needs
        // the digest of no bytes.
        return request.Field("_2") == Digest(request.Field("_1")) &&
               request.Field("_3") == (posted ? Digest(request.body) : "");
    }

    std::optional<std::string> Receive(const std::string& line, const std::string& whole) {
        if (line.find(".php") == line.npos) return std::nullopt;
        if (beforeAnswer) beforeAnswer();
        if (!line.starts_with("POST")) return Run(line, std::nullopt, whole);
        const std::string body = whole.substr(whole.find("\r\n\r\n") + 4), mark = Int(1234567890);
        if (line.find('?') == line.npos) return Run(line + "?" + body, std::nullopt, whole);  // a plain form
        if (!body.ends_with(mark)) return Refusal(ErrorCode::ERROR_PARAM_NG);
        return Run(line, body.substr(0, body.size() - mark.size()), whole);
    }

    std::string Run(const std::string& url, const std::optional<std::string>& body,
                    const std::string& whole) {
        // The name lies between .php and the last slash before it: /x/gm25/cgi/a.php gives a.
        const size_t end = url.find(".php"), begin = url.rfind('/', end) + 1;
        Request request{.script = url.substr(begin, end - begin), .body = body.value_or(""), .whole = whole};
        AddFields(request, url.substr(url.find('?') + 1));
        // Refused before it is noted, so TakeRequests doesn't show a request with a wrong digest.
        if (!Decipher(request, body.has_value())) return Refusal(ErrorCode::ERROR_CHECK_SUM);

        std::unique_lock lock(lock_);
        requests_.push_back(request);
        // For an unknown name [] makes an empty entry, which is answered with OK below. The copy
        // stays valid when the test replaces the script meanwhile.
        const Script script = scripts_[request.script];
        // Released before the script runs: KeepFiles takes the same lock, and RunBatch comes back
        // into Run, so holding it would block the thread on itself.
        lock.unlock();
        return script ? script(request) : "OK";
    }

    // The body is four bytes, skipped here, and then pairs of blocks: an address and its body.
    // Each pair goes through Run like a request of its own and is noted after the batch itself.
    std::string RunBatch(const Request& batch) {
        std::string_view rest = std::string_view(batch.body).substr(4);
        // A negative size stands for no body and takes only its own four bytes: FF FF FF FF is -1.
        // The uint8_t keeps a byte such as FF from filling the upper bits with ones.
        const auto next = [&]() -> std::optional<std::string> {
            int32_t size = 0;
            for (const char byte : rest.substr(0, 4))
                size = size << 8 | uint8_t(byte);
            const std::string block(rest.substr(4, size_t(std::max(size, 0))));
            rest.remove_prefix(4 + block.size());
            return size < 0 ? std::nullopt : std::optional(block);
        };
        std::string answers;
        while (!rest.empty()) {
            const std::string url = next().value();
            answers += Block(Run(url, next(), "BATCHED"));
        }
        return Ok(answers);
    }

    std::string KeepFiles(const Request& request) {
        const std::lock_guard lock(lock_);
        if (request.fields.contains("file")) {
            std::string& file = files_[request.Field("file")];
            // Index 0 starts the file anew, any other adds to it: ab at 0 and then cd at 1 leave
            // abcd.
            file = (request.Field("index") == "0" ? "" : file) + request.body;
            return Ok();
        }
        if (request.fields.contains("delete"))
            return files_.erase(request.Field("delete")) ? Ok() : Refusal(1);
        const auto file = files_.find(request.Field("load"));
        if (file == files_.end()) return Refusal(-200);
        // The size, like the piece of the file below, goes out bare, without the OK line.
        if (request.fields.contains("size")) return std::to_string(file->second.size());
        return file->second.substr(std::stoul(request.Field("pos")), std::stoul(request.Field("len")));
    }

    std::mutex lock_;
    std::map<std::string, Script> scripts_;
    std::map<std::string, std::string> files_;
    std::vector<Request> requests_;
    // Comes last so that the lock and the maps exist before a request can reach Receive, and is
    // destroyed before they are.
    host::WebServer web_{{}, std::bind_front(&ServiceServer::Receive, this)};
};

}  // namespace tarnwick::velto::teskel::system
