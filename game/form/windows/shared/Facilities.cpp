/*
 * Picks out, rates and draws facilities for the windows that list them. The lists are vectors of
 * references taken from the game's data, so a window that keeps one can use DropDemolished before
 * it reads the entries again. What the player knows about an item is decided in KnowsEffect alone,
 * on which both the sorting and the drawn mark rely. The drawing functions get finished values and
 * positions, and most figures share one scale and one small drop.
 */
#include "game/form/windows/shared/Facilities.h"

#include <algorithm>

#include "base/teskel/ui/image/Image.h"
#include "framework/form/FormManager.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/items/ItemData.h"
#include "game/form/ChartForm.h"
#include "game/form/GameForm.h"
#include "game/map/GameMap.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form {

using data::ChipModel;
using map::Building;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Point;
using velto::teskel::type::Rect;

namespace {

// Figures are drawn smaller than the text beside them, and half a unit lower to sit in its line.
constexpr float kFigureScale = 0.82f, kFigureDrop = 0.5f;

}  // namespace

bool IsAttraction(const ChipModel& model) {
    return model.Check(ChipModel::FLAG_VISIT) && model.IsBuildEnable();
}

Facilities Attractions() {
    Facilities all = data::Game().map_().GetBuildings();
    // This erases from the local list only, so the map keeps its other buildings.
    std::erase_if(all, [](const Ref<Building>& facility) { return !IsAttraction(facility->Model()); });
    return all;
}

Ref<Building> MostPopular(const ChipModel& model) {
    const Facilities placed = data::FacilitiesOf(model.id_);
    // ranges::max must not be given an empty range, so this has to come first.
    if (placed.empty()) return nullptr;
    return std::ranges::max(placed, {}, [](const Ref<Building>& one) { return one->GetTotalQuality(); });
}

int32_t Scenery(const Building& facility) {
    return facility.IsConstructing() ? facility.Model().GetMood() : facility.GetMood();
}

void GoTo(const Building& facility) {
    const Ref<GameForm> screen = data::Game().frmGame_;
    // The cell is looked up on the facility's own map from its cell coordinates. The play screen
    // gets its new target before it is brought to the front.
    screen->StartCatch(facility.map_().GetMapchip(facility.xi_, facility.yi_));
    const bool isOnChart = screen->formMan_->GetForm(0) == data::Game().frmChart_;
    // The switch is made only if the chart is the form at index 0; otherwise the current form
    // stays.
    if (isOnChart) screen->formMan_->ChangeCurrentForm(screen);
}

bool KnowsEffect(const ChipModel& model, const data::ItemData& item) {
    // Seeds count as known even if they have never been used on the model.
    return model.CheckItemUseFind(item) || item.Check(data::ItemData::FLAG_SEED);
}

int32_t Promise(const ChipModel& model, const data::ItemData& item) {
    // This has to be higher than any Rating, or untried items would no longer come first.
    constexpr int32_t kUntried = 10;
    return KnowsEffect(model, item) ? static_cast<int32_t>(model.GetItemUseEffect(item).Rating) : kUntried;
}

void DropDemolished(Facilities& list) {
    // The remaining entries keep their order, but their indices move up, so a selection in the
    // list may need adjusting afterwards.
    std::erase_if(list, std::mem_fn(&Building::IsDisposed));
}

void DrawPreview(Graphics& g, const Ref<velto::teskel::ui::Image>& image, const Point& centre,
                 int32_t percent) {
    // Both sides use the same percentage and round down: a picture 120 wide at 50 percent becomes
    // 60 wide and starts 30 left of the centre.
    const int32_t width = image->GetWidth() * percent / 100, height = image->GetHeight() * percent / 100;
    g.DrawScaledImage(image, centre.X - width / 2, centre.Y - height / 2, width, height, 0, 0,
                      image->GetWidth(), image->GetHeight());
}

