#include "base/teskel/native/util/StringUtil.h"

#include <string>
#include <vector>

namespace tarnwick::velto::teskel::native::util {

namespace {

bool IsSpecial(char16_t unit) {
    return unit == u',' || unit == u'&' || unit == u'@' || unit == u'\\';
}

}  // namespace

String StringUtil::Escape(const String& text) {
    if (text.IsNull()) return u"";
    std::u16string escaped = u"\"";
    for (const char16_t unit : text.View()) {
        if (IsSpecial(unit)) escaped += u'\\';
        escaped += unit;
    }
    return String(escaped + u'"');
}

String StringUtil::Unescape(const String& text) {
    if (text.IsNullOrEmpty()) return nullptr;
    const std::u16string_view quoted = text.View();
    if (quoted.size() < 2) throw FormatException(u"an element without quotes");
    std::u16string plain;
    for (size_t i = 1; i + 1 < quoted.size(); i++) {
        if (IsSpecial(quoted[i]) && ++i + 1 == quoted.size()) break;  // nothing follows the mark
        plain += quoted[i];
    }
    return String(plain);
}

Array<String> StringUtil::Split(const String& text, char16_t separator) {
    std::vector<String> pieces;
    int32_t start = 0;
    for (int32_t i = 0; i < text.Length(); i++) {
        if (text[i] == u'\\') {
            i++;
        } else if (text[i] == separator) {
            pieces.push_back(text.Substring(start, i - start));
            start = i + 1;
        }
    }
    pieces.push_back(text.Substring(start));
    return Array<String>::Of(pieces);
}

String StringUtil::GetString(const Array<String>& list) {
    if (list.IsNull()) return nullptr;
    std::u16string text;
    for (const String& element : list) {
        text += Escape(element).View();
        text += u',';
    }
    if (!text.empty()) text.pop_back();  // no comma behind the last one
    return String(text);
}

Array<String> StringUtil::GetStrArray(const String& text) {
    if (text.IsNull()) return nullptr;
    const Array<String> list = Split(text, u',');
    for (String& element : list)
        element = Unescape(element);
    return list;
}

}  // namespace tarnwick::velto::teskel::native::util
