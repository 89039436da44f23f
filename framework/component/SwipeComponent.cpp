/*
 * Shows items in a row or column that can be scrolled by touch, and reports the one that is
 * chosen. The static Draw finds the strip by its name or makes it, then places and draws it.
 * Drawing moves the strip, lays it out, draws the items near the box and finally registers the
 * touch area. A decision is handed to OnDecided in OnUpdate, whose answer either disposes of the
 * strip or clears the decision. drawFrame_ counts the draws that reached the touch area, and while
 * it is 0 the layout scrolls to the first selection.
 */
#include "framework/component/SwipeComponent.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/component/Immediate.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

namespace pushed = teskel::ui::pushed;
using surface::VfGameView;
using teskel::form::FormManagerBase;
using teskel::surface::TouchOption;
using teskel::type::RectF;

void SwipeComponent::Draw(Graphics& g, const String& name, const teskel::type::Rect& area, int32_t itemWidth,
                          int32_t itemHeight, int32_t itemMargin, std::span<const Value> items,
                          const ItemRenderDelegate& renderer, const CreateDelegate& onCreate,
                          const DecidedDelegate& onDecided, Directions direction) {
    const auto strip = FindOrAdd<SwipeComponent>(name, [&] {
        const auto made = New<SwipeComponent>(name, itemWidth, itemHeight, itemMargin, renderer, direction);
        made->AddItems(items);
        made->OnDecided = onDecided;
        // Comes last, so that the callback finds the items in place and can still change the
        // settings made above.
        if (onCreate) onCreate(*made);
        return made;
    });
    strip->SetPosition(area.X, area.Y, area.Width, area.Height);
    strip->Draw(g);
}

SwipeComponent::SwipeComponent(String name, int32_t itemWidth, int32_t itemHeight, int32_t itemMargin,
                               ItemRenderDelegate renderer, Directions direction)
    : ComponentBase(std::move(name)),
      ItemSize(itemWidth, itemHeight),
      ItemMargin(itemMargin),
      Direction(direction),
      ItemRenderer(std::move(renderer)) {}

// ---- Items

Ref<SwipeComponent::Item> SwipeComponent::AddItem(Value data, int32_t width, int32_t height) {
    // The index is the count before the item is added, and so its place in the list.
    return items_.emplace_back(New<Item>(Item{Count(), width, height, std::move(data)}));
}

void SwipeComponent::AddItems(int32_t count) {
    for (int32_t i = 0; i < count; i++)
        AddItem({});
}

void SwipeComponent::AddItems(std::span<const Value> data) {
    for (const Value& one : data)
        AddItem(one);
}

void SwipeComponent::Clear() {
    items_.clear();
    // The selection and decision refer to the removed items and must go with them.
    selected_ = -1;
    CancelDecide();
}

SwipeComponent::Extent SwipeComponent::ItemArea() const {
    // Margins count between items here, not at the ends: three items of 100 with margin 10 make
    // 320. LayOut adds the outer two. An empty row has length 0.
    int32_t length = ItemMargin * std::max(Count() - 1, 0), breadth = Along(ItemSize.Height, ItemSize.Width);
    for (const auto& item : items_) {
        length += Along(item->Width, item->Height);
        breadth = std::max(breadth, Along(item->Height, item->Width));
    }
    return Along(Extent(length, breadth), Extent(breadth, length));
}

// ---- Choosing

void SwipeComponent::SetSelectedIndex(int32_t index) {
    (drawFrame_ == 0 ? firstSelect_ : selected_) = index;
}

void SwipeComponent::CancelDecide() {
    decided_ = -1;
    focusItem_ = nullptr;
}

bool SwipeComponent::IsTouch() const {
    return VfGameView::Instance().CheckTouch(TID_SWIPEBOX, 0);
}

