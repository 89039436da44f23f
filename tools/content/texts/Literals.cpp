/*
 * Finds the string literals with Japanese in C++ code and tells for each whether it is for the
 * screen, a soft key or developers. CodeReader is a small scanner, not a parser: it steps over
 * comments and characters, and remembers the last name and the calls whose brackets are open, from
 * which Use judges a literal. TakeQuoted and Quoted read and write quoted texts, here and for
 * english.txt.
 */
#include "tools/content/texts/Literals.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "base/String.h"

namespace tarnwick::content {
namespace {

// The two run in parallel: the letter at one place stands for the sign at the same place in the
// other, so they must change together.
constexpr std::string_view kEscapes = "ntrb\"\\", kEscaped = "\n\t\r\b\"\\";

bool IsInName(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == ':';
}

// "Log::Info" and "LogTime", but not "Login".
bool HasPartThatBegins(std::string_view name, std::string_view word) {
    // Goes on after a miss: in "Login::Log" the first "Log" is followed by a small letter, but the
    // second fits. "DebugLog" doesn't, as its "Log" begins neither the name nor a part behind a
    // colon.
    for (size_t at = name.find(word); at != name.npos; at = name.find(word, at + 1)) {
        const size_t end = at + word.size();
        if ((at == 0 || name[at - 1] == ':') && (end == name.size() || !std::islower(name[end]))) return true;
    }
    return false;
}

class CodeReader {
public:
    explicit CodeReader(std::string_view code) : code_(code), rest_(code) {}

    std::vector<Literal> Run() {
        // Each branch takes at least one character off, so the loop ends. Comments are tried
        // before quotes, or a quote within a comment would open a literal.
        while (!rest_.empty()) {
            if (rest_.starts_with("//"))
                SkipPast("\n");
            else if (rest_.starts_with("/*"))
                SkipPast("*/");
            else if (rest_[0] == '"')
                ReadLiteral();
            else if (rest_[0] == '\'')
                SkipCharacter();
            else if (IsInName(rest_[0]))
                ReadName();
            else
                ReadSign();
        }
        // Has to wait until neighbouring literals are joined, since the Japanese may stand in just
        // one of the pieces.
        std::erase_if(literals_, [](const Literal& literal) { return !HasJapanese(literal.Text); });
        return std::move(literals_);
    }

private:
    void SkipPast(std::string_view end) {
        const size_t at = rest_.find(end);
        rest_.remove_prefix(at == rest_.npos ? rest_.size() : at + end.size());
    }

    void SkipCharacter() {
        // Takes the opening quote and the character, or the backslash and what it escapes, so that
        // neither '"' nor '\'' is mistaken for a beginning or an end.
        rest_.remove_prefix(std::min<size_t>(rest_.substr(1).starts_with('\\') ? 3 : 2, rest_.size()));
        SkipPast("'");
    }

    void ReadName() {
        const bool number = std::isdigit(rest_[0]);  // 1'000
        const auto end =
            std::ranges::find_if_not(rest_, [=](char c) { return IsInName(c) || (number && c == '\''); });
        name_ = {rest_.begin(), end};
        rest_.remove_prefix(name_.size());
        if (name_ == "throw") throwing_ = true;
        // A name right before a quote is a prefix, as in u"a" u"b", and mustn't part the two
        // pieces.
        if (!rest_.starts_with('"')) afterLiteral_ = false;
    }

    void ReadSign() {
        const char sign = rest_[0];
        rest_.remove_prefix(1);
        // Blanks change nothing: the name still belongs to a bracket behind them, and literals on
        // two lines still join.
        if (std::isspace(static_cast<unsigned char>(sign))) return;
        // A bracket without a name puts in an empty one, so that each closing bracket takes away
        // its own.
        if (sign == '(') calls_.push_back(name_);
        if (sign == ')' && !calls_.empty()) calls_.pop_back();
        if (sign == ';') throwing_ = false;
        name_ = {};
        afterLiteral_ = false;
    }

