#pragma once

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <stop_token>
#include <thread>
#include <vector>

#include "host/sound/Voice.h"

namespace tarnwick::host {

// Makes voices heard through the machine's audio device. It decodes ahead on a thread of its own, so the game
// never waits for it and a busy game never lets it run dry. Without a device nothing is heard.
class Speaker {
public:
    static Speaker& Main();

    Speaker();
    void Play(std::shared_ptr<Voice> voice);
    void Wake();  // a voice was changed
    void SetHeard(bool heard);

private:
    void Run(const std::stop_token& stop);
    std::vector<std::shared_ptr<Voice>> WaitForWork(const std::stop_token& stop, bool playing);

    std::mutex mutex_;
    std::condition_variable_any wake_;
    std::vector<std::shared_ptr<Voice>> started_;
    bool woken_ = false;
    std::atomic<bool> heard_ = true;
    std::jthread thread_;  // last: it uses all others until it has ended
};

}  // namespace tarnwick::host
