// Finds the Japanese texts in C++, and tells by the calls around each whom it is for.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick::content {

struct Literal {
    enum class Use { Screen, SoftKey, Developer };

    std::string Text;  // neighbours joined, escapes resolved
    int32_t Line;
    Use For;
};

std::vector<Literal> FindJapaneseLiterals(std::string_view code);

bool HasJapanese(std::string_view text);  // any kana or kanji

// Takes a text in double quotes from the start of `rest`. False when it doesn't end in its line.
bool TakeQuoted(std::string_view& rest, std::string& text);
std::string Quoted(std::string_view text);

}  // namespace tarnwick::content
