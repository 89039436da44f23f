// What the title tells of a saved airport without loading it. The system record has one for each slot.
#pragma once

#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::savedata {

class SaveInfo : public velto::teskel::util::ISerializable {
public:
    explicit SaveInfo(int32_t slot) : id_(slot) {}
    static SaveInfo OfCurrentGame(int32_t slot);

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    int32_t id_;        // the slot; not stored
    int64_t date_ = 0;  // year 3, month 12, 9:05 is 3120905
    String name_;
    int64_t money_ = 0, points_ = 0;
    int32_t avatar_ = 0, rank_ = 0;
};

}  // namespace tarnwick::savedata
