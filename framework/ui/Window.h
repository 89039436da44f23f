// Draws every framed window, and the buttons, rows and boxes in it. A window has no state: its owner draws it
// anew in each paint, in the middle of the view, and learns where its parts lie.
//
//     const WindowInfo w = Window::Draw2(&g, u"時刻表", {.taller = -20, .page = page, .pages = pages});
//     w.DrawSelectBox(name, w.Area.X, y, w.Area.Width, row == selected, true, VALUE_SELECT | row);
//     page += Window::PageChange();                                             in the update
//
// A touch beside a window presses the back key. Window.cpp has the frame, WindowBoxes.cpp what stands in it.
// UI thread only.
#pragma once

#include <cstdint>

#include "framework/ui/WindowInfo.h"

namespace tarnwick::velto::framework::ui {

class Window {
public:
    using Graphics = teskel::ui::Graphics;
    using Point = teskel::type::Point;
    using Rect = teskel::type::Rect;
    using Option = WindowInfo::Option;
    using TextRenderDelegate = Caption::Render;

    enum class Flags : int32_t {
        Default = 0,
        HidePage = 1,  // no page arrows
        HideWnd = 2,   // no frame and title bar, and so no arrows either
        HideBox = 4,
        HideAll = 7,
        LowPage = 16,
        InvalidPageToKey = 32,  // the arrows don't press the left and the right key
        InvalidTouchClose = 64  // a touch beside it does nothing
    };
    friend constexpr Flags operator|(Flags a, Flags b) {
        return static_cast<Flags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
    }

    // ---- For all windows
    static inline int32_t ScrollExpand = 0;  // room for a scroll bar, right of the box
    static inline int32_t ScrollOffset = 0;  // moves scroll bars to the right
    static inline Point WindowOffset;        // code that changes it must restore it
    static inline int32_t DefaultSide = 8, DefaultHeader = 24, DefaultFooter = 21;
    static inline bool PageToKey = true;
    static int32_t PageChange();  // by how many pages the current form's window turns in this update

    // ---- Windows. `side`, `header` and `footer` are the margins around the content box. A null title has no
    // bar, pages count from 0, and without a context the window is only measured.
    static WindowInfo Draw(Graphics* g, const Point& offset, int32_t width, int32_t height,
                           const String& title, int32_t side, int32_t header, int32_t footer,
                           Flags flag = Flags::Default, int32_t page = 0, int32_t pagesNum = 0);
    static WindowInfo Draw(Graphics* g, const Point& offset, int32_t width, int32_t height,
                           const String& title, int32_t side, int32_t header, int32_t footer, int32_t page,
                           int32_t pagesNum) {
        return Draw(g, offset, width, height, title, side, header, footer, Flags::Default, page, pagesNum);
    }
    template <class... Rest>
    static WindowInfo Draw(Graphics* g, int32_t width, int32_t height, const String& title, Rest... rest) {
        return Draw(g, Point(), width, height, title, rest...);
    }

    struct Margins {
        int32_t side, header, footer;
    };
    static WindowInfo Draw(Graphics* g, int32_t width, int32_t height, const String& title,
                           const Margins& margins, int32_t page = 0, int32_t pages = 0) {
        return Draw(g, Point(), width, height, title, margins.side, margins.header, margins.footer, page,
                    pages);
    }

    // The usual window, and in what one differs from it.
    struct Differences {
        Point offset{};
        int32_t wider = 0, taller = 0;
        int32_t side = 0, header = 0, footer = 0;  // more margin; a header or footer of -1 is a narrow one
        Flags flags = Flags::Default;
        int32_t page = 0, pages = 0;
    };
    static WindowInfo Draw2(Graphics* g, const String& title, const Differences& differences);
    static WindowInfo Draw2(Graphics* g, const String& title) { return Draw2(g, title, {}); }

    // ---- Frames at a place of one's own choice
    static void DrawWindow(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                           const String& title);
    static void DrawBox(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height);
    // With a tail towards the speaker, if there is one.
    static void DrawTalk(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                         const Point& fukiPosition = Point::Null);

    // ---- Buttons and rows, as high as the font. An active one has a background and, with `cursor`, a
    // finger. A touch writes `touchValue` and presses the select key; -1 takes no touches. If the context's
    // colour is GRAY or RED the caption keeps it, else it sets its own, which stays set.
    static Rect DrawCommandBox(Graphics& g, const Caption& caption, int32_t x, int32_t y, int32_t width,
                               bool active, bool cursor, int32_t touchValue, const Option& opt = nullptr);
    static Rect DrawSelectBox(Graphics& g, const Caption& caption, int32_t x, int32_t y, int32_t width,
                              bool active, bool cursor, int32_t touchValue, const Option& opt = nullptr);
    // As wide as the text and its margins, with x in the middle.
    static Rect DrawCommand(Graphics& g, const String& text, int32_t x, int32_t y, int32_t margin,
                            bool active, bool cursor, int32_t touchValue, const Option& opt = nullptr);
    static Rect DrawSelect(Graphics& g, const String& text, int32_t x, int32_t y, int32_t margin, bool active,
                           bool cursor, int32_t touchValue, const Option& opt = nullptr);

    // ---- Colours, taken from the pictures
    static int32_t TextColor();
    static int32_t SelectTextColor();
    static int32_t SelectBackColor();
    static int32_t WindowTextColor();
    static int32_t CommandTextColor();
    static int32_t CommandBackColor();
    static int32_t BorderColor();

private:
    static int32_t TitleColor();
    static Rect DrawFrame(Graphics& g, const Rect& window, const String& title, bool arrows);
};

}  // namespace tarnwick::velto::framework::ui
