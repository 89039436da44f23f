/*
 * Collects finished lines and joins them on demand; a record starts with a line of the same shape
 * as a header, and its further lines have nothing before the comma, by which the reader knows
 * them.
 */
#include "base/teskel/util/text/language/PackWriter.h"

#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util::language {

void PackWriter::Header(const String& key, const String& value) {
    lines_.push_back(u"\"" + key + u"\",\"" + value + u"\"");
}

void PackWriter::Record(int32_t id, const std::vector<String>& lines) {
    // An empty list throws std::out_of_range here, before a line has been added.
    Header(Key(id), lines.at(0));
    for (size_t i = 1; i < lines.size(); i++)
        Continuation(lines[i]);
}

void PackWriter::Continuation(const String& line) {
    lines_.push_back(u",\"" + line + u"\"");
}

String PackWriter::Text() const {
    return Join(lines_, u'\n');
}

String PackWriter::Key(int32_t id) {
    constexpr int32_t kDigits = 5;
    return u"#" + StringUtil::FormatString(id, kDigits, u'0');
}

}  // namespace tarnwick::velto::teskel::util::language
