// The client of the maker's online service. Until a real one is installed, an inert one stands in for it that
// asks nobody.
#pragma once

#include <memory>

#include "base/Array.h"

namespace tarnwick::velto::teskel::system {

class VeltoBase {
public:
    static VeltoBase& GetInstance();
    static void Install(VeltoBase* service);  // null brings the inert one back

    virtual ~VeltoBase() = default;

    // What it does while the game loads, on the loading thread, and how far that has come, in percent.
    virtual void Start() {}
    virtual int32_t GetStartProgress() const { return 100; }
    virtual bool IsOfflineMode() const { return true; }

    virtual void Update() {}  // once a step of the forms
    virtual void Finish() {}
    virtual void Save() {}  // its state; UI thread

    // Whether a game is being played, not only a title shown.
    virtual bool IsPlaying() const { return false; }
    virtual void SetGameState(bool /*playing*/) {}

    // ---- Its share of the saves: a block of the system record, and one of each game
    virtual bool IsInitialized() const { return false; }
    virtual Bytes Write() { return Bytes(0); }
    virtual void NewGame(int32_t /*take*/) {}
    virtual void LoadGame(const Bytes& /*block*/) {}
    virtual Bytes WriteGame() { return Bytes(0); }
    virtual void OnSaveGameBegin() {}
    virtual void OnSaveGameEnd() {}

    // Requests of the calling thread may go out as long as it holds the result.
    [[nodiscard]] virtual std::shared_ptr<void> ReadyConnection() { return nullptr; }
    // Sets the trusted clock to the server's time, or raises an error.
    virtual void ConnectTime() {}

    // ---- Requests that may wait until there is time for them
    virtual int32_t GetAsyncConnectNum() { return 0; }  // how many can be sent now: none before the login
    virtual void ExecuteAsyncConnects() {}              // sends them once
};

}  // namespace tarnwick::velto::teskel::system
