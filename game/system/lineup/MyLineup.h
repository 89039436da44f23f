// The game's lineup of the maker's other games.
#pragma once

#include "base/teskel/system/lineup/ui/LineupManager.h"

namespace tarnwick::system::lineup {

class MyLineup : public velto::teskel::system::lineup::ui::LineupManager {
public:
    static LineupManager& GetInstance() {
        if (!instance_) instance_ = New<MyLineup>();
        return *instance_;
    }
};

}  // namespace tarnwick::system::lineup
