/*
 * Copies bytes into the window when all of them fit, and otherwise hands the whole request to
 * WriteBlock instead of splitting it.
 */
#include "base/java/io/OutputStream.h"

namespace tarnwick::java::io {

void OutputStream::Write(std::span<const uint8_t> bytes) {
    if (bytes.empty()) return;
    if (!Fits(bytes.size())) return WriteBlock(bytes);
    std::memcpy(next_, bytes.data(), bytes.size());
    next_ += bytes.size();
}

void OutputStream::WriteBlock(std::span<const uint8_t>) {
    throw NotImplementedException(u"the stream has no target");
}

}  // namespace tarnwick::java::io
