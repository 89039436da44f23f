// The memory that old handsets gave a program. No device has one now: it reads as empty and keeps nothing.
#pragma once

#include "base/Ref.h"
#include "base/java/io/InputStream.h"
#include "base/java/io/OutputStream.h"

namespace tarnwick::velto::teskel::io {

class ScratchPad {
public:
    static Ref<java::io::InputStream> OpenDataInputStream(int32_t /*sp*/, int32_t /*at*/) { return nullptr; }
    static Ref<java::io::OutputStream> OpenDataOutputStream(int32_t /*sp*/, int32_t /*at*/) {
        return nullptr;
    }
    static Ref<Object> Open(int32_t /*sp*/, int32_t /*at*/, int32_t /*mode*/) { return nullptr; }

    static Bytes ReadByteArray(int32_t /*sp*/, int32_t /*at*/, int32_t /*length*/) { return nullptr; }
    static int32_t ReadInt(int32_t /*sp*/, int32_t /*at*/) { return 0; }
    static int64_t ReadLong(int32_t /*sp*/, int32_t /*at*/) { return 0; }
    static int32_t GetSPSize(int32_t /*sp*/) { return 0; }

    static void WriteByteArray(int32_t /*sp*/, int32_t /*at*/, const Bytes& /*data*/) {}
    static void WriteInt(int32_t /*sp*/, int32_t /*at*/, int32_t /*value*/) {}
    static void WriteLong(int32_t /*sp*/, int32_t /*at*/, int64_t /*value*/) {}
};

}  // namespace tarnwick::velto::teskel::io
