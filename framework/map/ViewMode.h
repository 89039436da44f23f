// The projection of a map: a cell lies on the screen at x times XStep plus y times YStep. Everything here is
// in screen units of the map before the camera zooms it.
#pragma once

#include "base/teskel/util/stream/ISerializable.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class ViewMode : public teskel::util::ISerializable {
public:
    enum class Modes : int32_t { Isometric, Diagonal, Top };

    static ViewMode MakeIsometricView(const Size& chipSize, int32_t chipPadding);
    static ViewMode MakeDiagonalView(const Size& chipSize, int32_t upperSideX, int32_t upperSideWidth);
    static ViewMode MakeTopView(const Size& chipSize);  // a diagonal view without shear, not Modes::Top

    Modes Mode = Modes::Isometric;
    Size ChipSize;
    Point XStep;
    Point YStep;
    int32_t upperSideX_ = 0;
    int32_t upperSideWidth_ = 0;
    Point offset_;  // added to a point before it is turned into a cell

    // The top left corner of the chip's picture.
    Point GetCellPosition(int32_t xi, int32_t yi) const {
        return {xi * XStep.X + yi * YStep.X, xi * XStep.Y + yi * YStep.Y};
    }
    PointF GetCellPositionF(float xi, float yi) const;
    Point GetCellCenter(int32_t xi, int32_t yi) const;

    // Cell (0, 0) if the projection can't be inverted, as with a step of 0.
    Location GetCellLocation(float x, float y) const;
    PointF GetCellLocationF(float x, float y) const;  // with fractions in the isometric view

    // Each cell is three by three sub-cells.
    static constexpr int32_t SUB_CELLS = 3;
    Location GetSubCell(const PointF& pos, const Location& loc) const;
    PointF GetGridPosition(const Location& loc, const Location& grid) const;
    PointF GetGridCenter(const Location& loc, const Location& grid) const;

    // Which of the four directions of the map a vector on the screen is nearest to; -1 for no vector.
    int32_t GetDirect(float vx, float vy) const;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;
};

}  // namespace tarnwick::velto::framework::map
