// The font for Hindi knows nothing of Devanagari: each of its shapes has a code point among the Latin ones,
// and they are drawn strictly from left to right. So texts are rewritten into shapes, in the order in which
// they stand.
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/language/Scanner.h"
#include "base/teskel/util/text/language/TranslateCache.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using Text = std::u16string;
using View = std::u16string_view;
constexpr size_t kNowhere = View::npos;

struct Replacement {
    View From, To;
};

constexpr char16_t kVirama = u'\u094D';  // takes the vowel from the consonant before it
constexpr char16_t kShortI = u'\u093F', kShortIShape = u'\u00E7';
constexpr View kHalfRa = u"\u0930\u094D";
constexpr char16_t kRephShape = u'\u00FC';  // that half ra, as a hook above what follows it
constexpr View kVowelSigns =
    u"\u093E\u093F\u0940\u0941\u0942\u0943\u0947\u0948\u094B\u094C\u0902:\u0901\u0945";
// What the font lacks.
constexpr View kEmpty =
    u"\u094D\u0958\u0959\u095A\u095B\u095C\u095D\u095E\u095F\u0931\u0929\"- ,;#&"
    u"\u017D\u017E\u20AC\u0081\u008D\u008F\u0090";

// Makes one unit of a consonant and the dot below it. MoveShortI and MoveReph step over consonant
// and virama two units at a time, which works only with such single units.
constexpr Replacement kNuktas[] = {
    {u"\u0915\u093C", u"\u0958"}, {u"\u0916\u093C", u"\u0959"}, {u"\u0917\u093C", u"\u095A"},
    {u"\u091C\u093C", u"\u095B"}, {u"\u0921\u093C", u"\u095C"}, {u"\u0922\u093C", u"\u095D"},
    {u"\u0928\u093C", u"\u0929"}, {u"\u092B\u093C", u"\u095E"}, {u"\u092F\u093C", u"\u095F"},
    {u"\u0930\u093C", u"\u0931"},
};
// These contain the short i behind its consonants, so they have to be replaced before MoveShortI
// takes it away from there.
constexpr Replacement kConjunctsWithShortI[] = {
    {u"\u092C\u094D\u095B\u093F", u"\u00E7\u0139\u00C1\u00B8"},
    {u"\u0938\u094D\u0915\u094D\u0935\u093F", u"\u0144\u0113\u0120\u00A4"},
    {u"\u0915\u094D\u0924\u093F", u"\u00E7\u0136\u00CC"},
    {u"\u0915\u094D\u0932\u093F", u"\u0144\u0136\u00DC"},
};
// Applied from top to bottom, so a longer sequence has to stand before a shorter one with which it
// begins: U+0938 U+094D U+0915 U+094D U+0930 comes before the same without its last letter.
constexpr Replacement kConjuncts[] = {
    {u"\u0926\u094D\u0926\u0942", u"\u00CE\u00F7\u00CE\u00EA"},
    {u"\u092B\u094D\u0930\u0942", u"\u00C8\u00EA\u00A4\u0142"},
    {u"\u095E\u094D\u0924", u"\u0140\u00B8\u00A4\u00CC"},
    {u"\u095E\u094D\u0930", u"\u00C8\u00B8\u00A4\u0142"},
    {u"\u092B\u094D\u0930\u0947", u"\u00C8\u00F0\u00A4\u0142"},
    {u"\u0915\u094D\u0938\u094D\u091A", u"\u0136\u0113\u00BF"},
    {u"\u091F\u094D\u092F", u"\u00C5\u0115\u010B"},
    {u"\u092B\u094D\u0932", u"\u0140\u0143\u00DC"},
    {u"\u092B\u094D\u0924", u"\u0140\u0143\u00CC"},
    {u"\u0938\u094D\u0915\u094D\u0930", u"\u0113\u013F"},
    {u"\u0938\u094D\u0915\u094D", u"\u0113\u00B7\u00F7"},
    {u"\u092B\u094D\u0930", u"\u00C8\u00A4\u0142"},
    {u"\u092E\u094D\u0930", u"\u00D7\u00FD"},
    {u"\u092C\u094D\u0930", u"\u00D5\u00FD"},
    {u"\u092C\u094D\u0927", u"\u0139\u00CF"},
    {u"\u0930\u094D\u091F", u"\u00C5\u00FC"},
    {u"\u0921\u094D\u092F", u"\u00C7\u010B"},
    {u"\u092D\u094D\u092F", u"\u013A\u00D8"},
};
// The first row has to stay the one for ka, because UseHalfForms picks it by its index.
constexpr Replacement kHalfForms[] = {
    {u"\u0915\u094D", u"\u0136"},
    {u"\u092E\u094D", u"\u013B"},
    {u"\u0916\u094D", u"\u0137"},
    {u"\u092C\u094D", u"\u0139"},
};
// Here the half ra is part of a joined shape. Once replaced, the search for kHalfRa no longer
// finds it.
constexpr Replacement kRaWithoutHook[] = {
    {u"\u0936\u094D\u0930\u094D", u"\u0178"},
    {u"\u0924\u094D\u0930\u094D\u092F", u"\u02DC\u00D8"},
};
constexpr Replacement kShapes[] = {
#define SHAPE(from, to) {from, to},
#include "base/teskel/util/text/language/HindiShapes.def"
#undef SHAPE
};
// These work on finished shapes and so come last. The first three rows put the hook behind the
// shape that follows it.
constexpr Replacement kLastMoves[] = {
    {u"\u00FC\u00E8", u"\u00E8\u00FC"},
    {u"\u00FC\u00F4", u"\u00F4\u00FC"},
    {u"\u00FC\u00E6", u"\u00E6\u00FC"},
    {u"\u00FC\u00B4", u"\u011A"},
    {u"\u00F7\u0020\u00FC", u"\u00F7\u00FC"},
    {u"\u00C7\u00E7\u00B8", u"\u00E7\u00C7\u00B8"},
    {u"\u00C9\u00E7\u00B8", u"\u00E7\u00C9\u00B8"},
    {u"\u00C8\u00A4\u00E7\u00B8", u"\u00E7\u00C8\u00B8\u00A4"},
    {u"\u010C\u00A4", u"\u010C\u0141"},
};

