// From a rectangle that a form has drawn to a touch area of the view, and the areas that the view adds itself
// when all forms are drawn.
#include <algorithm>

#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using teskel::surface::TouchComponent;
using teskel::surface::TouchOption;
using teskel::type::PointF;
using teskel::type::Rect;
using teskel::ui::Dialog;
using teskel::ui::Graphics;

// Holds the four sides instead of a size, so that one side can move without the opposite one. It
// becomes a rectangle at the very end, in Scaled.
struct VfGameView::Edges {
    int32_t left, top, right, bottom;

    // Pulls in what sticks out: in a view 240 wide, a left edge of -5 becomes 0 and a right edge
    // of 250 becomes 240.
    void CutTo(int32_t width, int32_t height) {
        *this = {std::max(left, 0), std::max(top, 0), std::min(right, width), std::min(bottom, height)};
    }
    // For a window that is drawn smaller than the view.
    Rect Scaled(double factor, const PointF& origin) const {
        // Scales the distance from the origin, which itself stays put: with an origin of 100 and a
        // factor of 0.5, 140 becomes 120. The same whole number is taken off and added again, so a
        // factor of 1 changes nothing.
        const auto about = [&](int32_t value, float middle) {
            return ToInt(middle) + ToInt(factor * (value - ToInt(middle)));
        };
        return {about(left, origin.X), about(top, origin.Y), ToInt(factor * (right - left)),
                ToInt(factor * (bottom - top))};
    }
};

namespace {

bool IsScrollBar(int32_t id) {
    return id == VfGameView::ID_VSCROLLBAR || id == VfGameView::ID_VSCROLLBAR2 ||
           id == VfGameView::ID_VSCROLLBAR3;
}

// Takes the option by reference, because it may have to create one for a caller that passed none.
void AddFlags(Option& option, int32_t flags) {
    if (!option) option = TouchOption::Create();
    option->flag |= flags;
}

void ReportNegativeValue(int32_t value) {
    const auto end = [] {
        if (auto* application = teskel::ui::IApplication::GetCurrentApp()) application->Terminate();
    };
    Dialog::Tell(u"GameTouch._addTouch", u"valueの値が不正です(value=" + String::Of(value) + u")", end,
                 Dialog::DIALOG_ERROR);
}

// The one list with a scroll bar that a screen can have.
struct ScrollList {
    // Points at the view's own components and owns nothing. `first` and `last` are set by the same
    // first row, so they are either both null or both valid.
    TouchComponent* bar = nullptr;
    TouchComponent* first = nullptr;  // of the rows, by their numbers
    TouchComponent* last = nullptr;

    void Take(TouchComponent& area) {
        if (IsScrollBar(area.id)) bar = &area;
        if (area.id != VfGameView::ID_SLIST) return;
        // Rows are ranked by number, not by the order in which they were added: 3, 1, 2 gives 1 as
        // the first and 3 as the last.
        const int32_t row = VfGameView::NumberOf(area.value);
        if (!first || row < VfGameView::NumberOf(first->value)) first = &area;
        if (!last || row > VfGameView::NumberOf(last->value)) last = &area;
    }
};

// The list's uppermost and its lowest line, each of which may have several columns.
struct OuterLines {
    // The extremes make the first matching row set both sides. Without such a row they mean
    // nothing.
    int32_t left = INT32_MAX, right = INT32_MIN;
    bool topTouched = false, bottomTouched = false;
};

// Needs a list with at least one row. It stretches the outer rows in place and returns how far
// they reach sideways and whether a finger is on them.
OuterLines WidenOuterLines(const VfGameView& view, const ScrollList& list) {
    // Only for a finger that is already there does a list reach further than it is drawn.
    const bool isHeld = view.CheckTouch(VfGameView::ID_SLIST) || view.CheckTouch(VfGameView::ID_VSCROLLBTN);
    const int32_t growth = isHeld ? 10 : 0;
    OuterLines lines;
    // Copied before the loop, since the loop moves these very rows and the later ones are still
    // compared with the old lines.
    const int32_t top = list.first->y, bottom = list.last->y + list.last->height;
    for (const auto& row : view.Components()) {
        const bool inTop = row->y == top, inBottom = row->y + row->height == bottom;
        if (row->id != VfGameView::ID_SLIST || (!inTop && !inBottom)) continue;
        const bool touched = view.CheckTouch(row->id, row->value);
        lines = {std::min(lines.left, row->x), std::max(lines.right, row->x + row->width),
                 lines.topTouched || (inTop && touched), lines.bottomTouched || (inBottom && touched)};
        // An upper row at 100 with a height of 30 becomes 90 and 40, so its lower edge stays. A
        // row that is both top and bottom grows twice, to 90 and 50.
        if (inTop) row->y -= growth;
        row->height += growth * (inTop + inBottom);
    }
    return lines;
}

}  // namespace

