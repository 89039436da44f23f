// The device's notices as a module of the online service, through which those that bring a gift reach the
// player. The game's subclass is made through its role.
#pragma once

#include "base/teskel/system/notification/ui/NotifyManager.h"
#include "framework/system/IVeltoServiceData.h"

namespace tarnwick::velto::framework::system::notification {

class VfNotify : public teskel::system::notification::ui::NotifyManager, public IVeltoServiceData {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static void AddPushGift(const String& data);

    void Init() override { notifyBonus_.clear(); }
    void Finish() override {}
    void LoadSystem(const Bytes&) override {}
    Bytes WriteSystem() override { return Bytes(0); }
    void NewGame(bool) override { notifyBonus_.clear(); }
    void LoadGame(const Bytes& bytes) override;
    Bytes WriteGame() override;
    String TAG() const override { return u"NOTIFY"; }

protected:
    std::vector<String> notifyBonus_;  // for a game to note what it has given; saved with the airport
};

}  // namespace tarnwick::velto::framework::system::notification
