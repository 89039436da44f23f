#include "tools/autoplay/Endings.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <set>

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "game/S.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameForm.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/flights/Airplane.h"
#include "game/game/reports/DayReport.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/SaveManager.h"
#include "game/ui/AppData.h"
#include "host/Errors.h"
#include "host/Thread.h"
#include "host/files/Files.h"
#include "host/input/Input.h"

namespace tarnwick::autoplay {
namespace {

using ui::AppData;
using velto::framework::form::FormManager;
using velto::teskel::ui::Canvas;
using Lines = std::multiset<std::string>;

constexpr int32_t kShortRest = 8, kLongRest = 300;  // in frames

template <class Record>
void List(Lines& lines, const char* what, int64_t (*amount)(const Record&)) {
    for (const Record& record : Record::data())
        lines.insert(what + std::to_string(record.id_) + ": " + std::to_string(amount(record)));
}

template <class Record>
int64_t State(const Record& record) {
    return record.state_;
}

// Money and points, less what visitors have left and what the upkeep took: that comes and goes by itself, and
// the more the richer the airport is.
int64_t Wealth() {
    const AppData& app = AppData::GetInstance();
    const AppData::Report& year = app.recordReports_[AppData::REPORTTERM_YEAR];
    int64_t wealth = S::Money() + S::Point() + year[AppData::REPORTTYPE_OUT][AppData::REPORT_MAINTENANCE];
    for (const int32_t fee : {AppData::REPORT_FACILITY, AppData::REPORT_LANDING_FEE, AppData::REPORT_TICKET})
        wealth -= year[AppData::REPORTTYPE_IN][fee];
    for (const auto& day : app.dayReports_)
        wealth -= day->facilityPoints_;
    return wealth;
}

// All that was built, bought and won. Wares come on sale by themselves, at any moment, so it isn't asked
// which have.
Lines Holdings() {
    using namespace data;
    AppData& app = AppData::GetInstance();
    Lines lines{"money " + std::to_string(Wealth()), "rank " + std::to_string(S::Rank())};
    List<ItemData>(lines, "items ", [](const ItemData& item) -> int64_t {
        const bool isWealth = item.id_ == ItemData::ID_MONEY || item.id_ == ItemData::ID_POINT;
        return isWealth ? 0 : item.GetStock();
    });
    List<ChipModel>(lines, "facilities in stock ",
                    [](const ChipModel& model) -> int64_t { return model.GetStockNum(); });
    List<GoodsData>(lines, "goods in stock ", [](const GoodsData& goods) -> int64_t { return goods.stock_; });
    List<QuestData>(lines, "fulfilled request ",
                    [](const QuestData& quest) -> int64_t { return quest.completeCount_; });
    List<ChipModel>(lines, "facility ", State);
    List<ChipArea>(lines, "area ", State);
    List<GoodsData>(lines, "goods ", State);
    List<QuestData>(lines, "request ", State);
    List<PartsData>(lines, "design ", State);
    List<AirplaneData>(lines, "aircraft ", State);
    List<AirlineData>(lines, "airline ", State);
    List<CityData>(lines, "city ", State);
    for (const auto& parts : game::Store::GetInstance().GetParts())
        lines.insert("parts " + parts->GetName().ToUtf8());
    for (const auto& plane : app.airplanes_)
        lines.insert("plane " + plane->GetName().ToUtf8());
    for (const auto& facility : app.map_().GetBuildings())
        lines.insert("built " + std::to_string(facility->ModelId()) + " at " +
                     std::to_string(facility->GetCenter().X) + "," + std::to_string(facility->GetCenter().Y));
    return lines;
}

void EndAndLoad() {
    auto& saves = savedata::SaveManager::GetInstance();
    saves.SaveAtEnd();
    const int64_t money = S::Money();
    AppData::LoadGame(saves.GetSaveSlot(true));
    if (S::Money() != money) throw std::runtime_error("The money that loads is another sum");
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmGame_);
}

// Closes the windows, until the game has run for so many frames without one.
void Rest(Session& game, int32_t calmFrames) {
    constexpr int32_t kMostMoves = 1000, kPatience = 5;
    for (int32_t calm = 0, moves = 1; calm < calmFrames && moves < kMostMoves; moves++) {
        calm = IsPlaying() ? calm + 1 : 0;
        if (calm > 0) {
            game.Frames();
        } else if (moves % kPatience == 0) {
            GoBack(game);  // seldom, for the select key would buy something
        } else {
            // Where that key would only open details, as under the award, another answer is chosen first.
            game.Press(moves % kPatience == kPatience - 1 ? "Right" : "Backspace");
        }
    }
}

// Loading an airport brings on a few things that would otherwise happen later. So both copies load theirs
// before they rest, and are alike again.
Lines HoldingsAtRest(Session& game, int32_t calmFrames) {
    // A click that is on its way would buy something in one of the copies.
    Canvas& canvas = Canvas::GetInstance();
    canvas.surfaceManager_->ClearTouchComponent();
    canvas.ClearKeyBuffer();
    Rest(game, kShortRest);
    EndAndLoad();
    Rest(game, calmFrames);
    return Holdings();
}

int64_t CountThreads() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
}

