/*
 * Times text work on the CPU, from measuring, wrapping and placing one mixed Japanese and English
 * line to painting single letters. The first three share the line and a size of 24, and report
 * their speed in letters per second.
 */
#include <benchmark/benchmark.h>

#include "host/drawing/GlyphAtlas.h"
#include "host/drawing/Text.h"

namespace tarnwick::host {
namespace {

// Each character here is one UTF-16 unit, so size() counts letters; one outside the basic plane
// would count twice.
constexpr std::u16string_view kLine = u"滑走路を1本増設しました。Airport Rank 5";

void MeasureText(benchmark::State& state) {
    const TextStyle style{.size = 24};
    for (auto _ : state)
        benchmark::DoNotOptimize(Text::Measure(kLine, style));
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(kLine.size()));
}
BENCHMARK(MeasureText);

void WrapText(benchmark::State& state) {
    const TextStyle style{.size = 24};
    for (auto _ : state)
        benchmark::DoNotOptimize(Text::Wrap(200, kLine, style));
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(kLine.size()));
}
BENCHMARK(WrapText);

// Everything a device needs to know of a label, once its letters are painted.
void PlaceLabel(benchmark::State& state) {
    const TextStyle style{.size = 24};
    for (auto _ : state)
        benchmark::DoNotOptimize(GlyphAtlas::Place({10, 10, 1, 48}, kLine, style));
    state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(kLine.size()));
}
BENCHMARK(PlaceLabel);

void PaintLetter(benchmark::State& state) {
    const auto font = Font::Default();
    char32_t letter = U'一';
    for (auto _ : state) {
        benchmark::DoNotOptimize(font->Paint(letter, 24, FontStyle::Normal, 0, 0));
        // Another letter each time, so that a picture kept from the previous turn can't help.
        // After 龠 it starts again at 一.
        letter = letter == U'龠' ? U'一' : letter + 1;
    }
}
BENCHMARK(PaintLetter);

}  // namespace
}  // namespace tarnwick::host
