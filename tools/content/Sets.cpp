/*
 * Turns the source of a sprite set into the bytes that SebWriter makes of it. Read goes through
 * the lines: some choose the layer or raise the number of frames, the others make sprites from
 * shapes or from pictures that find_ delivers. All sprites pass through Put, which keeps them in
 * layers_, by layer and then by frame, and lets frames_ grow with them. Write comes last, when
 * both are complete.
 */
#include "tools/content/Sets.h"

#include <algorithm>

#include "base/teskel/ui/sprite/SebWriter.h"

namespace tarnwick::content {
namespace {

constexpr int32_t kMaxFrames = 9999, kMaxLayers = 256;

}  // namespace

const SetReader::Shape SetReader::kShapes[] = {
    {"fill", Sprite::TEXID_FRECT},
    {"frame", Sprite::TEXID_RECT},
    {"line", Sprite::TEXID_LINE},
};

Bytes SetReader::Read(Source source) {
    // Points to the parameter, so it is good only until Read returns. The lines below clear what
    // an earlier set has left.
    source_ = &source;
    layers_.assign(1, Layer());
    layer_ = 0;
    frames_ = 0;
    while (source.NextLine())
        RunLine();
    return Write();
}

void SetReader::RunLine() {
    if (source_->Accept("layer")) {
        // Without a number a new layer opens after the last one. With a number one can go back to
        // a layer, or skip some, which then stay empty.
        const int32_t layer = source_->HasWord() ? source_->Number() : static_cast<int32_t>(layers_.size());
        if (layer < 0 || layer >= kMaxLayers) source_->Fail("there is no such layer");
        layer_ = static_cast<size_t>(layer);
        layers_.resize(std::max(layers_.size(), layer_ + 1));
    } else if (source_->Accept("frames")) {
        // Only raises the number: with sprites up to frame 5 there are 6 frames, "frames 10" makes
        // 10 of them, and "frames 3" changes nothing.
        frames_ = std::max(frames_, source_->Number());
    } else if (source_->Accept("play")) {
        Play();
    } else {
        const Frames frames = ReadFrames();
        // The first two take a word only if they know it. ReadSprite has to come last, because it
        // takes whatever stands there for a picture.
        if (!ReadShape(frames) && !ReadParts(frames)) ReadSprite(frames);
    }
}

// "play PICTURE [FIRST COUNT] [hold N] [at X Y] [mirror] [flip]"
void SetReader::Play() {
    const Picture picture = find_(source_->Word(), *source_);
    // Buildings take all their frames, so none of the options below are read for them.
    if (picture.drawing.isBuilding) return PlayBuilding(picture);
    int32_t first = 0, count = picture.drawing.Fields(), hold = 1;
    if (source_->NumberFollows()) first = source_->Number(), count = source_->Number();
    if (source_->Accept("hold")) hold = source_->Number();
    if (first < 0 || count < 1 || hold < 1 || first + count > picture.drawing.Fields())
        source_->Fail("the picture has " + std::to_string(picture.drawing.Fields()) + " fields");
    // Puts the origin of the field on the point where the game draws; "at" replaces this place and
    // doesn't add to it.
    Sprite sprite{.TexId = picture.id, .X = -picture.drawing.originX, .Y = -picture.drawing.originY};
    ReadPlace(sprite);
    const Layer& layer = layers_[layer_];
    // Goes on after the last frame of this layer, whichever line made it. Two fields with "hold 3"
    // fill frames 0 to 2 and 3 to 5, and the next play starts at 6.
    int32_t frame = layer.empty() ? 0 : layer.rbegin()->first + 1;
    for (int32_t field = first; field < first + count; ++field, frame += hold) {
        const Area area = picture.drawing.Field(field);
        sprite.U = area.x, sprite.V = area.y, sprite.W = area.w, sprite.H = area.h;
        Put({frame, frame + hold - 1}, sprite, layer_);
    }
}

// Every layer has a sprite in every frame, if only an empty one: else its neighbours would show there.
void SetReader::PlayBuilding(const Picture& picture) {
    std::vector<std::vector<Sprite>> frames;
    size_t layers = 0;
    // Counts Frames, not Fields: those from the first shared part on are shown only through their
    // owners.
    for (int32_t field = 0; field < picture.drawing.Frames(); ++field)
        layers = std::max(layers, frames.emplace_back(LayersOf(picture, field)).size());
    for (int32_t frame = 0; std::vector<Sprite> & sprites : frames) {
        // The layers must be counted over all frames before this, since the frame with the most
        // sprites decides for the others.
        sprites.resize(layers);
        for (size_t layer = 0; layer < layers; ++layer)
            Put({frame, frame}, sprites[layer], layer_ + layer);
        ++frame;
    }
}

// The field, its marks, then each of its parts behind the place where it stands.
std::vector<SetReader::Sprite> SetReader::LayersOf(const Picture& picture, int32_t field) {
    const Drawing& drawing = picture.drawing;
    std::vector<Sprite> sprites{CutClose(picture, field)};
    for (const Drawing::Mark& mark : drawing.marks) {
        if (mark.field == field)
            sprites.push_back({.TexId = mark.number, .X = mark.spot.x, .Y = mark.spot.y});
    }
    for (const Drawing::Part& part : drawing.parts) {
        if (field < part.firstOwner || field > part.lastOwner) continue;
        // A field that is its own part is drawn after its hiding line instead; left here as well,
        // it would be drawn twice.
        if (part.field == field) sprites[0] = Sprite();
        sprites.push_back({.TexId = Sprite::TEXID_HIDERECT, .X = part.foot.x, .Y = part.foot.y, .H = 1});
        sprites.push_back(CutClose(picture, part.field));
    }
    return sprites;
}

SetReader::Sprite SetReader::CutClose(const Picture& picture, int32_t field) {
    const Drawing& drawing = picture.drawing;
    const Area whole = drawing.Field(field),
               cut = drawing.changesShape ? whole : drawing.canvas.Painted(whole);
    // A field with nothing painted becomes an empty sprite, which still holds its layer.
    if (cut.w == 0) return {};
    return {.TexId = picture.id,
            .X = cut.x - whole.x - drawing.originX,
            .Y = cut.y - whole.y - drawing.originY,
            .U = cut.x,
            .V = cut.y,
            .W = cut.w,
            .H = cut.h};
}

SetReader::Frames SetReader::ReadFrames() {
    const Source::Place place = source_->Here();
    const std::string word = source_->Word();
    if (word.find_first_not_of("0123456789-") != std::string::npos)
        source_->Fail("a line begins with its frames, not with \"" + word + "\"");
    // The word was read only to be checked, so that a wrong one gets its own message; Range then
    // reads it again as numbers.
    source_->Return(place);
    const auto [first, last] = source_->Range();
    if (first < 0 || last < first || last >= kMaxFrames) source_->Fail("there are no frames " + word);
    return {first, last};
}

bool SetReader::ReadShape(Frames frames) {
    Sprite sprite;
    // An empty sprite ends what the layer showed before these frames.
    if (source_->Accept("none")) {
        Put(frames, sprite, layer_);
        return true;
    }
    if (source_->Accept("mark")) {
        sprite.TexId = source_->Number();
        if (sprite.TexId >= 0) source_->Fail("marks have numbers below zero");
        sprite.X = source_->Number(), sprite.Y = source_->Number();
        Put(frames, sprite, layer_);
        return true;
    }
    if (source_->Accept("depth")) {
        const int32_t x = source_->Number(), y = source_->Number(), depth = source_->Number();
        // The point is the lower edge of a rectangle as high as the depth.
        sprite.TexId = Sprite::TEXID_HIDERECT;
        // With y 50 and depth 10 the rectangle covers 41 to 50, both included.
        sprite.X = x, sprite.Y = y - depth + 1, sprite.H = depth;
        Put(frames, sprite, layer_);
        return true;
    }
    // Accept takes the word when it fits, so the search must stop at the first match and the
    // numbers follow directly.
    const auto* shape = std::find_if(std::begin(kShapes), std::end(kShapes),
                                     [&](const Shape& known) { return source_->Accept(known.name); });
    if (shape == std::end(kShapes)) return false;
    sprite.TexId = shape->texId;
    sprite.X = source_->Number(), sprite.Y = source_->Number();
    sprite.W = source_->Number(), sprite.H = source_->Number();
    sprite.Color = static_cast<int32_t>(palette_.Colour(source_->Word(), {}, *source_));
    Put(frames, sprite, layer_);
    return true;
}

// "nine PICTURE X Y W H CORNER" and its like: the parts of a border that stretches.
bool SetReader::ReadParts(Frames frames) {
    struct Form {
        std::string_view name;
        int32_t rows;
        bool asLayers;
    };
    constexpr Form kForms[] = {
        {"nine", 3, false}, {"nine-layers", 3, true}, {"three", 1, false}, {"three-layers", 1, true}};
    const auto* form = std::find_if(std::begin(kForms), std::end(kForms),
                                    [&](const Form& known) { return source_->Accept(known.name); });
    if (form == std::end(kForms)) return false;
    const Picture picture = find_(source_->Word(), *source_);
    Area area{};
    area.x = source_->Number(), area.y = source_->Number(), area.w = source_->Number(),
    area.h = source_->Number();
    const int32_t corner = source_->Number();
    // A width of 24 allows corners up to 11, as 12 would use it all. With one row the height
    // doesn't matter, because the parts are as high as the area.
    if (corner < 1 || 2 * corner >= area.w || (form->rows == 3 && 2 * corner >= area.h))
        source_->Fail("the corners leave no middle");
    AddParts(picture, area, corner, form->rows, frames, form->asLayers);
    return true;
}

// As frames all parts stand at the origin, as layers each stands where it was cut.
void SetReader::AddParts(const Picture& picture, Area area, int32_t corner, int32_t rows, Frames frames,
                         bool asLayers) {
    // Borders between the parts: width 24 with corner 8 gives 0, 8, 16 and 24, so the parts are 8
    // wide each. With one row only the first two lines are used, 0 and the full height.
    const int32_t columns[] = {0, corner, area.w - corner, area.w};
    const int32_t lines[] = {0, rows == 3 ? corner : area.h, area.h - corner, area.h};
    for (int32_t part = 0; part < rows * 3; ++part) {
        const int32_t left = columns[part % 3], top = lines[part / 3];
        Sprite sprite{.TexId = picture.id, .U = area.x + left, .V = area.y + top};
        sprite.W = columns[part % 3 + 1] - left;
        sprite.H = lines[part / 3 + 1] - top;
        if (asLayers) {
            sprite.X = left, sprite.Y = top;
            // Takes three or nine layers from the chosen one on, and replaces what they have in
            // the first and last of these frames.
            Put(frames, sprite, layer_ + static_cast<size_t>(part));
        } else {
            // Only the first of the given frames counts here; the parts take the frames from it
            // on, row by row from the upper left.
            Put({frames.first + part, frames.first + part}, sprite, layer_);
        }
    }
}

void SetReader::ReadSprite(Frames frames) {
    Sprite sprite = ReadCut();
    ReadPlace(sprite);
    Put(frames, sprite, layer_);
}

// "PICTURE:FIELD", "PICTURE X Y W H", or the whole of it.
SetReader::Sprite SetReader::ReadCut() {
    const std::string word = source_->Word();
    const size_t colon = word.find(':');
    const Picture picture = find_(word.substr(0, colon), *source_);
    const Drawing& drawing = picture.drawing;
    Area area{0, 0, drawing.canvas.Width(), drawing.canvas.Height()};
    if (colon != std::string::npos) {
        const std::string number = word.substr(colon + 1);
        // Four digits at most keep stoi within its range, and a minus sign is refused along with
        // everything else that is no digit.
        const bool isNumber = !number.empty() && number.size() < 5 &&
                              number.find_first_not_of("0123456789") == std::string::npos;
        if (!isNumber || std::stoi(number) >= drawing.Fields()) source_->Fail("there is no field " + word);
        area = drawing.Field(std::stoi(number));
    } else if (source_->NumberFollows()) {
        area.x = source_->Number(), area.y = source_->Number();
        area.w = source_->Number(), area.h = source_->Number();
    }
    return {.TexId = picture.id,
            .X = -drawing.originX,
            .Y = -drawing.originY,
            .U = area.x,
            .V = area.y,
            .W = area.w,
            .H = area.h};
}

void SetReader::ReadPlace(Sprite& sprite) {
    // The order is fixed: "at", then "mirror", then "flip".
    if (source_->Accept("at")) sprite.X = source_->Number(), sprite.Y = source_->Number();
    sprite.ReverseU = source_->Accept("mirror");
    sprite.ReverseV = source_->Accept("flip");
}

void SetReader::Put(Frames frames, Sprite sprite, size_t layer) {
    layers_.resize(std::max(layers_.size(), layer + 1));
    // Only the two ends get an entry: for frames 3 to 7 these are 3 and 7, and frames_ becomes at
    // least 8. For a single frame both are the same entry. A later sprite replaces an earlier one
    // in the same layer and frame.
    for (const int32_t frame : {frames.first, frames.last}) {
        sprite.FrameNo = frame;
        layers_[layer][frame] = sprite;
    }
    frames_ = std::max(frames_, frames.last + 1);
}

Bytes SetReader::Write() const {
    velto::teskel::ui::SebWriter writer(frames_);
    for (const Layer& layer : layers_) {
        writer.BeginLayer();
        // The map is sorted, so the writer gets the sprites by rising frame, in whatever order the
        // lines came.
        for (const auto& [frame, sprite] : layer)
            writer.Add(sprite);
    }
    return writer.ToByteArray();
}

}  // namespace tarnwick::content
