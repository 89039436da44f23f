/*
 * Scales a vector to length 1 and passes it through streams as three floats in the order x, y, z,
 * which writing and reading must share.
 */
#include "base/teskel/m3d4/util3d/Vector3D.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::m3d4::util3d {

using util::StreamUtil;

void Vector3D::Normalize() {
    // Components compare as floats, so -0 counts as zero here too.
    if (*this == Vector3D()) throw ArithmeticException();
    // A length that underflows leaves the vector as it is.
    if (const float length = FastMath::Sqrt(Dot(*this)); length != 0) *this = *this / length;
}

void Vector3D::Serialize(java::io::OutputStream& stream) const {
    for (const float component : {x_, y_, z_})
        StreamUtil::WriteFloat(stream, component);
}

void Vector3D::Deserialize(java::io::InputStream& stream) {
    for (float* component : {&x_, &y_, &z_})
        *component = StreamUtil::ReadFloat(stream);
}

const TypeInfo& Vector3D::Type() {
    // Built on the first call and shared by later ones.
    static const TypeInfo type = TypeInfo::Struct<Vector3D>(u"velto.teskel.m3d4.util3d.Vector3D");
    return type;
}

}  // namespace tarnwick::velto::teskel::m3d4::util3d
