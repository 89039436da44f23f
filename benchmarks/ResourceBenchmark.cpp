// The boot loads every archive while the player looks on, and each season and each new terminal reloads the
// pictures of the map: neither may take long, nor leave anything behind.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>
#include <memory>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/UiThread.h"
#include "game/R.h"
#include "host/loop/Application.h"

namespace tarnwick {
namespace {

using resource::Resource;
using velto::teskel::io::RecordStore;

// The archives without a game. The benchmarks before and after play one, which registers them for itself.
class Content {
public:
    Content() {
        velto::teskel::ui::UiThread::SetUiThread();
        RecordStore::SetResourceFiles(nullptr);
        Resource::OpenContent();
    }
    ~Content() { RecordStore::SetResourceFiles(nullptr); }

private:
    const std::unique_ptr<host::Display> display_ = host::Display::OpenHeadless(64, 64);
};

double MemoryInMegabytes() {
    int64_t total = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;
    return static_cast<double>(resident * ::sysconf(_SC_PAGESIZE)) / (1 << 20);
}

void AllArchives(benchmark::State& state) {
    const Content content;
    for (auto _ : state) {
        for (int32_t record = 0; record < Resource::ARCHIVES; record++)
            if (Resource::Get(record).slot != nullptr) Resource::Load(record);
    }
    for (int32_t record = 0; record < Resource::ARCHIVES; record++)
        if (Resource::Get(record).slot != nullptr) Resource::Dispose(record);
}
BENCHMARK(AllArchives)->Unit(benchmark::kMillisecond);

// "grown" is what the process holds more after all reloads than after the first few.
void SeasonReloads(benchmark::State& state) {
    constexpr int32_t kFirst = 20;
    const Content content;
    int32_t reloads = 0;
    double before = 0;
    for (auto _ : state) {
        R::SeasonChip::Load(u"img" + String::Of(reloads % 4));
        R::SeasonChip::Resource()->UseAllImages();
        if (++reloads == kFirst) before = MemoryInMegabytes();
    }
    state.counters["grown MB"] = MemoryInMegabytes() - before;
    R::SeasonChip::Dispose();
}
BENCHMARK(SeasonReloads)->Unit(benchmark::kMillisecond)->Iterations(1000);

}  // namespace
}  // namespace tarnwick
