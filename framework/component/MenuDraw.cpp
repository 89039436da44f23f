// Where the lists of a menu lie, and how they are drawn.
#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/Component.h"
#include "framework/component/VfMenuComponent.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using common::cfg::Config;
using common::cfg::Platforms;
using R::Framework::Component;
using surface::VfGameView;
using teskel::graph::Graph;
using teskel::type::Dir;
using teskel::type::Rect;
using util::VfUtil;
using Extent = teskel::type::Size;

namespace {

int32_t Scaled(int32_t length, float scale) {
    return ToInt(static_cast<float>(length) * scale);
}

// The part of a length that is visible while the menu opens, from 0 at 0 percent to all of it at
// 100.
int32_t Grown(int32_t length, int32_t percent) {
    return Graph::Easing(0, length, 100, percent, 0);
}

}  // namespace

// ---- Layout

Extent VfMenuComponent::GetMenuSize(Styles style) const {
    constexpr int32_t kWidths[] = {71, 40, 78, 43};  // by style
    constexpr int32_t kRowHeight = 26, kIconHeight = 29;
    const auto index = static_cast<size_t>(style);
    // A style beyond the table gets a width of 0 instead of reading past its end.
    const int32_t width = index < std::size(kWidths) ? kWidths[index] : 0;
    // Asks for the menu's own Style, not the argument: in an icon menu the children are 29 high as
    // well. In other menus the height is 26 for all styles, found by one further call with
    // Classic.
    if (Style == Styles::Icon) return {width, kIconHeight};
    return {width, style == Styles::Classic ? kRowHeight : GetMenuSize(Styles::Classic).Height};
}

// Added to an item's size, it gives the step to the next.
Extent VfMenuComponent::GetMenuMargin() const {
    // Negative, so that neighbouring columns overlap by 2.
    if (Style != Styles::Icon) return {-2, 0};
    return {2, Columns() > 1 ? 4 : -1};
}

Rect VfMenuComponent::Bounds() const {
    return {ToInt(Position().X), ToInt(Position().Y), ToInt(Size().Width), ToInt(Size().Height)};
}

Rect VfMenuComponent::GetMenuRect(int32_t openFrame) const {
    constexpr int32_t kSoftKeyRoom = 48;
    const Extent item = GetMenuSize(Style), gap = GetMenuMargin();
    const Rect bounds = Bounds();
    const bool icons = Style == Styles::Icon;
    // First the steps from the first item to the last, then the last item's own size, so that no
    // gap follows it. Three rows in a framed menu make 2 * 26 + 26 + 3 = 81.
    Rect box(0, 0, (item.Width + gap.Width) * (Columns() - 1), (item.Height + gap.Height) * (Rows() - 1));
    box.Width += icons ? Scaled(item.Width, Scale.X) : item.Width + 1;
    box.Height += icons ? Scaled(item.Height, Scale.Y) + 1 : item.Height + 3;

    // The furthest corner at which the box still fits into the bounds.
    const int32_t rightmost = bounds.Right() - box.Width, lowest = bounds.Bottom() - box.Height;
    if (icons) box.X = rightmost;
    if (icons || Style == Styles::Command) box.Y = lowest;
    const surface::VfGamePad* pad = surface::VfGamePad::GetInstance();
    // Keeps the commands above the keys of a pad that lies over the view.
    if (Style == Styles::Command && pad && pad->IsOverlapStyle()) box.Y -= kSoftKeyRoom;

    box.X = VfUtil::Clamp(box.X + Offset.X, bounds.X, rightmost);
    // The order settles conflicts: a box higher than the bounds may begin above them, but not
    // above 1.
    box.Y = std::max(std::min(std::max(box.Y + Offset.Y, bounds.Y), lowest), 1);
    // The icons slide in from the right: at frame 0 the box begins at the view's right edge, at
    // OPEN_LENGTH it is in place. This comes after the clamp, which would otherwise pull it back
    // inside.
    if (icons)
        box.X += Graph::Easing(VfGameView::Instance().GetGameWidth() - box.X, 0, OPEN_LENGTH, openFrame, 80);
    return box;
}

