// Measures named sections of the program, frame by frame, and sums them up once a second for the overlay that
// developers put over the screen. While it is off, every call returns at once, so the calls stay in the
// program.
//
//     const Profiler::Controller sample(Profiler::BeginSample(u"Routes"));     until the end of the block
//
// UI thread only.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::util {

class Profiler {
public:
    enum class Modes {
        Normal,  // a section's time includes what runs inside it
        Unit,    // a section's clock stands while another runs inside it
        Flat     // the same, and one list of all sections, wherever they run
    };

    // Ends a sample with its block, when there was one.
    class Controller {
    public:
        explicit Controller(bool enabled) : enabled_(enabled) {}
        ~Controller() {
            if (enabled_) EndSample();
        }
        Controller(const Controller&) = delete;
        Controller& operator=(const Controller&) = delete;

    private:
        const bool enabled_;
    };

    // A caller that has to build the name first says so, and the time for it is not counted.
    static void ReadySample();
    static bool BeginSample(const String& name);  // false while the profiler is off
    static void EndSample();

    static void FrameUpdate();   // once a frame
    static void SecondUpdate();  // once a second

    // ---- The result of the last second: one line for each section that took a noticeable time
    struct Line {
        int32_t Rank;  // how deep it lies in others
        String Name;
        double Time;    // milliseconds a frame
        int32_t Count;  // times a frame
    };
    static const std::vector<Line>& Logs() { return logs_; }
    static double GetSampleTime(const String& name);  // in all lines together

    static bool Enabled() { return enabled_; }
    static void SetEnabled(bool enabled);
    static bool Visible() { return visible_; }
    static void SetVisible(bool visible);
    static Modes Mode() { return mode_; }
    static void SetMode(Modes mode);
    static void Reset();
    // The developer's one button: each mode running, then stopped, then the next, and at last hidden.
    static void ChangePattern();
    static void Draw(ui::Graphics& g, float x, float y, float width, float height);  // the overlay

private:
    static inline std::vector<Line> logs_;
    static inline bool enabled_ = false;
    static inline bool visible_ = false;
    static inline Modes mode_ = Modes::Normal;
};

}  // namespace tarnwick::velto::teskel::util
