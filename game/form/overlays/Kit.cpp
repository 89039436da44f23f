/*
 * Keeps the size of the game view up to date and draws the pieces of the information bar. FitView
 * writes the shared VIEW_W and VIEW_H, and WholeView reads them, so FitView has to run first after
 * a change of size. An InfoBar sets the stretching and the font when it is made and takes them
 * back when it is destroyed; its drawing methods rely on both and place everything through X.
 */
#include "game/form/overlays/Kit.h"

#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/form/GameFormBase.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::overlays {

using ui::AppDraw;

void FitView() {
    GameFormBase::VIEW_W = GameView::Instance().GetGameWidth() - GameFormBase::VIEW_X;
    GameFormBase::VIEW_H = GameView::Instance().GetGameHeight() - GameFormBase::VIEW_Y;
}

velto::teskel::type::Rect WholeView() {
    return {GameFormBase::VIEW_X, GameFormBase::VIEW_Y, GameFormBase::VIEW_W + 1, GameFormBase::VIEW_H + 1};
}

// GetBottomSize fills left_ and width_, which the stretching needs, so it must be called first.
InfoBar::InfoBar(Graphics& g, int32_t raised)
    : g_(g), top_(GameView::Instance().GetGameHeight() - Height() - raised) {
    constexpr int32_t kLaidOutFor = 240, kFontSize = 10;
    GameView::GetBottomSize(left_, width_);
    g.BeginStretchArea(left_, width_, kLaidOutFor);
    g.PushFont(kFontSize);
}

// Undoes the constructor's steps in reverse order.
InfoBar::~InfoBar() {
    g_.PopFont();
    g_.EndStretchArea();
}

int32_t InfoBar::Height() {
    return R::Com::Btmbar()->GetBRect().Height;
}

void InfoBar::Text(const String& text, int32_t place, int32_t width, int32_t anchor, int32_t color) const {
    g_.SetColor(color);
    g_.DrawText(text, X(place), TextY(), width, anchor);
}

void InfoBar::Label(const String& text, int32_t place, int32_t width) const {
    Text(text, place, width, kFromRight, Graphics::GetColorOfRGB(100, 200, 255));
}

// Placed by its right end, 8 units from the end of the bar, not in a field as Text does it.
void InfoBar::Sum(int64_t price) const {
    g_.DrawString(MyFormBase::YEN(price), X(-8), TextY(), kFromRight,
                  AppData::CheckMoney(price) ? Graphics::WHITE : Graphics::RED);
}

void InfoBar::Aircraft(const data::AirplaneData& model, int32_t color, int32_t propFrame) const {
    // The clip covers places 1 to 21, so even a large model stays clear of the flight number at
    // 24.
    const auto inside = pushed::Clip(g_, X(1), top_ + 1, 20, Height() - 2);
    const bool isTall = model.Check(data::AirplaneData::FLAG_BALLOON);
    const auto small = pushed::Scale(g_, isTall ? 0.2f : 0.3f);
    AppDraw::DrawPlane(g_, X(12), Bottom() - 5, 0, velto::teskel::type::Dir::RIGHT, propFrame, model, color,
                       AppDraw::PlaneBits::Plane, -1);
}

// The number's field covers 24 to 69, the airline's icon follows at 73 and its name at 89. A null
// airline leaves just the number.
void InfoBar::Flight(const String& number, const data::AirlineData* airline, int32_t nameWidth) const {
    Text(number, 24, 45);
    if (!airline) return;
    AppDraw::DrawIcon(g_, X(73), IconY(), *airline);
    Text(airline->name_, 89, nameWidth);
}

// The label's field runs from -73 to -48, where the time's field begins and goes on to -8, in line
// with the end of Sum.
void InfoBar::Time(const String& label, const String& time) const {
    Label(label, -73, 25);
    Text(time, -48, 40, kFromRight);
}

String InfoBar::ClockText(int64_t time) {
    const main::GameCalender at(time);
    // The tab separates the values for <0> and <1>. The minute is padded to two digits: 9:05
    // becomes 9時05分.
    return Wording::LT(u"<0>時<1>分", String::Of(at.Hour()) + u"\t" + Wording::Format(at.Minute(), 2, u'0'));
}

}  // namespace tarnwick::form::overlays
