/*
 * Turns the text of a template or a pack into records. ReadTemplate takes its lines from one
 * scanner and refuses malformed numbers, while ReadLangPackRecords splits the text first and
 * passes over rows that belong to no record. Both keep a pointer to the current record and add
 * lines without an id to it, so the order of the lines matters. A template fills From and a pack
 * fills To; joining the two by id is left to the caller.
 */
#include "base/teskel/util/text/language/Records.h"

#include "base/Exception.h"

namespace tarnwick::velto::teskel::util::language {
namespace {

String Field(Scanner& text) {
    const String field = text.Until(u',');
    if (field.IsNull()) throw FormatException(u"The last line has no comma. Is it empty?");
    return field;
}

int32_t Number(const String& text, const TemplateLine& line) {
    const auto number = text.IsNull() ? std::nullopt : TryParseInt(text);
    if (!number || *number < 0) throw FormatException(u"The template has a bad number in line " + line.Id);
    return *number;
}

LangPackRecord MakeRecord(const TemplateLine& line) {
    LangPackRecord record{.Id = Number(line.Id, line), .File = line.File.ToLower(), .From = {line.Text}};
    for (const String& item : line.Positions.Split(u'&')) {
        Scanner numbers(item);
        const int32_t row = Number(numbers.Until(u'-'), line);
        record.Positions.push_back({row, Number(numbers.Rest(), line)});
    }
    return record;
}

}  // namespace

TemplateLine ReadTemplateLine(Scanner& text) {
    // Braces guarantee evaluation from left to right. As arguments in parentheses the fields could
    // be read in another order.
    return {Field(text), Field(text), Field(text), text.Line()};
}

Template ReadTemplate(const String& templateSource) {
    Template result;
    LangPackRecord* current = nullptr;
    for (Scanner text(templateSource); !text.AtEnd();) {
        const TemplateLine line = ReadTemplateLine(text);
        if (!line.Id.Trim().IsNullOrEmpty()) {
            LangPackRecord record = MakeRecord(line);
            // A repeated id replaces the earlier record but isn't added to Order again, so each id
            // stands there once. The pointer stays valid, since a std::map doesn't move its nodes.
            const auto [place, isNew] = result.ById.insert_or_assign(record.Id, std::move(record));
            if (isNew) result.Order.push_back(place->first);
            current = &place->second;
        } else if (current) {
            current->From.push_back(line.Text);
        }
    }
    return result;
}

std::optional<int32_t> PackLine::RecordId() const {
    return Key.StartsWith(u"#") ? TryParseInt(Key.Substring(1)) : std::nullopt;
}

PackLine ReadPackLine(Scanner& text) {
    return {Unquoted(Field(text)), Unquoted(text.Line())};
}

String Unquoted(const String& field) {
    // The length test keeps a lone quote from counting as both ends. Doubled quotes inside stay
    // doubled, as PackWriter expects them.
    const bool quoted = field.Length() >= 2 && field.StartsWith(u"\"") && field.EndsWith(u"\"");
    return quoted ? field.Substring(1, field.Length() - 2) : field;
}

String LanguageCode(const String& value) {
    return Only(value, [](char16_t c) { return IsLetter(c) || c == u'-'; });
}

void Refuse(int32_t id, const String& why) {
    throw FormatException(u"#" + String::Of(id) + u" " + why + u".");
}

void Refuse(const LangPackRecord& record, const String& why) {
    constexpr int32_t kShown = 40;
    // Needs a record with a source text; one read from a pack alone has an empty From.
    String english =
        record.From[0].Replace(u"<", u"[").Replace(u">", u"]");  // the message itself has no tags
    if (english.Length() > kShown) english = english.Substring(0, kShown) + u"...";
    throw FormatException(u"#" + String::Of(record.Id) + u" (" + english + u") " + why + u".");
}

Records ReadLangPackRecords(const String& langSource) {
    Records records;
    LangPackRecord* current = nullptr;
    for (const String& row : langSource.Replace(u"\r\n", u"\n").Split(u'\n')) {
        // ReadPackLine would throw on a row without a comma.
        if (!row.Contains(u",")) continue;
        Scanner text(row);
        const PackLine line = ReadPackLine(text);
        const auto id = line.RecordId();
        // A repeated id adds its lines to the record that is there already.
        if (id) current = &records.try_emplace(*id, LangPackRecord{.Id = *id}).first->second;
        if (current && (id || line.Key.IsNullOrEmpty())) current->To.push_back(line.Value);
    }
    return records;
}

}  // namespace tarnwick::velto::teskel::util::language
