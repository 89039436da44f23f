#include "base/teskel/util/diagnostics/Profiler.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/java/lang/JRuntime.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/text/Extensions.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::util {

namespace {

class Stopwatch {
public:
    void Start() {
        if (started_ < 0) started_ = host::Clock::Ticks();
    }
    void Stop() {
        ticks_ = Ticks();
        started_ = -1;
    }
    void Reset() { *this = Stopwatch(); }
    bool IsRunning() const { return started_ >= 0; }
    int64_t Ticks() const { return ticks_ + (started_ < 0 ? 0 : host::Clock::Ticks() - started_); }

private:
    int64_t ticks_ = 0;
    int64_t started_ = -1;
};

struct Record;
using Records = std::vector<std::unique_ptr<Record>>;  // in the order of their first samples

struct Record {
    String name;
    int32_t rank;
    Stopwatch timer;       // of this frame
    int64_t subTicks = 0;  // the profiler's own share of it
    int64_t secondTicks = 0;
    int32_t secondCount = 0;  // frames of this second
    int32_t call = 0;         // samples of this second
    Records childs;
};

Records records;
std::vector<Record*> stacks;  // the open samples, innermost last
Stopwatch overhead;           // the profiler's own time, in Normal mode

Record& Find(Records& among, const String& name, int32_t rank) {
    for (const auto& record : among)
        if (record->name == name) return *record;
    return *among.emplace_back(std::make_unique<Record>(Record{name, rank}));
}

void EndFrame(const Records& of) {
    for (const auto& record : of) {
        record->secondTicks += record->timer.Ticks() - record->subTicks;
        record->subTicks = 0;
        record->secondCount++;
        record->timer.Reset();
        EndFrame(record->childs);
    }
}

// Takes the profiler's own time off all samples in which it was spent.
void ChargeOverhead(Record* closed = nullptr) {
    overhead.Stop();
    for (Record* open : stacks)
        open->subTicks += overhead.Ticks();
    if (closed) closed->subTicks += overhead.Ticks();
    overhead.Reset();
}

Profiler::Line SumUp(Record& record) {
    record.secondTicks += record.timer.Ticks();
    Profiler::Line line{record.rank, record.name, 0, 0};
    if (record.secondCount >= 1) {
        const int64_t ticks = record.secondTicks / record.secondCount;
        line.Time = static_cast<double>(ticks) / static_cast<double>(host::Clock::kTicksPerSecond) * 1000;
        line.Count = record.call / record.secondCount;
    }
    record.secondTicks = 0;
    record.secondCount = 0;
    record.call = 0;
    return line;
}

void SumUp(const Records& of, std::vector<Profiler::Line>& lines) {
    for (const auto& record : of) {
        if (record->call < 1) continue;
        const Profiler::Line line = SumUp(*record);
        const bool rare = line.Count < 1 && line.Time < 1.0;
        if (line.Time >= 0.01 && !rare) lines.push_back(line);
        SumUp(record->childs, lines);
    }
}

bool readySample = false;

}  // namespace

void Profiler::ReadySample() {
    if (!enabled_) return;
    if (mode_ == Modes::Normal) {
        overhead.Start();
    } else if (!stacks.empty()) {
        stacks.back()->timer.Stop();
    }
    readySample = true;
}

bool Profiler::BeginSample(const String& name) {
    if (!enabled_) return false;
    if (!readySample) ReadySample();
    readySample = false;
    const bool top = stacks.empty() || mode_ == Modes::Flat;
    Record& record =
        top ? Find(records, name, 0) : Find(stacks.back()->childs, name, stacks.back()->rank + 1);
    if (mode_ == Modes::Normal) ChargeOverhead();
    record.timer.Start();
    record.call++;
    stacks.push_back(&record);
    return true;
}

void Profiler::EndSample() {
    if (!enabled_ || stacks.empty()) return;
    if (mode_ == Modes::Normal) overhead.Start();
    Record* const closed = stacks.back();
    closed->timer.Stop();
    stacks.pop_back();
    if (mode_ == Modes::Normal) {
        ChargeOverhead(closed);
    } else if (!stacks.empty()) {
        stacks.back()->timer.Start();
    }
}

void Profiler::FrameUpdate() {
    if (!enabled_) return;
    EndFrame(records);
    stacks.clear();
}

void Profiler::SecondUpdate() {
    if (!enabled_) return;
    logs_.clear();
    SumUp(records, logs_);
}

double Profiler::GetSampleTime(const String& name) {
    double time = 0;
    for (const Line& line : logs_)
        if (line.Name == name) time += line.Time;
    return time;
}

