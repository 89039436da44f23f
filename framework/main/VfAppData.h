// The framework's half of the object that holds a running game. The game's subclass is made through its role
// when the framework is ready, and starts the framework with its first screen.
#pragma once

#include <vector>

#include "base/TypeInfo.h"

namespace tarnwick::velto::framework::ui {
class VfTouchGuide;
}

namespace tarnwick::velto::framework::main {

class VfAppData : public Object {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static VfAppData* GetInstance() { return instance_; }  // the one constructed last; null before

    VfAppData();
    ~VfAppData() override;
    virtual void Init() {}  // once it is constructed

    virtual int32_t GetAppliVersion() const { return 100; }

    Ref<ui::VfTouchGuide> touchGuide_;  // replaced with every new game

    // ---- As those of the save manager, from any thread
    static void SaveSystem();  // if it fails, as on a full disk, the game goes on
    static void NewGame(int32_t slot, const std::vector<Value>& arguments = {});
    static void LoadGame(int32_t slot);
    static void SaveGame(bool waitForUpdated = false);
    static void AutoSave(bool waitForUpdated = false);

private:
    static inline VfAppData* instance_ = nullptr;
};

}  // namespace tarnwick::velto::framework::main
