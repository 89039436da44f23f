// How the maps of a folder are seen: the entry "setting.sys" of its archive.
#pragma once

#include <optional>

#include "framework/map/ViewMode.h"

namespace tarnwick::velto::framework::map::data {

class MapSetting : public Object, public teskel::util::ISerializable {
public:
    // The entry as it is stored.
    struct Entry {
        enum class Views : int32_t { Isometric, Diagonal, Top };

        Views View = Views::Isometric;
        DepthModes DepthMode = DepthModes::Plain;
        Size ChipSize;
        int32_t ChipPadding = 0;
        int32_t IgnoreDepth = 0;
        int32_t QStriahgt = 4;
        int32_t QMeandering = 4;

        std::optional<map::ViewMode> MakeView() const;  // none for an unknown one
        void Write(OutputStream& stream) const;
        void Read(InputStream& stream);
    };

    DepthModes DepthMode = DepthModes::Plain;
    int32_t IgnoreDepth = 0;  // a depth marker of this value in a sprite set marks nothing
    int32_t QStriahgt = 4;    // the distance in queues that tell none of their own
    int32_t QMeandering = 4;

    // An error when the entry named no known view.
    const map::ViewMode& ViewMode() const {
        if (!viewMode_) ThrowNullReference();
        return *viewMode_;
    }
    void SetViewMode(const map::ViewMode& viewMode) { viewMode_ = viewMode; }

    void Load(JarInflater& archive);
    void Load(InputStream& stream);

    // What a saved map takes along: all but the queues.
    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

private:
    std::optional<map::ViewMode> viewMode_;
};

}  // namespace tarnwick::velto::framework::map::data
