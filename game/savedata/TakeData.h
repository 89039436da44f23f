// What the player has found, owned and reached in all airports together, of which each new one inherits a
// share. It lies in the system record and only ever grows.
//
// TakeData.cpp has its block; Collecting.cpp takes note of the running game; Inheriting.cpp hands on.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::savedata {

class TakeData : public Object, public velto::teskel::util::ISerializable {
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;

public:
    using Flags = Array<bool>;
    using Counts = Array<int32_t>;

    TakeData();                     // empty, and as large as the tables are now
    static Ref<TakeData> Stored();  // what the system record holds

    void Update();
    void HandOn() const;  // to a game that is being set up

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

    // Writes only the entries that are set. When reading, those that are no longer in the table are ignored.
    static void Write(OutputStream& stream, const Flags& flags);
    static void Write(OutputStream& stream, const Counts& counts);
    static void Read(InputStream& stream, const Flags& flags);
    static void Read(InputStream& stream, const Counts& counts);

    // By the ids of their tables.
    Flags models_, items_, airplanes_;  // ever acquired
    Counts takeModelNum_, takeItemNum_;
    Flags charas_, combinations_;  // ever found
    Flags clearPrize_;
    Counts bestFans_;
    Counts dishLevel_, dishStock_;
    Counts partsLevel_, partsStock_;  // the second in parts of level 1

    int32_t takeHammers_ = 0, takeBalloon_ = 0, takeMedals_ = 0;

    struct TriedItems {
        int32_t model;
        std::vector<int32_t> items;
    };
    std::vector<TriedItems> useItemCheck_;  // in the order of their first use

private:
    void MakeRoom();
    template <class Self, class Visit>
    static void ForEachSet(Self& self, Visit visit);
};

}  // namespace tarnwick::savedata
