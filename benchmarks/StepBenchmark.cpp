// A day at the model airport with a crowd, without drawing. With 300 agents a step may take 0.3 ms on average
// and none more than 10 ms; with 650, two and a half times as long. The mean is that of the crowded hours.
#include <benchmark/benchmark.h>

#include <ctime>

#include "benchmarks/BootedGame.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/trial/ModelAirport.h"
#include "game/trial/UnattendedForm.h"

namespace tarnwick {
namespace {

// By the wall clock, the longest step would be the one in which another program had its turn.
double ThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

class TimedForm : public trial::UnattendedForm {
public:
    explicit TimedForm(int32_t crowd) : crowd_(crowd) {}

    bool Update() override {
        trial::ModelAirport::Crowd(crowd_);
        const double start = ThreadSeconds();
        UnattendedForm::Update();
        const double seconds = ThreadSeconds() - start;
        if (seconds > longest) longest = seconds, longestAt = apdat_->GetGameCalendar();
        if (std::ssize(apdat_->world_->Agents()) >= crowd_ * 9 / 10) crowded += seconds, crowdedSteps++;
        return true;
    }

    double longest = 0, crowded = 0;
    int32_t crowdedSteps = 0;
    main::GameCalender longestAt;

private:
    const int32_t crowd_;
};

void GameStep(benchmark::State& state) {
    BootedGame game;
    trial::ModelAirport::Found();
    const auto form = New<TimedForm>(static_cast<int32_t>(state.range(0)));
    velto::framework::form::FormManager::GetInstance().ChangeCurrentForm(form);
    for (auto _ : state) {
        for (const int32_t end = S::Days() + 2; S::Days() < end;)  // it begins just before a midnight
            game.Frame();
        state.SetIterationTime(form->crowded / std::max(form->crowdedSteps, 1));
    }
    state.counters["longest_ms"] = form->longest * 1000;
    state.SetLabel("longest at " + form->longestAt.ToString().ToUtf8());
    state.counters["crowded_steps"] = form->crowdedSteps;
}
BENCHMARK(GameStep)->Arg(300)->Arg(650)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace tarnwick
