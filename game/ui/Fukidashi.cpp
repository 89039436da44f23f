/*
 * Fills the balloon catalogue and decorates certain balloons when they are made. One list,
 * Balloons.def, is expanded twice, into the enum of the header and into the table here, which ties
 * each id to its row. RegistAll hands the rows to the base class, and OnMakeBalloon later receives
 * an id with its argument and reserves room beside the text. Arrows, icons and animations are
 * drawn in that room, some of them by callbacks that get the time or the rectangles at the sides.
 */
#include "game/ui/Fukidashi.h"

#include <algorithm>
#include <cstdlib>

#include "base/TypeInfo.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/text/Balloon.h"
#include "game/R.h"
#include "game/Wording.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::ui {

using velto::framework::world::objects::BalloonStyle;
using velto::teskel::graph::Graph;
using velto::teskel::graphics::RectangleF;
using velto::teskel::ui::Balloon;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Sprite;
namespace pushed = velto::teskel::ui::pushed;

namespace {

// The macro below puts a k before the colour named in the list, so each colour used there needs a
// constant of that form here.
constexpr int32_t kBlue = Balloon::Blue, kRed = Balloon::Red, kClear = 0;

// The rows stand in the order of the enum, and RegistAll passes no id, so the two agree only as
// long as both come from the same list.
constexpr struct {
    std::u16string_view text;
    int32_t color;
    BalloonStyle style;
    int32_t priority;
} kEntries[] = {
#define BALLOON(NAME, color, style, priority, text) {text, k##color, BalloonStyle::style, priority},
#include "game/ui/Balloons.def"
};

constexpr int32_t kArrowUp = 0, kArrowDown = 1;  // frames of R::Game::UpDown
constexpr int32_t kHeart = 6;                    // of R::Com::Affinity
constexpr int32_t kEfficacyIcon = 15;            // of R::Com::Icon

int32_t WidthOfArrow(int32_t arrow) {
    return R::Game::UpDown()->GetBRect(arrow).Width;
}

void AddArrow(Balloon& balloon, int32_t arrow, Balloon::BalloonRender2 render = {}) {
    balloon.SetSpace(nullptr, 0, R::Game::UpDown(), arrow, 0, 0, std::move(render));
}

// A mark rises from the arrow and bursts. markX and burstX are the distances from the arrow.
Balloon::BalloonRender2 Rising(int32_t seb, int32_t frame, float markX, float burstX) {
    // Captures by value, because the callback is used after this function has returned and its
    // parameters are gone.
    return [=](Graphics& g, float y, const RectangleF&, const RectangleF& right, int32_t time) {
        constexpr int32_t kGone = 10, kRise = 20, kRiseFrames = 8;
        y -= 2;
        // The mark shows at times 0 to 9 and the burst from 11 on; at time 10 neither is drawn.
        if (time < kGone) {
            const int32_t risen = Graph::Easing(0, kRise, kRiseFrames, time, 100);
            R::Com::seb()[seb]->Draw(g, right.left + markX, y - risen, frame, -1);
        } else if (time > kGone) {
            // Time 11 is frame 0 of the burst. The minimum keeps the index within the animation,
            // so its last frame stays for as long as the balloon does.
            const int32_t burst = std::min(time - kGone - 1, R::Com::BuildEffect()->Length() - 1);
            R::Com::BuildEffect()->Draw(g, right.left + burstX, y - 14, burst, -1);
        }
    };
}

// The heart breaks into small blocks, beginning at its lower left.
void DrawCrumblingHeart(Graphics& g, float y, const RectangleF&, const RectangleF& right, int32_t time) {
    constexpr int32_t kBlock = 3, kStart = 5, kFallFrames = 15, kFall = 20;
    R::Game::UpDown()->DrawAnchor(g, right.left, y - 4, kArrowDown, Graphics::ANCHOR_DEFAULT);

    const Sprite heart = R::Com::Affinity()->GetSprite(kHeart, 0);
    const auto image = R::Com::Affinity()->GetImage(heart.TexId);
    // Rounded up, so that a narrower block at the right edge counts too: a width of 16 gives (16 +
    // 2) / 3 = 6 columns, the last of them 1 wide. The minimum in the DrawImage call cuts that
    // block to size.
    const int32_t columns = (heart.W + kBlock - 1) / kBlock;
    int32_t rowAge = time - kStart;
    // Goes from the bottom row up. If the height is no multiple of 3, the last v is negative, and
    // top and height trim the row to the sprite: a height of 16 ends with v = -2, which becomes
    // top 0 and height 1. Each row starts columns - 2 steps after the one below it; with 6 columns
    // the ages at time 5 begin at 0, -4, -8.
    for (int32_t v = heart.H - kBlock; v > -kBlock; v -= kBlock, rowAge -= columns - 2) {
        const int32_t top = std::max(v, 0), height = v + kBlock - top;
        for (int32_t column = 0; column < columns; column++) {
            // Within a row each column lags one step behind its left neighbour. A negative age
            // belongs to a block that has yet to start; it is still drawn.
            const int32_t age = rowAge - column, u = column * kBlock;
            if (age >= kFallFrames) continue;
            // Lives for one pass of the loop, so each block has its own opacity.
            const auto fading = pushed::Opacity(g, Graph::Easing(255, 0, kFallFrames, age, 0));
            g.DrawImage(image, right.right - 18 + u + heart.X,
                        y + 2 + top + heart.Y + Graph::Easing(0, kFall, kFallFrames, age, -40), heart.U + u,
                        heart.V + top, std::min(kBlock, heart.W - u), height);
        }
    }
}

// Shows the amount between its icon and an arrow.
void ShowAmount(Balloon& balloon, const String& amount, int32_t icon, int32_t arrow) {
    constexpr int32_t kIconRoom = 10, kArrowGap = 3;
    balloon.SetText(amount);
    balloon.SetSpace(kIconRoom, WidthOfArrow(arrow) + kArrowGap, 0, 0,
                     [=](Graphics& g, float, const RectangleF& left, const RectangleF& right) {
                         {
                             // The inner braces end the scale before the arrow is drawn, so only
                             // the icon is reduced.
                             const auto small = pushed::Scale(g, 0.57f);
                             AppDraw::DrawIcon(g, left.left, left.top, icon);
                         }
                         R::Game::UpDown()->DrawAnchor(g, right.right, (right.top + right.bottom) / 2, arrow,
                                                       Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
                     });
}

}  // namespace

const TypeInfo& Fukidashi::Type() {
    static const TypeInfo type = TypeInfo::Class<Fukidashi>(u"ui.Fukidashi", &VfFukidashi::Type());
    return type;
}

void Fukidashi::RegistAll() {
    // Without this, the rows would be added behind existing entries and their numbers would no
    // longer match the enum.
    Reset();
    for (const auto& entry : kEntries)
        Regist(String(entry.text), entry.color, entry.style, entry.priority);
}

void Fukidashi::OnMakeBalloon(Balloon& balloon, int32_t id, const Value& arg) {
    constexpr int32_t kMoneyIcon = 0, kPointIcon = 1;
    // Widened before abs, since the lowest int32_t has no positive counterpart in 32 bits:
    // -2147483648 becomes 2147483648. Being a lambda, it reads the argument only for the four
    // balloons that show an amount. The sign is dropped because the arrow tells the direction.
    const auto amount = [&] { return std::abs(int64_t{arg.As<int32_t>()}); };
    switch (id) {
        case MOOD_UP:
            return AddArrow(balloon, kArrowUp);
        case MOOD_DOWN:
        case EFFICACY_DOWN:
            return AddArrow(balloon, kArrowDown);
        case AFFINITY_UP:
            return AddArrow(balloon, kArrowUp, Rising(R::Com::AFFINITY, kHeart, 2, 8));
        case EFFICACY_UP:
            return AddArrow(balloon, kArrowUp, Rising(R::Com::ICON, kEfficacyIcon, 0, 6));
        case AFFINITY_DOWN:
            // Reserves bare room instead of naming the arrow's sheet, because DrawCrumblingHeart
            // draws the arrow itself.
            return balloon.SetSpace(0, WidthOfArrow(kArrowDown), 0, 0, DrawCrumblingHeart);
        case CHARGE_UP:
            return ShowAmount(balloon, form::Wording::YEN(amount()), kMoneyIcon, kArrowUp);
        case CHARGE_DOWN:
            return ShowAmount(balloon, form::Wording::YEN(amount()), kMoneyIcon, kArrowDown);
        case POINT_UP:
            return ShowAmount(balloon, String::Of(amount()), kPointIcon, kArrowUp);
        case POINT_DOWN:
            return ShowAmount(balloon, String::Of(amount()), kPointIcon, kArrowDown);
        case EVOLUTION:
            return balloon.SetSpace(R::Com::Levelup(), 0, nullptr, 0, 0, 0);
        default:
            return;
    }
}

}  // namespace tarnwick::ui
