// What the form stack itself costs in each frame, beside what the forms do.
#include <benchmark/benchmark.h>

#include "base/teskel/form/FormManagerBase.h"

namespace tarnwick::velto::teskel::form {
namespace {

// One step and its paint, with the given number of idle forms.
void BM_Step(benchmark::State& state) {
    FormManagerBase manager;
    for (int64_t i = 0; i < state.range(0); i++)
        manager.Push(New<FormBase>(1));
    for (auto _ : state) {
        manager.Execute();
        manager.OnDraw();
    }
}
BENCHMARK(BM_Step)->Arg(1)->Arg(5)->Arg(50);

}  // namespace
}  // namespace tarnwick::velto::teskel::form
