// Makes the files of one archive: pictures, sprite sets and sounds from their sources or as placeholders,
// whatever else lies in its folder, and the lists by which the game finds everything.
#pragma once

#include "base/teskel/ui/resource/ResourceList.h"
#include "tools/content/Library.h"
#include "tools/content/Placeholders.h"

namespace tarnwick::content {

class Archive {
public:
    using Files = std::map<std::string, host::Bytes>;  // by name

    // Takes its own from all `resources`. Lists of loose files end in ".txt", those in packs in ".inf".
    Archive(const std::filesystem::path& archives, const std::string& name, const Palette& palette,
            const std::vector<Resource>& resources, std::string listEnding = ".inf");

    Files Make();
    int32_t CountFrames(int32_t setId);  // without making anything else; 0 when there is no such set
    bool IsMadeUp(const Resource& resource) const;  // for want of a source

private:
    using ResourceList = velto::teskel::ui::ResourceList;

    struct Image {
        int32_t id;
        std::string name;
        const Resource* resource;  // null for a picture that only sprite sets use
    };

    void ListImages();
    void MakeSets();
    Bytes MakeSet(const Resource& set);
    std::string FindSource(const Resource& set) const;
    void MakeImages();
    void MakePaints();
    void MakeList(const std::string& list, int32_t variant);
    void MakeSounds();
    void CopyOthers();

    Library& InVariant(int32_t variant);
    const Drawing& Draw(const Image& image, int32_t variant);
    bool Has(const std::string& file) const { return exists(folder_ / file); }
    void Add(const std::string& name, const auto& content) {
        files_[name].assign(content.begin(), content.end());
    }
    void AddList(const std::string& name, const ResourceList& list);

    std::filesystem::path archives_, folder_;
    std::string name_;
    const Palette& palette_;
    std::vector<Resource> resources_;
    std::string listEnding_;

    std::vector<Image> images_;
    std::map<int32_t, Library> libraries_;         // by variant
    std::map<std::string, Drawing> placeholders_;  // of images without a source
    PlaceholderSheet sheet_;
    Files files_;
};

}  // namespace tarnwick::content
