// The directions in which a model can be built: where the frames of each begin in its sprite set. One cell of
// the table of models.
#pragma once

#include <array>

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::map::data {

class ChipRotation : public Object, public teskel::util::ITextSerializable {
public:
    std::array<int32_t, 4> Frames{-1, -1, -1, -1};  // by Dir; -1 where the model can't face that way
    int32_t Priority = -1;                          // the direction that size and structure describe

    // Directions, -1 for none. Without a priority the model's default frame tells its base.
    int32_t DirectionOf(int32_t frame) const;
    int32_t Base(int32_t defaultFrame) const;
    bool IsAcross(int32_t frame, int32_t defaultFrame) const {
        return DirectionOf(frame) % 2 != Base(defaultFrame) % 2;
    }

    String Pack() const override;
    void UnPack(const String& text) override;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
};

}  // namespace tarnwick::velto::framework::map::data