// Goes on behind the inserted text, so a pass doesn't run into its own output. The result tells
// whether anything was found, by which UseShapes knows when to stop. `from` must not be empty.
bool ReplaceAll(Text& text, View from, View to) {
    size_t at = text.find(from);
    const bool any = at != kNowhere;
    for (; at != kNowhere; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return any;
}

void ReplaceAll(Text& text, std::span<const Replacement> replacements) {
    for (const auto& [from, to] : replacements)
        ReplaceAll(text, from, to);
}

// This vowel is spoken after its consonants, but written before them.
void MoveShortI(Text& text) {
    for (size_t at = text.find(kShortI); at != kNowhere; at = text.find(kShortI, at)) {
        // Starts at the consonant before the sign and goes back by two for each virama in front.
        // In U+0915 U+094D U+0937 U+093F the sign is at 3 and start goes from 2 to 0, so the shape
        // lands before U+0915. A sign at the very beginning is replaced where it stands.
        size_t start = at > 0 ? at - 1 : 0;
        while (start >= 2 && text[start - 1] == kVirama)
            start -= 2;
        text.erase(at, 1).insert(start, 1, kShortIShape);
    }
}

void UseHalfForms(Text& text) {
    constexpr View kJoinedToKa = u"\u0930\u0935\u0937";  // each has one shape together with ka
    for (const auto& [from, to] : kHalfForms) {
        for (size_t at = text.find(from); at != kNowhere; at = text.find(from, at + 1)) {
            // At the end of the text this reads the terminating zero, which is no consonant, so a
            // virama that closes the text stays.
            const char16_t next = text[at + from.size()];
            const bool consonant = (next >= 0x915 && next <= 0x939) || (next >= 0x958 && next <= 0x95F);
            const bool joined = from == kHalfForms[0].From && kJoinedToKa.find(next) != kNowhere;
            if (consonant && !joined) text.replace(at, from.size(), to);
        }
    }
}

// This sign is spoken before its consonants, but written after them.
void MoveReph(Text& text) {
    text += u"  ";  // something to look at behind the last letter
    ReplaceAll(text, kRaWithoutHook);
    for (size_t at = text.find(kHalfRa); at != kNowhere && at > 0; at = text.find(kHalfRa)) {
        const size_t start = at + kHalfRa.size();
        if (start + 2 == text.size()) break;  // nothing follows that could carry it
        // Passes over vowel signs to the consonant, then over all that a virama joins to it. In
        // U+0915 U+0930 U+094D U+092E the half ra is at 1 and the cluster is U+092E, which gives
        // U+0915 U+092E U+00FC.
        size_t last = std::min(text.find_first_not_of(kVowelSigns, start), text.size());
        while (last + 1 < text.size() && text[last + 1] == kVirama)
            last += 2;
        const Text cluster = text.substr(start, last + 1 - start);
        // Each hook makes the text one unit shorter, so the loop searches from the front again.
        ReplaceAll(text, Text(kHalfRa) + cluster, cluster + kRephShape);
    }
    // The break above leads here too, so the two spaces are taken off in either case.
    text.resize(text.size() - 2);
}

void UseShapes(Text& text) {
    for (const auto& [from, to] : kShapes) {
        // A row is passed over if the text has no use for it or if the font lacks one of its
        // shapes.
        if (text.find(from) == kNowhere || to.find_first_of(kEmpty) != kNowhere) continue;
        const String shapes = Language::conv(String(to));
        // Repeats because a replacement can form a new match with its neighbours. A row whose
        // moved shapes contain its own From would never end.
        while (ReplaceAll(text, from, shapes.View())) {
        }
    }
}

// The order is part of the method: the steps before UseShapes look for Devanagari letters and
// signs, which UseShapes turns into shapes, and kLastMoves looks for those shapes.
String ToShapes(const String& source) {
    Text text(source.View());
    ReplaceAll(text, kNuktas);
    ReplaceAll(text, kConjunctsWithShortI);
    MoveShortI(text);
    ReplaceAll(text, kConjuncts);
    UseHalfForms(text);
    MoveReph(text);
    UseShapes(text);
    ReplaceAll(text, kLastMoves);
    return String(text);
}

}  // namespace
}  // namespace language

