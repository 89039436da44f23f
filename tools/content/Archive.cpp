/*
 * Makes the files of one archive from the sources in its folder: pictures, sprite sets, sounds and
 * whatever else lies there. Pictures are numbered first, because sets refer to them by id. Sets
 * come before the drawing of pictures, because those without a source put themselves on a common
 * sheet, which is complete only after the last of them. What has no source gets a placeholder. All
 * results gather in files_, along with lists that tie ids to file names, and Make hands them over
 * at the end.
 */
#include "tools/content/Archive.h"

#include <algorithm>
#include <future>

#include "base/teskel/ui/sprite/Seb.h"
#include "host/sound/OggWriter.h"
#include "tools/content/Sets.h"
#include "tools/content/Tunes.h"

namespace tarnwick::content {

namespace fs = std::filesystem;

namespace {

// The picture that all sets without a source share. A set in the making may name it, but gets an
// empty drawing for it.
constexpr const char* kSheet = "placeholders";

// Archives with more than one list of images, or with pictures that change: the game names the list it wants.
struct Edition {
    std::string_view archive, list;
    int32_t variant;
};
// The order counts: FirstVariant takes the first row of an archive, and the pictures of that row
// get the plain file names.
constexpr Edition kEditions[] = {
    {"season_chip", "img", 0},  {"season_chip", "img0", 0}, {"season_chip", "img1", 1},
    {"season_chip", "img2", 2}, {"season_chip", "img3", 3}, {"chip2", "img", 1},
    {"chip2", "img1", 1},       {"chip2", "img2", 2},       {"chip2", "img3", 3},
    {"airplane", "img", 1},     {"airplane", "img2", 1},
};

// Aircraft are painted in these colours, the variants of their pictures. The game finds them by the ends of
// their names: "dc9_r.png", and "dc9_r_l.png" for what shines at night.
constexpr std::string_view kPaints[] = {"r", "b", "y", "g", "w", "x1", "x2", "x3", "x4", "x5"};
// Pictures with this ending are the ones to be painted; "dc9_b" stands for all paints of "dc9".
constexpr std::string_view kPainted = "_b";

// The library gives its textures back when they were not drawn for two seconds. They can only return when
// their files stay in memory.
std::string_view OptionsOfAll(const std::string& archive) {
    // Is added to the entry in the list, not to the name of the file itself.
    return archive == "veltolib" ? ",bin" : "";
}

// Gives 1 for "chip2" and 0 for "season_chip", as for archives without a row.
int32_t FirstVariant(const std::string& archive) {
    for (const Edition& edition : kEditions)
        if (edition.archive == archive) return edition.variant;
    return 0;
}

// What shines on an aircraft at night: only its windows, with light behind them.
host::Bytes LightsOf(const Canvas& aircraft, const Palette& palette) {
    const Source source("", "");
    const Argb window = palette.Colour("navy", {}, source), light = palette.Colour("yellow+2", {}, source);
    Canvas lights(aircraft.Width(), aircraft.Height());
    for (int32_t y = 0; y < aircraft.Height(); ++y)
        for (int32_t x = 0; x < aircraft.Width(); ++x)
            if (aircraft.Get(x, y) == window) lights.Set(x, y, light);
    return host::WritePng(lights.ToPicture());
}

// A short blip, higher for higher numbers.
std::string PlaceholderTune(int32_t id) {
    // Seven notes in three octaves, so tunes repeat after 21: 0 is c4, 8 is d5, 20 is b6 and 21 is
    // c4 again.
    return std::string("tempo 240\nvoice sine 0.3\n") + "cdefgab"[id % 7] + std::to_string(4 + id / 7 % 3);
}

}  // namespace

Archive::Archive(const fs::path& archives, const std::string& name, const Palette& palette,
                 const std::vector<Resource>& resources, std::string listEnding)
    : archives_(archives),
      folder_(archives / name),
      name_(name),
      palette_(palette),
      listEnding_(std::move(listEnding)),
      sheet_(palette) {
    std::ranges::copy_if(resources, std::back_inserter(resources_),
                         [&](const Resource& resource) { return resource.archive == name; });
}

Archive::Files Archive::Make() {
    // The order of these steps matters: MakeSets needs the ids given here, and MakeImages needs
    // the sheet that MakeSets fills.
    ListImages();
    MakeSets();
    MakeImages();
    MakeSounds();
    CopyOthers();
    // Moves the files out, so Make is to be called once.
    return std::move(files_);
}

// ---- Images

void Archive::ListImages() {
    int32_t next = 0;
    for (const Resource& resource : resources_) {
        if (resource.kind != "image") continue;
        // Keeps a pointer into resources_, which therefore must not change from here on.
        images_.push_back({resource.id, resource.name, &resource});
        // Pictures that no resource names are numbered after the highest known id: with 0, 3 and 7
        // taken, they start at 8.
        next = std::max(next, resource.id + 1);
    }
    std::vector<std::string> others;
    // A default iterator is already at its end, so an archive without a folder simply adds
    // nothing.
    for (const auto& entry :
         fs::is_directory(folder_) ? fs::directory_iterator(folder_) : fs::directory_iterator()) {
        const std::string name = entry.path().stem();
        const bool isKnown =
            name == "default" || std::any_of(images_.begin(), images_.end(),
                                             [&](const Image& image) { return image.name == name; });
        if (entry.path().extension() == ".pic" && !isKnown) others.push_back(name);
    }
    // Folders are read in no certain order; sorting gives the pictures the same ids in each run.
    std::sort(others.begin(), others.end());
    // Must stay last, since MakeImages removes the sheet with pop_back when no set needs it.
    others.push_back(kSheet);
    for (const std::string& name : others)
        images_.push_back({next++, name, nullptr});
}

Library& Archive::InVariant(int32_t variant) {
    // Makes the library of a variant at its first use and returns the same one afterwards.
    return libraries_.try_emplace(variant, archives_, name_, palette_, variant).first->second;
}

// Looks for the picture's own source, then for the one it borrows under another name, then for the
// default of the archive, and makes a placeholder last. The latter two are only for pictures with
// a resource.
const Drawing& Archive::Draw(const Image& image, int32_t variant) {
    Library& library = InVariant(variant);
    if (library.Has(image.name)) return library.Get(image.name);
    if (image.resource != nullptr && !image.resource->as.empty()) return library.Get(image.resource->as);
    if (image.resource != nullptr && library.Has("default")) return library.GetDefault(image.name, image.id);
    // The entry is kept by name alone, so all variants share one placeholder. MakeList also tells
    // by it which pictures were made up.
    Drawing& drawing = placeholders_[image.name];
    if (drawing.canvas.Width() > 0) return drawing;
    if (image.resource != nullptr) {
        drawing.canvas = DrawPlaceholder(palette_, *image.resource);
    } else if (!sheet_.IsEmpty()) {
        drawing.canvas = sheet_.Draw();
    }
    // Keeps the field at least 1 by 1 even when the canvas is empty.
    drawing.fieldWidth = std::max(drawing.canvas.Width(), 1);
    drawing.fieldHeight = std::max(drawing.canvas.Height(), 1);
    return drawing;
}

void Archive::MakeImages() {
    if (sheet_.IsEmpty()) images_.pop_back();
    if (images_.empty()) return;
    bool isDone = false;
    for (const Edition& edition : kEditions) {
        if (edition.archive != name_) continue;
        MakeList(std::string(edition.list), edition.variant);
        isDone = true;
    }
    // Archives without a row in kEditions get a single list.
    if (!isDone) MakeList("img", 0);
    if (name_ == "airplane") MakePaints();
}

void Archive::MakePaints() {
    for (const Image& image : images_) {
        if (!image.name.ends_with(kPainted)) continue;
        const std::string name = image.name.substr(0, image.name.size() - kPainted.size());
        for (int32_t paint = 0; paint < static_cast<int32_t>(std::size(kPaints)); ++paint) {
            // The place in kPaints is also the variant: "r" is 0 and "x1" is 5. For "b", variant
            // 1, this gives the name "dc9_b.png" that MakeList also uses.
            const Canvas& canvas = Draw(image, paint).canvas;
            const std::string file = name + "_" + std::string(kPaints[paint]);
            files_[file + ".png"] = host::WritePng(canvas.ToPicture());
            files_[file + "_l.png"] = LightsOf(canvas, palette_);
        }
    }
}

// Draws each picture in the variant and lists it under its id. Files are shared between lists as
// long as their pictures are the same.
void Archive::MakeList(const std::string& name, int32_t variant) {
    ResourceList list;
    for (const Image& image : images_) {
        const Drawing& drawing = Draw(image, variant);
        const host::Bytes png = host::WritePng(drawing.canvas.ToPicture());
        // The sheet is left out because it has no resource, and so it keeps its plain name.
        const bool isMadeUp = image.resource && placeholders_.contains(image.name);
        std::string file = (isMadeUp ? "placeholder_" : "") + image.name + ".png";
        // The first variant has the plain name, and so has every other that looks the same.
        const auto [first, isNew] = files_.try_emplace(file, png);
        // If "tree.png" exists from variant 0 and variant 1 looks different, the new one becomes
        // "tree_1.png"; if it looks the same, the list names the old file again.
        if (!isNew && first->second != png) {
            file = image.name + "_" + std::to_string(variant) + ".png";
            files_[file] = png;
        }
        list.Add(image.id, String::FromUtf8(file.append(drawing.options).append(OptionsOfAll(name_))));
    }
    AddList(name, list);
}

// ---- Sprite sets

Bytes Archive::MakeSet(const Resource& set) {
    SetReader reader(palette_, [this](const std::string& name, const Source& source) -> SetReader::Picture {
        const auto found = std::find_if(images_.begin(), images_.end(),
                                        [&](const Image& image) { return image.name == name; });
        if (found == images_.end()) source.Fail("the archive has no picture \"" + name + "\"");
        static const Drawing sheet;  // is not drawn before all its sets are known
        // Drawing the sheet now would keep it in placeholders_ as it is, without the sets still to
        // come. Other pictures are measured in the first variant.
        return {found->id, name == kSheet ? sheet : Draw(*found, FirstVariant(name_))};
    });
    std::string source = FindSource(set);
    if (source.empty()) source = sheet_.Add(set);
    // The source is either the name of a file or the text of a set, such as "play NAME"; the
    // ending tells which.
    return reader.Read(source.ends_with(".set") ? Source(folder_ / source)
                                                : Source("placeholder " + set.name, source));
}

int32_t Archive::CountFrames(int32_t setId) {
    // Lets the frames be counted without a call of Make, since MakeSet looks pictures up in this
    // list.
    if (images_.empty()) ListImages();
    for (const Resource& resource : resources_) {
        if (resource.kind == "set" && resource.id == setId)
            return velto::teskel::ui::Seb(MakeSet(resource)).Length();
    }
    return 0;
}

void Archive::MakeSets() {
    ResourceList list;
    for (const Resource& resource : resources_) {
        if (resource.kind != "set") continue;
        Add(resource.name + ".seb", MakeSet(resource));
        list.Add(resource.id, String::FromUtf8(resource.name + ".seb"));
    }
    // An archive without sets gets no list of them, rather than an empty one.
    if (!list.Lines().empty()) AddList("seb", list);
}

// Nothing if there is none.
std::string Archive::FindSource(const Resource& set) const {
    // The set's own file goes first, then a picture of the same name, played as it is, and then
    // the defaults.
    if (Has(set.name + ".set")) return set.name + ".set";
    if (Has(set.name + ".pic")) return "play " + set.name;
    const std::string side =
        "default" + set.name.substr(std::min(set.name.rfind('_'), set.name.size())) + ".set";
    if (Has(side)) return side;
    return Has("default.set") ? "default.set" : "";
}

// Follows the same search as Draw, FindSource and MakeSounds without making anything, so a change
// in one of them belongs here too.
bool Archive::IsMadeUp(const Resource& resource) const {
    if (resource.kind == "set") return FindSource(resource).empty();
    if (resource.kind == "sound") return !Has(resource.name + ".tune");
    return resource.as.empty() && !Has(resource.name + ".pic") && !Has("default.pic");
}

// ---- Sounds and the rest

void Archive::MakeSounds() {
    ResourceList list;
    std::map<std::string, std::future<host::Bytes>> sounds;
    for (const Resource& resource : resources_) {
        if (resource.kind != "sound") continue;
        const std::string source = resource.name + ".tune", file = resource.name + ".ogg";
        // Copies the names and the id, because the task may run after this round of the loop has
        // ended. The archive itself outlives it, as all results are fetched below.
        sounds[file] = std::async([=, this, id = resource.id] {
            const Sound sound =
                PlayTune(Has(source) ? Source(folder_ / source) : Source(source, PlaceholderTune(id)));
            return host::EncodeOgg(sound.samples, sound.channels, kSoundRate);
        });
        list.Add(resource.id, String::FromUtf8(file));
    }
    for (auto& [file, sound] : sounds)
        files_[file] = sound.get();
    if (!list.Lines().empty()) AddList("snd", list);
}

void Archive::CopyOthers() {
    if (!fs::is_directory(folder_)) return;
    for (const auto& entry : fs::recursive_directory_iterator(folder_)) {
        const fs::path ending = entry.path().extension();
        // Sources stay out of the archive, as the game gets what was made of them.
        const bool isSource = ending == ".pic" || ending == ".set" || ending == ".tune" || ending == ".plan";
        if (!entry.is_regular_file() || isSource) continue;
        // The name is relative to the folder and has forward slashes on every platform, so files
        // in subfolders keep their path.
        Add(fs::relative(entry.path(), folder_).generic_string(), ReadText(entry.path()));
    }
}

void Archive::AddList(const std::string& name, const ResourceList& list) {
    Add(name + listEnding_, list.ToText());
}

}  // namespace tarnwick::content
