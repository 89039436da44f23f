// Reads the files of a resource pack.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::util {

class JarInflater {
public:
    virtual ~JarInflater() = default;

    virtual bool Exist(const String& name) = 0;
    // Null when there is no such file.
    virtual Bytes GetData(const String& name) = 0;
    virtual Ref<java::io::InputStream> GetInputStream(const String& name) = 0;
};

}  // namespace tarnwick::velto::teskel::util
