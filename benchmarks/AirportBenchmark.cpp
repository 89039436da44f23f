// The real game with a full airport: 300 customers, and facilities wherever there is room. An automatic save
// may keep the UI thread for 5 ms, and so may the placing of a facility; a load may take 200 ms.
#include <benchmark/benchmark.h>

#include <thread>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/UiThread.h"
#include "benchmarks/BootedGame.h"
#include "game/data/story/EventData.h"
#include "game/savedata/SaveManager.h"
#include "tests/game/FullAirport.h"

namespace tarnwick {
namespace {

using data::ChipModel;
using ui::AppData;

struct Game : BootedGame {
    Game() {
        for (data::EventData& event : data::EventData::data())
            event.execsScript_ = nullptr;  // a save would wait for their windows
        FullAirport::Grow(300, true);
    }
};

void AirportAutoSave(benchmark::State& state) {
    const Game game;
    auto& saves = savedata::SaveManager::GetInstance();
    saves.CancelAutoSave();  // waits for the worker that fetches memory: no save begins beside it
    double longest = 0;
    for (auto _ : state) {
        S::System::SetBinAuto1Info(nullptr);
        double kept = SecondsOf([&] {
            AppData::AutoSave();
            saves.Unlock(true);  // the end of a step
        });
        // A save gives the UI thread several tasks. The summary comes with the last but one of them, so this
        // goes on a little after it.
        for (int32_t after = 0; after < 10; after += !S::System::binAuto1Info().IsNull()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            kept += SecondsOf(velto::teskel::ui::UiThread::ExecuteUIMethods);
        }
        saves.CancelAutoSave();
        state.SetIterationTime(kept);
        longest = std::max(longest, kept);
    }
    state.counters["longest_ms"] = longest * 1000;
    state.counters["record_KB"] =
        velto::teskel::io::RecordStore::ReadRecord(0, AppData::RSSYS_AUTO1).Length() / 1024;
}
BENCHMARK(AirportAutoSave)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(30);

// Its plain twin: all of it on the UI thread.
void AirportSave(benchmark::State& state) {
    const Game game;
    for (auto _ : state)
        AppData::SaveGame();
}
BENCHMARK(AirportSave)->Unit(benchmark::kMillisecond)->Iterations(30);

void AirportLoad(benchmark::State& state) {
    const Game game;
    AppData::SaveGame();
    for (auto _ : state)
        AppData::LoadGame(0);
    state.counters["buildings"] = static_cast<double>(AppData::GetInstance().map_().GetBuildings().size());
}
BENCHMARK(AirportLoad)->Unit(benchmark::kMillisecond)->Iterations(20);

// As the play screen does it. The twin works the whole map out anew.
void AirportPlace(benchmark::State& state, int32_t modelId, int32_t xi, int32_t yi, bool wholeMap) {
    const Game game;
    map::GameMap& map = AppData::GetInstance().map_();
    for (auto _ : state) {
        map.Destruct(map.GetMapchip(xi, yi), false);
        state.SetIterationTime(SecondsOf([&] {
            {
                const map::GameMap::Batch batch(map);
                map.updateApron_ = wholeMap;
                map.BuildAtOnce(modelId, xi, yi);
                if (wholeMap) map.ReportChange(map.Bounds());
            }
            AppData::GetInstance().UpdatePopularity();
        }));
    }
}
#define PLACE(name, ...)                               \
    BENCHMARK_CAPTURE(AirportPlace, name, __VA_ARGS__) \
        ->UseManualTime()                              \
        ->Unit(benchmark::kMillisecond)                \
        ->Iterations(30)
PLACE(Shop, ChipModel::ID_VENDOR, 10, 20, false);
PLACE(Spot, ChipModel::ID_SPOT, 28, 30, false);
PLACE(ShopWithWholeMap, ChipModel::ID_VENDOR, 10, 20, true);

// ---- The customers alone, in the packed hall: their share of a step, which may take 0.3 ms in all

// As if it had just checked in, for a flight that is never called.
void BeginVisit(game::Human& customer) {
    customer.customerType_ = game::Human::CustomerTypes::Departure;
    customer.interest_.Reset();
    customer.ResetRemoveInterst();
    customer.SetMoney(customer.MoneyMax());
    customer.stamina_ = 100;
}

std::vector<Ref<game::Human>> FillHall(int32_t count) {
    AppData& app = AppData::GetInstance();
    for (const Ref<game::Human>& agent : app.world_->GetObjects<game::Human>())
        agent->Dispose();
    std::vector<map::Point> floor;
    for (const auto [x, y] : map::CellsOf(FullAirport::kHall))
        if (app.map_().ModelAt(x, y) == ChipModel::ID_FLOOR) floor.push_back(app.map_().GetCellCenter(x, y));

    std::vector<Ref<game::Human>> crowd;
    while (std::ssize(crowd) < count) {
        const int32_t charaId = ui::Any(data::Character::initCustomers_)->id_;
        const auto customer = New<game::Human>(RefTo(&app.map_()), game::Human::TYPE_CUSTOMER, charaId);
        customer->Position = ui::Any(floor);
        customer->plan_ = New<game::TimeTable>();
        BeginVisit(*customer);
        crowd.push_back(app.world_->Add(customer));
    }
    return crowd;
}

void AirportCrowd(benchmark::State& state) {
    constexpr size_t kStepsOfVisit = 900;
    const Game game;
    const auto crowd = FillHall(static_cast<int32_t>(state.range(0)));
    size_t step = 0;
    for (auto _ : state) {
        for (size_t i = step++ % kStepsOfVisit; i < 3 * crowd.size(); i += kStepsOfVisit)
            if (i % 3 == 0) BeginVisit(*crowd[i / 3]);
        AppData::GetInstance().world_->Update(true);
    }
}
BENCHMARK(AirportCrowd)->Arg(300)->Arg(650)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void AirportDecision(benchmark::State& state, void (*decide)(game::Human&)) {
    const Game game;
    const auto crowd = FillHall(300);
    for (int32_t step = 0; step < 200; step++)
        AppData::GetInstance().world_->Update(true);
    size_t next = 0;
    for (auto _ : state) {
        game::Human& customer = *crowd[next++ % crowd.size()];
        customer.task_().Clear();
        decide(customer);
    }
}
BENCHMARK_CAPTURE(AirportDecision, Leisure, [](game::Human& customer) { customer.Action(); });
BENCHMARK_CAPTURE(AirportDecision, Stroll, [](game::Human& customer) { customer.Stroll(); });

}  // namespace
}  // namespace tarnwick