Rect VfMenuComponent::GetSubRect() const {
    if (!expand_) return {};
    const Extent item = GetMenuSize(Styles::Sub);
    const int32_t step = item.Height + GetMenuMargin().Height;
    const auto parent = std::ranges::find(menuItems_, expand_);
    // The children open level with their parent, or at the top if it is no longer in the list.
    const auto row = parent == menuItems_.end() ? 0 : static_cast<int32_t>(parent - menuItems_.begin());
    const int32_t aboveLast = step * (static_cast<int32_t>(expand_->Childs.size()) - 1);
    const Rect main = GetMenuRect(), bounds = Bounds();

    // To the right of the main menu, overlapping its border by one. Beside icons the box stands on
    // the left instead, with 6 units between.
    Rect box(main.Right() - 1, main.Y + 1, item.Width + 2, aboveLast + item.Height + 3);
    if (Style == Styles::Icon) {
        const int32_t width = Scaled(item.Width, Scale.X);
        box = {main.X - width - 6, main.Y, width, aboveLast + Scaled(item.Height, Scale.Y) + 1};
    }
    box.X = VfUtil::Clamp(box.X, bounds.X, bounds.Right() - box.Width);
    // Near the lower edge a long list moves up until it fits, and then no longer starts at its
    // parent's row.
    box.Y = VfUtil::Clamp(box.Y + row * step, bounds.Y, bounds.Bottom() - box.Height);
    return box;
}

// ---- Drawing

bool VfMenuComponent::IsDimmed() const {
    // On these two platforms a top-level icon menu with nothing expanded keeps its full brightness
    // without focus.
    const bool console = Config::Platform() == Platforms::NSwitch || Config::Platform() == Platforms::PS4;
    return !Focused && (expand_ || !console || Style != Styles::Icon || Parent());
}

VfMenuComponent::MenuStates VfMenuComponent::StateOf(const MenuItem& item, Styles style) const {
    // The order of these tests matters. This one comes first, so that an icon menu that stays open
    // shows no selection while something else has the focus.
    if (style == Styles::Icon && StaysOpen() && !Parent() && !Focused) return MenuStates::Normal;
    if (item.Id == select_) return MenuStates::Active;
    if (!expand_) return MenuStates::Normal;
    // A parent stays active while one of its children is selected, except for icons whose children
    // were opened by touch.
    if (std::ranges::any_of(item.Childs, [&](const auto& child) { return child->Id == select_; }))
        return style == Styles::Icon && expandOfTouch_ ? MenuStates::Normal : MenuStates::Active;
    // While children are open, the other items of the main menu step back.
    return style == Styles::Sub ? MenuStates::Normal : MenuStates::Dark;
}

void VfMenuComponent::OnDraw(Graphics& g, float, float, float, float) {
    constexpr int32_t kDimmed = 200;
    for (const auto& item : menuItems_) {
        // Cleared for all items first, because DrawScaled sets it again just for those it draws.
        // Children of a closed parent thus remain invisible.
        item->Visible = false;
        for (const auto& child : item->Childs)
            child->Visible = false;
    }
    const auto absolute = pushed::NoOrigin(g);
    {
        // Lives until the end of this block, so the finger below is not dimmed.
        const auto dimmed = pushed::RenderMode(g, Graphics::OP_REPL, kDimmed, 0, IsDimmed());
        // What is drawn later lies on top where the two boxes meet: the children in a classic
        // menu, the main menu otherwise.
        const bool childrenOnTop = Style == Styles::Classic;
        if (childrenOnTop) DrawMenus(g, GetMenuRect(), menuItems_, Style, openMainFrame_);
        if (expand_) DrawMenus(g, GetSubRect(), expand_->Childs, Styles::Sub, openSubFrame_);
        if (!childrenOnTop) DrawMenus(g, GetMenuRect(), menuItems_, Style, openMainFrame_);
    }
    // Done after the items are drawn, because the jump reads the DisplayRect that this paint has
    // just set. The flag is cleared with it, so one request moves the cursor once.
    if (std::exchange(resetJumpScreenCursor_, false)) JumpScreenCursor();
    DrawFinger(g);
}

