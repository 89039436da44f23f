/*
 * Reads the shared colours and then answers for words and letters. The constructor fills three
 * stores from one source: values by name, the same values by letter, and the bright colours.
 * Colour and Letter look up there, where the variant picks among the values of an entry and the
 * number among the bright ones. Mistakes in a word are reported through the source that the caller
 * passes.
 */
#include "tools/content/Palette.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace tarnwick::content {
namespace {

constexpr int32_t kShadePercent = 16;  // of the way to light or dark that one step goes
constexpr Argb kLight = 0xFFFFF6DE, kDark = 0xFF3A2A35;

// Six digits give an opaque colour. Eight end with the alpha, which Argb has in front: "#ffcc0080"
// is read as 0xFFCC0080 and becomes 0x80FFCC00.
std::optional<Argb> ReadHex(std::string_view word) {
    if (!word.starts_with('#') || (word.size() != 7 && word.size() != 9)) return std::nullopt;
    Argb value = 0;
    const auto [end, error] = std::from_chars(word.data() + 1, word.data() + word.size(), value, 16);
    if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
    return word.size() == 7 ? 0xFF000000 | value : value << 24 | value >> 8;
}

// Variants wrap around, so a colour with a single value is the same in all of them. The division
// needs at least one value, which the constructor's loop ensures.
Argb Choose(const std::vector<Argb>& values, int32_t variant) {
    return values[static_cast<size_t>(variant) % values.size()];
}

// Measures the distance from grey: the greatest and least of red, green and blue must lie 95 or
// more apart. Alpha does not count.
bool IsBright(Argb colour) {
    const Argb parts[] = {colour & 255, colour >> 8 & 255, colour >> 16 & 255};
    const auto [least, most] = std::minmax_element(std::begin(parts), std::end(parts));
    return *most - *least >= 95;
}

}  // namespace

Palette::Palette(Source source) {
    while (source.NextLine()) {
        const std::string letter = source.Word(), name = source.Word();
        // Letter answers '.', '1' and '2' itself before it looks into the map, so they cannot be
        // given away here.
        if (letter.size() != 1 || std::string_view(".12|").find(letter) != std::string_view::npos ||
            letters_.contains(letter[0]))
            source.Fail("the letter is taken");
        Values values;
        do {
            const std::optional<Argb> value = ReadHex(source.Word());
            if (!value) source.Fail("a value looks like #ffcc00");
            values.push_back(*value);
        } while (source.HasWord());
        letters_[letter[0]] = values;
        // Only the first value is judged and kept, so a number has the same own colour in all
        // variants.
        if (IsBright(values[0])) bright_.push_back(values[0]);
        if (!names_.emplace(name, std::move(values)).second) source.Fail("the name is taken");
    }
    if (bright_.empty()) source.Fail("there is no bright colour");
}

Argb Palette::Colour(const std::string& word, Occasion occasion, const Source& source) const {
    if (word == "clear") return Canvas::kClear;
    if (const std::optional<Argb> value = ReadHex(word)) return *value;
    const size_t end = word.find_first_of("+-");
    const Argb colour = Plain(word.substr(0, end), occasion, source);
    if (end == std::string::npos) return colour;
    if (word.size() != end + 2 || word[end + 1] < '0' || word[end + 1] > '9')
        source.Fail("\"" + word + "\" should end like +1 or -2");
    const int32_t steps = word[end + 1] - '0';
    return Shade(colour, word[end] == '+' ? steps : -steps);
}

Argb Palette::Plain(const std::string& name, Occasion occasion, const Source& source) const {
    if (name == "own") return Own(occasion.own);
    // Moves on with each third number only: 0 to 2 give 5, 3 to 5 give 6. With 8 bright colours, 0
    // and 8 share "own", but their "own2" are the colours 5 and 7.
    if (name == "own2") return Own(occasion.own / 3 + 5);
    const auto found = names_.find(name);
    if (found == names_.end()) source.Fail("there is no colour \"" + name + "\"");
    return Choose(found->second, occasion.variant);
}

Argb Palette::Letter(char letter, Occasion occasion, const Source& source) const {
    if (letter == '.') return Canvas::kClear;
    if (letter == '1') return Plain("own", occasion, source);
    if (letter == '2') return Plain("own2", occasion, source);
    const auto found = letters_.find(letter);
    if (found == letters_.end()) source.Fail(std::string("there is no colour with the letter ") + letter);
    return Choose(found->second, occasion.variant);
}

Argb Palette::Own(int32_t number) const {
    return bright_[static_cast<size_t>(number) % bright_.size()];
}

// Each step goes 16 percent of the way to the target, and from 7 steps on the target is reached. A
// red of 200 at +2 becomes (200 * 68 + 255 * 32) / 100 = 217. Alpha is kept, and 0 steps change
// nothing.
Argb Palette::Shade(Argb colour, int32_t steps) {
    const Argb target = steps > 0 ? kLight : kDark;
    const auto share = static_cast<uint32_t>(std::min(std::abs(steps) * kShadePercent, 100));
    Argb mixed = colour & 0xFF000000;
    for (const int32_t shift : {0, 8, 16}) {
        const Argb from = colour >> shift & 255, to = target >> shift & 255;
        mixed |= (from * (100 - share) + to * share) / 100 << shift;
    }
    return mixed;
}

}  // namespace tarnwick::content
