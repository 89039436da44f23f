// What the title tells of a saved airport without loading it, read from its record. The system record has a
// summary for each slot as well, which speaks for an airport that can't be read and may yet have a backup.
#pragma once

#include <optional>

#include "base/teskel/util/stream/ISerializable.h"
#include "base/teskel/util/stream/Property.h"

namespace tarnwick::savedata {

class SaveInfo : public velto::teskel::util::ISerializable {
public:
    explicit SaveInfo(int32_t slot) : id_(slot) {}
    SaveInfo(int32_t slot, const velto::teskel::util::Property& game);  // the slots of its record

    static std::optional<SaveInfo> Find(int32_t slot);  // nothing where there is no game
    // Both change the system record. The caller saves it.
    static void Remember(int32_t slot);  // the current game was written to it
    // The record stays until another game is saved there, but a mark says that it doesn't count.
    static void Forget(int32_t slot);

    String DateText() const;
    // Whether it was played later than the other one. If neither was ever played, whether its date in the
    // game is later.
    bool IsNewerThan(const SaveInfo& other) const;

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    int32_t id_;            // the slot; not stored, like the next two
    int64_t lastTime_ = 0;  // when it was last played, by the machine's clock
    int64_t airport_ = 0;   // the same in all its saves, and 0 if that can't be read
    int64_t date_ = 0;      // year 3, month 12, 9:05 is 3120905
    String name_;
    int64_t money_ = 0, points_ = 0;
    int32_t avatar_ = 0, rank_ = 0;
};

}  // namespace tarnwick::savedata
