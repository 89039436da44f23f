// The settings, a row for each; select_ is the row. A change holds at once, and closing stores them.
#include "game/S.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/SteamInputManager.h"
#include "base/teskel/util/text/Language.h"
#include "framework/util/VfUtil.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::settings {
namespace {

using velto::common::cfg::Config;
using velto::framework::util::VfUtil;
using velto::teskel::surface::TouchOption;
using Text = std::u16string_view;

// These ids are also the indices into kSettings, so both must keep the same order.
// CONFIG_ORIENTATION has to stay just before CONFIG_DATE, because Rows and SettingOf leave it out
// by position.
enum : int32_t { CONFIG_SPEED, CONFIG_BGM, CONFIG_SE, CONFIG_ORIENTATION, CONFIG_DATE };
// Levels run from 0 to 5.
constexpr int32_t kLevels = 6;
constexpr int32_t kFast = 0, kAutomatic = 0;  // the first choices of speed and orientation
constexpr int32_t kHighlight = Graphics::GetColorOfRGB(159, 189, 255);

// A setting has two numberings: the stored value, which GetTouchValue and SetTouchValue use, and
// the shown one, which is the index of a choice. Shown and Stored convert between them, and for
// levels both are the same.
struct Setting {
    int32_t id, touchValue;
    Text name;
    int32_t japaneseWidth;
    Text choices[2];  // none for a level
    Text help[2];

    // The table marks a level by leaving its choices empty.
    bool IsLevel() const { return choices[0].empty(); }
    int32_t Choices() const { return IsLevel() ? kLevels : 2; }
    // The speed can't be changed while OpenHighspeed is 0.
    bool IsLocked() const { return id == CONFIG_SPEED && S::System::OpenHighspeed() == 0; }

