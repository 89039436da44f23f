// What texts cost the UI thread: a screen of a hundred that were drawn in the frame before, against the same
// letters as plain labels of the device; and laying out a text, which is to grow in line with its length.
#include <benchmark/benchmark.h>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "host/drawing/Drawing.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using util::Language;

constexpr int32_t kTexts = 100;

// English is spoken for as long as it lives.
class English {
public:
    English() {
        IApplication::SetUiThread();
        Language::SetLanguagePack(Language::VELTO_ENGLISH, nullptr, false);
        Language::SetTranslateEnable(true);
        for (int32_t i = 0; i < kTexts; i++)
            rows.push_back(
                {String::Of(i) + u"番搭乗口へお越しください", u"Please go to gate " + String::Of(i)});
        Language::SetTextTable(rows);
    }
    ~English() { Language::SetLanguagePack(Language::VELTO_JAPANESE, nullptr, false); }

    Language::Rows rows;
};

enum class Way { Labels, Strings, Boxes };

void HundredTexts(benchmark::State& state, Way way) {
    const auto display = host::Display::OpenHeadless(480, 854);
    const English english;
    host::Drawing& drawing = host::Drawing::Current();
    Graphics g;
    for (auto _ : state) {
        drawing.BeginFrame();
        g.ResetRender();
        g.Scale(200);
        float y = 0;
        for (const std::vector<String>& row : english.rows) {
            if (way == Way::Labels) drawing.DrawLabel({20, 2 * y, 1, 40}, row[1].View(), {.size = 20});
            if (way == Way::Strings) g.DrawString(row[0], 10, y);
            if (way == Way::Boxes) g.DrawText(row[0], 10, y, 200, Graphics::ANCHOR_CENTER);
            y += 4;
        }
        state.PauseTiming();  // what the driver does with them is the same each way
        Graphics::EndGUIGroup();
        drawing.EndFrame();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(HundredTexts, PlainLabels, Way::Labels)->Unit(benchmark::kMicrosecond)->Iterations(300);
BENCHMARK_CAPTURE(HundredTexts, Translated, Way::Strings)->Unit(benchmark::kMicrosecond)->Iterations(300);
BENCHMARK_CAPTURE(HundredTexts, TranslatedInBoxes, Way::Boxes)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(300);

void LayOutText(benchmark::State& state) {
    const English english;
    std::u16string letters;
    while (std::ssize(letters) < state.range(0))
        letters += u"The <co=D03030>last flight</co> of the day will leave on time. ";
    const String text(letters);
    TextLayout layout(false, true);
    layout.SetSize(200, TextLayout::kUnbounded);
    for (auto _ : state)
        layout.SetText(text);
    state.SetComplexityN(text.Length());
}
BENCHMARK(LayOutText)->RangeMultiplier(8)->Range(64, 32768)->Complexity()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
