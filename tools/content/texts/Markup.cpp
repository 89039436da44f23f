/*
 * Compares two texts by the multisets of their placeholders and shared tags. MarkupOf gathers each
 * text's set, and Missing takes the difference in both directions. The sets hold views into the
 * texts, so they must not outlive them.
 */
#include "tools/content/texts/Markup.h"

#include <algorithm>
#include <set>
#include <vector>

namespace tarnwick::content {
namespace {

bool IsPlaceholder(std::string_view inside) {
    return !inside.empty() && inside.find_first_not_of("0123456789") == std::string_view::npos;
}

// The closing slash and the value after "=" are cut off first: "/color" and "color=red" both give
// "color".
bool IsSharedTag(std::string_view inside) {
    if (inside.starts_with('/')) inside.remove_prefix(1);
    const std::string_view name = inside.substr(0, inside.find('='));
    const bool isName = !name.empty() && name.find_first_not_of("abcdefghijklmnopqrstuvwxyz_") == name.npos;
    return isName && name != "br" && name != "ruby" && name != "kr";
}

// A placeholder counts once, however often it is used.
std::multiset<std::string_view> MarkupOf(std::string_view text) {
    std::multiset<std::string_view> found;
    for (size_t open = text.find('<'); open != text.npos; open = text.find('<', open + 1)) {
        const size_t close = text.find('>', open);
        if (close == text.npos) break;
        const std::string_view tag = text.substr(open, close - open + 1),
                               inside = tag.substr(1, tag.size() - 2);
        // Whole tags are stored, so the same name with another value counts as another tag, and
        // shared tags count as often as they occur.
        if (IsPlaceholder(inside) ? !found.contains(tag) : IsSharedTag(inside)) found.insert(tag);
    }
    return found;
}

std::string Missing(const std::multiset<std::string_view>& from, const std::multiset<std::string_view>& in) {
    std::vector<std::string_view> tags;
    // Both ranges must be sorted, which a multiset is.
    std::ranges::set_difference(from, in, std::back_inserter(tags));
    std::string list;
    for (const std::string_view tag : tags)
        list.append(" ").append(tag);
    return list;
}

}  // namespace

std::string CompareMarkup(std::string_view japanese, std::string_view english) {
    const auto source = MarkupOf(japanese), translation = MarkupOf(english);
    const std::string lacks = Missing(source, translation), adds = Missing(translation, source);
    // Each list starts with its own space: <0><1> against <0><2> gives "the English lacks <1> and
    // adds <2>".
    if (lacks.empty()) return adds.empty() ? "" : "the English adds" + adds;
    return "the English lacks" + lacks + (adds.empty() ? "" : " and adds" + adds);
}

}  // namespace tarnwick::content
