// An offer wall, as far as the online service knows it: it is asked for its balance whenever a game begins.
#pragma once

namespace tarnwick::velto::teskel::system::tapjoy::ui {

class ITapjoy {
public:
    // The one that the application has attached to itself; a game without offers has none. UI thread only.
    static inline ITapjoy* Attached = nullptr;

    virtual ~ITapjoy() {
        if (Attached == this) Attached = nullptr;
    }

    virtual void CallBalance() = 0;
};

}  // namespace tarnwick::velto::teskel::system::tapjoy::ui