void VfMenuComponent::DrawMenus(Graphics& g, const Rect& box, const Items& items, Styles style,
                                int32_t openFrame) {
    constexpr int32_t kOverhang = 20;  // marks may stand out of their item, to the left and upwards
    const int32_t percent = Graph::Easing(0, 100, OPEN_LENGTH, openFrame, 0);
    const Extent size = GetMenuSize(style), gap = GetMenuMargin();
    const Extent shown(Grown(box.Width, percent), Grown(box.Height, percent));
    // Again the menu's own Style: children of an icon menu have no frame, either.
    const bool framed = Style != Styles::Icon;
    if (framed) {
        g.DrawRect2(box.X, box.Y, shown.Width, shown.Height, BorderShadowColor);
        g.FillRect(box.X, box.Y, shown.Width - 1, shown.Height - 1, BorderColor);
        g.FillRect(box.X, box.Y, shown.Width - 1, 1, BorderUpperColor);
    }

    // Children are one column, however many their parents have.
    const int32_t columns = &items == &menuItems_ ? Columns() : 1;
    // Counts the items already placed in each column, which gives the row of the next one. at()
    // throws for a column outside the array.
    std::array<int32_t, kMostColumns> rows{};
    for (const auto& item : items) {
        // Classic menus fill their columns from the left, the others from the right: of three
        // columns, Column 0 is then the last.
        const int32_t column = Style == Styles::Classic ? item->Column : columns - 1 - item->Column;
        const Point at(box.X + 1 + column * (size.Width + gap.Width),
                       box.Y + 1 + rows.at(item->Column)++ * (size.Height + gap.Height));
        const auto growing =
            pushed::Clip(g, at.X - kOverhang, at.Y - kOverhang, Grown(shown.Width - 2, percent) + kOverhang,
                         Grown(size.Height, percent) + kOverhang, framed);
        style == Styles::Icon ? DrawIcon(g, *item, at) : DrawRow(g, *item, at, box.X, style);
    }
}

void VfMenuComponent::DrawIcon(Graphics& g, MenuItem& item, const Point& at) {
    constexpr int32_t kFont = 6, kPad = 2;
    const Extent size = GetMenuSize(Styles::Icon);
    const auto font = pushed::FontSize(g, kFont);
    DrawScaled(g, item, at, {1, size.Height - 10, size.Width - 4, kFont}, Styles::Icon);
    // Column 0 is the rightmost and keeps its pad on both sides. The others lose the right one, so
    // at a scale of 1 their area ends exactly where the neighbour's begins.
    VfGameView::AddTouch(&g, TID_MAINMENU, at.X - kPad, at.Y - kPad,
                         size.Width * Scale.X + 2 * kPad - (item.Column == 0 ? 0 : kPad),
                         size.Height * Scale.Y + 2 * kPad, item.Id);
}

void VfMenuComponent::DrawRow(Graphics& g, MenuItem& item, const Point& at, int32_t boxLeft, Styles style) {
    const Extent size = GetMenuSize(style);
    // Twelve high and centred: in a row of 26 it reaches from 7 to 19.
    Rect caption(4, size.Height / 2 - 6, boxLeft - at.X + size.Width - 9, 12);
    if (style == Styles::Classic) caption.X = 23, caption.Width = size.Width - 27;  // behind its icon
    if (style == Styles::Sub) caption.X = 7, caption.Width = size.Width - 16;
    DrawScaled(g, item, at, caption, style);

    // The areas are larger than the rows. Where two overlap, each gets its half.
    const int32_t kind = style == Styles::Sub ? TID_SUBMENU : TID_MAINMENU;
    const int32_t pad = Style == Styles::Icon ? 2 : 0;
    // Reaches 10 units above and below the row and about 40 beyond its right end. The collision
    // bit comes from the kind, so main rows and children are kept apart, and the mask holds the
    // shift within 31.
    VfGameView::AddTouch(&g, kind, at.X - pad, at.Y - pad - 10, size.Width * Scale.X + 2 * pad + 40,
                         size.Height * Scale.Y + 2 * pad + 20, item.Id,
                         teskel::surface::TouchOption::Create()->Collision(1 << (kind & 31)));
}

