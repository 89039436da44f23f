// Knows all record classes of the game. The boot screen has it load their tables; the save manager has it put
// the records back for a new game and asks it for their blocks. The order in which the classes were
// registered is the order of all of this.
#pragma once

#include <vector>

#include "framework/data/RecordClass.h"

namespace tarnwick::velto::framework::data {

class DataManager {
public:
    static inline bool AutoValueInitialize = true;  // whether a new game puts the initial values back

    static void Init();  // with all registered types that derive from BaseData
    static void Init(std::vector<RecordClass*> classes);
    static const std::vector<RecordClass*>& Classes() { return dataTypes_; }

    // The tables and the texts of their scripts. Map models get their cores, and the cores their behaviours.
    static void LoadAllData(const Bytes& archive);
    static void LoadAllData(teskel::util::JarInflater& archive);

    static void NewGame();  // also before a save is restored

    static RecordClass* OwnerOf(int32_t binId);  // of a binary slot of the game's save; null for none
    static Bytes SerializeAll(const TypeInfo& type) { return RecordClass::Of(type).SerializeAll(); }
    static void DeserializeAll(const TypeInfo& type, const Bytes& block) {
        RecordClass::Of(type).DeserializeAll(block);
    }
    static void DeserializeAll(const Array<Bytes>& bins);  // every class from its slot

private:
    static inline std::vector<RecordClass*> dataTypes_;
};

}  // namespace tarnwick::velto::framework::data
