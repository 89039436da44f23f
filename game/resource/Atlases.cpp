/*
 * Fills three texture atlases, one for the pictures that stay and one each for the terminal's
 * grade and the season. The Load functions take a prepared picture with its text file from the
 * resources. BuildAtlas instead gathers pictures from loaded folders and packs them into the main
 * atlas. With CREATE_ATLAS it then hands MakeLoadAtlas to the UI thread, which saves that atlas
 * and packs and saves each grade and season in turn.
 */
#include "game/resource/Atlases.h"

#include <algorithm>
#include <filesystem>

#include "base/teskel/io/Storage.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/R.h"
#include "game/cfg/MyConfig.h"
#include "host/device/Device.h"
#include "host/drawing/PictureFile.h"

namespace tarnwick::resource {

using cfg::MyConfig;
using velto::teskel::io::Storage;
using velto::teskel::ui::Image;
using velto::teskel::ui::ImageAtlasManager;
using velto::teskel::ui::Seb;
using velto::teskel::ui::Sprite;
using velto::teskel::util::Log;

namespace {

// These numbers are also part of the file names that FileOf makes, so atlas 0 belongs to
// "atlas/ImageAtlas0".
constexpr int32_t kMainAtlas = 0, kGradeAtlas = 1, kSeasonAtlas = 2;
constexpr int32_t kMainSide = 2048, kSmallSide = 1024;

constexpr int32_t kWholeFolders[] = {Resource::RSRES_CHIP,   Resource::RSRES_CHART_CHIP, Resource::RSRES_LAMP,
                                     Resource::RSRES_BODY,   Resource::RSRES_HEAD,       Resource::RSRES_BAG,
                                     Resource::RSRES_GADGET, Resource::RSRES_VEHICLE};

// From other folders, only the sets that are drawn in nearly every frame.
constexpr const Ref<Seb>& (*kBusySets[])() = {
    R::Game::Fault,
    R::Game::Rain,
    R::Game::Blizzard,
    R::Game::MarshallerGo,
    R::Game::MarshallerIdle,
    R::Game::MarshallerStop,
    R::Game::MarshallerStraight,
    R::Game::MarshallerSpot,
    R::Game::SpotCar,
    R::Game::BathSmoke,
    R::Com::Calender,
    R::Com::Gauge,
    R::Com::New,
    R::Com::NumCalendar,
    R::Com::NumPoint,
    R::Com::NumMoney,
    R::Com::Point,
    R::Com::Pointbar,
    R::Com::Questbox,
    R::Com::Icon,
    R::Com::Season,
    R::Com::Topbar,
    R::Game::IconQuest,
    R::Game::FairConfeti,
};

// Pictures that contain words are only prepared in Japanese; other languages load their own.
std::vector<String> ExcludedFiles() {
    if (velto::teskel::util::Language::Japanese()) return {u"icon_item2.png"};
    return {u"get.png",        u"new.png",      u"ampm.png",    u"airport_popularity.png",
            u"saveload.png",   u"full.png",     u"stamina.png", u"use.png",
            u"icon_item2.png", u"calender.png", u"max.png",     u"best.png",
            u"level.png",      u"levelup.png",  u"up.png",      u"build_str.png",
            u"checkin.png",    u"rank_str.png", u"up_down.png"};
}

// Gives the path without its ending, since each atlas has a ".png" and a ".txt". LoadPreparedAtlas
// uses it among the resources, Export among the player's files.
String FileOf(int32_t atlas) {
    return u"atlas/ImageAtlas" + String::Of(atlas);
}

// Collects the pictures, each one once, in the order in which they are first used.
struct Gathering {
    std::vector<Ref<Image>> images;

    void Add(const Ref<Image>& image) {
        if (image && std::ranges::find(images, image) == images.end()) images.push_back(image);
    }
    // The archive must have a slot and be loaded already, because both are used without a test.
    void AddFolder(int32_t record) {
        for (const Ref<Image>& image : (*Resource::Get(record).slot)->img)
            Add(image);
    }
    // Goes through the frames, so pictures of the set that no sprite shows are left out. A TexId
    // outside the set's images adds nothing.
    void AddSet(const Seb& seb) {
        const Seb::Images all = seb.img();
        for (int32_t frame = 0; frame < seb.Length(); frame++)
            for (const Sprite& sprite : seb.GetSprites(frame))
                if (sprite.TexId >= 0 && sprite.TexId < all.Length()) Add(all[sprite.TexId]);
    }
};

// ---- Only for a developer: writes the atlases into "load_atlas/" among the player's files. They are shipped
// from there

Bytes ReadOwn(const String& file) {
    return Storage::Read(Storage::MEDIA_DATAFOLDER, file);
}

void WriteOwn(const String& file, const Bytes& data) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, file, data);
}

// Returns the file of the picture.
String Export(int32_t atlas, const String& name) {
    // Saving comes first, because the next two lines read the files of this atlas back to copy
    // them under their new name.
    ImageAtlasManager::GetInstance().SavePng(atlas);
    WriteOwn(u"load_atlas/" + name + u".png", ReadOwn(FileOf(atlas) + u".png"));
    WriteOwn(u"load_atlas/" + name + u".txt", ReadOwn(FileOf(atlas) + u".txt"));
    return u"load_atlas/" + name + u".png";
}

