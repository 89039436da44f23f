// Damages a saved airport in one way after the other, and seals it with the right checksum. What the game
// still loads must play on, be saved and load again; the rest must be refused. Each processor has a process
// with a game of its own, so that a crash or a hang costs no more than its round.
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <map>
#include <thread>

#include "base/teskel/io/RecordStore.h"
#include "framework/form/FormManager.h"
#include "game/savedata/SaveManager.h"
#include "game/trial/ScratchData.h"
#include "game/trial/Session.h"
#include "game/trial/UnattendedForm.h"
#include "game/trial/Vandal.h"
#include "game/ui/AppData.h"

namespace tarnwick::vandal {
namespace {

using ui::AppData;
using velto::framework::form::FormManager;
using velto::teskel::io::RecordStore;

constexpr char kUsage[] =
    "Usage: vandal RECORD ROUNDS [FIRST]\n"
    "  RECORD  of an airport, such as rs/0001 in a player's data folder; it stays as it is\n"
    "  FIRST   the number of the first round (0); each number always stands for the same damage\n";

constexpr int32_t kSlot = 0;
constexpr int32_t kSteps = 20;              // that a damaged airport plays on
// Unless it is handled, SIGALRM ends the process, and Run then counts the round as failed. Each
// new call of alarm replaces the one before, so every round has the full time.
constexpr unsigned kSecondsForARound = 60;  // then it hangs

// No round has this number, as ToNumber refuses negative ones.
constexpr int32_t kNotBegun = -1;

// kOutcomes is the size of the array in Tally and has to stay last.
enum Outcome { kRefused, kPlayed, kFailed, kOutcomes };

// What the processes share.
struct Tally {
    // The next round to hand out. It ends up beyond the last one, because each process takes a
    // number too many before it stops.
    std::atomic<int32_t> next;
    std::array<std::atomic<int32_t>, kOutcomes> rounds;
    // The size is also the upper limit for the number of processes.
    std::array<std::atomic<int32_t>, 256> current;  // of each process
};

// An error while it plays is one that a player survives, too.
class Screen : public trial::UnattendedForm {
    // What is caught here doesn't reach Play, so it doesn't make the round a failure.
    bool Update() override {
        try {
            return UnattendedForm::Update();
        } catch (const std::exception&) {
            return true;
        }
    }
};

bool Loads() {
    try {
        AppData::LoadGame(kSlot);
        return true;
    } catch (const Exception&) {  // any other error wasn't foreseen
        return false;
    }
}

Outcome Play(trial::Session& game, const Bytes& damaged) {
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + kSlot, damaged);
    if (!Loads()) return kRefused;
    game.Frames(kSteps);
    AppData::SaveGame();
    // Not through Loads: if the game refuses what it has just saved itself, the exception leaves
    // Play and the round has failed.
    AppData::LoadGame(kSlot);
    return kPlayed;
}

// If a record asks for more memory than any airport needs, loading fails, and the machine has enough left for
// others.
void LimitMachine() {
    // The shift is done in rlim_t, because 4 << 30 doesn't fit into an int. The signal set below
    // kills this process when its parent dies, so none is left behind.
    constexpr rlim_t kMostMemory = rlim_t{4} << 30;
    const rlimit limit{kMostMemory, kMostMemory};
    ::setrlimit(RLIMIT_AS, &limit);
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
}

// Runs in a process of its own, whose data folder must be set already: copy_file throws if the
// record is there before.
void PlayRounds(const std::string& record, int32_t end, Tally& tally, std::atomic<int32_t>& current) {
    LimitMachine();
    std::filesystem::create_directories(host::Files::DataFolder() + "/rs");
    std::filesystem::copy_file(record, host::Files::DataFolder() + "/rs/0001");
    trial::Session game(480, 854, 1);
    savedata::SaveManager::UseBackup = false;
    // Play overwrites the record in each round, so the undamaged bytes are kept here and all
    // damage starts from them.
    const Bytes whole = RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + kSlot);
    // The undamaged airport has to load and play first. If it can't, the exception ends the
    // process before any round has begun.
    AppData::LoadGame(kSlot);
    FormManager::GetInstance().ChangeCurrentForm(New<Screen>());
    game.Frames(kSteps);
    // Taking a number is atomic, so no two processes get the same round. It is written to the
    // shared tally at once, where the parent finds it if this process dies.
    while (current = tally.next++, current < end) {
        ::alarm(kSecondsForARound);
        // Remains if Play throws. If the process dies instead, the count below isn't reached, and
        // Run adds the failure.
        Outcome outcome = kFailed;
        try {
            outcome = Play(game, trial::Vandal(current).Damage(whole));
        } catch (const std::exception& error) {
            std::fprintf(stderr, "round %d: %s\n", current.load(), error.what());
        }
        tally.rounds[outcome]++;
    }
    ::alarm(0);
}

