#include "game/map/human/Gadget.h"

#include "base/teskel/util/stream/StreamUtil.h"
#include "game/data/items/GoodsData.h"

namespace tarnwick::map::human {

using velto::teskel::util::StreamUtil;

Gadget::Gadget(const data::GoodsData* goods, int32_t item)
    : buildSet_(static_cast<int8_t>(goods ? goods->id_ : -1)), item_(static_cast<int8_t>(item)) {}

void Gadget::Serialize(java::io::OutputStream& stream) const {
    for (const int8_t part : {buildSet_, item_, cutlery_, case_})
        StreamUtil::WriteByte(stream, part);
}

void Gadget::Deserialize(java::io::InputStream& stream) {
    for (int8_t* part : {&buildSet_, &item_, &cutlery_, &case_})
        *part = StreamUtil::ReadByte(stream);
}

}  // namespace tarnwick::map::human
