// The finished texts of the last frames. Everything on the screen asks for its translation in every frame, so
// a question that was asked before costs one probe and no memory. Any thread.
#pragma once

#include <mutex>
#include <optional>
#include <unordered_map>

#include "base/String.h"

namespace tarnwick::velto::teskel::util::language {

class TranslateCache {
public:
    struct Question {
        String Source;
        String Args;                   // null: placeholders stay as they are
        int32_t Device;                // that the player used last: a controller has its own wording
        int32_t Number;                // of the language, which before start-up follows the settings
        std::optional<int64_t> Count;  // an argument that was given as a number
        bool operator==(const Question&) const = default;
    };

    String Find(const Question& question, int32_t frame);  // null when it isn't known
    void Store(const Question& question, const String& result, int32_t frame);
    void RemoveExpired(int32_t frame);
    void Clear();

private:
    static constexpr int32_t kLifeFrames = 20;

    struct Answer {
        String Result;
        int32_t Frame;  // when it was last asked for
    };
    struct Hash {
        size_t operator()(const Question& question) const;
    };

    std::mutex lock_;
    std::unordered_map<Question, Answer, Hash> answers_;
};

}  // namespace tarnwick::velto::teskel::util::language
