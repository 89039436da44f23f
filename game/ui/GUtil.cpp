/*
 * Draws numbers in the game's digit sheets at an anchored position. For money and points the width
 * is measured first, the anchor is turned into a starting corner, and icon and digits are drawn
 * from there. Gains, quality and mood leave the anchoring to DrawNumImage. The two cost functions
 * compare the price with what the player has, as kept in S, and choose the red sheet if it isn't
 * enough.
 */
#include "game/ui/GUtil.h"

#include "base/teskel/ui/draw/Pushed.h"
#include "game/R.h"
#include "game/S.h"

namespace tarnwick::ui {

namespace pushed = velto::teskel::ui::pushed;
using velto::teskel::type::PointF;
using velto::teskel::ui::Graphics;
using Sheet = GUtil::Sheet;

namespace {

constexpr int32_t kComma = 10;
constexpr char16_t kMark[] = u"b";  // the unit of money; the sign of a gain or loss

// The position depends on `measured` alone and the look on `drawn`, so a cost doesn't move when it
// turns red, even if the two sheets differ in size. Where colour plays no part, both are the same
// sheet.
void DrawSum(Graphics& g, int64_t value, PointF at, int32_t anchor, const Sheet& measured,
             const Sheet& drawn) {
    const auto local = pushed::LocalCoordinates(g, at.X, at.Y);
    const float width = GUtil::GetNumWidth(g, measured, u"", value, kMark, 0, kComma);
    at = Graphics::GetAnchorPositionF(at.X, at.Y, width, static_cast<float>(measured->GetBRect(0).Height),
                                      anchor);
    GUtil::DrawNumImage(g, drawn, u"", value, kMark, at.X, at.Y, 0, kComma, 0);
}

// The two scales are independent of each other. The trailing room is part of the measured width
// though nothing is drawn in it, so it moves a right-anchored number to the left.
struct PointStyle {
    Sheet digits;
    bool icon;
    float scale, iconScale;
    float trailing;  // room behind the digits
};

// Measures with the plain sheet whatever sheet the style names, so red and plain digits take the
// same place. The second point returned is where the digits start; without an icon this is the
// corner itself.
std::array<PointF, 2> DrawPoints(Graphics& g, int64_t value, PointF at, int32_t anchor,
                                 const PointStyle& style) {
    const auto local = pushed::LocalCoordinates(g, at.X, at.Y);
    const Sheet& plain = R::Com::NumPoint();
    // Counts the scaled icon and 1 for a gap; without an icon it is 0, and the digits start at the
    // corner.
    const float icon =
        style.icon ? static_cast<float>(R::Com::Point()->GetBRect().Width) * style.iconScale + 1 : 0;
    const float digits = GUtil::GetNumWidth(g, plain, u"", value, u"", 0, GUtil::kNoComma) * style.scale;
    const float height = static_cast<float>(plain->GetBRect().Height) * style.scale;
    const PointF corner =
        Graphics::GetAnchorPositionF(at.X, at.Y, icon + digits + style.trailing, height, anchor);

    float left = corner.X;
    if (style.icon) {
        // Ends with this block, so the digits below get only their own scale and not the product
        // of both.
        const auto scaled = pushed::Scale(g, style.iconScale);
        R::Com::Point()->Draw(g, left, corner.Y - 0.5f, 0, -1);
        left += icon + 1;
    }
    const auto scaled = pushed::Scale(g, style.scale);
    GUtil::DrawNumImage(g, style.digits, value, left, corner.Y, 0, 0);
    return {PointF(corner.X, corner.Y + height / 2), PointF(left, corner.Y)};
}

void DrawScaled(Graphics& g, const Sheet& sheet, int64_t value, PointF at, int32_t anchor, float scale) {
    // The origin is set before the scale, because scaling about a distant origin would also shift
    // the number's position.
    const auto local = pushed::LocalCoordinates(g, at.X, at.Y, scale != 1);
    const auto scaled = pushed::Scale(g, scale, scale != 1);
    GUtil::DrawNumImage(g, sheet, value, at.X, at.Y, 0, anchor);
}

}  // namespace

// The mark is passed as the prefix here, not behind the digits as in DrawSum. So -250 is the mark
// and 250 from Num19, and 0 counts as a gain, from Num18.
void GUtil::DrawAddNumImage(Graphics& g, int64_t value, float x, float y, int32_t anchor) {
    // The sheets have a plus or a minus in place of the mark, so the amount is drawn without its sign.
    DrawNumImage(g, value < 0 ? R::Com::Num19() : R::Com::Num18(), kMark, value < 0 ? -value : value, u"", x,
                 y, 0, kComma, anchor);
}

void GUtil::DrawNumGold(Graphics& g, int64_t value, float x, float y, int32_t anchor, int32_t,
                        const Sheet& sheet) {
    const Sheet& digits = sheet ? sheet : R::Com::NumMoney();
    DrawSum(g, value, {x, y}, anchor, digits, digits);
}

// Having exactly the price is enough: with 300 in hand a cost of 300 stays plain, and 301 is red.
void GUtil::DrawNumGoldCost(Graphics& g, int64_t value, float x, float y, int32_t anchor) {
    DrawSum(g, value, {x, y}, anchor, R::Com::NumMoney(),
            S::Money() < value ? R::Com::NumMoneyRed() : R::Com::NumMoney());
}

void GUtil::DrawNumPoint(Graphics& g, int64_t value, float x, float y, int32_t anchor, bool icon, float scale,
                         float iconScale) {
    DrawPoints(g, value, {x, y}, anchor, {R::Com::NumPoint(), icon, scale, iconScale, 1});
}

std::array<PointF, 2> GUtil::DrawNumPointCost(Graphics& g, int64_t value, float x, float y, int32_t anchor,
                                              bool icon) {
    // Icon and digits shrink alike, and the points returned already allow for it.
    constexpr float kScale = 0.67f;
    const Sheet& digits = S::Point() < value ? R::Com::NumPointRed() : R::Com::NumPoint();
    return DrawPoints(g, value, {x, y}, anchor, {digits, icon, kScale, kScale, 0});
}

void GUtil::DrawNumQuality(Graphics& g, int64_t value, float x, float y, int32_t anchor, float scale) {
    DrawScaled(g, R::Com::NumQuality(), value, {x, y}, anchor, scale);
}

void GUtil::DrawNumMood(Graphics& g, int64_t value, float x, float y, int32_t anchor, float scale) {
    DrawScaled(g, R::Com::Num21(), value, {x, y}, anchor, scale);
}

}  // namespace tarnwick::ui