// `caption` counts from the item's corner.
void VfMenuComponent::DrawScaled(Graphics& g, MenuItem& item, Point at, const Rect& caption, Styles style) {
    const Extent size = GetMenuSize(style);
    item.Visible = true;
    // The scaled place in the view, which the finger and the cursor jump use later. The drawing
    // below works with unscaled sizes and leaves the scale to the matrix.
    item.DisplayRect = {at.X, at.Y, Scaled(size.Width, Scale.X) - 2, Scaled(size.Height, Scale.Y)};
    item.DisplayStyle = style;

    const bool scaled = Scale.X != 1 || Scale.Y != 1;
    const auto matrix = pushed::Transform(g, teskel::ui::Matrix::Scale(Scale.X, Scale.Y, 0, 0), scaled);
    const auto local = pushed::LocalCoordinates(g, at.X, at.Y, scaled);
    g.SetColor(Graphics::BLACK);
    DrawMenuItem(g, at.X, at.Y, size.Width - 2, size.Height, item,
                 {at.X + caption.X, at.Y + caption.Y, caption.Width, caption.Height}, style,
                 StateOf(item, style));
}

void VfMenuComponent::DrawMenuItem(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                                   MenuItem& item, const Rect& textRect, Styles style, MenuStates state) {
    teskel::ui::Seb& set = *Component::Menu();
    // Frames 2 and 3 belong to icon menus, 0 and 1 to the rest; the odd one is active. Dark has no
    // picture of its own, but OnDrawMenuItem receives the state.
    const int32_t frame = (Style == Styles::Icon ? 2 : 0) + (state == MenuStates::Active ? 1 : 0);
    // Stretched first, for an item that is higher than its picture.
    set.DrawHorizontalRectLayer(g, x, y, width, height, frame, 0);
    set.DrawHorizontalLayer(g, x, y, width, frame, 0);
    OnDrawMenuItem(g, x, y, width, height, item, textRect, style, state);
}

void VfMenuComponent::JumpScreenCursor() const {
    Point at;
    if (const Ref<MenuItem> item = SelectedItem()) {
        at = item->DisplayRect.Center();
    } else {
        // Without a selection the cursor goes to the middle of the first item, where it will be
        // once the menu is fully open. The column is mirrored as in DrawMenus.
        const Rect box = GetMenuRect(kFullyOpen);
        const Extent size = GetMenuSize(Style);
        const int32_t first = menuItems_.empty() ? 0 : menuItems_.front()->Column;
        const int32_t column = Style == Styles::Classic ? first : Columns() - 1 - first;
        at = {box.X + size.Width / 2 + column * (size.Width + GetMenuMargin().Width) + 1,
              box.Y + size.Height / 2 + 1};
    }
    // A percentage: at 150, a point at 100 in the view is 150 on the screen.
    const float ratio = VfGameView::Instance().GetScaleRatio();
    teskel::ui::Canvas::GetInstance().JumpScreenCursor(at.X * ratio / 100, at.Y * ratio / 100);
}

void VfMenuComponent::DrawFinger(Graphics& g) const {
    constexpr int32_t kFingerRoom = 20;
    const Ref<MenuItem> item = SelectedItem();
    // Only the top form shows a finger, so menus in forms beneath it don't show a second one.
    if (!IsKeyMode() || !item || !Focused || !Form() || Form() != teskel::form::FormManagerBase::Top().Get())
        return;
    const Rect& box = item->DisplayRect;
    if (Style == Styles::Icon) {
        Component::DrawFinger(g, box.X + 3, box.Center().Y, Dir::RIGHT);
    } else if (box.Right() < VfGameView::Instance().GetGameWidth() - kFingerRoom) {
        Component::DrawFinger(g, box.Right() - 3, box.Center().Y, Dir::LEFT);
    } else {
        Component::DrawFinger(g, box.X - 3, box.Center().Y, Dir::RIGHT);
    }
}

}  // namespace tarnwick::velto::framework::component
