// The two ways in which a translation can build on another: "=#17" takes all its lines, and a macro such as
// "=MID(#17,1,-1)&'2'" joins pieces of first lines and texts in single quotes.
#include <algorithm>
#include <utility>

#include "base/Exception.h"
#include "base/teskel/util/text/language/Records.h"

namespace tarnwick::velto::teskel::util::language {
namespace {

constexpr char16_t kPositionEnd[] = u"</po>";

// The digits behind the first "#" that has any; else empty.
String NamedRecord(const String& text) {
    for (Scanner scanner(text); !scanner.Until(u'#').IsNull();) {
        if (const String digits = scanner.While(IsDigit); !digits.IsNullOrEmpty()) return digits;
    }
    return u"";
}

// What follows the "=" of an expression, without the position tags that the template has put around it; null
// for a plain text.
String ExpressionOf(const String& line) {
    Scanner scanner(line.Substring(PositionTag(line).Length()));
    if (!scanner.SkipBlanks().Accept(u"=") || NamedRecord(scanner.Rest()).IsNullOrEmpty()) return nullptr;
    return WithoutPositionTags(scanner.Rest());
}

bool IsPureReference(const String& expression) {
    Scanner scanner(expression);
    return scanner.SkipBlanks().Accept(u"#") && !scanner.While(IsDigit).IsNullOrEmpty() &&
           scanner.SkipBlanks().AtEnd();
}

class Resolver {
public:
    explicit Resolver(Records& records) : records_(records) {}

    void Run() {
        for (auto& [id, record] : records_)
            Resolve(record);
        // Those in a circle never come up here, and keep their own lines.
        std::vector<const LangPackRecord*> ready;
        for (const auto& [id, record] : records_)
            if (!Waits(record)) ready.push_back(&record);
        while (!ready.empty()) {
            const LangPackRecord* source = ready.back();
            ready.pop_back();
            for (LangPackRecord* follower : std::exchange(followers_[source->Id], {})) {
                follower->To = source->To;
                ready.push_back(follower);
            }
        }
    }

private:
    static bool Waits(const LangPackRecord& record) {
        return !record.To.empty() && !ExpressionOf(record.To[0]).IsNull();
    }

    const LangPackRecord* Named(const String& text) const {
        const auto found = records_.find(TryParseInt(NamedRecord(text)).value_or(-1));
        return found == records_.end() ? nullptr : &found->second;
    }

    void Resolve(LangPackRecord& record) {
        for (String& line : record.To) {
            const String expression = ExpressionOf(line);
            if (expression.IsNull()) continue;
            if (IsPureReference(expression)) return Follow(record, Named(expression));
            line = InPlaceOf(line, Expand(expression, record));
            expanded_ += line.Length();
            if (expanded_ > kMaxTotalLength) throw FormatException(u"The macros make too much text.");
        }
    }

    void Follow(LangPackRecord& record, const LangPackRecord* source) {
        if (!source) return;
        if (Waits(*source)) return followers_[source->Id].push_back(&record);
        record.To = source->To;
    }

    static String InPlaceOf(const String& line, String text) {
        if (!text.StartsWith(PositionTag(line))) text = PositionTag(line) + text;
        return line.EndsWith(kPositionEnd) && !text.EndsWith(kPositionEnd) ? text + kPositionEnd : text;
    }

    // Anything but "&'…'" and "MID(…)" ends it.
    String Expand(const String& expression, const LangPackRecord& record) const {
        std::u16string text;
        Scanner scanner(expression);
        scanner.While([](char16_t c) { return c == u'='; });
        while (true) {
            const bool literal = scanner.SkipBlanks().Accept(u"&");
            if (!literal && !AcceptMid(scanner)) return String(text);
            const String token = Token(scanner, literal ? u'\'' : u')');
            if (token.IsNull()) return String(text);
            text += (literal ? token : Mid(token, record)).View();
            if (std::ssize(text) > MaxLineLength(record)) Refuse(record, u"grows too long");
        }
    }

    static bool AcceptMid(Scanner& scanner) {
        const String word = scanner.Rest().Substring(0, std::min(3, scanner.Rest().Length()));
        return word.ToUpper() == u"MID" && scanner.Accept(word);
    }

    // Up to the next `end` that isn't its first character, without brackets and quotes.
    static String Token(Scanner& scanner, char16_t end) {
        if (scanner.SkipBlanks().AtEnd()) return nullptr;
        const String first = scanner.Rest().Substring(0, 1);
        scanner.Accept(first);
        const String rest = scanner.Until(end);
        return rest.IsNull() ? rest : TrimAny(first + rest, u"()'\"");
    }

    // The start counts from 1; negative numbers count from the end.
    String Mid(const String& token, const LangPackRecord& record) const {
        const std::vector<String> parts = token.Split(u',');
        const LangPackRecord* named = Named(parts[0]);
        const String source = named && !named->To.empty() ? named->To[0] : parts[0].Trim();
        const auto fromEnd = [&](size_t part) { return parts[part].Trim().StartsWith(u"-"); };
        const auto number = [&](size_t part) -> int64_t {
            const auto value = part < parts.size() ? TryParseInt(parts[part]) : std::nullopt;
            if (!value) Refuse(record, u"has a MID without its numbers");
            return *value;
        };

        int64_t start = number(1);
        start += fromEnd(1) ? source.Length() : -1;
        int64_t length = source.Length() - start;
        if (parts.size() > 2) length = fromEnd(2) ? length + number(2) : number(2);
        if (start < 0 || length < 0 || start + length > source.Length())
            Refuse(record, u"has a MID outside of its text");
        return source.Substring(static_cast<int32_t>(start), static_cast<int32_t>(length));
    }

    Records& records_;
    std::map<int32_t, std::vector<LangPackRecord*>> followers_;  // by the record they wait for
    int64_t expanded_ = 0;                                       // the length of all that macros have made
};

}  // namespace

void ResolveExpressions(Records& records) {
    Resolver(records).Run();
}

}  // namespace tarnwick::velto::teskel::util::language
