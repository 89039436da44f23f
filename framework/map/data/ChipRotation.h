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

    String Pack() const override;
    void UnPack(const String& text) override;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
};

}  // namespace tarnwick::velto::framework::map::data
