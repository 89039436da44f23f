// The searches over the map, into which most of the game's time goes.
#include <benchmark/benchmark.h>

#include "tests/framework/map/TestHall.h"

namespace tarnwick::velto::framework::map {
namespace {

// A square with a short wall every few cells.
std::vector<std::string> Terminal(int32_t side) {
    std::vector rows(side, std::string(side, '.'));
    for (const auto [x, y] : CellsOf({0, 0, side, side}))
        if (x % 7 == 5 && y % 9 >= 4) rows[y][x] = '#';
    return rows;
}

void BM_Flood(benchmark::State& state) {
    const TestHall hall(Terminal(100));
    for (auto _ : state)
        hall.Routes().Update(50, 50, route::RouteGroup::Only(0));
}
BENCHMARK(BM_Flood);

// Its twin: steps and the cell before, over a flat array.
void BM_PlainBreadthFirst(benchmark::State& state) {
    constexpr int32_t kSide = 100;
    std::string cells;
    for (const std::string& row : Terminal(kSide))
        cells += row;
    std::vector<int32_t> steps(cells.size()), before(cells.size()), queue(cells.size());
    for (auto _ : state) {
        std::ranges::fill(steps, -1);
        size_t tail = 0;
        steps[queue[tail++] = 50 * kSide + 50] = 0;
        for (size_t head = 0; head < tail; head++) {
            const int32_t from = queue[head];
            for (const auto& [dx, dy] : Dir::CELL_OFFSET) {
                const int32_t x = from % kSide + dx, y = from / kSide + dy, to = y * kSide + x;
                if (x < 0 || y < 0 || x >= kSide || y >= kSide || steps[to] != -1 || cells[to] == '#')
                    continue;
                steps[to] = steps[from] + 1;
                before[to] = from;
                queue[tail++] = to;
            }
        }
        benchmark::DoNotOptimize(before.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(BM_PlainBreadthFirst);

// The same few cells on maps of different sizes.
void BM_ShortSearch(benchmark::State& state) {
    const TestHall hall(Terminal(static_cast<int32_t>(state.range(0))));
    for (auto _ : state)
        benchmark::DoNotOptimize(hall.Routes().Update(nullptr, 3, 5, 8, 7, Dir::RIGHT, false));
}
BENCHMARK(BM_ShortSearch)->Arg(20)->Arg(200);

void BM_SearchAcrossTheMap(benchmark::State& state) {
    const TestHall hall(Terminal(100));
    for (auto _ : state)
        benchmark::DoNotOptimize(hall.Routes().Update(nullptr, 1, 5, 98, 96, Dir::RIGHT, false));
}
BENCHMARK(BM_SearchAcrossTheMap);

}  // namespace
}  // namespace tarnwick::velto::framework::map
