// Frame sets as "chip.sys" has them.
#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/Records.h"
#include "framework/map/ViewMode.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map::data {
namespace {

constexpr int32_t kIntBytes = 4;

// Makes the grid first and then lets read fill each element in place, taking its bytes from the
// stream as it goes.
template <class T, class Read>
Grid<T> ReadGrid(InputStream& stream, int32_t width, int32_t height, int32_t bytesEach, Read read) {
    // The check comes before the grid takes its memory, and its product is made in 64 bits, since
    // 70000 * 70000 would overflow an int32_t.
    CheckCount(stream, int64_t{width} * height, bytesEach);
    Grid<T> grid(width, height);
    std::ranges::for_each(grid, read);
    return grid;
}

// Here id is the place left empty, and behind is the node whose arrival showed the gap. Parent is
// followed without a test, so it has to be set before a set is deserialized; a parent without a
// model gives an empty name.
void ReportMissing(const FrameSet& set, const ChipNode& behind, size_t id) {
    const Ref<ModelCore>& model = set.Parent->Model;
    // ReadNodes has let only Usage and Queue through, so what is not Usage is Queue.
    const String type = behind.Type == NodeType::Usage ? String(u"Usage") : String(u"Queue");
    teskel::util::Log::Info((model ? model->Name() : String()) + u" [" + type + u"] Group[" +
                            String::Of(behind.Group) + u"] Id[" + String::Of(uint64_t{id}) +
                            u"] のノードがデータにありません");
}

// Flattens the nodes into one list, as the file has a single count for both types. Each node
// carries its own Type, Group and Id, from which ReadNodes rebuilds the nesting; empty groups
// behind the last node of a type are not restored.
void WriteNodes(OutputStream& stream, const std::vector<FrameSet::NodeGroups>& nodes) {
    std::vector<ChipNode> all;
    for (const auto& groups : nodes) {
        for (const auto& group : groups)
            all.insert(all.end(), group.begin(), group.end());
    }
    WriteCount(stream, all.size());
    for (const ChipNode& node : all)
        node.Serialize(stream);
}

}  // namespace

// Writes eight values, Type first. Deserialize takes them in the same order, and ReadNodes counts
// on eight when it reads the number of nodes.
void ChipNode::Serialize(OutputStream& stream) const {
    WriteKind(stream, Type);
    for (const int32_t number : {Group, Id, Pos.X, Pos.Y, Pos.H, Dir, Chara})
        StreamUtil::WriteInt(stream, number);
}

void ChipNode::Deserialize(InputStream& stream) {
    Type = ReadKind<NodeType>(stream);
    for (int32_t* number : {&Group, &Id, &Pos.X, &Pos.Y, &Pos.H, &Dir, &Chara})
        *number = StreamUtil::ReadInt(stream);
}

void QueueData::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, Group);
    WriteKind(stream, Point);
    WriteKind(stream, Logic);
    StreamUtil::WriteInt(stream, Interval);
    StreamUtil::WriteInt(stream, PriorityDir);
}

void QueueData::Deserialize(InputStream& stream) {
    Group = StreamUtil::ReadInt(stream);
    Point = ReadKind<QueuePoints>(stream);
    Logic = ReadKind<QueueLogics>(stream);
    Interval = StreamUtil::ReadInt(stream);
    PriorityDir = StreamUtil::ReadInt(stream);
    // Besides the directions from 0 to Dir::END - 1, only -1 passes.
    CheckRecord(PriorityDir >= -1 && PriorityDir < Dir::END, u"the direction of a queue");
}

// The order of the parts is the format, so a part added here needs the same place in Deserialize.
// The sizes of the grids are not written, and the reader has to know them.
void FrameSet::Serialize(OutputStream& stream) const {
    WriteCount(stream, Frame.size());
    for (const auto [first, last] : Frame) {
        StreamUtil::WriteInt(stream, first);
        StreamUtil::WriteInt(stream, last);
    }
    for (const Sides& sides : Route) {
        for (const RouteKind side : sides)
            WriteKind(stream, side);
    }
    for (const int32_t height : Height)
        StreamUtil::WriteInt(stream, height);
    for (const Array<int32_t>& groups : Groups)
        StreamUtil::WriteArray(stream, groups);
    // Counted from Height because Obstacle may be empty: 3 by 2 chips give 6 * SUB_CELLS *
    // SUB_CELLS flags. An empty Obstacle is written as that many false ones, so the part is
    // equally long either way.
    const size_t subCells = Height.Cells().size() * ViewMode::SUB_CELLS * ViewMode::SUB_CELLS;
    for (size_t i = 0; i < subCells; i++)
        StreamUtil::WriteBoolean(stream, !Obstacle.IsEmpty() && Obstacle.Cells()[i]);
    for (const Walls& walls : Borders) {
        for (const bool wall : walls)
            StreamUtil::WriteBoolean(stream, wall);
    }
    WriteNodes(stream, Nodes);
    WriteCount(stream, Queue.size());
    for (const QueueData& queue : Queue)
        queue.Serialize(stream);
    WriteCount(stream, Objects.size());
    for (const auto& object : Objects)
        object->Save(stream);
}

