// What an edit of the map costs, on a small map and on a large one with a hundred times as many buildings:
// the two should be alike. Beside them what it would cost to work out the whole map again, and a save.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "tests/framework/map/TestMap.h"

namespace tarnwick::velto::framework::map {
namespace {

// A counter in every block of 5 x 5 cells.
class Airport {
public:
    explicit Airport(int64_t side)
        : map(folder_.MakeMap(static_cast<int32_t>(side), static_cast<int32_t>(side))) {
        for (const auto [x, y] : CellsOf({0, 0, map->Width() / 5, map->Height() / 5}))
            map->BuildAtOnce(TestFolder::kCounter, x * 5 + 1, y * 5);
    }
    ~Airport() {
        std::filesystem::remove_all(assets_);
        host::Assets::SetFolder("");
    }

private:
    const std::string assets_ =
        std::filesystem::temp_directory_path() / ("tarnwick-map-" + std::to_string(::getpid()));
    const TestFolder folder_{assets_};

public:
    const Ref<TestMap> map;
};

void PlaceBuilding(benchmark::State& state) {
    const Airport airport(state.range(0));
    for (auto _ : state) {
        VfMapChip& anchor = airport.map->BuildAtOnce(TestFolder::kShop, 9, 8);
        state.PauseTiming();
        airport.map->Destruct(anchor);
        state.ResumeTiming();
    }
}

void PlaceAndDemolishBuilding(benchmark::State& state) {
    const Airport airport(state.range(0));
    for (auto _ : state)
        airport.map->Destruct(airport.map->BuildAtOnce(TestFolder::kShop, 9, 8));
}

void SetUpWholeMap(benchmark::State& state) {
    const Airport airport(state.range(0));
    for (auto _ : state)
        airport.map->Setup(0);
}

void SaveMap(benchmark::State& state) {
    const Airport airport(state.range(0));
    for (auto _ : state)
        benchmark::DoNotOptimize(airport.map->Save());
}

BENCHMARK(PlaceBuilding)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlaceAndDemolishBuilding)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);
BENCHMARK(SetUpWholeMap)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);
BENCHMARK(SaveMap)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::framework::map
