/*
 * Packs a small record for an outside app and has the native plugin launch it. The order in Open
 * matters: everything is saved before the launch.
 */
#include "base/teskel/system/zuve/ZuveManager.h"

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/codec/IntentUtil.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::system::zuve {

using util::StreamUtil;

// The country is read once, so a later change of the locale doesn't alter the test for JP.
ZuveManager::ZuveManager() : country_(java::util::JLocale::GetDefault().GetCountry()) {}

void ZuveManager::Open(int32_t type, int64_t number) const {
    if (!IsEnabled()) return;
    VeltoBase::GetInstance().SaveAll();
    const String packed = util::IntentUtil::PackSendData(WriteSendData(type, number))->Get();
    // Only a failed launch is caught and logged; an exception from saving or packing reaches the
    // caller.
    try {
        native::VeltoPlugin::LaunchZuve(packed, type, static_cast<int32_t>(number));
    } catch (const Exception& error) {
        util::Log::Info(u"ZuveManager: Open Zuve failed.");
        util::Log::Info(error);
    }
}

Bytes ZuveManager::WriteSendData(int32_t type, int64_t number) const {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, common::cfg::Config::PID);
    StreamUtil::WriteLong(stream, number);
    // The type isn't written, as LaunchZuve gets it separately. Scores are asked for only in a
    // ranking.
    if (type == TYPE_RANKING) StreamUtil::WriteArray(stream, GetScoreList());
    return stream.ToByteArray();
}

}  // namespace tarnwick::velto::teskel::system::zuve
