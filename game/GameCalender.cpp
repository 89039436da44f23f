/*
 * Writes a moment as text, with year and month unpadded and the time filled with zeros, so that 40
 * milliseconds become "040".
 */
#include "game/GameCalender.h"

#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::main {

String GameCalender::ToString() const {
    const auto digits = [](int32_t value, int32_t count) {
        return velto::teskel::util::StringUtil::Format(value, count, u'0');
    };
    return String::Of(Year()) + u"/" + String::Of(Month()) + u" " + digits(Hour(), 2) + u":" +
           digits(Minute(), 2) + u":" + digits(Second(), 2) + u"." + digits(Milisecond(), 3);
}

}  // namespace tarnwick::main
