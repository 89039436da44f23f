// An automatic save of a large airport must not be felt: the time told here is the one for which the UI
// thread is kept from drawing, its limit 5 ms. The rest of the work, told beside it, is the worker's.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "game/S.h"
#include "game/cfg/MyConfig.h"
#include "game/savedata/SlotManager.h"
#include "host/files/Files.h"

namespace tarnwick {
namespace {

using velto::teskel::io::RecordStore;
using velto::teskel::ui::UiThread;
using velto::teskel::util::StreamUtil;
using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// Every block of the record is written number by number, as agents and tables write themselves.
class LargeAirport : public savedata::SlotManager {
public:
    static constexpr int32_t kSize = 4 << 20;

    ~LargeAirport() override { CancelAutoSave(); }
    bool IsSaved() const { return saved_; }
    void Change() {
        saved_ = false;
        change_++;
    }

protected:
    Bytes OnPack(int32_t) override {
        java::io::ByteArrayOutputStream stream;
        const int32_t numbers = kSize / S::bins().Length() / 4;
        for (int32_t i = 0; i < numbers; ++i)
            StreamUtil::WriteInt(stream, i ^ change_);
        return stream.ToByteArray();
    }
    void OnSaveSystem() override { saved_ = true; }  // the last task that the save gives the UI thread

private:
    bool saved_ = false;
    int32_t change_ = 0;
};

class DataFolder {
public:
    DataFolder() {
        cfg::MyConfig::Create(&cfg::MyConfig::Values());
        UiThread::SetUiThread();
        host::Files::SetDataFolder(folder_);
        RecordStore::Setup();
    }
    ~DataFolder() { std::filesystem::remove_all(folder_); }

private:
    const std::string folder_ = std::filesystem::temp_directory_path() / "tarnwick-save-benchmark";
};

void AutoSaveOf4MB(benchmark::State& state) {
    const DataFolder folder;
    LargeAirport manager;
    manager.NewSystem();
    manager.NewGame(0);
    std::this_thread::sleep_for(std::chrono::seconds(1));  // nobody saves in the first moments
    std::vector<double> times;
    double total = 0;
    for (auto _ : state) {
        manager.Change();
        const auto start = Clock::now();
        manager.AutoSave();
        manager.Unlock(true);  // the end of a step
        double kept = SecondsSince(start);
        while (!manager.IsSaved()) {
            const auto task = Clock::now();
            UiThread::ExecuteUIMethods();
            kept += SecondsSince(task);
            std::this_thread::yield();
        }
        manager.CancelAutoSave();
        total += SecondsSince(start);
        state.SetIterationTime(kept);
        times.push_back(kept * 1000);
    }
    std::sort(times.begin(), times.end());
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["longest_ms"] = times.back();
    state.counters["until_on_disk_ms"] = benchmark::Counter(total * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(AutoSaveOf4MB)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

// The player asked for this one and waits for it.
void SaveOf4MB(benchmark::State& state) {
    const DataFolder folder;
    LargeAirport manager;
    manager.NewSystem();
    manager.NewGame(0);
    for (auto _ : state)
        manager.SaveGame();
}
BENCHMARK(SaveOf4MB)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
}  // namespace tarnwick