Area VfGameView::AddTouch(Graphics* g, int32_t id, float x, float y, float w, float h, int32_t value,
                          Option opt) {
    return Instance()._addTouch(g, id, {x, y, w, h}, value, std::move(opt));
}

// Covers the game's area except for a border of 5 units. Without a Graphics nothing is drawn, and
// the view's own scale applies.
Area VfGameView::AddTouch(int32_t id, int32_t value, Option opt) {
    constexpr float kInset = 5;
    return AddTouch(nullptr, id, kInset, kInset, Instance().GetGameWidth() - 2 * kInset,
                    Instance().GetGameHeight() - 2 * kInset, value, std::move(opt));
}

Area VfGameView::AddTouch(Graphics* g, int32_t id, const Ref<teskel::ui::Image>& img, float x, float y,
                          int32_t u, int32_t v, float w, float h, int32_t value, Option opt) {
    if (g) g->DrawImage(img, x, y, u, v, ToInt(w), ToInt(h));
    return AddTouch(g, id, x, y, w, h, value, std::move(opt));
}

// Draws first and registers afterwards, so a control can appear although null is returned. Callers
// have to expect null: for a cancelled component, a reported value, a view that takes no touches
// now, or an area that wasn't added.
Area VfGameView::_addTouch(Graphics* g, int32_t id, RectF rect, int32_t value, Option opt) {
    // An unknown id throws before anything is drawn.
    const TouchComponentData* kind = Kinds().Find(id);
    if (!kind) throw ArgumentException(u"no kind of touch area has the id " + String::Of(id));
    if (id == ID_BUTTON) AddFlags(opt, TouchOption::FLAG_SAME_ID);
    if (id == ID_DLGCMD) AddFlags(opt, TouchOption::FLAG_SAME_ID | TouchOption::FLAG_TOUCH_LIGHT);
    if (g) DrawControl(*g, id, rect, value, opt);
    if (opt && opt->Check(TouchOption::FLAG_CANCEL_COMPONENT)) return nullptr;
    if (value < 0 && Config::PRINT) {
        ReportNegativeValue(value);
        return nullptr;
    }
    if (g && opt) PaintFlags(*g, id, rect, value, *opt);
    if (!registTouch()) return nullptr;

    const float scale = g ? g->GetScale() : scaleRatio_;
    const PointF drawn = g ? PointF(g->GetOriginFX(), g->GetOriginFY()) : PointF();
    // Inside a window with another scale, the origin is converted to the view's units. With a
    // scale of 150 in a view of 200, an origin of 80 becomes 60. A control at 40 then has x = 100,
    // and Scaled puts it at 60 + 0.75 * 40 = 90.
    const PointF origin =
        scale == scaleRatio_ ? drawn : PointF(scale * drawn.X / scaleRatio_, scale * drawn.Y / scaleRatio_);
    const float x = rect.X + origin.X, y = rect.Y + origin.Y;
    // Sides are numbered left, right, top, bottom. An option's margin replaces all four of the
    // kind's.
    const auto margin = [&](int32_t side) {
        return opt && !opt->margin.IsNull() ? opt->margin[side] : kind->Margin[side];
    };
    Edges edges{ToInt(x - margin(0)), ToInt(y - margin(2)), ToInt(x + rect.Width + margin(1)),
                ToInt(y + rect.Height + margin(3))};
    // Done before the cut, so that in limited kinds the widened edges still end at the view's.
    AdjustForKind(edges, id, value, opt);

    const bool unlimited =
        (opt && opt->Check(TouchOption::FLAG_CANCEL_SCREEN_LIMIT)) || (g && Graphics::IsStretchArea());
    // The view's size in units of the current scale: 480 pixels at 200 are 240. The 0.01 keeps a
    // rounding error from costing a unit.
    if (kind->IsLimitedView && !unlimited)
        edges.CutTo(ToInt(width_ * 100 / scale + 0.01f), ToInt(height_ * 100 / scale + 0.01f));

    const Rect place = edges.Scaled(static_cast<double>(scale) / scaleRatio_, origin);
    // Takes the option over by move, so `opt` must not be used after this.
    const Area area =
        AddTouchComponent(id, place.X, place.Y, place.Width, place.Height, value, std::move(opt));
    if (!area) return nullptr;
    // Keeps the place where the control was drawn, without margins, cut or scaling.
    area->SetPaint(ToInt(rect.X + drawn.X), ToInt(rect.Y + drawn.Y));
    Separate(*area);
    return area;
}

