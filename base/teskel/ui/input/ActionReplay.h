// A tool of the editor build: records the mouse frame by frame, together with the saves, and plays such a
// recording back in place of the player. Three preferences steer it:
//
//     DEVCMD_REPLAY_RECORD = on      records this run into "replay/default.bin" of the data folder
//     DEVCMD_REPLAY_PLAY = NAME      plays "replay/NAME.bin", and ends the program after it
//     DEVCMD_REPLAY_CAPTURE = on     asks for pictures where the recording did
//
// While a replay runs on its own saves, the player's lie in a file beside their folder; they come back at the
// end, or after a crash at the next start. UI thread only.
#pragma once

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "base/Array.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

class ActionReplay {
public:
    enum class Modes : int32_t { None, Record, Play };

    // The mouse in one frame, as the host reports it.
    struct Record {
        std::array<float, 2> scrollDelta_{};
        std::array<float, 3> position_{};
        std::array<bool, 2> button_{}, buttonDown_{}, buttonUp_{};  // left and right
        float wheel_ = 0;
        bool capture_ = false;
    };

    // ---- The application's calls, in this order
    static void Create();  // reads the preferences
    static void Init();
    static void Start(const form::FormBase& form);  // each screen after the start-up one
    // Ends a recording and keeps it. The folder in which it lies; empty when there was none.
    static std::string KeepRecording();
    static void Finish();

    static Modes Mode() { return state_.wanted; }       // of this run
    static Modes ModeInForce() { return state_.mode; }  // from the first Start on
    static bool CheckReplayFile();

    // One frame: records it, and returns what a replay puts in place of the mouse, if one runs. `capture`
    // says whether a picture is due, which the replay may change.
    static std::optional<Record> Step(bool& capture);
    static void Push(bool capture);
    static std::optional<Record> Pop();

    static Bytes Save();
    static void Load(const Bytes& data);  // a damaged one is an error that changes nothing
    static void Restore();                // the player's own saves

private:
    struct State {
        Modes wanted, mode;
        bool captureEnable;
        bool oldVersion;
        std::vector<Record> records;
        std::deque<Record> replay;
        std::optional<std::deque<Record>> oldReplay;  // waits until the title has been left
    };
    static inline State state_{};
};

}  // namespace tarnwick::velto::teskel::ui
