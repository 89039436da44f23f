// Runs the model airport for days on end, without a window and as fast as it goes. It prints a line a day,
// the same for the same seed, and fails as soon as the inspector has a complaint.
#include <cstdio>
#include <stdexcept>

#include "base/Finally.h"
#include "game/S.h"
#include "game/savedata/SaveManager.h"
#include "game/trial/Inspector.h"
#include "game/trial/ModelAirport.h"
#include "game/trial/ScratchData.h"
#include "game/trial/UnattendedForm.h"
#include "host/Errors.h"
#include "host/headless/HeadlessRun.h"
#include "tools/demo/InGame.h"
#include "tools/sim/Diary.h"
#include "tools/sim/Wrecker.h"

namespace tarnwick::sim {
namespace {

using ui::AppData;

constexpr char kUsage[] =
    "Usage: sim [OPTIONS]\n"
    "  --days N    how many (30)\n"
    "  --seed N    of all chance (1)\n"
    "  --crowd N   guests come until so many agents are there\n"
    "  --story     with the scripts of the events; their windows are closed unread\n"
    "  --wreck     facilities, gates, stands and runways are pulled down, moved and turned while in use\n"
    "  --reload    the game is saved and loaded at odd hours\n"
    "  --unseen    nothing is painted, which must change nothing\n"
    "  --trace     tells what each aircraft does";

// The defaults of days and seed are told in kUsage as well, so change them in both places.
struct Options {
    int32_t days = 30, seed = 1, crowd = 0;
    bool story = false, wreck = false, reload = false, unseen = false, trace = false;
} options;

// Carries the verdict from End to Simulate. It stays false if the run stops in another way, so
// that this counts as a failure.
bool hasPassed = false;

// The maps hold pointers into options, so a new option takes a field, an entry here and a line in
// kUsage.
void Read(std::span<char*> arguments) {
    const std::map<std::string_view, int32_t*> numbers{
        {"--days", &options.days}, {"--seed", &options.seed}, {"--crowd", &options.crowd}};
    const std::map<std::string_view, bool*> switches{{"--story", &options.story},
                                                     {"--wreck", &options.wreck},
                                                     {"--reload", &options.reload},
                                                     {"--unseen", &options.unseen},
                                                     {"--trace", &options.trace}};
    for (size_t i = 0; i < arguments.size(); i++) {
        const std::string_view word = arguments[i];
        // For a number, ++i steps on to the value before it is read, and the loop's own i++ then
        // passes it. With "--days 5", i goes from 0 to 1, where the 5 is read, and on to 2. A
        // number option at the very end has no value and is refused.
        if (switches.contains(word)) {
            *switches.at(word) = true;
        } else if (!numbers.contains(word) || ++i == arguments.size() ||
                   std::sscanf(arguments[i], "%d", numbers.at(word)) != 1) {
            throw std::invalid_argument(kUsage);
        }
    }
}

class Run : public trial::UnattendedForm {
public:
    bool Init() override {
        UnattendedForm::Init();
        options.story ? demo::StartGame() : demo::StartQuietGame();
        trial::ModelAirport::Found();
        // The inspector is optional so that it can be made here, after the airport is founded, and
        // not together with the form.
        inspector_.emplace();
        // The day in which the run begins is not counted. If that is day 4 and 30 are asked for,
        // the run ends when S::Days() reaches 35, after the whole of days 5 to 34.
        lastDay_ = S::Days() + 1 + options.days;
        return true;
    }

    bool Update() override {
        // After an error the game's report would wait for a player, and this form would never run again.
        const Finally giveUp([] {
            // This runs on every way out of Update, but quits only if an exception is on its way
            // through.
            if (std::uncaught_exceptions() > 0) host::FrameLoop::Quit();
        });
        if (options.unseen) formMan_->DrawSkip();
        // Looks first and acts later: a complaint ends the run before the crowd, the wrecker or a
        // reload change anything more. What those do is looked at in the next update.
        inspector_->Watch();
        diary_.Note();
        if (options.trace) diary_.TraceAircraft();
        if (S::Days() >= lastDay_ || !inspector_->Complaints().empty() || host::Errors::Count() > 0)
            return End();
        trial::ModelAirport::Crowd(options.crowd);
        if (options.wreck) wrecker_.Step();
        // The countdown only moves with --reload, and Reload sets it anew; otherwise it would run
        // on below 0 and there would be just one load.
        if (options.reload && --untilLoad_ == 0) Reload();
        return UnattendedForm::Update();
    }

private:
    static constexpr int32_t kStepsBetweenLoads = 777;  // doesn't divide a day: each load is at another hour

    void Reload() {
        AppData::SaveGame();
        AppData::LoadGame(savedata::SaveManager::GetInstance().GetSaveSlot(false));
        untilLoad_ = kStepsBetweenLoads;
    }

    // Complaints go to stderr, apart from the diary on stdout. The closing lists are printed only
    // for a run that passed, as one cut short would list much that merely had no time to happen.
    bool End() {
        for (const String& complaint : inspector_->Complaints())
            std::fprintf(stderr, "%s\n", complaint.ToUtf8().c_str());
        hasPassed = inspector_->Complaints().empty() && host::Errors::Count() == 0;
        if (hasPassed) diary_.Close();
        host::FrameLoop::Quit();
        return true;
    }

    std::optional<trial::Inspector> inspector_;
    Diary diary_;
    Wrecker wrecker_;
    int32_t lastDay_ = 0;
    int32_t untilLoad_ = kStepsBetweenLoads;
};

int Simulate() {
    const trial::ScratchData data;
    // So many frames are as good as endless: it is Run that ends the simulation, by its days or by
    // a complaint.
    const host::HeadlessRun run{.frames = INT32_MAX - 1, .seed = options.seed};
    // Both are needed, since a run can end in good order and still have had complaints.
    return run.Run(demo::InPlaceOfTitle<Run>) == 0 && hasPassed ? 0 : 1;
}

}  // namespace
}  // namespace tarnwick::sim

int main(int count, char** arguments) {
    try {
        tarnwick::sim::Read({arguments + 1, static_cast<size_t>(count - 1)});
        return tarnwick::sim::Simulate();
    } catch (const std::exception& error) {
        // For wrong arguments the message is the usage text itself. Any other exception that gets
        // here ends with 2 as well, while 1 stands for a run that didn't pass.
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
