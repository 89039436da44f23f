// The classes of the chip map by name, and the words of the base library that all of them use.
#pragma once

#include <cstdint>

#include "base/Ref.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/type/Size.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::velto::teskel::ui {
class Graphics;
class Id;
class Image;
class ResourceManager;
class Seb;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::teskel::util {
class JarInflater;
class StreamUtil;
}  // namespace tarnwick::velto::teskel::util

namespace tarnwick::velto::framework::map {

using java::io::InputStream;
using java::io::OutputStream;
using teskel::type::Dir;
using teskel::type::Location;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::type::Rect;
using teskel::type::Size;
using teskel::ui::Graphics;
using teskel::util::JarInflater;
using teskel::util::StreamUtil;

class Cursor;
class Door;
class LightMap;
class MapLot;
class VfBuilding;
class VfBuildingExtension;
class VfFloor;
class VfMap;
class VfMapChip;
class VfStage;
class ViewMode;

namespace data {
class ChipObject;
class ChipRotation;
class ChipStructure;
class FrameSet;
class MapFolder;
class MapSetting;
class MergeChipSet;
class ModelCore;
class RenderContents;
struct ChipNode;
struct QueueData;
}  // namespace data

namespace objects {
class MapObject;
}

namespace route {
class RouteGroup;
class RouteMap;
}  // namespace route

// Plain: what lies lower on the screen is nearer. Delux: every cell has a band of depths of its own.
enum class DepthModes : int32_t { Plain, Delux };
enum class DepthLayer : int32_t { Under, Back, Normal, Top };

// How the light of a chip colours a model: not at all, as a whole, or corner by corner (Point2: also the
// sides of what is higher than a chip).
enum class ShadeStyles : int32_t { None, Surface, Point, Point2 };

// What a step over a side of a cell costs: barred, the model's own cost, ten times that, whatever lies
// beneath, twenty times.
enum class RouteKind : int32_t { Stop, Move, Harf, None, Weak };

// Does a layer take the models of a merge set? Does a neighbour join them?
enum class MergeVerifyType : int32_t { Target, Around };
namespace data {
using map::MergeVerifyType;
}

// The cells that something of this size covers. Its anchor is the cell with the largest x and y.
constexpr Rect Footprint(int32_t xi, int32_t yi, const Size& size) {
    return {xi - size.Width + 1, yi - size.Height + 1, size.Width, size.Height};
}

}  // namespace tarnwick::velto::framework::map