void VfGameView::AdjustForKind(Edges& edges, int32_t id, int32_t value, Option& opt) {
    constexpr int32_t kWiderRow = 120, kLongerThumb = 20;
    if (id == ID_SLIST && addScrollMargin_) edges.right += kWiderRow;
    // Number 1 marks the lower of the two scroll buttons, which CompleteScrollList adds with the
    // lowest bit of the value set.
    if (id == ID_VSCROLLBTN) KeepOffCommands(edges, NumberOf(value) == 1);
    if (!IsScrollBar(id) && id != ID_TRACKBAR) return;

    if (CheckFirstTouch(id, value)) {
        // A bar that is being dragged keeps the finger wherever it goes.
        AddFlags(opt, TouchOption::FLAG_TOP_PRIORITY);
        if (id == ID_TRACKBAR) edges = {0, 0, GetGameWidth(), GetGameHeight()};
    } else if (id != ID_TRACKBAR && Config::Platform() != common::cfg::Platforms::x86) {
        // Away from x86, a bar that isn't being dragged can be caught 20 units beyond either end.
        edges.top -= kLongerThumb;
        edges.bottom += kLongerThumb;
    }
}

// Shortens the button towards the list: a lower one from 400 to 640 that meets a command at 500
// ends there. Each further command is compared with the shortened button. Only commands already
// added can count.
void VfGameView::KeepOffCommands(Edges& button, bool lower) const {
    for (const auto& command : Components()) {
        if (command->id != ID_DLGCMD && command->id != ID_DLGSEL) continue;
        if (!CheckHitRect(button.left, button.top, button.right - button.left, button.bottom - button.top,
                          command->x, command->y, command->width, command->height))
            continue;
        if (lower)
            button.bottom = command->y;
        else
            button.top = command->y + command->height;
    }
}

// ---- After all forms

void VfGameView::CompleteScrollList() {
    constexpr int32_t kLowerButtonHeight = 240, kRoomOfBar = 20;
    ScrollList list;
    for (const auto& area : Components())
        list.Take(*area);
    // Has to wait until the loop above has seen every area, since a row added late may still be
    // the first or the last.
    const OuterLines lines = list.first ? WidenOuterLines(*this, list) : OuterLines();
    if (!list.bar || !list.bar->option) return;

    // A finger that is pulled out of the list lands on a button, which scrolls while it is held.
    TouchOption& bar = *list.bar->option;
    const auto addButton = [&](bool touched, int32_t y, int32_t height, int32_t value) {
        // The second test keeps a button alive while it is held: once the finger is on it, the row
        // itself is no longer touched.
        if (!touched && !CheckTouch(ID_VSCROLLBTN, value)) return;
        AddTouch(nullptr, ID_VSCROLLBTN, lines.left, y, lines.right - lines.left, height, value,
                 TouchOption::Create(bar.args, TouchOption::FLAG_MAX_PRIORITY));
    };
    // The rows may have been widened by now, so the buttons begin where the stretched rows end.
    // The upper one fills the space from 0 down to the list.
    if (list.first) {
        addButton(lines.topTouched, 0, list.first->y, list.bar->value);
        addButton(lines.bottomTouched, list.last->y + list.last->height, kLowerButtonHeight,
                  list.bar->value | 1);
    }

    // A bar with nothing to scroll leaves its room to the rows.
    if (bar.GetArg(1, -1) < bar.GetArg(0, 0)) return;
    // Reached if argument 1 is at least argument 0. Missing arguments count as -1 and 0, which
    // leaves the bar as it is. Otherwise the bar moves 20 units to the right and the rows grow by
    // the same 20.
    bar.flag |= TouchOption::FLAG_MIN_PRIORITY;
    list.bar->x += kRoomOfBar;
    for (const auto& row : Components())
        if (row->id == ID_SLIST) row->width += kRoomOfBar;
}

// The list is completed first, as that needs the areas of all forms. The base class closes the
// registration last, after the areas added here.
void VfGameView::EndTouchRegist(Graphics& g) {
    CompleteScrollList();
    // The area over the whole game exists only in frames where some area carries a marker.
    if (std::ranges::any_of(Components(),
                            [](const auto& area) { return area->Check(TouchOption::FLAG_MARKER); }))
        AddTouch(nullptr, ID_UNMARKER, 0, 0, GetGameWidth(), GetGameHeight(), 0,
                 TouchOption::Create(TouchOption::FLAG_THROUGH));
    DrawDelayed(g);
    // Starts again at 0 after INT32_MAX - 1, so adding 1 can't overflow.
    loopFrame_ = (loopFrame_ + 1) % INT32_MAX;
    SurfaceBase::EndTouchRegist(g);
}

}  // namespace tarnwick::velto::framework::surface
