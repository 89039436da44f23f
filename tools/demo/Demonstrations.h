#pragma once

#include <memory>

#include "host/loop/Application.h"

namespace tarnwick::demo {

// Each demonstration is an application of its own, made in the source file named after it.
std::shared_ptr<host::Application> MakeShellDemo();
std::shared_ptr<host::Application> MakeDrawDemo();
std::shared_ptr<host::Application> MakePictureDemo();
std::shared_ptr<host::Application> MakeTextDemo();
std::shared_ptr<host::Application> MakeInputDemo();
std::shared_ptr<host::Application> MakeKitDemo();
std::shared_ptr<host::Application> MakeShowroomDemo();
std::shared_ptr<host::Application> MakeAirportDemo();
std::shared_ptr<host::Application> MakeTourDemo();

}  // namespace tarnwick::demo
