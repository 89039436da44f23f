#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string_view>

#include "host/drawing/Text.h"
#include "host/drawing/Texture.h"
#include "host/drawing/Values.h"

namespace tarnwick::host {

// The letters of labels as parts of a few textures, for devices that draw them. Each letter is painted once
// for its font, size and style, in white, so that one picture serves all colours. UI thread only.
class GlyphAtlas {
public:
    struct Letter {
        std::shared_ptr<Texture> texture;
        Rect part;  // of the texture: u, v from the bottom, width and height
        Rect at;    // whole pixels, y down, in the space of the label's rectangle
    };

    // What a label consists of: its letters from left to right, without those that leave no trace. They are
    // neither wrapped nor cut to the rectangle. Valid until the next call.
    static std::span<const Letter> Place(const Rect& label, std::u16string_view text, const TextStyle& style);

    // New letters are painted in memory alone. Before a device draws any it takes the rows that have changed
    // since somebody last did; of a texture that it doesn't have yet it uploads all.
    static void TakeNewRows(
        const std::function<void(const Texture& texture, int32_t y, int32_t height)>& take);
};

}  // namespace tarnwick::host
