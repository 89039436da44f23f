// Makes the archive of a map folder from content/maps/NAME, and from the plans beside the pictures of its
// models.
#pragma once

#include "tools/content/Archive.h"
#include "tools/content/Names.h"
#include "tools/content/maps/Models.h"

namespace tarnwick::content {

class PlanReader;

class MapArchive {
public:
    MapArchive(const std::filesystem::path& sources, const std::string& name);

    const std::filesystem::path& Folder() const { return folder_; }
    const std::string& Table() const { return table_; }  // whose records are its models
    // The archives with its sprite sets: those from 0, from 1000 and so on.
    const std::vector<std::string>& Pictures() const { return pictures_; }

    // The tables must be loaded: their model cores tell sizes and directions.
    Archive::Files Make(const Names& names, const Palette& palette,
                        const std::vector<Resource>& resources) const;
    // What the facilities lack for the game to use them; see Needs.h.
    std::vector<std::string> CheckNeeds(const Names& names, const Palette& palette,
                                        const std::vector<Resource>& resources) const;

private:
    PlanReader ReadPlans(const Models& models) const;
    void ReadSetting(Source& source);
    void CheckSetting(const std::vector<Resource>& resources) const;
    Models ListModels(const Names& names, const Palette& palette,
                      const std::vector<Resource>& resources) const;

    std::string name_;
    std::filesystem::path folder_, archives_;
    Source source_;  // of the setting
    Source::Place tableLine_{}, picturesLine_{};
    std::string table_;
    std::vector<std::string> pictures_;
    chips::data::MapSetting::Entry setting_{.IgnoreDepth = -999};
};

}  // namespace tarnwick::content
