// A family of models that join up with their neighbours, such as fences: for each pattern of neighbours the
// frame to show. The families of a folder stand in its "merge.sys".
#pragma once

#include <array>
#include <vector>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

class MergeChipSet : public Object {
public:
    static constexpr int32_t PATTERNS = 49;                         // 0 is the lone piece
    using Pattern = std::array<std::array<bool, 3>, 3>;             // [y][x], the piece itself in the middle
    using Around = std::array<std::array<const VfMapChip*, 3>, 3>;  // [x][y]; null outside the map

    static std::vector<Ref<MergeChipSet>>& Data(const String& folder);
    static void LoadAll(const String& folder, JarInflater& archive);

    static const std::array<Pattern, PATTERNS>& GetPatterns();
    // Files name a pattern by its key: bit 5 y + x for each of its cells.
    static int32_t GetKeyFromId(int32_t id);
    static int32_t GetIdFromKey(int32_t key);  // -1 when there is no such pattern

    explicit MergeChipSet(const String& folder);

    String folder_;
    int32_t id_ = 0;
    String name_ = u"";
    std::vector<int32_t> modelIds_;
    std::array<int32_t, PATTERNS> frames_;  // -1 where it has none

    // Whether a layer of the chip (-1: its building) is of this family, and what it should show then. The
    // pattern with the most neighbours wins, and beyond the edge of the map everything joins.
    bool Merge(const VfMap& map, const VfMapChip& target, int32_t layer, const Around& around,
               int32_t& modelId, int32_t& frame) const;
    void ErrorCheck();  // drops the models and frames that can't be drawn

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

}  // namespace tarnwick::velto::framework::map::data