// Both sizes must be those the set was saved with. Nothing in the stream marks the end of a grid,
// so another size would shift all that follows it.
void FrameSet::Deserialize(InputStream& stream, const Size& cells, const Size& routeCells) {
    const auto readInt = [&](int32_t& number) { number = StreamUtil::ReadInt(stream); };
    // Generic, to fill the uint8_t cells of Obstacle as well as the walls of Borders.
    const auto readFlag = [&](auto& flag) { flag = StreamUtil::ReadBoolean(stream); };
    const int32_t w = cells.Width, h = cells.Height;

    Frame.resize(StreamUtil::ReadCount(stream, 2 * kIntBytes));
    for (Range& range : Frame)
        std::ranges::for_each(range, readInt);
    Route = ReadGrid<Sides>(
        stream, routeCells.Width, routeCells.Height, Dir::END * kIntBytes,
        [&](Sides& sides) { std::ranges::generate(sides, [&] { return ReadKind<RouteKind>(stream); }); });
    Height = ReadGrid<int32_t>(stream, w, h, kIntBytes, readInt);
    // Four bytes are the least that a chip takes here: one without groups is just a count of 0.
    Groups = ReadGrid<Array<int32_t>>(stream, w, h, kIntBytes, [&](Array<int32_t>& groups) {
        groups = Array<int32_t>(StreamUtil::ReadCount(stream, kIntBytes));
        std::ranges::for_each(groups, readInt);
    });
    Obstacle = ReadGrid<uint8_t>(stream, w * ViewMode::SUB_CELLS, h * ViewMode::SUB_CELLS, 1, readFlag);
    // A grid with nothing set is given up for an empty one, which Serialize turns back into false
    // flags.
    if (std::ranges::count(Obstacle, 1) == 0) Obstacle = {};
    // One entry more than there are chips each way, with two flags in each.
    Borders = ReadGrid<Walls>(stream, w + 1, h + 1, 2,
                              [&](Walls& walls) { std::ranges::for_each(walls, readFlag); });

    ReadNodes(stream);
    Queue.assign(StreamUtil::ReadCount(stream, 5 * kIntBytes), QueueData(0));
    for (QueueData& queue : Queue)
        queue.Deserialize(stream);
    Objects.resize(StreamUtil::ReadCount(stream, 5 * kIntBytes));
    for (auto& object : Objects) {
        object = New<ChipObject>();
        object->Load(stream);
    }
}

void FrameSet::ReadNodes(InputStream& stream) {
    // One list of groups for each of the two types, indexed by the type's value. Both are there
    // even when the file has no nodes.
    Nodes.assign(2, {});
    for (int32_t count = StreamUtil::ReadCount(stream, 8 * kIntBytes); count > 0; count--) {
        ChipNode node;
        node.Deserialize(stream);
        CheckRecord(node.Type == NodeType::Usage || node.Type == NodeType::Queue, u"the type of a node");
        // These numbers decide how far the vectors below grow and where they are indexed, so they
        // are checked before either happens.
        CheckRecord(node.Group >= 0 && node.Group < kMaxNodes && node.Id >= 0 && node.Id < kMaxNodes,
                    u"the number of a node");
        NodeGroups& groups = Nodes[static_cast<size_t>(node.Type)];
        if (std::ssize(groups) <= node.Group) groups.resize(node.Group + 1);
        std::vector<ChipNode>& group = groups[node.Group];
        // Grows the group until node.Id has a place, and reports each place passed over. With an
        // empty group and Id 2, places 0 and 1 are reported and filled with default nodes, and
        // place 2 is added silently. A node that comes later in the file can still fill a reported
        // place.
        for (; std::ssize(group) <= node.Id; group.emplace_back()) {
            if (std::ssize(group) < node.Id) ReportMissing(*this, node, group.size());
        }
        // A second node with the same type, group and id replaces the first.
        group[node.Id] = node;
    }
}

}  // namespace tarnwick::velto::framework::map::data
