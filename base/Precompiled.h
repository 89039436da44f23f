// What nearly every file includes, compiled once. Each file still names what it needs.
#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <chrono>
#include <cmath>
#include <concepts>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include "base/Array.h"
#include "base/Exception.h"
#include "base/Finally.h"
#include "base/Number.h"
#include "base/Ref.h"
#include "base/String.h"
#include "base/TypeInfo.h"
#include "base/Value.h"
