/*
 * Gathers the trophy numbers that have an achievement id and shows them as rows, with three
 * command rows behind them. One row number serves the whole form: Update steps through it by key,
 * DrawRow hands it to the touch area as VALUE_SELECT, and a choice below Count() flips a trophy
 * while a higher one runs a command. Whatever is chosen leaves a short message through Log, which
 * Update takes away again and Draw puts at the bottom.
 */
#include "base/teskel/form/optional/TrophyManagementForm.h"

#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/SteamInputManager.h"
#include "base/teskel/util/social/Trophy.h"

namespace tarnwick::velto::teskel::form {
namespace {

using ui::Canvas;
using ui::SteamInputManager;
using util::Trophy;

constexpr int32_t kTrophies = 100, kLogFrames = 20;
constexpr float kLeft = 25, kTop = 10, kMarkAhead = 15;
constexpr int32_t kColumnRows = 14;  // the first has one more
constexpr float kColumnWidth = 150;

}  // namespace

const TypeInfo& TrophyManagementForm::Type() {
    static const TypeInfo type =
        TypeInfo::Class<TrophyManagementForm>(u"velto.teskel.form.TrophyManagementForm");
    return type;
}

bool TrophyManagementForm::Init() {
    trophyList_.clear();
    // A row is a place in this list and not a trophy number, because numbers without an id are
    // left out. Code that has a row must go through trophyList_ to get the trophy.
    for (int32_t trophy = 0; trophy < kTrophies; trophy++)
        if (!Trophy::GetAchievementId(trophy).IsNullOrEmpty()) trophyList_.push_back(trophy);
    return OverlayForm::Init();
}

bool TrophyManagementForm::Update() {
    OverlayForm::Update();
    // Log sets logTime_ to 0, so a message lasts for 20 updates and goes in the 21st.
    if (!log_.IsNull() && ++logTime_ > kLogFrames) log_ = nullptr;
    // The keys leave out the last row, kResetThanks: only a touch chooses it.
    select_ = Stepped(select_, Count() + kResetThanks, Canvas::KEY_UP, Canvas::KEY_DOWN);
    if (Selects()) {
        select_ < Count() ? Flip(trophyList_.at(select_)) : Run(select_ - Count());
    }
    if (GoesBack()) Pop();
    return true;
}

void TrophyManagementForm::Flip(int32_t trophy) {
    const String name = u"[" + Trophy::GetAchievementId(trophy);
    if (Trophy::IsUnlock(trophy)) {
        Trophy::Lock(trophy);
        return Log(name + u"] をリセットしました");
    }
    Trophy::Unlock(trophy, false);
    Log(name + u"] をアンロックしました");
}

void TrophyManagementForm::Run(int32_t command) {
    if (command == kUnlockAll) {
        for (const int32_t trophy : trophyList_)
            Trophy::Unlock(trophy, false);
        Log(u"全ての実績をアンロックしました");
    } else if (command == kResetAll) {
        Trophy::Clear();
        Log(u"全ての実績をリセットしました");
    } else {
        io::PlayerPrefs::DeleteKey(SteamInputManager::PREF_STEAM_REVIEW);
        io::PlayerPrefs::Save();
        // Deleting the key does not touch the variable, so both are reset together.
        SteamInputManager::steamThanksState_ = -1;
        Log(u"フラグをリセットしました");
    }
}

void TrophyManagementForm::Draw(Graphics& g) {
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    const auto font = ui::pushed::FontSize(g, 8);
    Darken(g, 192);
    g.SetColor(Graphics::WHITE);

    float widest = 80;
    for (const int32_t trophy : trophyList_)
        widest = std::max(widest, g.StringWidthF(Trophy::GetAchievementId(trophy)));
    type::PointF at(kLeft, kTop);
    for (int32_t row = 0; const int32_t trophy : trophyList_) {
        // Pads to two characters, so 5 becomes "5 " and 12 stays "12". kTrophies keeps rows below
        // 100, so no digit is cut off.
        const String number = (String::Of(row) + u" ").Substring(0, 2);
        DrawRow(g, row, u"No." + number + u" " + Trophy::GetAchievementId(trophy), at);
        g.DrawString(Trophy::IsUnlock(trophy) ? u"[UNLOCK]" : u"[------]", at.X + widest + 20, at.Y);
        // Row 0 is left out because 0 % 14 is 0 as well. The first column thus holds rows 0 to 14
        // and the second 15 to 28. After the loop, `at` is the free place where the commands go
        // on.
        at = row > 0 && row % kColumnRows == 0 ? type::PointF(at.X + kColumnWidth, kTop)
                                               : type::PointF(at.X, at.Y + STEP);
        row++;
    }

    const String commands[] = {u"All Unlock", u"All Reset", u"Thanks Reset"};
    for (const int32_t command : {kUnlockAll, kResetAll, kResetThanks}) {
        if (command != kResetAll) {
            g.FillRect(at.X, at.Y + 2, kColumnWidth - kLeft, 0.5f);
            at.Y += STEP / 2;
        }
        DrawRow(g, Count() + command, commands[command], at);
        at.Y += STEP;
    }
    const type::SizeF view = ViewSize(g);
    if (log_.IsNull()) return;
    g.DrawString(log_, view.Width / 2, view.Height - 10, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM,
                 Graphics::YELLOW);
}

void TrophyManagementForm::DrawRow(Graphics& g, int32_t row, const String& text, type::PointF at) const {
    if (row == select_) g.DrawString(u"○", at.X - kMarkAhead, at.Y);
    g.DrawString(text, at.X, at.Y);
    // From 15 trophies on there is a second column. Touch areas then end at the column's width, or
    // those of the first column would cover the second.
    const float width = Count() > kColumnRows ? kColumnWidth : ViewSize(g).Width;
    AddTouch(ID_DLGCMD, at.X - kLeft, at.Y, width, STEP, Tv(VALUE_SELECT, row), nullptr);
}

}  // namespace tarnwick::velto::teskel::form
