// The tables of ids against the content that ships with the game.
#include "game/resource/Resource.h"
#include "tests/Paths.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <initializer_list>
#include <set>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "game/R.h"
#include "game/resource/Atlases.h"
#include "host/loop/Application.h"

namespace tarnwick::resource {
namespace {

using velto::teskel::io::RecordStore;
using velto::teskel::ui::Image;
using velto::teskel::ui::Seb;
using velto::teskel::ui::SoundBase;

// Every id of the game, and whether its accessor gives what the archive has under it.
struct Id {
    const char* kind;
    const char* constant;
    int32_t id;
    // A plain function pointer keeps the table constant, since nothing is looked up until the
    // call. Calling it makes sense only while the archive is loaded.
    bool (*answers)();
};

// Compares addresses and not values, so an accessor that returns an equal picture from another
// place still fails. Both sides must give references into the same table; a copy would have an
// address of its own. An empty slot fails at the null check.
template <auto& kAccessor, auto& kAll, int32_t kId>
bool Answers() {
    const auto& found = kAccessor();
    return found != nullptr && &found == &kAll()[kId];
}

// The list of ids is included twice with different meanings for its macros. In this first pass
// each archive becomes a struct with its record number and its ids. T lets the rows below name
// their accessors without knowing the archive.
#define TABLE(Name, ARCHIVE)                                          \
    struct Name##Ids {                                                \
        using T = R::Name;                                            \
        static constexpr int32_t kRecord = Resource::RSRES_##ARCHIVE; \
        static constexpr std::initializer_list<Id> kIds = {
// Closes the list and then the struct that TABLE has opened.
#define TABLE_END \
    }             \
    ;             \
    }             \
    ;
#define IMAGES
#define IMAGES_END
// The constant is used twice: as text, to be compared with the content list, and as a number
// within T, to find the slot.
#define SET(CONSTANT, Accessor, id) {"set", #CONSTANT, id, Answers<T::Accessor, T::seb, T::CONSTANT>},
#define SOUND(CONSTANT, Accessor, id) {"sound", #CONSTANT, id, Answers<T::Accessor, T::sound, T::CONSTANT>},
// The accessors and constants of images sit one level deeper, in T::Image, but their slots are in
// T::img.
#define IMAGE(CONSTANT, Accessor, id) \
    {"image", #CONSTANT, id, Answers<T::Image::Accessor, T::img, T::Image::CONSTANT>},
#include "game/resource/Ids.def"
#undef TABLE
#undef TABLE_END
#undef SET
#undef SOUND
#undef IMAGE

// Holds only a view of the ids. The lists are static members, so what it refers to lasts as long
// as the program.
struct Table {
    int32_t record;
    std::initializer_list<Id> ids;
};
// In the second pass the rows expand to nothing and only the archives remain, so both passes keep
// the same archives in the same order.
constexpr Table kTables[] = {
#define TABLE(Name, ARCHIVE) {Name##Ids::kRecord, Name##Ids::kIds},
#define TABLE_END
#define SET(CONSTANT, Accessor, id)
#define SOUND(CONSTANT, Accessor, id)
#define IMAGE(CONSTANT, Accessor, id)
#include "game/resource/Ids.def"
};

class ResourceTest : public testing::Test {
protected:
    // The display and the content are opened once for the whole suite. Tests load the archives
    // they need and have to release them, because the tables are static and the next test would
    // find them filled.
    static void SetUpTestSuite() {
        display_ = host::Display::OpenHeadless(64, 64);
        // The table of files is static too, and registering the archives twice throws, so it is
        // emptied before the content is opened.
        RecordStore::SetResourceFiles(nullptr);
        Resource::OpenContent();
    }
    static void TearDownTestSuite() { display_ = nullptr; }

    static inline std::unique_ptr<host::Display> display_;
};

TEST_F(ResourceTest, ArchivesKeepTheirNumbers) {
    // A sample with the first and the last number, 0 and 36, which fits the count of 37. It has
    // both seasonchip and season_chip, two archives whose names differ by one character.
    const struct {
        int32_t record;
        int32_t number;
        String name;
    } kSome[] = {{Resource::RSRES_BACKGROUND, 0, u"background"},
                 {Resource::RSRES_COM, 5, u"com"},
                 {Resource::RSRES_SOUND, 13, u"sound"},
                 {Resource::RSRES_SEASONCHIP, 15, u"seasonchip"},
                 {Resource::RSRES_SEASON_CHIP, 16, u"season_chip"},
                 {Resource::RSRES_XLS, 17, u"xls"},
                 {Resource::RSRES_AIRPLANE, 21, u"airplane"},
                 {Resource::RSRES_新しいフォルダー, 28, u"新しいフォルダー"},
                 {Resource::RSRES_CHIP2, 29, u"chip2"},
                 {Resource::RSRES_NEWGAME, 36, u"newgame"}};
    EXPECT_EQ(Resource::ARCHIVES, 37);
    for (const auto& [record, number, name] : kSome) {
        EXPECT_EQ(record, number);
        EXPECT_EQ(RecordStore::GetResourceFile(number), name);
    }
    // Opening the content has already registered them, and a second time must fail loudly instead
    // of shifting the numbers.
    EXPECT_THROW(Resource::RegisterArchives(), Exception);
    EXPECT_FALSE(RecordStore::ReadRecord(1, Resource::RSRES_XLS).IsNull());
}

TEST_F(ResourceTest, IdsAreThoseOfTheContent) {
    // Whatever the content lists goes in, and whatever the tables know is struck out again. What
    // is left at the end has no row in the tables.
    std::set<std::string> listed;
    // If the list can't be opened no line is read, and the erasures below fail for every id.
    std::ifstream list(SourcePath("content/resources.txt"));
    for (std::string line; std::getline(list, line);) {
        std::istringstream words(line);
        std::string archive, kind, name, id;
        words >> archive >> kind >> name >> id;
        // These archives belong to the framework and its libraries and have no rows in the game's
        // own tables.
        const bool isBuiltIn =
            archive == "component" || archive == "system" || archive == "veltolib" || archive == "billing";
        // Only names with a capital from A to Z are expected in the tables. One in lower case or
        // in Japanese alone is left out.
        const bool hasAccessor =
            std::ranges::any_of(name, [](char letter) { return letter >= 'A' && letter <= 'Z'; });
        // The test for an empty word comes first, so a blank line is dropped before its first
        // letter is read.
        if (!archive.empty() && archive[0] != '#' && !isBuiltIn && hasAccessor)
            listed.insert(archive + " " + kind + " " + name + " " + id);
    }
    for (const Table& table : kTables) {
        const std::string archive = String(Resource::Get(table.record).name).ToUtf8();
        // erase gives 1 only for an entry that is still there. A wrong number, a misspelt name or
        // a second row for the same id therefore gives 0.
        for (const Id& id : table.ids)
            EXPECT_EQ(listed.erase(archive + " " + id.kind + " " + id.constant + " " + std::to_string(id.id)),
                      1u)
                << id.constant;
    }
    // The message is put together only when the check fails, so begin() isn't read from an empty
    // set.
    EXPECT_TRUE(listed.empty()) << *listed.begin();
}

TEST_F(ResourceTest, EveryAccessorAnswers) {
    // Every archive is loaded before the first question, because the accessors throw without their
    // archive.
    for (const Table& table : kTables)
        Resource::Load(table.record);
    for (const Table& table : kTables) {
        for (const Id& id : table.ids)
            EXPECT_TRUE(id.answers()) << id.kind << " " << id.constant;
    }
    EXPECT_EQ(R::Com::Image::Resource(), R::Com::img()[99]);
    EXPECT_EQ(R::Airplane::Image::B747B(), R::Airplane::img()[13]);
    EXPECT_EQ(R::SeasonChip::Folder(), u"season_chip");
    EXPECT_EQ(R::Sound::Title()->GetState(), SoundBase::PAUSED);

    // Every set shows something that its archive has.
    for (const Table& table : kTables) {
        // Ids may have gaps, so an empty slot is no fault here. Those with a constant were checked
        // for null above.
        for (const Ref<Seb>& set : (*Resource::Get(table.record).slot)->seb) {
            if (!set) continue;
            // The second frame is judged only if the first is empty and there is another. A set
            // with a single empty frame still fails.
            const int32_t frame = set->CheckEmpty(0) && set->Length() > 1 ? 1 : 0;  // a dark wall has no lamp
            EXPECT_FALSE(set->CheckEmpty(frame)) << set->GetName().ToUtf8();
            // A sprite may have a negative TexId and needs no picture then. Any other must find
            // one in its set.
            for (const auto& sprite : set->GetSprites(frame))
                EXPECT_TRUE(sprite.TexId < 0 || set->GetImage(sprite.TexId)) << set->GetName().ToUtf8();
        }
    }
    for (const Table& table : kTables)
        Resource::Dispose(table.record);
    // After disposal an accessor has to throw and not hand out a null picture that fails somewhere
    // later.
    EXPECT_THROW(R::Ranking::Gauge(), Exception);
    EXPECT_THROW(R::Ranking::Image::Namebar(), Exception);
}

TEST_F(ResourceTest, SeasonsHaveTheirOwnPictures) {
    std::set<int32_t> colours;
    for (int32_t season = 0; season < 4; ++season) {
        R::SeasonChip::Load(u"img" + String::Of(season));
        // The same pixel of the ground is taken in each season. A set drops duplicates, so four
        // entries mean four different colours.
        colours.insert(R::SeasonChip::Ground()->GetPixel(0, 0, 30, 15));
    }
    EXPECT_EQ(colours.size(), 4u);
    R::SeasonChip::Dispose();
}

// One texture for all people spares the device hundreds of changes in a frame.
TEST_F(ResourceTest, PicturesInAtlasesAreThoseOfTheirFiles) {
    // Compares the pictures that came from an atlas with the same files loaded on their own, and
    // returns how many there were. Without that number the test would pass even if no picture was
    // in an atlas.
    const auto compare = [](int32_t record) {
        const Ref<velto::teskel::util::JarInflater> files = Resource::Open(record);
        int32_t inAtlas = 0;
        for (const Ref<Image>& image : (*Resource::Get(record).slot)->img) {
            if (!image || !image->GetAtlasRegion()) continue;
            const Ref<Image> own = Image::Load(files->GetData(image->GetName()));
            const int32_t width = own->GetWidth(), height = own->GetHeight();
            // Equal pixels aren't enough, as the alpha type belongs to the picture as well.
            EXPECT_EQ(image->GetAlphaType(), own->GetAlphaType()) << image->GetName().ToUtf8();
            EXPECT_EQ(image->GetNativePixels(0, 0, width, height), own->GetNativePixels(0, 0, width, height))
                << image->GetName().ToUtf8();
            inAtlas++;
        }
        return inAtlas;
    };
    // Here and in the loops below the atlas is loaded first and the archive after it.
    LoadPreparedAtlas();
    for (const int32_t record : {Resource::RSRES_BODY, Resource::RSRES_HEAD}) {
        Resource::Load(record);
        const auto& all = (*Resource::Get(record).slot)->img;
        // Every body and every head must be in the atlas, so the number is compared with all the
        // slots that aren't empty.
        EXPECT_EQ(compare(record),
                  std::ranges::count_if(all, [](const auto& image) { return image != nullptr; }));
        Resource::Dispose(record);
    }
    Resource::Load(Resource::RSRES_COM);
    // Only some of this archive's pictures are in the atlas, so the expected number is fixed.
    // Adding or removing one there means changing it.
    EXPECT_EQ(compare(Resource::RSRES_COM), 8);
    Resource::Dispose(Resource::RSRES_COM);
    for (int32_t season = 0; season < 4; season++) {
        LoadSeasonAtlas(season);
        R::SeasonChip::Load(u"img" + String::Of(season));
        EXPECT_GT(compare(Resource::RSRES_SEASON_CHIP), 15);
    }
    for (int32_t grade = 1; grade <= 3; grade++) {
        LoadGradeAtlas(grade);
        R::Chip2::Load(u"img" + String::Of(grade));
        EXPECT_GT(compare(Resource::RSRES_CHIP2), 1);
    }
    R::SeasonChip::Dispose();
    R::Chip2::Dispose();
    // The manager is shared by the whole process, so its atlases would otherwise still be there
    // for the tests that follow.
    velto::teskel::ui::ImageAtlasManager::GetInstance().Dispose();
}

TEST_F(ResourceTest, TheLibrarysPicturesReturnAfterTheyHaveExpired) {
    R::Library::Veltolib::Load();
    const Ref<Image> ripple = R::Library::Veltolib::img()[R::Library::Veltolib::IMG_TOUCH_EFFECT];
    ripple->Use();
    // Moves the shared counter on by 100, so the picture counts as long unused without any
    // waiting.
    velto::common::cfg::Config::checkCount_ += 100;
    Image::UnuseExpirationImages();
    EXPECT_FALSE(ripple->GetImage());
    // The picture object stays valid after its pixels are released, and using it again has to
    // bring them back.
    ripple->Use();
    EXPECT_TRUE(ripple->GetImage());
    // Drops the library, so the next test that needs it loads it afresh.
    R::Library::Veltolib::resource = nullptr;
}

TEST_F(ResourceTest, BuiltInTablesAreComplete) {
    R::Framework::Component::Load();
    R::Framework::System::Load();
    R::Library::Veltolib::Load();
    // Two null slots would also be equal, so the next line asks whether there is a set at all.
    EXPECT_EQ(R::Framework::Component::SideFukidashi(), R::Framework::Component::seb()[18]);
    EXPECT_TRUE(R::Framework::Component::SideFukidashi());
    EXPECT_TRUE(R::Framework::System::Watch());
    EXPECT_TRUE(R::Library::Veltolib::Review());
    const Ref<Image> ripple = R::Library::Veltolib::img()[R::Library::Veltolib::IMG_TOUCH_EFFECT];
    ripple->Use();
    EXPECT_GE(ripple->GetWidth(), 80);

    // Another picture can take the place of one of a window.
    const Ref<Image> other = R::Framework::System::img()[0];
    // A custom picture goes before the archive's own under the same number. The resource is
    // static, so the entry has to be cleared, and then the archive's picture answers again.
    R::Framework::Component::resource->CustomImages[0] = other;
    EXPECT_EQ(R::Framework::Component::GetImage(0), other);
    R::Framework::Component::resource->CustomImages.clear();
    EXPECT_EQ(R::Framework::Component::GetImage(0), R::Framework::Component::img()[0]);
}

}  // namespace
}  // namespace tarnwick::resource
