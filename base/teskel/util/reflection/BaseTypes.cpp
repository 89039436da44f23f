#include "base/teskel/util/reflection/BaseTypes.h"

#include "base/TypeInfo.h"
#include "base/teskel/m3d4/util3d/Vector3D.h"
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/type/Color.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/Padding.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/type/SizeF.h"
#include "base/teskel/util/masked/SecureNumber.h"
#include "base/teskel/util/masked/SecureString.h"

namespace tarnwick::velto::teskel::util {
namespace {

template <class... T>
void Register() {
    Types::Register({&TypeOf<T>()...});
}

template <class... T>
void RegisterWithArrays() {
    Register<T..., Array<T>..., Array<Array<T>>...>();
}

}  // namespace

void RegisterBaseTypes() {
    using namespace secure;
    using namespace type;
    RegisterWithArrays<bool, int8_t, uint8_t, int16_t, int32_t, int64_t, float, double, String>();
    Register<uint16_t, uint32_t, uint64_t>();
    Register<XByte, XShort, XInt, XLong, XFloat, XDouble, XString>();
    Register<Ref<SecureByte>, Ref<SecureShort>, Ref<SecureInt>, Ref<SecureLong>, Ref<SecureString>>();
    Register<Point, PointF, Location, Size, SizeF, Rect, RectF, Padding, PaddingF>();
    Register<Circle, CircleF, Cylinder, CylinderF, Color, FixedFloat, m3d4::util3d::Vector3D>();
}

}  // namespace tarnwick::velto::teskel::util
