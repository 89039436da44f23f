// The framework's layer of the online service: modules with blocks of their own, the test for a newer version
// of the game, and the gifts that wait for the player. The game's subclass is made through its role.
#pragma once

#include <deque>

#include "base/teskel/system/VeltoBase.h"
#include "framework/system/Gift.h"

namespace tarnwick::velto::framework::system {

class IVeltoServiceData;
namespace notification {
class VfNotify;
}

class VfVeltoService : public teskel::system::VeltoBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static VfVeltoService& GetInstance();  // made when there is none
    static VfVeltoService& CreateInstance();

    // What the boot screen gives to Init, and whether it starts the service too. See VeltoServiceInterface.
    static inline String DefaultPubHost, DefaultDevHost;
    static inline int32_t DefaultNetworkLevel = NETLEVEL_HIGH;
    static inline bool AutoConnect = true;
    // Whether rooted phones are turned away. No machine here says that it is one.
    static inline bool DefaultRootBan = false;

    // Free for a game that sets its service up by itself. The framework only uses the defaults above.
    String PubHost, DevHost;
    int32_t NetworkLevel = 0;
    bool Enable = false;

    void Finish() override;
    void Save() override;
    void SaveAll() override;

    // ---- Gifts; UI thread. They are saved with the airport until the notice window has handed them out.

    static void AddGift(Gift::Creators creator, const String& data) { AddGift(creator, std::vector{data}); }
    static void AddGift(Gift::Creators creator, const std::vector<String>& dataList);
    void ShowGifts() const;  // opens that window, unless there are none or it is open

    std::deque<Gift> gifts_;  // oldest first

protected:
    using VeltoBase::OnStart;
    void OnInit() override;
    void OnStart(const String& processName) override;
    void OnLoad(InputStream& stream) override;
    void OnWrite(OutputStream& os) override;
    void OnNewGame(bool take) override;
    void OnLoadGame(InputStream& stream) override;
    void OnWriteGame(OutputStream& os) override;

private:
    using BlockLoader = void (IVeltoServiceData::*)(const Bytes&);
    using BlockWriter = Bytes (IVeltoServiceData::*)();

    void LoadBlocks(InputStream& stream, BlockLoader load);
    void WriteBlocks(OutputStream& os, BlockWriter write);
    void AskForUpdate() const;

    Ref<notification::VfNotify> notify_;
    std::vector<Ref<IVeltoServiceData>> data_;  // in the order of their blocks
};

}  // namespace tarnwick::velto::framework::system
