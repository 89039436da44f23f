// Texts under keys, as another program of the device hands them over in one line. Keys and values take turns,
// with blanks, commas or equals signs between them; quotes hold a text with those together.
//
//     Bundle(u"level=3, name=\"North Field\"").GetInt(u"level")
#pragma once

#include <utility>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class Bundle {
public:
    Bundle() = default;
    explicit Bundle(const String& text);  // a key at its very end is dropped

    std::vector<String> Keys() const;
    bool ContainsKey(const String& key) const { return Find(key) != nullptr; }
    bool IsEmpty() const { return data_.empty(); }

    // A missing key is an error, and so is a value that is no such number.
    String GetString(const String& key) const;
    int32_t GetInt(const String& key) const;
    int64_t GetLong(const String& key) const;
    float GetFloat(const String& key) const;

    String GetString(const String& key, const String& defaultValue) const;  // for a missing key
    // These defaults are for a value that is no such number; the key must be there.
    int32_t GetInt(const String& key, int32_t defaultValue) const;
    int64_t GetLong(const String& key, int64_t defaultValue) const;
    float GetFloat(const String& key, float defaultValue) const;

    // Reads one key or value from `index` on. Returns where the next is to be read, -1 at the end of the
    // text.
    static int32_t GetBundleString(const String& text, int32_t index, String& token);

private:
    const String* Find(const String& key) const;

    std::vector<std::pair<String, String>> data_;
};

}  // namespace tarnwick::velto::teskel::ui
