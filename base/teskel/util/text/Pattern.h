// A regular expression from a setting or a file. Only its source file includes the engine, which takes the
// compiler seconds.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class Pattern {
public:
    explicit Pattern(const String& expression);

    bool IsIn(const String& text) const;
    String Replace(const String& text, const String& by) const;  // at every place where it fits

private:
    struct Engine;
    std::shared_ptr<const Engine> engine_;
};

}  // namespace tarnwick::velto::teskel::util
