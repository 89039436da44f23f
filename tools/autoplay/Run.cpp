/*
 * Runs one whole game with a player and judges it. Play starts the game, then PlayToTheEnd lets
 * the player move until the last day is over, while Watch is called after each frame, also in the
 * middle of a move. Watch keeps the day, the ending and the windows that were met, and the loop
 * between the moves reads them to decide whether to reload or stop. At the end Report prints what
 * was found, and Play returns whether there was neither an error nor anything stuck.
 */
#include "tools/autoplay/Run.h"

#include <unistd.h>

#include <cinttypes>
#include <cstdio>
#include <fstream>

#include "base/teskel/util/codec/CRC64.h"
#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "game/S.h"
#include "game/form/SubForm.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/HotelTime.h"
#include "host/Errors.h"
#include "tools/autoplay/Unmet.h"

namespace tarnwick::autoplay {

using form::SubForm;
using ui::AppData;
using ui::HotelTime;
using velto::framework::form::FormManager;

namespace {

// Half an hour in frames. No player needs longer until the clock runs again.
constexpr int64_t kLongestPause = 36'000;

int32_t Today() {
    return HotelTime::Calender().DayNumber();
}

// A sum over the clock, the money, and where everybody is. A saved record can't be compared, because it also
// has the real time.
uint32_t Checksum() {
    // Positions are cut to whole numbers before they go into the text.
    String state =
        String::Of(HotelTime::Time()) + u" " + String::Of(S::Money()) + u" " + String::Of(S::Point());
    AppData& app = AppData::GetInstance();
    for (const Ref<game::Human>& agent : app.world_->GetObjects<game::Human>())
        state =
            state + u" " + String::Of(ToInt(agent->Position.X)) + u"," + String::Of(ToInt(agent->Position.Y));
    for (const Ref<map::Building>& facility : app.map_().GetBuildings())
        state = state + u" " + String::Of(facility->ModelId()) + u"@" + String::Of(facility->GetCenter().X);
    const std::string text = state.ToUtf8();
    // Keeps only the lower 32 bits of the CRC.
    return static_cast<uint32_t>(
        velto::teskel::util::CRC64::GetValue(std::vector<uint8_t>(text.begin(), text.end())));
}

// Memory may grow with the airport, but must stop growing when the airport does.
void PrintMemory() {
    int64_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    // The product is in bytes, and the shift by 20 makes MiB of it: 51200 pages of 4096 bytes are
    // 200 MiB.
    std::printf("memory: %" PRId64 " MiB, %" PRId64 " objects\n", resident * sysconf(_SC_PAGESIZE) >> 20,
                Object::Living());
}

void Tell(const char* kind, const std::string& what) {
    std::fprintf(stderr, "%s: %s\n", kind, what.c_str());
}

}  // namespace

bool Run::Play() {
    Start();
    // Read only after Start, because a saved airport brings its own date.
    firstDay_ = day_ = Today();
    inspector_.emplace();
    try {
        PlayToTheEnd();
    } catch (const std::runtime_error& error) {
        // A game that doesn't begin again after a reload, for example, ends the run as an error,
        // but the report is still printed.
        host::Errors::Note("the run", error.what());
    }
    Report();
    return host::Errors::Count() == 0 && CountStuck() == 0;
}

// Another seed on each day, or every day after a reload would have the same luck.
void Run::Start() {
    // The day goes into the upper 32 bits and the option, which is never negative, into the lower
    // ones, so they don't mix: seed 1 on day 3 gives 12884901889.
    game_.emplace(options_.width, options_.height, options_.seed + (int64_t{day_} << 32));
    Enter(*game_);
    if (options_.shots.empty()) game_->SparePaints();
    // Set last, so that the frames of Enter aren't watched. At the first start the inspector
    // doesn't exist yet, and Watch would use it.
    game_->afterFrame = [this] { Watch(); };
}

void Run::PlayToTheEnd() {
    // Each day's reload comes this much later than the last, so that every hour is tested.
    constexpr int32_t kHoursApart = 5;
    while (!IsOver()) {
        // A failed run stops at once, with neither a checksum nor a save.
        if (host::Errors::Count() > 0 || CountStuck() > 0) {
            Photograph("failure");
            return game_->Frames();
        }
        // On day 7 the reload is due from 35 % 24 = 11 o'clock. As 5 and 24 have no common
        // divisor, 24 days in a row go through all the hours. The hour is a lower bound, so a
        // reload that a window holds up is made later that day.
        const bool isDue = reloadedDay_ != day_ && HotelTime::Calender().Hour() >= day_ * kHoursApart % 24;
        options_.reload&& isDue&& IsPlaying() ? Reload() : player_.Move(*game_);
    }
    sum_ = Checksum();
    AppData::SaveGame();
}

// Without a number of days, the day after the ending is played in full: if it comes on day 10, the
// run is over from day 12. In either case an open window must be closed first.
bool Run::IsOver() const {
    const bool isLastDayOver =
        options_.days ? day_ >= firstDay_ + *options_.days : endingDay_ && day_ > *endingDay_ + 1;
    return isLastDayOver && IsPlaying();
}

// Saving comes first, because Enter goes on with the latest saved airport. This one is then the
// latest.
void Run::Reload() {
    reloadedDay_ = day_;
    AppData::SaveGame();
    Start();
}

// ---- After each frame

void Run::Watch() {
    framesAtTime_ = std::exchange(time_, HotelTime::Time()) == time_ ? framesAtTime_ + 1 : 0;
    if (IsPlaying()) inspector_->Watch();
    // Only the first day counts, since the ending stays set. It asks the clock, because day_ is
    // brought up to date only further down, in WatchDay.
    if (S::Ending() != 0 && !endingDay_) endingDay_ = Today();
    WatchWindow();
    WatchDay();
    endings_.Watch(*game_);
}

// Windows unfold, and players are quick to close them: a later picture replaces an earlier one.
void Run::WatchWindow() {
    constexpr int32_t kFirstAge = 3, kBetterAge = 20;  // in frames
    const auto window = As<SubForm>(FormManager::Top());
    const int32_t type = window ? window->type_.Value : -1;
    // The age belongs to the type, so a window that directly follows another of its type goes on
    // with its count. No window counts as type -1.
    windowAge_ = std::exchange(window_, type) == type ? windowAge_ + 1 : 0;
    if (!window) return;
    // Entered in its first frame, so a window counts as met even if it closes before a picture is
    // taken.
    const auto seen = windows_.try_emplace(type, 0).first;
    // The map holds the age of the best picture so far. After one at 3 frames only one at 20
    // replaces it, and after that the type isn't photographed again.
    if ((windowAge_ != kFirstAge && windowAge_ != kBetterAge) || windowAge_ <= seen->second) return;
    seen->second = windowAge_;
    Photograph(window->type_.Name().ToUtf8());
}

void Run::WatchDay() {
    constexpr int32_t kNoon = 12;
    const auto now = HotelTime::Calender();
    // The exchange stands last, so the day is marked as photographed only when the picture is
    // really due.
    if (now.Hour() == kNoon && IsPlaying() && std::exchange(photographedDay_, Today()) != Today())
        Photograph("year-" + std::to_string(now.Year()) + "-month-" + std::to_string(now.Month()));
    if (std::exchange(day_, Today()) == day_) return;
    std::printf("%2d/%-2d rank %2d  money %9" PRId64 "  points %6" PRId64 "  popularity %5d  windows %2zu\n",
                now.Year(), now.Month(), S::Rank(), S::Money(), S::Point(), S::Popularity(), windows_.size());
    constexpr int32_t kDaysBetween = 10;
    if ((day_ - firstDay_) % kDaysBetween == 0) PrintMemory();
    // When stdout goes to a file or a pipe it is buffered, and the progress would show up much
    // later.
    std::fflush(stdout);
}

void Run::Photograph(const std::string& name) const {
    if (!options_.shots.empty()) host::FrameLoop::SaveShot(options_.shots + "/" + name + ".png");
}

// ---- The result

int64_t Run::CountStuck() const {
    // A clock that stands adds one to the complaints. PlayToTheEnd stops as soon as this is above
    // 0.
    return std::ssize(inspector_->Complaints()) + (framesAtTime_ > kLongestPause);
}

void Run::Report() const {
    for (const String& complaint : inspector_->Complaints())
        Tell("complaint", complaint.ToUtf8());
    if (framesAtTime_ > kLongestPause)
        Tell("the clock stands, with this window on top", std::to_string(window_));
    // Missing translations and pictures are listed, but don't make the run fail.
    for (const std::string& text : blemishes_.untranslated)
        Tell("untranslated", text);
    for (const std::string& picture : blemishes_.missing)
        Tell("missing", picture);
    // A run of a set number of days may end early, so what it hasn't met says little.
    if (!options_.days) PrintUnmet(windows_);
    if (options_.endings > 0) std::printf("endings: %d\n", endings_.Count());
    std::printf("days=%d ending=%d rank=%d money=%" PRId64 " popularity=%d errors=%" PRId64 " stuck=%" PRId64
                " windows=%zu untranslated=%zu missing=%zu sum=%08X\n",
                day_ - firstDay_, S::Ending(), S::Rank(), S::Money(), S::Popularity(), host::Errors::Count(),
                CountStuck(), windows_.size(), blemishes_.untranslated.size(), blemishes_.missing.size(),
                sum_);
}

}  // namespace tarnwick::autoplay
