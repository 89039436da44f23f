// Objects that every paint needs anew, hundreds of them: touch areas and their options. One is handed out
// again as soon as nobody else refers to it, so keeping one is always safe, and a steady frame allocates
// none. T has an Init() that makes it like new.
#pragma once

#include <vector>

#include "base/Ref.h"

namespace tarnwick::velto::teskel::surface {

template <class T>
class PaintPool {
public:
    const Ref<T>& Take() {
        while (next_ < all_.size()) {
            Slot& slot = all_[next_++];
            if (!Clear(slot)) continue;
            slot.used = true;
            return slot.object;
        }
        next_++;
        return all_.emplace_back(Slot{New<T>(), true}).object;
    }

    // Before a paint. What is free also lets go of everything that it refers to.
    void Rewind() {
        for (Slot& slot : all_)
            Clear(slot);
        next_ = 0;
    }

    size_t Size() const { return all_.size(); }

private:
    struct Slot {
        Ref<T> object;
        bool used;
    };

    // Whether it is free.
    static bool Clear(Slot& slot) {
        if (slot.object.Owner().use_count() > 1) return false;
        if (slot.used) slot.object->Init();
        slot.used = false;
        return true;
    }

    std::vector<Slot> all_;
    size_t next_ = 0;
};

}  // namespace tarnwick::velto::teskel::surface
