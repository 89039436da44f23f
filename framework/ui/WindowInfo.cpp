/*
 * Fills a window for its owner by passing each drawing on to Window, together with the context the
 * window was drawn with. That context comes through Context(), so a window that was only measured
 * can tell its positions but throws when asked to draw. The scroll bar alone outlives the paint:
 * it belongs to the current form and is found and set anew each time.
 */
#include "framework/ui/WindowInfo.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "framework/component/Immediate.h"
#include "framework/component/ScrollComponent.h"
#include "framework/ui/Window.h"

namespace tarnwick::velto::framework::ui {

using teskel::type::Rect;

teskel::ui::Graphics& WindowInfo::Context() const {
    if (!g_) ThrowNullReference();
    return *g_;
}

Rect WindowInfo::DrawCommand(const String& text, int32_t x, int32_t y, int32_t margin, bool active,
                             bool cursor, int32_t touchValue, const Option& opt) const {
    return Window::DrawCommand(Context(), text, x, y, margin, active, cursor, touchValue, opt);
}

Rect WindowInfo::DrawCommandBox(const Caption& caption, int32_t x, int32_t y, int32_t width, bool active,
                                bool cursor, int32_t touchValue, const Option& opt) const {
    return Window::DrawCommandBox(Context(), caption, x, y, width, active, cursor, touchValue, opt);
}

Rect WindowInfo::DrawSelect(const String& text, int32_t x, int32_t y, int32_t margin, bool active,
                            bool cursor, int32_t touchValue, const Option& opt) const {
    return Window::DrawSelect(Context(), text, x, y, margin, active, cursor, touchValue, opt);
}

Rect WindowInfo::DrawSelectBox(const Caption& caption, int32_t x, int32_t y, int32_t width, bool active,
                               bool cursor, int32_t touchValue, const Option& opt) const {
    return Window::DrawSelectBox(Context(), caption, x, y, width, active, cursor, touchValue, opt);
}

void WindowInfo::DrawBox(int32_t x, int32_t y, int32_t width, int32_t height) const {
    Window::DrawBox(Context(), x, y, width, height);
}

void WindowInfo::DrawTalk(int32_t x, int32_t y, int32_t width, int32_t height,
                          const Point& fukiPosition) const {
    Window::DrawTalk(Context(), x, y, width, height, fukiPosition);
}

// For texts that the owner draws itself. Unlike DrawSelectBox it replaces GRAY and RED too.
void WindowInfo::SetTextColor(bool selected) const {
    Context().SetColor(selected ? Window::SelectTextColor() : Window::TextColor());
}

Ref<component::ScrollComponent> WindowInfo::DrawScrollBar(int32_t minimum, int32_t maximum,
                                                          int32_t largeChange) const {
    using component::ScrollComponent;
    // The name is fixed, so a form has a single bar of this kind, and its windows share it.
    const String name = u"_scroll";
    const auto bar =
        component::FindOrAdd<ScrollComponent>(*teskel::form::FormManagerBase::Current(), name, [&] {
            return New<ScrollComponent>(name, ScrollComponent::Orientations::Vertical,
                                        ScrollComponent::ScrollStyles::ScrollBar, minimum, maximum,
                                        largeChange);
        });
    // A bar found again still has the limits of an earlier paint, and the number of rows may have
    // changed since.
    bar->Minimum = minimum;
    bar->SetMaximum(maximum);
    bar->LargeChange = largeChange;
    bar->AutoSelection = false;
    // The bar's area spans the whole box and reaches 4 beyond its right edge when both shared
    // values are 0: for a box 200 wide and 100 high it is 204 by 98.
    bar->SetPosition(Box.Left, Box.Top + 1, Box.Width() + Window::ScrollOffset + Window::ScrollExpand + 4,
                     Box.Height() - 2);
    bar->Draw(Context());
    return bar;
}

}  // namespace tarnwick::velto::framework::ui
