// What the player owns. Most items are only counted in their records, and money and points go to their
// accounts. Parts, and items that are kept one by one, are in this list, in the order in which windows show
// them.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick {

namespace velto::framework::ui {
class VfDataPack;
}
namespace data {
class ItemData;
}

namespace game {

class Parts;

class Store : public velto::teskel::util::ISerializable {
public:
    using Packs = std::vector<Ref<velto::framework::ui::VfDataPack>>;

    static constexpr int32_t kCapacity = INT16_MAX;  // a save can't count more, so no more are accepted

    static Store& GetInstance();
    void Init();  // empties it

    void Add(data::ItemData& item, int32_t num);
    void Sub(data::ItemData& item, int32_t num);
    int64_t GetStock(const data::ItemData& item) const;

    void Add(const Parts& parts);  // a copy of it
    void Sub(const Parts& parts);
    int32_t GetStock(const Parts& parts) const;
    std::vector<Ref<Parts>> GetParts() const;

    int32_t GetTotal() const { return static_cast<int32_t>(stock_.size()); }
    // The place of this pack, or else of the first one that has the same contents; -1 if there is none.
    int32_t Search(const Ref<Object>& object) const;
    void Sort() { Sort(stock_); }
    static void Sort(Packs& list);  // items before parts

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    Packs stock_;               // of one piece each
    bool adjustEnable_ = true;  // sort after every change

private:
    void Adjust();
};

}  // namespace game
}  // namespace tarnwick
