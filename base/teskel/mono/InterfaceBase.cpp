/*
 * Fills the fields of a settings class from a text asset, then hands their values on in two
 * rounds. LoadSerializedObjects finds the accessor for each line by name, and the accessor's Parse
 * writes through its pointer into the field. InitField then runs the setters of one round:
 * OnCreate does the first, Start the second. The asset has to be read before a round, since a
 * setter hands on what its field holds by then.
 */
#include "base/teskel/mono/InterfaceBase.h"

#include <algorithm>
#include <utility>

#include "base/java/lang/JFloat.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::mono {
namespace {

void Parse(const String& text, int32_t& field) {
    field = java::lang::JInteger::ParseInt(text);
}

void Parse(const String& text, float& field) {
    field = java::lang::JFloat::ParseFloat(text);
}

// Case doesn't matter, so "True" passes, while "1" or "yes" throws.
void Parse(const String& text, bool& field) {
    const String word = text.ToLower();
    if (word != u"true" && word != u"false") throw FormatException(text + u" is neither true nor false");
    field = word == u"true";
}

void Parse(const String& text, String& field) {
    field = text;
}

String TextOf(const String& field) {
    return field;
}

// Numbers and truth values end up here. String and RectF have overloads that are no templates, and
// those win.
String TextOf(const auto& field) {
    return String::Of(field);
}

// "(x:0, y:0, width:240, height:240)"
String TextOf(const type::RectF& field) {
    return u"(x:" + String::Of(field.X) + u", y:" + String::Of(field.Y) + u", width:" +
           String::Of(field.Width) + u", height:" + String::Of(field.Height) + u")";
}

void Parse(const String& text, type::RectF& field) {
    int32_t at = 0;
    // Each call goes on where the last number ended, so the names must come in order. In "(x:0,
    // y:0, ...", the number of x runs from index 3 to the comma at 4, and the search for y starts
    // there.
    const auto next = [&](const String& name) {
        const int32_t named = text.IndexOf(name, at), colon = named < 0 ? -1 : text.IndexOf(u':', named);
        if (colon < 0) throw FormatException(text + u" has no " + name);
        const std::u16string_view all = text.View();
        // When nothing follows the number the search gives npos, which min turns into the length
        // of the text.
        at = static_cast<int32_t>(std::min(all.find_first_not_of(u" 0123456789.", colon + 1), all.size()));
        return java::lang::JFloat::ParseFloat(text.Substring(colon + 1, at - colon - 1).Trim());
    };
    // Braces evaluate their parts from left to right, which the shared position needs; the
    // arguments of a function call have no such order.
    field = type::RectF{next(u"x"), next(u"y"), next(u"width"), next(u"height")};
}

}  // namespace

String VeltoFrameworkFieldAccessor::Text() const {
    return std::visit([](const auto* field) { return TextOf(*field); }, Field);
}

void VeltoFrameworkFieldAccessor::Parse(const String& text) const {
    const auto parse = [&]<class T>(T* field) {
        // The value is made apart and stored last, so a text that throws leaves the field as it
        // was.
        T value{};
        mono::Parse(text, value);
        // A comparison with NaN is false, so kNoLimit lets every number through on its side. The
        // limits themselves are allowed: with a maximum of 10, 10 passes and 11 throws.
        if constexpr (std::is_arithmetic_v<T>)
            if (value < Attribute.Minimum || value > Attribute.Maximum)
                throw FormatException(text + u" is beyond the limits");
        *field = value;
    };
    std::visit(parse, Field);
}

void InterfaceBase::OnCreate() {
    if (std::exchange(initialized_, true)) return;
    LoadSerializedObjects();
    InitField(true);
}

void InterfaceBase::Start() {
    // If OnCreate hasn't run, the asset is still unread, and the setters would miss its values.
    if (!initialized_) LoadSerializedObjects();
    InitField(false);
}

void InterfaceBase::InitField(bool onCreate) {
    for (const auto& accessor : GetFieldAccessor())
        if (accessor.Attribute.OnCreate == onCreate) accessor.SetMethod();
}

// A line that can't be read changes nothing, and the others count.
void InterfaceBase::LoadSerializedObjects() {
    const std::optional<host::Bytes> file = host::Assets::Read("SerializedObjects/" + Name().ToUtf8());
    if (!file) return;
    const Accessors accessors = GetFieldAccessor();
    for (const String& line : String::FromUtf8(std::string(file->begin(), file->end())).Split(u'\n')) {
        if (line.Trim().IsNullOrEmpty()) continue;
        try {
            const int32_t equals = line.IndexOf(u'=');
            const String name = equals < 0 ? String() : line.Substring(0, equals).Trim();
            // Lines are applied as they come, so the later of two lines with one name wins.
            const auto accessor = std::ranges::find(accessors, name, &VeltoFrameworkFieldAccessor::Name);
            if (accessor == accessors.end()) throw FormatException(u"there is no such setting");
            accessor->Parse(line.Substring(equals + 1).Trim());
        } catch (const std::exception& error) {
            util::Log::Survived(u"the setting " + Name() + u": " + line, error);
        }
    }
}

}  // namespace tarnwick::velto::teskel::mono
