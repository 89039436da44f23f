/*
 * Finds out which archives have changed sources, makes those again and puts the results in the
 * output folder if nothing failed. Builder::Run sets up a task for each wanted target. Its Make
 * compares a fingerprint of the sources with the stamp of the last build, and if they differ, it
 * leaves the new files and a new stamp in the shared Delivery. Run collects all tasks first and
 * writes the delivery at the very end. The task for "sound" has its own thread; the others run one
 * by one on the caller's.
 */
#include "tools/content/Build.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <future>
#include <mutex>
#include <set>
#include <sstream>

#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "tools/content/Archive.h"
#include "tools/content/Atlases.h"
#include "tools/content/Library.h"
#include "tools/content/maps/MapArchive.h"
#include "tools/content/tables/Tables.h"
#include "tools/content/texts/LanguageFiles.h"

namespace tarnwick::content {

namespace fs = std::filesystem;
using velto::teskel::util::Encrypter;
using velto::teskel::util::JarWriter;

namespace {

// These files can be made again at any time, so it isn't necessary to wait for the disk.
void WriteFile(const fs::path& file, std::span<const uint8_t> content) {
    fs::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    // A file that couldn't be opened or a full disk shows here. The stream's destructor would
    // close the file without reporting an error.
    if (!stream.flush()) throw SourceError("can't write " + file.string());
}

// What a build has made. It reaches the disk only when all of it is sound, for archives count on each other:
// a map on the sizes in the tables, the tables on the sprite sets. A game that runs or starts meanwhile finds
// every file whole.
class Delivery {
public:
    void Remove(const fs::path& path) {
        const std::lock_guard lock(mutex_);
        stale_.push_back(path);
    }
    void Add(const fs::path& file, std::span<const uint8_t> content) {
        const std::lock_guard lock(mutex_);
        // The content is copied, so the caller's buffer may go as soon as this returns.
        files_.emplace_back(file, host::Bytes(content.begin(), content.end()));
    }
    // Takes no lock, so all tasks must have ended. New files are first written in full beside the
    // old ones, under a name with "~", and renamed after the last is written; a rename replaces
    // the old file in one step. Renames follow the order of Add.
    void Write() const {
        // A path that doesn't exist is no error here, as with the stamp of a target that is made
        // for the first time.
        for (const fs::path& path : stale_)
            fs::remove_all(path);
        for (const auto& [file, content] : files_)
            WriteFile(file.string() + "~", content);
        for (const auto& [file, content] : files_)
            fs::rename(file.string() + "~", file);
    }

private:
    std::mutex mutex_;  // the tunes come from a thread of their own
    std::vector<fs::path> stale_;
    std::vector<std::pair<fs::path, host::Bytes>> files_;
};

// Pack is an encrypted ".dat" in Data, Folder is loose files in Data, and BuiltIn is an
// unencrypted pack in Library.
enum class Form { Pack, Folder, BuiltIn };

struct Target {
    std::string name;
    Form form;
};

std::vector<Target> ListTargets() {
    std::vector<Target> targets;
    const auto add = [&](const String& name, Form form) { targets.push_back({name.ToUtf8(), form}); };
// Each ARCHIVE line of the included list becomes a call of `add`, so its last argument must be the
// name of a Form. NAME_ONLY lines expand to nothing and give no target.
#define ARCHIVE(Constant, name, slot, Kind) add(name, Form::Kind);
#define NAME_ONLY(Constant, name)
#include "game/resource/Archives.def"
#undef ARCHIVE
#undef NAME_ONLY
    add(u"billing", Form::Pack);  // loaded by the one form that shows it
    for (const char* name : {"component", "system", "veltolib"})
        targets.push_back({name, Form::BuiltIn});
    return targets;
}

// 64 bits are plenty to notice a change.
class Fingerprint {
public:
    void Add(std::string_view text) {
        for (const char letter : text)
            hash_ = (hash_ ^ static_cast<uint8_t>(letter)) * 0x100000001B3u;
        // Marks the end of a text, so that "ab" and "c" are hashed differently from "a" and "bc".
        hash_ = (hash_ ^ 0xFF) * 0x100000001B3u;
    }
    // Also adds the archives from which its pictures are copied.
    void AddArchive(const fs::path& archives, const std::string& name) {
        // Each archive counts once. This also ends the recursion when two archives copy from each
        // other.
        if (!archives_.insert(name).second) return;
        AddFolder(archives / name);
        // Runs over a copy, as the calls inside add to neighbours_.
        for (const std::string& other : std::set(neighbours_))
            AddArchive(archives, other);
    }
    void AddFolder(const fs::path& folder) {
        if (!fs::is_directory(folder)) return;
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) files.push_back(entry.path());
        // The file system lists files in no fixed order, and the hash depends on the order.
        std::sort(files.begin(), files.end());
        for (const fs::path& file : files) {
            // With the relative path, a renamed file changes the fingerprint, but moving the whole
            // source folder doesn't.
            Add(file.lexically_relative(folder).generic_string());
            const std::string text = ReadText(file);
            Add(text);
            if (file.extension() == ".pic") NoteNeighbours(text);
        }
    }
    std::string Text() const { return std::to_string(hash_); }

private:
    void NoteNeighbours(const std::string& text) {
        std::istringstream words(text);
        for (std::string word; words >> word;) {
            // "shared/icon" notes "shared"; a word that begins with a slash notes nothing. A word
            // that names no archive does no harm, since AddFolder passes over folders that don't
            // exist.
            if (const size_t slash = word.find('/'); slash != std::string::npos && slash > 0)
                neighbours_.insert(word.substr(0, slash));
        }
    }

