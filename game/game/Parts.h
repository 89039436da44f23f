// One part for a facility: a kind, at a level. Fitted, it raises the facility's quality, charge, inspiration
// and mood. Special sales offer parts, and laboratories take them to the next level.
#pragma once

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::data {
class PartsData;
}

namespace tarnwick::game {

class Parts : public Object, public velto::teskel::util::ISerializable {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr int32_t kLevels = 3;

    Parts() = default;
    Parts(const data::PartsData& data, int32_t level);

    data::PartsData* Data() const;  // null without a kind
    String GetName() const;
    static String GetName(const data::PartsData& data, int32_t level);
    String GetExplain() const;
    String GetArguments() const;  // what the explanation's text needs, separated by tabs

    // Values with "Up" are in percent, and those with "Add" are added afterwards.
    int32_t GetQualityUp() const;
    int32_t GetQualityAdd() const { return GetQualityUp() / 5; }
    int32_t GetChargeUp() const;
    int32_t GetInspirationUp() const;
    int32_t GetInspirationAdd() const { return GetInspirationUp() / 5; }
    int32_t GetMoodUp() const;

    int32_t GetSpecialSalePrice() const;
    int32_t GetUpgradeCost() const;
    static int32_t GetUpgradeTime(const data::PartsData& data, int32_t level);  // in steps

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return partsId_ * kLevels + level_; }

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    int32_t partsId_ = -1;
    int32_t level_ = 1;

private:
    const data::PartsData& Kind() const;
    int32_t AtLevel(int32_t base) const;
};

}  // namespace tarnwick::game
