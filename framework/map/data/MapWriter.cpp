/*
 * Builds each entry of a map folder's archive in memory and hands it back as bytes. The streams
 * come from ToolVersions::MapEditor(), which MapSetting and MergeChipSet also use to open their
 * entries, so both sides have to change together. The methods share no state and can be called in
 * any order.
 */
#include "framework/map/data/MapWriter.h"

#include "base/common/ver/ToolVersions.h"
#include "framework/map/Records.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MergeChipSet.h"

namespace tarnwick::velto::framework::map::data {

using common::ver::ToolVersions;

Bytes MapWriter::Setting(const MapSetting::Entry& entry) {
    auto stream = ToolVersions::MapEditor().OpenWrite();
    entry.Write(stream);
    return stream.ToByteArray();
}

Bytes MapWriter::Structures(const std::map<int32_t, Ref<ChipStructure>>& byModel) {
    auto stream = ToolVersions::MapEditor().OpenWrite();
    WriteCount(stream, byModel.size());
    // The map yields its models by rising id. Each structure is followed without a test, so none
    // may be null.
    for (const auto& [modelId, structure] : byModel) {
        StreamUtil::WriteInt(stream, modelId);
        structure->Serialize(stream);
    }
    return stream.ToByteArray();
}

Bytes MapWriter::MergeSets(const std::vector<Ref<MergeChipSet>>& sets) {
    auto stream = ToolVersions::MapEditor().OpenWrite();
    WriteCount(stream, sets.size());
    for (const auto& set : sets)
        set->Serialize(stream);
    return stream.ToByteArray();
}

Bytes MapWriter::Body(const Grid<Stack>& cells) {
    auto stream = ToolVersions::MapEditor().OpenWrite();
    StreamUtil::WriteInt(stream, cells.Width());
    StreamUtil::WriteInt(stream, cells.Height());
    StreamUtil::WriteByte(stream, 0);
    for (const Stack& stack : cells) {
        // The number of layers goes into a single byte, so it is checked before it is written. A
        // stack that is too high ends the whole call, and no bytes are returned.
        if (std::ssize(stack) > kMaxLayers) throw ArgumentException(u"too many layers on one chip");
        StreamUtil::WriteByte(stream, static_cast<int32_t>(stack.size()));
        // Two shorts for each piece, top first as in the stack: two pieces take 1 + 2 * 4 = 9
        // bytes with their count. An empty stack is just the count of 0.
        for (const auto [modelId, frame] : stack) {
            StreamUtil::WriteShort(stream, modelId);
            StreamUtil::WriteShort(stream, frame);
        }
    }
    return stream.ToByteArray();
}

}  // namespace tarnwick::velto::framework::map::data
