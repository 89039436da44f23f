/*
 * Builds the files of a map folder's archive from text sources, or lists what its facilities lack.
 * The constructor reads just the setting. Make and CheckNeeds then begin with the same steps:
 * CheckSetting compares the setting's names with the loaded tables and the resources, ListModels
 * gathers the models and numbers their sprite sets, and ReadPlans reads the plans beside the
 * pictures. This order lets a wrong name in the setting come up before a plan or map is read. Both
 * methods are const and gather models and plans afresh at each call.
 */
#include "tools/content/maps/MapArchive.h"

#include <algorithm>
#include <deque>

#include "framework/data/BaseData.h"
#include "framework/data/RecordClass.h"
#include "framework/map/CellArea.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"
#include "tools/content/maps/Layout.h"
#include "tools/content/maps/Needs.h"
#include "tools/content/maps/Plans.h"

namespace tarnwick::content {

namespace fs = std::filesystem;
using chips::data::MapSetting;
using chips::data::MapWriter;
using chips::data::ModelCore;

namespace {

// A folder that doesn't exist counts as empty. The files are sorted because a directory lists them
// in no set order, and the plans would otherwise be read in a different order from one machine to
// the next.
std::vector<fs::path> FilesOf(const fs::path& folder, const std::string& ending) {
    std::vector<fs::path> files;
    if (!is_directory(folder)) return files;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() == ending) files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

// What VfMap::LoadText reads: one line, with the top model of each cell.
std::string AsTable(const chips::Grid<MapWriter::Stack>& cells) {
    std::string text;
    for (const auto [x, y] : chips::CellsOf({0, 0, cells.Width(), cells.Height()})) {
        // An empty cell is written as -1,0. Two rows of two cells come out like 5,0&-1,0@7,2&5,0
        // with & between cells, @ between rows and nothing before the first.
        const auto [model, frame] = cells[y][x].empty() ? MapWriter::Piece{-1, 0} : cells[y][x].front();
        text += x > 0 ? "&" : y > 0 ? "@" : "";
        text += std::to_string(model) + "," + std::to_string(frame);
    }
    return text;
}

}  // namespace

// source_ is built from folder_, so folder_ must stay declared before it.
MapArchive::MapArchive(const fs::path& sources, const std::string& name)
    : name_(name),
      folder_(sources / "maps" / name),
      archives_(sources / "archives"),
      source_(folder_ / "setting.txt") {
    ReadSetting(source_);
}

void MapArchive::ReadSetting(Source& source) {
    using Views = MapSetting::Entry::Views;
    while (source.NextLine()) {
        const std::string word = source.Word();
        if (word == "table") {
            // The place is kept because the table can be checked only later, in CheckSetting,
            // whose error should still point here.
            tableLine_ = source.Here();
            table_ = source.Word();
        } else if (word == "pictures") {
            picturesLine_ = source.Here();
            while (source.HasWord())
                pictures_.push_back(source.Word());
        } else if (word == "view") {
            setting_.View =
                Choose(source.Word(), {"isometric", "top"}, source) == 0 ? Views::Isometric : Views::Top;
            setting_.ChipSize.Width = source.Number();
            setting_.ChipSize.Height = source.Number();
        } else if (word == "depth") {
            // The position of the word becomes the enum value, so the words must stay in the order
            // of DepthModes.
            setting_.DepthMode =
                static_cast<chips::DepthModes>(Choose(source.Word(), {"screen", "cells"}, source));
        } else if (word == "queues") {
            setting_.QStriahgt = setting_.QMeandering = ReadNumber(source, 1);
        } else {
            source.Fail("a setting doesn't know \"" + word + "\"");
        }
    }
    if (table_.empty() || setting_.ChipSize.Width < 2 || setting_.ChipSize.Height < 2) {
        source.Fail("a setting needs a table, and a view with the size of its cells");
    }
}

// Names in the setting that only the tables and the list of resources can tell to be wrong.
void MapArchive::CheckSetting(const std::vector<Resource>& resources) const {
    // A copy, since going back to an earlier place changes the source and this method is const.
    Source source = source_;
    const auto& cores = ModelCore::Data(String::FromUtf8(name_));
    // Null entries among the cores are passed over. One core of the right class is enough to
    // accept the table.
    const auto isOfTable = [&](const Ref<ModelCore>& core) {
        return core && core->Record().GetClass().Name().ToUtf8() == table_;
    };
    source.Return(tableLine_);
    if (std::ranges::none_of(cores, isOfTable)) source.Fail("the models of " + name_ + " are no " + table_);

    source.Return(picturesLine_);
    for (const std::string& archive : pictures_) {
        if (std::ranges::count(resources, archive, &Resource::archive) == 0)
            source.Fail("there is no archive \"" + archive + "\"");
        if (std::ranges::count(pictures_, archive) > 1) source.Fail(archive + " comes twice");
    }
}

Models MapArchive::ListModels(const Names& names, const Palette& palette,
                              const std::vector<Resource>& resources) const {
    Models models;
    for (const auto& [name, id] : names.All(table_)) {
        const ModelCore& core = *chips::data::MapFolder::Of(String::FromUtf8(name_)).Core(id);
        models.byName[name] = {name,
                               id,
                               core.size_,
                               core.seb_,
                               core.frame_,
                               core.rotation_,
                               core.Check(ModelCore::Flags::Building)};
    }
    // The deque is shared because frameCount lives on in the returned Models, and copying a
    // std::function copies what it holds. Adding at the end of a deque leaves the archives already
    // in it where they are.
    const auto archives = std::make_shared<std::deque<Archive>>();
    for (const std::string& archive : pictures_) {
        // Each archive gets a block of SEBS_PER_FOLDER numbers by its place in the setting: with
        // blocks of 1000, set 7 of the second archive is 1007. Another order of the pictures would
        // renumber the sets.
        const auto first = static_cast<int32_t>(archives->size()) * ModelCore::SEBS_PER_FOLDER;
        for (const Resource& set : resources) {
            if (set.archive == archive && set.kind == "set")
                models.sets[archive + "/" + set.name] = first + set.id;
        }
        archives->emplace_back(archives_, archive, palette, resources);
    }
    // Each count is worked out once and kept. A set beyond the last archive gets 0, the value that
    // counts[set] creates. Callers must deal with -1 themselves: -1 / SEBS_PER_FOLDER is 0 and
    // would lead to the first archive.
    models.frameCount = [archives, counts = std::map<int32_t, int32_t>()](int32_t set) mutable {
        const auto archive = static_cast<size_t>(set / ModelCore::SEBS_PER_FOLDER);
        if (!counts.contains(set) && archive < archives->size()) {
            counts[set] = (*archives)[archive].CountFrames(set % ModelCore::SEBS_PER_FOLDER);
        }
        return counts[set];
    };
    return models;
}

// A single reader takes the plans of all the archives, so its structures and merge sets cover the
// whole folder.
PlanReader MapArchive::ReadPlans(const Models& models) const {
    PlanReader plans(models, *setting_.MakeView());
    for (const std::string& archive : pictures_) {
        for (const fs::path& file : FilesOf(archives_ / archive, ".plan"))
            plans.Read(Source(file));
    }
    return plans;
}

std::vector<std::string> MapArchive::CheckNeeds(const Names& names, const Palette& palette,
                                                const std::vector<Resource>& resources) const {
    CheckSetting(resources);
    const Models models = ListModels(names, palette, resources);
    return CheckFacilities(models, ReadPlans(models).Structures());
}

Archive::Files MapArchive::Make(const Names& names, const Palette& palette,
                                const std::vector<Resource>& resources) const {
    Archive::Files files;
    const auto add = [&](const std::string& name, const auto& bytes) {
        // Copies the bytes from whatever container the writer returns, and replaces an earlier
        // file of the same name.
        files[name].assign(bytes.begin(), bytes.end());
    };
    CheckSetting(resources);
    const Models models = ListModels(names, palette, resources);

    const PlanReader plans = ReadPlans(models);
    add("setting.sys", MapWriter::Setting(setting_));
    add("chip.sys", MapWriter::Structures(plans.Structures()));
    add("merge.sys", MapWriter::MergeSets(plans.MergeSets()));
    // The stem is kept and the ending changes: hall.map becomes hall.mab.
    for (const fs::path& file : FilesOf(folder_, ".map"))
        add(file.stem().string() + ".mab", MapWriter::Body(ReadLayout(Source(file), models)));
    // A template is drawn with the same letters and legend as a map, but is stored as text:
    // room.template becomes room.txt.
    for (const fs::path& file : FilesOf(folder_, ".template"))
        add(file.stem().string() + ".txt", AsTable(ReadLayout(Source(file), models)));
    return files;
}

}  // namespace tarnwick::content
