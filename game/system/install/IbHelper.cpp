/*
 * Asks the companion app for a bonus and passes the outcome to a listener, turning unreadable
 * bonus data into an error result on the way.
 */
#include "game/system/install/IbHelper.h"

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/codec/IntentUtil.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::system::install {

String IbHelper::Qualified(const String& name) {
    return velto::common::cfg::Config::PACKAGE_ROOT + name;
}

void IbHelper::LaunchBonusFlow(const String& data, int32_t requestCode, const OnIbBonusFinished& listener,
                               const String& /*extraData*/) const {
    // The answer holds the response code, the message and the packed bonus, which may be null.
    const Array<String> answer = velto::teskel::native::VeltoPlugin::LaunchBonusFlow(data, requestCode);
    IbResult result{java::lang::JInteger::ParseInt(answer[0]), answer[1]};
    Ref<BonusItem> bonus;
    try {
        if (!answer[2].IsNull())
            bonus = New<BonusItem>(velto::teskel::util::IntentUtil::UnpackReceivedData(answer[2]));
    } catch (const Exception& error) {
        // Replaces even a success code from the other app; the bonus is still null, since its
        // construction failed.
        result = {IBHELPER_BAD_RESPONSE, u"Failed to read install bonus data."};
        LogError(result.message_);
        LogError(error.ToString());
    }
    // A listener has to check the bonus as well: code 0 with null data counts as success without
    // one.
    if (listener) listener(result, bonus);
}

void IbHelper::LogDebug(const String& msg) const {
    if (debugLog_) velto::teskel::util::Log::Info(msg);
}

}  // namespace tarnwick::system::install
