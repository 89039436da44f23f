// What a talk window needs of a record: who speaks, what, and which record follows.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::framework::ui {
class VfDataPack;
}

namespace tarnwick::velto::framework::data {

class ITalkData {
public:
    virtual const ITalkData* GetNext() const = 0;      // null ends the talk
    virtual Array<String> GetText() const = 0;         // a page each
    virtual Ref<ui::VfDataPack> GetChara() const = 0;  // null for nobody

protected:
    ~ITalkData() = default;
};

}  // namespace tarnwick::velto::framework::data
