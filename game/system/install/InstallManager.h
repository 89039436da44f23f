// The bonus for installing other games of the maker: what the account host is told, which bonuses have been
// paid, and whether today's is still open. InstallForm does the talking. A game that offers the bonus makes
// its subclass and stores the block of Write with its service. UI thread only.
#pragma once

#include <optional>

#include "game/system/install/IbHelper.h"

namespace tarnwick::velto::teskel::util {
class SecureProperty;
}

namespace tarnwick::system::install {

class InstallManager : public Object {
public:
    static constexpr int32_t STATE_NONE = -1, STATE_RECEIVE = 0, STATE_PROVISION = 1;
    static constexpr int8_t YES = 0, NO = 1;
    static constexpr int32_t LAYOUT_TYPE_ONEDAY_ONCE = 0;
    static constexpr int32_t INSTALLSAVEI_FALG = 0, INSTALLSAVES_SEND_APPLI = 0;  // slots of the block

    // A bonus that was paid.
    struct InstallDataInfo {
        int32_t gid_ = 0;
        int64_t gottenTime_ = 0;
    };

    static InstallManager* GetInstance() { return instance_.Get(); }  // null until the game has made it
    static void Dispose() { instance_ = nullptr; }

    ~InstallManager() override;
    virtual void Init();  // as if nothing was ever paid

    // ---- What the host's page is told

    int32_t LAYOUT_ID = LAYOUT_TYPE_ONEDAY_ONCE;
    int32_t BONUS_MAX = 100;
    String BONUS_NAME = u"ﾎﾞｰﾅｽ";
    virtual Array<Array<int32_t>> GetBonusItemRateTable() const;  // only the host reads it; may be null

    static String GetUserObjectId();
    Bytes WriteSendData(const String& userObjectId) const;

    // ---- A bonus

    bool EnableTodayBonus() const;
    bool EnableBonusItemData(const Ref<BonusItem>& item) const;  // it was not paid before
    std::optional<InstallDataInfo> SearchInstallDataInfo(int32_t gid) const;

    void SetIbResult(int32_t code, const String& message) { ibResult_ = {code, message}; }
    const std::optional<IbResult>& GetIbResult() const { return ibResult_; }
    void SetIbBonus(const Ref<BonusItem>& item) { ibBonus_ = item; }  // the one that is to be paid
    virtual bool ExecuteApplyBonus(const Ref<BonusItem>& item);
    virtual void Provisioning(const Ref<BonusItem>& item);  // books it as paid

    bool LaunchBonusFlow() const { return true; }
    IbHelper& GetIbHelper();

    // ---- Saves. Nothing of it belongs to an airport.

    void Load(const Bytes& data);  // an error changes nothing
    Bytes Write();
    void NewGame(bool /*take*/) {}
    void LoadGame(const Bytes& /*data*/) {}
    Bytes WriteGame() const;

    static void LogDebug(const String& msg);
    static void LogError(const String& msg);

protected:
    InstallManager();

    static inline Ref<InstallManager> instance_;

private:
    struct Account {
        void Serialize(java::io::OutputStream& stream) const;
        void Deserialize(java::io::InputStream& stream);
        void WriteInstallList(java::io::OutputStream& stream) const;

        int8_t hasReceivedToday_ = NO;
        int64_t lastReceivedTimeMillis_ = 0;  // 0 for never
        int32_t state_ = STATE_NONE;
        std::vector<InstallDataInfo> installList_;
    };

    Ref<velto::teskel::util::SecureProperty> installSave_;
    Account account_;
    std::vector<GameAppliState> gameAppliStateList_;
    std::optional<IbHelper> helper_;
    std::optional<IbResult> ibResult_;  // of the last request
    Ref<BonusItem> ibBonus_;
};

class MyInstall : public InstallManager {
public:
    static InstallManager& GetInstance() {
        if (!instance_) instance_ = New<MyInstall>();
        return *instance_;
    }

    MyInstall();

    Array<Array<int32_t>> GetBonusItemRateTable() const override;
    bool ExecuteApplyBonus(const Ref<BonusItem>& item) override;  // tells the player
};

}  // namespace tarnwick::system::install
