// Works out the light on the chips of a map: one colour for all that stands on a chip, and one for its back
// corner, between which the ground is shaded. The game says what shines, between two brackets:
//
//     light.BeginUpdate(area, dusk);
//     light.SetSurfaceColor(4, 7, Graphics::WHITE);      indoors
//     light.AddPointLight(lamp, 64, 64, 48, 90);
//     light.EndUpdate();
//
// The chips of the area get what a whole new lighting would give them, provided that all lamps that reach
// them are added. The others keep their colours.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "base/teskel/type/Color.h"
#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class LightMap : public Object {
    using Color = teskel::type::Color;

public:
    // Light adds up beyond 255, until it is packed.
    struct ColorElement {
        int32_t a = 0, r = 0, g = 0, b = 0;

        void Set(int32_t red, int32_t green, int32_t blue, int32_t alpha = 255) {
            *this = {alpha, red, green, blue};
        }
        void Set(const ColorElement& other) { *this = other; }
        void Add(int32_t red, int32_t green, int32_t blue) { Set(r + red, g + green, b + blue); }
        void Add(int32_t red, int32_t green, int32_t blue, int32_t alpha) {
            Set(r + red, g + green, b + blue, a + alpha);
        }
        int32_t GetArgbColor();  // also cuts the element itself to 0 to 255
        String ToString() const;
    };

    explicit LightMap(const VfMap& map) : map_(&map) {}
    void ReleaseLinks() { map_ = nullptr; }  // its map goes

    // The cells of the map that a lamp within the area may reach.
    Rect Reach(const Rect& area) const;

    // The area must lie in the map. An update that is open begins anew.
    void BeginUpdate(const Rect& area, int32_t defaultSurfaceColor);
    void BeginUpdate(int32_t defaultSurfaceColor);
    void EndUpdate();

    void SetSurfaceColor(int32_t xi, int32_t yi, int32_t r, int32_t g, int32_t b);
    void SetSurfaceColor(int32_t xi, int32_t yi, Color color) {
        SetSurfaceColor(xi, yi, color.R(), color.G(), color.B());
    }
    // At all four corners of the cell.
    void SetPointColor(int32_t xi, int32_t yi, int32_t r, int32_t g, int32_t b);
    void SetPointColor(int32_t xi, int32_t yi, Color color) {
        SetPointColor(xi, yi, color.R(), color.G(), color.B());
    }
    // Place and radius are units of the screen.
    void AddPointLight(const Point& pos, int32_t r, int32_t g, int32_t b, int32_t radius);
    void AddPointLight(const Point& pos, Color color, int32_t radius) {
        AddPointLight(pos, color.R(), color.G(), color.B(), radius);
    }

    // ---- Shadows, of the lights that are added afterwards

    void AddBorderLine(const Point& p1, const Point& p2) { borderLines_.push_back({p1, p2}); }
    void AddBorderLines(std::span<const int32_t> models);  // along their walls in and beside the area

    // Errors outside an update.
    Grid<ColorElement>& UpdatingSurfaceColor() { return WhileUpdating(surfaceBuffer_); }
    Grid<ColorElement>& UpdatingPointColor() { return WhileUpdating(pointBuffer_); }

private:
    const VfMap& Map() const;
    Grid<ColorElement>& WhileUpdating(Grid<ColorElement>& buffer) const;
    Rect AreaWithRim() const;
    Rect CornersOf(int32_t xi, int32_t yi) const;
    Point BackCorner(const Location& cell) const;
    bool IsShaded(const Point& corner, const Point& light) const;
    void AddWallRuns(Location cell, int32_t along, int32_t length, std::span<const int32_t> models);
    void Light(VfMapChip& chip);

    const VfMap* map_;
    bool beginUpdate_ = false;
    Rect updateArea_;
    Grid<ColorElement> surfaceBuffer_;
    Grid<ColorElement> pointBuffer_;  // at the back corner of each cell
    Color defaultColor_;
    std::vector<std::array<Point, 2>> borderLines_;
};

}  // namespace tarnwick::velto::framework::map
