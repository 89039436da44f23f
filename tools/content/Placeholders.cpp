#include "tools/content/Placeholders.h"

#include <algorithm>

namespace tarnwick::content {
namespace {

constexpr int32_t kCellWidth = 60, kCellHeight = 30;
constexpr int32_t kGap = 1;  // scaled pictures show a little of their neighbours

constexpr const char* kMapArchives[] = {"chip", "chip2", "season_chip", "chart_chip", "build", "lamp"};

struct Colours {
    Argb plain, light, dark, ink;
};

Colours ChooseColours(const Palette& palette, const Resource& resource) {
    const Source source("", "");
    const Argb plain = palette.Own(resource.id * 7 + static_cast<int32_t>(resource.archive.size()));
    return {plain, Palette::Shade(plain, 2), Palette::Shade(plain, -1), palette.Colour("ink", {}, source)};
}

bool StandsOnMap(const Resource& resource) {
    const auto* end = std::end(kMapArchives);
    return resource.kind == "set" && resource.look.width == kCellWidth &&
           resource.look.height >= kCellHeight &&
           std::find(std::begin(kMapArchives), end, resource.archive) != end;
}

bool IsFigure(const Resource::Look& look) {
    return look.height >= 24 && look.height <= 48 && look.width < look.height && look.x == -look.width / 2 &&
           look.y == -look.height;
}

void DrawCell(Canvas& canvas, const Resource::Look& look, const Colours& colours) {
    const double top = look.height - kCellHeight, middle = kCellWidth / 2, floor = look.height;
    const double right = kCellWidth, half = kCellHeight / 2;
    if (top > 0) {
        canvas.Polygon({{0, half}, {middle, kCellHeight}, {middle, floor}, {0, top + half}}, colours.dark);
        canvas.Polygon({{right, half}, {right, top + half}, {middle, floor}, {middle, kCellHeight}},
                       Palette::Shade(colours.plain, -2));
    }
    canvas.Polygon({{middle, 0}, {right, half}, {middle, kCellHeight}, {0, half}}, colours.light);
}

void DrawFigure(Canvas& canvas, const Resource::Look& look, const Colours& colours) {
    const int32_t head = look.width * 3 / 4;
    canvas.Round({1, head - 2, look.width - 2, look.height - head + 1}, 3, colours.plain);
    canvas.Ellipse({(look.width - head) / 2, 1, head, head}, colours.light);
    canvas.Outline(colours.ink);
}

void DrawPlate(Canvas& canvas, const Resource::Look& look, const Colours& colours) {
    canvas.Round({0, 0, look.width, look.height}, 2, colours.ink);
    canvas.Round({1, 1, look.width - 2, look.height - 2}, 1, colours.light);
}

// As much of the name as there is room for, and the number of the frame below it.
void Label(Canvas& canvas, const Resource& resource, int32_t frame, const Colours& colours) {
    const Resource::Look& look = resource.look;
    const bool isCell = StandsOnMap(resource);
    const int32_t room = (isCell ? kCellWidth / 2 : look.width - 3) / Canvas::kLetterWidth;
    std::string name = resource.name.substr(0, static_cast<size_t>(std::max(room, 0)));
    std::replace(name.begin(), name.end(), '_', ' ');
    const auto middle = [&](const std::string& text) {
        return (look.width + 1 - static_cast<int32_t>(text.size()) * Canvas::kLetterWidth) / 2;
    };
    const bool hasNumber = look.frames > 1 && look.height >= 2 * Canvas::kLetterHeight + 4;
    const int32_t top = isCell ? (hasNumber ? 9 : 12) : (look.height - (hasNumber ? 11 : 5)) / 2;
    canvas.Text(middle(name), top, colours.ink, name);
    const std::string number = std::to_string(frame);
    if (hasNumber) canvas.Text(middle(number), top + Canvas::kLetterHeight + 1, colours.ink, number);
}

void DrawFrame(Canvas& canvas, const Palette& palette, const Resource& resource, int32_t frame) {
    const Colours colours = ChooseColours(palette, resource);
    if (StandsOnMap(resource)) {
        DrawCell(canvas, resource.look, colours);
    } else if (IsFigure(resource.look)) {
        DrawFigure(canvas, resource.look, colours);
    } else {
        DrawPlate(canvas, resource.look, colours);
    }
    Label(canvas, resource, frame, colours);
}

}  // namespace

Canvas DrawPlaceholder(const Palette& palette, const Resource& resource) {
    Canvas canvas(resource.look.width, resource.look.height);
    DrawFrame(canvas, palette, resource, 0);
    return canvas;
}

Area PlaceholderSheet::Place(const Resource::Look& look) {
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
    Canvas sheet(y_ > 0 ? kWidth : x_, y_ + rowHeight_);
    for (const Frame& frame : frames_) {
        sheet.SetField(frame.area);
        DrawFrame(sheet, palette_, frame.set, frame.number);
    }
    return sheet;
}

}  // namespace tarnwick::content
