/*
 * Finds the wording that the player gets to see for a text. The public functions ask a Lookup,
 * which holds one State for as long as it lives, so an answer doesn't mix the tables of two
 * states. LT and TranslateText usually go through Cached first. A Lookup tries the state's texts,
 * then the library's, then the soft labels, and falls back on the text itself. Console wording
 * comes last and is looked up by the words found so far, not by the source.
 */
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/BuiltIn.h"
#include "base/teskel/util/text/language/LanguagePack.h"
#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using ui::IApplication;

constexpr char16_t kForceMarker[] = u"\b";  // on texts that only forced translation touches
constexpr char16_t kTabInTables[] = u"¥t";
// Meant for consoles; other devices have no such key.
constexpr char16_t kNeverShown[] = u"電源キーを押さないでください。";

String WithoutTrailingReturns(const String& text) {
    // For a text of nothing but returns, the search gives npos, and adding 1 wraps to 0, so the
    // result is empty.
    return text.Substring(0, static_cast<int32_t>(text.View().find_last_not_of(u'\r') + 1));
}

// The "</co>" or its like with which a text ends; else empty.
String ClosingTag(const String& text) {
    const int32_t open = text.EndsWith(u">") ? text.LastIndexOf(u"</") : -1;
    if (open < 0) return u"";
    Scanner tag(text.Substring(open + 2));
    const bool named = !tag.While(IsSmallLetter).IsNullOrEmpty();
    return named && tag.Rest() == u">" ? text.Substring(open) : String(u"");
}

// One question to the tables. They are held meanwhile, whatever the UI thread does to the language.
class Lookup {
public:
    String Text(const String& text, bool tabCheck) const {
        const String result = CallTranslateText(text, tabCheck);
        // Without a pack, a changed text is final. With one, it is final only if Defines has the
        // text; otherwise MultiLang is asked and wins if it knows the text.
        if (result != text && (!state_->Pack || state_->Defines.contains(text))) return result;
        const String known = MultiLang(text);
        return known.IsNull() ? result : Worded(known);
    }

    String SoftLabel(const String& label) const {
        if (label.IsNullOrEmpty() || !state_->TranslateEnable) return label;
        if (const String own = Find(state_->SoftLabels, label); !own.IsNull()) return own;
        // In Japanese only the state's own labels can replace a label. MultiLang and the library
        // are left out.
        if (japanese_) return label;
        if (const String known = MultiLang(label); state_->Pack && !known.IsNull()) return Worded(known);
        const String builtIn = Find(Library().SoftLabels, label);
        return builtIn.IsNull() ? label : builtIn;
    }

    String MultiLang(const String& text) const {
        const String known = Find(state_->MultiLang, text);
        return known.IsNull() ? Find(state_->MultiLang, WithBreakTags(text)) : known;
    }

    String Console(const String& text) const {
        if (state_->Console.empty() || !ui::Joystick::IsShown()) return nullptr;
        // The position belongs to the caller's text: it is taken off for the search and put before
        // whatever is found.
        const String position = PositionTag(text);
        const String key = position.IsNullOrEmpty() ? text : WithoutPositionTags(text);
        for (const String& spelling : {key, WithoutTrailingReturns(key), WithBreakTags(key),
                                       WithoutTrailingReturns(WithBreakTags(key))}) {
            if (const String found = Find(state_->Console, spelling); !found.IsNull())
                return position + found;
        }
        return nullptr;
    }

private:
    const LibraryTexts& Library() const { return state_->Pack ? state_->Pack->Library() : EnglishLibrary(); }

    String Worded(const String& text) const {
        const String console = Console(text);
        return console.IsNull() ? text : console;
    }

    // Tries the ways in which a table may have spelled the text.
    String CallTranslateText(const String& text, bool tabCheck) const {
        if (text == kNeverShown) return u"";
        String source = WithYen(text);
        if (source.Contains(kForceMarker)) {
            // Without Force, such a text goes back before any table is asked, just without the
            // marker.
            if (!state_->Force) return source.Replace(kForceMarker, u"");
            source = TrimAny(source, kForceMarker);
        }
        if (!state_->TranslateEnable) return Worded(source);
        source = WithSmallColorTags(source);

        // Tabs are written as the tables write them, and changed back in the answer, so that the
        // whole text can match one entry.
        const String whole = source.Replace(u"\t", kTabInTables);
        const bool tabs = whole != source;
        for (const String& spelling : {whole, WithBreakTags(whole)}) {
            const String result = WithClosingTags(spelling);
            // An unchanged spelling means that nothing was found, so a translation equal to its
            // source counts as missing here.
            if (result != spelling) return tabs ? result.Replace(kTabInTables, u"\t") : result;
        }
        if (!tabs || !tabCheck) return source;
        // Reached only if the text as a whole is unknown. Of A, tab, B each field is then
        // translated by itself, and an unknown field stays as it is.
        std::vector<String> fields = source.Split(u'\t');
        for (String& field : fields)
            field = WithClosingTags(field);
        return Join(fields, u'\t');
    }

