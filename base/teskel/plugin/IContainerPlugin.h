// What an application that is contained in a program offers to the others while it doesn't run.
#pragma once

#include <map>
#include <vector>

#include "base/Value.h"
#include "base/teskel/util/masked/SecureByteArray.h"

namespace tarnwick::velto::teskel::plugin {

class IContainerPlugin : public Object {
public:
    virtual std::map<String, Value> GetGamePlayData(const std::vector<String>& arguments) = 0;
    virtual Ref<util::SecureByteArray> GetEncryptionKey() = 0;  // of its records
};

}  // namespace tarnwick::velto::teskel::plugin
