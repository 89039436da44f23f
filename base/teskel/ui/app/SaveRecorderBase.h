// What the form stack knows of saving: while a step runs, it holds the lock, so that no game is saved in the
// middle of a step. The save manager derives from it.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {

class SaveRecorderBase {
public:
    // The one constructed last; null before there is one.
    static SaveRecorderBase* GetInstance() { return objectInstance_; }

    SaveRecorderBase() { objectInstance_ = this; }
    virtual ~SaveRecorderBase() {
        if (objectInstance_ == this) objectInstance_ = nullptr;
    }
    SaveRecorderBase(const SaveRecorderBase&) = delete;
    SaveRecorderBase& operator=(const SaveRecorderBase&) = delete;

    virtual void Lock() = 0;  // the owner may lock again
    // Gives one lock back. Forced, it gives back all of them and does the saves that were reserved meanwhile.
    virtual void Unlock(bool forced) = 0;
    // A step broke off: what was to be saved at its end may be half updated.
    virtual void DropRequests() = 0;
    // Why the save at the end of the program has failed, for the first who asks; null when nothing is lost.
    virtual String TakeLoss() { return nullptr; }

private:
    static inline SaveRecorderBase* objectInstance_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::ui
