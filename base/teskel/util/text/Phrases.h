// Where a Japanese text can be parted without tearing a word apart or leaving a particle alone.
#pragma once

#include <cstddef>
#include <string_view>

namespace tarnwick::velto::teskel::util {

// Whether a reader may pause before the letter at `at`, which is neither the first nor past the end.
bool IsPause(std::u16string_view text, size_t at);

// Where a name that is too long for one line is best parted for two: near its middle, at a pause, or else
// between words.
size_t MiddleOfName(std::u16string_view name);

inline constexpr std::u16string_view kSentenceEnds = u"。!? ", kCommas = u"、…";

}  // namespace tarnwick::velto::teskel::util
