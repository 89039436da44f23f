// A module of the online service: it has a block of its own in the system record and one in each airport.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::framework::system {

class IVeltoServiceData {
public:
    virtual ~IVeltoServiceData() = default;

    virtual void Init() = 0;  // before its stored block is loaded
    virtual void Finish() = 0;
    virtual void LoadSystem(const Bytes& bytes) = 0;
    virtual Bytes WriteSystem() = 0;
    virtual void NewGame(bool take) = 0;
    virtual void LoadGame(const Bytes& bytes) = 0;
    virtual Bytes WriteGame() = 0;
    virtual String TAG() const = 0;  // by which its blocks are found again
};

}  // namespace tarnwick::velto::framework::system
