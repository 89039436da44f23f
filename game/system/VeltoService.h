// The game's online service, which the framework makes through its role. Behind the framework's blocks it
// stores the player's friends and the lineup.
#pragma once

#include "framework/system/VfVeltoService.h"

namespace tarnwick::ui {
class AppData;
}

namespace tarnwick::system {

namespace friends {
class FriendData;
}
namespace lineup {
class MyLineup;
}
namespace notification {
class MyNotify;
}

class VeltoService : public velto::framework::system::VfVeltoService {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // Set when a bonus for another game of the maker has left its data: in the system record, in the airport.
    static constexpr int32_t FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA = 1;
    static constexpr int32_t FLAG_INSTALL_BONUS_GAME_SAVE_DATA = 1 << 21;

    static VeltoService& GetInstance();

    // Set from OnInit on. Other code gets them by their GetInstance.
    static inline ui::AppData* apdat_ = nullptr;
    static inline friends::FriendData* friend_ = nullptr;
    static inline lineup::MyLineup* lineup_ = nullptr;
    static inline notification::MyNotify* notify_ = nullptr;

    ~VeltoService() override;

protected:
    void OnInit() override;
    void OnLoad(InputStream& stream) override;
    void OnWrite(OutputStream& os) override;
    void OnNewGame(bool take) override;
    void OnLoadGame(InputStream& stream) override;
    void OnWriteGame(OutputStream& os) override;
};

}  // namespace tarnwick::system
