/*
 * Turns one word of a source into a number, as the form of its column allows. A form is a list of
 * choices parted by "|": a range, a resource, a group of words or the records of a table. Read
 * handles the special cases, tries the ranges and leaves the rest to ReadName. Parsed forms are
 * kept together with their names, so all names must be known before the first Read.
 */
#include "tools/content/tables/Form.h"

#include <algorithm>
#include <charconv>

namespace tarnwick::content {

namespace {

// Counts minutes from midnight: 9:30 gives 9 * 60 + 30 = 570.
int64_t ReadTime(const std::string& word, const std::string& field, const Place& place) {
    const std::vector<std::string> parts = Split(word, ':');
    if (parts.size() != 2) place.Fail(field + " is a time such as 9:30, not \"" + word + "\"");
    return Range{0, 23}.Read(parts[0], "the hour", place) * 60 +
           Range{0, 59}.Read(parts[1], "the minute", place);
}

}  // namespace

std::optional<int64_t> ParseNumber(std::string word) {
    constexpr uint32_t kOpaque = 0xFF000000;
    const bool colour = word.size() == 7 && word[0] == '#';
    // Underscores may stand between digits, but a word that begins with one is a name.
    if (word.starts_with('_')) return std::nullopt;
    std::erase(word, '_');
    int64_t value = 0;
    const char* end = word.data() + word.size();
    // The flag colour doubles as an offset of 1, which skips the "#".
    const auto [rest, error] = std::from_chars(word.data() + colour, end, value, colour ? 16 : 10);
    // Anything left behind the digits makes the word no number, so "12a" can still be a name. An
    // empty word ends here too.
    if (rest != end || error == std::errc::invalid_argument) return std::nullopt;
    // A number too long for 64 bits becomes the farthest one, so that Range::Read complains about
    // its size and not its spelling.
    if (error != std::errc()) return word[0] == '-' ? INT64_MIN : INT64_MAX;
    // The colour is made opaque and then read as a signed 32-bit number: #ffe080 gives 0xFFFFE080,
    // which is -8064. Unsigned it would lie above the limit of a plain "n".
    return colour ? static_cast<int32_t>(value | kOpaque) : value;
}

std::optional<Range> Range::Parse(const std::string& form) {
    constexpr int64_t kFar = 10'000'000;  // the game adds such numbers up and takes percentages of them
    if (form == "n") return Range{};
    const size_t dots = form.find("..");
    // No range is no mistake: ParseChoice goes on to the other kinds of forms.
    if (dots == form.npos) return std::nullopt;
    // The lower end must be there, while an open upper end stops at kFar: "1.." allows 1 to
    // 10,000,000.
    return Range{ParseNumber(form.substr(0, dots)).value(),
                 ParseNumber(form.substr(dots + 2)).value_or(kFar)};
}

int64_t Range::Read(const std::string& word, const std::string& what, const Place& place) const {
    const std::optional<int64_t> value = ParseNumber(word);
    if (!value) place.Fail(what + " must be a whole number, not \"" + word + "\"");
    if (*value < least) place.Fail(what + " must be at least " + std::to_string(least) + ", not " + word);
    if (*value > most) place.Fail(what + " can be at most " + std::to_string(most) + ", not " + word);
    return *value;
}

Forms::Choice Forms::ParseChoice(const Table& table, std::string form) const {
    Choice choice;
    // The offset is cut off first, so that the rest can be read as any form. With "0..9+100" the
    // word 5 is checked against 0 to 9 and gives 105.
    if (const size_t plus = form.find('+'); plus != form.npos) {
        choice.offset = ParseNumber(form.substr(plus + 1)).value();
        form.resize(plus);
    }
    if ((choice.range = Range::Parse(form))) return choice;

    if (const std::vector<std::string> parts = Split(form, ':'); parts.size() == 2) {
        choice.kind = parts[1];
        for (const Resource& resource : resources_)
            if (resource.kind == parts[0] && resource.archive == parts[1])
                choice.words[resource.name] = resource.id;
    } else if (form.ends_with('_')) {
        // "Kind.Prefix_" takes the words of another table, "Prefix_" those of the table being
        // read.
        const std::vector<std::string> path = Split(form, '.');
        choice.words = (path.size() == 2 ? *FindTable(path[0]) : table).Words(path.back());
        choice.kind = "word";
    } else {
        const std::map<std::string, int32_t>& records = names_.All(FindTable(form)->className);
        choice.words.insert(records.begin(), records.end());
        choice.kind = form;
    }
    return choice;
}

const std::vector<Forms::Choice>& Forms::ChoicesOf(const Table& table, const std::string& form) {
    // The table is part of the key, because a form such as "Flags_" means different words in each.
    // Split gives at least one piece for "|", so an empty list means that the form has not been
    // parsed yet.
    std::vector<Choice>& choices = forms_[{&table, form}];
    if (choices.empty()) {
        for (const std::string& choice : Split(form.substr(0, form.find('?')), '|'))
            choices.push_back(ParseChoice(table, choice));
    }
    return choices;
}

int64_t Forms::Read(const Table& table, const std::string& form, const std::string& word,
                    const std::string& field, const Place& place) {
    if (word == "none" && form.ends_with('?')) return -1;
    if (form.starts_with("time")) return ReadTime(word, field, place);
    const std::vector<Choice>& choices = ChoicesOf(table, form);
    const std::optional<int64_t> number = ParseNumber(word);
    // A word that is no number goes past the range if there are other choices. If the range is the
    // only one, it gets the word anyway and makes the clearer complaint.
    for (const Choice& choice : choices)
        if (choice.range && (number || choices.size() == 1))
            return choice.range->Read(word, field, place) + choice.offset;
    // Pictures of people have no better names than their numbers.
    if (number && form.starts_with("image:")) {
        const Choice& pictures = choices.front();
        // The number must be the id of a picture in that archive; it is returned as it stands.
        if (std::ranges::none_of(pictures.words,
                                 [&](const auto& picture) { return picture.second == *number; }))
            place.Fail("resources.txt has no picture " + word + " in \"" + pictures.kind + "\"");
        return *number;
    }
    return ReadName(choices, word, field, place);
}

int64_t Forms::ReadName(const std::vector<Choice>& choices, const std::string& word, const std::string& field,
                        const Place& place) {
    std::map<std::string, int64_t> meanings;
    for (const Choice& choice : choices) {
        // A name may carry its kind and a slash to say which choice is meant. The other choices
        // then look for the whole word, slash included.
        const std::string name =
            word.starts_with(choice.kind + "/") ? word.substr(choice.kind.size() + 1) : word;
        // Keyed by kind and name, so a word found in two choices of one kind still has one
        // meaning.
        if (choice.words.contains(name))
            meanings[choice.kind + "/" + name] = choice.words.at(name) + choice.offset;
    }
    if (meanings.size() == 1) return meanings.begin()->second;
    if (meanings.size() > 1)
        place.Fail("\"" + word + "\" has two meanings; write " + meanings.begin()->first + " or " +
                   meanings.rbegin()->first);

    std::string kinds;
    std::vector<std::string> known;
    for (const Choice& choice : choices) {
        // A range has no kind to name in the complaint.
        if (!choice.range) kinds += (kinds.empty() ? "" : " or ") + choice.kind;
        std::ranges::copy(KeysOf(choice.words), std::back_inserter(known));
    }
    place.Fail(field + " knows no " + kinds + " \"" + word + "\"" + Advice(word, known));
}

}  // namespace tarnwick::content
