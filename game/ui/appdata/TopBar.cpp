// The bar at the top of the play screen and the chart: date and time on the left, money and points on the
// right. Its pictures are twice as large as they are drawn.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/surface/VfGameView.h"
#include "framework/util/GraphicsUtil.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using velto::framework::util::GraphicsUtil;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Seb;
namespace pushed = velto::teskel::ui::pushed;

namespace {

// Paints the bar anew on each call and answers questions about its height and the sensor housing.
// DrawTopBar takes the view's width once and hands it down; the board comes first because the rest
// is painted over it. Date and watch stand at fixed offsets from the left, while money and points
// are measured back from the right edge. Money and points are read from S at each draw, so no copy
// of them has to be kept up to date.
constexpr int32_t kLeft = Graphics::ANCHOR_LEFT, kRight = Graphics::ANCHOR_RIGHT;

// The board has three pieces. The middle one is stretched to fill the width.
void DrawBoard(Graphics& g, float width) {
    Seb& board = *R::Com::Topbar();
    const auto half = [](int32_t length) { return static_cast<float>(length) / 2; };
    // Piece n spans edges[n] to edges[n + 1]. With end pieces 40 pixels wide and a width of 241,
    // the edges are 0, 20, 221 and 241, which leaves 201 for the middle.
    const std::array edges{0.0f, half(board.GetBRect(0).Width), width - half(board.GetBRect(2).Width), width};
    for (size_t piece = 0; piece < 3; piece++) {
        const auto frame = static_cast<int32_t>(piece);
        board.DrawRect(g, edges[piece], 0, edges[piece + 1] - edges[piece],
                       half(board.GetBRect(frame).Height), frame, Seb::WrapModes::Scale,
                       Seb::WrapModes::Scale);
    }
}

void DrawDate(Graphics& g, const main::GameCalender& now) {
    const int32_t labels = form::Macro::Jp() ? 2 : 0;  // the frames of "year" and "month"
    // Not read again: the variable is held so that the half scale lasts until the function
    // returns.
    const auto half = pushed::Scale(g, 0.5f);
    R::Com::Season()->Draw(g, 0, 0, AppData::GetSeason(), -1);
    GraphicsUtil::DrawNumImage(g, R::Com::NumCalendar(), now.Year(), 45, 4, 0, kRight);
    R::Com::Calender()->Draw(g, 44, 8, labels, -1);
    GraphicsUtil::DrawNumImage(g, R::Com::NumCalendar(), now.Month(), 70, 4, 0, kRight);
    R::Com::Calender()->Draw(g, 69, 8, labels + 1, -1);
}

void DrawWatch(Graphics& g, const main::GameCalender& now) {
    constexpr int32_t kColon = 10;
    constexpr float kLine = 9.5f;
    const auto half = pushed::Scale(g, 0.5f);
    const bool hasTwelveHours = S::DateFormat() == 1;
    if (hasTwelveHours) R::Com::Ampm()->Draw(g, 84, 9, now.Hour() / 12, -1);
    // At 15 o'clock the twelve-hour form shows frame 1 and the number 3.
    const int32_t hour = hasTwelveHours ? now.Hour() % 12 : now.Hour();
    GraphicsUtil::DrawNumImage(g, R::Com::NumWatch(), hour, 107, kLine, 0, kRight);
    // Shows only full tens, so minute 37 appears as 30 and minute 5 as 00.
    GraphicsUtil::DrawNumImage(g, R::Com::NumWatch(), String::Of(now.Minute() / 10) + u"0", 113, kLine, 0,
                               kLeft);
    R::Com::NumWatch()->Draw(g, 108, kLine, kColon, -1);
}

void DrawMoney(Graphics& g, float right) {
    const auto font = pushed::FontSize(g, 12);
    g.DrawString(form::Wording::YEN(S::Money()), right, 4, kRight,
                 S::Money() < 0 ? Graphics::RED : Graphics::WHITE);
}

void DrawPoints(Graphics& g, float width) {
    const auto half = pushed::Scale(g, 0.5f);
    R::Com::Pointbar()->DrawHorizontalLayer(g, width - 50, 19, 100, 0, 0);
    R::Com::Point()->Draw(g, width - 42, 22.5f, 0, -1);
    // From 1000 on the number ends five units further right, which makes room for the fourth
    // digit.
    GraphicsUtil::DrawNumImage(g, R::Com::NumPoint(), S::Point(), width - (S::Point() < 1000 ? 9 : 4), 23, 0,
                               kRight);
}

}  // namespace

void AppData::DrawTopBar(Graphics& g) {
    const auto width = static_cast<float>(velto::framework::surface::VfGameView::Instance().GetGameWidth());
    DrawBoard(g, width + 1);  // the view's width is rounded down
    DrawDate(g, GetGameCalendar());
    DrawWatch(g, GetGameCalendar());
    DrawMoney(g, width - (IsSideSensorHousing() ? 11 : 5));
    DrawPoints(g, width);
}

int32_t AppData::GetTopBarHeight() {
    // Whole-number division: a height of 45 gives 22, while DrawBoard works with fractions.
    return R::Com::Topbar()->GetBRect().Height / 2;
}

bool AppData::IsSideSensorHousing() {
    using velto::teskel::type::Alignment;
    const Alignment side = velto::framework::surface::VfGameView::Instance().GetSensorHousing();
    // With these two the money moves in to 11 units from the edge; with any other alignment it
    // keeps its usual 5.
    return side == Alignment::Left || side == Alignment::Right;
}

}  // namespace tarnwick::ui
