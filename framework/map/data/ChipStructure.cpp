/*
 * Loads the structures of a folder's models and finds the frame set that serves a given frame.
 * LoadAll builds a new list from the archive, fills its gaps with defaults and replaces the
 * folder's list at the end. GetFrameSet picks a stored set by its ranges; unless that was made for
 * the single frame, Oriented then answers with it or with a mirrored or turned set that a stored
 * one keeps. The results point into Frames or what its sets own, so they end when Deserialize
 * clears them.
 */
#include "framework/map/data/ChipStructure.h"

#include <algorithm>

#include "base/common/ver/ToolVersions.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/Records.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/MapSetting.h"
#include "framework/map/data/ModelCore.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using teskel::ui::Seb;

const FrameSet::Range* RangeWith(const FrameSet& set, int32_t frame) {
    const auto found = std::ranges::find_if(
        set.Frame, [&](const FrameSet::Range& range) { return range[0] <= frame && frame <= range[1]; });
    return found == set.Frame.end() ? nullptr : &*found;
}

// The record was written for a model of another size: its places and objects are still worth having.
void ReplaceGrids(FrameSet& set, FrameSet with) {
    // The five grids go together, because Cells() takes the size from Height alone and the others
    // must fit it. Frame, Nodes, Queue and Objects stay as read.
    set.Route = std::move(with.Route);
    set.Height = std::move(with.Height);
    set.Groups = std::move(with.Groups);
    set.Obstacle = std::move(with.Obstacle);
    set.Borders = std::move(with.Borders);
}

}  // namespace

std::vector<Ref<ChipStructure>>& ChipStructure::Data(const String& folder) {
    return MapFolder::Of(folder).Structures;
}

void ChipStructure::LoadAll(const String& folder, JarInflater& archive) {
    MapFolder& home = MapFolder::Of(folder);
    const auto setting = New<MapSetting>();
    setting->Load(archive);

    std::vector<Ref<ChipStructure>> structures(home.Cores.size());
    if (const auto stream = common::ver::ToolVersions::MapEditor().OpenRead(archive, u"chip.sys")) {
        for (int32_t count = StreamUtil::ReadCount(*stream, sizeof(int32_t)); count > 0; count--) {
            const int32_t id = StreamUtil::ReadInt(*stream);
            const auto structure = New<ChipStructure>(home.HasModel(id) ? home.Cores[id] : nullptr, setting);
            // A record for an unknown id has to be read too, since the next one begins where it
            // ends; having no model, it is then dropped. If an id comes twice, the later record
            // wins.
            structure->Deserialize(*stream);
            if (structure->Model) structures[id] = structure;
        }
    }
    for (size_t id = 0; id < structures.size(); id++) {
        if (home.Cores[id] && !structures[id]) structures[id] = New<ChipStructure>(home.Cores[id], setting);
    }
    home.Structures = std::move(structures);
}

Location ChipStructure::GetRotateLocation(int32_t rot, const Location& location, int32_t width,
                                          int32_t height) {
    return util::VfUtil::GetRotateLocation(rot, location, width, height);
}

ChipStructure::ChipStructure(const Ref<ModelCore>& model, const Ref<MapSetting>& setting)
    : Setting(setting), Model(model) {
    if (!model) return;
    Folder = model->folder_;
    Frames.push_back(DefaultSet());
}

FrameSet ChipStructure::DefaultSet() {
    return Model ? FrameSet(this, Model->size_) : FrameSet(this);
}

void ChipStructure::SetType(RouteType type) {
    type_ = type;
    if (!Model) return;
    for (FrameSet& set : Frames)
        set.DeriveRoutes(type);
}

