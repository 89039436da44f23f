/*
 * Turns the stored entry of a folder into the settings that its maps use, and writes and reads the
 * shorter form that goes with a saved map. Load reads a whole Entry and builds the view from its
 * chip size and padding. Deserialize takes a finished view instead and leaves the queue distances
 * as they are. Both pass the depth marker through the same correction.
 */
#include "framework/map/data/MapSetting.h"

#include "base/common/ver/ToolVersions.h"
#include "framework/map/Records.h"

namespace tarnwick::velto::framework::map::data {
namespace {

// A marker of -1000 puts a part beneath everything, so that value can't be the one that marks nothing.
int32_t UsableIgnoreDepth(int32_t depth) {
    return depth == -1000 ? -999 : depth;
}

}  // namespace

std::optional<ViewMode> MapSetting::Entry::MakeView() const {
    switch (View) {
        case Views::Isometric:
            return map::ViewMode::MakeIsometricView(ChipSize, ChipPadding);
        case Views::Diagonal:
            return map::ViewMode::MakeDiagonalView(ChipSize, 0, 0);
        case Views::Top:
            return map::ViewMode::MakeTopView(ChipSize);
    }
    // Reached when the stored number matches none of the three views.
    return std::nullopt;
}

void MapSetting::Entry::Write(OutputStream& stream) const {
    WriteKind(stream, View);
    WriteKind(stream, DepthMode);
    for (const int32_t number :
         {ChipSize.Width, ChipSize.Height, ChipPadding, IgnoreDepth, QStriahgt, QMeandering})
        StreamUtil::WriteInt(stream, number);
}

void MapSetting::Entry::Read(InputStream& stream) {
    View = ReadKind<Views>(stream);
    DepthMode = ReadKind<DepthModes>(stream);
    for (int32_t* number : {&ChipSize.Width, &ChipSize.Height, &ChipPadding, &IgnoreDepth})
        *number = StreamUtil::ReadInt(stream);
    // An entry may end after IgnoreDepth. The two queue distances then keep the values they had
    // before the call.
    if (stream.Available() <= 0) return;
    QStriahgt = StreamUtil::ReadInt(stream);
    QMeandering = StreamUtil::ReadInt(stream);
}

void MapSetting::Load(JarInflater& archive) {
    const auto stream = common::ver::ToolVersions::MapEditor().OpenRead(archive, u"setting.sys");
    if (!stream) throw IOException(u"the map's archive has no setting.sys");
    Load(*stream);
}

void MapSetting::Load(InputStream& stream) {
    // Starts from the present distances, so that an entry without them changes nothing.
    Entry entry{.QStriahgt = QStriahgt, .QMeandering = QMeandering};
    entry.Read(stream);
    DepthMode = entry.DepthMode;
    IgnoreDepth = UsableIgnoreDepth(entry.IgnoreDepth);
    QStriahgt = entry.QStriahgt;
    QMeandering = entry.QMeandering;
    // An unknown view clears any earlier one, and the error comes only when ViewMode() is next
    // called.
    viewMode_ = entry.MakeView();
}

void MapSetting::Serialize(OutputStream& stream) const {
    WriteKind(stream, DepthMode);
    // Throws when there is no view, and DepthMode is already in the stream by then.
    ViewMode().Serialize(stream);
    StreamUtil::WriteInt(stream, IgnoreDepth);
}

void MapSetting::Deserialize(InputStream& stream) {
    DepthMode = ReadKind<DepthModes>(stream);
    viewMode_.emplace().Deserialize(stream);
    IgnoreDepth = UsableIgnoreDepth(StreamUtil::ReadInt(stream));
}

}  // namespace tarnwick::velto::framework::map::data
