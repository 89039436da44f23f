// What the build mode asks of the model airport while the player moves the cursor. None of it may come near a
// frame: a step of the cursor is some look-ups, and only a new choice works out the whole map.
#include <benchmark/benchmark.h>

#include "benchmarks/BootedGame.h"
#include "game/form/play/build/Screen.h"
#include "game/trial/ModelAirport.h"

namespace tarnwick::form {
namespace {

using namespace build;

constexpr int32_t kFlowerBox = 110;  // it has an outdoor form

GameForm& BeginPlacing(BootedGame& game, int64_t modelId) {
    trial::ModelAirport::Found();
    GameForm& screen = *data::Game().frmGame_;
    velto::framework::form::FormManager::GetInstance().ChangeCurrentForm(RefTo(&screen));
    game.Frame();
    screen.BuildMode(&ChipModel::Get(static_cast<int32_t>(modelId)), nullptr, -1);
    return screen;
}

// Down a column that leads into the terminal and out again, with all that the overlays want to know.
void StepCursor(GameForm& screen, int32_t step) {
    const Point cell = Airport().GetCellCenter(34, 24 + step % 15);
    screen.world_->SetCursor(cell.X, cell.Y);
    if (screen.GetBuildModel() != screen.permissionBuildModel_) screen.UpdateBuildPermission();
    benchmark::DoNotOptimize(screen.CheckBuildPermission());
    benchmark::DoNotOptimize(screen.GetBuildPrice(*screen.buildModel_));
    benchmark::DoNotOptimize(screen.GetBuildDestruction());
}

void BuildCursorStep(benchmark::State& state) {
    BootedGame game;
    GameForm& screen = BeginPlacing(game, state.range(0));
    if (screen.state_ == GameForm::STATE_BUILD_RANGE) screen.buildRoadStart_ = {1, 13};  // most of the land
    for (int32_t step = 0; [[maybe_unused]] auto _ : state)
        StepCursor(screen, step++);
}
BENCHMARK(BuildCursorStep)
    ->Arg(ChipModel::ID_CAFE)
    ->Arg(kFlowerBox)
    ->Arg(ChipModel::ID_FLOOR)
    ->Unit(benchmark::kMicrosecond);

// The plain twin of a step, and the price of choosing or turning a model.
void BuildPermissionsOfTheWholeMap(benchmark::State& state) {
    BootedGame game;
    GameForm& screen = BeginPlacing(game, state.range(0));
    for (auto _ : state)
        screen.UpdateBuildPermission();
}
BENCHMARK(BuildPermissionsOfTheWholeMap)
    ->Arg(ChipModel::ID_CAFE)
    ->Arg(ChipModel::ID_SPOT)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::form
