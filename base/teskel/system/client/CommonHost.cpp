// What the common host keeps beside the list of games: the adverts for them, and the language packs that
// players make.
#include <cctype>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::system {

namespace {

constexpr char16_t kLineup[] = u"com/cgi/lineup.php", kLangPack[] = u"com/cgi/langpack.php";

// Check and set name a pack by the same three fields, so both build them here.
String PackFields(const String& mode, const String& file, int32_t ver, int32_t hash) {
    return VeltoBase::MakeQuery(u"mode", mode) + VeltoBase::MakeQuery(u"file", file) +
           VeltoBase::MakeQuery(u"ver", ver) + VeltoBase::MakeQuery(u"hash", hash);
}

// The browser shows it, so ordinary names stay readable, which they don't with URLEncoder.
String NameInAddress(const String& file) {
    constexpr std::string_view kHarmless = "-._()", kDigits = "0123456789ABCDEF";
    std::string name;
    // Both the ordinary space and the ideographic one are dropped, not encoded, so "My Pack"
    // becomes "MyPack". What is left is handled byte by byte as UTF-8, so "é" becomes "%C3%A9".
    for (const uint8_t byte : file.Replace(u" ", u"").Replace(u"\u3000", u"").ToUtf8()) {
        const auto letter = static_cast<char>(byte);
        // The byte is unsigned, as isalnum needs: a negative char would be outside the range it
        // accepts.
        const bool stays = std::isalnum(byte) || kHarmless.find(letter) != kHarmless.npos;
        name += stays ? std::string{letter} : std::string{'%', kDigits[byte >> 4], kDigits[byte & 15]};
    }
    return String::FromUtf8(name);
}

}  // namespace

// ---- Adverts. They are the same for all, so nobody logs in for them.

VeltoBase::Parts VeltoBase::ConnectLineupList(const String& time) {
    // With the switch off there is no request, and the caller gets an empty list. The request for
    // images doesn't look at the switch.
    if (!IsUpdateLineup) return {};
    return Connect(GetCommonServer() + kLineup + MakeQuery(u"mode", u"list") + MakeQuery(u"time", time),
                   nullptr, true, false);
}

VeltoBase::Parts VeltoBase::ConnectLineupImage(const String& files) {
    return Connect(GetCommonServer() + kLineup + MakeQuery(u"mode", u"img") + MakeQuery(u"files", files),
                   nullptr, true, false);
}

// ---- Language packs

bool VeltoBase::ConnectLangPackCheck(const String& file, int32_t ver, int32_t hash) {
    const Bytes answer = Connect(GetCommonServer() + kLangPack + PackFields(u"check", file, ver, hash));
    // Trim takes off a line break around the number before it is parsed. Any number other than 1
    // means no.
    return java::lang::JInteger::ParseInt(java::lang::JString::New(answer).Trim()) == 1;
}

void VeltoBase::ConnectLangPackSet(const String& file, int32_t ver, int32_t hash, const String& data) {
    // The fields go into the address and the text of the pack into the body. The answer is
    // dropped, so a failure shows itself only as an exception.
    Connect(GetCommonServer() + kLangPack + PackFields(u"set", file, ver, hash),
            java::lang::StringEx::GetBytes(data));
}

VeltoBase::Parts VeltoBase::ConnectLangPackLib() {
    // No source language is given, and the target is that of the device's default locale.
    return ConnectLangPackLib(nullptr, java::util::JLocale::GetDefault().ToString());
}

VeltoBase::Parts VeltoBase::ConnectLangPackLib(const String& fromLang, const String& toLang) {
    return Connect(GetCommonServer() + kLangPack + MakeQuery(u"mode", u"lib") + MakeQuery(u"from", fromLang) +
                       MakeQuery(u"lang", toLang),
                   true);
}

void VeltoBase::ConnectLangPackWeb(const String& file, const String& copyFile) {
    // Without a second name the address ends after the first. The names are encoded by
    // NameInAddress and not by MakeQuery, because this address is for the browser.
    const String copy = copyFile.IsNull() ? String() : u"&file2=" + NameInAddress(copyFile);
    ui::Canvas::OpenBrowser(GetCommonServer() + kLangPack + u"?file=" + NameInAddress(file) + copy);
}

}  // namespace tarnwick::velto::teskel::system
