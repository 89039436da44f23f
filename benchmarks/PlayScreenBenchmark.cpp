// A whole frame of the play screen at noon in the model airport, with 300 agents: its step and its picture.
// The UI thread's share, measured while nobody looks, may take 2 ms; with every pixel made by the software
// driver it may take 8 ms. Scrolling and the build cursor must cost no more than standing still. With the
// whole airport in view, twice the agents may cost twice.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>

#include "benchmarks/BootedGame.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/objects/MapObject.h"
#include "framework/world/Camera.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/form/GameForm.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/trial/ModelAirport.h"
#include "game/trial/UnattendedForm.h"
#include "game/ui/HotelTime.h"
#include "host/drawing/Drawing.h"

namespace tarnwick {
namespace {

using data::ChipModel;
using ui::AppData;
using velto::framework::form::FormManager;
using Pictures = host::Display::Pictures;

constexpr int32_t kAgents = 300;

enum class Player { Stands, Scrolls, Builds };

void FillTheAirport(BootedGame& game, int32_t agents) {
    for (data::EventData& event : data::EventData::data()) {
        event.executed_ = true;
        event.execsScript_ = nullptr;
    }
    trial::ModelAirport::Found();
    FormManager::GetInstance().ChangeCurrentForm(New<trial::UnattendedForm>());
    while (ui::HotelTime::Calender().Hour() != 12) {
        trial::ModelAirport::Crowd(agents);
        game.Frame();
    }
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmGame_);
    for (int32_t warming = 0; warming < 10; warming++)
        game.Frame();
    // Otherwise the camera would go back to the aircraft of the last event.
    AppData::GetInstance().world_->Camera().SetFollowTarget(nullptr, 1, 0, 0);
}

// A window would stop the game.
void CloseWindows(BootedGame& game) {
    while (!AppData::GetInstance().frmGame_->IsTop()) {
        FormManager::GetInstance().Pop();
        game.Frame();
    }
}

void PlayScreen(benchmark::State& state, Pictures pictures, Player player) {
    constexpr float kRadius = 150, kFramesARound = 100;
    BootedGame game(pictures);
    FillTheAirport(game, kAgents);
    AppData& app = AppData::GetInstance();
    if (player == Player::Builds) app.frmGame_->BuildMode(&ChipModel::Get(ChipModel::ID_CAFE), nullptr, -1);
    const map::Point middle = app.map_().GetModelList(ChipModel::ID_CAFE).at(0)->GetCenter();

    host::Texture shown(1, 1);
    float angle = 0;
    double longest = 0;
    for (auto _ : state) {
        if (player != Player::Stands) angle += 6.28f / kFramesARound;
        app.world_->SetCursor(middle.X + ToInt(kRadius * std::sin(angle)),
                              middle.Y + ToInt(kRadius * (std::cos(angle) - 1) / 2));
        const double seconds = SecondsOf([&] {
            game.Frame();
            if (pictures == Pictures::All)
                host::Drawing::Current().ReadScreen(shown);  // waits for the driver
        });
        state.SetIterationTime(seconds);
        longest = std::max(longest, seconds);
        CloseWindows(game);
        trial::ModelAirport::Crowd(kAgents);
    }
    state.counters["agents"] = static_cast<double>(app.world_->Agents().size());
    state.counters["longest_ms"] = longest * 1000;
}

void ThreeRounds(benchmark::internal::Benchmark* benchmark) {
    benchmark->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(300);
}
BENCHMARK_CAPTURE(PlayScreen, UiThreadStanding, Pictures::Wanted, Player::Stands)->Apply(ThreeRounds);
BENCHMARK_CAPTURE(PlayScreen, UiThreadScrolling, Pictures::Wanted, Player::Scrolls)->Apply(ThreeRounds);
BENCHMARK_CAPTURE(PlayScreen, UiThreadBuilding, Pictures::Wanted, Player::Builds)->Apply(ThreeRounds);
BENCHMARK_CAPTURE(PlayScreen, PixelsStanding, Pictures::All, Player::Stands)->Apply(ThreeRounds);
BENCHMARK_CAPTURE(PlayScreen, PixelsScrolling, Pictures::All, Player::Scrolls)->Apply(ThreeRounds);

int32_t CountInView(const AppData& app) {
    return static_cast<int32_t>(std::ranges::count_if(app.world_->Agents(), [&](const auto* agent) {
        return app.world_->Camera().CheckHitPoint(agent->Position.X, agent->Position.Y);
    }));
}

void PlayScreenCrowd(benchmark::State& state) {
    const auto agents = static_cast<int32_t>(state.range(0));
    BootedGame game;
    FillTheAirport(game, agents);
    AppData& app = AppData::GetInstance();
    app.world_->Camera().SetZoom(app.world_->Camera().GetZoomMin());
    const map::Point middle = app.map_().GetModelList(ChipModel::ID_CAFE).at(0)->GetCenter();
    for (auto _ : state) {
        app.world_->SetCursor(middle.X, middle.Y);
        state.SetIterationTime(SecondsOf([&] { game.Frame(); }));
        CloseWindows(game);
        trial::ModelAirport::Crowd(agents);
    }
    state.counters["agents"] = static_cast<double>(app.world_->Agents().size());
    state.counters["in_view"] = CountInView(app);
}
BENCHMARK(PlayScreenCrowd)->Arg(100)->Arg(200)->Arg(350)->Arg(700)->Arg(1000)->Apply(ThreeRounds);

}  // namespace
}  // namespace tarnwick
