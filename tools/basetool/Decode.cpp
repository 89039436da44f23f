/*
 * Reads a file once and prints its encoding, or "unknown" if none was recognised, and then the
 * decoded text.
 */
#include "base/teskel/util/text/StringUtil.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

using velto::teskel::util::StringUtil;

void Decode(const Arguments& arguments) {
    const Bytes bytes = ReadFile(arguments[0]);
    const String code = StringUtil::GetCode(bytes);
    PrintLine(code.IsNull() ? String(u"unknown") : code);
    PrintLine(StringUtil::GetString(bytes));
}

}  // namespace tarnwick::basetool
