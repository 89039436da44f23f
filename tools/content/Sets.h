// Makes sprite sets from their sources. content/README.md tells what a source can say.
#pragma once

#include <functional>
#include <map>

#include "base/Array.h"
#include "base/teskel/ui/sprite/Sprite.h"
#include "tools/content/Pictures.h"

namespace tarnwick::content {

// Each layer is a map from frame to sprite, so a frame may be absent from a layer and has at most
// one sprite in each.
class SetReader {
public:
    // A picture of the set's archive.
    struct Picture {
        int32_t id;
        // A reference, so whoever answers a Find must keep the drawing alive for as long as the
        // Picture is used; a drawing local to the function would dangle.
        const Drawing& drawing;
    };
    using Find = std::function<Picture(const std::string& name, const Source& source)>;

    // The palette is kept by reference and must outlive the reader, whereas the finder is moved in
    // and belongs to it.
    SetReader(const Palette& palette, Find find) : palette_(palette), find_(std::move(find)) {}

    Bytes Read(Source source);

private:
    using Sprite = velto::teskel::ui::Sprite;
    using Layer = std::map<int32_t, Sprite>;  // by frame
    struct Frames {
        int32_t first, last;
    };
    struct Shape {
        std::string_view name;
        int32_t texId;
    };
    static const Shape kShapes[];

    void RunLine();
    void Play();
    void PlayBuilding(const Picture& picture);
    static std::vector<Sprite> LayersOf(const Picture& picture, int32_t field);
    static Sprite CutClose(const Picture& picture, int32_t field);
    Frames ReadFrames();
    void ReadSprite(Frames frames);
    bool ReadShape(Frames frames);
    bool ReadParts(Frames frames);
    void AddParts(const Picture& picture, Area area, int32_t corner, int32_t rows, Frames frames,
                  bool asLayers);
    Sprite ReadCut();
    void ReadPlace(Sprite& sprite);
    void Put(Frames frames, Sprite sprite, size_t layer);
    Bytes Write() const;

    const Palette& palette_;
    Find find_;
    // Owns nothing and is null in a new reader, so it must be set before words are read through
    // it.
    Source* source_ = nullptr;
    std::vector<Layer> layers_;
    size_t layer_ = 0;
    int32_t frames_ = 0;
};

}  // namespace tarnwick::content
