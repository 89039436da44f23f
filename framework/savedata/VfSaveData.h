// The record of one airport.
#pragma once

#include "framework/savedata/SaveDataBase.h"

namespace tarnwick::velto::framework::savedata {

class VfSaveData : public SaveDataBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // What the save manager is doing with the current record. Content records look at it when they are reset:
    // before a load nothing must be announced.
    enum class States : int32_t { None, NewGame, LoadGame, OK };

    // The airport in use; null while none is being played.
    static const Ref<VfSaveData>& Current() { return current_; }
    static States State() { return state_; }

    static constexpr int32_t SYSBIN_DATAPACK = 0;       // objects that several blocks refer to
    static constexpr int32_t SYSBIN_TEXTTABLE = 1;      // texts that the blocks refer to by number
    static constexpr int32_t SYSBIN_VELTO_SERVICE = 2;  // what the online service keeps for this game
    static constexpr int32_t SYSBIN_END = 3;

    explicit VfSaveData(const SlotList& slots);

    // The zone in which the game's dates are shown. To set it also changes that of the library.
    String TimeZone() const { return timezone_; }
    void SetTimeZone(const String& id);

protected:
    void OnInnerSerialize(OutputStream& stream) override;
    void OnInnerDeserialize(InputStream& stream) override;

private:
    friend class VfSaveManager;

    static Ref<VfSaveData> current_;
    static inline States state_ = States::None;

    teskel::secure::XString timezone_;
};

}  // namespace tarnwick::velto::framework::savedata
