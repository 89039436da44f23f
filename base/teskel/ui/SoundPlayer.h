// Plays all sounds of the game. Until a real one is installed, a silent one stands in for it. UI thread only.
#pragma once

namespace tarnwick::velto::teskel::ui {

class SoundPlayer {
public:
    static SoundPlayer& GetInstance() {
        static SoundPlayer silent;
        return installed_ ? *installed_ : silent;
    }
    static void Install(SoundPlayer* player) { installed_ = player; }  // null brings the silent one back

    virtual ~SoundPlayer() = default;

    virtual void Suspend() {}
    virtual void Resume() {}
    virtual void UpdateJingle() {}  // once a frame

private:
    static inline SoundPlayer* installed_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::ui