// Must be called before the first fork: the children inherit this mapping, and what they write is
// seen by all. Ordinary memory would be copied for each of them.
Tally& Share(int32_t first) {
    void* const memory =
        ::mmap(nullptr, sizeof(Tally), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::runtime_error(std::strerror(errno));
    return *new (memory) Tally{first, {}, {}};
}

int Run(const std::string& record, int32_t rounds, int32_t first) {
    const trial::ScratchData folder;
    Tally& tally = Share(first);
    const int32_t end = first + rounds;
    std::map<pid_t, size_t> workers;
    const auto start = [&](size_t worker) {
        // Reset before the fork, or a process that dies while it sets up would be blamed on the
        // round of the one before it.
        tally.current[worker] = kNotBegun;
        const pid_t process = ::fork();
        if (process < 0) throw std::runtime_error(std::strerror(errno));
        if (process > 0) {
            workers[process] = worker;
            return;
        }
        try {
            host::Files::SetDataFolder(host::Files::DataFolder() + "/" + std::to_string(::getpid()));
            PlayRounds(record, end, tally, tally.current[worker]);
            // Leaves without returning into the parent's loops and without destroying this
            // process's copy of folder, which belongs to the parent.
            std::exit(0);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            std::exit(1);
        }
    };
    // hardware_concurrency may return 0 if it doesn't know; there is at least one process even
    // then.
    const size_t processors =
        std::clamp<size_t>(std::thread::hardware_concurrency(), 1, tally.current.size());
    for (size_t worker = 0; worker < processors; worker++)
        start(worker);
    while (!workers.empty()) {
        int status = 0;
        // Waits for whichever process ends next and takes it out of the map, so the loop is over
        // when none is left.
        const size_t worker = workers.extract(::wait(&status)).mapped();
        if (status == 0) continue;
        std::fprintf(stderr, "round %d: %s\n", tally.current[worker].load(),
                     WIFSIGNALED(status) ? ::strsignal(WTERMSIG(status)) : "the game has ended");
        tally.rounds[kFailed]++;
        // A process that died in a round is replaced while there are rounds left. One that died
        // before its first isn't, since the next would most likely fail in the same way, without
        // end.
        if (tally.current[worker] != kNotBegun && tally.next < end) start(worker);
    }
    std::printf("%d rounds: %d refused, %d played on, %d failed\n", rounds, tally.rounds[kRefused].load(),
                tally.rounds[kPlayed].load(), tally.rounds[kFailed].load());
    return tally.rounds[kFailed] > 0;
}

int32_t ToNumber(const char* word) {
    int32_t number = -1;
    if (std::sscanf(word, "%d", &number) != 1 || number < 0) throw std::invalid_argument(kUsage);
    return number;
}

// FIRST allows a single round to be repeated: "vandal rs/0001 1 17" gives first 17 and end 18, so
// just round 17 is played.
int Main(std::span<char*> arguments) {
    if (arguments.size() < 2 || arguments.size() > 3) throw std::invalid_argument(kUsage);
    return Run(arguments[0], ToNumber(arguments[1]), arguments.size() > 2 ? ToNumber(arguments[2]) : 0);
}

}  // namespace
}  // namespace tarnwick::vandal

int main(int count, char** arguments) {
    try {
        return tarnwick::vandal::Main({arguments + 1, static_cast<size_t>(count - 1)});
    } catch (const std::invalid_argument& error) {
        // 2 stands for wrong use; 1 is shared by failed rounds and errors in the parent, as a
        // child's exceptions are caught in Run.
        std::fputs(error.what(), stderr);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