    uint64_t hash_ = 0xCBF29CE484222325u;
    std::set<std::string> archives_, neighbours_;
};

class Builder {
public:
    Builder(const fs::path& sources, const fs::path& output)
        : sources_(sources),
          archives_(sources / "archives"),
          tables_(sources / "tables"),
          output_(output),
          palette_(Source(sources / "colours.txt")),
          resources_(ReadResources(Source(sources / "resources.txt"))),
          key_(Encrypter::ParseKey(String::FromUtf8(ReadText(sources / "Data/encrypt_key.inf")))) {
        // A new compiler may draw differently.
        const fs::path program = fs::read_symlink("/proc/self/exe");
        // Every fingerprint starts from common_, so a newly built program or a change in one of
        // the three files below makes all wanted archives again.
        common_.Add(std::to_string(fs::last_write_time(program).time_since_epoch().count()));
        for (const char* file : {"colours.txt", "resources.txt", "Data/encrypt_key.inf"})
            common_.Add(ReadText(sources / file));
    }

    int32_t Run(const std::vector<std::string>& only) {
        // The tunes take as long as all the rest, and are made beside it: they need neither the game's
        // records nor its textures, which belong to one thread.
        std::map<std::string, std::future<bool>> archives;
        for (const Target& target : ListTargets()) {
            if (!only.empty() && std::ranges::count(only, target.name) == 0) continue;
            // A deferred task runs inside get() below, on this thread and in the order of the
            // names.
            const auto when = target.name == "sound" ? std::launch::async : std::launch::deferred;
            // `target` is captured by value, because the list it comes from is gone when the
            // deferred tasks run.
            archives[target.name] = std::async(when, [this, target] { return Make(target); });
        }
        std::string errors;
        int32_t made = 0;
        for (auto& [name, archive] : archives) {
            // Stays true when Make throws, so a missing folder is reported for a failed archive
            // too.
            bool isNew = true;
            try {
                isNew = archive.get();
            } catch (const std::exception& error) {
                // An error is noted and the loop goes on, so one run reports the errors of all
                // archives. A message that is already in the text isn't repeated.
                if (errors.find(error.what()) == std::string::npos)  // maps need the tables too
                    errors += (errors.empty() ? "" : "\n") + std::string(error.what());
            }
            if (!isNew) continue;
            TellOfMissing(name);
            ++made;
        }
        // Leaves before the delivery is written: one failed archive keeps back the others as well.
        // As no stamps are written either, the next build makes them again.
        if (!errors.empty()) throw SourceError(errors);
        MakeIcon();
        delivery_.Write();
        return made;
    }

private:
    bool Make(const Target& target) {  // false if it stays as it is
        // A copy, so that each target adds its own sources to the same beginning.
        Fingerprint fingerprint = common_;
        fingerprint.AddArchive(archives_, target.name);
        if (target.name == "xls") AddTableSources(fingerprint);
        if (target.name == "atlas") {
            // The atlases are made from other archives, so a changed picture in one of those must
            // count here too.
            for (const AtlasPlan& plan : AtlasPlans())
                for (const AtlasPlan::Part& part : plan.parts)
                    fingerprint.AddArchive(archives_, part.archive);
        }
        std::optional<MapArchive> maps;
        if (exists(sources_ / "maps" / target.name))
            AddMapSources(maps.emplace(sources_, target.name), fingerprint);
        const fs::path stamp = output_ / "stamps" / target.name;
        if (exists(stamp) && ReadText(stamp) == fingerprint.Text()) return false;

        Archive::Files files = MakeFiles(target.name, target.form);
        if (target.name == "atlas")
            files.merge(MakeAtlases([this](const std::string& archive) { return MakeFiles(archive); }));
        // merge keeps an entry that is already there, so a file from the archive's own folder wins
        // over a made one of the same name. The same holds for the atlases above and the tables
        // below.
        if (maps) files.merge(maps->Make(LoadTables(tables_, resources_), palette_, resources_));
        if (target.name == "xls") {
            if (exists(tables_)) files.merge(CompileTables(tables_, resources_));
            AddEnglish(sources_, files);
        }

        // The old stamp is removed before any file is replaced, and the new one is added after the
        // target's files and so renamed after them. If writing breaks off between, there is no
        // stamp, and the next build makes the archive again.
        delivery_.Remove(stamp);
        Write(target, files);
        if (target.name == "xls") WriteLanguageFiles(files);
        const std::string text = fingerprint.Text();
        delivery_.Add(stamp, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
        return true;
    }

    // A picture without a source has yet to be drawn, but a whole folder is more likely lost.
    void TellOfMissing(const std::string& archive) const {
        if (exists(archives_ / archive)) return;
        std::string names;
        for (const Resource& resource : resources_)
            if (resource.archive == archive) names += " " + resource.name;
        if (!names.empty())
            std::printf("%s is missing: placeholders for%s\n", (archives_ / archive).c_str(), names.c_str());
    }

    Archive::Files MakeFiles(const std::string& archive, Form form = Form::Pack) const {
        const std::string ending = form == Form::Folder ? ".txt" : ".inf";
        return Archive(archives_, archive, palette_, resources_, ending).Make();
    }

    void AddMapSources(const MapArchive& maps, Fingerprint& fingerprint) const {
        fingerprint.AddFolder(maps.Folder());
        // Maps are made with values from the tables, so a change in any table makes the archives
        // with maps again.
        fingerprint.AddFolder(tables_);
        for (const std::string& archive : maps.Pictures())
            fingerprint.AddArchive(archives_, archive);
    }

    void MakeIcon() {
        // The icon belongs to no target and has no stamp; it is made on each run that gets this
        // far.
        if (!exists(archives_ / "shared/icon.pic")) return;
        Library shared(archives_, "shared", palette_, 0);
        delivery_.Add(output_ / "icon.png", host::WritePng(shared.Get("icon").canvas.ToPicture()));
    }

    void AddTableSources(Fingerprint& fingerprint) const {
        // The language files are written together with "xls" and have no stamp of their own here,
        // so their sources count towards its fingerprint.
        if (exists(sources_ / "english.txt")) fingerprint.Add(ReadText(sources_ / "english.txt"));
        fingerprint.AddFolder(sources_ / "languages");
        fingerprint.AddFolder(tables_);
    }

    void WriteLanguageFiles(const Archive::Files& tables) {
        const NamedFiles templates = MakeTemplates(tables), packs = CollectLanguagePacks(sources_);
        // The files of "xls" are in the delivery by now, but an exception from here still keeps
        // Run from writing them.
        CheckLanguagePacks(packs, tables, templates);
        for (const auto& [name, content] : templates)
            delivery_.Add(output_ / "Data" / name, content);
        Write({"language", Form::Pack}, packs);
        Write({"langpack", Form::BuiltIn}, MakePairPacks());
    }

    void Write(const Target& target, const Archive::Files& files) {
        const fs::path data = output_ / "Data";
        if (target.form == Form::Folder) {
            const fs::path folder = data / target.name;
            // Done at once and not through the delivery, because directory_iterator throws when
            // the folder doesn't exist.
            fs::create_directories(folder);
            // Clears away files that are no longer made, along with any "~" files left when an
            // earlier build broke off.
            for (const auto& entry : fs::directory_iterator(folder))
                if (!files.contains(entry.path().filename())) delivery_.Remove(entry.path());
            for (const auto& [name, content] : files)
                delivery_.Add(folder / name, content);
            return;
        }
        JarWriter pack;
        for (const auto& [name, content] : files)
            pack.Add(String::FromUtf8(name), content);
        const Bytes bytes = pack.ToByteArray();
        if (target.form == Form::Pack) {
            Encrypter::Encode(bytes, key_);
            return delivery_.Add(data / (target.name + ".dat"), bytes.Span());
        }
        // The name tells which library the pack belongs to: "langpack" becomes
        // "VeltoLibrary.resource.langpack.bytes", "system" becomes
        // "VeltoFramework.resource.system.bytes".
        const bool ofLibrary = target.name == "veltolib" || target.name == "langpack";
        const std::string library = ofLibrary ? "VeltoLibrary" : "VeltoFramework";
        delivery_.Add(output_ / "Library" / (library + ".resource." + target.name + ".bytes"), bytes.Span());
    }

    fs::path sources_, archives_, tables_, output_;
    Palette palette_;
    std::vector<Resource> resources_;
    Bytes key_;
    Fingerprint common_;
    Delivery delivery_;
};

}  // namespace

int32_t Build(const fs::path& sources, const fs::path& output, const std::vector<std::string>& only) {
    return Builder(sources, output).Run(only);
}

}  // namespace tarnwick::content
