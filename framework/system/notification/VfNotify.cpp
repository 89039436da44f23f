/*
 * Stores the game's list of noted bonuses as a single string array and restores it, and hands the
 * data of a pushed gift to the online service.
 */
#include "framework/system/notification/VfNotify.h"

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "framework/system/VfVeltoService.h"

namespace tarnwick::velto::framework::system::notification {

using teskel::util::StreamUtil;

const TypeInfo& VfNotify::Type() {
    static const TypeInfo type = TypeInfo::Class<VfNotify>(u"velto.framework.system.notification.VfNotify");
    return type;
}

void VfNotify::AddPushGift(const String& data) {
    VfVeltoService::AddGift(Gift::Creators::Push, data);
}

void VfNotify::LoadGame(const Bytes& bytes) {
    java::io::ByteArrayInputStream stream(bytes);
    const auto stored = StreamUtil::ReadArray<Array<String>>(stream);
    // Cleared after the read, so an error thrown while reading leaves the old list alone, and
    // before the null test, so a stored null array gives an empty list.
    notifyBonus_.clear();
    if (!stored.IsNull()) notifyBonus_.assign(stored.begin(), stored.end());
}

Bytes VfNotify::WriteGame() {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteArray(stream, Array<String>::Of(notifyBonus_));
    return stream.ToByteArray();
}

}  // namespace tarnwick::velto::framework::system::notification
