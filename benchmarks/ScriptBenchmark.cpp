// What it costs to test the conditions of all events, as every step of the game does.
#include <benchmark/benchmark.h>

#include "framework/formula/FormulaBase.h"
#include "framework/script/ScriptEngine.h"

namespace tarnwick::velto::framework::script {
namespace {

using namespace formula;

constexpr int32_t kEvents = 300;

class Airport : public FormulaBaseT<Airport, FormulaArgs> {
public:
    enum { EVENT, DATE, COUNT };

    Airport() {
        AddProperty(EVENT, u"event", nullptr, u"i");
        AddProperty(DATE, u"date", nullptr, nullptr);
        AddProperty(COUNT, u"count", nullptr, u"i");
    }

    // Never inlined, and the argument is hidden from the optimizer, so the engine and the plain
    // twin both pay for a real call. For argument 5, EVENT gives 1 and COUNT gives 3; for an even
    // one they give 0 and 2.
    [[gnu::noinline]] static int32_t Ask(int32_t id, int32_t argument) {
        benchmark::DoNotOptimize(argument);
        return id + argument % 2;
    }

protected:
    // The arguments are read for event and count alone. Date is registered without any, so it asks
    // with 0 and is 1 every time.
    FormulaValue GetProperty(int32_t id, FormulaValues arguments, FormulaArgs*) override {
        if (id == EVENT) return Ask(id, arguments[0].ToInt()) != 0;
        return Ask(id, id == COUNT ? arguments[0].ToInt() : 0);
    }
};

void BM_Conditions(benchmark::State& state) {
    // The engine is shared by the whole program, so the last line puts Formula back for whatever
    // runs afterwards.
    ScriptEngine::SetFormulaEngine(Airport::instance());
    std::vector<Ref<ScriptData>> conditions;
    for (int32_t i = 0; i < kEvents; i++) {
        const String n = String::Of(i);
        const String forms[] = {u"event(" + n + u")", u"date>=" + n,
                                u"event(" + n + u")\ncount(" + n + u")>=3"};
        // Parsed once, ahead of the loop, so that only the execution is timed.
        conditions.push_back(ScriptEngine::ParseConditions(forms[i % 3]));
    }
    for (auto _ : state) {
        for (const Ref<ScriptData>& condition : conditions)
            benchmark::DoNotOptimize(ScriptEngine::instance().Execute(condition).ToBoolean());
    }
    ScriptEngine::SetFormulaEngine(Formula::instance());
}
BENCHMARK(BM_Conditions)->Unit(benchmark::kMicrosecond);

// The same questions, written in C++.
void BM_ConditionsPlain(benchmark::State& state) {
    for (auto _ : state) {
        for (int32_t i = 0; i < kEvents; i++) {
            // The & asks for the count even when the event has failed, so both calls are made
            // every time. At i = 5 both halves hold (1 and 3), at i = 2 neither does (0 and 2).
            bool holds = i % 3 == 0   ? Airport::Ask(Airport::EVENT, i) != 0
                         : i % 3 == 1 ? Airport::Ask(Airport::DATE, 0) >= i
                                      : (Airport::Ask(Airport::EVENT, i) != 0) &
                                            (Airport::Ask(Airport::COUNT, i) >= 3);
            benchmark::DoNotOptimize(holds);
        }
    }
}
BENCHMARK(BM_ConditionsPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::framework::script
