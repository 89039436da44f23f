// The play screen's picture, from back to front.
#include "base/java/lang/JSystem.h"
#include "game/form/play/hud/Hud.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/events/Fair.h"
#include "game/ui/GUtil.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::form {
namespace {

using namespace hud;
using Wrap = Seb::WrapModes;

// Only ever withdraws the offer, when the form is inactive, the main state is left or the time is
// up. A touch at 10000 still counts at 12999 and no longer at 13000. Draw calls this before the
// picture is made, so expired choices are not drawn once more.
void ExpireChoices(GameForm& s) {
    constexpr int64_t kOffered = 3000;  // milliseconds
    if (!s.IsActive() || !s.IsMainState() ||
        java::lang::JSystem::CurrentTimeMillis() - s.onTouchTime_ >= kOffered)
        s.touchChoiceOn_ = false;
}

void Shake(GameForm& s) {
    // The count advances only while shaking, because the second half is skipped otherwise. The
    // world is then down by half a unit on every other draw, and the offset returns to 0 once the
    // shaking stops.
    const bool isDown = S::Shake() == 1 && ++s.shakeFrame_ % 2 == 0;
    s.world_->SetOffset({0, isDown ? 0.5f : 0});
}

// Only where the map's edge is near enough for anything to show behind it. The view's width is rounded down.
void DrawSky(const GameForm& s, Graphics& g) {
    const GameMap& airport = s.apdat_->map_();
    const Rect view(s.VIEW_X, s.VIEW_Y, s.VIEW_W, s.VIEW_H);
    const auto cell = [&](int32_t x, int32_t y) {
        return airport.GetCellLocation(s.world_->GetWorldPosition(x, y));
    };
    // The map is turned against the screen, so each corner of the view is tested against the one
    // map edge that shows there first. On a map 40 cells high the lower left corner counts from
    // row 38.
    if (cell(view.X, view.Y).Xi < 3 || cell(view.Right(), view.Y).Yi < 3 ||
        cell(view.X, view.Bottom()).Yi >= airport.Height() - 2 ||
        cell(view.Right(), view.Bottom()).Xi >= airport.Width() - 2)
        R::Background::Bg()->DrawRect(g, view.X, view.Y, view.Width + 1, view.Height,
                                      ui::HotelTime::IsNight() ? 1 : 0, Wrap::Repeat, Wrap::Magnify);
}

// The edges at which a dragging finger scrolls the map glow.
void DrawScrollEdges(const GameForm& s, Graphics& g) {
    if (!IsDragging(s)) return;
    using map::Dir;
    const Rect& area = s.moveCursor_.Screen;
    const int32_t width = s.view_->GetGameWidth();
    Seb &bar = *R::Game::TouchScrBar(), &arrow = *R::Game::TouchScrArrow();
    // The bars at the top and bottom take the whole width, those at the sides only the height of
    // the scroll area. The direction also chooses the frame of bar and arrow.
    const auto across = [&](int32_t dir, int32_t y, int32_t arrowY) {
        bar.DrawRect(g, 0, y, width, -1, dir, Wrap::Magnify, Wrap::Clamp);
        arrow.Draw(g, width / 2, arrowY, dir, -1);
    };
    const auto along = [&](int32_t dir, int32_t x) {
        bar.DrawRect(g, x, area.Y, -1, area.Height, dir, Wrap::Clamp, Wrap::Magnify);
        arrow.Draw(g, x, area.Y + area.Height / 2, dir, -1);
    };
    // Each edge is asked separately, so a finger in a corner can light two of them.
    if (s.moveCursor_.TouchScreenUp()) across(Dir::UP, area.Y, 0);
    if (s.moveCursor_.TouchScreenRight()) along(Dir::RIGHT, width);
    if (s.moveCursor_.TouchScreenDown()) across(Dir::DOWN, area.Bottom(), area.Bottom());
    if (s.moveCursor_.TouchScreenLeft()) along(Dir::LEFT, 0);
}

void DrawCampaign(const GameForm& s, Graphics& g) {
    // Shown for an advertisement, where -1 means none, or for a lodging boom of at least 1.
    if (!s.IsMainState() || (S::Advertise() == -1 && S::LodgingBoom() < 1)) return;
    R::Game::Weather()->DrawRepeat(g, 0, AppData::GetTopBarHeight(), s.view_->GetGameWidth(), -1, Blink(20));
}

// Without a plate behind them, digits are hard to read over the furniture.
void DrawPlate(Graphics& g, const PointF& top, float width) {
    // The point is the middle of the upper edge of the digits. Digits 20 wide get a plate 26 wide
    // that starts 13 to the left.
    g.FillRect(top.X - width / 2 - 3, top.Y - 1, width + 6, 12, Graphics::GetColorOfRGB(255, 250, 240, 215));
}

// What comes from the stock costs nothing, so the tag shows how many are left.
void DrawPriceTag(const GameForm& s, Graphics& g) {
    constexpr int32_t kComma = 10;  // its frame
    const bool isRunway = s.state_ == s.STATE_BUILD_AREA && s.buildArea_;
    if (!isRunway && !(IsIn(s, s.STATE_BUILD, s.STATE_BUILD_RANGE) && s.buildModel_)) return;
    const MapChip* chip = s.GetCursorChip();
    const Point middle = s.apdat_->map_().GetCellCenter(s.GetCursorLocation());
    // The 22 is added after the conversion to the screen, so it is a distance on the screen and
    // not in the world.
    const PointF at =
        s.world_->GetScreenPosition(middle.X, middle.Y - (chip ? chip->GetFloorHeight() : 0)) + PointF(0, 22);
    // A runway has no stock, and buildModel_ must not be read for it, since only the other branch
    // of the test above ensures that it is set.
    const int32_t stock = isRunway ? 0 : s.buildModel_->GetStockNum();
    const int32_t price = s.draft_->verdict.price;
    // The stock shows only if nothing has to be paid. Three in stock at price 0 show the 3, but
    // with a price of 500 the price is shown, and with neither there is no tag.
    if (stock >= 1 && price < 1) {
        DrawPlate(g, at,
                  ui::GUtil::GetNumWidth(g, R::Com::Num18(), u"c ", stock, u"", 0, ui::GUtil::kNoComma));
        ui::GUtil::DrawNumImage(g, R::Com::Num18(), u"c ", stock, u"", at.X, at.Y, 0, kAround);
    } else if (price >= 1) {
        DrawPlate(g, at, ui::GUtil::GetNumWidth(g, R::Com::NumMoney(), u"", price, u"b", 0, kComma));
        ui::GUtil::DrawNumGoldCost(g, price, at.X, at.Y, kAround);
    }
}

void DrawBanners(GameForm& s, Graphics& g) {
    g.BeginGLRender();
    // Ends the GL rendering when the function is left, after the last banner, so that Begin and
    // End stay paired.
    const Finally end([&] { g.EndGLRender(); });
    // Drawn before the top bar, and so behind it. Each of the three pictures stays for four
    // frames.
    if (s.apdat_->fair_ && s.apdat_->fair_->start_)
        R::Game::FairConfeti()->DrawRepeat(g, 0, 8, s.view_->GetGameWidth(), -1,
                                           IApplication::TotalFrames() / 4 % 3);
    s.DrawTopBar(g);
    if (IsWatching(s)) s.DrawTourView(g);
    s.DrawNextPlane(g);
    s.DrawChallengeQuest(g);
    s.DrawVisitor(g);
}

}  // namespace

