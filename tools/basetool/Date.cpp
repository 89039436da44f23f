/*
 * Prints a moment, given in milliseconds, in the time zone of the second argument and the format
 * of the third.
 */
#include "base/java/util/JCalendar.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

void PrintDate(const Arguments& arguments) {
    java::util::JCalendar calendar(New<java::util::JTimeZone>(String::FromUtf8(arguments[1])));
    calendar.SetTimeInMillis(ToNumber(arguments[0]));
    PrintLine(calendar.GetString(String::FromUtf8(arguments[2])));
}

}  // namespace tarnwick::basetool
