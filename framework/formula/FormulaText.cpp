/*
 * Brings a formula into one spelling and cuts it into tokens, without evaluating it.
 * RewriteFormula replaces spellings, then runs one rule after another over the whole text through
 * Apply, so each rule works on what the earlier ones left, and finally writes bracketed names as
 * calls. CutIntoTokens has a Cutter take one piece at a time, with open lists and quotations
 * waiting in its fields. Both halves share the marker that Not writes and the Cutter turns back
 * into "!".
 */
#include "framework/formula/FormulaText.h"

#include <optional>
#include <utility>

namespace tarnwick::velto::framework::formula {

namespace {

using Text = std::u16string;
using View = std::u16string_view;

constexpr View kOperatorSigns = u"!<>=+-*/%&|";
constexpr View kSignsAndBrackets = u"!<>=+-*/%&|()";
constexpr View kDelimiters = u"!<>=+-*/%&|() ";
constexpr View kNotMarker = u"{！}";  // keeps "!" from running together with the operator before it

bool IsAt(View text, size_t at, View signs) {
    return at < text.size() && signs.find(text[at]) != View::npos;
}

size_t EndOfRun(View text, size_t from, View endedBy) {
    return std::min(text.find_first_of(endedBy, from), text.size());
}

size_t EndOfOperand(View text, size_t from) {
    return EndOfRun(text, from, kSignsAndBrackets);
}

size_t SkipWhiteSpace(View text, size_t at) {
    while (at < text.size() && IsWhiteSpace(text[at]))
        at++;
    return at;
}

Text Between(View text, size_t from, size_t to) {
    return Text(text.substr(from, to - from));
}

// ---- Rewriting. Each rule tells whether it fits at one place, how far it reaches and what it leaves there.

struct Match {
    size_t end;
    Text replacement;
};
using Rule = std::optional<Match> (*)(View text, size_t at);

// Tries the rule at one place after another and goes on behind each match, so a pass never
// rewrites its own output. A match must end beyond `at`, or the loop would not finish.
Text Apply(Rule rule, View text) {
    Text result;
    for (size_t at = 0; at < text.size();) {
        if (const std::optional<Match> match = rule(text, at)) {
            result += match->replacement;
            at = match->end;
        } else {
            result += text[at++];
        }
    }
    return result;
}

// A word with something on both sides that can't be part of a Latin name.
std::optional<Match> Word(View text, size_t at, View word, View sign) {
    const auto isName = [](char16_t c) {
        return c == u'_' || (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z');
    };
    // `at` is the character before the word; the match takes in both neighbours and puts them
    // back. ")AND(" becomes ")&&(", while "HANDLE" stays, as its neighbours are letters.
    const size_t behind = at + 1 + word.size();
    if (behind >= text.size() || !text.substr(at + 1).starts_with(word)) return {};
    if (isName(text[at]) || isName(text[behind])) return {};
    return Match{behind + 1, text[at] + Text(sign) + text[behind]};
}

std::optional<Match> WordAnd(View text, size_t at) {
    return Word(text, at, u"AND", u"&&");
}

std::optional<Match> WordOr(View text, size_t at) {
    return Word(text, at, u"OR", u"||");
}

// "x+=5" is "x = x + (5)"; all the rest of the text goes into the brackets.
std::optional<Match> CompoundAssignment(View text, size_t at) {
    size_t end = at;
    while (end < text.size() && !IsAt(text, end, kSignsAndBrackets) && !IsWhiteSpace(text[end]))
        end++;
    const size_t sign = SkipWhiteSpace(text, end);
    if (end == at || !IsAt(text, sign, u"+-*/")) return {};
    const size_t equals = SkipWhiteSpace(text, sign + 1);
    if (!IsAt(text, equals, u"=")) return {};
    const Text target = Between(text, at, end), rest(text.substr(SkipWhiteSpace(text, equals + 1)));
    // In "a&&x+=5" the first place that fits is "x", which gives "a&&x = x + (5)". Later rules and
    // the Cutter have to cope with these blanks.
    return Match{text.size(), target + u" = " + target + u' ' + text[sign] + u" (" + rest + u')'};
}

// A sign that has no left side: it begins the text or follows one of `openers`. `operand` is asked about what
// comes behind the sign.
std::optional<Match> Prefix(View text, size_t at, View openers, View sign, Rule operand) {
    // At the start of the text nothing is kept; elsewhere the opener belongs to the match and is
    // put back. So "a*-b" fits at "*" and becomes "a*(0-b)".
    for (const size_t kept : {size_t{0}, size_t{1}}) {
        if (kept == 0 ? at != 0 : !IsAt(text, at, openers)) continue;
        const size_t place = SkipWhiteSpace(text, at + kept);
        if (!IsAt(text, place, sign)) continue;
        if (const std::optional<Match> match = operand(text, place + 1))
            return Match{match->end, Between(text, at, at + kept) + match->replacement};
    }
    return {};
}

// "-x" is "(0-x)".
std::optional<Match> Negation(View text, size_t at) {
    return Prefix(text, at, u"=|&><+-*/%(", u"-", [](View all, size_t from) -> std::optional<Match> {
        const size_t end = EndOfOperand(all, from);
        if (end == from) return {};
        return Match{end, u"(0-" + Between(all, from, end) + u')'};
    });
}

std::optional<Match> Not(View text, size_t at) {
    return Prefix(text, at, u"[=|&><+-*/%(", u"!", [](View all, size_t from) -> std::optional<Match> {
        if (from == all.size() || IsAt(all, from, u"=|&><+-*/%")) return {};
        // Without the marker the Cutter would read "==!" in "a==!b" as one operator. The character
        // behind the sign is copied along unchanged.
        return Match{from + 1, Text(kNotMarker) + all[from]};
    });
}

// Replaces the "10%" at `from` by "(" + `lead` + "*10/100)". A "%" with an operand behind it, as in "7%2",
// asks for the remainder and stays.
std::optional<Match> PerCent(View text, size_t from, const Text& lead) {
    // Goes backwards, so the last "%" that fits wins, with at least one character before it. A
    // sign behind it is taken in and put back: "a+10%*2" becomes "(a+a*10/100)*2".
    for (size_t behind = EndOfRun(text, from, u"+-"); behind > from + 1; behind--) {
        if (text[behind - 1] != u'%' || (behind < text.size() && !IsAt(text, behind, u"+-*/%"))) continue;
        const size_t end = std::min(behind + 1, text.size());
        return Match{end, u'(' + lead + u'*' + Between(text, from, behind - 1) + u"/100)" +
                              Between(text, behind, end)};
    }
    return {};
}

// "a+10%" is "(a+a*10/100)".
std::optional<Match> PlusPerCent(View text, size_t at) {
    const size_t sign = EndOfOperand(text, at);
    if (sign == at || !IsAt(text, sign, u"+-")) return {};
    const Text base = Between(text, at, sign);
    // The left side is written twice: "100-20%" becomes "(100-100*20/100)", which is 80.
    return PerCent(text, sign + 1, base + text[sign] + base);
}

// "aの10%" is "(a*10/100)".
std::optional<Match> PerCentOf(View text, size_t at) {
    const size_t end = EndOfOperand(text, at);
    if (at > 0 && !IsAt(text, at - 1, kSignsAndBrackets)) return {};  // it would have fitted there already
    // Goes backwards so that a name may contain "の" itself: "力の値の10%" becomes "(力の値*10/100)".
    for (size_t behind = end; behind > at + 1; behind--) {
        if (text[behind - 1] != u'の') continue;
        if (std::optional<Match> match = PerCent(text, behind, Between(text, at, behind - 1))) return match;
    }
    return {};
}

// "[name]a,b" is "@name(a,b)".
void SpellOutCalls(Text& text) {
    std::erase(text, u'[');
    // The "@" goes before the whole text and the ")" behind it, so the arguments reach to its end.
    // Each round uses up one "]".
    for (size_t at; (at = text.find(u']')) != Text::npos;) {
        text[at] = u'(';
        text = u'@' + text + u')';
    }
}

// ---- Tokens

class Cutter {
public:
    explicit Cutter(View text) : text_(text) {}

    std::vector<String> Cut() && {
        while (at_ < text_.size())
            TakeNext();
        return std::move(tokens_);
    }

private:
    // The order of the tests matters: an open list swallows quotes and operators, and an open
    // quotation swallows operators, so "a+b" in quotes is one token.
    void TakeNext() {
        const char16_t c = text_[at_];
        const bool quote = c == u'"' && (at_ == 0 || text_[at_ - 1] != u'\\');
        if (c == u' ') {
            at_++;
        } else if (depth_ > 0 || (c == u'(' && FollowsName())) {
            TakeIntoList();
        } else if (c == u'(' || c == u')') {
            TakeUpTo(at_ + 1);
        } else if (quote || !quotation_.empty()) {
            quotation_ += text_[at_++];
            // The opening quote alone has length 1, so only a later one ends the token.
            if (quote && quotation_.size() > 1) tokens_.emplace_back(std::exchange(quotation_, {}));
        } else if (IsAt(text_, at_, kOperatorSigns)) {
            TakeUpTo(std::min(text_.find_first_not_of(kOperatorSigns, at_), text_.size()));
        } else if (text_.substr(at_).starts_with(kNotMarker)) {
            tokens_.emplace_back(u"!");
            at_ += kNotMarker.size();
        } else {
            TakeUpTo(EndOfRun(text_, at_, kDelimiters));
        }
    }

    bool FollowsName() const {
        // Tells a call from a group: before the bracket of "f(x)" the last token is "f", but in
        // "a*(b)" it is "*", which holds only signs.
        return !tokens_.empty() && tokens_.back().View().find_first_not_of(kSignsAndBrackets) != View::npos;
    }

    void TakeIntoList() {
        const char16_t c = text_[at_++];
        list_ += c;
        if (c == u'(') depth_++;
        // Only the bracket that brings the depth back to 0 ends the list, so "f(g(x),2)" is one
        // token.
        if (c == u')' && --depth_ == 0) tokens_.back() = tokens_.back() + String(std::exchange(list_, {}));
    }

    void TakeUpTo(size_t end) {
        tokens_.emplace_back(text_.substr(at_, end - at_));
        at_ = end;
    }

    const View text_;
    size_t at_ = 0;
    std::vector<String> tokens_;
    Text list_, quotation_;
    int32_t depth_ = 0;  // of the brackets in the list
};

}  // namespace

bool IsWhiteSpace(char16_t unit) {
    if (unit < 0x80) return unit == u' ' || (unit >= u'\t' && unit <= u'\r');
    return String::Of(unit).Trim().IsNullOrEmpty();
}

String RewriteFormula(const String& text) {
    // Applied from top to bottom, and the order counts: a line break becomes " && " before blanks
    // are removed, and "< >" has closed up to "<>" before that is replaced.
    static constexpr std::pair<View, View> kSpellings[] = {
        {u";", u" "},      {u"\r\n", u"\n"},  {u"\n", u" && "},  {u" ", u""},
        {u"\u3000", u""},  {u"\u00D7", u"*"}, {u"\u00F7", u"/"}, {u"\uFF0B", u"+"},
        {u"\uFF0D", u"-"}, {u"<>", u"!="},    {u"=>", u">="},    {u"=<", u"<="}};
    String plain = text;
    for (const auto& [other, usual] : kSpellings)
        plain = plain.Replace(String(other), String(usual));

    Text result(plain.View());
    for (const Rule rule : {WordAnd, WordOr, CompoundAssignment, Negation, Not, PlusPerCent, PerCentOf})
        result = Apply(rule, result);
    SpellOutCalls(result);
    return String(result);
}

std::vector<String> CutIntoTokens(const String& text) {
    return Cutter(text.View()).Cut();
}

}  // namespace tarnwick::velto::framework::formula
