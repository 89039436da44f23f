// What the title tells of a saved airport without loading it. The system record has one for each slot,
// but may have been replaced, or by an older backup: so what is on the disk decides whether there is a game.
#pragma once

#include <optional>

#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::savedata {

class SaveInfo : public velto::teskel::util::ISerializable {
public:
    explicit SaveInfo(int32_t slot) : id_(slot) {}

    static std::optional<SaveInfo> Find(int32_t slot);  // nothing where there is no game
    // Both change the system record, and leave its saving to the caller.
    static void Remember(int32_t slot);  // the current game was written to it
    static void Forget(int32_t slot);    // its record stays, with a mark beside it, until it is saved over

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    int32_t id_;        // the slot; not stored
    int64_t date_ = 0;  // year 3, month 12, 9:05 is 3120905
    String name_;
    int64_t money_ = 0, points_ = 0;
    int32_t avatar_ = 0, rank_ = 0;
};

}  // namespace tarnwick::savedata