const FrameSet* ChipStructure::GetFrameSet(int32_t frame) const {
    if (Frames.empty()) return nullptr;
    size_t index = 0;
    for (size_t i = Frames.size(); i-- > 0;) {
        const FrameSet::Range* range = RangeWith(Frames[i], frame);
        if (!range) continue;
        if ((*range)[0] == (*range)[1]) return &Frames[i];  // made for this very frame, as it stands
        index = i;
        break;
    }
    const int32_t plain = Seb::GetRemoveFlipFrame(frame);
    // Runs on after a match, so the lowest set from 1 up that holds the plain frame wins, even
    // over the index found above. With sets for 0 to 999, 4 to 7 and 6 to 9, the unmirrored frame
    // 6 finds set 2 above and ends with set 1. Set 0 remains when neither loop finds one.
    for (size_t i = Frames.size() - 1; i >= 1; i--) {
        if (RangeWith(Frames[i], plain)) index = i;
    }
    return &Oriented(Frames[index], frame);
}

const FrameSet& ChipStructure::Oriented(const FrameSet& stored, int32_t frame) const {
    // The plain frame goes through GetFrameSet again, so it gets its own set and turn before it is
    // mirrored. It has no flip mark left, so this happens once.
    if (Seb::IsFlipFrame(frame)) {
        // A frame that is turned already stays turned in the mirror: its grids must keep their shape.
        const FrameSet& plain = *GetFrameSet(Seb::GetRemoveFlipFrame(frame));
        return plain.Flipped().Cells() == Model->GetSize(frame) ? plain.Flipped() : plain;
    }
    if (!Model->rotation_) return stored;
    if (IsFlip(frame)) return stored.Flipped();
    const int32_t rotation = Model->GetRotation(frame), base = Model->GetRotationBase();
    // The difference can be negative: from base 3 to rotation 0 it is -3, which Rotated takes as
    // one quarter turn.
    return rotation == base || rotation == -1 ? stored : stored.Rotated(rotation - base);
}

bool ChipStructure::IsFlip(int32_t frame) const {
    if (Seb::IsFlipFrame(frame)) return true;
    // With a single set and at most two directions a turned frame counts as mirrored. Oriented
    // then uses Flipped, which has copies of the objects, and not Rotated, which has none.
    return Frames.size() == 1 && Model->GetRotationNum() <= 2 && Model->GetRotationBase() != -1 &&
           Model->IsTurned(frame);
}

void ChipStructure::Serialize(OutputStream& stream) const {
    WriteKind(stream, type_);
    StreamUtil::WriteBoolean(stream, Passing);
    StreamUtil::WriteBoolean(stream, InPriority);
    StreamUtil::WriteInt(stream, UsageCapacity);
    WriteKind(stream, BlindStyle);
    // A set of 3x2 cells writes 3, 2 and then 5, 4, the size of Route with its ring. Deserialize
    // needs both pairs before it can read the sets.
    const Size cells = Frames.empty() ? Size() : Frames.front().Cells();
    for (const int32_t number :
         {BlindX, BlindY, BlindW, BlindH, cells.Width, cells.Height, cells.Width + 2, cells.Height + 2})
        StreamUtil::WriteInt(stream, number);
    WriteCount(stream, Frames.size());
    for (const FrameSet& set : Frames)
        set.Serialize(stream);
}

void ChipStructure::Deserialize(InputStream& stream) {
    type_ = ReadKind<RouteType>(stream);
    Passing = StreamUtil::ReadBoolean(stream);
    InPriority = StreamUtil::ReadBoolean(stream);
    UsageCapacity = StreamUtil::ReadInt(stream);
    BlindStyle = ReadKind<BlindStyles>(stream);
    for (int32_t* number : {&BlindX, &BlindY, &BlindW, &BlindH})
        *number = StreamUtil::ReadInt(stream);
    const Size cells = ReadCellSize(stream);
    const Size routeCells = ReadCellSize(stream);

    Frames.clear();
    for (int32_t count = StreamUtil::ReadCount(stream, 4 * sizeof(int32_t)); count > 0; count--) {
        FrameSet& set = Frames.emplace_back(this);
        // Read in full even if the size doesn't fit the model, as the next set follows in the
        // stream. After that the grids are replaced and the routes derived from type_, which must
        // have been read by then; with Custom they stay as DefaultSet made them.
        set.Deserialize(stream, cells, routeCells);
        if (Model && Model->size_ == cells) continue;
        ReplaceGrids(set, DefaultSet());
        set.DeriveRoutes(type_);
    }
}

}  // namespace tarnwick::velto::framework::map::data
