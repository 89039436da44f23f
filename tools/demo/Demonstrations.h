#pragma once

#include <memory>

#include "host/Application.h"

namespace tarnwick::demo {

// Each demonstration is an application of its own, made in the source file named after it.
std::unique_ptr<host::Application> MakeHostDemo();

}  // namespace tarnwick::demo
