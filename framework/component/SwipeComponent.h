// A row or a column of items that the player drags, flicks and taps. It runs on after a flick and springs
// back from its ends. The owner draws the items, and hears of a tapped one a frame later, when the player has
// seen it light up. SwipeComponent.cpp has items and drawing, SwipeMotion.cpp touches and motion.
#pragma once

#include <array>
#include <span>

#include "base/teskel/type/Padding.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/type/RectF.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class SwipeComponent : public ComponentBase {
public:
    using Graphics = teskel::ui::Graphics;
    using Point = teskel::type::Point;
    using Extent = teskel::type::Size;
    using TouchEvent = teskel::surface::TouchEvent;

    enum class Directions : int32_t { Horizontal, Vertical };
    struct Item {
        int32_t Index, Width, Height;
        Value Data;          // for the owner's use
        bool Enable = true;  // else it can't be touched
        bool Visible = true;
        int32_t OffsetX = 0, OffsetY = 0;
        bool Focus = false;         // while it is drawn under the finger
        Point drawn = Point::Null;  // its corner when it was last in sight
    };
    using ItemRenderDelegate =
        std::function<void(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, Item&)>;
    using DecidedDelegate = std::function<bool(SwipeComponent&, Item&)>;  // true disposes of the strip
    using CreateDelegate = std::function<void(SwipeComponent&)>;

    // Called in every paint with the same name. After the first call, only the area can change.
    using UIComponent::Draw;
    static void Draw(Graphics& g, const String& name, const teskel::type::Rect& area, int32_t itemWidth,
                     int32_t itemHeight, int32_t itemMargin, std::span<const Value> items,
                     const ItemRenderDelegate& renderer, const CreateDelegate& onCreate,
                     const DecidedDelegate& onDecided, Directions direction);

    SwipeComponent(String name, int32_t itemWidth, int32_t itemHeight, int32_t itemMargin,
                   ItemRenderDelegate renderer, Directions direction);

    // ---- Items. They follow each other at the distance of ItemSize, whatever their own sizes.
    Ref<Item> AddItem(Value data) { return AddItem(std::move(data), ItemSize.Width, ItemSize.Height); }
    Ref<Item> AddItem(Value data, int32_t width, int32_t height);
    void AddItems(int32_t count);
    void AddItems(std::span<const Value> data);
    void Clear();
    const std::vector<Ref<Item>>& Items() const { return items_; }
    int32_t Count() const { return static_cast<int32_t>(items_.size()); }
    Extent ItemArea() const;

    Extent ItemSize;
    int32_t ItemMargin;  // between items and at both ends
    Directions Direction;
    teskel::type::Padding SwipeSpace, ItemSpace;  // around the strip and each item, for touches

    // ---- Their looks
    ItemRenderDelegate ItemRenderer;
    ItemRenderDelegate LightingRenderer;  // draws over the touched item; if empty, the item is lit up
    void SetItemRender(ItemRenderDelegate renderer) { ItemRenderer = std::move(renderer); }
    void SetLightingRender(ItemRenderDelegate renderer) { LightingRenderer = std::move(renderer); }
    bool FocusLight = true, FocusScale = true;

    // ---- Choosing. What is not there is -1 or null.
    bool Selectable = true;
    bool Scollable = true;
    bool SingleTouch = false;  // it decides when the finger goes down
    bool UserMarker = false;   // a first tap marks, a second decides
    DecidedDelegate OnDecided;
    Ref<Item> MarkingItem;
    Ref<Item> OnMarkingItem;  // the marked one when the touch began
    void SetMarker(int32_t index) { MarkingItem = ItemAt(index); }

    int32_t SelectedIndex() const { return selected_; }
    void SetSelectedIndex(int32_t index);  // before the first paint: only shows it in the middle
    Ref<Item> SelectedItem() const { return ItemAt(selected_); }
    int32_t DecidedIndex() const { return decideDelay_ < 1 ? decided_ : -1; }
    Ref<Item> DecidedItem() const { return ItemAt(DecidedIndex()); }
    void CancelDecide();
    bool IsTouch() const;
    int32_t ScrollValue() const { return scrollValue_; }

    static inline int32_t TID_SWIPEBOX = -1;

protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;

private:
    friend void CreateTouchKinds();
    void OnTouchSwipe(const TouchEvent& e);

    static constexpr int32_t kFocusFrames = 2;

    Ref<Item> ItemAt(int32_t index) const { return index >= 0 && index < Count() ? items_[index] : nullptr; }
    bool IsHorizontal() const { return Direction == Directions::Horizontal; }
    template <class T>
    T Along(T x, T y) const {
        return IsHorizontal() ? x : y;
    }

    void BeginTouch(const Point& at);
    void Drag(int32_t distance);
    void Select(bool decides);
    void Release();
    void Move();
    void PullBack(int32_t divisor);

    int32_t LayOut(int32_t page);
    void DrawItems(Graphics& g, const teskel::type::RectF& box, int32_t lead);
    void DrawItem(Graphics& g, Item& item);
    void AddArea(Graphics& g, const teskel::type::RectF& box) const;

    std::vector<Ref<Item>> items_;
    int32_t selected_ = -1, decided_ = -1, firstSelect_ = 0;
    int32_t decideDelay_ = 0;
    Ref<Item> focusItem_;
    int32_t focusFrame_ = 0;
    int32_t drawFrame_ = 0;  // paints in which it could be touched

    int32_t scrollValue_ = 0, scrollBegin_ = 0, scrollMaximum_ = 0;
    float scrollSpeed_ = 0;  // of the finger, so against the scroll value
    bool touching_ = false;
    bool lock_ = false;                   // the touch may still be a tap
    bool flick_ = false, brake_ = false;  // it runs on; it has run into an end
    std::array<Point, 4> dragPoints_;     // the last ones, in a ring
    int32_t dragCount_ = 0;

    // These turn a point of the view into one of the last paint.
    float scale_ = 0;
    Point offset_;
};

}  // namespace tarnwick::velto::framework::component
