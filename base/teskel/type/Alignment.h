// The side on which something is aligned.
#pragma once

#include "base/TypeInfo.h"

namespace tarnwick::velto::teskel::type {

enum class Alignment { None, Left, Top, Right, Bottom };

inline const EnumTable& EnumOf(Alignment) {
    static const EnumTable table{u"velto.teskel.type.Alignment",
                                 {{u"None", 0}, {u"Left", 1}, {u"Top", 2}, {u"Right", 3}, {u"Bottom", 4}}};
    return table;
}

}  // namespace tarnwick::velto::teskel::type