    // For the speed, stored 0 is shown as choice 1 (normal) and stored 1 as choice 0 (fast). For
    // the orientation, -1 means automatic and every other value means fixed.
    int32_t Shown(const SubForm& w) const {
        const int32_t stored = w.GetTouchValue(touchValue);
        if (id == CONFIG_ORIENTATION) return stored == -1 ? kAutomatic : 1;
        return id == CONFIG_SPEED ? (stored + 1) % 2 : stored;
    }
    int32_t Stored(int32_t shown) const {
        // Choosing "fixed" stores the orientation the screen has at this moment, so the picture
        // stays as it is.
        if (id == CONFIG_ORIENTATION) return shown == kAutomatic ? -1 : SubForm::app_().GetOrientation();
        return id == CONFIG_SPEED ? (shown + 1) % 2 : shown;
    }
};

constexpr Setting kSettings[] = {
    {CONFIG_SPEED,
     GameView::VALUE_GAMESPEED,
     u"ｽﾋﾟｰﾄﾞ",
     36,
     {u"高速", u"普通"},
     {u"ゲームの動作速度を変更します", u"ｹﾞｰﾑをｸﾘｱすると変更できます"}},
    {CONFIG_BGM, GameView::VALUE_BGM_VOLUME, u"BGM", 54, {}, {u"ゲーム中のボリュームを", u"設定します"}},
    {CONFIG_SE, GameView::VALUE_SE_VOLUME, u"効果音", 54, {}, {u"ゲーム中のボリュームを", u"設定します"}},
    {CONFIG_ORIENTATION,
     GameView::VALUE_ORIENTATION,
     u"画面回転",
     48,
     {u"自動", u"固定"},
     {u"本体の向きに合わせて", u"画面を回転するか設定します"}},
    {CONFIG_DATE,
     GameView::VALUE_DATE_FORMAT,
     u"時刻",
     36,
     {u"24時間", u"am/pm"},
     {u"画面上部の時刻表記を", u"設定します"}},
};

// Five rows, or four where the screen can't rotate.
int32_t Rows() {
    return Config::SCREEN_ROTATION ? CONFIG_DATE + 1 : CONFIG_DATE;
}

const Setting& SettingOf(int32_t row) {
    // The last row is the date, however many rows there are. With four rows, row 3 gives
    // CONFIG_DATE and skips the orientation. A negative row gives the first setting.
    return kSettings[row >= Rows() - 1 ? CONFIG_DATE : std::max(row, 0)];
}

void Update(SubForm& w) {
    w.ScrollControl(Rows(), Rows());
    const Setting& setting = SettingOf(w.select_);
    const int32_t step = setting.IsLocked() ? 0 : StepOf(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    // Adding the number of choices keeps the sum from going below zero, so the value wraps both
    // ways. For a level, left from 0 gives (0 + 6 - 1) % 6 = 5, and right from 5 gives 0.
    if (step != 0)
        w.SetTouchValue(setting.touchValue,
                        setting.Stored((setting.Shown(w) + setting.Choices() + step) % setting.Choices()));

    if (!Soft::MODORU) return;
    AppData::SaveSystem();
    w.Close();
}

// A row as it is drawn. `choose` is the touch value that selects it.
struct Row {
    const Setting& setting;
    int32_t left, right, y, choose;
};

// The minus and plus buttons send the row and an arrow key together, so the change is made by the
// same code in Update as for a real key, wrapping included.
void DrawLevel(const SubForm& w, Graphics& g, const Row& row) {
    const auto pressing = [](int32_t key) {
        return TouchOption::Create()->ExtendValues(SubForm::Tv(GameView::VALUE_KEY, key));
    };
    g.DrawString(row.setting.Shown(w), row.left + 63, row.y, kFromRight);
    GameView::DrawMinusButton(g, row.left + 79, row.y + 6, row.choose, kCentred,
                              pressing(GameView::KEYID_LEFT));
    GameView::DrawPlusButton(g, row.right - 19, row.y + 6, row.choose, kCentred,
                             pressing(GameView::KEYID_RIGHT));
    // The bar sets the touch value directly, which works because a level is stored as it is shown.
    GameView::DrawTrackBar(g, row.left + 100, row.y + 6, row.right - row.left - 140, row.setting.touchValue,
                           kLevels - 1, Graphics::ANCHOR_MIDDLE,
                           TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)->ExtendValues(row.choose));
}

void DrawChoices(const SubForm& w, Graphics& g, const Row& row) {
    constexpr int32_t kPointsRight = 1, kPointsLeft = 3;
    for (const int32_t choice : {0, 1}) {
        const auto column = VfUtil::GetDivisionArea(row.left + 75, row.right - 15, 0, choice, 2);
        // While the speed is locked, "fast" is drawn in gray and gets no touch area.
        const bool barred = choice == kFast && row.setting.IsLocked();
        if (choice == row.setting.Shown(w)) g.FillRect(column.Center() - 27, row.y - 1, 54, 14, kHighlight);
        g.DrawString(String(row.setting.choices[choice]), column.Center(), row.y, kAround,
                     barred ? Graphics::GRAY : kInk);
        if (barred) continue;
        const int32_t from = choice == 0 ? row.left + 40 : column.Left - 2,
                      width = choice == 0 ? column.Right + 2 - from : 2 * kMiddle;
        // A tap sets the value without passing through Update's conversion, so it must carry the
        // stored value and not the index of the choice.
        GameView::AddTouch(&g, GameView::ID_KEYDOWN, from, row.y - 6, width, 24,
                           w.Tv(row.setting.touchValue, row.setting.Stored(choice)),
                           TouchOption::Create()->ExtendValues(row.choose));
    }
    // The arrows move outward by 0 to 3, a step every five frames, and then jump back: 0 to 4 give
    // 0, 15 to 19 give 3.
    const int32_t outward = w.loopCounter_ % 20 / 5;
    R::Com::Barw()->Draw(g, row.left + 68 - outward, row.y + 4, kPointsLeft, -1);
    R::Com::Barw()->Draw(g, row.right - 15 + outward, row.y + 4, kPointsRight, -1);
}

void DrawHelp(Graphics& g, const Setting& setting, int32_t x, int32_t y) {
    constexpr int32_t kWidth = 180;
    g.SetColor(kInk);
    g.DrawText(String(setting.help[0]), x, y, kWidth, kFromLeft);
    // The second line for the speed tells how to unlock it, so it is left out once that is done.
    // While locked, it is drawn in red.
    if (setting.id == CONFIG_SPEED && !setting.IsLocked()) return;
    if (setting.id == CONFIG_DATE && velto::teskel::util::Language::GetLanguageCode() == u"zh-CN") return;
    if (setting.IsLocked()) g.SetColor(200, 0, 0);
    g.DrawText(String(setting.help[1]), x, y + 18, kWidth, kFromLeft);
}

void Draw(const SubForm& w, Graphics& g) {
    constexpr int32_t kPitch = 24;
    // The height follows the rows: 24 * 5 + 58 = 178, or 154 with four rows.
    const WindowInfo window =
        Window::Draw(&g, 210, kPitch * Rows() + 58, u"設定", {.side = 4, .header = 4, .footer = 39});
    for (int32_t i = 0; i < Rows(); i++) {
        const Row row{SettingOf(i), window.Box.Left, window.Box.Right, window.Box.Top + 10 + kPitch * i,
                      w.Tv(GameView::VALUE_SELECT, i)};
        if (i == w.select_)
            g.FillRect(row.left + 9, row.y - 1, w.Jp() ? row.setting.japaneseWidth + 2 : 56, 14, kHighlight);
        // The area reaches from y - 6 to y + 18, where that of the next row begins, so there is no
        // gap between rows.
        GameView::AddTouch(&g, GameView::ID_KEYDOWN, -kMiddle, row.y - 6, row.left + 160, kPitch, row.choose);
        g.SetColor(kInk);
        g.DrawString(String(row.setting.name), row.left + 10, row.y);
        row.setting.IsLevel() ? DrawLevel(w, g, row) : DrawChoices(w, g, row);
    }
    DrawHelp(g, SettingOf(w.select_), window.Box.Left + 15, window.Footer.Y);
    if (Config::Platform() == velto::common::cfg::Platforms::x86 && w.IsTop())
        velto::teskel::ui::SteamInputManager::DrawKeyboardButton(
            g, 21, 54, GameView::ID_DLGCMD,
            [](Graphics& g, auto... area) { GameView::AddTouch(&g, area...); });
    TakeAnyTap();
}

}  // namespace

// No state of its own is needed: the values lie behind the touch values, and the row is select_.
extern constexpr WindowKind kWindow{.update = Update, .draw = Draw};

}  // namespace tarnwick::form::settings
