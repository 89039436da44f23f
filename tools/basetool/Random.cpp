/*
 * Prints as many numbers as asked from a generator with the given seed; the same seed gives the
 * same numbers.
 */
#include "base/java/util/JRandom.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

void PrintRandom(const Arguments& arguments) {
    java::util::JRandom random(ToNumber(arguments[0]));
    const int64_t count = ToNumber(arguments[1]);
    if (count < 0) throw WrongUse();
    for (int64_t i = 0; i < count; i++)
        PrintLine(String::Of(random.NextInt()));
}

}  // namespace tarnwick::basetool
