/*
 * Packs or unpacks a whole file in memory, and writes the second file only after that has
 * succeeded.
 */
#include "base/teskel/util/codec/Compressor.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

using velto::teskel::util::Compressor;

void Compress(const Arguments& arguments) {
    WriteFile(arguments[1], Compressor::Compress(ReadFile(arguments[0])));
}

void Expand(const Arguments& arguments) {
    WriteFile(arguments[1], Compressor::Expand(ReadFile(arguments[0])));
}

}  // namespace tarnwick::basetool
