// Requests about the account itself: its move to another device, and operations such as its deletion.
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/java/lang/JString.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/tapjoy/ui/ITapjoy.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::system {

using java::lang::JString;

namespace {

String Migration(const String& mode, const String& pw) {
    return u"migration.php" + VeltoBase::MakeQuery(u"mode", mode) + VeltoBase::MakeQuery(u"pw", pw);
}

int32_t MigrationNumber(const String& mode, const String& pw) {
    if (VeltoBase::OfflineMode()) return VeltoBase::MIGRATION_NONE;
    return java::lang::JInteger::ParseInt(JString::New(VeltoBase::Connect(Migration(mode, pw))).Trim());
}

}  // namespace

String VeltoBase::ConnectMigrationStart(const Bytes& data) {
    return OfflineMode() ? nullptr : JString::New(Connect(Migration(u"start", nullptr), data));
}

Bytes VeltoBase::ConnectMigrationRead(const String& pw) {
    return OfflineMode() ? nullptr : Expand(Connect(Migration(u"read", pw)));
}

int32_t VeltoBase::ConnectMigrationComplete(const String& pw) {
    return MigrationNumber(u"complete", pw);
}

int32_t VeltoBase::ConnectMigrationCancel(const String& pw) {
    return MigrationNumber(u"cancel", pw);
}

int32_t VeltoBase::ConnectMigrationState(const String& pw) {
    return MigrationNumber(u"state", pw);
}

int64_t VeltoBase::ConnectMigrationCheck(const String& pw, int32_t backUserid) {
    if (OfflineMode()) return -1;
    const String answer =
        JString::New(Connect(Migration(u"check", pw) + MakeQuery(u"back_userid", backUserid)));
    try {
        const int64_t number = java::lang::JLong::ParseLong(answer.Trim());
        return number > 0 ? number : -1;
    } catch (const Exception&) {
        return -1;
    }
}

bool VeltoBase::ConnectUser(const String& operation_mode, const String& other) {
    if (OfflineMode()) return true;
    if (GetUserId().IsNull()) return false;
    java::io::ByteArrayOutputStream body;
    util::StreamUtil::WriteInt(body, GetUserIdInt());
    if (!other.IsNullOrEmpty()) util::StreamUtil::WriteString(body, other);
    try {
        Connect(u"user_operation.php" + MakeQuery(u"pkg", ui::ApplicationDevice::GetPackageName()) +
                    MakeQuery(u"c", java::util::JLocale::GetDefault().GetCountry()) +
                    MakeQuery(u"mode", operation_mode),
                body.ToByteArray());
    } catch (const std::exception& error) {
        util::Log::Info(error);
        throw;
    }
    return true;
}

tapjoy::ui::ITapjoy* VeltoBase::GetTapjoy() {
    return ui::UiThread::RunOnUiThread([] { return tapjoy::ui::ITapjoy::Attached; });
}

}  // namespace tarnwick::velto::teskel::system
