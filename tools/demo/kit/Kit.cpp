// The parts that screens are made of, a sheet for each. The game boots as always, and then shows their index
// in place of its title. What is chosen on a sheet is printed.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "framework/component/ScrollComponent.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"
#include "game/data/people/Character.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/InGame.h"
#include "tools/demo/kit/Sheet.h"

namespace tarnwick::demo {
namespace kit {

using velto::framework::component::ScrollComponent;
using velto::framework::ui::VfSoftLabel;
using velto::framework::ui::Window;
using velto::framework::ui::WindowInfo;
using velto::teskel::ui::Canvas;
using View = velto::framework::surface::VfGameView;

namespace {

// A row of the index. Both titles are kept and Say picks one at each paint; open makes a new form
// each time the row is chosen.
struct Entry {
    String japanese, english;
    Ref<Form> (*open)();
};

const Entry kSheets[] = {
    {u"ウィンドウ", u"Window", OpenWindow},
    {u"メニュー", u"Menus", OpenMenus},
    {u"質問", u"Question", OpenQuestion},
    {u"長いメッセージ", u"Long message", OpenLongMessage},
    {u"ニュース", u"News", OpenNews},
    {u"イベント", u"Events", OpenEvents},
    {u"会話", u"Talk", OpenTalk},
    {u"贈り物", u"Gift", OpenGift},
    {u"メインメニュー", u"Main menu", OpenMainMenu},
    {u"遊び方", u"Manual", OpenManual},
    {u"名前の入力", u"Name entry", OpenNameEntry},
    {u"ポップアップ", u"Popups and toasts", OpenPopups},
    {u"ボタン", u"Buttons and strips", OpenButtons},
    {u"吹き出しとゲージ", u"Balloons, gauges, icons", OpenDrawings},
};
constexpr int32_t kCount = std::size(kSheets);

class Index : public Sheet {
    static constexpr int32_t kRows = 8, kRowHeight = 19;

    // Leaves the labels as they are, so the index does not get the back key that Sheet would set.
    void OnUpdateSoftLabel(int32_t&, int32_t&) override {}
    void SetTouchValue(int32_t type, int32_t value) override {
        // The value is the row that Paint joined to VALUE_SELECT for that box.
        if (type == View::VALUE_SELECT) row_ = value;
    }

    void Step() override {
        const int32_t step =
            canvas_().CheckKeyRepeat(Canvas::KEY_DOWN) - canvas_().CheckKeyRepeat(Canvas::KEY_UP);
        row_ = (row_ + kCount + step) % kCount;
        // Scrolls just far enough to keep the chosen row among the eight shown. From the top, row
        // 8 gives clamp(0, 1, 8) = 1, and going up from row 0 to 13 gives 6. Without the test of
        // step, the bar would be pulled back whenever it is dragged away from the chosen row. bar_
        // is null until the first Paint.
        if (bar_ && step != 0) bar_->SetValue(std::clamp(bar_->Value(), row_ - kRows + 1, row_));
        if (!Pressed(Canvas::KEY_SELECT)) return;
        Tell(kSheets[row_].english);
        Push(kSheets[row_].open());
    }

    void Paint(Graphics& g) override {
        // A sheet that does not fill the screen would otherwise have the index window behind it.
        if (!IsTop()) return;
        const WindowInfo w = Window::Draw2(&g, Say(u"部品", u"Kit"), {.header = -1, .footer = -1});
        // The bar's value is the first row to show, so it is needed before the loop. The loop does
        // not check for the end of the table, which must therefore have at least kRows entries.
        bar_ = w.DrawScrollBar(0, kCount, kRows);
        for (int32_t line = 0; line < kRows; line++) {
            const int32_t row = bar_->Value() + line;
            w.SetTextColor(row == row_);
            w.DrawSelectBox(Say(kSheets[row].japanese, kSheets[row].english), w.Area.X + 10,
                            w.Area.Y + line * kRowHeight, w.Area.Width - 20, row == row_, true,
                            View::VALUE_SELECT | row);
        }
    }

    int32_t row_ = 0;
    Ref<ScrollComponent> bar_;
};

}  // namespace

String Say(const String& japanese, const String& english) {
    return velto::teskel::util::Language::Japanese() ? japanese : english;
}

// Counts down through the table, so place 2 is the third person, whatever the id. A place past the
// end, or a negative one, falls back to id 0.
data::Character& Somebody(int32_t place) {
    for (data::Character& person : data::Character::data())
        if (place-- == 0) return person;
    return data::Character::Get(0);
}

bool Sheet::Pressed(int32_t key) {
    return canvas_().CheckKeyPulse(key);
}

void Sheet::OnUpdateSoftLabel(int32_t&, int32_t& right) {
    right = VfSoftLabel::MODORU.Id;
}

// Components go first, so that Step finds what was decided in them during this update. The back
// key is taken by the top form alone; otherwise a sheet lying under another would close with it.
bool Sheet::Update() {
    UpdateComponents();
    Step();
    if (IsTop() && VfSoftLabel::MODORU) Pop();
    return true;
}

void Sheet::Draw(Graphics& g) {
    constexpr int32_t kSky = velto::teskel::ui::OpaqueColor(0x8CC6E8);
    const View& view = View::Instance();
    if (IsFilledScreen()) g.FillRect(0, 0, view.GetGameWidth(), view.GetGameHeight(), kSky);
    Paint(g);
    DrawComponents(g);
}

}  // namespace kit

std::shared_ptr<host::Application> MakeKitDemo() {
    return InPlaceOfTitle<kit::Index>();
}

}  // namespace tarnwick::demo
