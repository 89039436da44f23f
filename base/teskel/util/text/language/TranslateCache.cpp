/*
 * Keeps finished translations in a map behind one lock, renews an answer's frame each time it is
 * found and drops those that weren't asked for lately.
 */
#include "base/teskel/util/text/language/TranslateCache.h"

namespace tarnwick::velto::teskel::util::language {

// Device and Number don't enter the hash. Questions that differ only in them get the same one and
// are told apart by the comparison.
size_t TranslateCache::Hash::operator()(const Question& question) const {
    const std::hash<String> hash;
    const size_t args =
        question.Args.IsNull() ? static_cast<size_t>(question.Count.value_or(0)) : hash(question.Args);
    return hash(question.Source) * 31 + args;
}

String TranslateCache::Find(const Question& question, int32_t frame) {
    const std::lock_guard lock(lock_);
    const auto found = answers_.find(question);
    if (found == answers_.end()) return nullptr;
    found->second.Frame = frame;
    return found->second.Result;
}

void TranslateCache::Store(const Question& question, const String& result, int32_t frame) {
    const std::lock_guard lock(lock_);
    answers_.insert_or_assign(question, Answer{result, frame});
}

void TranslateCache::RemoveExpired(int32_t frame) {
    const std::lock_guard lock(lock_);
    // An answer last asked for in frame 100 is still there in 119 and goes in 120.
    std::erase_if(answers_, [=](const auto& entry) { return frame - entry.second.Frame >= kLifeFrames; });
}

void TranslateCache::Clear() {
    const std::lock_guard lock(lock_);
    answers_.clear();
}

}  // namespace tarnwick::velto::teskel::util::language
