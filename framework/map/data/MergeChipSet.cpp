/*
 * Picks the model and frame that a piece shows from the neighbours it joins up with. The 49 drawn
 * patterns are turned into bit keys at compile time, and a sorted order of them puts those with
 * the most cells first. Merge builds a key of the same form from the chips around the target and
 * takes the first pattern that fits into it and has a frame. Files hold these keys too, and
 * loading maps them back to the places in the table.
 */
#include "framework/map/data/MergeChipSet.h"

#include <algorithm>
#include <bit>
#include <numeric>

#include "base/common/ver/ToolVersions.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map::data {
namespace {

// The rows above, beside and below the piece.
constexpr std::array<const char*, MergeChipSet::PATTERNS> PATTERN_SOURCE = {
    "000 010 000", "010 010 000", "000 011 000", "000 010 010", "000 110 000", "001 010 000", "000 010 001",
    "000 010 100", "100 010 000", "010 011 000", "000 011 010", "000 110 010", "010 110 000", "010 010 010",
    "000 111 000", "010 111 000", "010 011 010", "000 111 010", "010 110 010", "011 011 000", "000 011 011",
    "000 110 110", "110 110 000", "010 111 010", "011 111 000", "011 011 010", "010 011 011", "000 111 011",
    "010 110 110", "000 111 110", "110 111 000", "110 110 010", "111 111 000", "011 011 011", "000 111 111",
    "110 110 110", "011 111 010", "010 111 011", "010 111 110", "110 111 010", "111 111 010", "011 111 011",
    "010 111 111", "110 111 110", "111 111 011", "011 111 111", "110 111 111", "111 111 110", "111 111 111"};

constexpr Rect kBlock(0, 0, 3, 3);

// Five bits to a row, of which three are used. The middle cell is 1 << 6 = 64, and the one above
// it is 1 << 1 = 2.
constexpr int32_t Bit(int32_t x, int32_t y) {
    return 1 << (y * 5 + x);
}

// A row takes four characters with its space, hence y * 4 + x. Pattern 1, "010 010 000", gives 2 +
// 64 = 66, and pattern 0 gives 64.
constexpr auto kKeys = [] {
    std::array<int32_t, MergeChipSet::PATTERNS> keys{};
    for (size_t id = 0; id < keys.size(); id++) {
        for (const auto [x, y] : CellsOf(kBlock))
            keys[id] |= PATTERN_SOURCE[id][y * 4 + x] == '1' ? Bit(x, y) : 0;
    }
    return keys;
}();
// The last pattern has all nine cells set, so its key, 7399, serves as the mask of the bits in
// use. It has to stay last in PATTERN_SOURCE.
constexpr int32_t kAllBits = kKeys.back();

// The fullest first, and equals by their ids.
constexpr auto PatternOrder = [] {
    // The count of cells is negated so that an ascending sort puts the fullest first, and the id
    // decides between equals. Pattern 0 has a single cell and so comes last.
    std::array<int32_t, MergeChipSet::PATTERNS> order{};
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {},
                      [](int32_t id) { return std::pair(-std::popcount<uint32_t>(kKeys[id]), id); });
    return order;
}();

// A model without a Seb has 0 frames, which rules out every frame for it.
int32_t FrameCount(const ModelCore& model) {
    const auto seb = model.GetSeb();
    return seb ? seb->Length() : 0;
}

// The key of all neighbours that join the model.
int32_t Joining(const MergeChipSet& set, const VfMap& map, int32_t modelId,
                const MergeChipSet::Around& around) {
    const auto joins = [&](const VfMapChip& chip) {
        // Layer -1 stands for the building and is asked only when the chip has one. One layer that
        // joins is enough.
        for (int32_t layer = chip.Building() ? -1 : 0; layer < chip.Length(); layer++) {
            if (map.OnMapChipMergeVerification(set, modelId, MergeVerifyType::Around, chip, layer))
                return true;
        }
        return false;
    };
    int32_t key = 0;
    for (const auto [x, y] : CellsOf(kBlock)) {
        // The middle is set without looking at its chip, as each pattern contains it. The test for
        // null has to come before the chip is followed. Note that around is indexed by x first,
        // unlike Pattern.
        if ((x == 1 && y == 1) || !around[x][y] || joins(*around[x][y])) key |= Bit(x, y);
    }
    return key;
}

}  // namespace

std::vector<Ref<MergeChipSet>>& MergeChipSet::Data(const String& folder) {
    return MapFolder::Of(folder).MergeSets;
}

void MergeChipSet::LoadAll(const String& folder, JarInflater& archive) {
    const auto stream = common::ver::ToolVersions::MapEditor().OpenRead(archive, u"merge.sys");
    // A folder may do without merge sets.
    if (!stream) return;
    std::vector<Ref<MergeChipSet>> sets(StreamUtil::ReadCount(*stream, 4 * sizeof(int32_t)));
    for (auto& set : sets) {
        set = New<MergeChipSet>(folder);
        set->Deserialize(*stream);
    }
    // Appended only after all sets have been read, so an exception on the way leaves the folder's
    // list as it was.
    Data(folder).insert(Data(folder).end(), sets.begin(), sets.end());
}

