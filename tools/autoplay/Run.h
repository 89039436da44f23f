// One run of a player: it starts the game, watches every frame, prints a line for each game day, and ends on
// its last day or with the first error.
#pragma once

#include <map>
#include <optional>

#include "base/teskel/util/diagnostics/Blemishes.h"
#include "game/trial/Inspector.h"
#include "tools/autoplay/Endings.h"

namespace tarnwick::autoplay {

class Run {
public:
    Run(const Options& options, Player& player) : options_(options), player_(player), endings_(options) {}

    bool Play();  // whether nothing went wrong

private:
    void Start();
    void PlayToTheEnd();
    bool IsOver() const;
    void Reload();

    void Watch();
    void WatchWindow();
    void WatchDay();
    void Photograph(const std::string& name) const;
    int64_t CountStuck() const;
    void Report() const;

    const Options& options_;
    Player& player_;
    Endings endings_;
    velto::teskel::util::Blemishes blemishes_;
    std::optional<Session> game_;
    std::optional<trial::Inspector> inspector_;

    int32_t firstDay_ = 0, day_ = 0;
    std::optional<int32_t> endingDay_;
    int32_t reloadedDay_ = -1, photographedDay_ = -1;
    int64_t time_ = 0;
    int64_t framesAtTime_ = 0;
    std::map<int32_t, int32_t> windows_;   // the types seen, and how old each was in its picture
    int32_t window_ = -1, windowAge_ = 0;  // the one on top
    uint32_t sum_ = 0;
};

}  // namespace tarnwick::autoplay
