/*
 * Grows the buffer through realloc and turns the written bytes into a text.
 */
#include "base/java/io/ByteArrayOutputStream.h"

#include <new>

namespace tarnwick::java::io {

uint8_t* ByteArrayOutputStream::Resize(uint8_t* memory, size_t capacity) {
    // Null memory makes realloc allocate afresh, as for the first write.
    void* const resized = std::realloc(memory, capacity);
    if (!resized) throw std::bad_alloc();
    return static_cast<uint8_t*>(resized);
}

String ByteArrayOutputStream::ToString() const {
    return String::FromUtf8({reinterpret_cast<const char*>(buffer_.get()), static_cast<size_t>(Size())});
}

}  // namespace tarnwick::java::io