void SwipeComponent::OnUpdate() {
    const Ref<Item> item = DecidedItem();
    if (!item || !OnDecided) return;
    // A refused decision is cleared, or the callback would get the same item again at the next
    // update. Without a callback, the decision stays until something else clears it.
    OnDecided(*this, *item) ? Dispose() : CancelDecide();
}

// ---- Drawing

void SwipeComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const VfGameView& view = VfGameView::Instance();
    const RectF box(x, y, width, height);
    // A box that fills the whole view is drawn without the origin. This must precede offset_,
    // which stores the origin in force.
    const auto absolute = pushed::NoOrigin(g, box == RectF(0, 0, view.GetGameWidth(), view.GetGameHeight()));
    scale_ = view.GetScaleRatio() / g.GetScale();
    offset_ = {-g.GetOriginX(), -g.GetOriginY()};

    if (!touching_) Move();
    // Rises by one per draw while an undecided item has the focus, and falls back otherwise, so
    // the shrinking runs smoothly both ways.
    focusFrame_ = std::clamp(focusFrame_ + (focusItem_ && decided_ == -1 ? 1 : -1), 0, kFocusFrames);
    if (decideDelay_ > 0) decideDelay_--;

    if (Graphics::GetColorElements(BackColor).A > 0) {
        g.FillRect(x - SwipeSpace.Left, y - SwipeSpace.Top, width + SwipeSpace.Size().Width,
                   height + SwipeSpace.Size().Height, BackColor);
    }
    DrawItems(g, box, LayOut(ToInt(Along(width, height))));

    // Under another form the strip is drawn but takes no touches. Such draws aren't counted, so
    // the first selection is still being centred.
    if (FormManagerBase::Current() != FormManagerBase::Top() || !view.registTouch()) return;
    // A finger that came down elsewhere doesn't catch a strip that moves.
    if (!view.IsTouch() || IsTouch() || !Scollable) AddArea(g, box);
    drawFrame_++;
}

// The result is where the first item lies before any scrolling: a short row stands in the middle.
int32_t SwipeComponent::LayOut(int32_t page) {
    const Extent area = ItemArea();
    const int32_t total = Along(area.Width, area.Height) + 2 * ItemMargin, half = page / 2;
    // With page 400 and an item area of 320, margin 10 makes the total 340, and the first item
    // starts at 40. An area of 650 is too long to be centred and starts at its margin, 10.
    const int32_t lead =
        std::max(page - half < total - total / 2 ? page - total : half - total / 2, 0) + ItemMargin;
    scrollMaximum_ = std::max(total - page, 0);
    // From here on the scroll position is left as it is.
    if (drawFrame_ > 0) return lead;

    int32_t middle = lead;
    for (const auto& item : items_) {
        const int32_t length = Along(item->Width, item->Height);
        if (item->Index < firstSelect_) middle += length + ItemMargin;
        if (item->Index == firstSelect_) middle += length / 2;
    }
    // Brings the middle of the selected item to the middle of the page. With six items of 100,
    // margin 10 and page 400, item 3 has its middle at 390 and the scroll becomes 190. Item 4
    // would need 300 and gets the maximum, 270.
    scrollValue_ = std::clamp(middle - half, 0, scrollMaximum_);
    return lead;
}

void SwipeComponent::DrawItems(Graphics& g, const RectF& box, int32_t lead) {
    constexpr float kReach = 60;  // of what an item draws beyond its box
    const int32_t stride = Along(ItemSize.Width, ItemSize.Height) + ItemMargin;
    const Point centred(ToInt(box.X + box.Width / 2) - ItemSize.Width / 2,
                        ToInt(box.Y + box.Height / 2) - ItemSize.Height / 2);
    for (int32_t i = 0; i < Count(); i++) {
        // In the same example item 3 lands at 10 - 190 + 330 = 150, the middle for an item of 100
        // on a page of 400.
        const int32_t along = ToInt(Along(box.X, box.Y)) + lead - scrollValue_ + i * stride;
        const Point at = Along(Point(along, centred.Y), Point(centred.X, along));
        if (at.X + ItemSize.Width < box.X - kReach || at.X > box.X + box.Width + kReach) continue;
        if (at.Y + ItemSize.Height < box.Y - kReach || at.Y > box.Y + box.Height + kReach) continue;

        const Ref<Item> item = items_[i];
        // DrawItem reads this position, so it is set first. Items skipped above keep their former
        // one.
        item->drawn = {at.X + item->OffsetX, at.Y + item->OffsetY};
        // An item that fails is logged, and the others are still drawn.
        try {
            if (item->Visible) DrawItem(g, *item);
        } catch (const std::exception& error) {
            teskel::util::Log::Survived(u"an item of " + Name, error);
        }
    }
}

