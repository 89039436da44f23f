// A class or an object of a phone's own system, reached by the names of its methods and fields. A desktop has
// none: see Device::OpenClass. UI thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "host/files/Files.h"

namespace tarnwick::host {

class NativeObject;
using NativeHandle = std::shared_ptr<NativeObject>;  // the object is released with its last handle
using NativeValue =
    std::variant<std::monostate, bool, int32_t, int64_t, float, std::string, Bytes, NativeHandle>;
using NativeArguments = std::vector<NativeValue>;

class NativeObject {
public:
    virtual ~NativeObject() = default;

    // For a class, its static methods and fields. An error in the phone's system is an exception here.
    virtual NativeValue Call(std::string_view method, const NativeArguments& arguments) = 0;
    virtual NativeValue Get(std::string_view field) = 0;
};

}  // namespace tarnwick::host
