// The entry of one line of text, such as a name, over whatever runs. So far what the form stack asks of it.
#pragma once

namespace tarnwick::velto::teskel::panel {

class FepPanel {
public:
    static inline FepPanel* Current = nullptr;  // the one being shown

    virtual ~FepPanel() = default;
    virtual bool Update() = 0;  // once a step; true once it has ended
};

}  // namespace tarnwick::velto::teskel::panel
