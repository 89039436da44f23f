// Knows which application runs: the program's own, or one that it contains. So far there is only the first.
#pragma once

namespace tarnwick::velto::teskel::ui {

class ApplicationManager {
public:
    static bool IsRootApplication() { return true; }
};

}  // namespace tarnwick::velto::teskel::ui