// Only one of the variants is in the texture at a time, in the same place. So all get the height of the
// highest.
void AdjustImageAtlas(const std::vector<String>& files) {
    // Two passes are needed, since the greatest height is known only after all pictures have been
    // read.
    std::vector<host::Picture> pictures;
    int32_t maxHeight = 0;
    for (const String& file : files) {
        pictures.push_back(host::ReadPicture(ReadOwn(file).Span()).value());
        maxHeight = std::max(maxHeight, pictures.back().height);
    }
    Log::Info(u"maxHeight:" + String::Of(maxHeight));
    for (size_t i = 0; i < files.size(); i++) {
        host::Picture& picture = pictures[i];  // its rows begin at the bottom
        // Blank rows at the start of the data lie under the picture, so its distance from the top
        // edge stays the same. At a width of 1024, going from 512 to 768 rows puts 256 * 1024
        // zeros in front. The old height is needed here, so it is replaced afterwards.
        picture.argb.insert(picture.argb.begin(), (maxHeight - picture.height) * picture.width, 0);
        picture.height = maxHeight;
        WriteOwn(files[i], Bytes::Of(host::WritePng(picture)));
        Log::Info(u"save:" + files[i]);
    }
}

// Makes an atlas for each list of pictures in the folder, beginning with "img" + `firstList`.
void ExportVariants(int32_t record, int32_t atlas, const String& name, int32_t firstList, int32_t count) {
    // Files count from 0 wherever the lists begin: for the grades, "img1" to "img3" become
    // "chip2_0" to "chip2_2". Each turn replaces what the archive's slot holds, so the last list
    // stays loaded at the end.
    std::vector<String> files;
    for (int32_t n = 0; n < count; n++) {
        Resource::Load(record, u"img" + String::Of(firstList + n));
        Gathering variant;
        variant.AddFolder(record);
        ImageAtlasManager::GetInstance().ImageToAtlas(atlas, kSmallSide, variant.images, nullptr);
        files.push_back(Export(atlas, name + String::Of(n)));
    }
    AdjustImageAtlas(files);
}

void MakeLoadAtlas() {
    constexpr int32_t kGrades = 3, kSeasons = 4;
    // The old folder is deleted first, so no file of an earlier export remains among the new ones.
    // The main atlas is saved as BuildAtlas left it, while the other two are packed here.
    Storage::Delete(Storage::MEDIA_DATAFOLDER, u"load_atlas/");
    Export(kMainAtlas, u"ImageAtlas0");
    ExportVariants(Resource::RSRES_CHIP2, kGradeAtlas, u"chip2_", 1, kGrades);
    ExportVariants(Resource::RSRES_SEASON_CHIP, kSeasonAtlas, u"schip_", 0, kSeasons);
    const std::filesystem::path files = Storage::Open(Storage::MEDIA_DATAFOLDER)->Folder().ToUtf8();
    host::Device::Current().OpenFolder(files / "load_atlas");
}

// Both files are checked before the manager is called, so a missing one throws and leaves the
// atlas as it was.
void LoadAtlas(int32_t atlas, const String& file, const std::vector<String>& excluded = {}) {
    const Bytes picture = Storage::Read(Storage::MEDIA_RESOURCE, file + u".png");
    const Bytes hint = Storage::Read(Storage::MEDIA_RESOURCE, file + u".txt");
    if (picture.IsNull() || hint.IsNull()) throw IOException(u"there is no " + file);
    ImageAtlasManager::GetInstance().LoadImageAtlas(
        atlas, Image::Load(picture), velto::teskel::util::StringUtil::GetString(hint), excluded);
}

}  // namespace

void LoadPreparedAtlas() {
    LoadAtlas(kMainAtlas, FileOf(kMainAtlas), ExcludedFiles());
}

void LoadSeasonAtlas(int32_t season) {
    LoadAtlas(kSeasonAtlas, u"atlas/schip_" + String::Of(season));
}

// Grades count from 1 and their files from 0, so grade 2 loads "chip2_1". Seasons count from 0 and
// need no shift.
void LoadGradeAtlas(int32_t grade) {
    LoadAtlas(kGradeAtlas, u"atlas/chip2_" + String::Of(grade - 1));
}

// True where the main atlas is to be packed at run time. LOAD_ATLAS rules that out, and so does
// the editor unless it is creating atlases. On Android the system must also be above 20, so 21 is
// the first that packs.
bool NeedsAtlasStage() {
    constexpr int32_t kLastWeakSystem = 20;
    if (MyConfig::LOAD_ATLAS || (MyConfig::TESKEL_EDITOR && !MyConfig::CREATE_ATLAS)) return false;
    return MyConfig::APPLI_TYPE != MyConfig::APPLITYPE_ANDROID ||
           velto::teskel::native::VeltoPlugin::GetSDK() > kLastWeakSystem;
}

void BuildAtlas() {
    Gathering main;
    for (const int32_t record : kWholeFolders)
        main.AddFolder(record);
    // Sets come after the whole folders, and a picture that a folder already brought isn't added
    // again.
    for (const auto set : kBusySets)
        main.AddSet(*set());
    ImageAtlasManager::GetInstance().ImageToAtlas(kMainAtlas, kMainSide, main.images, nullptr);
    // This has to follow the packing, because the export begins by saving the main atlas.
    if (MyConfig::CREATE_ATLAS) velto::teskel::ui::UiThread::RunOnUiThread(MakeLoadAtlas);
}

}  // namespace tarnwick::resource
