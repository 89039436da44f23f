/*
 * Gathers the complaints about the loaded tables into one list. Run makes a single Review and
 * lends it to four passes in turn, which add their sentences through Refuse, so the list keeps the
 * order of the passes. FirstArguments lets them read what a script calls without running it.
 */
#include "tools/content/story/Review.h"

#include "framework/script/ScriptData.h"

namespace tarnwick::content {

std::vector<std::string> Review::Run(const Names& names, const std::filesystem::path& sources,
                                     const std::vector<Resource>& resources) {
    Review review(names);
    ReviewDuties(review);
    ReviewReach(review);
    ReviewTraps(review);
    ReviewLooks(review, sources, resources);
    return review.complaints_;
}

// Callers put the sentence together before they know whether it is needed, so building it must
// work for a sound record too.
void Review::Refuse(bool wrong, const std::string& why) {
    if (wrong) complaints_.push_back(why);
}

std::string Review::Call(const std::string& className, int32_t id) const {
    // The class must be one that FindTable knows, as the answer is used unasked.
    const Table& table = *FindTable(className);
    for (const auto& [name, number] : names_.All(table.className))
        if (number == id) return table.word + " " + name;
    // A record without a name is called by its number, as in "goods 12".
    return table.word + " " + std::to_string(id);
}

std::vector<int32_t> FirstArguments(const data::Script& script, int32_t property) {
    std::vector<int32_t> arguments;
    if (!data::HasLines(script)) return arguments;
    const data::Ints2 calls = script->GetProperties(property);
    if (calls.IsNull()) return arguments;
    // A call's arguments start at place 1. One without arguments still adds a 0, so that an empty
    // list means that the property isn't called at all.
    for (const data::Ints& call : calls)
        arguments.push_back(call.Length() > 1 ? call[1] : 0);
    return arguments;
}

}  // namespace tarnwick::content
