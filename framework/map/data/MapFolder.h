// What all maps of one folder share: "map" for the airport, "chart_map" for the route chart. The models come
// from the content tables, structures and merge sets from the folder's archive when its first map is loaded.
#pragma once

#include <vector>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

class MapFolder {
public:
    // Made on first use, and there to the end of the program.
    static MapFolder& Of(const String& name);
    static MapFolder* Find(const String& name);  // null when nobody has asked for it
    static std::vector<MapFolder*> All();        // by name
    static void EmptyAll();                      // for tests and tools, while no map lives

    String Name;
    std::vector<Ref<ModelCore>> Cores;           // by model id; some may be null
    std::vector<Ref<ChipStructure>> Structures;  // likewise
    std::vector<Ref<MergeChipSet>> MergeSets;

    const Ref<ModelCore>& Core(int32_t modelId) const;  // null for -1; other ids must be in the list
    bool HasModel(int32_t modelId) const;

    // "NAME.dat" among the assets, or else the folder of that name.
    static JarInflater OpenArchive(const String& name);
    void LoadOnce(JarInflater& archive);  // merge sets and structures, unless they are there
};

}  // namespace tarnwick::velto::framework::map::data
