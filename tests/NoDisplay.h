// For applications that run without anybody to see them or to touch anything.
#pragma once

#include "host/loop/Application.h"

namespace tarnwick {

class NoDisplay : public host::Display {
public:
    News Poll() override { return {}; }
    void Present() override {}
};

}  // namespace tarnwick
