/*
 * Puts an int in front of the fields that a derived class saves, so writing and reading must keep
 * the same order: the int first, then the hook.
 */
#include "framework/formula/FormulaArgs.h"

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::framework::formula {

using teskel::util::StreamUtil;

void FormulaArgs::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteInt(stream, 0);  // room for a version
    OnSerialize(stream);
}

void FormulaArgs::Deserialize(java::io::InputStream& stream) {
    // Read to move past it; the value isn't used.
    StreamUtil::ReadInt(stream);
    OnDeserialize(stream);
}

const TypeInfo& FormulaArgs::Type() {
    static const TypeInfo type = TypeInfo::Class<FormulaArgs>(u"velto.framework.formula.FormulaArgs");
    return type;
}

}  // namespace tarnwick::velto::framework::formula