// The view is fitted before anything is placed by it, and the bulletin board comes last so that it
// lies over the banners.
void GameForm::Draw(Graphics& g) {
    FitView();
    UpdateSpotPopup();
    ExpireChoices(*this);
    _draw(g);
    DrawBanners(*this, g);
    if (IsActive() && IsWatching(*this)) apdat_->bulletinBoard_->Draw(g);
}

void GameForm::_draw(Graphics& g) {
    // Comes before the components, so that the world is drawn with this frame's offset.
    Shake(*this);
    DrawSky(*this, g);
    const Rect view = WholeView();
    world_->SetPosition(view.X, view.Y, view.Width, view.Height);
    // The world is drawn here; the remaining components wait until the bottom bar is drawn, so
    // they lie over it. Moving a call in this list changes what covers what.
    DrawComponents(g, 0);
    apdat_->DrawWeather(g, view.X, view.Y, view.Width, view.Height, AppData::GetWeather(),
                        IApplication::TotalFrames());
    DrawMoodCircle(*this, g);
    DrawGuideCircle(*this, g);
    DrawScrollEdges(*this, g);
    DrawCampaign(*this, g);
    DrawPriceTag(*this, g);
    DrawBottomInfo(g);
    DrawComponents(g, 1, 9);
    DrawChoices(*this, g);
}

}  // namespace tarnwick::form
