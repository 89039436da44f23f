// Makes the game's content from its sources, see content/README.md.
#include <algorithm>
#include <cstdio>
#include <set>

#include "base/Finally.h"
#include "base/teskel/util/text/Language.h"
#include "framework/formula/FormulaBase.h"
#include "game/cfg/MyConfig.h"
#include "host/files/Files.h"
#include "host/headless/ProgramOptions.h"
#include "host/sound/OggWriter.h"
#include "tools/content/Build.h"
#include "tools/content/ContactSheet.h"
#include "tools/content/Library.h"
#include "tools/content/Tunes.h"
#include "tools/content/maps/MapArchive.h"
#include "tools/content/maps/MapPicture.h"
#include "tools/content/story/Review.h"
#include "tools/content/tables/Schema.h"
#include "tools/content/tables/Tables.h"
#include "tools/content/texts/Check.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;

constexpr const char* kUsage =
    "content build [SOURCES OUTPUT]                   all archives that changed (content, build/content)\n"
    "content pack FILE.csv                            a language pack to fill in, with every text in "
    "English\n"
    "content check [TREE]                             missing English, missing parts of facilities, dead "
    "ends\n"
    "content tables [SOURCES [FILE]]                  tries the tables and counts them, or prints one: "
    "chips.txt\n"
    "content draw ARCHIVE/PICTURE OUT.png [VARIANT]   one picture, four times as large\n"
    "content draw FOLDER/MAP OUT.png                  a whole map of the folder, such as map/map00\n"
    "content draw FOLDER/MODEL OUT.png [FRAME]        a model with its plan, as it is and mirrored\n"
    "content sheet ARCHIVE OUT.png [VARIANT]          all its pictures that have a source, twice as large\n"
    "content play FILE.tune OUT.ogg                   one sound\n"
    "content eval FORMULA                             the value of a formula without properties\n"
    "\nPictures are read from the folder \"content\" of the current one.\n";

// Both must stay relative: Check appends kSources to its tree, and an absolute path would replace
// the tree instead.
const fs::path kSources = "content", kOutput = "build/content";

// `number` is the variant of a picture, or the frame of a model; -1 when none was given.
host::Picture Draw(const std::string& path, int32_t number) {
    constexpr int32_t kTimes = 4;
    // Parts the path at the first slash: "map/map00" is the folder "map" and the name "map00".
    const size_t slash = path.find('/');
    if (slash == std::string::npos) throw SourceError("Which picture of " + path + "?");
    const std::string folder = path.substr(0, slash), name = path.substr(slash + 1);
    // A folder of maps wins over an archive of the same name. It gets the number as it came, so -1
    // still tells that none was given, whereas the library below gets 0 instead.
    if (exists(kSources / "maps" / folder))
        return DrawFromMapFolder(kSources, kOutput, folder, name, number).ToPicture();
    const Palette palette(Source(kSources / "colours.txt"));
    Library library(kSources / "archives", folder, palette, std::max(number, 0));
    return library.Get(name).canvas.Enlarged(kTimes).ToPicture();
}

void DrawSheet(const std::string& archive, const std::string& file, int32_t variant) {
    constexpr int32_t kTimes = 2;
    const Palette palette(Source(kSources / "colours.txt"));
    Library library(kSources / "archives", archive, palette, variant);
    // The folder is listed in no certain order; the set sorts the names, so the sheet shows the
    // pictures in the same order each time.
    std::set<std::string> names;
    for (const auto& entry : fs::directory_iterator(kSources / "archives" / archive))
        if (entry.path().extension() == ".pic") names.insert(entry.path().stem());
    ContactSheet sheet;
    for (const std::string& name : names)
        sheet.Add(name, library.Get(name).canvas);
    host::Files::Write(fs::absolute(file), host::WritePng(sheet.Draw().Enlarged(kTimes).ToPicture()));
}

// Runs all checks that apply before it fails, so one call shows the complaints of texts, map and
// story together. The complaints go to stdout; the advice is thrown at the end, which makes main
// return 1.
void Check(const fs::path& tree) {
    std::string advice;
    const auto tell = [&](const std::vector<std::string>& complaints, const std::string& whatToDo) {
        for (const std::string& complaint : complaints)
            std::puts(complaint.c_str());
        // However many complaints a check has, its advice is added once, on a line of its own.
        if (!complaints.empty()) advice += (advice.empty() ? "" : "\n") + whatToDo;
    };
    tell(CheckTexts(tree), "The head of content/english.txt tells what to do.");
    const fs::path sources = tree / kSources;
    const bool hasMap = exists(sources / "maps/map"), hasStory = exists(sources / "tables/story");
    // The tables are loaded only for the map or the story, so a tree with neither needs no
    // resources, tables or colours here.
    if (hasMap || hasStory) {
        // The order is fixed: the tables are read with the resources, and both checks below need
        // the names that come out of the tables.
        const std::vector<Resource> resources = ReadResources(Source(sources / "resources.txt"));
        const Names names = LoadTables(sources / "tables", resources);
        const Palette palette(Source(sources / "colours.txt"));
        if (hasMap)
            tell(MapArchive(sources, "map").CheckNeeds(names, palette, resources),
                 "For facilities see content/README.md.");
        if (hasStory) tell(Review::Run(names, sources, resources), "For the story see content/README.md.");
    }
    // stdout may be buffered while the advice goes to stderr, so without this the advice could
    // appear above the complaints.
    std::fflush(stdout);
    if (!advice.empty()) throw SourceError(advice);
}

