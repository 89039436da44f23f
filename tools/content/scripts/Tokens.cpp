/*
 * Splits a line into tokens once, on construction, and then serves them through a cursor that
 * moves only forward. Peek and Is look without moving it; Take, Accept and Expect step on, and
 * AcceptLast shortens the line from its far end. Reading past the end yields an End token instead
 * of failing. Errors leave as a SourceError, so callers need no result to check.
 */
#include "tools/content/scripts/Tokens.h"

#include <algorithm>

#include "tools/content/Source.h"

namespace tarnwick::content {

namespace {

constexpr std::string_view kWideSpace = "\xE3\x80\x80";
constexpr size_t kMaxTokens = 1000;  // far beyond what a compiled line holds

// The first match wins, so a longer sign must stand before its own beginning: with ">" in front,
// ">=" would fall into two tokens.
constexpr std::string_view kSigns[] = {"&&", "||", "==", "!=", ">=", "<=", ">", "<", "=", "!", "+",
                                       "-",  "*",  "/",  "%",  "(",  ")",  "[", "]", ",", ":", "|"};

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

bool BeginsWithName(std::string_view rest) {
    // The bytes of the wide space would pass as letters below, so it is ruled out first.
    if (rest.empty() || rest.starts_with(kWideSpace)) return false;
    // Every byte from 0x80 on counts, which admits letters beyond ASCII in UTF-8. The cast matters
    // because isalnum must not be given a negative value.
    const auto c = static_cast<unsigned char>(rest.front());
    return c >= 0x80 || std::isalnum(c) || c == '_' || c == '.';
}

// Serves numbers as well. The dot belongs to the name, so "2.5" and "facility.cafe" are one token
// each.
std::string ReadName(std::string_view& rest) {
    std::string name;
    for (; BeginsWithName(rest); rest.remove_prefix(1))
        name += rest.front();
    return name;
}

// False when nothing but a comment is left.
bool SkipBlanks(std::string_view& rest) {
    const auto isBlank = [](char c) { return c == ' ' || c == '\t' || c == '\r'; };
    while (rest.starts_with(kWideSpace) || (!rest.empty() && isBlank(rest.front())))
        rest.remove_prefix(rest.starts_with(kWideSpace) ? kWideSpace.size() : 1);
    return !rest.empty() && rest.front() != '#';
}

}  // namespace

Tokens::Tokens(std::string file, const ScriptLine& line) : file_(std::move(file)), line_(line.number) {
    for (std::string_view rest = line.text; SkipBlanks(rest);)
        tokens_.push_back(ReadToken(rest));
    if (tokens_.size() > kMaxTokens) Fail("this line is too long");
}

Token Tokens::ReadToken(std::string_view& rest) const {
    if (rest.front() == '"') return {Token::Kind::Text, ReadQuoted(rest)};
    if (rest.front() == '$') {
        rest.remove_prefix(1);
        return {Token::Kind::Integer, ReadName(rest)};
    }
    // Must come before the test for names, which accepts digits too.
    if (IsDigit(rest.front())) return {Token::Kind::Number, ReadName(rest)};
    if (BeginsWithName(rest)) return {Token::Kind::Name, ReadName(rest)};
    const auto* sign = std::ranges::find_if(kSigns, [&](std::string_view s) { return rest.starts_with(s); });
    if (sign == std::end(kSigns)) Fail(std::string("\"") + rest.front() + "\" means nothing in a script");
    rest.remove_prefix(sign->size());
    return {Token::Kind::Sign, std::string(*sign)};
}

std::string Tokens::ReadQuoted(std::string_view& rest) const {
    std::string text;
    for (size_t at = 1; at < rest.size(); at++) {
        if (rest[at] == '"') {
            rest.remove_prefix(at + 1);
            return text;
        }
        // A backslash makes the next character literal, so \" doesn't close the text; only \n
        // turns into a line break. A "#" in here is plain text, as comments are looked for between
        // tokens only.
        const bool escaped = rest[at] == '\\' && at + 1 < rest.size();
        if (escaped) at++;
        text += escaped && rest[at] == 'n' ? '\n' : rest[at];
    }
    Fail("the text has no closing quote");
}

const Token& Tokens::Peek(size_t ahead) const {
    // Static, so that the returned reference stays valid.
    static const Token end{Token::Kind::End, ""};
    return next_ + ahead < tokens_.size() ? tokens_[next_ + ahead] : end;
}

const Token& Tokens::Take() {
    const Token& token = Peek();
    if (!AtEnd()) next_++;
    return token;
}

bool Tokens::Is(std::string_view word, size_t ahead) const {
    const Token& token = Peek(ahead);
    // Quoted texts and numbers never match, so a text "then" isn't taken for the keyword.
    return (token.kind == Token::Kind::Sign || token.kind == Token::Kind::Name) &&
           InSmallLetters(token.text) == InSmallLetters(word);
}

bool Tokens::Accept(std::string_view word) {
    if (!Is(word)) return false;
    next_++;
    return true;
}

void Tokens::Expect(std::string_view word) {
    if (!Accept(word)) FailFor("\"" + std::string(word) + "\"");
}

bool Tokens::AcceptLast(std::string_view sign) {
    // The distance from the cursor to the last token. At the end of the line the subtraction would
    // wrap around, hence the test in front.
    if (AtEnd() || !Is(sign, tokens_.size() - next_ - 1)) return false;
    tokens_.pop_back();
    return true;
}

void Tokens::Fail(const std::string& why) const {
    throw SourceError(file_ + ":" + std::to_string(line_) + ": " + why);
}

void Tokens::FailFor(const std::string& wanted) const {
    if (Is("=")) Fail("a single \"=\" has no meaning here: compare with \"==\"");
    Fail("expected " + wanted + ", but " + (AtEnd() ? "the line ends" : "found \"" + Peek().text + "\""));
}

}  // namespace tarnwick::content