const std::array<MergeChipSet::Pattern, MergeChipSet::PATTERNS>& MergeChipSet::GetPatterns() {
    static constexpr auto patterns = [] {
        std::array<Pattern, PATTERNS> flags{};
        for (size_t id = 0; id < flags.size(); id++) {
            for (const auto [x, y] : CellsOf(kBlock))
                flags[id][y][x] = (kKeys[id] & Bit(x, y)) != 0;
        }
        return flags;
    }();
    return patterns;
}

int32_t MergeChipSet::GetKeyFromId(int32_t id) {
    return At(kKeys, id);
}

int32_t MergeChipSet::GetIdFromKey(int32_t key) {
    // Bits outside the 3 by 3 block are ignored: 74 is 64 + 8 + 2, and without the 8 it is 66,
    // which is pattern 1.
    const auto found = std::ranges::find(kKeys, key & kAllBits);
    return found == kKeys.end() ? -1 : static_cast<int32_t>(found - kKeys.begin());
}

MergeChipSet::MergeChipSet(const String& folder) : folder_(folder) {
    frames_.fill(-1);
}

// Tries the models in their order and returns the first that accepts the target and has a fitting
// frame. When it returns false, modelId is -1 and frame is 0.
bool MergeChipSet::Merge(const VfMap& map, const VfMapChip& target, int32_t layer, const Around& around,
                         int32_t& modelId, int32_t& frame) const {
    modelId = -1;
    frame = 0;
    // Without a frame for the lone piece the whole family is out of use, whatever other frames it
    // has.
    if (frames_[0] == -1) return false;
    for (const int32_t model : modelIds_) {
        if (!map.OnMapChipMergeVerification(*this, model, MergeVerifyType::Target, target, layer)) continue;
        const int32_t joining = Joining(*this, map, model, around);
        const int32_t frameCount = FrameCount(*map.Folder().Core(model));
        for (const int32_t pattern : PatternOrder) {
            // A pattern is passed over when it has no frame in this model or needs a neighbour
            // that doesn't join. With joining neighbours above and to the right the key is 2 + 64
            // + 128 = 194, so pattern 9 wins; if that has no frame, pattern 1 with key 66 is next.
            // Extra neighbours that join don't stand in the way.
            if (frames_[pattern] < 0 || frames_[pattern] >= frameCount || (kKeys[pattern] & ~joining))
                continue;
            modelId = model;
            frame = frames_[pattern];
            return true;
        }
    }
    return false;
}

// Merge follows each id to its core without a test for null, so ids without a model have to go
// first.
void MergeChipSet::ErrorCheck() {
    const MapFolder& home = MapFolder::Of(folder_);
    std::erase_if(modelIds_, [&](int32_t id) { return !home.HasModel(id); });
    if (modelIds_.empty()) frames_.fill(-1);
    for (const int32_t id : modelIds_) {
        const int32_t frameCount = FrameCount(*home.Cores[id]);
        // Runs for each model, so a frame stays only if all of them have it: models with 49 and 16
        // frames leave the frames up to 15.
        std::ranges::replace_if(
            frames_, [&](int32_t frame) { return frame >= frameCount; }, -1);
    }
}

void MergeChipSet::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, id_);
    StreamUtil::WriteString(stream, name_);
    WriteCount(stream, modelIds_.size());
    for (const int32_t id : modelIds_)
        StreamUtil::WriteInt(stream, id);
    // The count must match the pairs written below, which leave out the patterns at -1.
    WriteCount(stream, PATTERNS - std::ranges::count(frames_, -1));
    for (int32_t id = 0; id < PATTERNS; id++) {
        if (frames_[id] == -1) continue;
        // The key ties the frame to the shape of the pattern and not to its place in
        // PATTERN_SOURCE.
        StreamUtil::WriteInt(stream, kKeys[id]);
        StreamUtil::WriteInt(stream, frames_[id]);
    }
}

// Meant for a new set: patterns that the file doesn't name keep the -1 from the constructor.
void MergeChipSet::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadInt(stream);
    name_ = StreamUtil::ReadString(stream);
    modelIds_.resize(StreamUtil::ReadCount(stream, sizeof(int32_t)));
    for (int32_t& id : modelIds_)
        id = StreamUtil::ReadInt(stream);
    for (int32_t count = StreamUtil::ReadCount(stream, 2 * sizeof(int32_t)); count > 0; count--) {
        const int32_t id = GetIdFromKey(StreamUtil::ReadInt(stream));
        // Read even when the key is unknown, or the next key would be taken from the wrong place.
        const int32_t frame = StreamUtil::ReadInt(stream);
        if (id != -1) frames_[id] = frame;
    }
}

}  // namespace tarnwick::velto::framework::map::data
