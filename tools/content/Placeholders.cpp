/*
 * Draws named plates in the size that a resource asks for, one on a canvas of its own or many
 * together on a sheet. PlaceholderSheet::Add finds an area for each frame of a set, remembers it,
 * and returns the lines of source that cut the frames from the sheet. Draw paints what was
 * remembered and takes its size from the areas given out so far, so it belongs after the last Add.
 */
#include "tools/content/Placeholders.h"

#include <algorithm>

namespace tarnwick::content {
namespace {

constexpr int32_t kGap = 1;  // scaled pictures show a little of their neighbours

void DrawFrame(Canvas& canvas, const Palette& palette, const Resource& resource, int32_t frame) {
    const Resource::Look& look = resource.look;
    const Argb ink = palette.Colour("ink", {}, Source("", ""));
    // The frame has no part in this, so all frames of a set share one colour.
    const Argb own = palette.Own(resource.id * 7 + static_cast<int32_t>(resource.archive.size()));
    canvas.Round({0, 0, look.width, look.height}, 2, ink);
    canvas.Round({1, 1, look.width - 2, look.height - 2}, 1, Palette::Shade(own, 2));

    const int32_t room = (look.width - 3) / Canvas::kLetterWidth;
    // A negative room would turn into a huge size_t and let the whole name through.
    std::string name = resource.name.substr(0, static_cast<size_t>(std::max(room, 0)));
    std::replace(name.begin(), name.end(), '_', ' ');
    const auto write = [&](const std::string& text, int32_t y) {
        const int32_t width = static_cast<int32_t>(text.size()) * Canvas::kLetterWidth;
        canvas.Text((look.width + 1 - width) / 2, y, ink, text);
    };
    const bool hasNumber = look.frames > 1 && look.height >= 2 * Canvas::kLetterHeight + 4;
    const int32_t top = (look.height - (hasNumber ? 11 : 5)) / 2;
    write(name, top);
    if (hasNumber) write(std::to_string(frame), top + Canvas::kLetterHeight + 1);
}

}  // namespace

Canvas DrawPlaceholder(const Palette& palette, const Resource& resource) {
    Canvas canvas(resource.look.width, resource.look.height);
    DrawFrame(canvas, palette, resource, 0);
    return canvas;
}

Area PlaceholderSheet::Place(const Resource::Look& look) {
    // Plates 300 wide stand at 0, 301 and 602; a fourth at 903 would pass 1024 and starts a new
    // row.
    if (x_ + look.width > kWidth) {
        x_ = 0;
        y_ += rowHeight_;
        rowHeight_ = 0;
    }
    const Area area{x_, y_, look.width, look.height};
    x_ += look.width + kGap;
    rowHeight_ = std::max(rowHeight_, look.height + kGap);
    return area;
}

std::string PlaceholderSheet::Add(const Resource& set) {
    const Resource::Look& look = set.look;
    std::string source;
    for (int32_t frame = 0; frame < look.frames; ++frame) {
        const Area area = Place(look);
        frames_.push_back({set, frame, area});
        const std::string number = std::to_string(frame);
        const std::string cut = " placeholders " + std::to_string(area.x) + " " + std::to_string(area.y) +
                                " " + std::to_string(area.w) + " " + std::to_string(area.h);
        if (!look.parts.empty()) {
            // The corner is a third of the shorter side, which leaves a middle: 30 x 24 gives 8.
            source +=
                number + " " + look.parts + cut + " " + std::to_string(std::min(area.w, area.h) / 3) + "\n";
            continue;
        }
        for (int32_t layer = 0; layer < look.layers; ++layer)
            source += "layer " + std::to_string(layer) + "\n" + number + cut + " at " +
                      std::to_string(look.x) + " " + std::to_string(look.y) + "\n";
    }
    return source;
}

Canvas PlaceholderSheet::Draw() const {
    // A single row needs only the width it has used.
    Canvas sheet(y_ > 0 ? kWidth : x_, y_ + rowHeight_);
    for (const Frame& frame : frames_) {
        // DrawFrame counts from 0, 0, so the field has to be set first.
        sheet.SetField(frame.area);
        DrawFrame(sheet, palette_, frame.set, frame.number);
    }
    return sheet;
}

}  // namespace tarnwick::content
