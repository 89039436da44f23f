// Makes blocks of bytes smaller with a static Huffman code: the code tree, then one code for each byte. Used
// for transfers of whole saves, packets of the online service and data handed to other programs. Packed
// blocks are stored and exchanged, so the same input always gives the same bits.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

// A packed block is a big-endian int32, the number of bits that follow, and these bits, lowest bit of each
// byte first. It carries no check value; callers that need one put the record checksum around it.
class Compressor {
public:
    // Null and empty blocks are returned as they are, by both.
    static Bytes Compress(const Bytes& data);
    // Damaged input is an error. It never makes this use more memory than eight times its own length.
    static Bytes Expand(const Bytes& data);
};

}  // namespace tarnwick::velto::teskel::util
