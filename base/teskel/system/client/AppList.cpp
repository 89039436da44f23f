// The list of the maker's games, which all of them fetch from one common host. Its data are a date and a
// text: a line for each game, in columns that the first line names by the numbers of their fields.
#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system {

using appli::GameAppli;
using common::cfg::Config;
using io::Storage;
using java::lang::JInteger;
using util::Language;
using util::Log;

namespace {

enum Field : int32_t {
    kPid,
    kLanguage,
    kName,
    kAndPkg = 10,
    kAndPrice,
    kAndDate,
    kIOSId = 20,
    kIOSPrice,
    kIOSDate,
    kIOSPkg,
    kFields = 50
};

int32_t ParseDate(const String& text) {
    const int64_t date = java::lang::JLong::ParseLong(text);
    return date < GameAppli::kNotReleased ? 0 : static_cast<int32_t>(date);
}

GameAppli ParseApp(const Array<int32_t>& fields, const String& line) {
    const Array<String> columns = util::StringUtil::Split(line, u",", false, false, false);
    GameAppli app;
    for (int32_t i = 0; i < fields.Length(); i++) {
        // clang-format off
        switch (fields[i]) {
            case kPid:      app.Pid = JInteger::ParseInt(columns[i]); break;
            case kLanguage: app.Language = columns[i].ToLower().Trim(); break;
            case kName:     app.Name = columns[i]; break;
            case kAndPkg:   app.AndPkg = columns[i]; break;
            case kAndPrice: app.AndPrice = JInteger::ParseInt(columns[i]); break;
            case kAndDate:  app.AndDate = ParseDate(columns[i]); break;
            case kIOSId:    app.IOSId = columns[i]; break;
            case kIOSPrice: app.IOSPrice = JInteger::ParseInt(columns[i]); break;
            case kIOSDate:  app.IOSDate = ParseDate(columns[i]); break;
            case kIOSPkg:   app.IOSPkg = columns[i]; break;
        }
        // clang-format on
    }
    return app;
}

bool SpeaksPlayersLanguage(const GameAppli& app) {
    if (app.Language.IsNullOrEmpty()) return true;
    return Language::Japanese() ? app.Language == u"ja" : !Language::English() || app.Language == u"en";
}

bool IsReleased(const GameAppli& app) {
    if (Config::APPLI_TYPE == Config::APPLITYPE_ANDROID) return app.IsReleaseAndroid();
    if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE) return app.IsReleaseIOS();
    return Config::APPLI_TYPE != Config::APPLITYPE_STEAM;
}

}  // namespace

String VeltoBase::GetCommonServer() const {
    const String chosen = Account().COMMON_SERVER;
    return !chosen.IsNull() ? chosen : IsDevelopment() ? Config::COM_DEV : Config::COM_PUB;
}

VeltoBase::AppList VeltoBase::LoadAppList(const Bytes& data, int32_t& date) {
    date = -1;
    if (data.IsNullOrEmpty()) return {};
    java::io::ByteArrayInputStream stream(data);
    date = util::StreamUtil::ReadInt(stream);
    const Array<String> lines = util::StringUtil::Split(util::StreamUtil::ReadString(stream), u"\n", true);
    const Array<int32_t> fields = util::StringUtil::SplitIntegers(lines[0], u",");
    for (const int32_t field : fields)
        if (field < 0 || field >= kFields) throw FormatException(u"there is no field " + String::Of(field));

    AppList apps;
    for (const String& line : lines.Span().subspan(1))
        apps.push_back(ParseApp(fields, line));
    return apps;
}

void VeltoBase::LoadAppList() {
    for (const bool fetched : {false, true}) {
        try {
            const Bytes data = fetched ? Storage::Read(Storage::MEDIA_DATAFOLDER, APPLIST_FILE)
                                       : Storage::Read(Storage::MEDIA_RESOURCE, APPLIST_RESOURCE);
            if (fetched && !data.IsNull()) util::Encrypter::Decode(data);
            TakeAppListIfNewer(data);
        } catch (const std::exception& error) {
            Log::Info(u"the list of games", error);
        }
    }
}

void VeltoBase::TakeAppListIfNewer(const Bytes& data) {
    int32_t date = 0;
    AppList apps = LoadAppList(data, date);
    const std::lock_guard lock(lock_);
    if (date <= appListDate_) return;
    appList_ = std::move(apps);
    appListDate_ = date;
}

VeltoBase::AppList VeltoBase::GetAppList(bool languageOnly, bool releaseOnly) {
    const auto known = [this] {
        const std::lock_guard lock(lock_);
        return appList_;
    };
    if (known().empty()) LoadAppList();
    AppList apps = known();
    std::erase_if(apps, [=](const GameAppli& app) {
        return (languageOnly && !SpeaksPlayersLanguage(app)) || (releaseOnly && !IsReleased(app));
    });
    return apps;
}

Bytes VeltoBase::ConnectAppList(int32_t localFileDate) {
    if (!IsUpdateAppList) return nullptr;
    const Bytes data =
        Connect(GetCommonServer() + u"com/cgi/appli.php?mode=update&date=" + String::Of(localFileDate));
    return data.IsNullOrEmpty() ? nullptr : data;
}

// A failure is only logged: the game does as well with the list that it has.
void VeltoBase::UpdateAppList() {
    try {
        std::unique_lock lock(lock_);
        int32_t date = appListDate_;
        lock.unlock();
        const Bytes data = ConnectAppList(date);
        if (data.IsNull()) return;
        AppList apps = LoadAppList(data, date);

        lock.lock();
        appList_ = std::move(apps);
        appListDate_ = date;
        lock.unlock();
        util::Encrypter::Encode(data);
        Storage::Write(Storage::MEDIA_DATAFOLDER, APPLIST_FILE, data);
    } catch (const std::exception& error) {
        Log::Info(u"the list of games", error);
    }
}

}  // namespace tarnwick::velto::teskel::system
