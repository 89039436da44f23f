#include "base/teskel/native/util/StringUtil.h"

#include <algorithm>
#include <string>
#include <vector>

namespace tarnwick::velto::teskel::native::util {

namespace {

bool IsSpecial(char16_t unit) {
    return unit == u',' || unit == u'&' || unit == u'@' || unit == u'\\';
}

template <class Element, class Write>
String Join(const Array<Element>& list, char16_t separator, Write write) {
    if (list.IsNull()) return nullptr;
    std::u16string text;
    for (const Element& element : list) {
        text += write(element).View();
        text += separator;
    }
    if (!text.empty()) text.pop_back();  // none behind the last one
    return String(text);
}

template <class Read>
auto Cut(const String& text, char16_t separator, Read read) {
    using Element = decltype(read(text));
    if (text.IsNull()) return Array<Element>();
    const Array<String> pieces = StringUtil::Split(text, separator);
    const Array<Element> list(pieces.Length());
    std::ranges::transform(pieces, list.begin(), read);
    return list;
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
    return Join(list, u',', Escape);
}

String StringUtil::GetString(const Array<Array<String>>& lists) {
    return Join(lists, u'&', [](const Array<String>& list) { return GetString(list); });
}

String StringUtil::GetString(const Array<Array<Array<String>>>& lists) {
    return Join(lists, u'@', [](const Array<Array<String>>& list) { return GetString(list); });
}

Array<String> StringUtil::GetStrArray(const String& text) {
    return Cut(text, u',', Unescape);
}

Array<Array<String>> StringUtil::GetStrArray2(const String& text) {
    return Cut(text, u'&', GetStrArray);
}

Array<Array<Array<String>>> StringUtil::GetStrArray3(const String& text) {
    return Cut(text, u'@', GetStrArray2);
}

}  // namespace tarnwick::velto::teskel::native::util
