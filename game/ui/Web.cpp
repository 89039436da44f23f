/*
 * Builds the request addresses of the score service and sends them: each call that fetches takes
 * its address from the URL method of the same name and hands it to Http::Connect. Every address
 * starts with a script from Config and the game's version, and null arguments drop out of it. Only
 * registration can do without the network, and only its answer is rewritten before it goes back.
 */
#include "game/ui/Web.h"

#include "base/common/cfg/Config.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/io/Http.h"

namespace tarnwick::ui {

using velto::common::cfg::Config;
using velto::teskel::io::Http;

namespace {

// The version is joined with `&`, not `?`, so the configured script has to bring the start of the
// query itself.
String WithVersion(const String& script) {
    return script + u"&ver=" + String::Of(Config::APPLI_VERSION);
}

}  // namespace

String Web::CgiRegistURL(const String& cm, const String& r) {
    return WithVersion(Config::URL_REGIST) + MakeQuery(u"&cm=", cm) + MakeQuery(u"&r=", r);
}

String Web::CgiRegistScoreURL(const String& m, const String& s, const String& r) {
    return WithVersion(Config::URL_REGIST_SCORE) + MakeQuery(u"&m=", m) + MakeQuery(u"&s=", s) +
           MakeQuery(u"&r=", r);
}

String Web::CgiGetScoreURL(const String& m) {
    return WithVersion(Config::URL_GET_SCORE) + MakeQuery(u"&m=", m);
}

String Web::CgiRankingURL(const String& m, const String& r, const String& p) {
    return WithVersion(Config::URL_RANKING) + MakeQuery(u"&m=", m) + MakeQuery(u"&r=", r) +
           MakeQuery(u"&p=", p);
}

Bytes Web::CgiRegist(const String& cm, const String& r) {
    // With REGIST_ENABLE off nothing is sent, and "1" stands in for the service's answer.
    const String answer = Config::REGIST_ENABLE
                              ? java::lang::JString::New(Http::Connect(CgiRegistURL(cm, r), nullptr, true))
                              : u"1";
    return java::lang::StringEx::GetBytes(answer + u"\n" + String::Of(Config::APPLI_VERSION));
}

Bytes Web::CgiRegistScore(const String& m, const String& s, const String& r) {
    return Http::Connect(CgiRegistScoreURL(m, s, r), nullptr, false);
}

Bytes Web::CgiGetScore(const String& m) {
    return Http::Connect(CgiGetScoreURL(m), nullptr, false);
}

Bytes Web::CgiRanking(const String& m, const String& r, const String& p) {
    return Http::Connect(CgiRankingURL(m, r, p), nullptr, false);
}

}  // namespace tarnwick::ui
