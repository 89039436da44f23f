// A crowded airport shows dozens of balloons at once. Those of the usual height are cut from one image.
#include <algorithm>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/Balloon.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kWidthStep = 10, kWidest = 110, kRows = 6;
constexpr int32_t kTailRows = 2;
constexpr int32_t kMostlyCorners = 24;  // up to this width a balloon would look wrong when it is squeezed

struct Template {
    Ref<Seb> seb;
    Ref<Image> image;
    int32_t height = 0;
    std::vector<type::Rect> list;  // with their tails, the narrowest first
};

Template& TheTemplate() {
    static Template made;
    return made;
}

// A narrow one and a wide one share each row.
std::vector<type::Rect> Arrange(int32_t height) {
    std::vector<type::Rect> list;
    for (int32_t row = 0; row < kRows; row++) {
        // Widths that add up to kWidest share a row: row 3 holds 30 at x 0 and 80 at x 31, with
        // one empty pixel between them. Row 0 has no narrow one and holds the 110 alone. The six
        // rows thus give the widths 10 to 110 in steps of 10.
        const int32_t narrow = row * kWidthStep, y = row * (height + 1);
        if (narrow > 0) list.emplace_back(0, y, narrow, height);
        list.emplace_back(narrow > 0 ? narrow + 1 : 0, y, kWidest - narrow, height);
    }
    // DrawFromTemplate looks a width up with lower_bound, which needs this order.
    std::ranges::sort(list, {}, &type::Rect::Width);
    return list;
}

}  // namespace

void Balloon::MakeTemplate() {
    ClearTemplate();
    // Built aside and moved into place only once it is painted. After a failure HasTemplate finds
    // no image, and balloons are not drawn from here.
    Template made;
    made.seb = LibrarySeb();
    if (!made.seb) return;
    made.height = made.seb->GetBRect(0).Height + made.seb->GetBRect(6).Height;
    made.list = Arrange(made.height + kTailRows);
    // A shared row takes narrow + 1 + (110 - narrow) = 111 pixels, hence kWidest + 1; the rows are
    // as far apart as in Arrange.
    made.image = Image::CreateImage(Image::GetPowerOf2Value(kWidest + 1),
                                    Image::GetPowerOf2Value((made.height + kTailRows + 1) * kRows),
                                    Image::Format::ARGB32, Image::Filter::Point);
    made.image->SetName(u"Balloon");
    made.image->SetAlphaType(Image::ALPHATYPE_ALPHATEST);
    bool isPainted = false;  // Offscreen::Render paints nothing while the forms change
    graphics::Offscreen::Render(made.image, [&](Graphics& g, graphics::Offscreen&) {
        for (const type::Rect& at : made.list)
            DrawTemplate(g, at.X, at.Y, at.Width, made.height);
        return isPainted = true;
    });
    if (isPainted) TheTemplate() = std::move(made);
}

bool Balloon::HasTemplate() {
    const Ref<Image>& image = TheTemplate().image;
    return image && image->GetImage();
}

void Balloon::ClearTemplate() {
    if (TheTemplate().image) TheTemplate().image->Dispose();
    TheTemplate() = {};
}

void Balloon::DrawTemplate(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height) {
    DrawParts(g, *LibrarySeb(), graphics::Rectangle{x, y, x + width, y + height},
              static_cast<float>(x + width / 2), true);
}

bool Balloon::DrawFromTemplate(Graphics& g, const Ref<ui::Seb>& seb, const RectangleF& box) {
    const Template& made = TheTemplate();
    const int32_t width = ToInt(box.Width());
    // The height is compared without the tail rows, as made.height is kept without them. Another
    // Seb or height leaves the drawing to the caller.
    if (!HasTemplate() || seb != made.seb || ToInt(box.Height()) != made.height) return false;
    const auto from = std::ranges::lower_bound(made.list, width, {}, &type::Rect::Width);
    // A width of 47 takes the 50 and is squeezed. 20 finds its own width and is accepted; 23 would
    // have to come from the 30 and is refused, as are widths above 110.
    if (from == made.list.end() || (width <= kMostlyCorners && from->Width != width)) return false;
    g.DrawScaledImage(made.image, box.left, box.top, box.Width(), static_cast<float>(from->Height), from->X,
                      from->Y, from->Width, from->Height);
    return true;
}

}  // namespace tarnwick::velto::teskel::ui
