#include "game/map/building/terminal/Coinlocker.h"

namespace tarnwick::map::building {

void Coinlocker::Serialize(OutputStream& stream) const {
    std::vector<Ref<Human>> present = deposit_;
    std::erase_if(present, IsGone);
    WriteCount(stream, present.size());
    for (const Ref<Human>& human : present)
        WriteAgent(stream, human);
}

void Coinlocker::Deserialize(InputStream& stream) {
    deposit_.resize(StreamUtil::ReadCount(stream, sizeof(int64_t)));
    for (Ref<Human>& human : deposit_)
        ReadAgent(stream, human);
    StreamUtil::AddFinalDeserialize([self = RefTo(this)] { std::erase_if(self->deposit_, IsGone); });
}

}  // namespace tarnwick::map::building
