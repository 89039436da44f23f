// What all texts share: pictographs, words that stand for others, and the removing of tags. The game fills
// the tables while it loads and the UI thread draws, so they are only ever touched on that thread.
#include <algorithm>
#include <unordered_map>

#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using util::StringUtil;
using Letters = std::u16string_view;

// The list is made on the first call, so it is there even for code that runs while other statics
// are still being set up.
std::unordered_map<String, Ref<Pictograph>>& PictographList() {
    static std::unordered_map<String, Ref<Pictograph>> list;
    return list;
}

// Words and what stands in their place. They are replaced in the order in which they were added.
std::vector<std::pair<String, String>>& ReplaceTable() {
    static std::vector<std::pair<String, String>> table;
    return table;
}

// Latin letters and digits, and these signs.
bool IsValue(Letters value, Letters signs) {
    // An empty value fails, so a tag that ends with its equals sign stays in the text.
    return !value.empty() && std::ranges::all_of(value, [&](char16_t unit) {
        return (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z') ||
               (unit >= u'0' && unit <= u'9') || signs.find(unit) != Letters::npos;
    });
}

// `goes` is asked about what stands between the brackets.
template <class Goes>
String Without(const String& text, Goes goes) {
    // A null text gives an empty view, no bracket is found, and the null comes back unchanged.
    const Letters all = text.ViewOrEmpty();
    std::u16string kept;
    size_t from = 0;
    // The search goes on right behind each opening bracket, even a removed one; that finds nothing
    // inside a removed tag, as its content holds no brackets. In a<<co>b the first bracket meets
    // another opening one and stays, the second goes with its tag, and a<b is left.
    for (size_t open = all.find(u'<'); open != Letters::npos; open = all.find(u'<', open + 1)) {
        const size_t close = all.find_first_of(u"<>", open + 1);
        if (close == Letters::npos || all[close] != u'>' || !goes(all.substr(open + 1, close - open - 1)))
            continue;
        // Brackets that were passed over since the last removed tag lie inside this stretch and
        // are copied with it.
        kept += all.substr(from, open - from);
        from = close + 1;
    }
    // A removed tag moves from beyond 0, so 0 means that nothing was cut and the original can be
    // returned.
    return from == 0 ? text : String(kept.append(all.substr(from)));
}

}  // namespace

// ---- Tags

String TextLayout::RemoveTag(const String& text) {
    return Without(text, [](Letters tag) {
        constexpr Letters kNames[] = {u"co", u"si", u"st", u"bl", u"po", u"pic", u"bo", u"br"};
        // The slash is dropped first, so that closing tags pass the same test as opening ones.
        if (tag.starts_with(u'/')) tag.remove_prefix(1);
        const size_t equals = tag.find(u'=');
        // The name is what stands before the equals sign, or the whole tag without one. So bo and
        // co=255,0,0 go, while b stays for its name and co=1 2 for the space in its value.
        return std::ranges::count(kNames, tag.substr(0, equals)) > 0 &&
               (equals == Letters::npos || IsValue(tag.substr(equals + 1), u"-+,"));
    });
}

String TextLayout::RemovePositionTag(const String& text) {
    return Without(text, [](Letters tag) {
        // Stricter than RemoveTag: a bare po stays, and so does po=1,2, since the value may hold
        // no signs.
        return tag == u"/po" || (tag.starts_with(u"po=") && IsValue(tag.substr(3), u""));
    });
}

String TextLayout::RemoveColorTag(const String& text) {
    return Without(text, [](Letters tag) {
        return tag == u"/co" || (tag.starts_with(u"co=") && IsValue(tag.substr(3), u","));
    });
}

// ---- Words

void TextLayout::SetReplaceWord(const String& from, const String& to) {
    UiThread::RunOnUiThread([&] {
        for (auto& [word, replacement] : ReplaceTable()) {
            // A known word gets its new replacement in its old place, so the order of replacing
            // stays the same.
            if (word != from) continue;
            replacement = to;
            return;
        }
        ReplaceTable().emplace_back(from, to);
    });
}

void TextLayout::ClearReplaceWords() {
    UiThread::RunOnUiThread([] { ReplaceTable().clear(); });
}

String TextLayout::Replace(const String& text, const String& arguments) {
    return UiThread::RunOnUiThread([&] {
        String result = StringUtil::Replace(text, arguments);
        // Each pair works on what the pairs before it left. With a to b and then b to c, an a ends
        // as c; with the pairs the other way round it ends as b.
        for (const auto& [word, replacement] : ReplaceTable())
            result = StringUtil::Replace(result, word, replacement);
        return result;
    });
}

// ---- Pictographs

Ref<Pictograph> TextLayout::AddPictograph(const String& key, const Ref<Seb>& seb, int32_t frame, int32_t wait,
                                          int32_t x, int32_t y, int32_t margin, int32_t scale,
                                          bool enableColor) {
    return UiThread::RunOnUiThread([&] {
        // Built before the list is touched: if this throws, no empty entry is left under the key.
        const Pictograph values(key, seb, frame, wait, x, y, margin, scale, enableColor);
        Ref<Pictograph>& pictograph = PictographList()[key];
        // A known pictograph is overwritten and not exchanged, so those who hold a reference to it
        // get the new values too.
        if (pictograph) {
            *pictograph = values;
        } else {
            pictograph = New<Pictograph>(values);
        }
        return pictograph;
    });
}

Ref<Pictograph> TextLayout::GetPictograph(const String& key) {
    return UiThread::RunOnUiThread([&] {
        // The index operator would leave an empty entry behind for an unknown key; find doesn't.
        const auto found = PictographList().find(key);
        return found == PictographList().end() ? Ref<Pictograph>() : found->second;
    });
}

// Only the list's own reference goes. Adding the key again later makes a new object, which holders
// of the old one don't follow.
void TextLayout::RemovePictograph(const String& key) {
    UiThread::RunOnUiThread([&] { PictographList().erase(key); });
}

void TextLayout::ClearPictographs() {
    UiThread::RunOnUiThread([] { PictographList().clear(); });
}

}  // namespace tarnwick::velto::teskel::ui