    // Closing tags at the end need not be in the table.
    String WithClosingTags(const String& text) const {
        // Each round takes one closing tag off the end, so rest stays the beginning of text and
        // gets shorter until something is found or no tag is left. If Hi is found, with its 2
        // characters, everything from position 2 on goes back behind its translation.
        for (String rest = text;;) {
            const String result = WithPosition(rest, true);
            if (result != rest) return result + text.Substring(rest.Length());
            const String tag = ClosingTag(rest);
            if (tag.IsNullOrEmpty()) return text;
            rest = rest.Substring(0, rest.Length() - tag.Length());
        }
    }

    String WithPosition(const String& text, bool force) const {
        const String position = PositionTag(text);
        return position + FromTables(text.Substring(position.Length()), force);
    }

    String FromTables(const String& text, bool force) const {
        // The stored text's own tag is cut off, because WithPosition puts the caller's in front
        // and there would be two.
        if (const String own = FindText(state_->Texts, text); !own.IsNull())
            return Worded(own.Substring(PositionTag(own).Length()));
        if (const String builtIn = japanese_ ? String() : FindText(Library().Texts, text); !builtIn.IsNull())
            return Worded(builtIn);
        const String result = Worded(SoftLabel(text));
        if (!force || !state_->Force) return result;
        // The replacement is looked up with force off, so it can't lead back into Force without
        // end.
        return state_->Force(result,
                             [&](const String& replacement) { return WithPosition(replacement, false); });
    }

    const std::shared_ptr<const State> state_ = State::InUse();
    const bool japanese_ = Language::Japanese();
};

template <class Translate>
String Cached(TranslateCache::Question question, Translate translate) {
    // The same text can have another answer for another device or language, so both belong to the
    // question.
    question.Device = static_cast<int32_t>(ui::Canvas::GetCurrentInputDevice());
    question.Number = Language::Get();
    const int32_t frame = IApplication::TotalFrames();
    if (String known = State::InUse()->Cache->Find(question, frame); !known.IsNull()) return known;

    // The cache is taken before the text is translated. If the language changes meanwhile, the answer lands
    // in the old cache, and is forgotten with it.
    const std::shared_ptr<TranslateCache> cache = State::InUse()->Cache;
    const String result = translate();
    cache->Store(question, result, frame);
    return result;
}

// The result is set even when the answer is false, to the text itself, so callers can show it
// either way.
bool Answer(const String& found, const String& text, String& result) {
    result = found.IsNull() ? text : found;
    return !found.IsNull();
}

}  // namespace
}  // namespace language

using language::Lookup;
using language::State;

String Language::LT(const String& text, const String& arg) {
    if (text.IsNullOrEmpty() || arg.IsNullOrEmpty()) return TranslateText(text);
    // The text is translated before the argument goes in, so the tables need only one entry,
    // whatever the argument is.
    return language::Cached({text, arg}, [&] { return StringUtil::Replace(TranslateText(text), arg); });
}

String Language::LT(const String& text, int64_t arg) {
    if (text.IsNullOrEmpty()) return text;
    return language::Cached({.Source = text, .Count = arg},
                            [&] { return StringUtil::Replace(TranslateText(text), String::Of(arg)); });
}

String Language::TranslateText(const String& text, bool tabCheck) {
    if (text.IsNullOrEmpty()) return text;
    // `tabCheck` matters only for texts with tabs. Those are rarely asked for without it, so that answer
    // isn't cached.
    if (!tabCheck && text.IndexOf(u'\t') >= 0) return Lookup().Text(text, false);
    return language::Cached({text}, [&] { return Lookup().Text(text, true); });
}

String Language::TranslateSoftLabel(const String& label) {
    return Lookup().SoftLabel(label);
}

bool Language::TranslateConsoleText(const String& text, String& result) {
    return language::Answer(Lookup().Console(text), text, result);
}

bool Language::TranslateBuiltInMultiLangText(const String& text, String& result) {
    return language::Answer(Lookup().MultiLang(text), text, result);
}

bool Language::TranslateEnable() {
    return State::InUse()->TranslateEnable;
}

void Language::SetTranslateEnable(bool enable) {
    if (enable == TranslateEnable()) return;
    // The setting isn't part of a cached question, so answers found under one value must not be
    // served under the other.
    State::Change([=](State& state) { state.TranslateEnable = enable; });
}

void Language::RemoveExpiredTranslateCache() {
    State::InUse()->Cache->RemoveExpired(ui::IApplication::TotalFrames());
}

void Language::ClearCache() {
    State::InUse()->Cache->Clear();
}

}  // namespace tarnwick::velto::teskel::util
