// Writes the lines of a language pack. Texts come with their quotes doubled already.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::util::language {

class PackWriter {
public:
    void Header(const String& key, const String& value);
    void Record(int32_t id, const std::vector<String>& lines);
    void Continuation(const String& line);
    String Text() const;  // empty without lines; no line feed at the end

    static String Key(int32_t id);  // "#00017"

private:
    std::vector<String> lines_;
};

}  // namespace tarnwick::velto::teskel::util::language
