// The system record: what outlives every airport. The game keeps its own values in slots; the named fields
// below are a fixed part of the stored form, most of them from older games.
#pragma once

#include "framework/savedata/SaveDataBase.h"

namespace tarnwick::velto::framework::savedata {

class VfSystemData : public SaveDataBase {
    using XInt = teskel::secure::XInt;
    using XLong = teskel::secure::XLong;
    using XString = teskel::secure::XString;

public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // The record in use; null until the save manager has made or loaded one.
    static const Ref<VfSystemData>& Current() { return current_; }

    static constexpr int32_t SYSBIN_VELTO_SERVICE = 0;  // what the online service keeps
    static constexpr int32_t SYSBIN_END = 1;

    explicit VfSystemData(const SlotList& slots);

    XInt Version, Flag, Dlcnt;
    XInt BgmLevel = 3, SeLevel = 3;
    XInt RegistWait, SaveDate, OpenHighspeed;
    XInt PadMode, RestorationData;
    XInt MigrationState = -1;
    XInt Interstitial;
    XInt LastSaveSlot = -1;  // of the game that was last started or loaded
    XLong PlayScore, NetPlayScore, MoneyHighScore, NetMoneyHighScore;
    XString PlayScoreName = u"記録がありません";
    XString MoneyHighScoreName = u"記録がありません";
    XString SaveName, SaveMoney, Error;
    XString TimeZone;
    XString MigrationCode, RankPlayScore, RankPlayScoreOld;

protected:
    void OnInnerSerialize(OutputStream& stream) override;
    void OnInnerDeserialize(InputStream& stream) override;

private:
    friend class VfSaveManager;

    template <class Visitor>
    void VisitFields(Visitor visit);

    static Ref<VfSystemData> current_;
};

}  // namespace tarnwick::velto::framework::savedata
