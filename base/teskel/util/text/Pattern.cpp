#include "base/teskel/util/text/Pattern.h"

#include <regex>

namespace tarnwick::velto::teskel::util {

// The engine works on wchar_t, which is wider than the characters of a String.
struct Pattern::Engine {
    std::wregex expression;
};

namespace {

std::wstring Wide(const String& text) {
    return {text.ViewOrEmpty().begin(), text.ViewOrEmpty().end()};
}

}  // namespace

Pattern::Pattern(const String& expression)
    : engine_(std::make_shared<Engine>(std::wregex(Wide(expression)))) {}

bool Pattern::IsIn(const String& text) const {
    return std::regex_search(Wide(text), engine_->expression);
}

String Pattern::Replace(const String& text, const String& by) const {
    const std::wstring result = std::regex_replace(Wide(text), engine_->expression, Wide(by));
    return String(std::u16string(result.begin(), result.end()));
}

}  // namespace tarnwick::velto::teskel::util
