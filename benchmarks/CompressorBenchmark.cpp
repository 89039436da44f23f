// What packs and seals a record, on a block like a saved game, and the plain way beside it.
#include <benchmark/benchmark.h>

#include <random>
#include <vector>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/codec/Encrypter.h"

namespace tarnwick::velto::teskel::util {
namespace {

// Times the packing, unpacking, checksum and cipher of records over one 4 MiB block, which Save()
// makes once and shares. Measure runs each piece of work and reports its speed against that
// unpacked size, so a routine and its plain twin can be compared directly. The twins spell out the
// simple way: one bit per step down a tree, one table entry per byte.
constexpr int32_t kSize = 4 << 20;

// Big-endian numbers, most of them small: what records are made of.
const Bytes& Save() {
    static const Bytes save = [] {
        Bytes bytes(kSize);
        std::mt19937 random(1);
        for (int32_t i = 0; i < kSize; i += 4) {
            // The shift is 0 to 31 bits. One of 24 leaves a value of at most 255, so three of its
            // four bytes are zero.
            const uint32_t value = random() >> (random() % 32);
            for (int b = 0; b < 4; ++b)
                bytes[i + b] = static_cast<uint8_t>(value >> (24 - 8 * b));
        }
        return bytes;
    }();
    return save;
}

void Measure(benchmark::State& state, auto work) {
    common::cfg::Config::PRINT = false;
    for (auto _ : state)
        benchmark::DoNotOptimize(work());
    // Counts the unpacked size even where the work reads the packed form.
    state.SetBytesProcessed(state.iterations() * kSize);
}

void BM_Compress(benchmark::State& state) {
    Measure(state, [] { return Compressor::Compress(Save()); });
}
BENCHMARK(BM_Compress)->Unit(benchmark::kMillisecond);

void BM_Expand(benchmark::State& state) {
    const Bytes packed = Compressor::Compress(Save());
    Measure(state, [&] { return Compressor::Expand(packed); });
}
BENCHMARK(BM_Expand)->Unit(benchmark::kMillisecond);

// One bit at a time down the tree, without any check.
struct PlainNode {
    // Indices into the tree. Zero means none: the root sits at 0 and is nobody's child, so a zero
    // in child[0] marks a leaf.
    int child[2] = {0, 0};
    uint8_t value = 0;
};

std::vector<uint8_t> PlainExpand(const uint8_t* data) {
    // The first four bytes hold, high byte first, how many bits follow, tree included: 0, 0, 1, 4
    // gives 260 and an end at 292.
    const int64_t end = 32 + int64_t{data[0] << 24 | data[1] << 16 | data[2] << 8 | data[3]};
    int64_t position = 32;
    auto bit = [&] {
        // Bits count from the lowest of each byte: position 35 is bit 3 of byte 4.
        const int result = data[position / 8] >> (position % 8) & 1;
        ++position;
        return result;
    };
    std::vector<PlainNode> tree;
    auto read = [&](auto& self) -> int {
        // The slot is taken before the children are read, which puts the root at 0. It is kept as
        // an index because the vector may move while they are added.
        const size_t index = tree.size();
        tree.emplace_back();
        if (bit()) {
            for (int i = 0; i < 8; ++i)
                tree[index].value |= static_cast<uint8_t>(bit() << i);
        } else {
            const int left = self(self);
            // One bit lies between the two subtrees. It is read only to step over it, or the right
            // one would start a bit early.
            bit();
            const int right = self(self);
            tree[index] = {{left, right}, 0};
        }
        return static_cast<int>(index);
    };
    read(read);
    std::vector<uint8_t> out;
    while (position < end) {
        size_t node = 0;
        while (tree[node].child[0])
            node = static_cast<size_t>(tree[node].child[bit()]);
        out.push_back(tree[node].value);
    }
    return out;
}

void BM_ExpandPlain(benchmark::State& state) {
    const Bytes packed = Compressor::Compress(Save());
    Measure(state, [&] { return PlainExpand(packed.begin()); });
}
BENCHMARK(BM_ExpandPlain)->Unit(benchmark::kMillisecond);

void BM_Checksum(benchmark::State& state) {
    Measure(state, [] { return CRC64::GetValue(Save()); });
}
BENCHMARK(BM_Checksum)->Unit(benchmark::kMillisecond);

void BM_ChecksumPlain(benchmark::State& state) {
    const auto table = CRC64::MakeCrcTable();
    // The low byte of the running value, mixed with the data byte, picks the entry: 0xFFFFFFFF and
    // a first byte of 0 pick entry 255.
    Measure(state, [&] {
        int64_t crc = 0xFFFFFFFF;
        for (uint8_t b : Save())
            crc = table[static_cast<size_t>((crc & 0xFF) ^ b)] ^ (crc >> 8);
        return crc ^ 0xFFFFFFFF;
    });
}
BENCHMARK(BM_ChecksumPlain)->Unit(benchmark::kMillisecond);

void BM_Cipher(benchmark::State& state) {
    // A clone, so that nothing the cipher does reaches the block that the other benchmarks share.
    const Bytes data = Save().Clone();
    const Bytes key = Encrypter::ParseKey(u"1f,2,3,4,5,6,7,8");
    Measure(state, [&] {
        Encrypter::Encode(data, key);
        return data[0];
    });
}
BENCHMARK(BM_Cipher)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace tarnwick::velto::teskel::util