void DrawPreviewWithin(Graphics& g, const data::ChipArea& area, const velto::teskel::type::Rect& box) {
    constexpr int32_t kOverhang = 25;
    if (!area.preview_) return;
    // The tighter side decides, and 100 keeps small pictures from being enlarged. A box 75 wide
    // counts as 100, so a picture 200 wide is drawn at 50 percent at most.
    const int32_t percent = std::min({Percent(box.Width + kOverhang, area.preview_->GetWidth()),
                                      Percent(box.Height + kOverhang, area.preview_->GetHeight()), 100});
    DrawPreview(g, area.preview_, box.Center(), percent);
}

void DrawItemEffect(Graphics& g, const ChipModel& model, const data::ItemData& item, int32_t x, int32_t y) {
    constexpr int32_t kUntriedRed = Graphics::GetColorOfRGB(230, 0, 0);
    // Uses the same test as Promise, so the items marked here are exactly those that get the
    // untried value there.
    if (!KnowsEffect(model, item)) return g.DrawString(u"初", x, y, kAround, kUntriedRed);
    g.DrawString(ChipModel::GetItemUseEffectText(model.GetItemUseEffect(item).Rating), x, y, kAround);
}

void DrawQuality(Graphics& g, int32_t quality, int32_t right, float y) {
    ui::GUtil::DrawNumQuality(g, quality, right, y + kFigureDrop, kFromRight, kFigureScale);
}

void DrawQualityAround(Graphics& g, int32_t quality, int32_t middle, float y) {
    ui::GUtil::DrawNumQuality(g, quality, middle, y + kFigureDrop, kAround, kFigureScale);
}

void DrawMood(Graphics& g, int32_t mood, int32_t right, float y) {
    // The dashes are plain text, so they get neither the scale nor the drop of the figures.
    if (mood == 0) return g.DrawString(u"--", right, y, kFromRight);
    ui::GUtil::DrawNumMood(g, mood, right, y + kFigureDrop, kFromRight, kFigureScale);
}

void DrawProfit(Graphics& g, const String& text, int64_t profit, int32_t right, int32_t y, int32_t width) {
    // Only the sign of `profit` matters here; the caller has already put the amount into `text`.
    DrawFitted(g, text, right, y, width, kFromRight, profit < 0 ? kLossRed : kInk);
}

void DrawNameAndUpkeep(Graphics& g, const WindowInfo& window, const String& name, int32_t upkeep) {
    const int32_t right = window.Area.Right(), y = window.Header.Y;
    // With upkeep, the name ends 2 before the caption, which starts at right - 72. Without it, the
    // name may use the box up to its right edge.
    const int32_t nameEnd = upkeep > 0 ? right - 74 : window.Box.Right;
    g.SetColor(Graphics::BLACK);
    g.DrawText(name, window.Box.Left, y, nameEnd - window.Box.Left, kAround);
    if (upkeep < 1) return;
    g.SetColor(kHeadingBlue);
    g.DrawText(u"維持", right - 72, y, 33, kFromLeft);
    g.SetColor(kInk);
    // The negative width makes the space reach to the left, from right + 5 to right - 38. The
    // caption, 33 wide, ends at right - 39, so they don't touch.
    g.DrawText(SubForm::YEN(upkeep), right + 5, y, -43, kFromRight);
}

Rect DrawFooterCommand(const SubForm& w, Graphics& g, const WindowInfo& window, const String& text,
                       bool isChosen, int32_t value) {
    g.SetColor(Graphics::BLACK);
    // The touch area is taken from the rectangle that DrawCommand returns, so it fits the
    // translated text. Callers get the same rectangle back.
    const auto [x, y, width, height] =
        w.DrawCommand(g, SubForm::LT(text), kMiddle, window.Footer.Y, kAround, isChosen, 1, isChosen);
    GameView::AddTouch(&g, GameView::ID_DLGCMD, x, y, width, height, value,
                       TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY));
    return {x, y, width, height};
}

void DrawSlot(Graphics& g, float x, float y, SlotLook look) {
    R::Com::IconBg()->Draw(g, x, y, look, -1);
}

}  // namespace tarnwick::form
