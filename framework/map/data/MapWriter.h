// Makes the entries of a map folder's archive, which VfMap::Load reads.
//
//     pack.Add(u"setting.sys", MapWriter::Setting(entry));
//     pack.Add(u"map00.mab", MapWriter::Body(cells));
#pragma once

#include <map>
#include <vector>

#include "base/Array.h"
#include "framework/map/Grid.h"
#include "framework/map/data/MapSetting.h"

namespace tarnwick::velto::framework::map::data {

class MapWriter {
public:
    struct Piece {
        int32_t ModelId, Frame;
    };
    // The top first. A building is the top of its anchor's stack.
    using Stack = std::vector<Piece>;

    static Bytes Setting(const MapSetting::Entry& entry);                           // "setting.sys"
    static Bytes Structures(const std::map<int32_t, Ref<ChipStructure>>& byModel);  // "chip.sys"
    static Bytes MergeSets(const std::vector<Ref<MergeChipSet>>& sets);             // "merge.sys"
    static Bytes Body(const Grid<Stack>& cells);                                    // a map, without stages
};

}  // namespace tarnwick::velto::framework::map::data
