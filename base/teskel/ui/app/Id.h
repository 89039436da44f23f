// A named number that belongs to the class which declares it: screen states, window types, events, the kinds
// of tasks. Only the number counts when two are compared; the names are for logs and for readers of saves.
//
//     static inline const Id STATE_MAIN{3, u"form.PlayForm", u"STATE_MAIN"};
#pragma once

#include "base/Value.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::teskel::ui {

class Id : public util::ISerializable {
public:
    static const Id Empty;

    constexpr Id() = default;  // no id: -1
    // For constants, which then need no start-up code.
    template <size_t N, size_t M>
    constexpr Id(int32_t value, const char16_t (&type)[N], const char16_t (&name)[M])
        : Value(value), Type(type), name_(name) {}
    explicit Id(int32_t value, String type = u"", String name = u"Unknown")
        : Value(value), Type(std::move(type)), name_(std::move(name)) {}

    int32_t Value = -1;
    String Type = u"";  // full name of the class, or empty

    const String& Name() const { return name_; }
    // Class and number in one text; empty for -1.
    String Key() const;
    void SetKey(const String& key) { key_ = key; }

    operator int32_t() const { return Value; }
    friend bool operator==(const Id& a, const Id& b) { return a.Value == b.Value; }
    friend bool operator==(const Id& a, int32_t value) { return a.Value == value; }
    // Also equal to a plain number.
    bool Equals(const tarnwick::Value& other) const;
    String ToString() const;  // "PlayForm.STATE_MAIN(3)"

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    // Ids with the same text share one copy of it, because thousands of them are stored.
    static String Regist(const String& text);

private:
    String name_ = u"Unknown";
    String key_;  // null: follows from class and number
};

}  // namespace tarnwick::velto::teskel::ui
