// What it costs to ask again, as every frame does, for the translations of a hundred texts; beside a bare
// map.
#include <benchmark/benchmark.h>

#include <unordered_map>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/language/BuiltIn.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;

constexpr size_t kTexts = 100;

void TranslateAgain(benchmark::State& state) {
    const int32_t before = std::exchange(Config::LANGUAGE, Language::ENGLISH);
    const Language::Rows& rows = language::BUILTIN_TRANSLATE_TABLE();
    for (auto _ : state) {
        for (size_t i = 0; i < kTexts; i++)
            benchmark::DoNotOptimize(i % 2 ? Language::LT(rows[i][0]) : Language::LT(rows[i][0], 12));
    }
    Config::LANGUAGE = before;
}
BENCHMARK(TranslateAgain);

void TranslateAgainPlain(benchmark::State& state) {
    const Language::Rows& rows = language::BUILTIN_TRANSLATE_TABLE();
    std::unordered_map<String, String> table;
    for (size_t i = 0; i < kTexts; i++)
        table[rows[i][0]] = rows[i][1];
    for (auto _ : state) {
        for (size_t i = 0; i < kTexts; i++)
            benchmark::DoNotOptimize(String(table.at(rows[i][0])));
    }
}
BENCHMARK(TranslateAgainPlain);

}  // namespace
}  // namespace tarnwick::velto::teskel::util