bool Language::CheckHindi() {
    return UnicodeToChanakyaEnable && GetLanguageCode() == u"hi";
}

String Language::UnicodeToChanakya(const String& text) {
    if (text.IsNullOrEmpty() || !CheckHindi()) return text;
    static language::TranslateCache cache;
    static int32_t sweptIn = -1;
    const int32_t frame = ui::IApplication::TotalFrames();
    if (String known = cache.Find({text}, frame); !known.IsNull()) return known;
    // Only the first miss of a frame sweeps the cache. Later ones find their frame already in
    // sweptIn, and a text that is known returns before this.
    if (std::exchange(sweptIn, frame) != frame) cache.RemoveExpired(frame - 1);
    const String shapes = language::ToShapes(text);
    cache.Store({text}, shapes, frame);
    return shapes;
}

String Language::ExtractAlphabet(const String& text) {
    if (text.IsNull()) return text;
    // Digits and signs pass as well, spaces don't.
    const String visible = language::Only(text, [](char16_t c) { return c >= u'!' && c <= u'~'; });
    // Null, not an empty text, stands for nothing found; IsAlphabetInHindi relies on that.
    return visible.IsNullOrEmpty() ? String() : visible;
}

bool Language::IsAlphabetOnly(const String& text) {
    // Here the space counts as well, and an empty text passes, but a line break doesn't.
    return std::ranges::all_of(text.View(), [](char16_t c) { return c >= u' ' && c <= u'~'; });
}

bool Language::IsAlphabetInHindi(const String& text) {
    return CheckHindi() && !ExtractAlphabet(text).IsNull();
}

// What stands before `begin` is kept but not searched: "aXbX" from 2, with Y for X, gives "aXbY".
String Language::ReplaceOnce(const String& source, int32_t begin, const String& find, const String& replace) {
    const int32_t at = source.IndexOf(find, begin);
    return at < 0 ? source : source.Substring(0, at) + replace + source.Substring(at + find.Length());
}

String Language::conv(const String& s) {
    constexpr char16_t kDistance = 0xC0;
    std::u16string moved(s.View());
    // Moves U+0040 to U+0100 and U+007D to U+013D, and all between them likewise, so these shapes
    // don't collide with the ASCII letters of a text. Other characters stay.
    for (char16_t& c : moved)
        if (c >= u'@' && c <= u'}') c += kDistance;
    return String(moved);
}

}  // namespace tarnwick::velto::teskel::util
