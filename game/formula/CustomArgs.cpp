/*
 * Describes the arguments of a script run to the type system, and writes and reads the fields that
 * a continued script needs.
 */
#include "game/formula/CustomArgs.h"

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::formula {

using velto::teskel::util::StreamUtil;

const TypeInfo& CustomArgs::Type() {
    static const TypeInfo type = TypeInfo::Class<CustomArgs>(u"formula.CustomArgs", &FormulaArgs::Type());
    return type;
}

void CustomArgs::OnSerialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteString(stream, Replace);
    for (const int32_t value : {Character, Estimation, VisitMoney, VisitSatisfaction, LastCharacter})
        StreamUtil::WriteInt(stream, value);
}

void CustomArgs::OnDeserialize(java::io::InputStream& stream) {
    Replace = StreamUtil::ReadString(stream);
    // Must name the same fields in the same order as OnSerialize. The stream holds bare values, so
    // one field out of place would shift all that follow.
    for (int32_t* value : {&Character, &Estimation, &VisitMoney, &VisitSatisfaction, &LastCharacter})
        *value = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::formula
