// The lists of a resource folder: "img.inf", "seb.inf" and "snd.inf" tell which file has which number and how
// it is loaded. ResourceManager reads them; the content compiler writes them with the same words.
//
//     ResourceList images;
//     images.Add(3, ImageEntry{.File = u"road.png", .Atlas = 0}.ToString());
//     images.Add(7, ImageEntry{.File = u"night.png", .RenderQueue = 5}.ToString());
//     pack.Add(u"img.inf", images.ToText());
#pragma once

#include <span>
#include <vector>

#include "base/teskel/ui/image/Image.h"

namespace tarnwick::velto::teskel::ui {

class ResourceList {
public:
    struct Line {
        int32_t Id;
        String Entry;
    };

    ResourceList() = default;
    // Lines of a file: a number, a tab and the entry, or the entry alone. Those without a number get the
    // smallest that are free, also empty ones. Anything but a number before the tab is an error.
    explicit ResourceList(std::span<const String> lines);

    void Add(int32_t id, const String& entry);
    const std::vector<Line>& Lines() const { return lines_; }
    // One more than the highest number, and never less than there are lines.
    int32_t GetSlots() const;

    std::string ToText() const;

private:
    std::vector<Line> lines_;
};

// An entry of "img.inf": the file and its options, separated by commas, "icon.png,bi,@3".
struct ImageEntry {
    struct Resolution {
        int32_t Width = 0, Height = 0;
        bool operator==(const Resolution&) const = default;
    };

    String File;
    bool Bin = false;  // stays in memory as a file; the texture comes at first use
    bool Res = false;  // is read at first use
    Image::Filter Filter = Image::Filter::Default;
    Image::Format Format = Image::Format::Default;
    String Palette;           // a ".pal" file with other colours, or null
    int32_t RenderQueue = 0;  // drawn later than its neighbours, or earlier
    int32_t Atlas = -1;
    Resolution Size;          // in which it is meant to be drawn, if not in its own
    Resolution EnglishSize;   // the same for players who read English
    bool HasUnknown = false;  // there was an option that nobody knows

    static ImageEntry Parse(const String& entry);
    String ToString() const;
};

// An entry of "seb.inf". Several entries may show one file in different ways.
struct SebEntry {
    String File;
    bool FlipU = false, FlipV = false;  // mirrored from left to right, from top to bottom
    int32_t Cache = 0;                  // how many decoded sprites each layer remembers

    static SebEntry Parse(const String& entry);
    String ToString() const;
};

}  // namespace tarnwick::velto::teskel::ui