bool isCopy = false;

// What a copy of the program owns in the end, which has a copy of the data folder as well.
Lines InCopy(const std::function<Lines()>& play) {
    namespace fs = std::filesystem;
    std::string folder = fs::temp_directory_path() / "tarnwick-XXXXXX";
    if (!mkdtemp(folder.data())) throw std::runtime_error("There is no room for " + folder);
    fs::copy(host::Files::DataFolder(), folder, fs::copy_options::recursive);
    std::fflush(nullptr);
    const pid_t copy = ::fork();
    if (copy == 0) {
        constexpr uint32_t kLongest = 120;  // in seconds
        ::alarm(kLongest);
        host::Thread::RunInTurns(false);  // a copy has no worker threads to wait for
        isCopy = std::freopen("/dev/null", "w", stdout);
        try {
            host::Files::SetDataFolder(folder);
            velto::teskel::io::RecordStore::Setup();
            const Lines holdings = play();
            std::ofstream file(folder + "/holdings");
            for (const std::string& line : holdings)
                file << line << '\n';
        } catch (const std::exception& error) {
            host::Errors::Note("the copy", error.what());
        }
        ::_exit(host::Errors::Count() > 0);
    }
    int status = 0;
    ::waitpid(copy, &status, 0);
    Lines lines;
    std::ifstream file(folder + "/holdings");
    for (std::string line; std::getline(file, line);)
        lines.insert(line);
    // With its number, for two copies that have failed aren't alike.
    if (status != 0)
        lines.insert("copy " + std::to_string(copy) + " has failed with " + std::to_string(status));
    fs::remove_all(folder);
    return lines;
}

void Print(const char* heading, const Lines& lines, const Lines& others) {
    for (const std::string& line : lines)
        if (lines.count(line) != others.count(line)) std::fprintf(stderr, "%s: %s\n", heading, line.c_str());
}

}  // namespace

// A copy of the program has only its first thread, so the software driver must draw without others.
Endings::Endings(const Options& options) : options_(options), dice_(options.seed) {
    if (options.endings == 0) return;
    ::setenv("LP_NUM_THREADS", "0", 1);
    ::setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
}

void Endings::Watch(Session& game) {
    constexpr int32_t kLessOften = 10;  // where there is no window
    if (options_.endings == 0 || isCopy || S::Initialized() == 0) return;
    // A save that is being written would never end in a copy, which has only the first thread.
    const int64_t threads = CountThreads();
    fewestThreads_ = std::min(fewestThreads_, threads);
    if ((wait_ -= IsPlaying() ? 1 : kLessOften) > 0 || threads > fewestThreads_) return;
    if (!host::Input::Current().Touches().empty() || Canvas::GetInstance().GetKeyState() != 0) return;
    wait_ = static_cast<int32_t>(dice_() % (2 * options_.endings));
    count_++;

    const std::string top = FormManager::Top()->ToString().ToUtf8();
    Lines played, loaded;
    // What was about to happen may have happened in one of them only, so a difference must last.
    for (const int32_t calmFrames : {kShortRest, kLongRest}) {
        played = InCopy([&] { return HoldingsAtRest(game, calmFrames); });
        loaded = InCopy([&] {
            EndAndLoad();
            return HoldingsAtRest(game, calmFrames);
        });
        if (played == loaded) return;
    }
    host::Errors::Note("an end", "The airport that loads is another one, after " + top);
    Print("played", played, loaded);
    Print("loaded", loaded, played);
}

}  // namespace tarnwick::autoplay
