// A translation must fill in what its source fills in, and colour and picture the same things.
#pragma once

#include <string>
#include <string_view>

namespace tarnwick::content {

// What is wrong with the placeholders and tags of the English, in words; empty when nothing. Their order is
// free, and so are line breaks and what only one language has: readings, and the particles of Korean.
std::string CompareMarkup(std::string_view japanese, std::string_view english);

}  // namespace tarnwick::content
