// The game's lineup of the maker's other games.
#pragma once

#include "base/teskel/system/lineup/ui/LineupManager.h"

namespace tarnwick::system::lineup {

class MyLineup : public velto::teskel::system::lineup::ui::LineupManager {
public:
    static MyLineup& GetInstance() {
        if (!instance_) instance_ = New<MyLineup>();
        return static_cast<MyLineup&>(*instance_);
    }

    void Start() { LineupManager::Start(1); }
};

}  // namespace tarnwick::system::lineup
