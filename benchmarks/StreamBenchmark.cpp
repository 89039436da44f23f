// A whole game is packed between two frames, so the serializer has to keep up with a loop written by hand.
#include <benchmark/benchmark.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick {
namespace {

using velto::teskel::util::StreamUtil;

constexpr int32_t kCount = 1'000'000;

// A million numbers into memory and back.
void IntsThroughStreams(benchmark::State& state) {
    for (auto _ : state) {
        java::io::ByteArrayOutputStream out;
        for (int32_t i = 0; i < kCount; i++)
            StreamUtil::WriteInt(out, i);
        java::io::ByteArrayInputStream in(out.View());
        int32_t sum = 0;
        for (int32_t i = 0; i < kCount; i++)
            sum += StreamUtil::ReadInt(in);
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * kCount);
}
BENCHMARK(IntsThroughStreams);

void IntsByHand(benchmark::State& state) {
    for (auto _ : state) {
        std::vector<uint8_t> bytes(size_t{kCount} * 4);
        for (uint32_t i = 0; i < kCount; i++) {
            bytes[4 * i] = static_cast<uint8_t>(i >> 24);
            bytes[4 * i + 1] = static_cast<uint8_t>(i >> 16);
            bytes[4 * i + 2] = static_cast<uint8_t>(i >> 8);
            bytes[4 * i + 3] = static_cast<uint8_t>(i);
        }
        benchmark::DoNotOptimize(bytes.data());
        uint32_t sum = 0;
        for (size_t at = 0; at < bytes.size(); at += 4) {
            sum += uint32_t{bytes[at]} << 24 | uint32_t{bytes[at + 1]} << 16 | uint32_t{bytes[at + 2]} << 8 |
                   uint32_t{bytes[at + 3]};
        }
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * kCount);
}
BENCHMARK(IntsByHand);

// The same where a record is written by functions of its own, as in the game.
[[gnu::noinline]] void WriteRecord(java::io::OutputStream& os, int32_t i) {
    StreamUtil::WriteInt(os, i);
    StreamUtil::WriteLong(os, i);
    StreamUtil::WriteBoolean(os, i % 2 == 0);
    StreamUtil::WriteInt(os, -i);
}

void Records(benchmark::State& state) {
    for (auto _ : state) {
        java::io::ByteArrayOutputStream out;
        for (int32_t i = 0; i < kCount / 4; i++)
            WriteRecord(out, i);
        benchmark::DoNotOptimize(out.View().data());
    }
    state.SetItemsProcessed(state.iterations() * kCount);
}
BENCHMARK(Records);

}  // namespace
}  // namespace tarnwick
