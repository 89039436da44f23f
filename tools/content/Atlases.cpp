/*
 * Packs pictures from several archives into one large picture for each plan, with a list of their
 * places beside it. MakeAtlases goes through the plans in order and gets the files of an archive
 * through its callback; AddPictures loads the pictures that fit the plan, and MakeAtlas sorts them
 * and has the atlas manager lay them out. The manager is one shared instance and each plan uses
 * its place 0, so plans are made one after the other, and each gives the place back before the
 * next.
 */
#include "tools/content/Atlases.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::content {

using velto::teskel::ui::Image;
using velto::teskel::ui::ImageAtlas;
using velto::teskel::ui::ImageAtlasManager;
using velto::teskel::ui::ImageEntry;
using velto::teskel::ui::ResourceList;
using velto::teskel::util::StringUtil;

namespace {

// An atlas has one way of loading for all its pictures.
bool IsPlain(const ImageEntry& entry) {
    return !entry.Bin && !entry.Res && entry.Palette.IsNull() && entry.Filter == Image::Filter::Default &&
           entry.Format == Image::Format::Default;
}

void AddPictures(const AtlasPlan::Part& part, const std::string& list, const Archive::Files& files,
                 std::vector<Ref<Image>>& images) {
    const auto found = files.find(list + ".inf");
    if (found == files.end()) return;
    const ResourceList entries(StringUtil::GetString(Bytes::Of(found->second)).Split(u'\n'));
    std::set<std::string> known;
    for (const ResourceList::Line& line : entries.Lines()) {
        const ImageEntry entry = ImageEntry::Parse(line.Entry);
        const std::string file = entry.File.IsNull() ? "" : entry.File.ToUtf8();
        // The name ends at the first dot: "power.png" gives "power". Without a dot, find returns
        // npos and substr keeps the whole name.
        const std::string picture = file.substr(0, file.find('.'));
        const bool isWanted = part.pictures.empty() || std::ranges::count(part.pictures, picture) > 0;
        // The insertion comes last, so an entry refused for its settings doesn't keep out a later
        // plain entry for the same file.
        if (file.empty() || !isWanted || !IsPlain(entry) || !known.insert(file).second) continue;
        images.push_back(Image::Load(Bytes::Of(files.at(file))));
        // The archive's name keeps files of the same name from two archives apart.
        images.back()->SetName(String::FromUtf8(part.archive + "/" + file));
    }
}

// The list of places begins with those where more could be added. The game adds nothing to these atlases, and
// starts sooner without.
std::string WithoutFreePlaces(const std::string& list) {
    // The first line counts the free places, one line each. With "2\na\nb\nc" three lines are
    // skipped, and "0\nc" is left.
    size_t start = 0;
    for (int32_t lines = std::stoi(list) + 1; lines > 0; lines--)
        start = list.find('\n', start) + 1;
    return "0\n" + list.substr(start);
}

void MakeAtlas(const AtlasPlan& plan, std::vector<Ref<Image>>& images, Archive::Files& made) {
    constexpr int32_t kSideOfNone = 32;
    // Highest first, then widest. Equal sizes keep the order of the lists, so the order depends on
    // nothing but the sources.
    std::ranges::stable_sort(images, std::greater(), [](const Ref<Image>& image) {
        return std::pair(image->GetHeight(), image->GetWidth());
    });
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    // A plan without pictures still gets both its files, from a small empty atlas.
    atlases.ImageToAtlas(0, images.empty() ? kSideOfNone : plan.side, images, nullptr);
    const ImageAtlas& atlas = *atlases.GetAtlas(0);
    const Bytes picture = atlas.GetPng(!images.empty());
    const std::string places = WithoutFreePlaces(atlas.GetHint().ToUtf8());
    made[plan.name + ".png"] = host::Bytes(picture.begin(), picture.end());
    made[plan.name + ".txt"] = host::Bytes(places.begin(), places.end());
    // `atlas` refers to what the manager holds, so picture and places are copied out before this.
    atlases.Dispose(0);
}

}  // namespace

// Facilities are in none: their pictures are large, and most airports show few of them. The terminal's grades
// and the seasons have atlases that take each other's place.
const std::vector<AtlasPlan>& AtlasPlans() {
    static const std::vector<AtlasPlan> plans{
        {"ImageAtlas0",
         "img",
         2048,
         {{"body", {}},
          {"head", {}},
          {"bag", {}},
          {"gadget", {}},
          {"com",
           {"estimation_star", "power", "num_calendar", "num_money", "num_point", "num_watch", "point",
            "season"}},
          {"game", {"bath_smoke", "fault", "marshaller", "next_plane"}}}},
        {"chip2_0", "img1", 512, {{"chip2", {}}}},
        {"chip2_1", "img2", 512, {{"chip2", {}}}},
        {"chip2_2", "img3", 512, {{"chip2", {}}}},
        {"schip_0", "img0", 512, {{"season_chip", {}}}},
        {"schip_1", "img1", 512, {{"season_chip", {}}}},
        {"schip_2", "img2", 512, {{"season_chip", {}}}},
        {"schip_3", "img3", 512, {{"season_chip", {}}}},
    };
    return plans;
}

Archive::Files MakeAtlases(const std::function<Archive::Files(const std::string& archive)>& files) {
    velto::teskel::ui::IApplication::SetUiThread();
    std::map<std::string, Archive::Files> archives;
    Archive::Files made;
    for (const AtlasPlan& plan : AtlasPlans()) {
        std::vector<Ref<Image>> images;
        for (const AtlasPlan::Part& part : plan.parts) {
            // Several plans may share an archive: "chip2" is made once for its three plans, which
            // differ in their list.
            if (!archives.contains(part.archive)) archives[part.archive] = files(part.archive);
            AddPictures(part, plan.list, archives[part.archive], images);
        }
        MakeAtlas(plan, images, made);
    }
    return made;
}

}  // namespace tarnwick::content
