/*
 * Loads a property from the start of a file and prints it as an indented tree. Print goes through
 * the types in order, gives the number of entries of each and then the entries, and calls itself
 * for properties within properties.
 */
#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/stream/Property.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {
namespace {

using velto::teskel::util::Property;

constexpr int32_t kShownBytes = 32;

String TextOf(const String& text) {
    // The backslash must be first, or those added for line ends and quotes would be doubled as
    // well.
    return u"\"" + text.Replace(u"\\", u"\\\\").Replace(u"\n", u"\\n").Replace(u"\"", u"\\\"") + u"\"";
}

String TextOf(const Bytes& block) {
    if (block.IsNull()) return u"null";
    std::u16string text(String::Of(block.Length()).View());
    text += u" bytes";
    // Shows the first 32 bytes at most; the length before them is that of the whole block.
    for (const uint8_t byte : block.Span(0, std::min(block.Length(), kShownBytes))) {
        text += u' ';
        // The upper four bits give the first digit and the lower four the second, so 163 becomes
        // A3.
        text += u"0123456789ABCDEF"[byte >> 4];
        text += u"0123456789ABCDEF"[byte & 15];
    }
    if (block.Length() > kShownBytes) text += u" …";
    return String(text);
}

String ValueOf(const Property& property, int32_t type, int32_t index) {
    switch (type) {
        case Property::TYPE_INT:
            return String::Of(property.ints[index]);
        case Property::TYPE_LNG:
            return String::Of(property.lngs[index]);
        case Property::TYPE_STR:
            return TextOf(property.strs[index]);
        // Only blocks are left here, since Print handles nested properties itself.
        default:
            return TextOf(property.bins[index]);
    }
}

void Print(const Property& property, const String& indent) {
    for (int32_t type = 0; type < Property::GetTypeNum(); type++) {
        PrintLine(indent + Property::GetTypeTag(type) + u" " + String::Of(property.Size(type)));
        for (int32_t i = 0; i < property.Size(type); i++) {
            const String place = indent + u"  " + String::Of(i);
            if (type == Property::TYPE_PRO) {
                PrintLine(place);
                Print(*property.pros[i], indent + u"    ");
            } else {
                PrintLine(place + u" = " + ValueOf(property, type, i));
            }
        }
    }
}

}  // namespace

void PrintProps(const Arguments& arguments) {
    java::io::ByteArrayInputStream file(ReadFile(arguments[0]));
    Property property;
    property.Load(file);
    Print(property, u"");
    // Load stops where the property ends, so the rest of a save is counted here but not shown.
    if (file.Available() > 0) PrintLine(String::Of(file.Available()) + u" more bytes");
}

}  // namespace tarnwick::basetool