// The library also writes a whole copy into the player's data folder, which is a temporary one here.
void WriteEmptyPack(const fs::path& file) {
    using velto::common::cfg::Config;
    using velto::teskel::util::Language;
    // Stands before anything is written, so a pack that a translator has already filled in is
    // never replaced.
    if (exists(file))
        throw SourceError(file.string() + " is there already. Write another, and take new texts from it.");
    // Lies next to the pack: "new.csv" gets "new.csv.tmp" for as long as this runs.
    const fs::path player = fs::absolute(file.string() + ".tmp");
    // Set up before the library can write, so the folder also goes when one of the steps below
    // throws.
    const Finally clean([&] { fs::remove_all(player); });
    // Must come before the template is made, or the library's copy would land in another data
    // folder.
    host::Files::SetDataFolder(player);
    Config::Create(&cfg::MyConfig::Values());
    Config::LANGUAGE = Language::ENGLISH;
    const std::string text =
        Language::MakeLangPackTemplate(false, Config::APPLI_VERSION).OrgData.ToUtf8() + "\n";
    host::Files::Write(fs::absolute(file), host::Bytes(text.begin(), text.end()));
}

// Compiles the tables before it looks at the name of the file, so an error thrown for one table
// also stops the printing of another.
void ShowTables(const fs::path& sources, const std::string& file) {
    const auto files = CompileTables(sources / "tables", ReadResources(Source(sources / "resources.txt")));
    if (file.empty()) {
        for (const Table& table : Tables()) {
            // The first line of a table is not counted as a row: 41 line ends give 40 rows.
            std::printf("%-12s %-21s %4td rows %3zu columns\n", table.word.c_str(), table.file.c_str(),
                        std::ranges::count(files.at(table.file), '\n') - 1, table.columns.size());
        }
    } else if (files.contains(file)) {
        std::fwrite(files.at(file).data(), 1, files.at(file).size(), stdout);
    } else {
        throw SourceError("There is no table " + file);
    }
}

// Returns false when the words fit no command, and main then prints the usage. A command that
// fails throws instead, so the two are told apart.
bool Run(const std::vector<std::string>& words) {
    // No command takes options, so a single one turns the whole call down before anything is
    // written.
    if (std::ranges::any_of(words, host::IsOption)) return false;
    if ((words.size() == 1 || words.size() == 3) && words[0] == "build") {
        // The folders are given both or not at all; "build" with one path falls through to the
        // usage.
        const int32_t made = words.size() == 3 ? Build(words[1], words[2]) : Build(kSources, kOutput);
        // A build that finds nothing to do stays silent.
        if (made > 0) std::printf("Archives made: %d\n", made);
    } else if (words.size() == 2 && words[0] == "pack") {
        WriteEmptyPack(words[1]);
    } else if ((words.size() == 1 || words.size() == 2) && words[0] == "check") {
        Check(words.size() == 2 ? words[1] : ".");
    } else if (!words.empty() && words.size() <= 3 && words[0] == "tables") {
        ShowTables(words.size() > 1 ? fs::path(words[1]) : kSources, words.size() > 2 ? words[2] : "");
    } else if (words.size() >= 3 && words.size() <= 4 && words[0] == "draw") {
        const host::Picture picture = Draw(words[1], words.size() == 4 ? std::atoi(words[3].c_str()) : -1);
        host::Files::Write(fs::absolute(words[2]), host::WritePng(picture));
    } else if (words.size() >= 3 && words.size() <= 4 && words[0] == "sheet") {
        // Unlike for "draw", a missing variant is 0 here, because DrawSheet hands it to the
        // library as it is.
        DrawSheet(words[1], words[2], words.size() == 4 ? std::atoi(words[3].c_str()) : 0);
    } else if (words.size() == 3 && words[0] == "play") {
        const Sound sound = PlayTune(Source(fs::path(words[1])));
        // The rate must be the one at which PlayTune made the samples, or pitch and tempo would
        // both shift.
        host::Files::Write(fs::absolute(words[2]),
                           host::EncodeOgg(sound.samples, sound.channels, kSoundRate));
    } else if (words.size() == 2 && words[0] == "eval") {
        const auto value = velto::framework::formula::Formula::Calculate(String::FromUtf8(words[1]));
        std::puts(value.ToString().ToUtf8().c_str());
    } else {
        return false;
    }
    return true;
}

}  // namespace
}  // namespace tarnwick::content

int main(int count, char** arguments) {
    try {
        // The name of the program is left out, so the command is the first word that Run sees.
        if (tarnwick::content::Run({arguments + 1, arguments + count})) return 0;
        std::fputs(tarnwick::content::kUsage, stderr);
    } catch (const std::exception& error) {
        // Catching here also makes sure that the stack is unwound: without a handler the program
        // could end before WriteEmptyPack has removed its temporary folder.
        std::fprintf(stderr, "%s\n", error.what());
    }
    // Reached after the usage as well as after an error, so a script sees failure in both cases,
    // and also when "check" has complaints.
    return 1;
}