void Profiler::SetEnabled(bool enabled) {
    enabled_ = enabled;
    if (enabled) Reset();
}

void Profiler::SetVisible(bool visible) {
    visible_ = visible;
    if (visible) Reset();
}

void Profiler::SetMode(Modes mode) {
    mode_ = mode;
    Reset();
}

void Profiler::Reset() {
    stacks.clear();
    records.clear();
    logs_.clear();
    overhead.Reset();
    readySample = false;
}

void Profiler::ChangePattern() {
    if (!visible_) {
        SetVisible(true);
        SetMode(Modes::Normal);
        SetEnabled(true);
    } else if (enabled_) {
        SetEnabled(false);
    } else if (mode_ == Modes::Flat) {
        SetMode(Modes::Normal);
        SetVisible(false);
    } else {
        SetMode(mode_ == Modes::Normal ? Modes::Unit : Modes::Flat);
        SetEnabled(true);
    }
}

// ---- The overlay

namespace {

using ui::Graphics;

constexpr float kLeft = 10, kGap = 30;  // of the names, and from them to the times

String Caption(const Profiler::Line& line) {
    const String indent(std::u16string(static_cast<size_t>(line.Rank), u'\u3000'));
    return indent + line.Name + u" (" + String::Of(line.Count) + u")";
}

void DrawHeader(Graphics& g, Profiler::Modes mode, bool running, float y, float right) {
    constexpr int32_t kMode = Graphics::GetColorOfRGB(255, 128, 255);
    static const String kNames[] = {u"Normal", u"Unit", u"Flat"};
    const String& name = kNames[static_cast<size_t>(mode)];
    g.DrawString(running ? name : name + u" [stop]", kLeft, y, Graphics::ANCHOR_DEFAULT, kMode);

    using java::lang::JRuntime;
    const String free = String::Of(JRuntime::FreeMemory() / 1024);
    const String total = String::Of(JRuntime::TotalMemory() / 1024);
    g.DrawString(free + u"/" + total + u" kb", right, y, Graphics::ANCHOR_RIGHT, Graphics::WHITE);
}

// Sections that lie in no other stand out, where there is a difference.
int32_t ColorOf(const Profiler::Line& line, Profiler::Modes mode, bool running) {
    if (line.Rank == 0 && mode == Profiler::Modes::Normal) return Graphics::AQUA;
    if (line.Rank == 0 && mode == Profiler::Modes::Unit) return Graphics::YELLOW;
    return running ? Graphics::WHITE : Graphics::GetColorOfRGB(230, 230, 230);
}

}  // namespace

void Profiler::Draw(Graphics& g, float x, float y, float width, float height) {
    // The overlay doesn't measure itself.
    const bool running = std::exchange(enabled_, false);
    Stopwatch* const open =
        !stacks.empty() && stacks.back()->timer.IsRunning() ? &stacks.back()->timer : nullptr;
    if (open) open->Stop();
    const Finally goOn([=] {
        enabled_ = running;
        if (open) open->Start();
    });

    const ui::IApplication* application = ui::IApplication::GetCurrentApp();
    const float largest = application ? application->GetScaleRatio() / 100 : 1;
    const float scale = std::min(height / static_cast<float>(logs_.size() * 10 + 10), largest);
    const int32_t font = ToInt(scale * 9), space = ToInt(scale);
    const auto step = static_cast<float>(space + font);

    g.FillRect(x, y, width, height, Graphics::GetColorOfRGB(0, 0, 0, 128));
    const auto small = ui::pushed::FontSize(g, font);
    DrawHeader(g, mode_, running, y + 1, x + width);
    float names = 0;
    for (const Line& line : logs_)
        names = std::max(names, g.StringWidthF(Caption(line)));
    const float times = std::min(names, width - g.StringWidthF(u"000.00 ms") - kGap) + kGap;
    float top = y + 1;
    for (size_t i = 0; i < logs_.size(); i++) {
        top += step;
        if (i % 2 == 0)
            g.FillRect(x, top - static_cast<float>(space / 2), width, static_cast<float>(font + (space & ~1)),
                       Graphics::GetColorOfRGB(0, 0, 0, 64));
        const int32_t color = ColorOf(logs_[i], mode_, running);
        g.DrawString(Caption(logs_[i]), kLeft, top, Graphics::ANCHOR_DEFAULT, color);
        g.DrawString(Extensions::ToString(logs_[i].Time, 3, 2) + u" ms ", times, top,
                     Graphics::ANCHOR_DEFAULT, color);
    }
}

}  // namespace tarnwick::velto::teskel::util
