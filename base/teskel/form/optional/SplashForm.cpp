/*
 * Steps through the checks before the game starts and then hands over to nextForm_. Update counts
 * frames and lets NextState choose the following state; STATE_READY and STATE_RESUMECHECK are
 * handled apart, as they end the form. A question is pushed as a DialogForm and kept in
 * dialogForm_, and the next Update that finds it there treats it as answered. Draw paints the
 * background, the notice at the lower right and whatever the state adds.
 */
#include "base/teskel/form/optional/SplashForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/social/Trophy.h"

namespace tarnwick::velto::teskel::form {
namespace {

using native::VeltoPlugin;
using R::Library::Veltolib;
using ui::Dialog;

constexpr int32_t kWaitFrames = 60, kNoticeFrames = 120, kBlankFrames = 3;
constexpr float kOutlineWidth = 0.5f;

bool IsYes(const DialogForm& dialog) {
    return dialog.result_ == Dialog::BUTTON_YES;
}

}  // namespace

const TypeInfo& SplashForm::Type() {
    static const TypeInfo type = TypeInfo::Class<SplashForm>(u"velto.teskel.form.SplashForm");
    return type;
}

SplashForm::SplashForm() : OverlayForm(FORMID_SPLASH) {}

SplashForm::~SplashForm() = default;

void SplashForm::SetTrophyData(int32_t trophyMax) {
    // -1 leaves the trophy data alone. In a debug build it also makes StartTrophies do nothing.
    trophySkip_ = trophyMax == -1 && common::cfg::Config::DEBUG;
    if (trophyMax != -1) util::Trophy::SetData(trophyMax);
}

bool SplashForm::Init() {
    OverlayForm::Init();
    SetSoftLabel(u"", u"");
    SetState(STATE_SPLASHWAIT);
    // The setting belongs to Graphics as a whole, so it is remembered here and put back in Finish.
    // A second Init without a Finish between would remember false.
    saveAutoTextLayout_ = Graphics::IsAutoTextLayout();
    Graphics::SetAutoTextLayout(false);
    return true;
}

bool SplashForm::Finish() {
    Graphics::SetAutoTextLayout(saveAutoTextLayout_);
    return OverlayForm::Finish();
}

bool SplashForm::Update() {
    OverlayForm::Update();
    frame_++;
    // Emptying the member makes an answer count once and leaves room for a new question. The local
    // reference keeps the old dialog alive meanwhile.
    const Ref<DialogForm> answered = std::exchange(dialogForm_, nullptr);
    if (state_ == STATE_READY) {
        HandOver();
    } else if (state_ == STATE_RESUMECHECK) {
        // NextState is called once per Update because it also acts: it starts the trophies and
        // pushes dialogs. SetState is left out when the state stays the same.
        CheckCloud(answered.Get());
    } else if (const int32_t next = NextState(answered.Get()); next != state_) {
        SetState(next);
    }
    return true;
}

int32_t SplashForm::NextState(const DialogForm* answered) {
    switch (state_) {
        case STATE_SPLASHWAIT:
            if (frame_ < kWaitFrames) return state_;
            Graphics::SetOutlineWidth(kOutlineWidth);
            return STATE_READY;
        case STATE_FADEIN:
            return frame_ < FADE_MAX ? state_ : STATE_TROPHYINIT;
        case STATE_TROPHYINIT:
            StartTrophies();
            return STATE_CHECKBROKEN;
        case STATE_CHECKBROKEN:
            // Without a dialog there is nothing to decide, and the start goes on.
            return !answered ? STATE_READY : IsYes(*answered) ? STATE_RESTORE : STATE_RESTART;
        case STATE_RESTORE:
            return answered ? STATE_RESTART : STATE_READY;
        case STATE_RESTART:
            // On the first pass there is no answer yet, so the question is put. Yes goes on with
            // the start, no leads to STATE_EXITGAME.
            if (answered) return IsYes(*answered) ? STATE_READY : STATE_EXITGAME;
            return Ask(Dialog::DIALOG_YESNO, u"破損したセーブデータを削除して<br>ゲームを開始しますか？");
        case STATE_EXITGAME:
            // Closing this dialog leads back to the question, so the two states take turns until
            // the player says yes.
            return answered ? STATE_RESTART : Ask(Dialog::DIALOG_INFO, u"ゲームを終了してください。");
        case STATE_AUTOSAVE:
            return frame_ < kNoticeFrames ? state_ : STATE_READY;
        case STATE_ARCADESPLASH:
            // Asked again at each Update until the arcade splash has ended.
            if (!VeltoPlugin::IsEndArcadeSplash()) return state_;
            Graphics::SetOutlineWidth(kOutlineWidth);
            io::PlayerPrefs::SetInt(PREF_ARCADE_DISP, 1);
            // Saved at once, so the mark does not depend on a later save.
            io::PlayerPrefs::Save();
            // Has no case of its own, so the next Update goes on to STATE_READY.
            return STATE_CLOUDLOAD;
        default:  // the other states check what no device here has
            return STATE_READY;
    }
}

// The state stays until the answer is there.
int32_t SplashForm::Ask(int32_t type, const String& message) {
    dialogForm_ = New<DialogForm>(type, LT(u"メッセージ"), LT(message), nullptr);
    Push(dialogForm_);
    // Returning the current state keeps Update from entering it afresh.
    return state_;
}

void SplashForm::StartTrophies() const {
    if (trophySkip_) return;
    util::Log::Info(u"Trophy.Initialise begins");
    util::Trophy::Initialise();
    util::Log::Info(u"Trophy.Initialise has ended");
}

void SplashForm::HandOver() {
    Pop();
    // Emptied as it is passed on, so a form is handed over once. Without a next form, this one
    // just closes.
    if (nextForm_) FormManagerBase::GetInstance()->ChangeCurrentForm(std::exchange(nextForm_, nullptr));
}

// The game ends when the player wants the other device's data, and takes them at its next start.
void SplashForm::CheckCloud(const DialogForm* answered) {
    // First comes a yes. A no closes the form without asking the cloud again, and so does a cloud
    // without news. What remains is news and no answer yet, so the question is put.
    if (answered && IsYes(*answered)) {
        FormManagerBase::GetInstance()->RemoveAllForms();
    } else if (answered || !VeltoPlugin::iCloudCheckUpdateSync()) {
        Pop();
    } else {
        const String message =
            LT(u"別の端末でiCloudのセーブデータが更新されました。<br>"
               u"iCloudから受信すると現在のこの端末のデータに上書きされます。<br><br>"
               u"このまま続けてプレイした後にセーブをすると、現在のデータがサーバーに上書きされます。");
        // The comma parts the two button texts. Receiving stands first, as the choice that IsYes
        // recognises.
        const String answers =
            LT(u"データを受信してこの端末に上書きする") + u"," + LT(u"このまま続けてプレイする");
        dialogForm_ = New<DialogForm>(Dialog::DIALOG_YESNO, LT(u"メッセージ"), message, answers, true);
        dialogForm_->SetDrawBG(false);
        Push(dialogForm_);
    }
}

void SplashForm::Draw(Graphics& g) {
    OverlayForm::Draw(g);
    const auto corner = ui::pushed::NoOrigin(g);
    const type::SizeF view = ViewSize(g);
    // The form lets lower ones show through, so it has to cover the whole view itself.
    g.FillRect(0, 0, view.Width, view.Height, colorBG_);
    if (state_ == STATE_RESUMECHECK)
        return Veltolib::DrawConnectingAnim(g, view.Width / 2, view.Height / 2 + 28, true);
    // The first frames of the wait show the bare background.
    if (state_ == STATE_SPLASHWAIT && frame_ < kBlankFrames) return;

    constexpr float kKeyWidth = 64;  // soft keys lie over the corners of a wide screen
    // 640 by 360 gives 576; an upright 360 by 640 keeps 360.
    const float right = view.Width > view.Height ? view.Width - kKeyWidth : view.Width;
    Veltolib::Doreveva()->Draw(g, right - 24, view.Height - 8);
    g.SetColor(colorFont_);
    g.DrawStringBold(u"システム準備中", right - 48, view.Height - 14, colorBold_,
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    // Drawn after the icon and the text, so that they too come out of the black.
    if (state_ == STATE_FADEIN) Darken(g, graph::Graph::Easing(255, 0, FADE_MAX, frame_, 0));
    if (state_ != STATE_AUTOSAVE) return;
    const auto font = ui::pushed::FontSize(g, 10);
    // The box ends 12 units above the middle and the text sits at its bottom, so more lines grow
    // upwards. In a view 320 high the box is 148 high.
    ui::TextLayout::Draw(g,
                         u"このゲームはオートセーブに対応しています。<br><br>"
                         u"このアイコンが表示されている間は<br>電源を切らないでください。",
                         0, 0, view.Width, view.Height / 2 - 12, colorFont_, 4,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
}

}  // namespace tarnwick::velto::teskel::form
