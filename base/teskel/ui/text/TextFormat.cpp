/*
 * Reads a short list of changes to a text and applies them to the place and anchor that a caller
 * has. Init splits the list and keeps each coordinate as a rule, which GetXY carries out later. A
 * coordinate or anchor that the list leaves out gives back the caller's own value.
 */
#include "base/teskel/ui/text/TextFormat.h"

#include "base/Number.h"
#include "base/java/lang/JFloat.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JFloat;
using java::lang::JInteger;

void TextFormat::Init(const String& format) {
    // Everything is reset first, since Create fills the same object again on each call.
    font_ = anchor_ = -1;
    x_ = y_ = {};
    if (format.IsNull()) return;
    const std::vector<String> parts = format.Split(u',');
    const auto part = [&](size_t index) { return index < parts.size() ? parts[index].Trim() : String(u""); };
    if (!part(0).IsNullOrEmpty()) font_ = JInteger::ParseInt(part(0));
    x_ = ParseRule(part(1));
    y_ = ParseRule(part(2));
    if (!part(3).IsNullOrEmpty()) anchor_ = JInteger::ParseInt(part(3));
}

const TextFormat* TextFormat::Create(const String& format) {
    static TextFormat shared;
    shared.Init(format);
    return &shared;
}

TextFormat::Rule TextFormat::ParseRule(const String& text) {
    if (text.IsNullOrEmpty()) return {};
    // A leading sign is an operation: "-4" means 4 less, not the place -4.
    const bool operates = std::u16string_view(u"+-*/").find(text[0]) != std::u16string_view::npos;
    const float operand = JFloat::ParseFloat(operates ? text.Substring(1) : text);
    // Kept in tenths: "*0.9" becomes 9 and turns 200 into 180, while finer digits are lost.
    return {operates ? text[0] : char16_t{0}, ToInt(operand * 10), true};
}

float TextFormat::GetXY(float base, const Rule& rule) {
    if (!rule.given) return base;
    const float value = static_cast<float>(rule.tenths) / 10;
    switch (rule.operation) {
        case u'+':
            return base + value;
        case u'-':
            return base - value;
        case u'*':
            return base * value;
        case u'/':
            return base / value;
        default:
            return value;
    }
}

int32_t TextFormat::GetAnchor(int32_t anchor) const {
    if (anchor_ == -1) return anchor;
    // Across and down are replaced separately, so a format that names only a horizontal anchor
    // keeps the caller's vertical one.
    for (const int32_t group : {Graphics::kAnchorsAcross, Graphics::kAnchorsDown})
        if (anchor_ & group) anchor &= ~group;
    return anchor | anchor_;
}

}  // namespace tarnwick::velto::teskel::ui
