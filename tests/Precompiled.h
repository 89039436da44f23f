// What nearly every test includes, compiled once.
#pragma once

#include <gmock/gmock.h>

#include "base/Precompiled.h"
