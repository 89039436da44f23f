// The lineup of the maker's other games: how often the banner of each has been shown. The game's service
// stores the counts in its block.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::system::lineup::ui {

class LineupManager : public Object {
public:
    static LineupManager* GetInstance() { return instance_.Get(); }  // null until the game has made it
    static void Dispose() { instance_ = nullptr; }

    void Load(const Bytes& data);  // an error changes nothing
    Bytes Write() const;

protected:
    static inline Ref<LineupManager> instance_;

private:
    std::vector<int32_t> showCount_;  // by product; only the lowest byte of each is stored
};

}  // namespace tarnwick::velto::teskel::system::lineup::ui
