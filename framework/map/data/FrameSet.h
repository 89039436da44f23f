// The build of a model in some of its frames: where one can walk, how high it is, its walls, where agents
// stay and queue, and what moves on it. Known to the game as ChipStructure::FrameSet. All grids are [y][x].
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "base/Array.h"
#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

enum class RouteType : int32_t {
    Custom,  // the routes that the archive has; the others follow from the model's size
    Move,    // open on all sides
    Stop,    // free to leave and slow inside; what lies beneath says whether one can enter
    None     // what lies beneath decides
};
enum class NodeType : int32_t { Usage, Queue };
enum class QueuePoints : int32_t { Outside, Node };
enum class QueueLogics : int32_t { Auto, Meandering, Straight };

// A place where an agent stays or waits.
struct ChipNode {
    NodeType Type = NodeType::Usage;
    int32_t Group = 0;
    int32_t Id = 0;
    Point Pos;  // from the screen position of the building's anchor chip
    int32_t Dir = 0;
    int32_t Chara = 0;

    ChipNode Clone() const;  // with Chara -1
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

// How a group's queue goes on behind its last node.
struct QueueData {
    explicit QueueData(int32_t group) : Group(group) {}

    int32_t Group;
    QueuePoints Point = QueuePoints::Outside;
    QueueLogics Logic = QueueLogics::Meandering;
    int32_t Interval = 6;
    int32_t PriorityDir = -1;

    QueueData Clone() const { return *this; }
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

// One place of a queue that is laid out cell by cell.
struct QueueNode {
    int32_t group_ = 0, x_ = 0, y_ = 0, dir_ = 0, index_ = 0;
};

class FrameSet {
public:
    using Range = std::array<int32_t, 2>;  // first and last frame
    using Sides = std::array<RouteKind, Dir::END>;
    using Walls = std::array<bool, 2>;                      // of a cell, towards x - 1 and towards y - 1
    using NodeGroups = std::vector<std::vector<ChipNode>>;  // [group][id]

    explicit FrameSet(ChipStructure* parent) : Parent(parent) {}
    // For all frames: flat, without walls, and barred on every side.
    FrameSet(ChipStructure* parent, const Size& cells);

    ChipStructure* Parent;
    std::vector<Range> Frame;
    // Leaving each cell by each side. A ring of cells around the model tells about entering it, so the
    // model's first cell is [1][1].
    Grid<Sides> Route;
    Grid<int32_t> Height;
    Grid<Array<int32_t>> Groups;    // who may enter each cell; where it is empty the model tells
    Grid<uint8_t> Obstacle;         // of sub-cells; empty when nothing is in the way
    Grid<Walls> Borders;            // a row and a column more than the model, for its front edges
    std::vector<NodeGroups> Nodes;  // by NodeType: both or neither
    std::vector<QueueData> Queue;
    std::vector<Ref<ChipObject>> Objects;  // each building gets copies of them

    Size Cells() const { return {Height.Width(), Height.Height()}; }
    const NodeGroups& UsageNodes() const { return At(Nodes, 0); }
    const NodeGroups& QueueNodes() const { return At(Nodes, 1); }
    int32_t GetMoveRouteNum() const;  // how many sides can be walked; counted once
    void DeriveRoutes(RouteType type);

    FrameSet Clone() const;
    FrameSet MakeFlip() const;
    FrameSet MakeRotate(int32_t rot) const;  // quarter turns; the objects are left out
    // The same, made once and kept.
    const FrameSet& Flipped() const;
    const FrameSet& Rotated(int32_t rot) const;

    // As "chip.sys" has it. The reader is told the sizes that stand before all sets of a structure.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream, const Size& cells, const Size& routeCells);

private:
    void ReadNodes(InputStream& stream);
    void CopyPlacesMirrored(const FrameSet& from);

    mutable int32_t moveRouteNum_ = -1;
    mutable std::unique_ptr<FrameSet> flipped_;
    mutable std::array<std::unique_ptr<FrameSet>, Dir::END> rotated_;
};

}  // namespace tarnwick::velto::framework::map::data
