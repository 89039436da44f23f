// What it costs to keep a number masked: the rules of the game read and write such numbers all the time.
#include <benchmark/benchmark.h>

#include <vector>

#include "base/teskel/secure/XInt.h"

namespace tarnwick::velto::teskel::secure {
namespace {

constexpr int64_t kCount = 4096;  // as many as a game has save slots

template <class T, class Plain>
void BM_Read(benchmark::State& state) {
    std::vector<T> slots(kCount, T{7});
    for (auto _ : state) {
        for (const T& slot : slots) {
            Plain value = slot;
            benchmark::DoNotOptimize(value);
        }
    }
    state.SetItemsProcessed(state.iterations() * kCount);
}
BENCHMARK(BM_Read<int32_t, int32_t>);
BENCHMARK(BM_Read<XInt, int32_t>);
BENCHMARK(BM_Read<int64_t, int64_t>);
BENCHMARK(BM_Read<XLong, int64_t>);

template <class T, class Plain>
void BM_Set(benchmark::State& state) {
    std::vector<T> slots(kCount);
    Plain value = 0;
    for (auto _ : state) {
        for (T& slot : slots)
            slot = ++value;
        benchmark::DoNotOptimize(slots.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * kCount);
}
BENCHMARK(BM_Set<int32_t, int32_t>);
BENCHMARK(BM_Set<XInt, int32_t>);
BENCHMARK(BM_Set<int64_t, int64_t>);
BENCHMARK(BM_Set<XLong, int64_t>);

}  // namespace
}  // namespace tarnwick::velto::teskel::secure
