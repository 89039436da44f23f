// A bonus for having installed another game of the maker, as the account host or the companion app tells it.
#pragma once

#include <algorithm>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::system::install {

// What the host knows about one game on this device. It gets the list back with each request.
struct GameAppliState {
    static std::vector<GameAppliState> ReadAll(java::io::InputStream& stream);
    static void WriteAll(java::io::OutputStream& stream, const std::vector<GameAppliState>& states);

    int32_t gid_ = 0, flag_ = 0;
};

class BonusItem : public Object {
public:
    explicit BonusItem(const Bytes& info);  // throws if it is incomplete

    int32_t GetGid() const { return gid_; }
    int32_t GetBonusValue() const { return bonusValue_; }
    int64_t GetReceivedTimeMillis() const { return receivedTimeMillis_; }
    int32_t GetState() const { return state_; }                    // InstallManager::STATE_…
    int32_t GetInstallDataGid() const { return installDataGid_; }  // each pays only once
    const std::vector<GameAppliState>& GetGameAppliStateList() const { return gameAppliStateList_; }

    void ClampBonusValue(int32_t max) { bonusValue_ = std::min(bonusValue_, max); }

private:
    int32_t gid_ = 0, bonusValue_ = 0;
    int64_t receivedTimeMillis_ = 0;
    int32_t state_ = 0, installDataGid_ = 0;
    std::vector<GameAppliState> gameAppliStateList_;
};

}  // namespace tarnwick::system::install
