// Where the parts of a window came to lie, as Window::Draw tells it. The owner fills the content box through
// it: its operations draw with the window's context.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <utility>

#include "base/Ref.h"
#include "base/String.h"
#include "base/teskel/type/Rect.h"

namespace tarnwick::velto::teskel::surface {
class TouchOption;
}
namespace tarnwick::velto::teskel::ui {
class Graphics;
}
namespace tarnwick::velto::framework::component {
class ScrollComponent;
}

namespace tarnwick::velto::framework::ui {

struct Edges {
    int32_t Left = 0, Top = 0, Right = 0, Bottom = 0;

    int32_t Width() const { return Right - Left; }
    int32_t Height() const { return Bottom - Top; }
    int32_t Center() const { return Left + Width() / 2; }
    void SetWidth(int32_t width) { Right = Left + width; }
    void SetHeight(int32_t height) { Bottom = Top + height; }
};

// What a button or a row shows: a text, which may be null, or whatever a function draws over its width.
struct Caption {
    using Render = std::function<void(teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t width)>;

    template <std::convertible_to<String> T>
    Caption(const T& text) : text(text) {}
    template <std::invocable<teskel::ui::Graphics&, int32_t, int32_t, int32_t> F>
    Caption(F render) : render(std::move(render)) {}

    String text;
    Render render;
};

struct WindowInfo : Edges {
    using BoxInfo = Edges;
    using Point = teskel::type::Point;
    using Rect = teskel::type::Rect;
    using Option = Ref<teskel::surface::TouchOption>;

    teskel::ui::Graphics* g_ = nullptr;  // null when the window was only measured
    Point Header, Footer;                // the middle of a line above the box, and of one below it
    Rect Title;                          // empty without a title
    Rect Area;                           // the box without its margins
    BoxInfo Box;

    // As those of Window.
    Rect DrawCommand(const String& text, int32_t x, int32_t y, int32_t margin, bool active, bool cursor,
                     int32_t touchValue, const Option& opt = nullptr) const;
    // For the only one of a window: it can always be pressed, and the cursor is on it.
    Rect DrawCommand(const String& text, int32_t x, int32_t y, int32_t touchValue = 0) const {
        return DrawCommand(text, x, y, 10, true, true, touchValue);
    }
    Rect DrawCommandBox(const Caption& caption, int32_t x, int32_t y, int32_t width, bool active, bool cursor,
                        int32_t touchValue, const Option& opt = nullptr) const;
    Rect DrawSelect(const String& text, int32_t x, int32_t y, int32_t margin, bool active, bool cursor,
                    int32_t touchValue, const Option& opt = nullptr) const;
    Rect DrawSelectBox(const Caption& caption, int32_t x, int32_t y, int32_t width, bool active, bool cursor,
                       int32_t touchValue, const Option& opt = nullptr) const;
    void DrawBox(int32_t x, int32_t y, int32_t width, int32_t height) const;
    void DrawTalk(int32_t x, int32_t y, int32_t width, int32_t height,
                  const Point& fukiPosition = Point::Null) const;

    void SetTextColor(bool selected) const;
    // Right of the box. The current form keeps it; its value is the first row in sight.
    Ref<component::ScrollComponent> DrawScrollBar(int32_t minimum, int32_t maximum,
                                                  int32_t largeChange) const;

private:
    teskel::ui::Graphics& Context() const;
};

}  // namespace tarnwick::velto::framework::ui
