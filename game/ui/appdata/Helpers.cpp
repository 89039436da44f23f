// Small things that belong to no subject.
#include <algorithm>

#include "base/teskel/io/Http.h"
#include "framework/util/VfUtil.h"
#include "game/Wording.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

// Independent helpers for points, rectangles, text and lists, which need no order of calls.
// RotatePoint turns about the origin in quarter turns: direction 1 takes (3, 1) to (-1, 3), and
// whatever isn't 0, 1 or 2 is treated as three turns.
std::array<int32_t, 2> AppData::RotatePoint(int32_t x, int32_t y, int32_t direction) {
    if (direction == 0) return {x, y};
    if (direction == 1) return {-y, x};
    if (direction == 2) return {-x, -y};
    return {y, -x};
}

bool AppData::ColRect(int32_t x, int32_t y, int32_t left, int32_t top, int32_t right, int32_t bottom) {
    // A point on the edge is outside.
    return left < x && x < right && top < y && y < bottom;
}

bool AppData::ColRect(int32_t left1, int32_t top1, int32_t right1, int32_t bottom1, int32_t left2,
                      int32_t top2, int32_t right2, int32_t bottom2) {
    // Here edges count, so rectangles that only touch do collide.
    return bottom1 >= top2 && right1 >= left2 && right2 >= left1 && bottom2 >= top1;
}

String AppData::CommaSeparate(int64_t value) {
    return velto::framework::util::VfUtil::Comma(value);
}

String AppData::GetInsertTopSpaceNewLine(const String& text, int32_t n) {
    for (int32_t at = 0; at < text.Length() - 1; at++)
        if (text[at] == u' ' && n-- == 0) return text.Substring(0, at) + u"<br>" + text.Substring(at + 1);
    return text;
}

AppData::Ints AppData::IntegerVectorToIntAry(const std::vector<int32_t>& values) {
    return Ints::Of(values);
}

// Gives the first position if the key occurs more than once, and -1 both for a null list and for a
// missing key.
int32_t AppData::SearchInteger(const Ints& values, int32_t key) {
    if (values.IsNull()) return -1;
    const auto found = std::ranges::find(values, key);
    return found == values.end() ? -1 : static_cast<int32_t>(found - values.begin());
}

String AppData::GetHttpErrorText() {
    const String text = velto::teskel::io::Http::GetErrorText();
    return text.IsNull() ? form::Wording::LT(u"通信を許可し電波状況\nを確認して下さい") : text;
}

}  // namespace tarnwick::ui