    void ReadLiteral() {
        // Counts the line feeds since the last literal and then moves the start up, so none is
        // counted twice.
        line_ += static_cast<int32_t>(std::count(code_.begin(), rest_.begin(), '\n'));
        code_ = rest_;
        if (!afterLiteral_) literals_.push_back({"", line_, Use()});
        afterLiteral_ = true;
        std::string& text = literals_.back().Text;
        if (name_ == "R" || name_ == "uR" || name_ == "u8R") {
            // For R"x(…)x" the part between the quote and the bracket is "x", which makes the end
            // )x". Nothing in between is unescaped.
            const std::string end = ")" + std::string(rest_.substr(1, rest_.find('(') - 1)) + "\"";
            SkipPast("(");
            text += rest_.substr(0, rest_.find(end));
            SkipPast(end);
        } else if (!TakeQuoted(rest_, text)) {
            SkipPast("\n");
        }
        name_ = {};
    }

    Literal::Use Use() const {
        const auto inside = [&](std::string_view word) {
            return std::ranges::any_of(calls_,
                                       [=](std::string_view call) { return HasPartThatBegins(call, word); });
        };
        // The order decides: LT anywhere around the literal makes it a text for the screen, even
        // inside a throw or a log call. A soft key is told by the innermost call alone.
        if (inside("LT")) return Literal::Use::Screen;
        if (throwing_ || inside("Log") || inside("Throw")) return Literal::Use::Developer;
        const bool softKey = !calls_.empty() && calls_.back().find("SoftLabel") != std::string_view::npos;
        return softKey ? Literal::Use::SoftKey : Literal::Use::Screen;
    }

    std::string_view code_;  // from where lines are not counted yet
    std::string_view rest_;
    int32_t line_ = 1;
    std::string_view name_;                // that was read last, if nothing else came since
    std::vector<std::string_view> calls_;  // the names before the open brackets
    bool throwing_ = false;
    bool afterLiteral_ = false;
    std::vector<Literal> literals_;
};

}  // namespace

std::vector<Literal> FindJapaneseLiterals(std::string_view code) {
    return HasJapanese(code) ? CodeReader(code).Run() : std::vector<Literal>();
}

bool HasJapanese(std::string_view text) {
    const String wide = String::FromUtf8(text);
    return std::ranges::any_of(wide.View(), [](char16_t c) {
        // Kana, kanji and half-width katakana. Signs such as "、" or "ー" by themselves don't count,
        // so a literal made of them needs no English.
        return (c >= u'ぁ' && c <= u'ヺ') || (c >= 0x4E00 && c <= 0x9FFF) || (c >= u'ｦ' && c <= u'ﾝ');
    });
}

// Adds to what the text already holds, which joins neighbouring literals. On failure `rest` stays
// where it was, but the text may have gained a part.
bool TakeQuoted(std::string_view& rest, std::string& text) {
    constexpr size_t kCodeDigits = 4;
    if (!rest.starts_with('"')) return false;
    for (size_t at = 1; at < rest.size() && rest[at] != '\n'; at++) {
        if (rest[at] == '"') {
            rest.remove_prefix(at + 1);
            return true;
        }
        if (rest[at] != '\\' || at + 1 == rest.size()) {
            text += rest[at];
        } else if (rest[++at] == 'u') {
            const std::string_view digits = rest.substr(at + 1, kCodeDigits);
            uint16_t unit = 0;
            std::from_chars(digits.begin(), digits.end(), unit, 16);
            text += String::Of(static_cast<char16_t>(unit)).ToUtf8();
            at += digits.size();
        } else {
            const size_t known = kEscapes.find(rest[at]);
            // An unknown escape gives the letter itself.
            text += known == kEscapes.npos ? rest[at] : kEscaped[known];
        }
    }
    return false;
}

// The reverse of TakeQuoted for the signs in kEscaped; a line feed becomes \n, which keeps a
// complaint on one line.
std::string Quoted(std::string_view text) {
    std::string quoted = "\"";
    for (const char c : text) {
        const size_t known = kEscaped.find(c);
        if (known != kEscaped.npos) quoted += '\\';
        quoted += known == kEscaped.npos ? c : kEscapes[known];
    }
    return quoted + "\"";
}

}  // namespace tarnwick::content
