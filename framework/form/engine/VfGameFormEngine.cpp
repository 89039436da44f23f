/*
 * Empties the list of values that VfNotify holds whenever IsEventExecutable allows it, turning
 * those of two known shapes into push gifts and dropping the rest, before VfVeltoService is asked
 * to show what waits.
 */
#include "framework/form/engine/VfGameFormEngine.h"

#include "base/TypeInfo.h"
#include "framework/system/VfVeltoService.h"
#include "framework/system/notification/VfNotify.h"

namespace tarnwick::velto::framework::form::engine {

using system::notification::VfNotify;

namespace {

// Something must follow the head: "medal_" alone is refused.
bool Matches(const String& value, std::u16string_view head, std::u16string_view restOf) {
    const std::u16string_view text = value.ViewOrEmpty();
    return text.size() > head.size() && text.starts_with(head) &&
           text.find_first_not_of(restOf, head.size()) == text.npos;
}

// "medal_12" is one as it stands, "evt_3_4" the script "@3,4". Null for all else.
String GiftOf(const String& value) {
    constexpr std::u16string_view kEvent = u"evt_";
    if (Matches(value, u"medal_", u"0123456789")) return value;
    if (!Matches(value, kEvent, u"0123456789_")) return nullptr;
    return u"@" + value.Substring(kEvent.size()).Replace(u"_", u",");
}

}  // namespace

const TypeInfo& VfGameFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfGameFormEngine>(
        u"velto.framework.form.engine.VfGameFormEngine", &FormEngine::Type());
    return type;
}

void VfGameFormEngine::PostUpdate() {
    auto* notices = VfNotify::GetInstance();
    // Leaving early also skips ShowGifts, and the values stay in the list for a later update.
    if (!notices || !IsEventExecutable()) return;
    // From the back, so that a removal doesn't shift the entries still to be read.
    for (int32_t index = notices->GetValuesNum() - 1; index >= 0; index--) {
        if (const String gift = GiftOf(notices->GetValue(index)); !gift.IsNull()) VfNotify::AddPushGift(gift);
        notices->RemoveValues({index});
    }
    system::VfVeltoService::GetInstance().ShowGifts();
}

}  // namespace tarnwick::velto::framework::form::engine