void SwipeComponent::DrawItem(Graphics& g, Item& item) {
    constexpr float kShrunk = 0.95f;
    const bool touched = &item == focusItem_.Get(), shrinks = touched && FocusScale;
    item.Focus = touched && decided_ == -1;
    // Takes the focus flag back even when a renderer throws.
    const Finally unfocus([&] { item.Focus = false; });
    {
        Point at = item.drawn;
        const float scale = teskel::graph::Graph::Easing(1.0f, kShrunk, float{kFocusFrames},
                                                         static_cast<float>(focusFrame_), 0.0f);
        // Shrinks about the item's own middle, so one 100 wide is 95 at full focus and stays
        // centred.
        const auto scaled = pushed::Transform(
            g, teskel::ui::Matrix::Scale(scale, scale, item.Width / 2, item.Height / 2), shrinks);
        const auto local = pushed::LocalCoordinates(g, at.X, at.Y, shrinks);
        const auto render = [&](const ItemRenderDelegate& renderer) {
            if (renderer) renderer(g, at.X, at.Y, item.Width, item.Height, item);
        };
        render(ItemRenderer);
        if (item.Focus && FocusLight && LightingRenderer) {
            render(LightingRenderer);
        } else if (item.Focus && FocusLight) {
            // Without a renderer for the light, the item is drawn a second time, highlighted, over
            // itself.
            const auto lit = pushed::Highlight(g);
            render(ItemRenderer);
        }
    }
    VfGameView& view = VfGameView::Instance();
    if (!UserMarker || &item != MarkingItem.Get() || view.IsTouch()) return;
    // offset_ is the negative origin, so subtracting it adds the origin: an item drawn at 150 with
    // origin 20 gets its mark at 166, four pixels before its edge.
    view.AddDelayPaintBuffer(
        g, VfGameView::Paints::ListMark,
        {item.drawn.X - offset_.X - 4, item.drawn.Y - offset_.Y - 2, item.Width + 8, item.Height + 4});
}

void SwipeComponent::AddArea(Graphics& g, const RectF& box) const {
    // Must be read before NoOrigin below takes effect, since the area is given with the origin
    // already added.
    const Point origin(g.GetOriginX(), g.GetOriginY());
    const Point corner(ToInt(box.X + origin.X), ToInt(box.Y + origin.Y));
    // Scales lengths, not positions, hence the distance from the origin: with scale_ 2, origin 20
    // and box at 100, the corner is 120 and the area starts at 20 + 50 = 70, less the space at the
    // left.
    const auto inView = [&](float length) { return ToInt(length / scale_); };
    const auto absolute = pushed::NoOrigin(g);
    const auto area = VfGameView::AddTouch(
        &g, TID_SWIPEBOX, origin.X + inView(corner.X - origin.X) - SwipeSpace.Left,
        origin.Y + inView(corner.Y - origin.Y) - SwipeSpace.Top, inView(box.Width) + SwipeSpace.Size().Width,
        inView(box.Height) + SwipeSpace.Size().Height, 0,
        TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
    if (area) area->SetPaint(corner.X, corner.Y);
}

}  // namespace tarnwick::velto::framework::component
