/*
 * Keeps one record for each folder name in a table that lives as long as the program, and fills
 * its merge sets and structures from an archive. Entries are emptied but not erased, so a pointer
 * or reference to a folder, such as the one a ModelCore holds, stays good.
 */
#include "framework/map/data/MapFolder.h"

#include <map>

#include "base/teskel/io/Storage.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MergeChipSet.h"

namespace tarnwick::velto::framework::map::data {
namespace {

std::map<String, MapFolder>& Folders() {
    static std::map<String, MapFolder> folders;
    return folders;
}

}  // namespace

MapFolder& MapFolder::Of(const String& name) {
    MapFolder& folder = Folders()[name];
    folder.Name = name;
    return folder;
}

MapFolder* MapFolder::Find(const String& name) {
    const auto found = Folders().find(name);
    return found == Folders().end() ? nullptr : &found->second;
}

std::vector<MapFolder*> MapFolder::All() {
    std::vector<MapFolder*> all;
    for (auto& [name, folder] : Folders())
        all.push_back(&folder);
    return all;
}

void MapFolder::EmptyAll() {
    for (auto& [name, folder] : Folders())
        folder = {.Name = name};
}

const Ref<ModelCore>& MapFolder::Core(int32_t modelId) const {
    // The result is a reference, so the null for -1 needs an object that outlives the call.
    static const Ref<ModelCore> none;
    return modelId == -1 ? none : At(Cores, modelId);
}

bool MapFolder::HasModel(int32_t modelId) const {
    return modelId >= 0 && modelId < std::ssize(Cores) && Cores[modelId];
}

JarInflater MapFolder::OpenArchive(const String& name) {
    using teskel::io::Storage;
    const Bytes pack = Storage::Read(Storage::MEDIA_RESOURCE, name + u".dat");
    return pack.IsNull() ? JarInflater(name) : JarInflater(pack);
}

void MapFolder::LoadOnce(JarInflater& archive) {
    // MergeChipSet::LoadAll appends to the list, so a second run would double the sets. A list
    // that stayed empty is tried again with the next map.
    if (MergeSets.empty()) MergeChipSet::LoadAll(Name, archive);
    if (Structures.empty()) ChipStructure::LoadAll(Name, archive);
}

}  // namespace tarnwick::velto::framework::map::data
