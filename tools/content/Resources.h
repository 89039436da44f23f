// What the game asks for, from content/resources.txt: every picture, sprite set and sound with its id, and
// how a placeholder for it looks, or which other picture it is.
#pragma once

#include "tools/content/Source.h"

namespace tarnwick::content {

struct Resource {
    // Of the placeholder: how large a picture is, how many frames a set has and where they stand.
    struct Look {
        int32_t frames = 1, width = 0, height = 0;
        int32_t x = 0, y = 0;
        std::string parts;  // "nine-layers", "three-layers" or nothing
        int32_t layers = 1;
    };

    std::string archive;
    std::string kind;  // "set", "image" or "sound"
    std::string name;  // that of its source, in small letters
    int32_t id = 0;
    std::string as;  // the picture that it is another name for, or nothing
    Look look;
};

std::vector<Resource> ReadResources(Source source);

constexpr int32_t kFirstBody = 100;  // the image of "body" that the tables call 0

}  // namespace tarnwick::content
