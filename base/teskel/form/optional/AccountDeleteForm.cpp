/*
 * Leads the player through the pages of a deletion, with the current one in page_. Update moves on
 * after a yes and back after a no, and entering PAGE_3_DELETE starts a worker thread. The worker
 * gets copies and reports through the shared thState_, which AwaitDeletion polls until it can show
 * the last page or ask whether to try again. Draw registers the touch areas of the current page,
 * so what can be touched follows page_ and lock_. The outcome is left in result_.
 */
#include "base/teskel/form/optional/AccountDeleteForm.h"

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/codec/SHA.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::form {
namespace {

using common::cfg::Config;
using R::Library::Veltolib;
using system::VeltoBase;
using ui::Dialog;
using ui::TextLayout;

constexpr char16_t TITLE_MESSAGE[] = u"アカウント削除";
// Indexed by page_, so the order and number of the texts must match the enum Page.
constexpr std::u16string_view kMessages[] = {
    u"<co=ff0000>アカウントの削除</"
    u"co>を行います。<br><br>ゲーム内の全データが削除され、<br>有償アイテムの権利も全て失います。<br>"
    u"※削除後は<co=ff0000>復旧不可</co>となります<br><br>アカウントを削除しますか？",
    u"四隅の<co=0000ff>ロックを解除</co>してから、<br>中央の<co=ff0000>削除ボタン</co>を押してください。",
    u"最終確認です。<br><br>本当に<co=ff0000>アカウントを削除</co>してもよろしいですか？",
    u"通信中",
    u"アカウントの削除が完了しました。<br>ゲームを終了します。",
};

constexpr int32_t kHeight = 200, kMessageWidth = 204, kMessageHeight = 138, kButtonWidth = 99;

}  // namespace

const TypeInfo& AccountDeleteForm::Type() {
    static const TypeInfo type = TypeInfo::Class<AccountDeleteForm>(u"velto.teskel.form.AccountDeleteForm");
    return type;
}

String AccountDeleteForm::MakePassword() {
    constexpr int32_t kDigits = 16;
    const VeltoBase& service = VeltoBase::GetInstance();
    const std::string ids = (service.GetFriendId() + service.GetUserId()).ToUtf8();
    const std::vector<uint8_t> bytes(ids.begin(), ids.end());
    const String digest = Config::DEBUG ? util::SHA::Of1(bytes) : util::SHA::Of256(bytes);
    // The clamp keeps all 16 digits inside the digest: with one of 64 characters, an offset of 60
    // becomes 48.
    return digest.Substring(std::clamp(Config::ACCOUNT_CODE_OFFSET, 0, digest.Length() - kDigits), kDigits);
}

AccountDeleteForm::AccountDeleteForm(int32_t type, String operationMode, String other, int32_t touchIdDlgCmd,
                                     int32_t touchIdSwitch)
    : OverlayForm(FORMID_ACCOUNT_DELETE),
      type_(type),
      sendInfoOperationMode_(std::move(operationMode)),
      sendInfoOther_(std::move(other)),
      TOUCH_ID_DLGCMD(touchIdDlgCmd),
      TOUCH_ID_SWITCH(touchIdSwitch),
      thState_(std::make_shared<std::atomic<ThreadState>>(THSTATE_NONE)) {
    // The answer is no until a touch chooses otherwise; ChangePage goes back to this on each page.
    select_ = SELECT_NO;
}

// ---- From page to page

bool AccountDeleteForm::Update() {
    OverlayForm::Update();
    if (page_ == PAGE_3_DELETE) {  // there is no way back from a deletion that is under way
        AwaitDeletion();
    } else if (page_ == PAGE_4_EXIT) {
        if (!Selects()) return true;
        result_ = RESLUT_DELETE;
        FormManagerBase::GetInstance()->RemoveAllForms();
    } else if (const bool selects = Selects(); selects && select_ == SELECT_YES) {
        // On the page with the locks a yes counts only while all four are open. Otherwise it is
        // dropped and the page stays.
        if (page_ != PAGE_1_FOURCORNERS || IsUnlocked()) ChangePage(page_ + 1);
    } else if (selects || GoesBack()) {
        page_ == PAGE_0_SELECT ? Cancel() : ChangePage(page_ - 1);
    }
    return true;
}

// Each visit to a page starts with the answer no and all locks shut, so whoever returns from the
// final question has to open them again. Entering PAGE_3_DELETE by this method is what sets the
// deletion going.
void AccountDeleteForm::ChangePage(int32_t page) {
    page_ = page;
    select_ = SELECT_NO;
    lock_.fill(true);
    if (page == PAGE_3_DELETE) StartThread();
}

void AccountDeleteForm::Cancel() {
    result_ = RESLUT_CANCEL;
    Pop();
}

bool AccountDeleteForm::IsUnlocked() const {
    return std::ranges::none_of(lock_, std::identity());
}

// Also runs for another try. The state returns to THSTATE_RUN before the worker starts, or
// AwaitDeletion would still see the old failure.
void AccountDeleteForm::StartThread() {
    SetSoftLabel(u"", u"");
    *thState_ = THSTATE_RUN;
    // Everything is captured by value, so deleteFunc_ has to be set before PAGE_3_DELETE is
    // entered; a later change doesn't reach a worker that already runs.
    java::lang::JThread([state = thState_, mode = sendInfoOperationMode_, other = sendInfoOther_,
                         then = deleteFunc_] {
        // The service comes first: if that call throws, the saves on the device are still there
        // for another try. An exception from the callback counts as a failure too, and another try
        // then repeats all the steps.
        try {
            VeltoBase::GetInstance().ConnectUser(mode, other);
            io::RecordStore::OpenRecordStore(0).RemoveAllRecord();
            if (then) then();
            *state = THSTATE_SUCCEED;
        } catch (const std::exception& error) {
            util::Log::Info(error);
            *state = THSTATE_FAILURE;
        }
    }).Start();
}

void AccountDeleteForm::AwaitDeletion() {
    // The exchange takes the dialog out, so that its answer is used only once. This relies on
    // Update not running while the dialog is open, since any result but yes, even one not yet
    // given, cancels.
    if (const Ref<DialogForm> asked = std::exchange(dialogForm_, nullptr))
        return asked->result_ == Dialog::BUTTON_YES ? StartThread() : Cancel();
    if (*thState_ == THSTATE_SUCCEED) return ChangePage(PAGE_4_EXIT);
    // While the worker runs there is nothing to do; the next Update looks again.
    if (*thState_ != THSTATE_FAILURE) return;
    dialogForm_ = New<DialogForm>(Dialog::DIALOG_YESNO, LT(u"メッセージ"),
                                  LT(u"エラーが発生しました<br>リトライしますか？"), nullptr);
    Push(dialogForm_);
}

// ---- Touches

int32_t AccountDeleteForm::GetTouchValue(int32_t type, int32_t index) {
    // The upper 16 bits of the type tell the kind of value. Kinds other than VALUE_BOOL go to the
    // base class.
    return type >> 16 == VALUE_BOOL >> 16 ? lock_.at(index) : OverlayForm::GetTouchValue(type, index);
}

void AccountDeleteForm::SetTouchValue(int32_t type, int32_t value) {
    if (type >> 16 != VALUE_BOOL >> 16) return OverlayForm::SetTouchValue(type, value);
    // Here the value is the index of a lock, not its new state: the lock is flipped, so a second
    // touch shuts it again.
    lock_.at(value) = !lock_.at(value);
}

bool AccountDeleteForm::OnTouchEvent(const TouchEvent& e) {
    const TouchComponent& area = *e.component;
    if (area.id == TOUCH_ID_DLGCMD) OnTouchDlgCmd(e.type, area.value, e);
    if (area.id == TOUCH_ID_SWITCH && e.type == TouchEvent::TYPE_CLICK) Set(area.value, &area);
    return area.id != TOUCH_ID_DLGCMD && area.id != TOUCH_ID_SWITCH;
}

// ---- Drawing

void AccountDeleteForm::Draw(Graphics& g) {
    constexpr int32_t kLineSpace = 4;
    OverlayForm::Draw(g);
    const auto noOrigin = ui::pushed::NoOrigin(g);
    Darken(g, 255);
    const type::PointF corner = DrawWindow(g, TITLE_MESSAGE, DEFAULT_WINDOW_W, kHeight, false);
    const float left = corner.X + 4, middle = corner.X + DEFAULT_WINDOW_W / 2,
                buttons = corner.Y + kHeight - 22;
    // The first page keeps its last lines free for the code.
    TextLayout::Draw(g, String(kMessages[page_]), left, corner.Y + 28, kMessageWidth,
                     page_ == PAGE_0_SELECT ? kMessageHeight - 24 : kMessageHeight, kInk, kLineSpace,
                     Graphics::ANCHOR_DEFAULT);
    if (page_ == PAGE_0_SELECT)
        g.DrawString2(u"Password:<co=0000ff>" + MakePassword() + u"</co>", left,
                      corner.Y + 8 + kMessageHeight, Graphics::ANCHOR_DEFAULT, kInk);

    // Three pages return early with their own controls, and only the first page and the final
    // question reach the yes and no buttons below. During the deletion no touch area is added
    // here.
    if (page_ == PAGE_1_FOURCORNERS) return DrawLocks(g, corner);
    if (page_ == PAGE_3_DELETE) return Veltolib::DrawConnectingAnim(g, middle, corner.Y + kHeight / 2, true);
    if (page_ == PAGE_4_EXIT) {
        DrawButton(g, u"了解", middle - kButtonWidth / 2, buttons, kButtonWidth, true);
        return AddTouch(TOUCH_ID_DLGCMD, nullptr);
    }
    DrawAnswer(g, u"はい", SELECT_YES, middle - BUTTON_PADING / 2 - kButtonWidth, buttons);
    DrawAnswer(g, u"いいえ", SELECT_NO, middle + BUTTON_PADING / 2, buttons);
}

void AccountDeleteForm::DrawLocks(Graphics& g, type::PointF corner) const {
    // The side of a square around each lock's point. The points are 181 apart across and 80 down,
    // so the squares don't overlap.
    constexpr float kReach = 64;
    for (int32_t i = 0; const bool locked : lock_) {
        // The locks go row by row: lock 3 is at 16 + 181 = 197 across and 100 + 80 = 180 down from
        // the corner. This must come before AddTouch, whose argument counts i up.
        const float x = corner.X + 16 + i % 2 * 181, y = corner.Y + 100 + i / 2 * 80;
        AddTouch(TOUCH_ID_SWITCH, x - kReach / 2, y - kReach / 2, kReach, kReach, Tv(VALUE_BOOL, i++),
                 nullptr);
        const auto half = ui::pushed::Scale(g, 0.5f);
        (locked ? Veltolib::Linked() : Veltolib::Unlinked())->Draw(g, x, y, 0, -1);
    }
    const float x = corner.X + (DEFAULT_WINDOW_W - kButtonWidth) / 2, y = corner.Y + 128;
    // Until all locks are open the button is only drawn and gets no touch area.
    if (IsUnlocked()) return DrawAnswer(g, TITLE_MESSAGE, SELECT_YES, x, y);
    DrawButton(g, TITLE_MESSAGE, x, y, kButtonWidth, false);
}

void AccountDeleteForm::DrawAnswer(Graphics& g, const String& caption, int32_t answer, float x,
                                   float y) const {
    // On the page with the locks the button is drawn as chosen even though select_ starts at no,
    // because it is the only answer there.
    DrawButton(g, caption, x, y, kButtonWidth, answer == select_ || page_ == PAGE_1_FOURCORNERS);
    AddTouch(TOUCH_ID_DLGCMD, x, y - 12, kButtonWidth, 40, Tv(VALUE_SELECT, answer), nullptr);
}

}  // namespace tarnwick::velto::teskel::form
