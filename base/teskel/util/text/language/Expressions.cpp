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

// What a macro joins: the token of "&'…'" is a text, that of "MID(…)" cuts a piece out of one. Anything else
// ends it.
struct Piece {
    bool isCut;
    String token;
};

bool AcceptMid(Scanner& scanner) {
    const String word = scanner.Rest().Substring(0, std::min(3, scanner.Rest().Length()));
    return word.ToUpper() == u"MID" && scanner.Accept(word);
}

// Reads up to the next `end`, but at least one character, and drops the brackets and quotes around it.
String Token(Scanner& scanner, char16_t end) {
    if (scanner.SkipBlanks().AtEnd()) return nullptr;
    const String first = scanner.Rest().Substring(0, 1);
    scanner.Accept(first);
    const String rest = scanner.Until(end);
    return rest.IsNull() ? rest : TrimAny(first + rest, u"()'\"");
}

std::vector<Piece> PiecesOf(const String& macro) {
    std::vector<Piece> pieces;
    Scanner scanner(macro);
    scanner.While([](char16_t c) { return c == u'='; });
    while (true) {
        const bool isCut = !scanner.SkipBlanks().Accept(u"&");
        if (isCut && !AcceptMid(scanner)) return pieces;
        const String token = Token(scanner, isCut ? u')' : u'\'');
        if (token.IsNull()) return pieces;
        pieces.push_back({isCut, token});
    }
}

// What stands in front of the numbers of a MID.
String SourceOf(const Piece& cut) {
    return cut.token.Split(u',')[0];
}

class Resolver {
public:
    explicit Resolver(Records& records) : records_(records) {}

    // Resolves each record after those that it builds on.
    void Run() {
        std::vector<LangPackRecord*> ready;
        for (auto& [id, record] : records_) {
            for (const LangPackRecord* source : SourcesOf(record)) {
                if (!HasExpression(*source)) continue;
                followers_[source->Id].push_back(&record);
                waitsFor_[id]++;
            }
            if (!waitsFor_.contains(id)) ready.push_back(&record);
        }
        while (!ready.empty()) {
            LangPackRecord& record = *ready.back();
            ready.pop_back();
            Resolve(record);
            for (LangPackRecord* follower : std::exchange(followers_[record.Id], {}))
                if (--waitsFor_[follower->Id] == 0) ready.push_back(follower);
        }
        // Expressions that refer to each other in a circle can't be resolved, and stay English.
        for (const auto& [id, sources] : waitsFor_)
            if (sources > 0) records_.at(id).To.clear();
    }

private:
    static bool HasExpression(const LangPackRecord& record) {
        return std::ranges::any_of(record.To,
                                   [](const String& line) { return !ExpressionOf(line).IsNull(); });
    }

    const LangPackRecord* Named(const String& text) const {
        const auto found = records_.find(TryParseInt(NamedRecord(text)).value_or(-1));
        return found == records_.end() ? nullptr : &found->second;
    }

    std::vector<const LangPackRecord*> SourcesOf(const LangPackRecord& record) const {
        std::vector<const LangPackRecord*> sources;
        const auto add = [&](const String& text) {
            if (const LangPackRecord* source = Named(text)) sources.push_back(source);
        };
        for (const String& line : record.To) {
            const String expression = ExpressionOf(line);
            if (expression.IsNull()) continue;
            if (IsPureReference(expression)) {
                add(expression);
                continue;
            }
            for (const Piece& piece : PiecesOf(expression))
                if (piece.isCut) add(SourceOf(piece));
        }
        return sources;
    }

    void Resolve(LangPackRecord& record) {
        for (String& line : record.To) {
            const String expression = ExpressionOf(line);
            if (expression.IsNull()) continue;
            if (IsPureReference(expression)) {
                const LangPackRecord* source = Named(expression);
                record.To = source ? source->To : std::vector<String>();
                return;
            }
            const String text = Expand(expression, record);
            if (text.IsNull()) return record.To.clear();
            line = InPlaceOf(line, text);
            expanded_ += line.Length();
            if (expanded_ > kMaxTotalLength) throw FormatException(u"The macros make too much text.");
        }
    }

    static String InPlaceOf(const String& line, String text) {
        if (!text.StartsWith(PositionTag(line))) text = PositionTag(line) + text;
        return line.EndsWith(kPositionEnd) && !text.EndsWith(kPositionEnd) ? text + kPositionEnd : text;
    }

    // Null when it builds on a text that the game no longer has.
    String Expand(const String& macro, const LangPackRecord& record) const {
        std::u16string text;
        for (const Piece& piece : PiecesOf(macro)) {
            const String next = piece.isCut ? Cut(piece, record) : piece.token;
            if (next.IsNull()) return nullptr;
            text += next.View();
            if (std::ssize(text) > MaxLineLength(record)) Refuse(record, u"grows too long");
        }
        return String(text);
    }

    // The start counts from 1; negative numbers count from the end.
    String Cut(const Piece& piece, const LangPackRecord& record) const {
        const std::vector<String> parts = piece.token.Split(u',');
        String source = SourceOf(piece).Trim();
        if (!NamedRecord(source).IsNullOrEmpty()) {
            const LangPackRecord* named = Named(source);
            if (!named) return nullptr;
            source = named->To.empty() ? named->From[0] : named->To[0];
        }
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
    std::map<int32_t, std::vector<LangPackRecord*>> followers_;  // by the record on which they build
    std::map<int32_t, int32_t> waitsFor_;                        // how many unresolved ones each builds on
    int64_t expanded_ = 0;                                       // the length of all that macros have made
};

}  // namespace

void ResolveExpressions(Records& records) {
    Resolver(records).Run();
}

}  // namespace tarnwick::velto::teskel::util::language
