// What nobody has drawn or set to music, and records that name such a picture. The game would not complain: a
// set shows one of its first frames in place of one beyond its last, and what has no source is made up.
#include <algorithm>

#include "game/data/flights/CityData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "tools/content/Archive.h"
#include "tools/content/story/Review.h"

namespace tarnwick::content {

using namespace data;

namespace {

// Keeps what the checks on pictures have in common: where the drawings lie, their palette and the
// list of resources. It holds the review and the resources by reference, so both must outlive it;
// ReviewLooks makes one for the length of its call.
class Looks {
public:
    Looks(Review& review, const std::filesystem::path& sources, const std::vector<Resource>& resources)
        : review_(review),
          archives_(sources / "archives"),
          palette_(Source(sources / "colours.txt")),
          resources_(resources) {}

    // The type of the column follows from the member that is passed, and picks the FirstOf that
    // fits: a column may hold one number or a list.
    template <class Record, class Frame>
    void NeedFrames(Frame Record::*column, const std::string& archive, const std::string& set) {
        // Counted once for the whole column, since it means opening the archive.
        const int32_t frames = CountFrames(archive, set);
        for (const Record& record : Record::data()) {
            const int32_t frame = FirstOf(record.*column);
            // Frames are numbered from 0: of 12 frames, 11 passes and 12 is refused. A negative
            // frame such as -1 passes, even if the set is missing and the count is 0.
            review_.Refuse(record, frame >= frames,
                           archive + "/" + set + " has no frame " + std::to_string(frame));
        }
    }

    template <class Record>
    void NeedPicture(const Record& record, const std::string& archive, int32_t id) {
        // Records know a picture by its number but the drawing is filed under its name, so the
        // list of resources has to lead from one to the other.
        const auto picture = std::ranges::find_if(resources_, [&](const Resource& resource) {
            return resource.archive == archive && resource.kind == "image" && resource.id == id;
        });
        // The test for a picture that isn't listed must come first, as there is no name to read
        // without one.
        const bool isDrawn =
            picture != resources_.end() && exists(archives_ / archive / (picture->name + ".pic"));
        // -1 stands for no picture, and is let through whatever the search has found.
        review_.Refuse(record, id != -1 && !isDrawn,
                       "picture " + std::to_string(id) + " of " + archive + " has no source");
    }

    void RefusePlaceholders() {
        for (const Resource& resource : resources_)
            review_.Refuse(Archive(archives_, resource.archive, palette_, {}).IsMadeUp(resource),
                           resource.kind + " " + resource.archive + "/" + resource.name + " has no source");
    }

private:
    static int32_t FirstOf(int32_t frame) { return frame; }
    // Only the first number of a list is compared with the frames, so the list can't be empty.
    static int32_t FirstOf(const Ints& frames) { return frames[0]; }

    int32_t CountFrames(const std::string& archive, const std::string& set) const {
        const auto found = std::ranges::find_if(resources_, [&](const Resource& resource) {
            return resource.archive == archive && resource.kind == "set" && resource.name == set;
        });
        // A set that isn't listed counts as one without frames, so records that name a frame of it
        // are refused rather than passed over.
        if (found == resources_.end()) return 0;
        return Archive(archives_, archive, palette_, resources_).CountFrames(found->id);
    }

    Review& review_;
    std::filesystem::path archives_;
    Palette palette_;
    const std::vector<Resource>& resources_;
};

}  // namespace

void ReviewLooks(Review& review, const std::filesystem::path& sources,
                 const std::vector<Resource>& resources) {
    // The place of the picture's number in a row of the goods' facilities_.
    constexpr int32_t kPictureInHand = 1;
    Looks looks(review, sources, resources);
    looks.RefusePlaceholders();
    looks.NeedFrames(&ItemData::icon_, "com", "icon");
    looks.NeedFrames(&CategoryData::icon_, "com", "icon");
    looks.NeedFrames(&PartsData::icon_, "com", "parts_icon");
    looks.NeedFrames(&CityData::icon_, "com", "city_icon");
    looks.NeedFrames(&CityData::position_, "chart", "chart_point");
    looks.NeedFrames(&GoodsData::icon_, "dish", "list");
    looks.NeedFrames(&QuestData::icon_, "game", "icon_quest");
    looks.NeedFrames(&GameEventData::tvImage_, "tv", "contents");
    // Goods with several sellers are looked at once for each, and may be complained of as often.
    for (const GoodsData& goods : GoodsData::data())
        for (const Ints& seller : goods.facilities_)
            looks.NeedPicture(goods, "gadget", seller[kPictureInHand]);
    for (const Character& chara : Character::data()) {
        looks.NeedPicture(chara, "resident", chara.talk_);
        looks.NeedPicture(chara, "head", chara.head_);
        // The -1 has to be sieved out here: once kFirstBody is added, NeedPicture could no longer
        // tell it for "none", as it does for talk_ and head_.
        for (const int32_t body : chara.bodies_)
            if (body != -1) looks.NeedPicture(chara, "body", kFirstBody + body);
    }
}

}  // namespace tarnwick::content
