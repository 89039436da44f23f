// Makes the atlases: large pictures in which those lie that the play screen draws together, so that the
// device needn't change its texture for each of hundreds of people.
#pragma once

#include <functional>
#include <vector>

#include "tools/content/Archive.h"

namespace tarnwick::content {

struct AtlasPlan {
    struct Part {
        std::string archive;
        std::vector<std::string> pictures;  // none: all
    };
    std::string name;
    std::string list;  // of the archives' images
    int32_t side;      // the atlas is at most as wide, and as high as it must be
    std::vector<Part> parts;
};
const std::vector<AtlasPlan>& AtlasPlans();

// "NAME.png" and "NAME.txt", the places in it, for each plan. `files` gives those of an archive.
Archive::Files MakeAtlases(const std::function<Archive::Files(const std::string& archive)>& files);

}  // namespace tarnwick::content
