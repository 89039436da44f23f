#include "tools/autoplay/Endings.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>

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
#include "game/data/people/Character.h"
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
using Amounts = std::map<std::string, int64_t>;

constexpr int32_t kShortRest = 8, kLongRest = 1500;  // in frames

template <class Record>
void List(Amounts& amounts, const char* what, const auto& amount) {
    for (const Record& record : Record::data())
        amounts[what + std::to_string(record.id_)] = std::invoke(amount, record);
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

// All that was built, bought and won, but for what comes by itself, at any moment: prizes from visitors, and
// wares on sale. Parts are only counted, because lots are drawn for some of them.
Amounts Holdings() {
    using namespace data;
    AppData& app = AppData::GetInstance();
    Amounts amounts{{"money", Wealth()}, {"rank", S::Rank()}};
    List<ItemData>(amounts, "items ", &ItemData::GetStock);
    for (const int32_t wealth : {ItemData::ID_MONEY, ItemData::ID_POINT})
        amounts.erase("items " + std::to_string(wealth));
    for (const Character& visitor : Character::data())
        amounts.erase("items " + std::to_string(visitor.clearPrize_));
    List<ChipModel>(amounts, "facilities in stock ", &ChipModel::GetStockNum);
    List<GoodsData>(amounts, "goods in stock ", &GoodsData::stock_);
    List<QuestData>(amounts, "fulfilled request ", &QuestData::completeCount_);
    List<ChipModel>(amounts, "facility ", &ChipModel::state_);
    List<ChipArea>(amounts, "area ", &ChipArea::state_);
    List<GoodsData>(amounts, "goods ", &GoodsData::state_);
    List<QuestData>(amounts, "request ", &QuestData::state_);
    List<AirplaneData>(amounts, "aircraft ", &AirplaneData::state_);
    List<AirlineData>(amounts, "airline ", &AirlineData::state_);
    List<CityData>(amounts, "city ", &CityData::state_);
    for (const auto& parts : game::Store::GetInstance().GetParts())
        amounts["parts of level " + std::to_string(parts->level_)]++;
    for (const auto& plane : app.airplanes_)
        amounts["plane " + plane->GetName().ToUtf8()]++;
    for (const auto& facility : app.map_().GetBuildings())
        amounts["built " + std::to_string(facility->ModelId()) + " at " +
                std::to_string(facility->GetCenter().X) + "," + std::to_string(facility->GetCenter().Y)]++;
    return amounts;
}

void EndAndLoad() {
    auto& saves = savedata::SaveManager::GetInstance();
    saves.SaveAtEnd();
    const int64_t money = S::Money();
    AppData::LoadGame(saves.GetSaveSlot(true));
    if (S::Money() != money) throw std::runtime_error("The money that loads is another sum");
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmGame_);
}

// Closes the windows, until the game has run for so many frames.
void Rest(Session& game, int32_t frames) {
    constexpr int32_t kMostMoves = 1000, kPatience = 5;
    for (int32_t moves = 0; frames > 0 && moves < kMostMoves;) {
        if (IsPlaying()) {
            game.Frames();
            frames--;
        } else if (++moves % kPatience == 0) {
            GoBack(game);  // seldom, for the select key would buy something
        } else {
            // Where that key would only open details, as under the award, another answer is chosen first.
            game.Press(moves % kPatience == kPatience - 1 ? "Right" : "Backspace");
        }
    }
}

// Loading an airport brings on a few things that would otherwise happen later. So both copies load theirs
// before they rest, and are alike again.
Amounts HoldingsAtRest(Session& game, int32_t frames) {
    // A press that is on its way would buy something in one of the copies.
    Canvas& canvas = Canvas::GetInstance();
    canvas.surfaceManager_->ClearTouchComponent();
    canvas.ClearKeyBuffer();
    host::Input::Current().ForgetWaiting();
    Rest(game, kShortRest);
    EndAndLoad();
    Rest(game, frames);
    return Holdings();
}

int64_t CountThreads() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
}

bool isCopy = false;

// What a copy of the program owns in the end, which has a copy of the data folder as well.
Amounts InCopy(const std::function<Amounts()>& play) {
    namespace fs = std::filesystem;
    std::string folder = fs::temp_directory_path() / "tarnwick-XXXXXX";
    if (!mkdtemp(folder.data())) throw std::runtime_error("There is no room for " + folder);
    fs::copy(host::Files::DataFolder(), folder, fs::copy_options::recursive);
    std::fflush(nullptr);
    const int64_t errorsBefore = host::Errors::Count();
    const pid_t copy = ::fork();
    if (copy == 0) {
        constexpr uint32_t kLongest = 120;  // in seconds
        ::alarm(kLongest);
        host::Thread::RunInTurns(false);  // a copy has no worker threads to wait for
        isCopy = std::freopen("/dev/null", "w", stdout);
        try {
            host::Files::SetDataFolder(folder);
            velto::teskel::io::RecordStore::Setup();
            const Amounts holdings = play();
            std::ofstream file(folder + "/holdings");
            for (const auto& [what, amount] : holdings)
                file << amount << what << '\n';
        } catch (const std::exception& error) {
            host::Errors::Note("the copy", error.what());
        }
        ::_exit(host::Errors::Count() > errorsBefore);
    }
    int status = 0;
    ::waitpid(copy, &status, 0);
    Amounts holdings;
    std::ifstream file(folder + "/holdings");
    int64_t amount = 0;
    for (std::string what; file >> amount && std::getline(file, what);)
        holdings[what] = amount;
    fs::remove_all(folder);
    if (status != 0) throw std::runtime_error("A copy of the game has failed with " + std::to_string(status));
    return holdings;
}

// What a copy that is ended has more than one in which the player goes on, or less, after so many frames.
Amounts Compare(Session& game, int32_t frames) {
    const Amounts played = InCopy([&] { return HoldingsAtRest(game, frames); });
    Amounts gains = InCopy([&] {
        EndAndLoad();
        return HoldingsAtRest(game, frames);
    });
    for (const auto& [what, amount] : played)
        gains[what] -= amount;
    std::erase_if(gains, [](const auto& gain) { return gain.second == 0; });
    return gains;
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
    const Amounts gains = Compare(game, kShortRest);
    if (gains.empty()) return;
    // What was about to happen may have happened in one of them only, so a difference must last.
    Amounts lasting;
    std::ranges::set_intersection(gains, Compare(game, kLongRest), std::inserter(lasting, lasting.end()));
    if (lasting.empty()) return;
    host::Errors::Note("an end", "The airport that loads is another one, after " + top);
    for (const auto& [what, amount] : lasting)
        std::fprintf(stderr, "%s: %+" PRId64 "\n", what.c_str(), amount);
}

}  // namespace tarnwick::autoplay
