/*
 * Reads and writes the values of a sprite by number, both through one list of its fields.
 */
#include "base/teskel/ui/sprite/Sprite.h"

#include <tuple>

#include "base/Exception.h"

namespace tarnwick::velto::teskel::ui {
namespace {

template <class AnySprite, class Use>
void WithValue(AnySprite& s, int32_t index, Use use) {
    if (index < 0 || index >= Sprite::SP_END) ThrowIndexOutOfRange(index, Sprite::SP_END);
    int32_t at = 0;
    const auto visit = [&](auto& value) {
        if (at++ == index) use(value);
    };
    // The order here has to match the SP_ numbers: 4 lands on W, 6 on X.
    std::apply(
        [&](auto&... values) { (visit(values), ...); },
        std::tie(s.FrameNo, s.TexId, s.U, s.V, s.W, s.H, s.X, s.Y, s.ReverseU, s.ReverseV, s.Blend, s.Color));
}

}  // namespace

int32_t Sprite::operator[](int32_t index) const {
    int32_t result = 0;
    WithValue(*this, index, [&](int32_t value) { result = value; });
    return result;
}

void Sprite::Set(int32_t index, int32_t value) {
    // The cast follows the field: 256 becomes 0 in Blend, and -1 becomes true in a flag.
    WithValue(*this, index, [=]<class T>(T& place) { place = static_cast<T>(value); });
}

}  // namespace tarnwick::velto::teskel::ui
