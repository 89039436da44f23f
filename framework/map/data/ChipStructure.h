// What "chip.sys" says about one model: a frame set for each range of its frames, and a few things that hold
// for all of them. Sets for mirrored and turned frames are not stored but derived when first asked for.
#pragma once

#include <deque>

#include "framework/map/data/FrameSet.h"

namespace tarnwick::velto::framework::map::data {

class ChipStructure : public Object {
public:
    using FrameSet = data::FrameSet;
    using ChipNode = data::ChipNode;
    using QueueData = data::QueueData;
    using RouteType = data::RouteType;
    using Cost = RouteKind;
    using NodeType = data::NodeType;
    using QueuePoints = data::QueuePoints;
    using QueueLogics = data::QueueLogics;
    // Where the model hides those who stand on it: nowhere, in its back half, everywhere, in a rectangle.
    enum class BlindStyles : int32_t { None, Half, All, Custom };

    static constexpr const auto& DIRECT = Dir::CELL_OFFSET;

    static std::vector<Ref<ChipStructure>>& Data(const String& folder);  // by model id
    // A model that the archive doesn't name gets a default structure. After an error the list is as before.
    static void LoadAll(const String& folder, JarInflater& archive);
    static Location GetRotateLocation(int32_t rot, const Location& location, int32_t width, int32_t height);

    // With one default frame set; without a model, none.
    ChipStructure(const Ref<ModelCore>& model, const Ref<MapSetting>& setting);
    ChipStructure(const ChipStructure&) = delete;  // its sets point back to it

    String Folder;
    Ref<MapSetting> Setting;
    Ref<ModelCore> Model;
    std::deque<FrameSet> Frames;  // as stored
    bool Passing = false;         // agents may cross it on their way elsewhere
    bool InPriority = false;      // agents that head for it keep to its cells
    int32_t UsageCapacity = 0;    // of each group; -1: as many as it has nodes
    BlindStyles BlindStyle = BlindStyles::None;
    int32_t BlindX = 0, BlindY = 0, BlindW = 0, BlindH = 0;  // percent of the footprint

    RouteType Type() const { return type_; }
    void SetType(RouteType type);  // derives the routes of the stored sets anew

    const FrameSet* GetFrameSet(int32_t frame) const;  // null only when there is none at all
    bool IsFlip(int32_t frame) const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

private:
    FrameSet DefaultSet();
    const FrameSet& Oriented(const FrameSet& stored, int32_t frame) const;

    RouteType type_ = RouteType::Stop;
};

}  // namespace tarnwick::velto::framework::map::data
