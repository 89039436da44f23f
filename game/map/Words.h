// The classes of the airport's map by name, and the words of the lower floors that all of them use.
#pragma once

#include "framework/map/CellArea.h"
#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick {

namespace data {
class ChipArea;
class ChipModel;
}  // namespace data
namespace game {
class Human;
}
namespace ui {
class AppData;
}

namespace map {

using java::io::InputStream;
using java::io::OutputStream;
using velto::framework::map::At;
using velto::framework::map::CellsOf;
using velto::framework::map::Footprint;
using velto::framework::map::Grown;
using velto::framework::map::Overlap;
using velto::framework::map::VfBuilding;
using velto::framework::map::VfMap;
using velto::framework::map::VfMapChip;
using velto::teskel::type::Dir;
using velto::teskel::type::Location;
using velto::teskel::type::Point;
using velto::teskel::type::PointF;
using velto::teskel::type::Rect;
using velto::teskel::type::Size;
using velto::teskel::ui::Graphics;
using velto::teskel::util::StreamUtil;

template <class T>
using CellGrid = velto::framework::map::Grid<T>;  // [y][x]

class Building;
class GameMap;
class MapChip;
class RunWay;
class RunwayTemplate;

}  // namespace map
}  // namespace tarnwick
