/*
 * Offers a menu that tries out leaderboards and achievements. state_ decides what Update and Draw
 * do: in the main state keys move through the entries and select runs one, while in the others
 * back returns to the menu. Loading scores is the one entry that takes several frames; it switches
 * to STATE_LEADERBOARD_RECV, where Update asks for the result until there is one and then shows it
 * in a dialog. Up and down choose the entry, left and right the leaderboard or achievement it
 * works on.
 */
#include "base/teskel/form/optional/SocialForm.h"

#include <bit>

#include "base/R/Library/Veltolib.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/system/social/Achievement.h"
#include "base/teskel/system/social/Leaderboard.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "host/Seed.h"

namespace tarnwick::velto::teskel::form {
namespace {

using system::social::Achievement;
using system::social::Leaderboard;
using ui::Canvas;

// Indexed by Menu, so the order must be the same as in that enum.
constexpr std::u16string_view kMenus[] = {u"Show Scores",       u"Load Scores",      u"Send Score",
                                          u"Show Achievements", u"Log Achievements", u"Unlock Achievement",
                                          u"Reset Achievement"};
constexpr char16_t kCancel[] = u"ｷｬﾝｾﾙ";
constexpr int32_t kRowWidth = 150, kRowHeight = 28;
constexpr float kFrames = 16;  // of a window, on both sides

bool IsOfScores(int32_t menu) {
    // Relies on the score entries standing first in Menu.
    return menu <= SocialForm::MENU_SEND_SCORE;
}

// How many leaderboards or achievements the entry has to choose from.
int32_t CountFor(int32_t menu) {
    return static_cast<int32_t>(IsOfScores(menu) ? Leaderboard::GetData().size()
                                                 : Achievement::GetData().size());
}

bool IsEnabled(int32_t menu) {
    // The score entries need a leaderboard, and unlocking needs an achievement. Showing, logging
    // and resetting achievements work without a list, so with both lists empty just those three
    // stay enabled.
    return CountFor(menu) > 0 || (!IsOfScores(menu) && menu != SocialForm::MENU_UNLOCK_ACHIEVEMENT);
}

}  // namespace

const TypeInfo& SocialForm::Type() {
    static const TypeInfo type = TypeInfo::Class<SocialForm>(u"velto.teskel.form.SocialForm");
    return type;
}

bool SocialForm::Init() {
    OverlayForm::Init();
    const auto& achievements = Achievement::GetData();
    // Passes over a first achievement whose key is the text "(null)", provided there is a second
    // one to start from.
    selectACV_ = achievements.size() > 1 && achievements.front().key_ == u"(null)" ? 1 : 0;
    SetState(STATE_MAINSELECT);
    return true;
}

void SocialForm::SetState(int32_t state) {
    state_ = state;
    // While a ranking is awaited, the key is labelled as cancelling; otherwise it goes back.
    SetSoftLabel(u"", state == STATE_LEADERBOARD_RECV ? String(kCancel) : String(kBack));
}

bool SocialForm::Update() {
    OverlayForm::Update();
    if (state_ == STATE_MAINSELECT) {
        UpdateMenu();
    } else if (GoesBack() || IsPushSoftLabel(kCancel, Canvas::KEY_BACK)) {
        // Both labels are tried, since the state decides which one is up. Leaving the waiting
        // state also ends the polling, so a ranking that arrives later brings no dialog.
        SetState(STATE_MAINSELECT);
    } else if (state_ == STATE_LEADERBOARD_RECV) {
        AwaitRanking();
    }
    return true;
}

void SocialForm::UpdateMenu() {
    select_ = Stepped(select_, MENU_MAX, Canvas::KEY_UP, Canvas::KEY_DOWN);
    // Taken after select_ has moved, so left and right act on the newly selected entry. The three
    // score entries share one choice, the achievement entries the other.
    int32_t& chosen = IsOfScores(select_) ? selectLDB_ : selectACV_;
    // With an empty list Stepped leaves the index as it is.
    chosen = Stepped(chosen, CountFor(select_), Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    if (GoesBack()) Pop();
    if (!Selects()) return;
    // Comes before the test for enabled entries, so without a login even a grey entry answers with
    // this message.
    if (!Leaderboard::IsLogin())
        return Tell(
            LT(u"この機能を利用するにはGame Centerへのログインが必要です。<br><br>設定アプリ > Game Center"),
            true);
    if (IsEnabled(select_)) Run(select_);
}

void SocialForm::Run(int32_t menu) {
    switch (menu) {
        case MENU_SHOW_SCORES:
            return Leaderboard::Show();
        case MENU_LOAD_SCORES:
            // Just starts the loading; AwaitRanking collects the result in later frames.
            Leaderboard::StartRankingLoad();
            return SetState(STATE_LEADERBOARD_RECV);
        case MENU_SEND_SCORE:
            return SendSomeScore();
        case MENU_SHOW_ACHIEVEMENT:
            return Achievement::Show();
        case MENU_LOG_ACHIEVEMENT:
            return Achievement::LoadAll();
        case MENU_UNLOCK_ACHIEVEMENT:
            return Achievement::Unlock(selectACV_, 100, true);
        // Whatever has no case above ends here and resets the achievements, so a new Menu entry
        // needs its own case.
        default:
            return Achievement::ResetAll();
    }
}

void SocialForm::SendSomeScore() const {
    // A made-up score from 0 to 99.
    const int32_t score = java::util::JRandom(host::Seed::NextForShow()).NextInt(100);
    Leaderboard::Send(selectLDB_, score);
    util::Log::Info(Leaderboard::GetKey(selectLDB_) + u"へ\n" + String::Of(score) + u"点 を送信しました。");
}

void SocialForm::AwaitRanking() {
    const int32_t result = Leaderboard::IsEndRankingLoad();
    if (result == Leaderboard::RESULT_CONNECTING) return;
    // Back to the menu first, so that it is what runs again when the dialog closes.
    SetState(STATE_MAINSELECT);
    Tell(DescribeRanking(result), false);
}

String SocialForm::DescribeRanking(int32_t result) {
    // A positive result means success, and Leaderboard has the text ready. The codes without a
    // message of their own fall through to the last line, which shows the number.
    if (result > 0) return Leaderboard::GetResultRankingLoad();
    if (result == Leaderboard::RESULT_ERROR_CLOSE) return LT(u"このランキングは現在開催していません。");
    if (result == Leaderboard::RESULT_ERROR_NODATA) return LT(u"このランキングにはまだ登録していません。");
    if (result == Leaderboard::RESULT_ERROR_OS)
        return LT(u"この機能をご利用になるには[iOS 14～]が必要です。");
    return LT(u"順位を取得できませんでした。") + u"\n\n(" + String::Of(result) + u")";
}

void SocialForm::Tell(const String& message, bool darken) {
    const auto dialog = New<DialogForm>(ui::Dialog::DIALOG_INFO, LT(u"メッセージ"), message, nullptr);
    dialog->SetDrawBG(darken);
    Push(dialog);
}

// ---- Drawing

void SocialForm::Draw(Graphics& g) {
    constexpr float kListWidth = 240, kListHeight = 320;
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    const type::SizeF view = ViewSize(g);
    if (state_ == STATE_MAINSELECT) return DrawMenu(g);
    if (state_ == STATE_LEADERBOARD_RECV) {
        Darken(g, 64);
        return R::Library::Veltolib::DrawConnectingAnim(g, view.Width / 2, view.Height / 2 + kRowHeight,
                                                        true);
    }
    const int32_t menu = state_ == STATE_LEADERBOARD ? MENU_SHOW_SCORES : MENU_SHOW_ACHIEVEMENT;
    // In a view of 240 by 320 the window becomes 224 by 304.
    DrawWindow(g, String(kMenus[menu]), ToInt(std::min(kListWidth, view.Width - kFrames)),
               ToInt(std::min(kListHeight, view.Height - kFrames)), false);
}

void SocialForm::DrawMenu(Graphics& g) const {
    constexpr int32_t kWidth = 168, kAroundRows = 40;
    // Seven rows of 28 and 40 around them make 236, less when the view is lower than 252.
    const int32_t height = std::min(kRowHeight * MENU_MAX + kAroundRows, ToInt(ViewSize(g).Height - kFrames));
    const String who = Leaderboard::IsLogin() ? LT(u"ログイン済み") : LT(u"未ログイン");
    const type::PointF corner = DrawWindow(g, LT(u"Game Center") + u"(" + who + u")", kWidth, height, false);
    // The first row starts 28 below the window's top, which leaves a row's height for the title.
    // The last one ends at 224.
    for (int32_t menu = 0; menu < MENU_MAX; menu++)
        DrawEntry(g, menu, corner.X + kWidth / 2, corner.Y + kRowHeight * (menu + 1));
}

// Null where the entry has none.
String SocialForm::ChoiceOf(int32_t menu) const {
    // DrawEntry takes null to mean neither a name nor arrows.
    if (!IsEnabled(menu)) return nullptr;
    if (menu == MENU_LOAD_SCORES || menu == MENU_SEND_SCORE) return Leaderboard::GetKey(selectLDB_);
    return menu == MENU_UNLOCK_ACHIEVEMENT ? Achievement::GetKey(selectACV_) : nullptr;
}

void SocialForm::DrawEntry(Graphics& g, int32_t menu, float middle, float top) const {
    // The arrows share what the button leaves of the row: (150 - 118) / 2 = 16 on each side.
    constexpr int32_t kButtonWidth = 118, kArrowWidth = (kRowWidth - kButtonWidth) / 2;
    {
        // The braces end the greying before the name and the arrows are drawn.
        const auto grey =
            ui::pushed::BlendMode(g, Graphics::BLEND_GRAYSCALE, Graphics::WHITE, !IsEnabled(menu));
        DrawButton(g, String(kMenus[menu]), middle - kButtonWidth / 2, top, kButtonWidth, menu == select_);
    }
    // The value carries the entry's index, so a touch tells which row was meant.
    AddTouch(ID_DLGCMD, middle - kRowWidth / 2, top, kRowWidth, kRowHeight, Tv(VALUE_SELECT, menu), nullptr);
    const String choice = ChoiceOf(menu);
    if (choice.IsNull()) return;

    const auto font = ui::pushed::FontSize(g, 8);
    g.DrawString(choice, middle, top + 18, Graphics::ANCHOR_CENTER, kInk);
    if (menu != select_) return;  // the keys change only what is selected
    for (const float side : {-1.0f, 1.0f}) {
        // The arrows' middles lie 67 units to the left and right, so their areas reach from the
        // row's edge to the button's.
        const float x = middle + side * (kRowWidth - kArrowWidth) / 2, y = top + 9;
        // side turns the triangle round: its tip points away from the button.
        g.FillTriangle(x + 3 * side, y, x - 3 * side, y - 4, x - 3 * side, y + 4, kInk);
        const auto key = static_cast<uint32_t>(side < 0 ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT);
        // The touch value holds the number of the key's bit, not the mask: a mask of 16 would give
        // 4.
        AddTouch(ID_ARROW, x - kArrowWidth / 2, top, kArrowWidth, kRowHeight,
                 Tv(VALUE_KEY, std::countr_zero(key)), nullptr);
    }
}

void SocialForm::DrawButtonImage(Graphics& g, const Ref<ui::Image>& img, float x, float y, float w, float h,
                                 bool focus) {
    // A picture 100 wide becomes 110 and starts 55 left of x, so it grows evenly around its
    // middle.
    const float scale = focus ? 1.1f : 1;
    const auto light =
        ui::pushed::BlendMode(g, Graphics::BLEND_COLOR, Graphics::GetColorOfRGB(255, 255, 255, 128), focus);
    g.DrawScaledImage(img, x - w * scale / 2, y - h * scale / 2, w * scale, h * scale, 0, 0, img->GetWidth(),
                      img->GetHeight());
}

}  // namespace tarnwick::velto::teskel::form
